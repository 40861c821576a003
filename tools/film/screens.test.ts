// What all screens show to two players, and what their buttons do, compared with reviewed files: screens/*.txt.
// After a change that is meant: npx vitest run tools/film/screens.test.ts -u, and read the difference.

import path from 'node:path';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { Clock } from '../../server/clock';
import { protocol } from '../../server/net/rules';
import { startClient } from '../../server/testing/client';
import { testGame } from '../../server/testing/game';
import {
  loadPackages,
  nameOf,
  openScreens,
  pathOf,
  press,
  pressEverything,
  questions,
  seenIn,
} from '../../server/testing/screens';
import type { FeatureId } from '../../src/base/ids';
import { RandomUtil } from '../../src/base/randomUtil';
import { Items, Money } from '../../src/data/cells';
import { ModuleId } from '../../src/data/features';
import { Currency } from '../../src/data/items';
import { rowsOf } from '../../src/data/tables';
import type { UIComponent } from '../../src/engine/ui/uiComponent';
import { UIInput } from '../../src/engine/ui/uiInput';
import { SystemPanels } from '../../src/framework/panels/systemPanels';
import { MusicConst } from '../../src/framework/sounds/musicConst';
import { AnimAvatarWrapper } from '../../src/game/comp/animAvatarWrapper';
import { GameModuleMgr } from '../../src/game/framework/gameModuleMgr';
import { moduleTable } from '../../src/game/framework/moduleTable';
import { serviceOf } from '../../src/game/framework/serviceMgr';
import { EuiSystemPanels, type SystemCommonPanel } from '../../src/login/panels/systemPanels';
import { ProtoCfgNetUtils } from '../../src/projectCore/net/protoCfgNetUtils';
import { UNOPENED_DIR } from '../content/paths';
import { playerSetups } from './players';
import { type Game, idOf, scenesOf, unopenedNames } from './scenes';
import { addAcquaintances, setUpCollector } from './testing/collector';
import { describeScreen, figures, nameOfPicture } from './testing/screenText';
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
  // Chat shows the device's time.
  vi.stubEnv('TZ', 'Asia/Shanghai');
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
  addAcquaintances(game);
  const showFigure = AnimAvatarWrapper.prototype.setAnimAvatar;
  vi.spyOn(AnimAvatarWrapper.prototype, 'setAnimAvatar').mockImplementation(function (
    this: AnimAvatarWrapper,
    ...how
  ) {
    figures.set(this, () => `${nameOfPicture(how[1])} ${this.animator?.animName}`);
    return showFigure.apply(this, how);
  });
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

/** The last one first. */
const openScreensNow = (): [FeatureId, UIComponent][] =>
  modules
    .getModuleList()
    .flatMap((id): [FeatureId, UIComponent][] => {
      const ui = modules.getModule<any>(id)?.cntlr?.ui;
      return ui ? [[id, ui]] : [];
    })
    .reverse();
const textsNow = (): Map<FeatureId, string[]> =>
  new Map(openScreensNow().map(([id, ui]) => [id, describeScreen(ui)]));
/** What follows from a press: requests, messages, and the lines that screens haven't shown before. */
function* effectsOf(press: () => void): Generator<string> {
  const before = textsNow();
  for (const [id, lines] of before) known.set(id, lines);
  for (const list of [requests, client.tips, questions]) list.length = 0;
  press();
  settle();
  const after = textsNow();
  for (const request of requests) yield `sends ${request}`;
  for (const question of questions) yield `asks ${question}`;
  for (const tip of client.tips) yield `says ${tip}`;
  const sounds = vi.mocked(MusicConst.playSound).mock.calls.splice(0);
  if (sounds.length > 0) yield `plays ${sounds.map(([file]) => nameOfPicture(file)).join(' ')}`;
  const closed = [...before.keys()].filter((id) => !after.has(id));
  if (closed.length > 0) yield `closes ${closed.map(nameOf).join(', ')}`;
  for (const [id, lines] of after) {
    const news = lines.filter((line) => !known.get(id)?.includes(line));
    if (!before.has(id)) yield `opens ${nameOf(id)}`;
    else if (news.length > 0) yield `${nameOf(id)} now shows`;
    for (const line of news) yield `  ${line}`;
  }
}

/** Steps that only make sense together: "=text" types, all others name what is pressed. */
const TOWER_TEAM = [0, 2, 3, 5, 6, 7].map((row) => `list_hero/${row}`);
const WALKS: [screen: keyof typeof ModuleId, ...steps: string[]][] = [
  ['ChallengeAbyss', ...TOWER_TEAM, 'btn_ok', 'list_card/1', 'btn_ok', 'list_card/0', 'btn_ok'],
  ['Chat', '=早安', 'btn_send', 'gp_channel/2', 'gp_friendList/0', '=晚安', 'btn_send'],
  ['Friend', 'btn_page1', '=松果', 'btn_find', 'btn_add', 'btn_addMe', 'btn_page2', 'btn_page0', 'btn_give'],
  ['Setting', '=VIP666', 'btn_affirm'],
  ['Player', 'btn_rename', '=新名字', 'btn_confirm'],
];
it('these steps lead there', async () => {
  const log = WALKS.flatMap(([screen, ...steps]) => {
    modules.closeModuleAll();
    const lines = [screen, ...effectsOf(() => modules.openUntyped(idOf(screen)))];
    for (const step of steps) {
      const objects = openScreensNow().flatMap(([, ui]) => [...seenIn(ui)]);
      const input = objects.find((each) => each instanceof UIInput);
      const button = objects.find((each) => pathOf(each).endsWith(`/${step}`));
      lines.push(step);
      if (step[0] === '=') input!.text = step.slice(1);
      else lines.push(...[...effectsOf(() => press(button!))].map((line) => `  ${line}`));
    }
    return lines;
  });
  modules.closeModuleAll();
  await expect(`${log.join('\n')}\n`).toMatchFileSnapshot(fileOf('walks'));
});

function pressAll(): string {
  const log: string[] = [];
  pressEverything(ModuleId.Lobby, settle, (name, _button, press) => {
    log.push(name.replace('/', ': '), ...[...effectsOf(press)].map((line) => `  ${line}`));
  });
  modules.closeModuleAll();
  return `${log.join('\n')}\n`;
}
it('presses send, say and change this', async () => {
  await expect(pressAll()).toMatchFileSnapshot(fileOf('presses'));
});
it('presses of one who can hardly pay do this', async () => {
  game.change(({ player }) => {
    for (const { id } of rowsOf('basicItems')) player.set(Items.at(id), 3);
    player.set(Money.at(Currency.gold), 900);
    player.set(Money.at(Currency.diamonds), 2500);
  });
  settle();
  await expect(pressAll()).toMatchFileSnapshot(fileOf('poorPresses'));
});

it('a question does what its buttons say', () => {
  loadPackages('res/login/uipkg.bin');
  const answers = (['btn_confirm', 'btn_cancel'] as const).map((name) => {
    const heard: string[] = [];
    const panel = new EuiSystemPanels().getCommonPanel(
      SystemPanels.CONFIRM_PANEL,
      () => heard.push('yes'),
      () => heard.push('no'),
      null,
      null,
    ) as SystemCommonPanel;
    panel.show('真的吗？');
    const button = panel[name]!;
    press(button);
    return [button.text, panel.txt_pmt!.text, ...heard];
  });
  expect(answers).toEqual([
    ['确定', '真的吗？', 'yes'],
    ['取消', '真的吗？', 'no'],
  ]);
});
