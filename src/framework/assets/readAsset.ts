// Fetches a file and turns it into what its kind stands for.

import { ImageSource, Texture } from 'pixi.js';
import { displaySettings } from '../../engine/display/displaySettings';
import { NetManager } from '../net/netManager';
import type { AssetKind } from './assetBundle';

/** Pauses before a load that failed is tried again. */
const RETRY_MS = [500, 1500];
/** They take some 17 s: when the network goes, the connection still seems to stand for 15. */
const MOST_FAILURES = 12;

/** Answers of a busy server, or of a proxy on the way: asking again helps. */
const FOR_NOW = [408, 425, 429];
/** The server answered, and has no such file: asking again is no use. */
class MissingFile extends Error {}

export interface ReadOptions {
  /** Past the browser's cache: what lies there is damaged. */
  fresh?: boolean;
  retry?: boolean;
}

async function fetchOnce(address: string, fresh = false): Promise<Response> {
  const response = await fetch(address, fresh ? { cache: 'reload' } : undefined);
  if (response.ok) return response;
  const reason = `status ${response.status}`;
  throw response.status < 500 && !FOR_NOW.includes(response.status)
    ? new MissingFile(reason)
    : new Error(reason);
}

async function fetchFile(address: string, { fresh, retry }: ReadOptions = {}): Promise<Response> {
  let failures = 0;
  for (let tries = 0; ; tries++) {
    try {
      return await fetchOnce(address, fresh);
    } catch (error) {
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

const readers: Record<Exclude<AssetKind, 'atlas'>, (response: Response) => Promise<unknown>> = {
  text: (response) => response.text(),
  json: (response) => response.json(),
  xml: async (response) => new DOMParser().parseFromString(await response.text(), 'text/xml'),
  binary: async (response) => new Uint8Array(await response.arrayBuffer()),
  sound: async (response) => new Uint8Array(await response.arrayBuffer()),
  // Browsers lose a body that is read as a blob while the page's own request for it is still under way.
  image: async (response) => textureOf(await decode(new Blob([await response.arrayBuffer()]))),
};

export async function readAsset(
  address: string,
  kind: keyof typeof readers,
  options: ReadOptions,
): Promise<any> {
  return readers[kind](await fetchFile(address, options));
}
