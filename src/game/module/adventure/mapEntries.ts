// The eight entries of the map: four outposts that produce items, and four links to other features.

import { BonusItem } from '../../../base/bonus';
import { MINUTE_MS } from '../../../base/dateUtil';
import { AdventureData, VentureType } from '../../../data/adventureData';
import { FeatureId } from '../../../data/features';
import { Ease, Tween } from '../../../framework/utils/tween';
import type { BadgeName } from '../../badges/badges';
import { bindBadge } from '../../badges/badgeTree';
import { AnimAvatarWrapper } from '../../comp/animAvatarWrapper';
import { ComponentCntlr, withCntlr } from '../../comp/componentCntlr';
import { serviceOf } from '../../registry/serviceMgr';
import { showAward } from '../../services/featureService';
import { isFeatureUnlocked, isUnlockedOrShowToast } from '../../services/moduleOpenService';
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
import { getSmallIcon } from '../../utils/materials';

/** Service for the outposts, which it also calls ventures or houses. */
export const adventureService = () => serviceOf('AdventureService');

/** Returns the URL of the small icon for the outpost's product. */
export function getProductIcon(id: number): string {
  const product = BonusItem.parseFromString(AdventureData.instance.getAdventureCfg(id)?.itemID ?? '');
  return product ? getSmallIcon(product) : '';
}

const RISE_PX = 80;
const RISE_MS = 1800;
/** Interval at which the outposts animate their production. */
export const PRODUCTION_INTERVAL_MS = 5000;
const ANIMATIONS_PER_MINUTE = MINUTE_MS / PRODUCTION_INTERVAL_MS;

/** A number that rises from an outpost: the items produced since the last animation. */
class FloatingNumberCntlr extends ComponentCntlr<AdResFlyComp> {
  /** Vertical position from which the number rises. */
  startY = 79;
  private _outpostId = 0;

