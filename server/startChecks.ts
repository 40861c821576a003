// What would end a start is told before anything is built for it.

import fs from 'node:fs';
import { createServer, type Server } from 'node:http';
import { loadPlatform } from './platform';
import { addressFileOf, lockDatabase } from './player/sqlite';
import { databasePathIn } from './player/store';
import { LOCALHOST, type Settings } from './settings';

const PORT_ERRORS: Record<string, string> = { EADDRINUSE: 'taken', EACCES: 'kept by the system' };

export async function listen(http: Server, { port, host = LOCALHOST }: Settings): Promise<void> {
  await new Promise<void>((resolve, reject) => {
    http.once('error', (error: NodeJS.ErrnoException) => {
      const why = PORT_ERRORS[error.code!];
      reject(why ? new Error(`Port ${port} is ${why}; choose another one: npm start PORT=8090`) : error);
    });
    http.listen(port, host, resolve);
  });
}

/** Who starts the game a second time on the same data is told where it runs. */
export const writeAddressFile = ({ dataDir }: Settings, address: string): void =>
  fs.writeFileSync(addressFileOf(databasePathIn(dataDir)), address);

/** Fails in a sentence when the game runs already, its port is taken or the platform unknown. */
export async function checkStart(settings: Settings): Promise<void> {
  const { GAME_PLATFORM } = process.env;
  if (GAME_PLATFORM) await loadPlatform(GAME_PLATFORM);
  fs.mkdirSync(settings.dataDir, { recursive: true });
  lockDatabase(databasePathIn(settings.dataDir))();
  const http = createServer();
  await listen(http, settings);
  await new Promise((closed) => http.close(closed));
}
