import { BartenderData, MineCaveData } from '../../src/data/featureData';
import { LevelData } from '../../src/data/levelData';
import { MaterialType } from '../../src/data/materialType';
import { PackKind, PaidCardType, PermitsGroup } from '../../src/data/products';
import { ResearchBranch } from '../../src/data/research';
import { ActivityData, ConventionShopData } from '../../src/data/shopData';
import { GiftOp } from '../../src/data/social';
import { rowsOf, splitNumbers } from '../../src/data/tables';
import { TaskCategory } from '../../src/data/taskTypes';
import type { Badge } from '../../src/game/badges/badge';
import { type BadgeName, badges, type LeafName } from '../../src/game/badges/badges';
import { bindBadge } from '../../src/game/badges/badgeTree';
import { ServiceMgr, serviceOf } from '../../src/game/registry/serviceMgr';
import { RewardState } from '../../src/game/services/battle/levelService';
import { GuestState } from '../../src/game/services/home/bartenderService';
import { isFeatureUnlocked } from '../../src/game/services/moduleOpenService';
import { RequestScope } from '../../src/game/services/requestScope';
import { repeatWhile } from './services';

const BUY_TYPE_AD = '-2';

const drawAll = (list: number, canWatchAds = true): void => {
  const tavern = serviceOf('LotteryService');
  repeatWhile(
    () => canWatchAds && tavern.getLotteryInfo(list)!.canAdLottery,
    () => tavern.lottery(list, 1, /* isPaidByAd */ true),
  );
  repeatWhile(
    () => tavern.getLotteryInfo(list)!.itemCost1Enough,
    () => tavern.lottery(list, 1, /* isPaidByAd */ false),
  );
};
const startResearch = (branch: number) => (): void => {
  const furnace = serviceOf('FurnaceService');
  const research = furnace.getAllResearchList().find((each) => each.branch === branch && each.isUpgradable);
  if (research && !furnace.getCurrentResearch(branch)) furnace.upgradeResearch(research.type);
};
const claimPacks =
  (kind: number) =>
  (_item: number, canWatchAds = true): void => {
    const gifts = serviceOf('GiftActivityService');
    for (const { id, typeParameter: priceInYuan } of ActivityData.getActCfgByActId(kind) ?? []) {
      const requiresAd = ConventionShopData.getConventionShopItem(id)?.buyType === BUY_TYPE_AD;
      if (priceInYuan > 0 || (requiresAd && !canWatchAds)) continue;
      repeatWhile(
        () => gifts.getRemainingPurchases(id) > 0,
        () => gifts.buyActivityGift(id),
      );
    }
  };
const claimTasks = (taskType: TaskCategory) => (): void => {
  const tasks = serviceOf('TaskService');
  for (const { id, haveReward } of tasks.getTasks(taskType))
    if (haveReward)
      taskType === TaskCategory.daily ? tasks.getDailyTaskReward(id) : tasks.getAchiveTaskReward(id);
};

