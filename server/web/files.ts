// Serves the built page and the game's resources. Compressed files are cached in memory.

import { createHash } from 'node:crypto';
import fs from 'node:fs';
import type { IncomingMessage, ServerResponse } from 'node:http';
import path from 'node:path';
import { promisify } from 'node:util';
import { brotliCompress, constants, gunzipSync, gzip, gzipSync } from 'node:zlib';
import { fileVersionOf } from '../pageVersions';

export const CONTENT_TYPES: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json; charset=utf-8',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.webp': 'image/webp',
  '.jpg': 'image/jpeg',
  '.woff2': 'font/woff2',
  '.mp3': 'audio/mpeg',
  '.ogg': 'audio/ogg',
  '.wav': 'audio/wav',
};
const COMPRESSED_TYPES = ['.html', '.js', '.css', '.json', '.svg', '.wav'];
/** Types of gzip files. Brotli makes them smaller: see `getCompressibleContent`. */
const GZIPPED_TYPES = ['.data', '.bin'];
/** The version in a URL, such as "/res/img/6363e7~atlas.webp". */
const URL_VERSION = /(\w+)~/;
/** Brotli quality for the first request, and for later ones. The best quality takes seconds. */
const FAST_QUALITY = 5;
const BEST_QUALITY = 11;
const toBrotli = promisify(brotliCompress);
const toGzip = promisify(gzip);

interface CachedFile {
  mtimeMs: number;
  etag: string;
  /** Hash that pages put into the URL. */
  version: string;
  content: Buffer;
  /** Compressed content by encoding. */
  compressedByEncoding: Map<string, Promise<Buffer>>;
  /** True while compression with `BEST_QUALITY` is running, and afterwards. */
  isBestQualityRequested: boolean;
}

/** Returns the encodings in which a type of file can be sent, the best first. */
function encodingsFor(extension: string): string[] {
  if (COMPRESSED_TYPES.includes(extension)) return ['br', 'gzip'];
  return GZIPPED_TYPES.includes(extension) ? ['br'] : [];
}

/** Returns whether a URL always has the same content. Browsers must revalidate all others. */
function isImmutable(file: string, entry: CachedFile, urlVersion: string | undefined): boolean {
  // Pages of earlier builds request another version. They also get the current file, and reload soon: see
  // `pageUpdate.ts`.
  if (urlVersion) return urlVersion === entry.version;
  // Built scripts have a hash at the end of their names, such as "index-Db3ui46U.js".
  return /-[\w-]{8}\.\w+$/.test(file) && file.includes(`${path.sep}js${path.sep}`);
}

/** Folders by URL prefix. The first match wins. */
type Folders = [prefix: string, folder: string][];

export class StaticFiles {
  private readonly _entries = new Map<string, CachedFile>();

  constructor(private readonly _folders: Folders) {}

  /** Sends a file. Returns false if it doesn't exist. */
  async serve(request: IncomingMessage, response: ServerResponse): Promise<boolean> {
    const url = request.url ?? '/';
    const file = this.findFile(url.replace(URL_VERSION, ''));
    const entry = file && this.readFile(file);
    if (!entry) return false;
    const extension = path.extname(file);
    response.setHeader('Content-Type', CONTENT_TYPES[extension] ?? 'application/octet-stream');
    response.setHeader('ETag', entry.etag);
    const isCachedForever = isImmutable(file, entry, URL_VERSION.exec(url)?.[1]);
    response.setHeader('Cache-Control', isCachedForever ? 'public, max-age=31536000, immutable' : 'no-cache');
    if (request.headers['if-none-match'] === entry.etag) {
      response.writeHead(304).end();
      return true;
    }
    const acceptedEncodings = String(request.headers['accept-encoding'] ?? '');
    const encoding = encodingsFor(extension).find((candidate) => acceptedEncodings.includes(candidate));
    const data = encoding ? await compress(entry, encoding) : entry.content;
    if (encoding) response.setHeader('Content-Encoding', encoding);
    response.setHeader('Vary', 'Accept-Encoding');
    response.setHeader('Content-Length', data.length);
    response.writeHead(200).end(request.method === 'HEAD' ? undefined : data);
    return true;
  }

