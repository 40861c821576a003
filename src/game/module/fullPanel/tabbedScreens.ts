// Features whose pages are the tabs of a full-screen panel.

import { FeatureId } from '../../../data/features';
import { Item } from '../../../data/items';
import type { BadgeName } from '../../badges/badges';
import { type CurrencySlot, createItemSlot, DIAMONDS, GOLD, STAMINA } from '../../comp/common/amounts';
import type { Tab } from '../../comp/tabHost';
import type { GameModule } from '../../framework/gameModule';
import { screenModule } from '../../framework/screenModule';
import { serviceOf } from '../../framework/serviceMgr';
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
    STAMINA,
    DIAMONDS,
    GOLD,
  ),
  ChapterModule: createTabbedModule(
    [createTab(FeatureId.ChapterReward, 'CHAPTER_REWARD')],
    STAMINA,
    DIAMONDS,
    GOLD,
  ),
  FashionRootModule: createTabbedModule(
    [createTab(FeatureId.Fashion)],
    createItemSlot(Item.recruitTicket),
    DIAMONDS,
    GOLD,
  ),
  MedalRootModule: createTabbedModule(
    [createTab(FeatureId.Medal, 'LOBBY_BTN_MEDAL')],
    DIAMONDS,
    GOLD,
    STAMINA,
  ),
  PermitsModule: createTabbedModule(
    [createTab(FeatureId.PhysicalPermits, 'PERMITS_PHYSICAL')],
    STAMINA,
    DIAMONDS,
    GOLD,
  ),
  SmithingModule: createTabbedModule(
    [createTab(FeatureId.FurnaceEco, 'FURNACE_ECO'), createTab(FeatureId.FurnaceBattle, 'FURNACE_BATTLE')],
    createItemSlot(Item.sunIron),
    createItemSlot(Item.moonSilver),
    DIAMONDS,
    GOLD,
  ),
  SummonModule: createTabbedModule(
    [createTab(FeatureId.Lottery, 'LOTTERY_ROLE'), createTab(FeatureId.LotteryTreasure, 'LOTTERY_TREASURE')],
    createItemSlot(Item.recruitTicket),
    DIAMONDS,
    createItemSlot(Item.treasureTicket),
  ),
  /** Reads the tabs each time it opens, because packs are limited in time. */
  ActivityModule: createTabbedModule(
    () => serviceOf('GiftActivityService').unlockGiftModules,
    STAMINA,
    DIAMONDS,
    GOLD,
  ),
};
