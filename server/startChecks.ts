// Checks that the server can start: port, save data and platform.

import fs from 'node:fs';
import { createServer, type Server } from 'node:http';
import { loadPlatform } from './platform';
import { lockDatabase, urlFileOf } from './player/sqlite';
import { createFolder, databasePathIn } from './player/store';
import { LOCALHOST, type Settings } from './settings';

const PORT_ERRORS: Record<string, string> = {
  EADDRINUSE: 'is already in use',
  EACCES: 'requires administrator rights',
};

export async function listen(http: Server, { port, host = LOCALHOST }: Settings): Promise<void> {
  await new Promise<void>((resolve, reject) => {
    http.once('error', (error: NodeJS.ErrnoException) => {
      const reason = PORT_ERRORS[error.code!];
      reject(reason ? new Error(`Port ${port} ${reason}. Choose another one: npm start PORT=8090`) : error);
    });
    http.listen(port, host, resolve);
  });
}

/** Saves the server's URL, which is shown if the game is started again with the same data. */
export const writeAddressFile = ({ dataDir }: Settings, address: string): void =>
  fs.writeFileSync(urlFileOf(databasePathIn(dataDir)), address);

/** Throws if the game is already running, its port is in use or the platform module is missing. */
export async function checkStart(settings: Settings): Promise<void> {
  const { GAME_PLATFORM } = process.env;
  if (GAME_PLATFORM) await loadPlatform(GAME_PLATFORM);
  createFolder(settings.dataDir);
  lockDatabase(databasePathIn(settings.dataDir))();
  const http = createServer();
  await listen(http, settings);
  await new Promise((resolve) => http.close(resolve));
}
