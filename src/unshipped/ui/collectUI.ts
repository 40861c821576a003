// For atlases that must load before the lobby opens, and stay in memory. Add it to the boot commands, with a barrier
// after it.

import { AppSimpleCommand } from '../../base/commands';
import { AssetManager } from '../../framework/assets/assetManager';
import { ImagePathUtils } from '../../game/utils/imagePathUtils';

export class CollectMainUICommand extends AppSimpleCommand {
  private _pendingCount: number;

  constructor(private readonly _names: readonly string[] = []) {
    super();
    this._pendingCount = _names.length;
  }
  override execute(): void {
    const assets = AssetManager.instance;
    for (const name of this._names) {
      const path = ImagePathUtils.getAtlasPath(name);
      const keepInMemory = (): void => {
        // The reference is never released, so that the atlas stays in memory.
        assets.getAssetWrapper(path);
        this._pendingCount--;
      };
      assets.loadAsset(path, keepInMemory, /* thisArg */ null, 'atlas');
    }
    this.success();
  }
  override hasSuccess(): boolean {
    return this._pendingCount === 0;
  }
}
