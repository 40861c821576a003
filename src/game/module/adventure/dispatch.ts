// Dialogs that send heroes to outposts: one for a single outpost, one for all.

import { MINUTE_MS } from '../../../base/dateUtil';
import { AdventureData, DispatchOperation } from '../../../data/adventureData';
import { HeroCareer } from '../../../data/careers';
import { OutputKind } from '../../../data/economy';
import { FeatureId } from '../../../data/features';
import type { HeroPowerBonusRow } from '../../../data/rows';
import { CC_HeroBox2, CC_HeroTab } from '../../comp/common/heroes';
import { ComponentCntlr, withCntlr } from '../../comp/componentCntlr';
import { PopupCntlr } from '../../comp/popup';
import { createVirtualList } from '../../comp/virtualList';
import { GameModuleMgr } from '../../registry/gameModuleMgr';
import { screenModule } from '../../registry/screenModule';
import type { UserHeroMaterial } from '../../services/hero/userHeroMaterial';
import {
  AdventureHeroDispatchBinder,
  AdventureHeroDispatchMain,
  AdventurePowerAddComp,
} from '../../ui/AdventureHeroDispatch';
import {
  AdventureQuickBar,
  AdventureQuickDispatchBinder,
  AdventureQuickDispatchMain,
} from '../../ui/AdventureQuickDispatch';
import type { C_HeroBox2 } from '../../ui/Common';
import type { CL_ListComp } from '../../utils/clListComp';
import { ImagePathUtils } from '../../utils/imagePathUtils';
import { formatDuration, type SecondListener, setOneSecondTimer } from '../../utils/timers';
import { showToast } from '../../utils/toasts';
import { HeroSlotList } from './heroSlots';
import { adventureService, getProductIcon } from './mapEntries';
import { openProductDialog } from './outpost';

/** Output bonus for outposts whose heroes have a total power of at least `row.heroPower`. */
interface Tier {
  row: HeroPowerBonusRow;
  active: boolean;
}
class TierCntlr extends ComponentCntlr<AdventurePowerAddComp, Tier> {
  protected override onRefresh(): void {
    const { txtCondition, txtAdd } = this._ui;
    const { row, active } = this._data;
    txtCondition.text = `战斗力≥${row.heroPower}`;
    // Percentages are in basis points (0.01 %).
    txtAdd.text = `生成效率+${row.addPercent / 100}%`;
    txtCondition.color = txtAdd.color = active ? '#4AED3D' : '#FFFFFF';
  }
}
export class M_AdventurePowerAddComp extends withCntlr(AdventurePowerAddComp, TierCntlr) {}

/** The dialog that sends heroes to an outpost. `_data` is its ID. */
export class AdventureHeroDispatchCntlr extends PopupCntlr<AdventureHeroDispatchMain, number> {
  private _career: number = HeroCareer.ALL;
  /** The heroes at the outpost. A click calls one back. */
  private _heroSlotList!: HeroSlotList;
  private _idleHeroList!: CL_ListComp<UserHeroMaterial, C_HeroBox2>;
  private _tierList!: CL_ListComp<Tier>;

  constructor() {
    super(AdventureHeroDispatchMain, {
      binder: AdventureHeroDispatchBinder,
      logic: [M_AdventurePowerAddComp],
    });
  }
  protected override onBuildComplete(): void {
    super.onBuildComplete();
    const { ui } = this;
    this._heroSlotList = new HeroSlotList(ui.listHero, (slot, hero) => {
      if (hero) adventureService().heroSetting(DispatchOperation.recall, this._data, hero.gId, slot);
    });
    this._idleHeroList = createVirtualList<UserHeroMaterial, C_HeroBox2>(ui.listHeroAll, (hero, cell) => {
      CC_HeroBox2.of(cell).refresh(hero);
      CC_HeroBox2.of(cell).curState = 'hero';
    }).onClick((hero) => this.sendHero(hero));
    this._tierList = createVirtualList(ui.listPowerAdd, M_AdventurePowerAddComp);
    // Replaces the heroes of the outpost by the strongest idle ones.
    ui.btnOneKey.onClick(() => adventureService().oneKeySettingVentureHero(this._data, this._career));
    CC_HeroTab.of(ui.tabJob).cb = (career: number) => {
      this._career = career;
      this.refreshView();
      if (this._idleHeroList.data.length > 0) this._idleHeroList.scrollTo(0);
    };
  }
  protected override onShow(): void {
    this._career = HeroCareer.ALL;
    CC_HeroTab.of(this.ui.tabJob).selectCareer = HeroCareer.ALL;
    this.refreshView();
  }

