import { reportOnce } from '../../base/report';
import type { AssetKind } from '../../framework/assets/assetBundle';
import { AssetManager } from '../../framework/assets/assetManager';
import { type Reader, type ReadOptions, textOf } from '../../framework/assets/readAsset';

/** A file that is read once and forgotten, unless it `isKept`. Without it the callback gets null. */
export function loadOnce<T>(
  path: string,
  kind: AssetKind,
  callback: (data: T | null) => void,
  options?: ReadOptions,
  isKept = false,
): void {
  const assets = AssetManager.instance;
  const take = (): void => {
    const wrapper = assets.getAssetWrapper<T>(path);
    const { data } = wrapper;
    if (!isKept) wrapper.markNotCache();
    wrapper.dispose();
    callback(data);
  };
  assets.loadAsset(path, take, null, kind, options);
}

/** Tells once why a file can't be read. */
export const telling =
  <T>(what: string, read: Reader<T>): Reader<T> =>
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
    read: telling(`${path} can't be read`, (data) => read(textOf(data))),
    isNeeded,
  });
}
