import fs from 'node:fs';
import type { IncomingMessage, ServerResponse } from 'node:http';
import os from 'node:os';
import path from 'node:path';
import { brotliDecompressSync } from 'node:zlib';
import { expect, it, vi } from 'vitest';
import { Files } from './files';

/** One packing after another: whether there is memory for it. */
const memory = vi.hoisted(() => [false, true, false, true]);
vi.mock('node:zlib', async (load) => {
  const zlib = await load<typeof import('node:zlib')>();
  const brotliCompress = (data: Buffer, options: object, done: (error: Error | null) => void): void =>
    memory.shift() === false ? done(new Error('no memory')) : zlib.brotliCompress(data, options, done);
  return { ...zlib, brotliCompress };
});

it('a file that could not be packed is packed for the next one who asks', async () => {
  const folder = fs.mkdtempSync(path.join(os.tmpdir(), 'files-'));
  const words = Array.from({ length: 5000 }, (_, i) => `word ${i * i}`).join(' ');
  fs.writeFileSync(path.join(folder, 'words.json'), words);
  const files = new Files([['/', folder]]);
  const ask = async (): Promise<number> => {
    let sent: Buffer | undefined;
    const response = {
      setHeader() {},
      writeHead: () => ({ end: (data: Buffer) => (sent = data) }),
    };
    const headers = { 'accept-encoding': 'br' };
    await files.serve(
      { url: '/words.json', headers } as never as IncomingMessage,
      response as never as ServerResponse,
    );
    expect(String(brotliDecompressSync(sent!))).toBe(words);
    return sent!.length;
  };
  await expect(ask()).rejects.toThrow('no memory');
  const quick = await ask();
  // More tightly, for those who come later.
  await expect.poll(ask).toBeLessThan(quick);
  expect(memory).toEqual([]);
  fs.rmSync(folder, { recursive: true });
});
