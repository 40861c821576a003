// From the last blow of a battle until its result is seen, whatever happens in between: a victory comes once and is
// seen. By other rules than its own no battle can be judged: its player gets a letter and the stamina.

import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { BattleModeFactory } from '../../../src/battle/core/scene/battleCommands';
import { BattleScene } from '../../../src/battle/core/scene/battleScene';
import type { BattleEnterParam } from '../../../src/battle/define/enterParam';
import { Items, Level, Mails, TaskProgress } from '../../../src/data/cells';
import { ModuleId } from '../../../src/data/features';
import { Item } from '../../../src/data/items';
import { FloatTipsManager } from '../../../src/framework/panels/floatTips';
import { LocalStorage } from '../../../src/framework/utils/localStorage';
import { GameModuleMgr } from '../../../src/game/framework/gameModuleMgr';
import { BattleEventService, type Verdict } from '../../../src/game/services/battle/battleEventService';
import { ModuleEvent } from '../../../src/projectCore/modules/baseModuleMgr';
import { ProtoSendHelper } from '../../../src/projectCore/net/sendHelpers';
import { installBuiltContent } from '../../../tools/battle/content';
import { play } from '../../../tools/battle/play';
import { SimulatedPlayer } from '../../../tools/battle/simulatedPlayer';
import { testGame } from '../../testing/game';
import { TaskType } from '../common/counters';
import { isVerifying } from './verifyPool';

/** How far the end has come when something happens. */
const Moment = { FOUGHT: 0, RECEIVED: 1, ANSWERED: 2, JUDGED: 3, TOLD: 4, SEEN: 5 } as const;
const moments = Object.entries(Moment);
const NEWS = ['a new page', 'a new line', 'a new server', 'a new page and server', 'new rules'] as const;

const net = ProtoSendHelper.instance;
let game: ReturnType<typeof testGame>;
let page: ReturnType<typeof load>;
/** How far messages get at present. */
let reach: number;
let told: number;
let seen: number;
/** The battle is the same each time. */
let end: string | undefined;
beforeEach(() => {
  installBuiltContent();
  vi.spyOn(Math, 'random').mockReturnValue(0.5);
  vi.spyOn(FloatTipsManager.instance, 'addCustomTips').mockImplementation(() => {});
  const kept = new Map<string, string>();
  vi.spyOn(LocalStorage, 'getLocalString').mockImplementation((key) => kept.get(key) ?? null);
  vi.spyOn(LocalStorage, 'setLocalString').mockImplementation((key, text) => void kept.set(key, text));
  game = testGame();
  game.game.settings.version = 'today';
  game.ask('GenGetUserInfo');
  told = 0;
  seen = 0;
});
afterEach(() => {
  vi.restoreAllMocks();
  game.close();
});

/** A page that has lost all that it knew. Nothing of the one before hears anything any more. */
function load() {
  let hear: (verdict: Verdict) => void;
  let onOpened: (event: { data: number }) => void;
  vi.spyOn(GameModuleMgr.me, 'on').mockImplementation((event, handler: any, receiver) => {
    if (event === ModuleEvent.OPEN) onOpened = handler.bind(receiver);
  });
  let opening: number | null = null;
  vi.spyOn(net, 'on_PushBattleEnd').mockImplementation((handler) => void (hear = handler));
  vi.spyOn(net, 'PveBattleEnd').mockImplementation((fightEndParam, onReply) => {
    if (reach < Moment.RECEIVED) return;
    const reply = game.ask('PveBattleEnd', { fightEndParam });
    if (reach >= Moment.ANSWERED) onReply?.(reply);
  });
  vi.spyOn(GameModuleMgr.me, 'openModule').mockImplementation((id) => {
    opening = id;
    return true;
  });
  const service = new BattleEventService();
  service.init();
  return {
    service,
    /** What has arrived meanwhile is heard, and what opens is seen. */
    goOn(): void {
      const verdicts = game.pushes('on_PushBattleEnd');
      if (reach >= Moment.TOLD) for (const verdict of verdicts.slice(told)) hear(verdict);
      told = verdicts.length;
      if (reach < Moment.SEEN || opening === null) return;
      seen += Number(opening === ModuleId.BattleResult);
      onOpened({ data: opening });
      opening = null;
    },
  };
}
/** Fights the first level, and sends its end until the verdict has come, as the screen of the battle does. */
function fight(): () => void {
  const { fightStartParam } = game.ask('MainLevelFightStart', { clientVersion: '', chapterId: 1 });
  const param: BattleEnterParam = JSON.parse(fightStartParam.getJsonStr());
  const { service } = page;
  const scene = new BattleScene(param.modeType);
  vi.spyOn(BattleModeFactory, 'buildBattleScene').mockReturnValueOnce(scene);
  scene.battleId = param.battleId;
  service.enterBattle(fightStartParam.getJsonStr());
  end ??= JSON.stringify(play(param, { player: new SimulatedPlayer(1) }).end);
  scene.setBattleEndParam(JSON.parse(end));
  let isTold = false;
  return () => {
    if (isTold) return;
    service.sendBattelResult(param.battleId, scene.battleEndParam, vi.fn(), (verdict) => {
      isTold = true;
      if (service.checkValid(verdict))
        service.showPveResultPanel(param.modeType, scene, verdict.rewards, () => {});
    });
  };
}
const judged = (): Promise<void> => expect.poll(() => isVerifying(game.uid)).toBe(false);

it.each(moments.flatMap(([name, moment]) => NEWS.map((news) => ({ name, moment, news }))))(
  'a victory comes once and is seen: $name, and then $news',
  async ({ moment, news }) => {
    const stamina = (): number => game.player.get(Items.at(Item.stamina));
    const before = [stamina(), game.player.ids(Mails).length];
    reach = moment;
    page = load();
    const send = fight();
    const isKilled = news !== 'a new page' && news !== 'a new line';
    // What a dead server finds out is lost.
    const { runForPlayer } = game.game;
    game.game.runForPlayer = (uid, name, ...work) =>
      isKilled && moment < Moment.JUDGED && name === 'end of the battle'
        ? new Uint8Array()
        : runForPlayer.call(game.game, uid, name, ...work);
    send();
    if (isKilled || moment >= Moment.JUDGED) await judged();
    page.goOn();

    if (news === 'new rules') game.game.settings.version = 'tomorrow';
    if (isKilled) game.restart();
    reach = Moment.SEEN;
    if (news !== 'a new line' && news !== 'a new server') page = load();
    else {
      send();
      page.service.handleReconnect();
    }
    for (let looks = 0; looks < 3; looks++) {
      await judged();
      page.goOn();
    }
    page = load();
    page.goOn();
    const isVoid = news === 'new rules' && moment < Moment.JUDGED;
    const won = Number(!isVoid);
    expect([
      seen,
      game.player.get(Level.passed),
      game.player.get(TaskProgress.at(TaskType.winLevels)),
    ]).toEqual([won, won, won]);
    if (isVoid) expect([stamina(), game.player.ids(Mails).length]).toEqual([before[0], before[1] + 1]);
  },
);
