// Displays amounts: owned currency, prices, and inputs for quantities.

import { BonusItem } from '../../../base/bonus';
import type { AppEvent } from '../../../base/events';
import { FeatureId } from '../../../data/features';
import { Currency, Item } from '../../../data/items';
import { MaterialType } from '../../../data/materialType';
import { GameModuleMgr } from '../../registry/gameModuleMgr';
import { ServiceMgr, serviceOf } from '../../registry/serviceMgr';
import { isUnlockedOrShowToast } from '../../services/moduleOpenService';
import { C_AdIcon, C_CalcInput, C_CostComp, C_PropertyNumComp, C_TopMoneyComp } from '../../ui/Common';
import { type CostColors, formatCount, formatOwnedCount } from '../../utils/counts';
import { getMaterialService } from '../../utils/materials';
import { showPlainToast } from '../../utils/toasts';
import { ComponentCntlr, withCntlr } from '../componentCntlr';

const MATERIAL_UPDATED = 'ME_MATERIAL_UPDATE';
const DISPLAYED_TYPES = [MaterialType.MONEY, MaterialType.ITEM];

interface MaterialChange {
  materialType?: number;
  materialId?: number;
  id?: number;
}
type ChangeEvent = AppEvent<MaterialChange[] | MaterialChange | null>;
/** Returns true if the event affects this material. Events and fields that are missing match all materials. */
function affectsMaterial({ data }: ChangeEvent, type: number, id: number): boolean {
  if (!data) return true;
  const changes = Array.isArray(data) ? data : [data];
  return changes.some((change) => {
    const changedType = change.materialType ?? type;
    const changedId = change.materialId ?? change.id ?? id;
    return changedType === type && changedId === id;
  });
}

export interface CurrencySlot {
  type: number;
  id: number;
  /** Amount to display instead of what the player owns. */
  count?: number;
  /** Displayed after the owned amount, as in "5/30". */
  limit?: number;
  /** Screen that contains the slot. It is closed before the shop opens. */
  moduleId?: FeatureId;
}

/** Creates a slot of the currency bar for an item. */
export const createItemSlot = (id: number): CurrencySlot => ({ type: MaterialType.ITEM, id });
export const GOLD_SLOT: CurrencySlot = { type: MaterialType.MONEY, id: Currency.gold };
export const DIAMOND_SLOT: CurrencySlot = { type: MaterialType.MONEY, id: Currency.diamonds };
export const STAMINA_SLOT = createItemSlot(Item.stamina);
/** Returns true if the slot has a button to buy more. */
const canBuyMore = ({ type, id }: CurrencySlot): boolean =>
  [GOLD_SLOT, DIAMOND_SLOT, STAMINA_SLOT].some((slot) => slot.type === type && slot.id === id);

/** Slot of the currency bar: the owned amount, with a button to buy more. */
class CurrencySlotCntlr extends ComponentCntlr<C_PropertyNumComp, CurrencySlot | null> {
  protected override onInited(): void {
    this._ui.onClick(this.onClick, this);
  }
  protected override setListeners(_isOn: boolean, method: 'on' | 'off'): void {
    for (const type of DISPLAYED_TYPES)
      getMaterialService(type)?.[method](MATERIAL_UPDATED, this.onChange, this);
  }
  private onChange(event: ChangeEvent): void {
    const slot = this._data;
    if (slot && slot.count === undefined && affectsMaterial(event, slot.type, slot.id)) this.onRefresh();
  }
  protected override onRefresh(): void {
    const slot = this._data;
    if (!slot) {
      this._ui.btn_add.visible = false;
      return;
    }
    const { type, id, count, limit } = slot;
    const service = getMaterialService(type);
    this._ui.loader_icon.url = service?.getSmallViewPath(id) ?? '';
    const text = formatCount(count ?? ServiceMgr.me.getMaterialCount(type, id));
    this._ui.txt_num.text = count === undefined && limit !== undefined ? `${text}/${limit}` : text;
    this._ui.btn_add.visible = canBuyMore(slot);
  }
  private onClick(): void {
    const slot = this._data;
    if (!slot) return;
    const { type, id, count = 0 } = slot;
    if (type === MaterialType.ITEM) {
      if (id === Item.stamina) GameModuleMgr.me.openModule(FeatureId.BuyStamina);
      else GameModuleMgr.me.openModule(FeatureId.ItemTip, BonusItem.parseFromTypeIdCount(type, id, count));
    } else if (type === MaterialType.MONEY && canBuyMore(slot)) this.openShop(slot);
  }
  /** Replaces the screen by the shop. Stays on the screen while the shop is locked. */
  private openShop({ id, moduleId }: CurrencySlot): void {
    if (!isUnlockedOrShowToast(FeatureId.Shop)) return;
    if (moduleId) GameModuleMgr.me.closeModule(moduleId);
    serviceOf('ShopService').openShopModule(id);
  }

