// Fetches a file and turns it into what its kind stands for.

import { ImageSource, Texture } from 'pixi.js';
import { displaySettings } from '../../engine/display/displaySettings';
import { fetchWhole } from '../../page/line';
import { NetManager } from '../net/netManager';
import type { AssetKind } from './assetBundle';

/** Pauses before a load that failed is tried again. */
const RETRY_MS = [500, 1500];
/** So many tries take some 17 s. When the network is lost, the connection is noticed as lost after 15. */
const MOST_FAILURES = 12;
/** A file that came and can't be read counts as so many: the phone may never be able to, and each try costs data. */
const UNREADABLE = 4;
/** Before a needed file is asked for again that stays missing or damaged on the server. */
const SERVERS_MS = 10_000;
/** What stands still has more time with each try, up to so many times: the line may have come back meanwhile. */
const MOST_PATIENCE = 3;

/** Status codes of a busy server, or of a proxy on the way: asking again helps. */
const FOR_NOW = [408, 425, 429];
/** The server answered, and has no such file: asking again is no use. */
export class MissingFile extends Error {}

/** Makes of a file's bytes what they stand for, and fails when they are damaged. */
export type Reader<T = any> = (data: Uint8Array<ArrayBuffer>) => T | Promise<T>;

export interface ReadOptions {
  read?: Reader;
  /** Nothing goes on without the file: it is asked for until it comes whole. */
  isNeeded?: boolean;
}

/** Files that no try could read. When they are asked for again, one look into the browser's store must do. */
const unreadable = new Set<string>();

/** Files that have come whole, each counted once. */
const arrived = new Set<string>();
export const countArrived = (): number => arrived.size;

/** Fails when the file is lost, or when the caller aborts `stop`. */
export async function fetchOnce(
  address: string,
  fresh = false,
  stop?: AbortController,
  patience?: number,
): Promise<Uint8Array<ArrayBuffer>> {
  const init: RequestInit = { cache: fresh ? 'reload' : 'default' };
  const { response, parts } = await fetchWhole(address, init, patience, stop);
  if (!response.ok) {
    const reason = `status ${response.status}`;
    throw response.status < 500 && !FOR_NOW.includes(response.status)
      ? new MissingFile(reason)
      : new Error(reason);
  }
  arrived.add(address);
  return joined(parts);
}

function joined(parts: Uint8Array[]): Uint8Array<ArrayBuffer> {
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
  read: Reader<T>,
  { retry = true, isNeeded = false } = {},
): Promise<T> {
  let failures = unreadable.delete(address) ? MOST_FAILURES : 0;
  let patience = 1;
  for (let tries = 0; ; tries++) {
    const stop = new AbortController();
    let hasCome = false;
    try {
      const data = await fetchOnce(address, tries > 0, stop, patience);
      hasCome = true;
      return await read(data);
    } catch (error) {
      if (stop.signal.aborted) patience = Math.min(patience + 1, MOST_PATIENCE);
      const isMissing = error instanceof MissingFile;
      const isAnswered = hasCome || isMissing;
      // While the server is away nothing can come: that is no fault of the file, and it is waited for.
      if (isAnswered) failures += UNREADABLE;
      else if (NetManager.instance.connected) failures++;
      const isHopeless = failures > MOST_FAILURES;
      if (isHopeless && hasCome) unreadable.add(address);
      if (!isNeeded && (isHopeless || isMissing || !retry)) throw error;
      const pause = isHopeless && isAnswered ? SERVERS_MS : (RETRY_MS[tries] ?? RETRY_MS.at(-1));
      await new Promise((next) => setTimeout(next, pause));
    }
  }
}

async function decode(data: Blob): Promise<ImageBitmap | HTMLImageElement> {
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
function textureOf(picture: ImageBitmap | HTMLImageElement): Texture {
  const { width, height } = picture;
  const resolution = Math.min(1, displaySettings.longestSide / Math.max(width, height));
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

export const textOf = (data: Uint8Array): string => new TextDecoder().decode(data);

export const readers: Record<Exclude<AssetKind, 'atlas'>, Reader> = {
  text: textOf,
  json: (data) => JSON.parse(textOf(data)),
  xml: (data) => new DOMParser().parseFromString(textOf(data), 'text/xml'),
  binary: (data) => data,
  sound: (data) => data,
  image: async (data) => textureOf(await decode(new Blob([data]))),
};
