// Features whose pages are the tabs of a full-screen panel.

import { FeatureId } from '../../../data/features';
import { Item } from '../../../data/items';
import type { BadgeName } from '../../badges/badges';
import {
  type CurrencySlot,
  createItemSlot,
  DIAMOND_SLOT,
  GOLD_SLOT,
  STAMINA_SLOT,
} from '../../comp/common/amounts';
import type { Tab } from '../../comp/tabHost';
import type { GameModule } from '../../registry/gameModule';
import { screenModule } from '../../registry/screenModule';
import { serviceOf } from '../../registry/serviceMgr';
import { FullPanelCntlr, type TabbedPanelConfig } from './fullPanelCntlr';

const createTab = (moduleId: FeatureId, badgeName?: BadgeName): Tab => ({ moduleId, red: badgeName });
/** Creates a full-screen panel with these tabs. `slots` are the currencies at the top. */
const createTabbedModule = (
  tabs: Tab[] | (() => Tab[]),
  ...slots: CurrencySlot[]
): (new () => GameModule<FullPanelCntlr>) => {
  const config: TabbedPanelConfig = {
    tabs: typeof tabs === 'function' ? tabs : () => tabs,
    currencies: slots,
  };
  return screenModule(
    class extends FullPanelCntlr {
      protected override config = config;
    },
  );
};

export const tabbedModules = {
  FullPanelModule: screenModule(FullPanelCntlr),
  AttendantModule: createTabbedModule(
    [createTab(FeatureId.Bartender, 'LOBBY_BTN_BARTENDER')],
    STAMINA_SLOT,
    DIAMOND_SLOT,
    GOLD_SLOT,
  ),
  ChapterModule: createTabbedModule(
    [createTab(FeatureId.ChapterReward, 'CHAPTER_REWARD')],
    STAMINA_SLOT,
    DIAMOND_SLOT,
    GOLD_SLOT,
  ),
  FashionRootModule: createTabbedModule(
    [createTab(FeatureId.Fashion)],
    createItemSlot(Item.recruitTicket),
    DIAMOND_SLOT,
    GOLD_SLOT,
  ),
  MedalRootModule: createTabbedModule(
    [createTab(FeatureId.Medal, 'LOBBY_BTN_MEDAL')],
    DIAMOND_SLOT,
    GOLD_SLOT,
    STAMINA_SLOT,
  ),
  PermitsModule: createTabbedModule(
    [createTab(FeatureId.PhysicalPermits, 'PERMITS_PHYSICAL')],
    STAMINA_SLOT,
    DIAMOND_SLOT,
    GOLD_SLOT,
  ),
  SmithingModule: createTabbedModule(
    [createTab(FeatureId.FurnaceEco, 'FURNACE_ECO'), createTab(FeatureId.FurnaceBattle, 'FURNACE_BATTLE')],
    createItemSlot(Item.sunIron),
    createItemSlot(Item.moonSilver),
    DIAMOND_SLOT,
    GOLD_SLOT,
  ),
  SummonModule: createTabbedModule(
    [createTab(FeatureId.Lottery, 'LOTTERY_ROLE'), createTab(FeatureId.LotteryTreasure, 'LOTTERY_TREASURE')],
    createItemSlot(Item.recruitTicket),
    DIAMOND_SLOT,
    createItemSlot(Item.treasureTicket),
  ),
  /** Reads the tabs each time it opens, because packs are limited in time. */
  ActivityModule: createTabbedModule(
    () => serviceOf('GiftActivityService').unlockGiftModules,
    STAMINA_SLOT,
    DIAMOND_SLOT,
    GOLD_SLOT,
  ),
};
