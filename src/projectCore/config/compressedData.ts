// Packed files, as gzip from the web or as a zip through the file system of a mini-game host.

import { ObjectUtils } from '../../base/objectUtils';
import { reportError } from '../../base/report';
import { AssetManager } from '../../framework/assets/assetManager';
import { MiniFsSystem } from '../../framework/utils/miniFsSystem';
import { UrlUtils } from '../../framework/utils/urlUtils';
import { WorkerUtils } from '../../framework/utils/workerUtils';
import { ResVersionManager } from '../starter/resVersionManager';

const RETRY_MS = 1000;
const withoutExtension = (path: string): string => path.replace(/\.[^./]*$/, '');

/**
 * The callback gets bytes or text; a file that is damaged or missing is loaded again until it comes whole, or so many
 * times: then the callback gets null.
 */
export function loadCompressedData(
  path: string,
  callback: (data: any) => void,
  notCached = true,
  asBytes = true,
  tries = Number.POSITIVE_INFINITY,
): void {
  const zip = `${withoutExtension(path)}.zip`;
  if (MiniFsSystem.isEnable() && ResVersionManager.instance.isContainUrl(zip)) {
    loadZip(path, zip, callback, asBytes);
    return;
  }
  const assets = AssetManager.instance;
  let reported = false;
  const options = asBytes ? undefined : ({ to: 'string' } as const);
  const unpack = (): void => {
    const wrapper = assets.getAssetWrapper<Uint8Array>(path);
    const { data } = wrapper;
    if (notCached) wrapper.markNotCache();
    wrapper.dispose();
    const again = (error: unknown): void => {
      // Without data the loader has told why already.
      if (data && !reported) reportError(`load compressed file fail!${path}`, error);
      reported = true;
      if (--tries <= 0) {
        callback(null);
        return;
      }
      setTimeout(() => assets.reloadAsset(path, unpack, null, 'binary'), RETRY_MS);
    };
    if (data && WorkerUtils.running) {
      WorkerUtils.ungzip(data, options).then(callback, again);
      return;
    }
    let whole: unknown;
    try {
      whole = ObjectUtils.ungzip(data, options);
    } catch (error) {
      again(error);
      return;
    }
    callback(whole);
  };
  assets.loadAsset(path, unpack, null, 'binary');
}

function loadZip(path: string, zip: string, callback: (data: any) => void, asBytes: boolean): void {
  const files = MiniFsSystem.getPlatformApi()!;
  const { version } = UrlUtils.getVersionUrlInfo(ResVersionManager.instance.getVirtualUrl(path, false));
  const again = (text: string, file: string, code: number): void => {
    reportError(`${text}${file},${code}`);
    setTimeout(() => loadZip(path, zip, callback, asBytes), RETRY_MS);
  };
  MiniFsSystem.download(zip, (code, _first, _second, local) => {
    if (code !== 0) return again('load zip fail!', zip, code);
    files.unzip(local, `${withoutExtension(path)}/`, version, (unzipCode, folder, names) => {
      if (unzipCode !== 0 || names?.length !== 1) return again('unzip fail!', zip, unzipCode);
      const file = folder + names[0];
      files.readPkgFile(file, !asBytes, (readCode, data) => {
        if (readCode === 0) callback(data);
        else again('read unzip file fail!', file, readCode);
      });
    });
  });
}
