// Packed files, as gzip from the web or as a zip through the file system of a mini-game host.

import { ObjectUtils } from '../../base/objectUtils';
import { reportError } from '../../base/report';
import { MiniFsSystem } from '../../framework/utils/miniFsSystem';
import { UrlUtils } from '../../framework/utils/urlUtils';
import { WorkerUtils } from '../../framework/utils/workerUtils';
import { ResVersionManager } from '../starter/resVersionManager';
import { loadOnce, reportOnFailure } from './loadOnce';

const RETRY_MS = 1000;
const withoutExtension = (path: string): string => path.replace(/\.[^./]*$/, '');

/** The callback gets bytes or text, or null when the file can't be had and nothing needs it. */
export function loadCompressedData(
  path: string,
  callback: (data: any) => void,
  notCached = true,
  asBytes = true,
  isNeeded = true,
): void {
  const zip = `${withoutExtension(path)}.zip`;
  if (MiniFsSystem.isEnable() && ResVersionManager.instance.isContainUrl(zip)) {
    loadZip(path, zip, callback, asBytes);
    return;
  }
  const options = asBytes ? undefined : ({ to: 'string' } as const);
  const read = reportOnFailure(`load compressed file fail!${path}`, (data) =>
    (WorkerUtils.running ? WorkerUtils : ObjectUtils).ungzip(data, options),
  );
  loadOnce(path, 'binary', callback, { read, isNeeded }, !notCached);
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
