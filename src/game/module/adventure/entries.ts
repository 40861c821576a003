// The eight places of the map: four outposts that make something, and four ways to other features.

import { BonusItem } from '../../../base/bonus';
import { MINUTE_MS } from '../../../base/dateUtil';
import type { FeatureId } from '../../../base/ids';
import { AdventureData, VentureType } from '../../../data/adventureData';
import { ModuleId } from '../../../data/features';
import type { UIButton } from '../../../engine/ui/uiButton';
import { Ease, Tween } from '../../../framework/utils/tween';
import type { BadgeName } from '../../badges/badges';
import { bindBadge } from '../../badges/badgeTree';
import { AnimAvatarWrapper } from '../../comp/animAvatarWrapper';
import { CompCntlr, withCntlr } from '../../comp/compCntlr';
import { serviceOf } from '../../framework/serviceMgr';
import { showAward } from '../../services/featureService';
import { isModuleOpen } from '../../services/moduleOpenService';
import {
  AdResFlyComp,
  AdventureBubbleComp,
  AdventureEntryACMJComp,
  AdventureEntryCBHWComp,
  AdventureEntryDLXGComp,
  AdventureEntryDYSLComp,
  AdventureEntryFMCComp,
  AdventureEntrySMDXComp,
  AdventureEntryYBYDComp,
  AdventureEntryZZComp,
} from '../../ui/Adventure';
import { ImagePathUtils } from '../../utils/imagePathUtils';
import { smallIcon } from '../../utils/materials';

export const adventureService = () => serviceOf('AdventureService');

/** The small picture of what an outpost makes. */
export function productIcon(id: number): string {
  const item = BonusItem.parseFromString(AdventureData.instance.getAdventureCfg(id)?.itemID ?? '');
  return item ? smallIcon(item) : '';
}

const RISE_PX = 80;
const RISE_MS = 1800;
const STEPS_PER_MINUTE = 12;

/** Rises from an outpost and tells how much has come in since the last step. */
class FlyCntlr extends CompCntlr<AdResFlyComp> {
  startY = 0;
  private _id = 0;

  protected override onInited(): void {
    this._ui.alpha = 0;
  }
  set ventureId(id: number) {
    this._id = id;
    this._ui.imgResType.url = productIcon(id);
    this.onRefresh();
  }
  protected override onRefresh(): void {
    const output = adventureService().getHouseMinuteResOutput(this._id);
    this._ui.txtValue.text = `+${Math.ceil(output / STEPS_PER_MINUTE)}`;
  }
  play(): void {
    const ui = this._ui;
    Tween.removeTweens(ui);
    ui.alpha = 1;
    ui.y = this.startY;
    Tween.get(ui).to({ alpha: 0 }, RISE_MS);
    Tween.get(ui).to({ y: this.startY - RISE_PX }, RISE_MS, Ease.sineInOut);
  }
  protected override onDispose(): void {
    Tween.removeTweens(this._ui);
  }
}
export class M_AdResFlyComp extends withCntlr(AdResFlyComp, FlyCntlr) {}

/** The bubble over an outpost that has something to fetch. */
class BubbleCntlr extends CompCntlr<AdventureBubbleComp> {
  private _id = 0;
  /** Pressed already. The bubble takes no second press until it is drawn anew. */
  private _asked = false;

  protected override onInited(): void {
    this._ui.onClick(() => {
      if (this._asked) return;
      this._asked = true;
      adventureService().getReward(this._id, (_result, reward) => showAward(reward));
    });
  }
  set ventureId(id: number) {
    this._id = id;
    this._ui.imgResType.url = productIcon(id);
    this.onRefresh();
  }
  protected override onRefresh(): void {
    this._asked = false;
    const rules = AdventureData.instance.getAdventureCfg(this._id);
    if (!rules) return;
    const stored = adventureService().getHouseResStorageDuration(this._id);
    this._ui.imgFull.visible = stored >= rules.maxTime * MINUTE_MS;
    this._ui.visible = Math.floor(stored / MINUTE_MS) >= rules.gapTime;
  }
}
export class M_AdventureBubbleComp extends withCntlr(AdventureBubbleComp, BubbleCntlr) {}

type EntryHandler = (id: number) => void;
const FLY_START_Y = 79;

/** An outpost on the map. */
export class OutpostCntlr extends CompCntlr<AdventureEntryCBHWComp> {
  clickHandler: EntryHandler | null = null;
  private _id = 0;

