// Loads compressed files: gzip over the network, or zip through the file system of a mini-game host.

import { ObjectUtils } from '../../base/objectUtils';
import { reportError } from '../../base/report';
import { MiniFsSystem } from '../../framework/utils/miniFsSystem';
import { UrlUtils } from '../../framework/utils/urlUtils';
import { WorkerUtils } from '../../framework/utils/workerUtils';
import { ResVersionManager } from '../starter/resVersionManager';
import { loadAssetData, reportOnFailure } from './loadAssetData';

const RETRY_MS = 1000;
const withoutExtension = (path: string): string => path.replace(/\.[^./]*$/, '');

interface CompressedDataOptions {
  /** Calls back with text instead of bytes. */
  asText?: boolean;
  /** Calls back with null if the file can't be loaded, instead of retrying. Zip files are always retried. */
  isOptional?: boolean;
}

/** Loads and decompresses a file. Calls back with bytes, unless `options` say otherwise. */
export function loadCompressedData(
  path: string,
  callback: (data: any) => void,
  { asText = false, isOptional = false }: CompressedDataOptions = {},
): void {
  const zipPath = `${withoutExtension(path)}.zip`;
  if (MiniFsSystem.isEnable() && ResVersionManager.instance.isContainUrl(zipPath)) {
    loadZip(path, zipPath, callback, asText);
    return;
  }
  const options = asText ? ({ to: 'string' } as const) : undefined;
  const decode = reportOnFailure(`load compressed file fail!${path}`, (data) =>
    (WorkerUtils.running ? WorkerUtils : ObjectUtils).ungzip(data, options),
  );
  loadAssetData(path, 'binary', callback, { decode, isRequired: !isOptional });
}

function loadZip(path: string, zipPath: string, callback: (data: any) => void, asText: boolean): void {
  const fileSystem = MiniFsSystem.getPlatformApi()!;
  const { version } = UrlUtils.getVersionUrlInfo(
    ResVersionManager.instance.getVirtualUrl(path, /* useCdn */ false),
  );
  const retry = (text: string, file: string, code: number): void => {
    reportError(`${text}${file},${code}`);
    setTimeout(() => loadZip(path, zipPath, callback, asText), RETRY_MS);
  };
  MiniFsSystem.download(zipPath, (code, _unused1, _unused2, localPath) => {
    if (code !== 0) return retry('load zip fail!', zipPath, code);
    fileSystem.unzip(localPath, `${withoutExtension(path)}/`, version, (unzipCode, folder, names) => {
      if (unzipCode !== 0 || names?.length !== 1) return retry('unzip fail!', zipPath, unzipCode);
      const file = folder + names[0];
      fileSystem.readPkgFile(file, asText, (readCode, data) => {
        if (readCode === 0) callback(data);
        else retry('read unzip file fail!', file, readCode);
      });
    });
  });
}
