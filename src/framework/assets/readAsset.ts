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

/** Status codes of a busy server, or of a proxy on the way: asking again helps. */
const FOR_NOW = [408, 425, 429];
/** The server answered, and has no such file: asking again is no use. */
export class MissingFile extends Error {}

export interface ReadOptions {
  /** Past the browser's cache: what lies there is damaged. */
  fresh?: boolean;
  retry?: boolean;
}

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

async function fetchFile(
  address: string,
  { fresh, retry }: ReadOptions = {},
): Promise<Uint8Array<ArrayBuffer>> {
  let failures = 0;
  let stills = 0;
  for (let tries = 0; ; tries++) {
    const stop = new AbortController();
    try {
      // The browser's cache would let it wait for the request that stood still.
      return await fetchOnce(address, fresh || stills > 0, stop, stills + 1);
    } catch (error) {
      if (stop.signal.aborted) stills++;
      // While the server is away nothing can come: that is no fault of the file, and it is waited for.
      if (NetManager.instance.connected) failures++;
      if (!retry || failures > MOST_FAILURES || error instanceof MissingFile) throw error;
      await new Promise((next) => setTimeout(next, RETRY_MS[tries] ?? RETRY_MS.at(-1)));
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

const textOf = (data: Uint8Array): string => new TextDecoder().decode(data);

const readers: Record<Exclude<AssetKind, 'atlas'>, (data: Uint8Array<ArrayBuffer>) => unknown> = {
  text: textOf,
  json: (data) => JSON.parse(textOf(data)),
  xml: (data) => new DOMParser().parseFromString(textOf(data), 'text/xml'),
  binary: (data) => data,
  sound: (data) => data,
  image: async (data) => textureOf(await decode(new Blob([data]))),
};

export async function readAsset(
  address: string,
  kind: keyof typeof readers,
  options: ReadOptions,
): Promise<any> {
  return readers[kind](await fetchFile(address, options));
}
