import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { DAY_MS } from '../../src/base/dateUtil';
import type { FeatureId } from '../../src/base/ids';
import type { Badge } from '../../src/game/badges/badge';
import { type BadgeName, badges } from '../../src/game/badges/badges';
import { bindRed } from '../../src/game/badges/badgeTree';
import { ActivityData } from '../../src/game/data/activityData';
import { Level } from '../../src/game/data/cells';
import { BartenderData, MineCaveData, ModuleOpenData } from '../../src/game/data/featureData';
import { ModuleId } from '../../src/game/data/features';
import { ChallengeAbyssData, LevelData } from '../../src/game/data/levelData';
import { numbersOf, rowsOf } from '../../src/game/data/tables';
import { moduleTable } from '../../src/game/framework/moduleTable';
import { ServiceMgr, serviceOf } from '../../src/game/framework/serviceMgr';
import { RewardState } from '../../src/game/services/battle/levelService';
import { canAfford } from '../../src/game/services/featureService';
import { BartenderState } from '../../src/game/services/home/bartenderService';
import { isModuleOpen } from '../../src/game/services/moduleOpenService';
import { setQuiet } from '../log';
import { testGame } from './battle/testGame';
import { countOf, give, pay } from './ground/materials';
import { startClient } from './testClient';

type Leaf = {
  [Name in BadgeName]: (typeof badges)[Name] extends { isRed: unknown } ? Name : never;
}[BadgeName];

let game: ReturnType<typeof testGame>;
let client: ReturnType<typeof startClient>;
beforeAll(() => {
  setQuiet(true);
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  game = testGame();
  client = startClient(game);
});
afterAll(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
  game.close();
  setQuiet(false);
});

const draw = (list: number): void => {
  const tavern = serviceOf('LotteryService');
  while (tavern.getLotteryInfo(list)!.canAdLottery) tavern.lottery(list, 1, true);
  while (tavern.getLotteryInfo(list)!.itemCost1Enough) tavern.lottery(list, 1, false);
};
const research = (branch: number) => (): void => {
  const furnace = serviceOf('FurnaceService');
  const next = furnace.getAllResearchList().find((each) => each.branch === branch && each.isUpgradable);
  if (next && !furnace.getCurrentResearch(branch)) furnace.upgradeResearch(next.type);
};
const takePacks = (kind: number) => (): void => {
  const gifts = serviceOf('GiftActivityService');
  for (const { id, typeParameter } of ActivityData.getActCfgByActId(kind) ?? [])
    while (typeParameter <= 0 && gifts.getPacksLeft(id) > 0) gifts.buyActivityGift(id);
};
const takeTasks = (kind: number) => (): void => {
  const tasks = serviceOf('TaskService');
  for (const { id, haveReward } of tasks.getTasks(kind))
    if (haveReward) kind === 0 ? tasks.getDailyTaskReward(id) : tasks.getAchiveTaskReward(id);
};

