// Unused so far: for atlases that must be there before the lobby opens, and stay. It is a step of
// the start, with a barrier behind it.

import { AppSimpleCommand } from '../../base/commands';
import { AssetManager } from '../../framework/assets/assetManager';
import { ImagePathUtils } from '../utils/imagePathUtils';

export class CollectMainUICommand extends AppSimpleCommand {
  private _left: number;

  constructor(private readonly _names: readonly string[] = []) {
    super();
    this._left = _names.length;
  }
  override execute(): void {
    const { instance: assets } = AssetManager;
    for (const name of this._names) {
      const path = ImagePathUtils.getAtlasPath(name);
      const keep = (): void => {
        // The atlas is taken and never given back, so that it stays in memory.
        assets.getAssetWrapper(path);
        this._left--;
      };
      assets.loadAsset(path, keep, null, 'atlas');
    }
    this.success();
  }
  override hasSuccess(): boolean {
    return this._left === 0;
  }
}
