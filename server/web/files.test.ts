import { createHash } from 'node:crypto';
import fs from 'node:fs';
import type { IncomingMessage, ServerResponse } from 'node:http';
import os from 'node:os';
import path from 'node:path';
import { brotliDecompressSync } from 'node:zlib';
import { expect, it, vi } from 'vitest';
import { StaticFiles } from './files';

/** Whether each compression succeeds, in order. */
const outcomes = vi.hoisted(() => [false, true, false, true]);
vi.mock('node:zlib', async (load) => {
  const zlib = await load<typeof import('node:zlib')>();
  const brotliCompress = (data: Buffer, options: object, done: (error: Error | null) => void): void =>
    outcomes.shift() === false ? done(new Error('no memory')) : zlib.brotliCompress(data, options, done);
  return { ...zlib, brotliCompress };
});

const serveFile = async (files: StaticFiles, url: string): Promise<Record<string, string | Buffer>> => {
  const result: Record<string, string | Buffer> = {};
  const response = {
    setHeader: (name: string, value: string) => (result[name] = value),
    writeHead: () => ({ end: (data: Buffer) => (result.body = data) }),
  };
  const headers = { 'accept-encoding': 'br' };
  await files.serve({ url, headers } as never as IncomingMessage, response as never as ServerResponse);
  return result;
};

it('retries a failed compression at the next request', async () => {
  const folder = fs.mkdtempSync(path.join(os.tmpdir(), 'files-'));
  const text = Array.from({ length: 5000 }, (_, i) => `word ${i * i}`).join(' ');
  fs.writeFileSync(path.join(folder, 'words.json'), text);
  const files = new StaticFiles([['/', folder]]);
  const ask = async (): Promise<number> => {
    const { body } = await serveFile(files, '/words.json');
    expect(String(brotliDecompressSync(body as Buffer))).toBe(text);
    return body.length;
  };
  await expect(ask()).rejects.toThrow('no memory');
  const quick = await ask();
  // Later requests get the better compression.
  await expect.poll(ask).toBeLessThan(quick);
  expect(outcomes).toEqual([]);
  fs.rmSync(folder, { recursive: true });
});

it('browsers cache a file permanently only if it has the requested version', async () => {
  const folder = fs.mkdtempSync(path.join(os.tmpdir(), 'files-'));
  const versionOf = (text: string): string => createHash('sha1').update(text).digest('hex').slice(0, 6);
  fs.writeFileSync(path.join(folder, 'atlas.webp'), 'today');
  const files = new StaticFiles([['/', folder]]);
  for (const text of ['today', 'yesterday']) {
    const { body, ...headers } = await serveFile(files, `/${versionOf(text)}~atlas.webp`);
    expect(String(body)).toBe('today');
    expect(String(headers['Cache-Control']).includes('immutable')).toBe(text === 'today');
  }
  fs.rmSync(folder, { recursive: true });
});

it("URLs can't leave the public folder", async () => {
  const root = fs.mkdtempSync(path.join(os.tmpdir(), 'files-'));
  const write = (name: string): void => {
    fs.mkdirSync(path.dirname(path.join(root, name)), { recursive: true });
    fs.writeFileSync(path.join(root, name), name);
  };
  for (const name of ['public/seen.txt', 'public/in/seen.txt', 'secret.txt', 'public-not/secret.txt'])
    write(name);
  const files = new StaticFiles([
    ['/res/', path.join(root, 'public/in')],
    ['/', path.join(root, 'public')],
  ]);
  const ask = async (url: string): Promise<string> => String((await serveFile(files, url)).body ?? '');
  for (const prefix of ['/', '/res/', '/res/in/', '//'])
    for (const up of ['..', '%2e%2e', '.%2E', '..%2f..', '..%5c..', '....'])
      for (const slash of ['/', '%2f', '%2F', '%5c', '\\'])
        for (const target of [
          'secret.txt',
          'public-not/secret.txt',
          'public-not%2fsecret.txt',
          'res/secret.txt',
        ])
          expect(await ask(`${prefix}${up}${slash}${target}`), up + slash).not.toContain('secret');
  expect(await ask(path.join(root, 'secret.txt').replaceAll('/', '%2f'))).toBe('');
  expect([await ask('/seen.txt'), await ask('/res/seen.txt')].map(Boolean)).toEqual([true, true]);
  fs.rmSync(root, { recursive: true });
});