/** What the player does about each badge. */
const PRESSES: Record<Leaf, (item: number) => void> = {
  HERO_CAN_STAR_UP: () => {
    const heroes = serviceOf('HeroService');
    for (const { canUpgrade, gId } of heroes.allHeroList) if (canUpgrade) heroes.reqStarUpgrade(gId);
  },
  CASTLE_CAN_LEVEL_UP_ITEM: (building) => {
    const castle = serviceOf('CastleService');
    const { canUp, canUnlock, lv, cdata, towerUnlockCfgList } = castle.castleMapInfo![building]!;
    if (canUp) castle.levelUp(building, true);
    const form = towerUnlockCfgList.find(
      ({ id, unlockLv, unlockDungeon, unitType }) =>
        !cdata.unlockTypeList!.includes(id) &&
        lv >= unlockLv &&
        serviceOf('LevelService').getCurrLevel() >= unlockDungeon &&
        unitType &&
        canAfford(unitType),
    );
    if (canUnlock && form) castle.unlockCamp(form.id);
  },
  CASTLE_SKILL_CAN_LEVEL_UP_ITEM: (skill) => serviceOf('CastleService').levelUpSkill(skill),
  BATTLE_ROGUE_SKILL: (career) => {
    const cards = serviceOf('BattleRogueSkillService');
    for (const { red, cfg } of cards.getRogueSkillInfosByJob(career))
      if (red) cards.SecretScriptRogueEventReward(Number(cfg.rogueSkillId));
  },
  LOTTERY_ITEM: draw,
  LOTTERY_TREASURE_ITEM: draw,
  MINECAVE_BTN_ITEM: () => {
    const mine = serviceOf('MineCaveService');
    const most = numbersOf(MineCaveData.constantConfig[0].advertisementMax);
    for (const place of [0, 1, 2])
      if ((mine.adTimes[place] ?? 0) < most[place]) mine.reqMineTakeAdReward(place);
  },
  FURNACE_ECO: research(1),
  FURNACE_BATTLE: research(2),
  VENTURE_HOUSE: () => {
    const outposts = serviceOf('AdventureService');
    if (outposts.haveVentureHeroSeat) outposts.oneKeySettingAllVentureHero();
    for (const { adventureId: id } of outposts.ventureHouseList) {
      if (!outposts.ventureIsOpen(id)) continue;
      if (outposts.checkHouseResStorageIsMax(id)) outposts.getReward(id);
      if (outposts.checkVentrueUpgrade(id)) outposts.reqAdventureLevelUp(id);
    }
  },
  MONTH_CARD: () => serviceOf('PrivilegeCardService').gainReward(2),
  FREE_GOODS: () => {
    const shop = serviceOf('ShopService');
    for (const { id } of [1, 2].flatMap((store) => shop.getGoodsListByStoreType(store)))
      while (!shop.hasReachedLimit(id) && (shop.checkGoodsIsFree(id) || shop.checkGoodsIsNeedAd(id)))
        shop.buyShopItem(id, 1);
  },
  DAILY_TASK: takeTasks(0),
  ACHIVE_TASK: takeTasks(1),
  WEEKLY_TARGET: () => takePacks(serviceOf('WeeklyTargetService').activityId)(),
  MAIL_BTN: () => {
    const mails = serviceOf('MailService');
    const ids = mails.getMailList().map(({ id }) => id);
    mails.readMails(ids);
    mails.gainMailRewards(ids);
  },
  FIRST_PAY: () => serviceOf('FirstPayService').getReward(),
  SOLDIER_STORE: () => {
    const camp = serviceOf('SoldierStoreService');
    camp.showStore();
    camp.goodsList.forEach(({ showFlag }, index) => {
      if (!showFlag) camp.reqOpenCard(index);
    });
  },
  SIGN_IN: () => {
    const calendar = serviceOf('SignInService');
    if (!calendar.todayIsSign) calendar.reqSign();
    for (const { id, addSignUpDays } of calendar.totalSignConfigs)
      if (addSignUpDays <= calendar.totalSignDay && !calendar.totalSignRewardIds.includes(id))
        calendar.getReward(id);
  },
  TODAY_SIGN_IN: () => serviceOf('SignInService').reqSign(),
  GIFT_DAILY: takePacks(1),
  GIFT_WEEKLY: takePacks(2),
  GIFT_MONTHLY: takePacks(3),
  GIFT_RECHARGE: () => {
    const gifts = serviceOf('GiftActivityService');
    const paid = serviceOf('TaskService').getTaskProgress(ActivityData.getRechargeCfg(1)!.taskType);
    for (const { id, need } of ActivityData.getRechargeActCfgByActId(1) ?? [])
      if (paid >= need && gifts.getRechargeBuyLimit(1, id) === 0) gifts.getRechargeGift(id);
  },
  PERMITS_PHYSICAL: () => serviceOf('PermitsService').passportTakeReward(1),
  LOBBY_BTN_MEDAL: () => {
    const medals = serviceOf('MedalService');
    const { level, canDaily, isHistoryReward } = medals.getCurrMedalInfo();
    if (canDaily && !isHistoryReward) medals.MedalTakeDailyReward(level);
    const task = medals.getCurrTaskInfo();
    if (medals.checkReward2() && task) medals.MedalTaskComplete(task.taskCfg.id);
    if (medals.checkUpgrade()) medals.MedalLevelUp();
  },
  HERO_TACTICS: () => {
    const tactics = serviceOf('HeroTacticsService');
    for (const { id, canLevelUp, taskInfos } of tactics.tacticsInfoList) {
      for (const { red, cfg } of taskInfos) if (red) tactics.SkillTaskComplete(cfg.id);
      if (canLevelUp) tactics.SkillLevelUp(id);
    }
  },
  HANDBOOK: () => {
    const book = serviceOf('HandbookService');
    for (const { id } of rowsOf('heroBasicSetting')) if (book.heroCanGetScore(id)) book.reqHeroStarScore(id);
    if (book.totalScore >= Number(book.rewardCfg?.name)) book.reqGetReward();
  },
  CHALLENGEABYSS: () => {
    const tower = serviceOf('ChallengeAbyssService');
    if (tower.playState === 0) tower.gameStart();
  },
  EQUIP_SMITHING: () => {
    const equips = serviceOf('EquipService');
    if (equips.haveBetterEquip) equips.reqWearEquip(true, -1);
    if (equips.haveUpgradeEquip) equips.reqUpgradeEquip(true, -1);
  },
  GEM_INLAY: () => {
    const gems = serviceOf('GemService');
    const best = gems.getMyMaterials().find((gem) => gem.isBest);
    const same = best && gems.findWearGem(best.type, best.entryId);
    if (best) same ? gems.reqReplaceGem(best.gId, same.gId) : gems.reqUseGem(best.gId);
  },
  FRIENDAPPLY: () => serviceOf('FriendService').manageFriendApply(true, true),
  FRIENDPHYSICAL: () => serviceOf('FriendService').manageFriendReward(true, 1),
  LOBBY_BTN_BARTENDER: () => {
    const guests = serviceOf('BartenderService');
    for (const { id, cost } of BartenderData.showChessattendantCfg) {
      const dish = numbersOf(cost).find((food) => ServiceMgr.me.getMaterialCount(2, food) > 0);
      if (!guests.bartenderHasRed(id)) continue;
      if (guests.getBartenderState(id) !== BartenderState.growing) guests.upBartenderLevel(id);
      else guests.upBartenderExp(id, `2:${dish}:1`);
    }
  },
  CHAPTER_REWARD: () => {
    const levels = serviceOf('LevelService');
    if (levels.haveNoGetReward(false)) levels.reqOneKeyTakeReward();
    const ended = LevelData.getChapterIdList().filter(
      (id) => levels.getChapterFinalRewardStatus(id) === RewardState.claimable,
    );
    if (ended.length > 0) levels.reqMainLevelTakeChapterReward(ended);
  },
  CHAT: () => {},
};

