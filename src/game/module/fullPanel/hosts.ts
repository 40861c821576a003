// Features whose pages stand in a full panel.

import type { FeatureId } from '../../../base/ids';
import { ModuleId } from '../../../data/features';
import { Item } from '../../../data/items';
import type { BadgeName } from '../../badges/badges';
import { DIAMONDS, GOLD, itemSlot, type MoneySlot, STAMINA } from '../../comp/common/money';
import type { Tab } from '../../comp/tabHost';
import type { GameModule } from '../../framework/gameModule';
import { screenModule } from '../../framework/screenModule';
import { serviceOf } from '../../framework/serviceMgr';
import { FullPanelCntlr, type HostPlan } from './fullPanelCntlr';

const tab = (moduleId: FeatureId, red?: BadgeName): Tab => ({ moduleId, red });
const host = (tabs: Tab[] | (() => Tab[]), ...slots: MoneySlot[]): (new () => GameModule<FullPanelCntlr>) => {
  const plan: HostPlan = { tabs: typeof tabs === 'function' ? tabs : () => tabs, money: slots };
  return screenModule(
    class extends FullPanelCntlr {
      protected override plan = plan;
    },
  );
};

export const hostModules = {
  FullPanelModule: screenModule(FullPanelCntlr),
  AttendantModule: host([tab(ModuleId.Bartender, 'LOBBY_BTN_BARTENDER')], STAMINA, DIAMONDS, GOLD),
  ChapterModule: host([tab(ModuleId.ChapterReward, 'CHAPTER_REWARD')], STAMINA, DIAMONDS, GOLD),
  FashionRootModule: host([tab(ModuleId.Fashion)], itemSlot(Item.recruitTicket), DIAMONDS, GOLD),
  MedalRootModule: host([tab(ModuleId.Medal, 'LOBBY_BTN_MEDAL')], DIAMONDS, GOLD, STAMINA),
  PermitsModule: host([tab(ModuleId.PhysicalPermits, 'PERMITS_PHYSICAL')], STAMINA, DIAMONDS, GOLD),
  SmithingModule: host(
    [tab(ModuleId.FurnaceEco, 'FURNACE_ECO'), tab(ModuleId.FurnaceBattle, 'FURNACE_BATTLE')],
    itemSlot(Item.sunIron),
    itemSlot(Item.moonSilver),
    DIAMONDS,
    GOLD,
  ),
  SummonModule: host(
    [tab(ModuleId.Lottery, 'LOTTERY_ROLE'), tab(ModuleId.LotteryTreasure, 'LOTTERY_TREASURE')],
    itemSlot(Item.recruitTicket),
    DIAMONDS,
    itemSlot(Item.treasureTicket),
  ),
  /** Asked anew each time it opens, since packs come and go. */
  ActivityModule: host(() => serviceOf('GiftActivityService').unlockGiftModules, STAMINA, DIAMONDS, GOLD),
};
