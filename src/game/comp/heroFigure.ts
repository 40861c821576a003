import { HeroData } from '../../data/heroData';
import type { Node } from '../../engine/display/node';
import { ImagePathUtils } from '../utils/imagePathUtils';
import { AnimAvatarWrapper } from './animAvatarWrapper';

/** Scale of a figure on a card in battle. */
const CARD_SCALE = 0.9;

/** Shows a hero's figure in a place of a layout, and builds it anew only for another hero. */
export class HeroFigure {
  private _path = '';
  private _figure: AnimAvatarWrapper | null = null;

  constructor(
    private readonly _place: { displayObject: Node },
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
    const size = this._scale * this._place.displayObject.scaleX;
    this._figure = new AnimAvatarWrapper().setFigure(ImagePathUtils.getAvatarPath('spn', path), size);
    this._figure.scaleX = this._figure.scaleY = this._scale;
    this._place.displayObject.addChild(this._figure);
  }
  play(clip: string): void {
    this._figure?.playAnim(clip, true);
  }
  clear(): void {
    this.showAvatar('');
  }
}
