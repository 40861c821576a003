import { ImageSource, Texture } from 'pixi.js';
import { displaySettings } from '../../engine/display/displaySettings';
import { fetchWithStallTimeout, takePreloadedFile } from '../../page/fetchFile';
import { NetManager } from '../net/netManager';
import type { AssetKind } from './assetBundle';

const RETRY_DELAY_MS = 1500;
/** Takes 18 s. A lost connection is noticed after 15 s, and from then on failures don't count. */
const MAX_FAILURES = 13;
/** For required files that are missing or corrupt on the server. Longer, because each request costs data. */
const BROKEN_FILE_RETRY_DELAY_MS = 10_000;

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

const loadedFiles = new Set<string>();
export const countLoadedFiles = (): number => loadedFiles.size;

/** Throws if the file can't be loaded, or if the caller aborts `controller`. */
export async function fetchBytes(
  url: string,
  { bypassCache = false, controller }: { bypassCache?: boolean; controller?: AbortController } = {},
): Promise<Uint8Array<ArrayBuffer>> {
  const cache = bypassCache ? 'reload' : 'default';
  const preloadedFile = bypassCache ? undefined : takePreloadedFile(url);
  const { response, chunks } = await (preloadedFile ?? fetchWithStallTimeout(url, { cache }, controller));
  const { ok, status } = response;
  if (!ok) {
    const canRetry = status >= 500 || TRANSIENT_STATUSES.includes(status);
    throw canRetry ? new Error(`status ${status}`) : new MissingFileError(`status ${status}`);
  }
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
 * Loads and decodes a file. Retries bypass the browser cache, because it may hold a corrupt copy, and it queues requests
 * behind a stalled one for the same URL.
 */
export async function readAsset<T>(
  url: string,
  decode: AssetDecoder<T>,
  { retry = true, isRequired = false } = {},
): Promise<T> {
  let failureCount = 0;
  let isRetry = false;
  for (;;) {
    let hasArrived = false;
    try {
      const data = await fetchBytes(url, { bypassCache: isRetry });
      hasArrived = true;
      return await decode(data);
    } catch (error) {
      // Retries bypass the browser cache, so the file is corrupt on the server.
      const isCorrupt = hasArrived && isRetry;
      const isBroken = isCorrupt || error instanceof MissingFileError;
      // Failures without a connection say nothing about the file.
      if (NetManager.instance.connected) failureCount++;
      const canRetry = isRequired || (retry && !isBroken && failureCount < MAX_FAILURES);
      if (!canRetry) throw error;
      const delay = isBroken ? BROKEN_FILE_RETRY_DELAY_MS : RETRY_DELAY_MS;
      await new Promise((resolve) => setTimeout(resolve, delay));
      isRetry = true;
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

function scaleImage(image: ImageBitmap | HTMLImageElement, factor: number): HTMLCanvasElement {
  const canvas = document.createElement('canvas');
  canvas.width = Math.floor(image.width * factor);
  canvas.height = Math.floor(image.height * factor);
  canvas.getContext('2d')!.drawImage(image, 0, 0, canvas.width, canvas.height);
  return canvas;
}

/** Scales down images that exceed the maximum texture size, which would stay black. */
function createTexture(image: ImageBitmap | HTMLImageElement): Texture {
  const resolution = Math.min(1, displaySettings.maxTextureSize / Math.max(image.width, image.height));
  const resource = resolution < 1 ? scaleImage(image, resolution) : image;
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
