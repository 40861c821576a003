// The client of a test's player: the game's services with the built tables, and timers that only the test moves.

import fs from 'node:fs';
import { vi } from 'vitest';
import { gunzipText } from '../../src/base/gzipUtils';
import { setErrorSink } from '../../src/base/report';
import { ConfigParser } from '../../src/data/configParser';
import { DataService } from '../../src/data/tables';
import { RedPointInitNavigator } from '../../src/game/badges/badgeTree';
import { setQuiet } from '../log';
import type { testGame } from './game';
import { startServices } from './services';

/** Once for each test file. Nobody speaks until it stops. */
export function startClient(server: ReturnType<typeof testGame>) {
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
    /** Ends the game too, and whatever the test has put in its place. */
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