  refreshView(): void {
    const { ui, _data: id } = this;
    const service = adventureService();
    this._heroSlotList.show(id);
    this._idleHeroList.refresh(service.getIdleHeroList(this._career));
    const power = service.getHouseHeroPower(id);
    const bonus = AdventureData.instance.getAdventurePowerAdd(power);
    const tiers = AdventureData.instance.adventurePowerAddCfg.map((row) => ({
      row,
      active: row.addPercent === bonus,
    }));
    this._tierList.refresh(tiers);
    const activeIndex = tiers.findIndex(({ active }) => active);
    this._tierList.scrollTo(Math.max(0, activeIndex)); // The first tier if none is active.
    ui.lb_power.text = String(power);
  }
  /** Sends a hero to a free slot, or in place of a weaker hero. */
  private sendHero(hero: UserHeroMaterial): void {
    const slot = adventureService().getHouseHeroSeatIndex(this._data, hero.power);
    if (slot < 0) showToast('没有可供替换的英雄派遣栏');
    else adventureService().heroSetting(DispatchOperation.send, this._data, hero.gId, slot);
  }
}
export const AdventureHeroDispatchModule = screenModule(AdventureHeroDispatchCntlr, [
  ['AdventureService', 'VENTURE_INFO_CHANGE', 'refreshView'],
]);

/** Outposts that have produced for a shorter time show an empty bar. */
const MIN_STORED_MINUTES = 15;
/** Bonuses that are added up to the total percentage. */
const BONUS_KINDS: number[] = [
  OutputKind.LevelP,
  OutputKind.HeroPowerP,
  OutputKind.FurnaceP,
  OutputKind.MedalUpAddP,
  OutputKind.MonthCardP,
];

/** An outpost in the dialog for all of them. `_data` is its ID. */
class OutpostRowCntlr extends ComponentCntlr<AdventureQuickBar, number> implements SecondListener {
  private _heroSlotList!: HeroSlotList;
  private _maxStoredMs = 0;

  protected override onInited(): void {
    this._ui.bar.min = 0;
    this._heroSlotList = new HeroSlotList(this._ui.listHero, () => {
      GameModuleMgr.me.closeModule(FeatureId.AdventureQuickDispatch);
      GameModuleMgr.me.openModule(FeatureId.AdventureHeroDispatch, this._data);
    });
    this._ui.imgResType.onClick(() => openProductDialog(this._data));
  }
  protected override setListeners(_isOn: boolean, method: 'on' | 'off'): void {
    setOneSecondTimer(this, method);
  }
  protected override onRefresh(): void {
    const { _ui: ui, _data: id } = this;
    const service = adventureService();
    const outpost = service.getVentureHouseInfo(id);
    if (!outpost) return;
    this._heroSlotList.show(id);
    this._maxStoredMs = outpost.basicCfg.maxTime * MINUTE_MS;
    ui.bar.max = this._maxStoredMs;
    ui.imgName.url = outpost.nameUrl;
    ui.imgIcon.url = ImagePathUtils.getAdventureIcon(id);
    ui.imgResType.url = getProductIcon(id);
    ui.txtResNum.text = `${service.getHouseMinuteResOutput(id)}/分钟`;
    let bonus = 0; // In basis points (0.01 %).
    for (const { type, value } of service.getHouseOutputModeList(id))
      if (BONUS_KINDS.includes(type)) bonus += value;
    ui.txtUp.text = `${bonus / 100}%`;
    this.onSecond();
  }
  onSecond(): void {
    if (!this._data) return;
    const storedMs = adventureService().getHouseResStorageDuration(this._data);
    this._ui.bar.value = storedMs < MIN_STORED_MINUTES * MINUTE_MS ? 0 : storedMs;
    this._ui.txtTime.text =
      storedMs >= this._maxStoredMs ? '已满' : formatDuration(this._maxStoredMs - storedMs);
  }
}
export class M_AdventureQuickBar extends withCntlr(AdventureQuickBar, OutpostRowCntlr) {}

/** The dialog that sends heroes to all outposts. */
export class AdventureQuickDispatchCntlr extends PopupCntlr<AdventureQuickDispatchMain> {
  private _outpostList!: CL_ListComp<number>;

  constructor() {
    super(AdventureQuickDispatchMain, {
      binder: AdventureQuickDispatchBinder,
      logic: [M_AdventureQuickBar],
    });
  }
  protected override onBuildComplete(): void {
    super.onBuildComplete();
    this._outpostList = createVirtualList(this.ui.listTask, M_AdventureQuickBar);
    this.ui.btnOneKey.onClick(() => adventureService().oneKeySettingAllVentureHero());
  }
  protected override onShow(): void {
    this.refreshView();
  }
  refreshView(): void {
    const service = adventureService();
    const unlockedOutposts = AdventureData.instance.adventureCfgs.filter(({ id }) =>
      service.ventureIsOpen(id),
    );
    this._outpostList.refresh(unlockedOutposts.map(({ id }) => id));
    this.ui.btnOneKey.comp_redPoint.visible = service.haveVentureHeroSeat;
  }
}
export const AdventureQuickDispatchModule = screenModule(AdventureQuickDispatchCntlr, [
  ['AdventureService', 'VENTURE_INFO_CHANGE', 'refreshView'],
]);