  protected override onInited(): void {
    this._ui.alpha = 0;
  }
  set ventureId(id: number) {
    this._outpostId = id;
    this._ui.imgResType.url = getProductIcon(id);
    this.onRefresh();
  }
  protected override onRefresh(): void {
    const output = adventureService().getHouseMinuteResOutput(this._outpostId);
    this._ui.txtValue.text = `+${Math.ceil(output / ANIMATIONS_PER_MINUTE)}`;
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
export class M_AdResFlyComp extends withCntlr(AdResFlyComp, FloatingNumberCntlr) {}

/** Bubble over an outpost that has items to collect. */
class BubbleCntlr extends ComponentCntlr<AdventureBubbleComp> {
  private _outpostId = 0;
  /** True from a click to the next refresh, so that the items are requested once. */
  private _isRequested = false;

  protected override onInited(): void {
    this._ui.onClick(() => {
      if (this._isRequested) return;
      this._isRequested = true;
      adventureService().getReward(this._outpostId, (_result, reward) => showAward(reward));
    });
  }
  set ventureId(id: number) {
    this._outpostId = id;
    this._ui.imgResType.url = getProductIcon(id);
    this.onRefresh();
  }
  protected override onRefresh(): void {
    this._isRequested = false;
    const config = AdventureData.instance.getAdventureCfg(this._outpostId);
    if (!config) return;
    const storedMs = adventureService().getHouseResStorageDuration(this._outpostId);
    this._ui.imgFull.visible = storedMs >= config.maxTime * MINUTE_MS;
    // Items can be collected after `gapTime` minutes.
    this._ui.visible = Math.floor(storedMs / MINUTE_MS) >= config.gapTime;
  }
}
export class M_AdventureBubbleComp extends withCntlr(AdventureBubbleComp, BubbleCntlr) {}

/** Called when the player taps an unlocked entry. `id` is a value of `VentureType`. */
type EntryHandler = (id: number) => void;

/** An outpost on the map. */
export class OutpostCntlr extends ComponentCntlr<AdventureEntryCBHWComp> {
  clickHandler: EntryHandler | null = null;
  private _outpostId = 0;

  protected override onInited(): void {
    this._ui.btn_entry.onClick(() => {
      if (adventureService().ventureIsOpen(this._outpostId, /* showTip */ true))
        this.clickHandler?.(this._outpostId);
    });
  }
  set ventureId(id: number) {
    this._outpostId = id;
    M_AdResFlyComp.of(this._ui.flyNum).ventureId = id;
    M_AdventureBubbleComp.of(this._ui.comp_Bubble).ventureId = id;
  }
  protected override onRefresh(): void {
    const { btn_entry, flyNum, comp_Bubble, comp_red } = this._ui;
    const service = adventureService();
    const id = this._outpostId;
    const isOpen = service.ventureIsOpen(id);
    btn_entry.icon = ImagePathUtils.getAdventureIcon2(`venture_${id}`, isOpen ? 'open' : 'lock');
    flyNum.visible = comp_Bubble.visible = btn_entry.gp_level.visible = isOpen;
    comp_red.visible = isOpen && (service.checkVentrueUpgrade(id) || this.hasFreeSlot);
    if (!isOpen) return;
    M_AdResFlyComp.of(flyNum).refresh();
    M_AdventureBubbleComp.of(comp_Bubble).refresh();
    btn_entry.txt_lv.text = String(service.getVentureHouseInfo(id)?.adventureLevel ?? 0);
  }
  /** True if the player can send another hero. */
  private get hasFreeSlot(): boolean {
    const slots = adventureService().getHouseHeroSeatInfo(this._outpostId);
    return slots.some(({ hero, unlock }) => unlock && !hero);
  }
  /** Called every `PRODUCTION_INTERVAL_MS`. Updates the bubble, and animates the output unless the storage is full. */
  animateOutput(): void {
    const service = adventureService();
    if (!service.ventureIsOpen(this._outpostId)) return;
    M_AdventureBubbleComp.of(this._ui.comp_Bubble).refresh();
    if (!service.checkHouseResStorageIsMax(this._outpostId)) M_AdResFlyComp.of(this._ui.flyNum).play();
  }
}
export class M_AdventureEntryCBHWComp extends withCntlr(AdventureEntryCBHWComp, OutpostCntlr) {}
export class M_AdventureEntryACMJComp extends withCntlr(AdventureEntryACMJComp, OutpostCntlr) {}
export class M_AdventureEntryDYSLComp extends withCntlr(AdventureEntryDYSLComp, OutpostCntlr) {}
export class M_AdventureEntryFMCComp extends withCntlr(AdventureEntryFMCComp, OutpostCntlr) {}

/** An entry of the map that opens another feature. */
export abstract class FeatureLinkCntlr<
  U extends AdventureEntryDLXGComp = AdventureEntryDLXGComp,
> extends ComponentCntlr<U> {
  clickHandler: EntryHandler | null = null;
  /** A getter in subclasses, because `onInited` can run before their fields are set. */
  protected abstract readonly link: { id: number; badge: BadgeName; module: FeatureId; icon: string };

  protected override onInited(): void {
    bindBadge(this._ui.comp_redPoint, this.link.badge);
    this._ui.btn_entry.onClick(() => {
      if (isUnlockedOrShowToast(this.link.module)) this.clickHandler?.(this.link.id);
    });
  }
  protected get isOpen(): boolean {
    return isFeatureUnlocked(this.link.module);
  }
  protected override onRefresh(): void {
    this._ui.btn_entry.icon = ImagePathUtils.getAdventureIcon2(this.link.icon, this.isOpen ? 'open' : 'lock');
  }
}
/** Research is done in the furnace, which belongs to the smithy. */
class ResearchLinkCntlr extends FeatureLinkCntlr {
  protected get link() {
    return { id: VentureType.DLXG, badge: 'FURNACE_BTN', module: FeatureId.Smithing, icon: 'dlxg' } as const;
  }
}
class MineLinkCntlr extends FeatureLinkCntlr {
  protected get link() {
    return { id: VentureType.SMDX, badge: 'MINECAVE_BTN', module: FeatureId.MineCave, icon: 'smdx' } as const;
  }
}
class SoldierStoreLinkCntlr extends FeatureLinkCntlr {
  protected get link() {
    return {
      id: VentureType.YBYD,
      badge: 'SOLDIER_STORE',
      module: FeatureId.SoldierStore,
      icon: 'ybyd',
    } as const;
  }
}
class CampaignLinkCntlr extends FeatureLinkCntlr<AdventureEntryZZComp> {
  private _glow: AnimAvatarWrapper | null = null;
  protected get link() {
    return { id: VentureType.ZZ, badge: 'CHALLENGEABYSS', module: FeatureId.Campaign, icon: 'zz' } as const;
  }
  protected override onRefresh(): void {
    super.onRefresh();
    if (!this.isOpen) return;
    this._glow?.destroy();
    const path = ImagePathUtils.getAniMcPath('shenyuan');
    this._glow = new AnimAvatarWrapper().setAnimAvatar('mc', path, 'shenyuan');
    this._ui.gp_ani.displayObject.addChild(this._glow);
  }
  protected override onDispose(): void {
    this._glow?.destroy();
  }
}
export class M_AdventureEntryDLXGComp extends withCntlr(AdventureEntryDLXGComp, ResearchLinkCntlr) {}
export class M_AdventureEntrySMDXComp extends withCntlr(AdventureEntrySMDXComp, MineLinkCntlr) {}
export class M_AdventureEntryYBYDComp extends withCntlr(AdventureEntryYBYDComp, SoldierStoreLinkCntlr) {}
export class M_AdventureEntryZZComp extends withCntlr(AdventureEntryZZComp, CampaignLinkCntlr) {}
