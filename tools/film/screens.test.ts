// What all screens show to two players, and what their buttons do, compared with reviewed files: screens/*.txt.
// After a change that is meant: npx vitest run tools/film/screens.test.ts -u, and read the difference.

import path from 'node:path';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { Clock } from '../../server/clock';
import { protocol } from '../../server/net/rules';
import { startClient } from '../../server/testing/client';
import { testGame } from '../../server/testing/game';
import { loadPackages, nameOf, openScreens, pressEverything, questions } from '../../server/testing/screens';
import type { FeatureId } from '../../src/base/ids';
import { RandomUtil } from '../../src/base/randomUtil';
import { ModuleId } from '../../src/data/features';
import { GameModuleMgr } from '../../src/game/framework/gameModuleMgr';
import { moduleTable } from '../../src/game/framework/moduleTable';
import { serviceOf } from '../../src/game/framework/serviceMgr';
import { ProtoCfgNetUtils } from '../../src/projectCore/net/protoCfgNetUtils';
import { UNOPENED_DIR } from '../content/paths';
import { playerSetups } from './players';
import { type Game, idOf, scenesOf, unopenedNames } from './scenes';
import { setUpCollector } from './testing/collector';
import { describeScreen } from './testing/screenText';
import { addUnopened } from './unopened';

const START = Date.parse('2026-12-23T02:00Z');
/** A reading of the clock that only pointers move. */
const TIME = 1000;
/** A step that draws more numbers than before doesn't change the next ones. */
function reseed(): void {
  const chance = new RandomUtil(16807, 0, 2147483647, 1);
  vi.spyOn(Math, 'random').mockImplementation(() => chance.nextFloat());
}

let game: ReturnType<typeof testGame>;
let client: ReturnType<typeof startClient>;
const requests: string[] = [];
beforeAll(() => {
  reseed();
  vi.spyOn(Date, 'now').mockReturnValue(START);
  Object.defineProperty(performance, 'now', { configurable: true, writable: true, value: () => TIME });
  Clock.move(START - Clock.now());
  game = testGame();
  // Suggested friends come in the order of their numbers.
  const { db } = game.game.store;
  const all = db.all.bind(db) as (sql: string, ...values: never[]) => never[];
  vi.spyOn(db, 'all').mockImplementation((sql, ...values) =>
    all(sql.replace('random()', 'uid'), ...(values as never[])),
  );
  game.change(playerSetups.middle);
  client = startClient(game);
  openScreens(game);
  loadPackages(`${UNOPENED_DIR}/screens.bin`);
  addUnopened();
  const names = new Map(Object.entries(protocol).map(([name, { id }]) => [id, name]));
  const send = ProtoCfgNetUtils.send.bind(ProtoCfgNetUtils);
  vi.spyOn(ProtoCfgNetUtils, 'send').mockImplementation((id, request, callback) => {
    requests.push(`${names.get(id)} ${JSON.stringify(request)}`);
    send(id, request, callback);
  });
  vi.spyOn(serviceOf('BattleEventService'), 'enterBattle').mockImplementation(() => {});
});
afterAll(() => {
  client.stop();
  delete (performance as { now?: unknown }).now;
});
const modules = GameModuleMgr.me;
const fileOf = (name: string): string => path.resolve(import.meta.dirname, `screens/${name}.txt`);
function settle(): void {
  reseed();
  client.wait();
}

/** What each screen has shown last. */
const known = new Map<FeatureId, string[]>();
function showAll(): string {
  const running: Game = { service: serviceOf, open: (id, data) => void modules.openUntyped(id, data) };
  const names = [...moduleTable.map(({ name }) => name), ...unopenedNames];
  const texts = names.flatMap((module) =>
    scenesOf(module).flatMap(({ name = '', player = 'late', press, data, play, ms = 0 }) => {
      if (player !== 'late' || press) return [];
      modules.closeModuleAll();
      const title = `# ${module} ${name}`.trimEnd();
      try {
        if (play) play(running);
        else running.open(idOf(module), data?.(running));
        settle();
        client.frames(ms / 16);
      } catch {
        return `${title}\nneeds what the player has not got`;
      }
      const ui = modules.getModule<any>(idOf(module))?.cntlr?.ui;
      const lines = ui ? describeScreen(ui) : ['does not open'];
      if (!known.has(idOf(module))) known.set(idOf(module), lines);
      return [title, ...lines].join('\n');
    }),
  );
  modules.closeModuleAll();
  return `${texts.join('\n\n')}\n`;
}

it('screens show a player who has begun', async () => {
  await expect(showAll()).toMatchFileSnapshot(fileOf('middle'));
});
it('screens show one of whom no two numbers are equal', async () => {
  game.change(setUpCollector);
  settle();
  await expect(showAll()).toMatchFileSnapshot(fileOf('collector'));
});

const openNow = (): Map<FeatureId, string[]> =>
  new Map(
    modules.getModuleList().flatMap((id) => {
      const ui = modules.getModule<any>(id)?.cntlr?.ui;
      return ui ? [[id, describeScreen(ui)] as const] : [];
    }),
  );
it('presses send, say and change this', async () => {
  const log: string[] = [];
  pressEverything(ModuleId.Lobby, settle, (name, _button, press) => {
    const before = openNow();
    for (const [id, lines] of before) known.set(id, lines);
    for (const list of [requests, client.tips, questions]) list.length = 0;
    press();
    settle();
    const after = openNow();
    log.push(name.replace('/', ': '));
    const note = (text: string): void => void log.push(`  ${text}`);
    for (const request of requests) note(`sends ${request}`);
    for (const question of questions) note(`asks ${question}`);
    for (const tip of client.tips) note(`says ${tip}`);
    const closed = [...before.keys()].filter((id) => !after.has(id));
    if (closed.length > 0) note(`closes ${closed.map(nameOf).join(', ')}`);
    for (const [id, lines] of after) {
      const news = lines.filter((line) => !known.get(id)?.includes(line));
      if (!before.has(id)) note(`opens ${nameOf(id)}`);
      else if (news.length > 0) note(`${nameOf(id)} now shows`);
      for (const line of news) note(`  ${line}`);
    }
  });
  await expect(`${log.join('\n')}\n`).toMatchFileSnapshot(fileOf('presses'));
});
