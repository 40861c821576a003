import { FashionData } from '../../data/featureData';
import { HeroData } from '../../data/heroData';
import type { Node } from '../../engine/display/node';
import { ImagePathUtils } from '../utils/imagePathUtils';
import { AnimAvatarWrapper } from './animAvatarWrapper';

/** Scale of characters on cards in a battle. */
const CARD_SCALE = 0.9;
/** Scale of characters that are as large as their component specifies. */
export const ORIGINAL_SIZE = 1;
/** Character of players without a costume. */
const DEFAULT_CHARACTER = 'lion';

/** Shows the character of a hero or player in a component. Recreates it only if the character changes. */
export class HeroCharacter {
  private _path = '';
  private _character: AnimAvatarWrapper | null = null;

  constructor(
    private readonly _parent: { displayObject: Node },
    private readonly _scale = CARD_SCALE,
  ) {}
  show(heroId: number | undefined): void {
    this.showAvatar(heroId === undefined ? '' : (HeroData.getHeroCfg(heroId)?.avatarPath ?? ''));
  }
  /** Shows a player's character with a costume. */
  showFashion(fashionId: number): void {
    this.showAvatar(FashionData.getFashionBasicSetting(fashionId)?.avatar ?? DEFAULT_CHARACTER);
  }
  showAvatar(path: string): void {
    if (path === this._path) return;
    this._path = path;
    this._character?.destroy();
    this._character = null;
    if (!path) return;
    const displayScale = this._scale * this._parent.displayObject.scaleX;
    this._character = new AnimAvatarWrapper().setCharacter(
      ImagePathUtils.getAvatarPath('spn', path),
      displayScale,
    );
    this._character.scaleX = this._character.scaleY = this._scale;
    this._parent.displayObject.addChild(this._character);
  }
  play(clip: string): void {
    this._character?.loopAnim(clip);
  }
  clear(): void {
    this.showAvatar('');
  }
}
