import { reportOnce } from '../../base/report';
import type { AssetKind } from '../../framework/assets/assetBundle';
import { AssetManager } from '../../framework/assets/assetManager';
import { type AssetDecoder, decodeText, type ReadOptions } from '../../framework/assets/readAsset';

/** Loads a file, passes its data on, and evicts it from the cache. */
export function loadAssetData<T>(
  path: string,
  kind: AssetKind,
  callback: (data: T | null) => void,
  options?: ReadOptions,
): void {
  const assets = AssetManager.instance;
  const onLoaded = (): void => {
    const wrapper = assets.getAssetWrapper<T>(path);
    const { data } = wrapper;
    // Makes `dispose` evict the file.
    wrapper.markNotCache();
    wrapper.dispose();
    callback(data);
  };
  assets.loadAsset(path, onLoaded, /* thisArg */ null, kind, options);
}

/** Wraps a decoder so that its first error is reported. */
export const reportOnFailure =
  <T>(title: string, decode: AssetDecoder<T>): AssetDecoder<T> =>
  async (data) => {
    try {
      return await decode(data);
    } catch (error) {
      reportOnce(`${title}, ${(error as Error).message}`);
      throw error;
    }
  };

/**
 * Loads a text file for the start. `parse` stores its content, or throws if it is corrupt, so that the file is requested
 * again. If `isRequired` is false, the start continues without the file after several failures.
 */
export function loadText(
  path: string,
  parse: (text: string) => void,
  done: () => void,
  { isRequired = true } = {},
): void {
  loadAssetData(path, 'text', done, {
    decode: reportOnFailure(`${path} can't be read`, (data) => parse(decodeText(data))),
    isRequired,
  });
}
