// What would end a start is told before anything is built for it.

import fs from 'node:fs';
import { createServer, type Server } from 'node:http';
import { loadPlatform } from './platform';
import { addressBeside, claim } from './player/sqlite';
import { fileIn } from './player/store';
import { type Settings, THIS_MACHINE } from './settings';

const UNUSABLE: Record<string, string> = { EADDRINUSE: 'taken', EACCES: 'kept by the system' };

export async function listen(http: Server, { port, host = THIS_MACHINE }: Settings): Promise<void> {
  await new Promise<void>((resolve, reject) => {
    http.once('error', (error: NodeJS.ErrnoException) => {
      const why = UNUSABLE[error.code!];
      reject(why ? new Error(`Port ${port} is ${why}; choose another one: npm start PORT=8090`) : error);
    });
    http.listen(port, host, resolve);
  });
}

/** Who starts the game a second time on the same data is told where it runs. */
export const leaveAddress = ({ dataDir }: Settings, address: string): void =>
  fs.writeFileSync(addressBeside(fileIn(dataDir)), address);

/** Fails in a sentence when the game runs already, its port is taken or the platform unknown. */
export async function checkStart(settings: Settings): Promise<void> {
  const { GAME_PLATFORM } = process.env;
  if (GAME_PLATFORM) await loadPlatform(GAME_PLATFORM);
  fs.mkdirSync(settings.dataDir, { recursive: true });
  claim(fileIn(settings.dataDir))();
  const http = createServer();
  await listen(http, settings);
  await new Promise((closed) => http.close(closed));
}
