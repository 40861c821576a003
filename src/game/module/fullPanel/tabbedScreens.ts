// Features whose pages are the tabs of a full-screen panel.

import { FeatureId } from '../../../data/features';
import { Item } from '../../../data/items';
import { createItemSlot, DIAMOND_SLOT, GOLD_SLOT, STAMINA_SLOT } from '../../comp/common/amounts';
import type { GameModule } from '../../registry/gameModule';
import { screenModule } from '../../registry/screenModule';
import { serviceOf } from '../../registry/serviceMgr';
import { FullPanelCntlr, type TabbedPanelConfig } from './fullPanelCntlr';

/** Creates a full-screen panel with these tabs and currencies. */
const createTabbedModule = (config: TabbedPanelConfig): (new () => GameModule<FullPanelCntlr>) =>
  screenModule(
    class extends FullPanelCntlr {
      protected override config = config;
    },
  );

export const tabbedModules = {
  FullPanelModule: screenModule(FullPanelCntlr),
  AttendantModule: createTabbedModule({
    tabs: () => [{ moduleId: FeatureId.Bartender, red: 'LOBBY_BTN_BARTENDER' }],
    currencies: [STAMINA_SLOT, DIAMOND_SLOT, GOLD_SLOT],
  }),
  ChapterModule: createTabbedModule({
    tabs: () => [{ moduleId: FeatureId.ChapterReward, red: 'CHAPTER_REWARD' }],
    currencies: [STAMINA_SLOT, DIAMOND_SLOT, GOLD_SLOT],
  }),
  FashionRootModule: createTabbedModule({
    tabs: () => [{ moduleId: FeatureId.Fashion }],
    currencies: [createItemSlot(Item.recruitTicket), DIAMOND_SLOT, GOLD_SLOT],
  }),
  MedalRootModule: createTabbedModule({
    tabs: () => [{ moduleId: FeatureId.Medal, red: 'LOBBY_BTN_MEDAL' }],
    currencies: [DIAMOND_SLOT, GOLD_SLOT, STAMINA_SLOT],
  }),
  PermitsModule: createTabbedModule({
    tabs: () => [{ moduleId: FeatureId.PhysicalPermits, red: 'PERMITS_PHYSICAL' }],
    currencies: [STAMINA_SLOT, DIAMOND_SLOT, GOLD_SLOT],
  }),
  SmithingModule: createTabbedModule({
    tabs: () => [
      { moduleId: FeatureId.FurnaceEco, red: 'FURNACE_ECO' },
      { moduleId: FeatureId.FurnaceBattle, red: 'FURNACE_BATTLE' },
    ],
    currencies: [createItemSlot(Item.sunIron), createItemSlot(Item.moonSilver), DIAMOND_SLOT, GOLD_SLOT],
  }),
  SummonModule: createTabbedModule({
    tabs: () => [
      { moduleId: FeatureId.Lottery, red: 'LOTTERY_ROLE' },
      { moduleId: FeatureId.LotteryTreasure, red: 'LOTTERY_TREASURE' },
    ],
    currencies: [createItemSlot(Item.recruitTicket), DIAMOND_SLOT, createItemSlot(Item.treasureTicket)],
  }),
  /** Reads the tabs each time it opens, because packs are limited in time. */
  ActivityModule: createTabbedModule({
    tabs: () => serviceOf('GiftActivityService').unlockGiftModules,
    currencies: [STAMINA_SLOT, DIAMOND_SLOT, GOLD_SLOT],
  }),
};
