// The built page and the game's resources, packed once and then served from memory.

import { createHash } from 'node:crypto';
import fs from 'node:fs';
import type { IncomingMessage, ServerResponse } from 'node:http';
import path from 'node:path';
import { promisify } from 'node:util';
import { brotliCompress, constants, gunzipSync, gzip, gzipSync } from 'node:zlib';
import { fileVersionOf, OLD_FILES_DIR, oldFileName } from '../pageVersions';

const TYPES: Record<string, string> = {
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
/** Data files are packed themselves, but not as tightly as the way to the browser can be. */
const RECOMPRESSED_TYPES = ['.data', '.bin'];
/** How tightly a file is packed for whoever asks first, and for all who come after: that takes seconds. */
const FAST_QUALITY = 5;
const BEST_QUALITY = 11;
const toBrotli = promisify(brotliCompress);
const toGzip = promisify(gzip);

interface Entry {
  time: number;
  etag: string;
  version: string;
  plain: Buffer;
  packed: Map<string, Promise<Buffer>>;
  /** The tightest packing is under way or done. */
  isSmall: boolean;
}

/** Address prefix to folder; the first match wins. */
type Folders = [prefix: string, folder: string][];

export class StaticFiles {
  private readonly _entries = new Map<string, Entry>();

  constructor(
    private readonly _folders: Folders,
    private readonly _kept = OLD_FILES_DIR,
  ) {}

  /** False when there is no such file. */
  async serve(request: IncomingMessage, response: ServerResponse): Promise<boolean> {
    const url = request.url ?? '/';
    // Pages of earlier builds request "atlas.webp?v=6363e7" instead of "6363e7~atlas.webp".
    const [prefix = '', version = /\?v=(\w+)$/.exec(url)?.[1]] = /(\w+)~/.exec(url) ?? [];
    const file = this.find(url.replace(prefix, ''));
    if (!file) return false;
    let entry = this.read(file);
    // Pages of the build before know where each picture lay in yesterday's file.
    if (version && entry?.version !== version)
      entry = this.read(path.join(this._kept, oldFileName(version, file))) ?? entry;
    if (!entry) return false;
    const extension = path.extname(file);
    response.setHeader('Content-Type', TYPES[extension] ?? 'application/octet-stream');
    response.setHeader('ETag', entry.etag);
    // A name or version with a digest never changes its contents; everything else is asked for again.
    const lasting = version
      ? entry.version === version
      : /-[\w-]{8}\.\w+$/.test(file) && file.includes(`${path.sep}js${path.sep}`);
    response.setHeader('Cache-Control', lasting ? 'public, max-age=31536000, immutable' : 'no-cache');
    if (request.headers['if-none-match'] === entry.etag) {
      response.writeHead(304).end();
      return true;
    }
    const accepted = String(request.headers['accept-encoding'] ?? '');
    const codings = COMPRESSED_TYPES.includes(extension)
      ? ['br', 'gzip']
      : RECOMPRESSED_TYPES.includes(extension)
        ? ['br']
        : [];
    const coding = codings.find((each) => accepted.includes(each));
    const data = coding ? await pack(entry, coding) : entry.plain;
    if (coding) response.setHeader('Content-Encoding', coding);
    response.setHeader('Vary', 'Accept-Encoding');
    response.setHeader('Content-Length', data.length);
    response.writeHead(200).end(request.method === 'HEAD' ? undefined : data);
    return true;
  }

  private find(url: string): string | null {
    let address: string;
    try {
      address = decodeURIComponent(new URL(url, 'http://localhost').pathname);
    } catch {
      return null;
    }
    if (address.includes('\0')) return null;
    for (const [prefix, folder] of this._folders) {
      if (!address.startsWith(prefix)) continue;
      const rest = address.slice(prefix.length) || 'index.html';
      const file = path.resolve(folder, rest);
      if (!file.startsWith(folder + path.sep)) return null;
      return file;
    }
    return null;
  }

  private read(file: string): Entry | null {
    // Strangers ask for names that no disk could have: `statSync` would throw.
    const stat = fs.existsSync(file) ? fs.statSync(file) : null;
    if (!stat?.isFile()) return null;
    const known = this._entries.get(file);
    if (known?.time === stat.mtimeMs) return known;
    const plain = fs.readFileSync(file);
    const etag = `"${createHash('sha1').update(plain).digest('hex').slice(0, 16)}"`;
    const version = fileVersionOf(plain);
    const entry = { time: stat.mtimeMs, etag, version, plain, packed: new Map(), isSmall: false };
    this._entries.set(file, entry);
    return entry;
  }
}

const brotli = (data: Buffer, quality: number): Promise<Buffer> =>
  toBrotli(data, { params: { [constants.BROTLI_PARAM_QUALITY]: quality } });

/** The same data in the same format, without its own packing. */
const toUncompressedGzip = (data: Buffer): Buffer => gzipSync(gunzipSync(data), { level: 0 });
const isGzip = (data: Buffer): boolean => data[0] === 0x1f && data[1] === 0x8b;

/** Files are packed tightly one at a time, so that whoever waits for a first packing comes before. */
let compressionQueue: Promise<unknown> = Promise.resolve();

/** Many may ask for a file at once: all wait for the same packing. */
function pack(entry: Entry, coding: string): Promise<Buffer> {
  const known = entry.packed.get(coding);
  if (known && (entry.isSmall || coding !== 'br')) return known;
  const data = isGzip(entry.plain) ? toUncompressedGzip(entry.plain) : entry.plain;
  if (known) {
    entry.isSmall = true;
    compressionQueue = compressionQueue
      .then(() => brotli(data, BEST_QUALITY))
      .then(
        (small) => entry.packed.set(coding, Promise.resolve(small)),
        () => (entry.isSmall = false),
      );
    return known;
  }
  const packed = coding === 'br' ? brotli(data, FAST_QUALITY) : toGzip(data);
  entry.packed.set(coding, packed);
  // Whoever asks next tries again.
  packed.catch(() => entry.packed.delete(coding));
  return packed;
}
