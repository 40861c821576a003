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

interface LoadOptions {
  /** Whether the callback receives a text instead of bytes. */
  asText: boolean;
  isRequired: boolean;
}
type DataCallback = (data: never) => void;

/** Loads and decompresses a file. Retries until it arrives intact. */
export function loadCompressedData(path: string, callback: (bytes: Uint8Array) => void): void {
  load(path, callback, { asText: false, isRequired: true });
}
export function loadCompressedText(path: string, callback: (text: string) => void): void {
  load(path, callback, { asText: true, isRequired: true });
}
/** Calls back with null if the file can't be loaded. Zip files are always retried. */
export function loadOptionalText(path: string, callback: (text: string | null) => void): void {
  load(path, callback, { asText: true, isRequired: false });
}

function load(path: string, callback: DataCallback, { asText, isRequired }: LoadOptions): void {
  const zipPath = `${withoutExtension(path)}.zip`;
  if (MiniFsSystem.isEnable() && ResVersionManager.instance.isContainUrl(zipPath)) {
    loadZip(path, zipPath, callback, asText);
    return;
  }
  const options = asText ? ({ to: 'string' } as const) : undefined;
  const decode = reportOnFailure(`load compressed file fail!${path}`, (data) =>
    WorkerUtils.running ? WorkerUtils.ungzip(data, options) : ObjectUtils.ungzip(data, options),
  );
  loadAssetData(path, 'binary', callback as (data: unknown) => void, { decode, isRequired });
}

/** Loads an archive that contains only the file. The code 0 means success at each step. */
function loadZip(path: string, zipPath: string, callback: DataCallback, asText: boolean): void {
  const fileSystem = MiniFsSystem.getPlatformApi()!;
  const { version } = UrlUtils.getVersionUrlInfo(
    ResVersionManager.instance.getVirtualUrl(path, /* useCdn */ false),
  );
  const retry = (text: string, file: string, code: number): void => {
    reportError(`${text}${file},${code}`);
    setTimeout(() => loadZip(path, zipPath, callback, asText), RETRY_MS);
  };
  MiniFsSystem.download(zipPath, (code, _unused1, _unused2, localPath = '') => {
    if (code !== 0) return retry('load zip fail!', zipPath, code);
    fileSystem.unzip(localPath, `${withoutExtension(path)}/`, version, (unzipCode, folder, names) => {
      if (unzipCode !== 0 || names?.length !== 1) return retry('unzip fail!', zipPath, unzipCode);
      const file = folder + names[0];
      fileSystem.readPkgFile(file, asText, (readCode, data) => {
        if (readCode === 0) callback(data as never);
        else retry('read unzip file fail!', file, readCode);
      });
    });
  });
}
