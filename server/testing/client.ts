// Headless client for tests: the game's services with the built tables and fake timers.

import fs from 'node:fs';
import { afterAll, vi } from 'vitest';
import { gunzipText } from '../../src/base/gzipUtils';
import { ConfigParser } from '../../src/data/configParser';
import { DataService } from '../../src/data/tables';
import { RedPointInitNavigator } from '../../src/game/badges/badgeTree';
import { Clock } from '../clock';
import { setQuiet } from '../log';
import type { TestGame } from './game';
import { startServices } from './services';

/**
 * Starts the client, once per test file. Mutes the log, and closes the server after the tests. Call it at the top level,
 * because Vitest ignores `afterAll` in other hooks.
 */
export function startClient(server: TestGame) {
  setQuiet(true);
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  const tables = new ConfigParser();
  tables.addPatchCfg(JSON.parse(gunzipText(fs.readFileSync('res/config.data'))));
  DataService.instance.setupData(tables);
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval'] });
  // Only `Clock.move` advances the time, so that results don't depend on the speed of the machine.
  const date = Date.now();
  Date.now = () => date;
  performance.now = Clock.now;
  Clock.sync();
  const services = startServices(server, (ms) => void vi.advanceTimersByTime(ms));
  RedPointInitNavigator.init();
  afterAll(() => server.close());
  return services;
}
