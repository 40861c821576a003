import { reportOnce } from '../../base/report';
import type { AssetKind } from '../../framework/assets/assetBundle';
import { AssetManager } from '../../framework/assets/assetManager';
import { type AssetReader, decodeText, type ReadOptions } from '../../framework/assets/readAsset';

/** A file that is read once and forgotten, unless it `isCached`. Without it the callback gets null. */
export function loadOnce<T>(
  path: string,
  kind: AssetKind,
  callback: (data: T | null) => void,
  options?: ReadOptions,
  isCached = false,
): void {
  const assets = AssetManager.instance;
  const take = (): void => {
    const wrapper = assets.getAssetWrapper<T>(path);
    const { data } = wrapper;
    if (!isCached) wrapper.markNotCache();
    wrapper.dispose();
    callback(data);
  };
  assets.loadAsset(path, take, null, kind, options);
}

/** Tells once why a file can't be read. */
export const reportOnFailure =
  <T>(what: string, read: AssetReader<T>): AssetReader<T> =>
  async (data) => {
    try {
      return await read(data);
    } catch (error) {
      reportOnce(`${what}, ${(error as Error).message}`);
      throw error;
    }
  };

/** A text that the start waits for: `read` fails when it is damaged. */
export function loadText(
  path: string,
  read: (text: string) => void,
  done: () => void,
  isNeeded = true,
): void {
  loadOnce(path, 'text', done, {
    read: reportOnFailure(`${path} can't be read`, (data) => read(decodeText(data))),
    isNeeded,
  });
}
