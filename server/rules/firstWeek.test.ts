// A new player's first seven days, lived through the real services: nothing that was promised is missing.

import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { BonusWrapper } from '../../src/base/bonus';
import { DAY_MS, DateUtil } from '../../src/base/dateUtil';
import type { BattleEnterParam } from '../../src/battle/define/enterParam';
import { Mails, Weekly } from '../../src/data/cells';
import { ModuleId } from '../../src/data/features';
import { ChapterData } from '../../src/data/levelData';
import { MaterialType } from '../../src/data/materialType';
import { rowsOf } from '../../src/data/tables';
import { serviceOf } from '../../src/game/framework/serviceMgr';
import { TaskKind } from '../../src/game/services/daily/taskService';
import { isModuleOpen } from '../../src/game/services/moduleOpenService';
import { ProtoSendHelper } from '../../src/projectCore/net/sendHelpers';
import { Clock } from '../clock';
import { setQuiet } from '../log';
import { allLeaves, isLit, PRESSES } from '../testing/badges';
import { startClient } from '../testing/client';
import { testGame } from '../testing/game';
import { goodsOf } from '../testing/goods';
import type { TrueEnd } from './battle/repeatedBattle';

/** Battles are won at once; what follows is the server's own. */
vi.mock('./battle/judge', () => ({
  isJudged: () => false,
  followBattle() {},
  async judgeBattle({ param }: { param: BattleEnterParam }): Promise<TrueEnd> {
    const { maxWave } = ChapterData.getChapterInfoById(param.modeData!.chapterId!);
    const battleExtraInfo = {
      fightWave: maxWave,
      star: 3,
      killMonsterCount: 60,
      killBossCount: 1,
      battleSkillInfoStr: '9001:3',
    };
    return {
      winCampId: 1,
      endFrame: 2000,
      houseHpPer: 1,
      battleExtraInfo,
      pickedCards: [1, 2, 3],
    } as TrueEnd;
  },
}));

const DAYS = 7;
const FIGHTS_A_DAY = 10;
const NINE = 9 * 3_600_000;
/** What is in a box shows when it is opened; a known hero comes in pieces. */
const SURPRISES: number[] = [MaterialType.CHEST, MaterialType.HERO];

let game: ReturnType<typeof testGame>;
let client: ReturnType<typeof startClient>;
const broken: string[] = [];
beforeAll(() => {
  setQuiet(true);
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  // A Monday morning.
  Clock.move(DateUtil.getNextWeekZeroTime(Clock.now()) + NINE - Clock.now());
  game = testGame();
  client = startClient(game);
});
afterAll(() => client.stop());

/** The player does it, and has what the screen has promised. */
function expects(what: string, promised: string, work: () => void): void {
  const before = goodsOf(game.player);
  client.refused.length = 0;
  work();
  const after = goodsOf(game.player);
  if (client.refused.length > 0) broken.push(`${what} is refused`);
  for (const item of BonusWrapper.parseFromString(promised, true).getAllBonuses()) {
    const came = (after.get(item.bonusKey()) ?? 0) - (before.get(item.bonusKey()) ?? 0);
    if (!SURPRISES.includes(item.materialType) && came < item.count - 0.01)
      broken.push(`${what} promises ${item.bonusToString()}, and brings ${came}`);
  }
}

async function fight(): Promise<void> {
  const battles = serviceOf('BattleEventService');
  const level = serviceOf('LevelService').getNextLevelId();
  let param: BattleEnterParam | undefined;
  battles.askForBattle(
    (done) => ProtoSendHelper.instance.MainLevelFightStart('', level, done),
    (text) => {
      param = JSON.parse(text);
    },
  );
  if (!param) return;
  const before = goodsOf(game.player);
  const { battleId } = param;
  const rewards = await new Promise<string>((done) => {
    battles.sendBattelResult(
      battleId,
      {},
      () => {},
      (verdict) => done(verdict.rewards),
    );
  });
  const after = goodsOf(game.player);
  for (const item of BonusWrapper.parseFromString(rewards, true).getAllBonuses())
    if ((after.get(item.bonusKey()) ?? 0) < (before.get(item.bonusKey()) ?? 0) + item.count)
      broken.push(`level ${level} tells of ${item.bonusToString()}, which isn't there`);
  if (!rewards) broken.push(`level ${level} brings nothing`);
  client.wait();
}

function claimAll(day: number): void {
  const tasks = serviceOf('TaskService');
  for (const kind of Object.values(TaskKind))
    for (const { id, cfg, haveReward } of tasks.getTasks(kind)) {
      if (!haveReward || !isModuleOpen(ModuleId.Task)) continue;
      expects(`day ${day}: task ${cfg.des}`, cfg.reward, () =>
        kind === TaskKind.daily ? tasks.getDailyTaskReward(id) : tasks.getAchiveTaskReward(id),
      );
    }
  const mails = serviceOf('MailService');
  for (const mail of mails.getMailList())
    if (!mail.hasGotAward && mail.attachment)
      expects(`day ${day}: mail ${mail.title}`, mail.attachment, () => mails.gainMailRewards([mail.id]));
}
/** Everything that is lit can be put out. */
function followBadges(day: number): void {
  for (const { name, item } of allLeaves()) {
    if (!isLit(name, item)) continue;
    client.refused.length = 0;
    PRESSES[name](item ?? 0);
    if (client.refused.length > 0) broken.push(`day ${day}: ${name} ${item ?? ''} is refused`);
  }
  client.wait();
}
function signIn(day: number): void {
  const calendar = serviceOf('SignInService');
  if (!isModuleOpen(calendar.getModuleId())) return;
  if (calendar.todayIsSign) broken.push(`day ${day} is signed already`);
  const { reward } = calendar.dailySignConfigs[calendar.dailySignDay];
  expects(`day ${day} of the calendar`, reward, () => calendar.reqSign());
}
/** What there was yesterday is there again. */
function checkNewDay(day: number): void {
  const shop = serviceOf('ShopService');
  const used = {
    goods: rowsOf('shopItemsSetting').filter((row) => row.buyType === 1 && shop.getPurchaseCount(row.id) > 0)
      .length,
    tasks: serviceOf('TaskService')
      .getTasks(TaskKind.daily)
      .filter(({ claimed }) => claimed).length,
    stamina:
      serviceOf('BuyStaminaService').getEnergBuyCount(0) + serviceOf('BuyStaminaService').getEnergBuyCount(1),
    sweeps: serviceOf('LevelService').getTodaySweepNum(),
    draws: serviceOf('LotteryService').getLotteryInfo(1)!.freeDrawCount,
  };
  for (const [name, count] of Object.entries(used))
    if (count > 0) broken.push(`day ${day} begins with used ${name}`);
}

it('keeps every promise', async () => {
  for (let day = 1; day <= DAYS; day++) {
    checkNewDay(day);
    signIn(day);
    for (let round = 0; round < FIGHTS_A_DAY; round++) {
      await fight();
      if (round % 3 > 0) continue;
      claimAll(day);
      followBadges(day);
    }
    const stamina = serviceOf('BuyStaminaService');
    expects(`day ${day}: stamina`, stamina.getBuyReward(0), () => stamina.reqEnergyBuyReward(0, () => {}));
    client.wait(DAY_MS);
  }
  expect(broken).toEqual([]);
  expect(serviceOf('LevelService').getCurrLevel()).toBeGreaterThan(40);
  // Each step of the week's target has come by mail.
  const told = game.player.all(Mails).filter(([, { t }]) => t === '每周目标奖励');
  expect(told.length).toBeGreaterThanOrEqual(game.player.get(Weekly.reward));
});
