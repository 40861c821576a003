import { HeroData } from '../../data/heroData';
import type { Node } from '../../engine/display/node';
import { ImagePathUtils } from '../utils/imagePathUtils';
import { AnimAvatarWrapper } from './animAvatarWrapper';

/** Scale of figures on cards in a battle. */
const CARD_SCALE = 0.9;
/** Scale of figures that are as large as their component specifies. */
export const ORIGINAL_SIZE = 1;

/** Shows a hero's figure in a component, and only recreates it for another hero. */
export class HeroFigure {
  private _path = '';
  private _figure: AnimAvatarWrapper | null = null;

  constructor(
    private readonly _parent: { displayObject: Node },
    private readonly _scale = CARD_SCALE,
  ) {}
  show(heroId: number | undefined): void {
    this.showAvatar(heroId === undefined ? '' : (HeroData.getHeroCfg(heroId)?.avatarPath ?? ''));
  }
  showAvatar(path: string): void {
    if (path === this._path) return;
    this._path = path;
    this._figure?.destroy();
    this._figure = null;
    if (!path) return;
    const size = this._scale * this._parent.displayObject.scaleX;
    this._figure = new AnimAvatarWrapper().setFigure(ImagePathUtils.getAvatarPath('spn', path), size);
    this._figure.scaleX = this._figure.scaleY = this._scale;
    this._parent.displayObject.addChild(this._figure);
  }
  play(clip: string): void {
    this._figure?.loopAnim(clip);
  }
  clear(): void {
    this.showAvatar('');
  }
}
