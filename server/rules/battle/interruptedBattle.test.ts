// A battle from the request until its result dialog closes, interrupted at every stage. It is paid and rewarded once,
// and its result is seen, unless new rules cancel it.

import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { BattleModeFactory } from '../../../src/battle/core/scene/battleCommands';
import { BattleScene } from '../../../src/battle/core/scene/battleScene';
import type { BattleConfig } from '../../../src/battle/define/battleConfig';
import { Item } from '../../../src/data/items';
import { ModeType } from '../../../src/data/modeType';
import { Items, Level, Mails, TaskProgress } from '../../../src/data/storedValues';
import { FloatTipsManager } from '../../../src/framework/panels/floatTips';
import { LocalStorage } from '../../../src/framework/utils/localStorage';
import { GameModuleMgr } from '../../../src/game/registry/gameModuleMgr';
import {
  BattleEventService,
  type VerifiedBattleEnd,
} from '../../../src/game/services/battle/battleEventService';
import { ModuleEvent } from '../../../src/projectCore/modules/baseModuleMgr';
import { ProtoSendHelper } from '../../../src/projectCore/net/sendHelpers';
import { UserGenericData } from '../../../src/protocol/records/userGenericData';
import { installBuiltContent } from '../../../tools/battle/content';
import { play } from '../../../tools/battle/play';
import { SimulatedPlayer } from '../../../tools/battle/simulatedPlayer';
import { createTestGame, type TestGame } from '../../testing/game';
import { TaskType } from '../common/counters';
import { isVerifying } from './verifyPool';

/** Progress at the time of the interruption. */
const Moment = {
  REQUESTED: 0,
  GRANTED: 1,
  ENTERED: 2,
  FOUGHT: 3,
  RECEIVED: 4,
  ANSWERED: 5,
  JUDGED: 6,
  SHOWN: 7,
  CLOSED: 8,
} as const;
const INTERRUPTIONS = [
  'reload',
  'lost connection',
  'server restart',
  'reload and restart',
  'update',
] as const;
const cases = Object.entries(Moment).flatMap(([name, moment]) =>
  // Without a reload, the request queue repeats lost requests.
  INTERRUPTIONS.filter((name) => moment >= Moment.ENTERED || /reload|update/.test(name)).map(
    (interruption) => ({
      name,
      moment,
      interruption,
    }),
  ),
);

const buildBattleScene = BattleModeFactory.buildBattleScene.bind(BattleModeFactory);
const net = ProtoSendHelper.instance;
let game: TestGame;
let page: ReturnType<typeof load>;
/** Moment at which messages and the player stop. */
let reach: number;
/** Number of results that have arrived at a page. */
let received: number;
let closedResults: number;
/** Storage of the browser. */
let storage: Map<string, string>;
/** Cached, because the battle is the same each time. */
let end: string | undefined;
beforeEach(() => {
  installBuiltContent();
  vi.spyOn(Math, 'random').mockReturnValue(0.5);
  vi.spyOn(FloatTipsManager.instance, 'addCustomTips').mockImplementation(() => {});
  storage = new Map();
  vi.spyOn(LocalStorage, 'getLocalString').mockImplementation((key) => storage.get(key) ?? null);
  vi.spyOn(LocalStorage, 'setLocalString').mockImplementation((key, text) => void storage.set(key, text));
  game = createTestGame();
  game.game.settings.version = 'today';
  game.ask('GenGetUserInfo');
  vi.spyOn(UserGenericData.instance, 'get').mockImplementation((value) => game.player.get(value));
  received = closedResults = 0;
});
afterEach(() => {
  vi.restoreAllMocks();
  game.close();
});

/** Loads a page, which replaces the previous one. */
function load() {
  let onResult: (result: VerifiedBattleEnd) => void;
  let onClosed: (event: { data: number }) => void;
  let openResult: number | null = null;
  let scene: BattleScene | null = null;
  vi.spyOn(GameModuleMgr.me, 'on').mockImplementation((event, handler: any, receiver) => {
    if (event === ModuleEvent.CLOSE) onClosed = handler.bind(receiver);
  });
  vi.spyOn(GameModuleMgr.me, 'openModule').mockImplementation((id) => {
    openResult = id;
    return true;
  });
  vi.spyOn(BattleModeFactory, 'buildBattleScene').mockImplementation((mode) => {
    if (mode !== ModeType.chapter) return buildBattleScene(mode);
    const built = new BattleScene(mode);
    vi.spyOn(built, 'enterBattle').mockImplementation((enterParam) => {
      built.battleId = enterParam.battleId;
      built.enterBattleParam = { battleScene: built, enterParam, replayParam: null };
    });
    vi.spyOn(built, 'leaveBattle').mockImplementation(() => built.fire('leaveSceneSucc', { succ: true }));
    scene = built;
    return built;
  });
  vi.spyOn(net, 'on_PushBattleEnd').mockImplementation((handler) => void (onResult = handler));
  vi.spyOn(net, 'MainLevelGetLastFightInfo').mockImplementation((onReply) =>
    onReply!(game.ask('MainLevelGetLastFightInfo')),
  );
  vi.spyOn(net, 'PveBattleEnd').mockImplementation((fightEndParam, onReply) => {
    if (reach < Moment.RECEIVED) return;
    const reply = game.ask('PveBattleEnd', { fightEndParam });
    if (reach >= Moment.ANSWERED) onReply?.(reply);
  });
  UserGenericData.instance.clearAllListeners();
  const service = new BattleEventService();
  service.init();
  return {
    service,
    tapFight(): void {
      service.requestBattle((done) => {
        if (reach < Moment.GRANTED) return;
        const reply = game.ask('MainLevelFightStart', { clientVersion: '', chapterId: 1 });
        if (reach >= Moment.ENTERED) done(reply);
      });
    },
    /** Fights until the result was sent, as the battle does, and again after a lost connection. */
    fight(): void {
      if (!scene || scene.hasDisposed() || reach < Moment.FOUGHT) return;
      const { battleId, modeType } = scene;
      const battle = scene;
      if (service.stage === 'loading') battle.fire('enterSceneSucc', { succ: true });
      end ??= JSON.stringify(
        play(battle.enterBattleParam!.enterParam as BattleConfig, { player: new SimulatedPlayer(1) })
          .verifiedResult,
      );
      battle.setBattleEndParam({ ...JSON.parse(end), battleId });
      service.sendBattelResult(battleId, battle.battleEndParam!, vi.fn(), (result) => {
        const leave = () => battle.fire('leaveSceneSucc', { succ: true });
        if (service.finishIfCancelled(result)) leave();
        else service.showPveResultPanel(modeType, battle, result.rewards, leave);
      });
    },
    /** Delivers results, and closes the result dialog. */
    finish(): void {
      const results = game.pushes('on_PushBattleEnd');
      if (reach >= Moment.SHOWN) for (const result of results.slice(received)) onResult(result);
      received = results.length;
      if (reach < Moment.CLOSED || openResult === null) return;
      const data = openResult;
      openResult = null;
      closedResults++;
      onClosed({ data });
    },
  };
}
const waitForVerification = (): Promise<void> => expect.poll(() => isVerifying(game.uid)).toBe(false);