  // All below is unused so far, meant for slots that show a price instead of what the player owns.
  static getPropertyVO(type: number, id: number, count?: number): CurrencySlot {
    return { type, id, count };
  }
  setBonusItem({ materialType, materialId, count }: BonusItem): void {
    this.refresh({ type: materialType, id: materialId, count });
  }
  setCost(text: string): void {
    const item = BonusItem.parseFromString(text);
    if (item) this.setBonusItem(item);
  }
  getValue(): CurrencySlot | null {
    return this._data;
  }
}
export class CC_PropertyNumComp extends withCntlr(C_PropertyNumComp, CurrencySlotCntlr) {}

export const LOBBY_SLOTS = [STAMINA_SLOT, DIAMOND_SLOT, GOLD_SLOT];

/** Bar with up to four currencies at the top of a screen. */
class TopMoneyCntlr extends ComponentCntlr<C_TopMoneyComp> {
  private _slots = LOBBY_SLOTS;
  moduleId?: FeatureId;

  set topInfo(slots: CurrencySlot[]) {
    this._slots = slots;
    this.onRefresh();
  }
  protected override onInited(): void {
    this.onRefresh();
  }
  protected override onRefresh(): void {
    const { comp_money1, comp_money2, comp_money3, comp_money4 } = this._ui;
    [comp_money1, comp_money2, comp_money3, comp_money4].forEach((cell, i) => {
      const slot = this._slots[i];
      cell.visible = Boolean(slot);
      if (slot) CC_PropertyNumComp.of(cell).refresh({ ...slot, moduleId: this.moduleId });
    });
  }
}
export class CC_TopMoneyComp extends withCntlr(C_TopMoneyComp, TopMoneyCntlr) {}

/** `plain` doesn't highlight missing amounts. The others are for light and dark backgrounds. */
const ColorType = { plain: 0, onLight: 1, onDark: 2 } as const;
const COLORS_BY_TYPE: Record<number, CostColors> = {
  [ColorType.plain]: { enoughColor: '#5a3422', insufficientColor: '#5a3422', costColor: '#5a3422' },
  [ColorType.onLight]: { enoughColor: '#5a3422', insufficientColor: '#d9304a', costColor: '#5a3422' },
  [ColorType.onDark]: { enoughColor: '#ffffff', insufficientColor: '#ff9a84', costColor: '#ffffff' },
};

/** Price with the owned amount, which is highlighted if it isn't enough. */
class CostCntlr extends ComponentCntlr<C_CostComp, BonusItem | null> {
  /** Whether a click opens the description of the item. */
  hasTips = true;
  private _price = 0;
  /** Amount to display instead of what the player owns. */
  private _hasValue: number | undefined;
  private _colors = COLORS_BY_TYPE[ColorType.onLight];
  private _hasBrackets = false;

  protected override onInited(): void {
    this._ui.onClick(() => {
      const item = this._data;
      if (!item || !this.hasTips) return;
      const { materialType, materialId, count } = item;
      GameModuleMgr.me.openModule(
        FeatureId.ItemTip,
        BonusItem.parseFromTypeIdCount(materialType, materialId, count),
      );
    });
  }
  protected override setListeners(_isOn: boolean, method: 'on' | 'off'): void {
    for (const type of DISPLAYED_TYPES)
      getMaterialService(type)?.[method](MATERIAL_UPDATED, this.onChange, this);
  }
  private onChange(event: ChangeEvent): void {
    const item = this._data;
    if (!item || this._hasValue !== undefined) return;
    if (affectsMaterial(event, item.materialType, item.materialId)) this.onRefresh();
  }
  /**
   * Shows another price. Null keeps the current one, and without a `ColorType` the colours stay the same. `hasValue`
   * replaces the owned amount.
   */
  setBonusItem(item: BonusItem | null, colorType?: number, hasValue?: number): void {
    if (!item) return;
    if (colorType !== undefined) this._colors = COLORS_BY_TYPE[colorType] ?? this._colors;
    this._hasValue = hasValue;
    this._price = item.count;
    this.refresh(item);
  }
  setCost(text: string, colorType?: number, hasValue?: number): void {
    this.setBonusItem(BonusItem.parseFromString(text), colorType, hasValue);
  }
  private get ownedCount(): number {
    return this._data ? ServiceMgr.me.getMaterialCount(this._data.materialType, this._data.materialId) : 0;
  }
  protected override onRefresh(): void {
    const item = this._data;
    if (!item) return;
    this._ui.loader_icon.url = getMaterialService(item.materialType)?.getSmallViewPath(item.materialId) ?? '';
    const text = formatOwnedCount(this.ownedCount, this._price, this._colors, this._hasValue);
    this._ui.txt_num.color = this._colors.costColor;
    this._ui.txt_num.text = this._hasBrackets ? `(${text})` : text;
  }