  protected override onInited(): void {
    this._ui.btn_entry.onClick(() => this.clickHandler?.(this._id));
  }
  set ventureId(id: number) {
    this._id = id;
    M_AdResFlyComp.of(this._ui.flyNum).ventureId = id;
    M_AdventureBubbleComp.of(this._ui.comp_Bubble).ventureId = id;
  }
  protected override onRefresh(): void {
    const { btn_entry, flyNum, comp_Bubble, comp_red } = this._ui;
    const service = adventureService();
    const id = this._id;
    const open = service.ventureIsOpen(id);
    btn_entry.icon = ImagePathUtils.getAdventureIcon2(`venture_${id}`, open ? 'open' : 'lock');
    flyNum.visible = comp_Bubble.visible = btn_entry.gp_level.visible = open;
    comp_red.visible =
      open &&
      (service.checkVentrueUpgrade(id) ||
        service.getHouseHeroSeatInfo(id).some(({ hero, unlock }) => unlock && !hero));
    if (!open) return;
    M_AdResFlyComp.of(flyNum).refresh();
    M_AdventureBubbleComp.of(comp_Bubble).refresh();
    btn_entry.txt_lv.text = String(service.getVentureHouseInfo(id)?.adventureLevel ?? 0);
  }
  /** Called every five seconds. */
  step(): void {
    const service = adventureService();
    if (!service.ventureIsOpen(this._id)) return;
    M_AdventureBubbleComp.of(this._ui.comp_Bubble).refresh();
    if (service.checkHouseResStorageIsMax(this._id)) return;
    const fly = M_AdResFlyComp.of(this._ui.flyNum);
    fly.startY = FLY_START_Y;
    fly.play();
  }
}
export class M_AdventureEntryCBHWComp extends withCntlr(AdventureEntryCBHWComp, OutpostCntlr) {}
export class M_AdventureEntryACMJComp extends withCntlr(AdventureEntryACMJComp, OutpostCntlr) {}
export class M_AdventureEntryDYSLComp extends withCntlr(AdventureEntryDYSLComp, OutpostCntlr) {}
export class M_AdventureEntryFMCComp extends withCntlr(AdventureEntryFMCComp, OutpostCntlr) {}

/** A place of the map that leads to another feature. */
export abstract class FeatureLinkCntlr<
  U extends AdventureEntryDLXGComp = AdventureEntryDLXGComp,
> extends CompCntlr<U> {
  clickHandler: EntryHandler | null = null;
  protected abstract readonly way: { id: number; red: BadgeName; module: FeatureId; icon: string };

  protected override onInited(): void {
    bindBadge(this._ui.comp_redPoint, this.way.red);
    (this._ui.btn_entry as UIButton).onClick(() => this.clickHandler?.(this.way.id));
  }
  protected get isOpen(): boolean {
    return isModuleOpen(this.way.module);
  }
  protected override onRefresh(): void {
    this._ui.btn_entry.icon = ImagePathUtils.getAdventureIcon2(this.way.icon, this.isOpen ? 'open' : 'lock');
  }
}
class ResearchCntlr extends FeatureLinkCntlr {
  protected get way() {
    return { id: VentureType.DLXG, red: 'FURNACE_BTN', module: ModuleId.Smithing, icon: 'dlxg' } as const;
  }
}
class MineCntlr extends FeatureLinkCntlr {
  protected get way() {
    return { id: VentureType.SMDX, red: 'MINECAVE_BTN', module: ModuleId.MineCave, icon: 'smdx' } as const;
  }
}
class CampCntlr extends FeatureLinkCntlr {
  protected get way() {
    return {
      id: VentureType.YBYD,
      red: 'SOLDIER_STORE',
      module: ModuleId.SoldierStore,
      icon: 'ybyd',
    } as const;
  }
}
class CampaignCntlr extends FeatureLinkCntlr<AdventureEntryZZComp> {
  private _light: AnimAvatarWrapper | null = null;
  protected get way() {
    return { id: VentureType.ZZ, red: 'CHALLENGEABYSS', module: ModuleId.Campaign, icon: 'zz' } as const;
  }
  protected override onRefresh(): void {
    super.onRefresh();
    if (!this.isOpen) return;
    this._light?.destroy();
    const path = ImagePathUtils.getAniMcPath('shenyuan');
    this._light = new AnimAvatarWrapper().setAnimAvatar('mc', path, 'shenyuan');
    this._ui.gp_ani.displayObject.addChild(this._light);
  }
  protected override onDispose(): void {
    this._light?.destroy();
  }
}
export class M_AdventureEntryDLXGComp extends withCntlr(AdventureEntryDLXGComp, ResearchCntlr) {}
export class M_AdventureEntrySMDXComp extends withCntlr(AdventureEntrySMDXComp, MineCntlr) {}
export class M_AdventureEntryYBYDComp extends withCntlr(AdventureEntryYBYDComp, CampCntlr) {}
export class M_AdventureEntryZZComp extends withCntlr(AdventureEntryZZComp, CampaignCntlr) {}
