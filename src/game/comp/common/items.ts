// Cells for all kinds of items.

import { BonusItem } from '../../../base/bonus';
import { FeatureId } from '../../../data/features';
import { MaterialType } from '../../../data/materialType';
import { GameModuleMgr } from '../../registry/gameModuleMgr';
import { serviceOf } from '../../registry/serviceMgr';
import type { HeroPropValue } from '../../services/hero/userHeroMaterial';
import { C_ItemB, C_ItemBox, C_ItemEasyComp, C_ItemNumComp, C_SaleComp } from '../../ui/Common';
import { formatCount } from '../../utils/counts';
import { ImagePathUtils } from '../../utils/imagePathUtils';
import { itemUrl } from '../../utils/itemUrl';
import { getMaterialService } from '../../utils/materials';
import { ComponentCntlr, withCntlr } from '../componentCntlr';
import { CC_StarHero, createHeroStars, NO_STARS } from './stars';

/** Displayed item. Heroes, equipment and gems have additional fields. */
interface ItemRecord {
  materialType: number;
  /** ID in the item table. Defaults to `id`. */
  materialId?: number;
  id?: number;
  /** ID of this instance, if the player owns it. */
  gId?: number;
  count?: number;
  quality?: number;
  /** Effect ID of a gem. */
  ext0?: number;
  job?: number;
  level?: number;
  starCur?: number;
  /** True for heroes in the team. */
  inBattle?: boolean;
  /** True for heroes who are assigned to an outpost. */
  inVenture?: boolean;
  isSpecial?: boolean;
  /** Power of a hero. */
  force?: number;
  propValue?: HeroPropValue[];
}

/** Buffs have a duration instead of a count. A count of 1 is only shown for gems. */
function formatItemCount(type: number, count: number | undefined): string {
  if (type === MaterialType.BUFF || count === undefined) return '';
  return type === MaterialType.GEM || count > 1 ? formatCount(count) : '';
}

/** Cell for an item of any kind. A tap opens its description, or the hero's screen. */
class ItemCellCntlr extends ComponentCntlr<C_ItemB, ItemRecord | null> {
  /** Whether the cell reacts to clicks. */
  hasClick = true;
  /** Replaces the screen that opens at a click. */
  clickHandler: ((record: ItemRecord | null, cell: C_ItemB) => void) | null = null;
  private _type: number = MaterialType.ITEM;

  protected override onInited(): void {
    this._ui.ver.selectedState = 'new';
    this._ui.onClick(this.onClick, this);
    if (!this._data) this.reset();
  }
  /** Type of item whose frame an empty cell shows. */
  set defaultType(type: number) {
    this._type = type;
    this._ui.loader_quality.url = this.getFrameUrl(/* quality */ 1);
  }
  private getFrameUrl(quality: number): string {
    return this._type === MaterialType.HERO
      ? ImagePathUtils.getHeroBoxQualityImg(quality)
      : ImagePathUtils.getItemBoxQualityImg(quality);
  }

  setBonusItem({ materialType, materialId, count, ext0 }: BonusItem): void {
    this.refresh({ materialType, materialId, count, ext0: Number(ext0) || undefined });
  }
  protected override onRefresh(): void {
    const record = this._data;
    const service = record && getMaterialService(record.materialType);
    if (!record || !service) {
      this.reset();
      return;
    }
    // Complete the record, because `onClick` and `clickHandler` also use it.
    record.materialId ??= record.id ?? 0;
    record.quality ??= service.getQuality(record.materialId);
    const { materialType: type, materialId: id, quality } = record;
    this._type = type;
    const ui = this._ui;
    ui.loader_quality.url = this.getFrameUrl(quality);
    if (type === MaterialType.HERO) this.drawHero(record, quality, serviceOf('HeroService').getJob(id));
    else if (type === MaterialType.GEM) this.drawGem(id, record.ext0);
    else ui.state.selectedState = type === MaterialType.EQUIP ? 'equipment' : 'item';
    ui.img_icon.url = service.getMiddleViewPath(id);
    ui.lb_num.text = formatItemCount(type, record.count);
  }
  private drawHero(record: ItemRecord, quality: number, job: number): void {
    const ui = this._ui;
    ui.state.selectedState = 'hero';
    // Despite its name, a pennant in the colour of the quality.
    ui.Img_dot.url = ImagePathUtils.getBannercImg(quality);
    ui.img_job.url = ImagePathUtils.getJobImg(record.job ?? job);
    ui.lb_lv.text = String(record.level || 1);
    // Marks heroes that are in the team or at an outpost, on a dark background ("bj").
    const isBusy = Boolean(record.inBattle || record.inVenture);
    ui.img_bj.visible = ui.gp_bj.visible = isBusy;
    ui.img_battle.visible = Boolean(record.inBattle);
    ui.img_send.visible = Boolean(record.inVenture);
    ui.img_s.visible = Boolean(record.isSpecial);
    CC_StarHero.of(ui.starNew).refresh(createHeroStars(record.starCur ?? 1, quality));
  }
  private drawGem(id: number, entryId = 0): void {
    this._ui.state.selectedState = 'gem';
    const gems = serviceOf('GemService');
    const slot = gems.getMaterialById(id)?.defineData.type;
    this._ui.img_type.url = slot ? itemUrl(`Common/SmallEquipType_${slot}`) : '';
    // Gems that the player doesn't own are also marked as new.
    this._ui.img_new.visible = gems.findGemByMIdAndEffId(id, entryId)?.newFlag ?? true;
  }
  private reset(): void {
    const ui = this._ui;
    ui.loader_quality.url = this.getFrameUrl(/* quality */ 1);
    for (const image of [ui.Img_dot, ui.img_job, ui.img_icon]) image.url = '';
    ui.lb_lv.text = ui.lb_num.text = '';
    ui.state.selectedState = 'empty';
    CC_StarHero.of(ui.starNew).refresh(NO_STARS);
  }