it.each(cases)('$name, then $interruption', async ({ moment, interruption }) => {
  const stamina = (): number => game.player.get(Items.byId(Item.stamina));
  const mails = (): number => game.player.ids(Mails).length;
  const before = [stamina(), mails()];
  const isReload = !['lost connection', 'server restart'].includes(interruption);
  const isKilled = !['reload', 'lost connection'].includes(interruption);
  reach = moment;
  page = load();
  page.tapFight();
  // A killed server loses its verification results.
  const { runForPlayer } = game.game;
  game.game.runForPlayer = (uid, name, ...work) =>
    isKilled && moment < Moment.JUDGED && name === 'end of the battle'
      ? { body: new Uint8Array() }
      : runForPlayer.call(game.game, uid, name, ...work);
  page.fight();
  if (isKilled || moment >= Moment.JUDGED) await waitForVerification();
  page.finish();

  if (interruption === 'update') game.game.settings.version = 'tomorrow';
  if (isKilled) game.restart();
  reach = Moment.CLOSED;
  game.ask('GenGetUserInfo');
  if (isReload) page = load();
  else UserGenericData.instance.notifyDataReset();
  for (let attempts = 0; attempts < 3; attempts++) {
    if (page.service.stage !== 'resultShown') page.fight();
    await waitForVerification();
    page.finish();
  }
  page = load();
  page.finish();
  const isPaid = moment > Moment.REQUESTED;
  const expectedWins = Number(isPaid);
  expect([
    page.service.stage,
    closedResults,
    game.player.get(Level.lastWonLevel),
    game.player.get(TaskProgress.byId(TaskType.winLevels)),
    game.player.state.battle?.id ?? 0,
  ]).toEqual(['none', expectedWins, expectedWins, expectedWins, Number(isPaid)]);
  if (!isPaid) expect([stamina(), mails()]).toEqual(before);
});

it('cancels a battle that was interrupted four times, and refunds its stamina', () => {
  const getStamina = () => game.player.get(Items.byId(Item.stamina));
  const before = getStamina();
  const mailCount = game.player.ids(Mails).length;
  reach = Moment.ENTERED;
  page = load();
  page.tapFight();
  for (let reloads = 1; reloads <= 4; reloads++) {
    game.ask('GenGetUserInfo');
    page = load();
    expect([page.service.stage, getStamina() === before]).toEqual(
      reloads < 4 ? ['loading', false] : ['none', true],
    );
  }
  expect(game.player.ids(Mails)).toHaveLength(mailCount + 1);
});

it('battles continue on the device that the player uses', async () => {
  const getStamina = () => game.player.get(Items.byId(Item.stamina));
  const before = getStamina();
  // The phone loses its connection before it can send the result.
  reach = Moment.FOUGHT;
  page = load();
  page.tapFight();
  const cost = before - getStamina();
  page.fight();

  const phoneStorage = storage;
  storage = new Map();
  reach = Moment.CLOSED;
  page = load();
  expect(page.service.stage).toBe('loading');
  page.fight();
  await waitForVerification();
  page.finish();
  page.tapFight();

  storage = phoneStorage;
  page = load();
  expect(page.service.stage).toBe('over');
  page.finish();
  // Both devices have shown the first result, and the phone continues the second battle.
  expect([page.service.stage, closedResults]).toEqual(['loading', 2]);
  page.fight();
  await waitForVerification();
  page.finish();
  expect([
    page.service.stage,
    game.player.get(TaskProgress.byId(TaskType.winLevels)),
    before - getStamina(),
  ]).toEqual(['none', 2, 2 * cost]);

  // The page stays open in the lobby while the tablet starts the next battle.
  game.ask('MainLevelFightStart', { clientVersion: '', chapterId: 1 });
  UserGenericData.instance.notifyDataReset();
  expect(page.service.stage).toBe('loading');

  // The page shows the battle while the tablet ends it and starts another one.
  page.service.getCurBattleScene()!.fire('enterSceneSucc', { succ: true });
  game.ask('MainLevelFightStart', { clientVersion: '', chapterId: 1 });
  UserGenericData.instance.notifyDataReset();
  expect([page.service.stage, page.service.getCurBattleScene()!.battleId]).toEqual(['loading', 4]);
});
