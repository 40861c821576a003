// Features with pages in a full panel.

import type { MoneySlot } from '../../comp/common/money';
import { type Tab, withPages } from '../../comp/tabHost';
import type { GameModule } from '../../framework/gameModule';
import { screenModule } from '../../framework/screenModule';
import { serviceOf } from '../../framework/serviceMgr';
import { MaterialType } from '../../services/materialServices';
import { FullPanelCntlr, type HostPlan } from './fullPanelCntlr';

const money = (id: number): MoneySlot => ({ type: MaterialType.MONEY, id });
const item = (id: number): MoneySlot => ({ type: MaterialType.ITEM, id });
const GOLD = money(1);
const DIAMONDS = money(2);
const STAMINA = item(12);

const tab = (moduleId: number, red?: string): Tab => ({ moduleId, red });
const host = (tabs: Tab[] | (() => Tab[]), ...slots: MoneySlot[]): (new () => GameModule) => {
  const plan: HostPlan = { tabs: typeof tabs === 'function' ? tabs : () => tabs, money: slots };
  return withPages(
    screenModule(
      class extends FullPanelCntlr {
        protected override plan = plan;
      },
    ),
  );
};

export const hostModules: Record<string, new () => GameModule> = {
  FullPanelModule: screenModule(FullPanelCntlr),
  AttendantModule: host([tab(10393, 'LOBBY_BTN_BARTENDER')], STAMINA, DIAMONDS, GOLD),
  ChapterModule: host([tab(10345, 'CHAPTER_REWARD')], STAMINA, DIAMONDS, GOLD),
  FashionRootModule: host([tab(10387)], item(3), DIAMONDS, GOLD),
  MedalRootModule: host([tab(10371, 'LOBBY_BTN_MEDAL')], DIAMONDS, GOLD, STAMINA),
  PermitsModule: host([tab(901, 'PERMITS_PHYSICAL')], STAMINA, DIAMONDS, GOLD),
  SmithingModule: host(
    [tab(10331, 'FURNACE_ECO'), tab(10330, 'FURNACE_BATTLE')],
    item(5),
    item(6),
    DIAMONDS,
    GOLD,
  ),
  SummonModule: host(
    [tab(10309, 'LOTTERY_ROLE'), tab(10600, 'LOTTERY_TREASURE')],
    item(3),
    DIAMONDS,
    item(4005),
  ),
  /** Gifts come and go. */
  ActivityModule: host(
    () => serviceOf('GiftActivityService')?.unlockGiftModules ?? [],
    STAMINA,
    DIAMONDS,
    GOLD,
  ),
};
