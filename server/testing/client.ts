// Headless client for tests: the game's services with the built tables and fake timers.

import fs from 'node:fs';
import { vi } from 'vitest';
import { gunzipText } from '../../src/base/gzipUtils';
import { setErrorSink } from '../../src/base/report';
import { ConfigParser } from '../../src/data/configParser';
import { DataService } from '../../src/data/tables';
import { RedPointInitNavigator } from '../../src/game/badges/badgeTree';
import { setQuiet } from '../log';
import type { createTestGame } from './game';
import { startServices } from './services';

/** Starts the client, once per test file. Mutes the log until `stop` is called. */
export function startClient(server: ReturnType<typeof createTestGame>) {
  setQuiet(true);
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  const tables = new ConfigParser();
  tables.addPatchCfg(JSON.parse(gunzipText(fs.readFileSync('res/config.data'))));
  DataService.instance.setupData(tables);
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval'] });
  const services = startServices(server, (ms) => void vi.advanceTimersByTime(ms));
  RedPointInitNavigator.init();
  return {
    ...services,
    /** Closes the server and restores all mocks. */
    stop(): void {
      setErrorSink(null);
      vi.useRealTimers();
      vi.unstubAllGlobals();
      vi.restoreAllMocks();
      server.close();
      setQuiet(false);
    },
  };
}