/** Actions that a player takes for each badge, optionally without rewarded ads. */
export const BADGE_ACTIONS: Record<LeafName, (item: number, canWatchAds?: boolean) => void> = {
  HERO_CAN_STAR_UP: () => {
    const heroes = serviceOf('HeroService');
    for (const hero of heroes.allHeroList) if (hero.canAffordStar) heroes.reqStarUpgrade(hero.gId);
  },
  CASTLE_CAN_LEVEL_UP_ITEM: (building) => {
    const castle = serviceOf('CastleService');
    // Forms that these upgrades unlock keep the badge due, and are bought the next time.
    const { canUnlock, lv, cdata, towerUnlockCfgList } = castle.castleMapInfo[building];
    repeatWhile(
      () => castle.castleMapInfo[building].canUp,
      () => castle.levelUp(building, 0),
    );
    const form = towerUnlockCfgList.find((row) => castle.canUnlockHouseForm(row, lv, cdata.unlockTypeList!));
    if (canUnlock && form) castle.unlockCamp(form.id);
  },
  CASTLE_SKILL_CAN_LEVEL_UP_ITEM: (skill) => serviceOf('CastleService').levelUpSkill(skill),
  BATTLE_ROGUE_SKILL: (career) => {
    const cards = serviceOf('BattleRogueSkillService');
    for (const { red, cfg } of cards.getRogueSkillInfosByJob(career))
      if (red) cards.SecretScriptRogueEventReward(Number(cfg.rogueSkillId));
  },
  LOTTERY_ITEM: drawAll,
  LOTTERY_TREASURE_ITEM: drawAll,
  MINECAVE_BTN_ITEM: (_item, canWatchAds = true) => {
    if (!canWatchAds) return;
    const mine = serviceOf('MineCaveService');
    const limits = splitNumbers(MineCaveData.constantConfig[0].advertisementMax);
    for (const index of [0, 1, 2])
      if ((mine.adTimes[index] ?? 0) < limits[index]) mine.reqMineTakeAdReward(index);
  },
  FURNACE_ECO: startResearch(ResearchBranch.economy),
  FURNACE_BATTLE: startResearch(ResearchBranch.battle),
  VENTURE_HOUSE: () => {
    const outposts = serviceOf('AdventureService');
    if (outposts.haveVentureHeroSeat) outposts.oneKeySettingAllVentureHero();
    for (const { adventureId: id } of outposts.ventureHouseList) {
      if (!outposts.ventureIsOpen(id)) continue;
      if (outposts.checkHouseResStorageIsMax(id)) outposts.getReward(id);
      if (outposts.checkVentrueUpgrade(id)) outposts.reqAdventureLevelUp(id);
    }
  },
  MONTH_CARD: () => serviceOf('PrivilegeCardService').gainReward(PaidCardType.month),
  FREE_GOODS: (_item, canWatchAds = true) => {
    const shop = serviceOf('ShopService');
    for (const { id } of [1, 2].flatMap((store) => shop.getGoodsListByStoreType(store)))
      repeatWhile(
        () =>
          !shop.hasReachedLimit(id) &&
          (shop.checkGoodsIsFree(id) || (canWatchAds && shop.checkGoodsIsNeedAd(id))),
        () => shop.buyShopItem(id, 1),
      );
  },
  DAILY_TASK: claimTasks(TaskCategory.daily),
  ACHIVE_TASK: claimTasks(TaskCategory.achievement),
  WEEKLY_TARGET: (...args) => claimPacks(serviceOf('WeeklyTargetService').activityId)(...args),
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
  GIFT_DAILY: claimPacks(PackKind.daily),
  GIFT_WEEKLY: claimPacks(PackKind.weekly),
  GIFT_MONTHLY: claimPacks(PackKind.monthly),
  GIFT_RECHARGE: () => {
    const gifts = serviceOf('GiftActivityService');
    const paid = serviceOf('TaskService').getTaskProgress(ActivityData.getRechargeCfg(1)!.taskType);
    for (const { id, need } of ActivityData.getRechargeActCfgByActId(1) ?? [])
      if (paid >= need && gifts.getRechargeBuyLimit(1, id) === 0) gifts.getRechargeGift(id);
  },
  PERMITS_PHYSICAL: () => serviceOf('PermitsService').passportTakeReward(PermitsGroup.Physical),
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
  // Shown while a tower run is active, and when the next one is affordable. dailyPlayer.ts plays the tower.
  CHALLENGEABYSS: () => {},
  EQUIP_SMITHING: () => {
    const equips = serviceOf('EquipService');
    if (equips.haveBetterEquip) equips.reqWearEquip(RequestScope.all, -1);
    if (equips.haveUpgradeEquip) equips.reqUpgradeEquip(RequestScope.all, -1);
  },
  GEM_INLAY: () => {
    const gems = serviceOf('GemService');
    const bestGem = gems.getMyMaterials().find((gem) => gem.isBest);
    if (!bestGem) return;
    const insertedGem = gems.findWearGem(bestGem.type, bestGem.entryId);
    if (insertedGem) gems.reqReplaceGem(bestGem.gId, insertedGem.gId);
    else gems.reqUseGem(bestGem.gId);
  },
  FRIENDAPPLY: () => serviceOf('FriendService').manageFriendApply(RequestScope.all, /* isAccepted */ true),
  FRIENDPHYSICAL: () => serviceOf('FriendService').manageFriendReward(RequestScope.all, GiftOp.receive),
  LOBBY_BTN_BARTENDER: () => {
    const guests = serviceOf('BartenderService');
    for (const { id, cost } of BartenderData.showChessattendantCfg) {
      if (!guests.bartenderHasRed(id)) continue;
      if (guests.getBartenderState(id) === GuestState.growing) {
        const ownedDish = splitNumbers(cost).find(
          (dish) => ServiceMgr.me.getMaterialCount(MaterialType.ITEM, dish) > 0,
        );
        guests.upBartenderExp(id, `2:${ownedDish}:1`);
      } else guests.upBartenderLevel(id);
    }
  },
  CHAPTER_REWARD: () => {
    const levels = serviceOf('LevelService');
    if (levels.haveNoGetReward(/* includesFinalReward */ false)) levels.reqOneKeyTakeReward();
    const completedChapters = LevelData.getChapterIdList().filter(
      (id) => levels.getChapterFinalRewardStatus(id) === RewardState.claimable,
    );
    if (completedChapters.length > 0) levels.reqMainLevelTakeChapterReward(completedChapters);
  },
  CHAT: () => {},
};

/** Returns all badges with their own condition, once for each of their items, such as each building. */
export const getBadgeLeaves = () =>
  Object.entries(badges as Record<string, Badge>).flatMap(([name, badge]) => {
    if (!badge.isActive) return [];
    const items = badge.instanceIds?.() ?? [undefined];
    return items.map((item) => ({ name: name as LeafName, item, badge }));
  });
/** Evaluates the badge's condition directly, because the badge tree only updates after changes. */
export function isDue({ badge, item = 0 }: ReturnType<typeof getBadgeLeaves>[number]): boolean {
  const featurePath = typeof badge.path === 'function' ? badge.path(item) : badge.path;
  return featurePath.every((id) => isFeatureUnlocked(id)) && badge.isActive(item);
}
export const isLit = (name: BadgeName, item?: number): boolean => {
  const view = { visible: false };
  bindBadge(view, name, item);
  return view.visible;
};
