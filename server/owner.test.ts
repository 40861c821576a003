import { spawnSync } from 'node:child_process';
import fs from 'node:fs';
import os from 'node:os';
import path from 'node:path';
import { expect, it } from 'vitest';
import { holderOf, ownMark } from './owner';

it('a file is held by a living process only, not by a later one with the same number', () => {
  const file = path.join(fs.mkdtempSync(path.join(os.tmpdir(), 'owner-')), 'owner');
  const holder = (mark: string): number => {
    fs.writeFileSync(file, mark);
    return holderOf(file);
  };
  expect(holderOf(file)).toBe(0);
  expect(holder(ownMark())).toBe(process.pid);
  expect(holder(`${process.pid} 1`)).toBe(0);
  expect(holder(`${spawnSync('true').pid} `)).toBe(0);
  fs.rmSync(path.dirname(file), { recursive: true });
});
