import type { Node } from '../../engine/display/node';
import { ImagePathUtils } from '../utils/imagePathUtils';
import { AnimAvatarWrapper } from './animAvatarWrapper';

/** Paper and a title over good news: they come with a burst and go on quietly. */
export class Fanfare {
  private _title: AnimAvatarWrapper | null = null;

  constructor(private readonly _place: { displayObject: Node }) {}
  play(name: string): void {
    this.clear();
    const path = ImagePathUtils.getAniSpinePath('jiesuan', 'duanzao');
    const title = new AnimAvatarWrapper().setAnimAvatar('spn', path, name);
    title.playAnim(name, false, () => title.playAnim(`${name}_loop`, true));
    this._title = title;
    this._place.displayObject.addChild(title);
  }
  clear(): void {
    this._title?.destroy();
    this._title = null;
  }
}
