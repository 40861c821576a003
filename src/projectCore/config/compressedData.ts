// Loads compressed files: gzip over the network, or zip through the file system of a mini-game host.

import { ObjectUtils } from '../../base/objectUtils';
import { reportError } from '../../base/report';
import { MiniFsSystem } from '../../framework/utils/miniFsSystem';
import { UrlUtils } from '../../framework/utils/urlUtils';
import { WorkerUtils } from '../../framework/utils/workerUtils';
import { ResVersionManager } from '../starter/resVersionManager';
import { loadOnce, reportOnFailure } from './loadOnce';

const RETRY_MS = 1000;
const withoutExtension = (path: string): string => path.replace(/\.[^./]*$/, '');

/** Calls back with bytes or text. If the file isn't needed and can't be loaded, with null. */
export function loadCompressedData(
  path: string,
  callback: (data: any) => void,
  notCached = true,
  asBytes = true,
  isNeeded = true,
): void {
  const zipPath = `${withoutExtension(path)}.zip`;
  if (MiniFsSystem.isEnable() && ResVersionManager.instance.isContainUrl(zipPath)) {
    loadZip(path, zipPath, callback, asBytes);
    return;
  }
  const options = asBytes ? undefined : ({ to: 'string' } as const);
  const read = reportOnFailure(`load compressed file fail!${path}`, (data) =>
    (WorkerUtils.running ? WorkerUtils : ObjectUtils).ungzip(data, options),
  );
  loadOnce(path, 'binary', callback, { read, isNeeded }, !notCached);
}

function loadZip(path: string, zipPath: string, callback: (data: any) => void, asBytes: boolean): void {
  const files = MiniFsSystem.getPlatformApi()!;
  const { version } = UrlUtils.getVersionUrlInfo(ResVersionManager.instance.getVirtualUrl(path, false));
  const retry = (text: string, file: string, code: number): void => {
    reportError(`${text}${file},${code}`);
    setTimeout(() => loadZip(path, zipPath, callback, asBytes), RETRY_MS);
  };
  MiniFsSystem.download(zipPath, (code, _first, _second, localPath) => {
    if (code !== 0) return retry('load zip fail!', zipPath, code);
    files.unzip(localPath, `${withoutExtension(path)}/`, version, (unzipCode, folder, names) => {
      if (unzipCode !== 0 || names?.length !== 1) return retry('unzip fail!', zipPath, unzipCode);
      const file = folder + names[0];
      files.readPkgFile(file, !asBytes, (readCode, data) => {
        if (readCode === 0) callback(data);
        else retry('read unzip file fail!', file, readCode);
      });
    });
  });
}
