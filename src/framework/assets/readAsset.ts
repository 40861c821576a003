// Fetches a file and turns it into what its kind stands for.

import { ImageSource, Texture } from 'pixi.js';
import { displaySettings } from '../../engine/display/displaySettings';
import { fetchWithStallTimeout } from '../../page/fetchFile';
import { NetManager } from '../net/netManager';
import type { AssetKind } from './assetBundle';

/** Pauses before a load that failed is tried again. */
const RETRY_DELAYS_MS = [500, 1500];
/** So many tries take some 17 s. When the network is lost, the connection is noticed as lost after 15. */
const MAX_FAILURES = 12;
/** A file that came and can't be read counts as so many: the phone may never be able to, and each try costs data. */
const UNREADABLE_PENALTY = 4;
/** Before a needed file is asked for again that stays missing or damaged on the server. */
const SERVER_RETRY_MS = 10_000;
/** What stands still has more time with each try, up to so many times: the line may have come back meanwhile. */
const MAX_TIMEOUT_FACTOR = 3;

/** Status codes of a busy server, or of a proxy on the way: asking again helps. */
const TRANSIENT_STATUSES = [408, 425, 429];
/** The server answered, and has no such file: asking again is no use. */
export class MissingFileError extends Error {}

/** Makes of a file's bytes what they stand for, and fails when they are damaged. */
export type AssetReader<T = any> = (data: Uint8Array<ArrayBuffer>) => T | Promise<T>;

export interface ReadOptions {
  read?: AssetReader;
  /** Nothing goes on without the file: it is asked for until it comes whole. */
  isNeeded?: boolean;
}

/** Files that no try could read. When they are asked for again, one look into the browser's store must do. */
const unreadableFiles = new Set<string>();

/** Files that have come whole, each counted once. */
const loadedFiles = new Set<string>();
export const countLoadedFiles = (): number => loadedFiles.size;

/** Fails when the file is lost, or when the caller aborts `stop`. */
export async function fetchBytes(
  address: string,
  fresh = false,
  stop?: AbortController,
  patience?: number,
): Promise<Uint8Array<ArrayBuffer>> {
  const init: RequestInit = { cache: fresh ? 'reload' : 'default' };
  const { response, parts } = await fetchWithStallTimeout(address, init, patience, stop);
  if (!response.ok) {
    const reason = `status ${response.status}`;
    throw response.status < 500 && !TRANSIENT_STATUSES.includes(response.status)
      ? new MissingFileError(reason)
      : new Error(reason);
  }
  loadedFiles.add(address);
  return concatBytes(parts);
}

function concatBytes(parts: Uint8Array[]): Uint8Array<ArrayBuffer> {
  const whole = new Uint8Array(parts.reduce((sum, { length }) => sum + length, 0));
  let at = 0;
  for (const part of parts) {
    whole.set(part, at);
    at += part.length;
  }
  return whole;
}

/**
 * A file that can't be read is a failed try like any other. Each further try goes past the browser's store, which keeps
 * for a year what came damaged, and would wait with this one for a request that stood still.
 */
export async function readAsset<T>(
  address: string,
  read: AssetReader<T>,
  { retry = true, isNeeded = false } = {},
): Promise<T> {
  let failures = unreadableFiles.delete(address) ? MAX_FAILURES : 0;
  let patience = 1;
  for (let tries = 0; ; tries++) {
    const stop = new AbortController();
    let hasCome = false;
    try {
      const data = await fetchBytes(address, tries > 0, stop, patience);
      hasCome = true;
      return await read(data);
    } catch (error) {
      if (stop.signal.aborted) patience = Math.min(patience + 1, MAX_TIMEOUT_FACTOR);
      const isMissing = error instanceof MissingFileError;
      const isAnswered = hasCome || isMissing;
      // While the server is away nothing can come: that is no fault of the file, and it is waited for.
      if (isAnswered) failures += UNREADABLE_PENALTY;
      else if (NetManager.instance.connected) failures++;
      const isHopeless = failures > MAX_FAILURES;
      if (isHopeless && hasCome) unreadableFiles.add(address);
      if (!isNeeded && (isHopeless || isMissing || !retry)) throw error;
      const pause =
        isHopeless && isAnswered ? SERVER_RETRY_MS : (RETRY_DELAYS_MS[tries] ?? RETRY_DELAYS_MS.at(-1));
      await new Promise((next) => setTimeout(next, pause));
    }
  }
}

async function decodeImage(data: Blob): Promise<ImageBitmap | HTMLImageElement> {
  if ('createImageBitmap' in globalThis) return createImageBitmap(data);
  const image = new Image();
  image.src = URL.createObjectURL(data);
  try {
    await image.decode();
  } finally {
    URL.revokeObjectURL(image.src);
  }
  return image;
}

/** A picture that is too long for the graphics card would stay black: it gets fewer pixels for the same size. */
function createTexture(picture: ImageBitmap | HTMLImageElement): Texture {
  const { width, height } = picture;
  const resolution = Math.min(1, displaySettings.maxTextureSize / Math.max(width, height));
  let resource: ImageBitmap | HTMLImageElement | HTMLCanvasElement = picture;
  if (resolution < 1) {
    resource = document.createElement('canvas');
    resource.width = Math.floor(width * resolution);
    resource.height = Math.floor(height * resolution);
    resource.getContext('2d')!.drawImage(picture, 0, 0, resource.width, resource.height);
  }
  return new Texture({
    source: new ImageSource({ resource, resolution, alphaMode: 'premultiply-alpha-on-upload' }),
  });
}

export const decodeText = (data: Uint8Array): string => new TextDecoder().decode(data);

export const readers: Record<Exclude<AssetKind, 'atlas'>, AssetReader> = {
  text: decodeText,
  json: (data) => JSON.parse(decodeText(data)),
  xml: (data) => new DOMParser().parseFromString(decodeText(data), 'text/xml'),
  binary: (data) => data,
  sound: (data) => data,
  image: async (data) => createTexture(await decodeImage(new Blob([data]))),
};
