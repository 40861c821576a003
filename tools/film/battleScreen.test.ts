// A battle as the player sees it, with its buttons, compared with a reviewed file: screens/battle.txt. It is fought with
// the frozen content of tools/battle/stories.test.ts.
// After a change that is meant: npx vitest run tools/film/battleScreen.test.ts -u, and read the difference.

import fs from 'node:fs';
import path from 'node:path';
import { ImageSource, Texture } from 'pixi.js';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { startClient } from '../../server/testing/client';
import { testGame } from '../../server/testing/game';
import { openScreens, pathOf, press, seenIn } from '../../server/testing/screens';
import { gunzipText } from '../../src/base/gzipUtils';
import type { Node } from '../../src/engine/display/node';
import { UIComponent } from '../../src/engine/ui/uiComponent';
import { readers } from '../../src/framework/assets/readAsset';
import { MusicConst } from '../../src/framework/sounds/musicConst';
import { AssetFactory } from '../../src/game/battle/avatar/avatars';
import { registerModeFactory } from '../../src/game/battle/modes';
import type { UIModel } from '../../src/game/battle/uiModel';
import { serviceOf } from '../../src/game/framework/serviceMgr';
import { ProtoCfgNetUtils } from '../../src/projectCore/net/protoCfgNetUtils';
import { installBuiltContent } from '../battle/content';
import { install } from '../battle/install';
import { levelParam } from '../battle/simulatedPlayer';
import { playerSetups } from './players';
import { describeScreen, figures, figuresIn, nameOfPicture } from './testing/screenText';

const CONTENT = path.resolve(import.meta.dirname, '../battle/testing/stories.data');
const FRAME_MS = 16;
const STEP_FRAMES = 10;
/** Only the pointer's double taps look at this clock. */
const TIME = 1000;

let client: ReturnType<typeof startClient>;
beforeAll(() => {
  Object.defineProperty(performance, 'now', { configurable: true, writable: true, value: () => TIME });
  const game = testGame();
  game.change(playerSetups.late);
  client = startClient(game);
  openScreens(game);
  readers.image = () => new Texture({ source: new ImageSource({ width: 8, height: 8 }) });
  vi.stubGlobal('fetch', async (file: string) => new Response(new Uint8Array(fs.readFileSync(file))));
  // The result is the server's.
  vi.spyOn(ProtoCfgNetUtils, 'send').mockImplementation(() => {});
  const { tables } = installBuiltContent();
  const frozen = JSON.parse(gunzipText(fs.readFileSync(CONTENT)));
  install({ tables: { ...tables, ...frozen.tables }, scripts: frozen.scripts });
  for (const kind of ['buildSpineBoneAvatarFromPath', 'buildMovieClipAvatarFromPath'] as const) {
    const build = AssetFactory[kind] as (file: string, ...how: any[]) => any;
    vi.spyOn(AssetFactory, kind).mockImplementation((file: string, ...how: any[]) => {
      const avatar = build(file, ...how);
      const node: Node = avatar.getContainer();
      figures.set(node, () => {
        const { x, y } = node.localToGlobalEx(0, 0);
        return `${nameOfPicture(file)} ${avatar.getAnimator()?.animName} @${Math.round(x)},${Math.round(y)}`;
      });
      return avatar;
    });
  }
  registerModeFactory();
});
afterAll(() => {
  client.stop();
  delete (performance as { now?: unknown }).now;
});

/** Files are loaded meanwhile. */
async function pass(ms: number): Promise<void> {
  for (let at = 0; at < ms; at += STEP_FRAMES * FRAME_MS) {
    await new Promise(setImmediate);
    vi.advanceTimersByTime(STEP_FRAMES * FRAME_MS);
    client.frames(STEP_FRAMES);
  }
}

/** The screen of the battle, and panels over it. */
function* screensIn(node: Node): Generator<UIComponent> {
  for (const child of node.children) {
    if (child.owner instanceof UIComponent) yield child.owner;
    else if (!child.owner) yield* screensIn(child);
  }
}

/** What is pressed every two seconds, unless cards are offered: one of them is taken first. */
const PRESSES = [
  ...['', '', 'btn_pause', 'btn_goOn', 'btn_helper', 'btn_tab1', 'btn_tab2', 'btn_tab0', 'btn_close'],
  ...['btn_speed'],
  ...['', '', 'list_skill/0', 'comp_cardList/list_card/2', '', '', 'btn_pause', 'btn_quit', ''],
];
const CARD = 'comp_roguelike/list_card/1';

it('a battle is shown as it is fought', async () => {
  const log: string[] = [];
  const events = serviceOf('BattleEventService');
  const team = { heroes: [101, 202, 303, 404, 505], level: 14, star: 16 };
  events.enterBattle(JSON.stringify(levelParam(team, 4, 1)));
  await pass(500);
  const ui = events.getCurBattleScene()!.battleModel.getModel('uiModel') as UIModel;
  const presses = [...PRESSES];
  let before: string[] = [];
  for (let second = 2; presses.length > 0; second += 2) {
    const objects = [...screensIn(ui.getRootUI())].reverse().flatMap((each) => [...seenIn(each)]);
    const find = (name: string) => objects.find((each) => pathOf(each).endsWith(`/${name}`));
    const name = find(CARD) ? CARD : presses.shift();
    if (name) {
      log.push(`presses ${name}`);
      press(find(name)!);
    }
    await pass(2000);
    const lines = [...screensIn(ui.getRootUI())].flatMap(describeScreen);
    log.push(`# ${second} s`, ...lines.filter((line) => !before.includes(line)));
    before = lines;
    if (second % 10 === 0) log.push(...[...figuresIn(ui.getRootUI())].slice(0, 12));
    const sounds = vi
      .mocked(MusicConst.playSound)
      .mock.calls.splice(0)
      .map(([file]) => nameOfPicture(file));
    if (sounds.length > 0) log.push(`sounds ${[...new Set(sounds)].join(' ')}`);
  }
  await expect(`${log.join('\n')}\n`).toMatchFileSnapshot(
    path.join(import.meta.dirname, 'screens/battle.txt'),
  );
});
