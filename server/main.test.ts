import { fork } from 'node:child_process';
import { once } from 'node:events';
import fs from 'node:fs';
import os from 'node:os';
import path from 'node:path';
import { expect, it } from 'vitest';

it('stops if the process that started it has ended', async () => {
  const dataDir = fs.mkdtempSync(path.join(os.tmpdir(), 'orphan-'));
  const child = fork('server/main.ts', {
    execArgv: ['--import', 'tsx'],
    env: { ...process.env, PORT: '0', DATA_DIR: dataDir },
    stdio: ['ignore', 'ignore', 'ignore', 'ipc'],
    timeout: 120_000,
    killSignal: 'SIGKILL',
  });
  child.disconnect();
  expect(await once(child, 'exit')).toEqual([0, null]);
  fs.rmSync(dataDir, { recursive: true });
});