  private onClick(): void {
    if (!this.hasClick) return;
    const record = this._data ?? null;
    if (this.clickHandler) this.clickHandler(record, this._ui);
    else if (record?.materialType === MaterialType.HERO) openHero(record);
    else if (record) {
      const { materialType, materialId = 0, count = 1, ext0 } = record;
      GameModuleMgr.me.openModule(
        FeatureId.ItemTip,
        BonusItem.parseFromTypeIdCount(materialType, materialId, count, ext0),
      );
    }
  }

  // All below is unused so far, meant for screens that read the item of a cell, or change parts of it.
  get id(): number {
    return this._data?.id ?? -1;
  }
  get gId(): number {
    return this._data?.gId ?? -1;
  }
  get materialId(): number {
    return this._data?.materialId ?? -1;
  }
  setLevelText(text: string): void {
    this._ui.lb_lv.text = text;
  }
  setCountText(text: string): void {
    this._ui.lb_num.text = text;
  }
  setIconVisible(isVisible: boolean): void {
    this._ui.img_icon.visible = isVisible;
  }
  setRedPointVisible(isVisible: boolean): void {
    this._ui.redPoint.visible = isVisible;
  }
  setCountVisible(isVisible: boolean): void {
    this._ui.lb_num.visible = isVisible;
  }
}
/** Opens the screen of a hero with the level and stars of the record, which the player need not own. */
function openHero({ materialId = 0, starCur, level, force, propValue }: ItemRecord): void {
  const heroes = serviceOf('HeroService');
  // `materialId` is the ID of a hero item, or of a hero.
  const heroId = heroes.getMaterialById(materialId)?.defineData.heroID ?? materialId;
  const hero = heroes.previewHero(heroId, { star: starCur ?? 1, level, force, propValue });
  if (hero) GameModuleMgr.me.openModule(FeatureId.HeroStarUpgrade, hero);
}
export class CC_ItemB extends withCntlr(C_ItemB, ItemCellCntlr) {}

/** Simpler cell, which only shows the icon, quality and count of an item. */
class SimpleItemCellCntlr extends ComponentCntlr<C_ItemBox, ItemRecord> {
  private _callback: ((cell: C_ItemBox) => void) | null = null;
  private _isClickDisabled = false;

  protected override onInited(): void {
    this._ui.onClick(() => {
      if (this._isClickDisabled) return;
      if (this._callback) this._callback(this._ui);
      else if (this._data) {
        const { materialType, materialId = 0, count = 1 } = this._data;
        GameModuleMgr.me.openModule(
          FeatureId.ItemTip,
          BonusItem.parseFromTypeIdCount(materialType, materialId, count),
        );
      }
    });
  }
  setBonusItem({ materialType, materialId, count }: BonusItem): void {
    this.refresh({ materialType, materialId, count });
  }
  protected override onRefresh(): void {
    const { materialType, materialId = 0, count = 0, quality } = this._data;
    const service = getMaterialService(materialType);
    this._ui.img_icon.url = service?.getMiddleViewPath(materialId) ?? '';
    this._ui.title.text = count > 1 ? formatCount(count) : '';
    this._ui.loader_quality.url = ImagePathUtils.getItemQuality(
      quality ?? service?.getQuality(materialId) ?? 1,
    );
  }

  // All below is unused so far, meant for screens that change parts of a cell, or its click handler.
  setCountText(text: string): void {
    this._ui.title.text = text;
  }
  setIconVisible(isVisible: boolean): void {
    this._ui.img_icon.visible = isVisible;
  }
  setCountVisible(isVisible: boolean): void {
    this._ui.title.visible = isVisible;
  }
  setSelect(state: number): void {
    this._ui.cntlr_select.selectedIndex = state;
  }
  setLock(state: number): void {
    this._ui.cntlr_lock.selectedIndex = state;
  }
  setRedPointVisible(isVisible: boolean): void {
    this._ui.redPoint.visible = isVisible;
  }
  setClickCallback(callback: ((cell: C_ItemBox) => void) | null): void {
    this._callback = callback;
  }
  setBlockClick(blocksClick: boolean): void {
    this._isClickDisabled = blocksClick;
  }
}
export class CC_ItemBox extends withCntlr(C_ItemBox, SimpleItemCellCntlr) {}

/** Icon of an item with its count. */
class ItemNumCntlr extends ComponentCntlr<C_ItemNumComp, ItemRecord> {
  protected override onRefresh(): void {
    const { materialType, materialId = 0, count = 0 } = this._data;
    const path = getMaterialService(materialType)?.getMiddleViewPath(materialId);
    if (path) this._ui.comp_icon.loader_icon.url = path;
    this._ui.txt_num.text = `x${formatCount(count)}`;
  }
}
export class CC_ItemNumComp extends withCntlr(C_ItemNumComp, ItemNumCntlr) {}
/** Has no controller: screens fill the component themselves. */
export class CC_ItemEasyComp extends C_ItemEasyComp {}

/** Discount tag. `sale` is the remaining price in tenths: 8 means 20 % off. `flag` selects the background image. */
class SaleCntlr extends ComponentCntlr<C_SaleComp> {
  set saleVo({ sale, flag }: { sale?: string | number; flag?: number }) {
    this._ui.visible = Number(sale) > 0;
    if (!this._ui.visible) return;
    this._ui.title.text = `${sale}折`;
    if (flag !== undefined) this._ui.sale.url = itemUrl(`Common/JiaoBiao${flag}`);
  }
}
export class CC_SaleComp extends withCntlr(C_SaleComp, SaleCntlr) {}