const allLeaves = () =>
  Object.entries(badges as Record<string, Badge>).flatMap(([name, badge]) =>
    badge.isRed ? (badge.items?.() ?? [undefined]).map((item) => ({ name: name as Leaf, item, badge })) : [],
  );
const isLit = (name: BadgeName, item?: number): boolean => {
  const view = { visible: false };
  bindRed(view, name, item);
  return view.visible;
};
/** Every third step a day goes by, and what it brings waits. */
const STEPS = 60;
/** Money, food for all camps, a piece of equipment and a gem. */
const RICHES = '1:1:100000#1:2:10000#2:101:500#2:102:500#2:103:500#2:104:500#2:105:500#10:15:1#11:11:1';
const MOST_ROUNDS = 40;

it('what is lit can be reached and is not refused, and tells the truth through sixty steps of play', () => {
  const leaves = allLeaves();
  const faults: string[] = [];
  for (const { rogueSkillId } of rowsOf('scriptSetting'))
    serviceOf('BattleRogueSkillService').SecretScriptRogueEventPick(Number(rogueSkillId));
  const shouldBeLit = ({ name, item, badge }: (typeof leaves)[number]): boolean => {
    const way = typeof badge.way === 'function' ? badge.way(item ?? 0) : badge.way!;
    return (
      (way.every((id) => isModuleOpen(id)) && badge.isRed!(item ?? 0)) ||
      leaves.some(
        (each) =>
          each.badge.under === name && each.badge.underItem?.(each.item ?? 0) === item && shouldBeLit(each),
      )
    );
  };
  const tellLies = (step: number): void => {
    for (const leaf of leaves) {
      const { name, item } = leaf;
      const truth = shouldBeLit(leaf);
      if (truth !== isLit(name, item)) faults.push(`level ${step}: ${name} ${item ?? ''} should be ${truth}`);
    }
  };
  for (let level = 0; level <= STEPS; level++) {
    game.change((turn) => {
      turn.player.set(Level.passed, level);
      give(turn, RICHES);
    });
    client.wait(level % 3 === 2 ? DAY_MS : 0);
    tellLies(level);
    for (const { name, item } of leaves) {
      if (!isLit(name, item)) continue;
      client.refused.length = 0;
      PRESSES[name](item ?? 0);
      if (client.refused.length > 0) faults.push(`level ${level}: ${name} ${item ?? ''} is refused`);
    }
    client.wait();
    tellLies(level);
  }
  expect(faults).toEqual([]);

  // Whole games put these two out.
  const used = `${[7, 8, 9, 10].map((tool) => `2:${tool}`).join('#')}#${ChallengeAbyssData.constantCfg!.item}`;
  const useUp = (): void =>
    game.change((turn) => {
      for (const [type, id] of used.split('#').map((text) => text.split(':').map(Number)))
        if (countOf(turn.player, type, id) > 0) pay(turn, `${type}:${id}:${countOf(turn.player, type, id)}`);
    });
  const lit = () => leaves.filter(({ name, item }) => isLit(name, item));
  for (let round = 0; round < MOST_ROUNDS && lit().length > 0; round++) {
    for (const { name, item } of lit()) PRESSES[name](item ?? 0);
    useUp();
    client.wait();
  }
  expect(lit().map(({ name }) => name)).toEqual([]);
});

it('a screen opens together with its first page, and entries have badges that exist', () => {
  const levelOf = (id: FeatureId): number =>
    Number(ModuleOpenData.getInfoById(id)?.conditions.split(':')[1] ?? 0);
  const hosts = new Set(
    moduleTable.flatMap(({ parent }) => (parent && parent !== ModuleId.Lobby ? parent : [])),
  );
  const late = [...hosts].flatMap((host) => {
    const first = moduleTable.find(({ parent }) => parent === host)!;
    return levelOf(first.id) > levelOf(host) ? `${first.name} opens later than its screen` : [];
  });
  const unknown = ModuleOpenData.getAllModuleList().flatMap(({ redId }) =>
    redId && !(redId in badges) ? `${redId} is no badge` : [],
  );
  expect([...late, ...unknown]).toEqual([]);
});