  /** Returns the path of the file for a URL, or null if the URL is invalid. The file may not exist. */
  private findFile(url: string): string | null {
    let urlPath: string;
    try {
      urlPath = decodeURIComponent(new URL(url, 'http://localhost').pathname);
    } catch {
      return null;
    }
    if (urlPath.includes('\0')) return null;
    const match = this._folders.find(([prefix]) => urlPath.startsWith(prefix));
    if (!match) return null;
    const [prefix, folder] = match;
    const file = path.resolve(folder, urlPath.slice(prefix.length) || 'index.html');
    // Reject files outside the folder, such as "../secret".
    return file.startsWith(folder + path.sep) ? file : null;
  }

  /** Reads a file, or returns the cached one if it hasn't changed. Returns null if it doesn't exist. */
  private readFile(file: string): CachedFile | null {
    // `statSync` alone would throw for invalid file names, such as too long ones.
    const stats = fs.existsSync(file) ? fs.statSync(file) : null;
    if (!stats?.isFile()) return null;
    const cached = this._entries.get(file);
    if (cached?.mtimeMs === stats.mtimeMs) return cached;
    const content = fs.readFileSync(file);
    const etag = `"${createHash('sha1').update(content).digest('hex').slice(0, 16)}"`;
    const version = fileVersionOf(content);
    const entry: CachedFile = {
      mtimeMs: stats.mtimeMs,
      etag,
      version,
      content,
      compressedByEncoding: new Map(),
      isBestQualityRequested: false,
    };
    this._entries.set(file, entry);
    return entry;
  }
}

const brotli = (data: Buffer, quality: number): Promise<Buffer> =>
  toBrotli(data, { params: { [constants.BROTLI_PARAM_QUALITY]: quality } });

const isGzip = (data: Buffer): boolean => data[0] === 0x1f && data[1] === 0x8b;
/** Repacks gzip files without compression, so that Brotli can compress their content. Returns other files unchanged. */
const getCompressibleContent = ({ content }: CachedFile): Buffer =>
  isGzip(content) ? gzipSync(gunzipSync(content), { level: 0 }) : content;

/** Runs best-quality compressions sequentially, so that they don't delay first requests. */
let compressionQueue: Promise<unknown> = Promise.resolve();

/** Returns the compressed file. Parallel requests share one compression. */
function compress(entry: CachedFile, encoding: string): Promise<Buffer> {
  const cached = entry.compressedByEncoding.get(encoding);
  if (!cached) return compressFast(entry, encoding);
  // The second request shows that the file is used often enough for the best quality. It still gets the cached data.
  if (encoding === 'br' && !entry.isBestQualityRequested) requestBestQuality(entry);
  return cached;
}
function compressFast(entry: CachedFile, encoding: string): Promise<Buffer> {
  const data = getCompressibleContent(entry);
  const compressedContent = encoding === 'br' ? brotli(data, FAST_QUALITY) : toGzip(data);
  entry.compressedByEncoding.set(encoding, compressedContent);
  // After an error, the next request retries.
  compressedContent.catch(() => entry.compressedByEncoding.delete(encoding));
  return compressedContent;
}
/** Replaces the cached Brotli data as soon as better ones are ready. */
function requestBestQuality(entry: CachedFile): void {
  const data = getCompressibleContent(entry);
  entry.isBestQualityRequested = true;
  compressionQueue = compressionQueue
    .then(() => brotli(data, BEST_QUALITY))
    .then(
      (result) => void entry.compressedByEncoding.set('br', Promise.resolve(result)),
      () => {
        // After an error, the next request retries.
        entry.isBestQualityRequested = false;
      },
    );
}
