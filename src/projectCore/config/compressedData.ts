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

type FileData = string | Uint8Array;
interface LoadOptions {
  /** Whether the callback receives a text instead of bytes. */
  asText: boolean;
  isRequired: boolean;
}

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

/** `T` follows from the options: text or bytes, and null only if the file isn't required. */
function load<T extends FileData | null>(
  path: string,
  callback: (data: T) => void,
  { asText, isRequired }: LoadOptions,
): void {
  const zipPath = `${withoutExtension(path)}.zip`;
  if (MiniFsSystem.isEnable() && ResVersionManager.instance.isContainUrl(zipPath)) {
    void loadZip(path, zipPath, asText).then((data) => callback(data as T));
    return;
  }
  const decode = reportOnFailure(`load compressed file fail!${path}`, (data) => ungzip(data, asText));
  loadAssetData(path, 'binary', callback as (data: unknown) => void, { decode, isRequired });
}

function ungzip(data: Uint8Array, asText: boolean): FileData | Promise<FileData> {
  const options = asText ? ({ to: 'string' } as const) : undefined;
  return WorkerUtils.running ? WorkerUtils.ungzip(data, options) : ObjectUtils.ungzip(data, options);
}

/** Returns the only file of an archive. Retries until it can be read. */
async function loadZip(path: string, zipPath: string, asText: boolean): Promise<FileData> {
  for (;;) {
    try {
      return await readZip(path, zipPath, asText);
    } catch (error) {
      reportError((error as Error).message);
      await new Promise((resolve) => setTimeout(resolve, RETRY_MS));
    }
  }
}

async function readZip(path: string, zipPath: string, asText: boolean): Promise<FileData> {
  const fileSystem = MiniFsSystem.getPlatformApi()!;
  const virtualUrl = ResVersionManager.instance.getVirtualUrl(path, /* useCdn */ false);
  const { version } = UrlUtils.getVersionUrlInfo(virtualUrl);
  const [, , archive = ''] = await callHost<[unused1?: unknown, unused2?: unknown, localPath?: string]>(
    `load zip fail!${zipPath}`,
    (callback) => MiniFsSystem.download(zipPath, callback),
  );
  const [folder, names] = await callHost<[folder?: string, names?: string[]]>(
    `unzip fail!${zipPath}`,
    (callback) => fileSystem.unzip(archive, `${withoutExtension(path)}/`, version, callback),
  );
  if (names?.length !== 1) throw new Error(`unzip fail!${zipPath},0`);
  const file = folder + names[0];
  const [data] = await callHost<[data?: FileData]>(`read unzip file fail!${file}`, (callback) =>
    fileSystem.readPkgFile(file, asText, callback),
  );
  return data!;
}

/** Calls a function of the host, whose callback receives a code and the results. Rejects if the code isn't 0. */
function callHost<Results extends unknown[]>(
  errorText: string,
  start: (callback: (code: number, ...results: Results) => void) => void,
): Promise<Results> {
  return new Promise((resolve, reject) => {
    start((code, ...results) => {
      if (code === 0) resolve(results);
      else reject(new Error(`${errorText},${code}`));
    });
  });
}