  // All below is unused so far, meant for screens that change parts of a displayed price, or its colours.
  get isEnough(): boolean {
    return this.ownedCount >= this._price;
  }
  setCostValue(value: number, mustRedraw = true): void {
    this._price = value;
    if (mustRedraw) this.onRefresh();
  }
  /** Replaces the owned amount, which is shown next to the cost. */
  setHasValue(value: number | undefined, mustRedraw = true): void {
    this._hasValue = value;
    if (mustRedraw) this.onRefresh();
  }
  setColorType(type: number, mustRedraw = true): void {
    this._colors = COLORS_BY_TYPE[type] ?? this._colors;
    if (mustRedraw) this.onRefresh();
  }
  setColor(enoughColor: string, insufficientColor: string, costColor: string, mustRedraw = true): void {
    this._colors = { enoughColor, insufficientColor, costColor };
    if (mustRedraw) this.onRefresh();
  }
  setEnoughColor(enoughColor: string, mustRedraw = true): void {
    this.setColor(enoughColor, this._colors.insufficientColor, this._colors.costColor, mustRedraw);
  }
  setNoEnoughColor(insufficientColor: string, mustRedraw = true): void {
    this.setColor(this._colors.enoughColor, insufficientColor, this._colors.costColor, mustRedraw);
  }
  setCostColor(costColor: string, mustRedraw = true): void {
    this.setColor(this._colors.enoughColor, this._colors.insufficientColor, costColor, mustRedraw);
  }
  setOutLine(color: string, width: number): void {
    this._ui.txt_num.stroke = width;
    if (width > 0) this._ui.txt_num.strokeColor = color;
  }
  setShowBrackets(isOn: boolean): void {
    this._hasBrackets = isOn;
    this.onRefresh();
  }
}
export class CC_CostComp extends withCntlr(C_CostComp, CostCntlr) {}

/** Icon on buttons for rewarded ads. If the player owns the card that replaces ads, it shows the card. */
class AdIconCntlr extends ComponentCntlr<C_AdIcon> {
  protected override onInited(): void {
    this.onRefresh();
  }
  protected override setListeners(_isOn: boolean, method: 'on' | 'off'): void {
    serviceOf('PrivilegeCardService')[method]('MONTHLY_CARD_INFO_INIT', this.onRefresh, this);
  }
  protected override onRefresh(): void {
    this._ui.c1.selectedState = serviceOf('ShopService').hasBoughtAdFreeGift ? 'card' : 'ad';
  }
}
export class CC_AdIcon extends withCntlr(C_AdIcon, AdIconCntlr) {}

/** Input for a quantity between two limits. */
class NumberInputCntlr extends ComponentCntlr<C_CalcInput> {
  private _value = 0;
  private _min = 1;
  private _max = Number.MAX_SAFE_INTEGER;
  private _onChange: ((value: number) => void) | null = null;

  protected override onInited(): void {
    this._ui.txt_input.on('change', () => {
      this.value = Number(this._ui.txt_input.text.replace(/\D/g, ''));
    });
    this._ui.btn_add.onClick(() => {
      if (this._value >= this._max) showPlainToast('已达最大数量');
      else this.value = this._value + 1;
    });
    this._ui.btn_reduce.onClick(() => {
      if (this._value <= this._min) showPlainToast('已达最小数量');
      else this.value = this._value - 1;
    });
  }
  get value(): number {
    return this._value;
  }
  set value(newValue: number) {
    // `|| 0` replaces NaN.
    this._value = Math.min(Math.max(Math.trunc(newValue) || 0, this._min), this._max);
    this._ui.txt_input.text = String(this._value);
    this._onChange?.(this._value);
  }
  get minValue(): number {
    return this._min;
  }
  set minValue(min: number) {
    this._min = Math.trunc(min);
    this.value = this._value;
  }
  get maxValue(): number {
    return this._max;
  }
  set maxValue(max: number) {
    this._max = Math.trunc(max);
    this.value = this._value;
  }
  setChangeCallBack(callback: ((value: number) => void) | null): void {
    this._onChange = callback;
  }
}
export class CC_CalcInput extends withCntlr(C_CalcInput, NumberInputCntlr) {}
