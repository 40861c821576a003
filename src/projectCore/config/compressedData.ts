// Packed files, as gzip from the web or as a zip through the file system of a mini-game host.

import { AssetManager } from '../../framework/assets/assetManager';
import { ObjectUtils } from '../../framework/base/objectUtils';
import { reportError } from '../../framework/base/report';
import { MiniFsSystem } from '../../framework/utils/miniFsSystem';
import { UrlUtils } from '../../framework/utils/urlUtils';
import { ResVersionManager } from '../starter/resVersionManager';

const RETRY_MS = 1000;
const withoutExtension = (path: string): string => path.replace(/\.[^./]*$/, '');

/** The callback gets bytes or text; it does not come when the file can't be unpacked. */
export function loadCompressedData(
  path: string,
  callback: (data: any) => void,
  notCached = true,
  asBytes = true,
): void {
  const zip = `${withoutExtension(path)}.zip`;
  if (MiniFsSystem.isEnable() && ResVersionManager.instance.isContainUrl(zip)) {
    loadZip(path, zip, callback, asBytes);
    return;
  }
  AssetManager.instance.loadAsset(
    path,
    () => {
      const wrapper = AssetManager.instance.getAssetWrapper<Uint8Array>(path);
      let data: unknown;
      try {
        data = ObjectUtils.ungzip(wrapper.data, asBytes ? undefined : { to: 'string' });
      } catch (error) {
        reportError(`load compressed file fail!${path}`, error);
        return;
      } finally {
        if (notCached) wrapper.markNotCache();
        wrapper.dispose();
      }
      callback(data);
    },
    null,
    'binary',
  );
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
