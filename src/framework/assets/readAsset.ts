import { ImageSource, Texture } from 'pixi.js';
import { displaySettings } from '../../engine/display/displaySettings';
import { fetchWithStallTimeout } from '../../page/fetchFile';
import { NetManager } from '../net/netManager';
import type { AssetKind } from './assetBundle';

/** Retries by the cause of the failure. After `maxAttempts`, only required files are retried. The last delay repeats. */
const RETRIES = {
  /** Takes 17 s. A lost connection is noticed after 15 s, and from then on these failures don't count. */
  connection: { maxAttempts: 13, delaysMs: [500, 1500] },
  /** Few, because each costs data, and the phone may never be able to read the file. */
  corrupt: { maxAttempts: 4, delaysMs: [500, 1500, 1500, 10_000] },
  /** The server has no such file. */
  missing: { maxAttempts: 1, delaysMs: [500, 1500, 1500, 10_000] },
};
/** Limits the stall timeout, which grows with each stalled request: 8 s, 16 s, 24 s. */
const MAX_TIMEOUT_FACTOR = 3;

/** HTTP statuses of busy servers and proxies, which are worth a retry. */
const TRANSIENT_STATUSES = [408, 425, 429];
export class MissingFileError extends Error {}

/** Decodes the bytes of a file. If it throws, the file counts as corrupt. */
export type AssetDecoder<T = unknown> = (data: Uint8Array<ArrayBuffer>) => T | Promise<T>;

export interface ReadOptions {
  decode?: AssetDecoder;
  /** Whether the file is requested until it arrives intact, because the game can't continue without it. */
  isRequired?: boolean;
}

/**
 * How often each file was corrupt since it was last read successfully. After `RETRIES.corrupt.maxAttempts`, further
 * loads only read the copy in the browser cache, which costs no data.
 */
const corruptCounts = new Map<string, number>();

const loadedFiles = new Set<string>();
export const countLoadedFiles = (): number => loadedFiles.size;

/** Throws if the file can't be loaded, or if the caller aborts `controller`. */
export async function fetchBytes(
  url: string,
  bypassCache = false,
  controller?: AbortController,
  timeoutFactor?: number,
): Promise<Uint8Array<ArrayBuffer>> {
  const cache = bypassCache ? 'reload' : 'default';
  const { response, chunks } = await fetchWithStallTimeout(url, { cache }, timeoutFactor, controller);
  const { ok, status } = response;
  if (!ok && status < 500 && !TRANSIENT_STATUSES.includes(status))
    throw new MissingFileError(`status ${status}`);
  if (!ok) throw new Error(`status ${status}`);
  loadedFiles.add(url);
  return concatBytes(chunks);
}

function concatBytes(chunks: Uint8Array[]): Uint8Array<ArrayBuffer> {
  const bytes = new Uint8Array(chunks.reduce((sum, { length }) => sum + length, 0));
  let offset = 0;
  for (const chunk of chunks) {
    bytes.set(chunk, offset);
    offset += chunk.length;
  }
  return bytes;
}

/**
 * Loads and decodes a file. Retries bypass the browser cache, which may hold a corrupt copy, and would make them wait for
 * a stalled request.
 */
export async function readAsset<T>(
  url: string,
  decode: AssetDecoder<T>,
  { retry = true, isRequired = false } = {},
): Promise<T> {
  const failures = { connection: 0, corrupt: corruptCounts.get(url) ?? 0, missing: 0 };
  let timeoutFactor = 1;
  for (let isRetry = false; ; isRetry = true) {
    const controller = new AbortController();
    let cause: keyof typeof RETRIES = 'connection';
    try {
      const data = await fetchBytes(url, isRetry, controller, timeoutFactor);
      cause = 'corrupt';
      const asset = await decode(data);
      corruptCounts.delete(url);
      return asset;
    } catch (error) {
      if (error instanceof MissingFileError) cause = 'missing';
      if (controller.signal.aborted) timeoutFactor = Math.min(timeoutFactor + 1, MAX_TIMEOUT_FACTOR);
      const { maxAttempts, delaysMs } = RETRIES[cause];
      const delay = delaysMs[failures[cause]] ?? delaysMs.at(-1);
      if (cause !== 'connection' || NetManager.instance.connected) failures[cause]++;
      if (cause === 'corrupt') corruptCounts.set(url, failures.corrupt);
      const isExhausted = failures[cause] >= maxAttempts;
      if (!isRequired && (isExhausted || !retry)) throw error;
      await new Promise((resolve) => setTimeout(resolve, delay));
    }
  }
}

async function decodeImage(data: Blob): Promise<ImageBitmap | HTMLImageElement> {
  if ('createImageBitmap' in globalThis) return createImageBitmap(data);
  const image = new Image();
  image.src = URL.createObjectURL(data);
  await image.decode().finally(() => URL.revokeObjectURL(image.src));
  return image;
}

/** Scales down images that exceed the maximum texture size, which would stay black. */
function createTexture(image: ImageBitmap | HTMLImageElement): Texture {
  const { width, height } = image;
  const resolution = Math.min(1, displaySettings.maxTextureSize / Math.max(width, height));
  let resource: ImageBitmap | HTMLImageElement | HTMLCanvasElement = image;
  if (resolution < 1) {
    resource = document.createElement('canvas');
    resource.width = Math.floor(width * resolution);
    resource.height = Math.floor(height * resolution);
    resource.getContext('2d')!.drawImage(image, 0, 0, resource.width, resource.height);
  }
  return new Texture({
    source: new ImageSource({ resource, resolution, alphaMode: 'premultiply-alpha-on-upload' }),
  });
}

export const decodeText = (data: Uint8Array): string => new TextDecoder().decode(data);

export const decoders = {
  text: decodeText,
  json: (data) => JSON.parse(decodeText(data)),
  // No XML files so far. Corrupt ones don't throw, but become a document with an error.
  xml: (data) => new DOMParser().parseFromString(decodeText(data), 'text/xml'),
  binary: (data) => data,
  sound: (data) => data,
  image: async (data) => createTexture(await decodeImage(new Blob([data]))),
} satisfies Record<Exclude<AssetKind, 'atlas'>, AssetDecoder>;
