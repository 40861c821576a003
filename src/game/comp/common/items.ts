// Cells for everything that can be owned.

import { BonusItem } from '../../../framework/base/bonus';
import { SkillData } from '../../data/levelData';
import type { SkillBaseRow, UnitBasicSettingRow } from '../../data/rows';
import { GameModuleMgr } from '../../framework/gameModuleMgr';
import { ModuleId } from '../../framework/moduleTable';
import { ServiceMgr } from '../../framework/serviceMgr';
import { MaterialType } from '../../services/materialServices';
import {
  C_BodyEquip,
  C_EquipBox,
  C_Gem,
  C_GemBox,
  C_ItemB,
  C_ItemBox,
  C_ItemEasyComp,
  C_ItemNumComp,
  C_ItemS,
  C_MonsterBox,
  C_SaleComp,
  C_SkillComp,
} from '../../ui/Common';
import { ImagePathUtils } from '../../utils/imagePathUtils';
import { CompCntlr, cntlrOf, withCntlr } from '../compCntlr';
import { MonsterVo } from '../monsterVo';
import { heroStars, NO_STARS } from './stars';

const open = (id: number, data: unknown): boolean => GameModuleMgr.me.openModule(id, data);
const materials = (type: number): any => ServiceMgr.me.getMaterialService(type);

/** Anything that a cell can show; further fields by kind. */
export interface ItemRecord {
  materialType: number;
  materialId?: number;
  id?: number;
  gId?: number;
  count?: number;
  quality?: number;
  ext0?: number;
  job?: number;
  level?: number;
  starCur?: number;
  inBattle?: boolean;
  inVenture?: boolean;
  isSpecial?: boolean;
  force?: number;
  propValue?: unknown[];
}

const STATE = { empty: 0, item: 1, hero: 2, equip: 3, gem: 4 } as const;

export class ItemCellCntlr extends CompCntlr<C_ItemB, ItemRecord | null> {
  hasClick = true;
  clickHandler: ((record: ItemRecord | null, cell: C_ItemB) => void) | null = null;
  private _type: number = MaterialType.ITEM;

  protected override onInited(): void {
    this._ui.ver.selectedIndex = 1;
    this._ui.onClick(this.onClick, this);
    if (!this._data) this.reset();
  }
  get id(): number {
    return this._data?.id ?? -1;
  }
  get gId(): number {
    return this._data?.gId ?? -1;
  }
  get materialId(): number {
    return this._data?.materialId ?? -1;
  }
  set defaultType(type: number) {
    this._type = type;
    this._ui.loader_quality.url = this.frame(1);
  }
  set state(page: number) {
    this._ui.state.selectedIndex = page;
  }
  private frame(quality: number): string {
    return this._type === MaterialType.HERO
      ? ImagePathUtils.getHeroBoxQualityImg(quality)
      : ImagePathUtils.getItemBoxQualityImg(quality);
  }

  setBonusItem({ materialType, materialId, count, ext0 }: BonusItem): void {
    this.refresh({ materialType, materialId, count, ext0: Number(ext0) || undefined });
  }
  protected override onRefresh(): void {
    const record = this._data;
    const service = record && materials(record.materialType);
    if (!record || !service) {
      this.reset();
      return;
    }
    const id = (record.materialId ??= record.id ?? 0);
    const quality = (record.quality ??= service.getQuality(id) as number);
    const { materialType: type } = record;
    this.defaultType = type;
    const ui = this._ui;
    ui.loader_quality.url = this.frame(quality);
    if (type === MaterialType.HERO) this.drawHero(record, quality, service.getJob?.(id));
    else if (type === MaterialType.GEM) this.drawGem(record, service);
    else this.state = type === MaterialType.EQUIP ? STATE.equip : STATE.item;
    ui.img_icon.url = service.getMiddleViewPath(id);
    const { count } = record;
    const counted =
      type !== MaterialType.BUFF && count !== undefined && (type === MaterialType.GEM || count > 1);
    ui.lb_num.text = counted ? String(count) : '';
  }
  private drawHero(record: ItemRecord, quality: number, job: number): void {
    const ui = this._ui;
    this.state = STATE.hero;
    ui.Img_dot.url = ImagePathUtils.getBannercImg(quality);
    ui.img_job.url = ImagePathUtils.getJobImg(record.job ?? job);
    ui.lb_lv.text = String(record.level || 1);
    const busy = Boolean(record.inBattle || record.inVenture);
    ui.img_bj.visible = ui.gp_bj.visible = busy;
    ui.img_battle.visible = Boolean(record.inBattle);
    ui.img_send.visible = Boolean(record.inVenture);
    ui.img_s.visible = Boolean(record.isSpecial);
    cntlrOf(ui.starNew)?.refresh(heroStars(record.starCur ?? 1, quality));
  }
  private drawGem(record: ItemRecord, service: any): void {
    this.state = STATE.gem;
    const define = service.getMaterialById(record.materialId)?.defineData;
    this._ui.img_type.url = define ? `ui://Common/SmallEquipType_${define.type}` : '';
    const owned = service.getOwnedGem?.(record.materialId, record.ext0);
    this._ui.img_new.visible = !owned || Boolean(owned.newFlag);
  }
  private reset(): void {
    const ui = this._ui;
    ui.loader_quality.url = this.frame(1);
    for (const loader of [ui.Img_dot, ui.img_job, ui.img_icon]) loader.url = '';
    ui.lb_lv.text = ui.lb_num.text = '';
    this.state = STATE.empty;
    cntlrOf(ui.starNew)?.refresh(NO_STARS);
  }

  setLevelText(text: string): void {
    this._ui.lb_lv.text = text;
  }
  setCountText(text: string): void {
    this._ui.lb_num.text = text;
  }
  setIconVisible(flag: boolean): void {
    this._ui.img_icon.visible = flag;
  }
  setCountVisible(flag: boolean): void {
    this._ui.lb_num.visible = flag;
  }
  setRedPointVisible(flag: boolean): void {
    this._ui.redPoint.visible = flag;
  }

  private onClick(): void {
    const record = this._data ?? null;
    if (!this.hasClick) return;
    if (this.clickHandler) this.clickHandler(record, this._ui);
    else if (record?.materialType === MaterialType.HERO) openHero(record);
    else if (record) {
      const { materialType, materialId = 0, count = 1, ext0 } = record;
      open(ModuleId.ItemTip, BonusItem.parseFromTypeIdCount(materialType, materialId, count, ext0));
    }
  }
}
function openHero({ materialId, starCur, level, force, propValue }: ItemRecord): void {
  const heroes = materials(MaterialType.HERO);
  const heroId = heroes?.getMaterialById(materialId)?.defineData.heroID ?? materialId;
  open(ModuleId.HeroStarUpgrade, heroes?.previewHero(heroId, starCur ?? 1, level, force, propValue));
}
export class CC_ItemB extends withCntlr(C_ItemB, ItemCellCntlr) {}

class ItemBoxCntlr extends CompCntlr<C_ItemBox, ItemRecord> {
  private _callback: ((box: C_ItemBox) => void) | null = null;
  private _blocked = false;

  protected override onInited(): void {
    this._ui.onClick(() => {
      if (this._blocked) return;
      if (this._callback) this._callback(this._ui);
      else if (this._data) {
        const { materialType, materialId = 0, count = 1 } = this._data;
        open(ModuleId.ItemTip, BonusItem.parseFromTypeIdCount(materialType, materialId, count));
      }
    });
  }
  setBonusItem({ materialType, materialId, count }: BonusItem): void {
    this.refresh({ materialType, materialId, count });
  }
  protected override onRefresh(): void {
    const { materialType, materialId = 0, count = 0, quality } = this._data;
    const service = materials(materialType);
    this._ui.img_icon.url = service?.getMiddleViewPath(materialId) ?? '';
    this._ui.title.text = count > 1 ? String(count) : '';
    this._ui.loader_quality.url = ImagePathUtils.getItemQuality(
      quality ?? service?.getQuality(materialId) ?? 1,
    );
  }
  setCountText(text: string): void {
    this._ui.title.text = text;
  }
  setIconVisible(flag: boolean): void {
    this._ui.img_icon.visible = flag;
  }
  setCountVisible(flag: boolean): void {
    this._ui.title.visible = flag;
  }
  setSelect(page: number): void {
    this._ui.cntlr_select.selectedIndex = page;
  }
  setLock(page: number): void {
    this._ui.cntlr_lock.selectedIndex = page;
  }
  setRedPointVisible(flag: boolean): void {
    this._ui.redPoint.visible = flag;
  }
  setClickCallback(callback: ((box: C_ItemBox) => void) | null): void {
    this._callback = callback;
  }
  setBlockClick(flag: boolean): void {
    this._blocked = flag;
  }
}
export class CC_ItemBox extends withCntlr(C_ItemBox, ItemBoxCntlr) {}

class ItemNumCntlr extends CompCntlr<C_ItemNumComp, ItemRecord> {
  protected override onRefresh(): void {
    const { materialType, materialId = 0, count = 0 } = this._data;
    const path = materials(materialType)?.getMiddleViewPath(materialId);
    if (path) this._ui.comp_icon.loader_icon.url = path;
    this._ui.txt_num.text = `x${count}`;
  }
}
export class CC_ItemNumComp extends withCntlr(C_ItemNumComp, ItemNumCntlr) {}
export class CC_ItemEasyComp extends C_ItemEasyComp {}

class MonsterBoxCntlr extends CompCntlr<C_MonsterBox, number | UnitBasicSettingRow> {
  private _monster: MonsterVo | null = null;
  protected override onInited(): void {
    this._ui.onClick(() => {
      if (this._monster?.basicCfg) open(ModuleId.MonsterTip, this._monster.basicCfg.id);
    });
  }
  protected override onRefresh(): void {
    this._monster = new MonsterVo(this._data);
    this._ui.img_job.url = this._monster.getJobIcon();
    this._ui.img_icon.url = this._monster.getHeadPath();
  }
}
export class CC_MonsterBox extends withCntlr(C_MonsterBox, MonsterBoxCntlr) {}

export interface SkillRecordView {
  id: number;
  level?: number;
  cfg?: SkillBaseRow;
}
class SkillItemCntlr extends CompCntlr<C_ItemS, SkillRecordView> {
  hasClick = true;
  protected override onInited(): void {
    this._ui.onClick(() => {
      if (this.hasClick && this._data) open(ModuleId.SkillTip, this._data);
    });
  }
  protected override onRefresh(): void {
    const skill = this._data;
    if (!skill) return;
    skill.cfg ??= SkillData.getSkillCfg(skill.id);
    this._ui.img_icon.url = skill.cfg?.icon ? ImagePathUtils.getSkillImg(skill.cfg.icon) : '';
    this._ui.txt_lv.text = String(skill.level || 1);
  }
  showLv(flag: boolean): void {
    this._ui.cntrl_showName.selectedIndex = flag ? 1 : 0;
  }
}
export class CC_ItemS extends withCntlr(C_ItemS, SkillItemCntlr) {}

class SkillRowCntlr extends CompCntlr<C_SkillComp, SkillRecordView> {
  hasClick = true;
  protected override onInited(): void {
    this._ui.onClick(() => {
      if (this.hasClick && this._data) open(ModuleId.SkillTip, this._data);
    });
  }
  protected override onRefresh(): void {
    const skill = this._data;
    if (!skill) return;
    skill.cfg ??= SkillData.getSkillCfg(skill.id);
    const item = cntlrOf<SkillItemCntlr>(this._ui.comp_item);
    item.refresh(skill);
    item.showLv(false);
    this._ui.txt_name.text = skill.cfg?.name ?? '';
  }
}
export class CC_SkillComp extends withCntlr(C_SkillComp, SkillRowCntlr) {}

class SaleCntlr extends CompCntlr<C_SaleComp> {
  set saleVo({ sale, flag }: { sale?: string | number; flag?: number }) {
    this._ui.visible = Number(sale) > 0;
    if (!this._ui.visible) return;
    this._ui.title.text = `${sale}折`;
    if (flag !== undefined) this._ui.sale.url = `ui://Common/JiaoBiao${flag}`;
  }
}
export class CC_SaleComp extends withCntlr(C_SaleComp, SaleCntlr) {}

const Source = { body: 1, pack: 2, tip: 3, merge: 4, lottery: 5 } as const;
const GEMS = [1, 2, 3, 4, 5];
/** Id of things that another player owns. */
const OF_OTHERS = -2;

class EquipBoxCntlr extends CompCntlr<C_EquipBox, any> {
  hasClick = true;
  onClickHandler: ((equip: any) => void) | null = null;
  private _source: number = Source.pack;

  set source(value: number) {
    this._source = value;
  }
  get onBody(): boolean {
    return this._source === Source.body;
  }
  get onTip(): boolean {
    return this._source === Source.tip;
  }
  protected override onInited(): void {
    this._ui.onClick(() => {
      const equip = this._data;
      if (!this.hasClick || !equip) return;
      if (this.onClickHandler) this.onClickHandler(equip);
      else if (!this.onBody || equip.gId > 0) open(ModuleId.EquipTip, equip);
    });
  }
  protected override setListeners(_flag: boolean, method: 'on' | 'off'): void {
    materials(MaterialType.EQUIP)?.[method]('EQUIP_UPDATA_INFO', this.drawMarks, this);
    for (const type of [MaterialType.MONEY, MaterialType.ITEM])
      materials(type)?.[method]('ME_MATERIAL_UPDATE', this.drawMarks, this);
  }
  protected override onRefresh(): void {
    const equip = this._data;
    if (!equip) return;
    const ui = this._ui;
    ui.ctrl.selectedIndex = 1;
    ui.txt_lv.text = `Lv.${equip.intensifyLv}`;
    ui.gp_level.visible = equip.intensifyLv > 0 && (this.onBody || this.onTip);
    ui.img_quality.url = ImagePathUtils.getItemBoxQualityImg(equip.material.defineData.quality);
    ui.img_icon.url = materials(MaterialType.EQUIP)?.getMiddleViewPath(equip.materialId) ?? '';
    ui.ownCtrl.selectedIndex = equip.otherPlayerOwn ? 1 : 0;
    this.drawMarks();
  }
  private drawMarks(): void {
    const equip = this._data;
    this._ui.img_up.visible = this._ui.comp_red.visible = false;
    if (!equip) return;
    if (this.onBody) {
      this._ui.comp_red.visible = Boolean(equip.canUpgrade);
      return;
    }
    const { type, quality } = equip.material.defineData;
    const worn = materials(MaterialType.EQUIP)?.getBodyEquip?.(type);
    this._ui.img_up.visible = !worn || worn.material.defineData.quality < quality;
  }
  protected override onDispose(): void {
    this.onClickHandler = null;
  }
}
export class CC_EquipBox extends withCntlr(C_EquipBox, EquipBoxCntlr) {}

class GemDotCntlr extends CompCntlr<C_Gem> {
  set gemInfo(gem: any) {
    this._ui.gem.url = gem ? `ui://Common/small_gem_quality_${gem.material.defineData.quality}` : '';
  }
}
export class CC_Gem extends withCntlr(C_Gem, GemDotCntlr) {}

class BodyEquipCntlr extends CompCntlr<C_BodyEquip, any> {
  protected override onInited(): void {
    const box = cntlrOf<EquipBoxCntlr>(this._ui.comp_equip);
    box.source = Source.body;
    box.onClickHandler = () => {
      if (this._data?.gId > 0 || this._data?.otherPlayerOwn) open(ModuleId.BodyEquipTips, this._data);
    };
  }
  protected override onRefresh(): void {
    const equip = this._data;
    this._ui.infoCtrl.selectedIndex = equip ? 0 : 1;
    if (!equip) return;
    cntlrOf(this._ui.comp_equip).refresh(equip);
    for (const gem of GEMS) {
      const dot = cntlrOf<GemDotCntlr>(this._ui.getChild(`gem_${gem}`) as any);
      if (dot) dot.gemInfo = equip.gems?.[gem - 1] ?? null;
    }
  }
  /** Of another player's profile. */
  setSeePlayerEquip(
    info: { equipId: number; equipLevel?: number; gemList: { gemId: number; entryId: number }[] } | null,
  ): void {
    const piece = info && materials(MaterialType.EQUIP)?.previewEquip(info.equipId, 1, OF_OTHERS);
    if (piece) {
      piece.othersLevel = info.equipLevel;
      piece.gems = (info.gemList ?? []).flatMap(
        ({ gemId, entryId }) => materials(MaterialType.GEM)?.previewGem(gemId, entryId, OF_OTHERS) ?? [],
      );
    }
    this.refresh(piece || null);
  }
}
export class CC_BodyEquip extends withCntlr(C_BodyEquip, BodyEquipCntlr) {}

class GemBoxCntlr extends CompCntlr<C_GemBox, any> {
  hasClick = true;
  clickHandler: ((gem: any) => void) | null = null;
  private _source: number = Source.pack;

  set source(value: number) {
    this._source = value;
  }
  get gemCount(): number {
    const gem = this._data;
    return (this._source === Source.pack ? gem?.pkgCount : gem?.count) ?? 0;
  }
  get showNew(): boolean {
    const fresh: number[] = [Source.pack, Source.merge, Source.lottery];
    return fresh.includes(this._source) && Boolean(this._data?.newFlag);
  }
  showCount(flag: boolean): void {
    this._ui.gp_count.visible = flag;
  }
  protected override onInited(): void {
    this._ui.onClick(() => {
      const gem = this._data;
      if (!this.hasClick || !gem) return;
      if (this._ui.img_new.visible) {
        this._ui.img_new.visible = false;
        materials(MaterialType.GEM)?.removeNewFlag?.(gem.gId);
      }
      if (this.clickHandler) this.clickHandler(gem);
      else open(ModuleId.GemTips, { gem, type: this._source === Source.pack ? 0 : 1 });
    });
  }
  protected override onRefresh(): void {
    const gem = this._data;
    this._ui.txt_count.text = String(this.gemCount);
    this._ui.img_new.visible = this.showNew;
    if (!gem) return;
    this._ui.img_type.url = `ui://Common/SmallEquipType_${gem.material.basicCfg.type}`;
    this._ui.img_quality.url = ImagePathUtils.getItemBoxQualityImg(gem.material.defineData.quality);
    this._ui.img_icon.url = materials(MaterialType.GEM)?.getMiddleViewPath(gem.materialId) ?? '';
  }
}
export class CC_GemBox extends withCntlr(C_GemBox, GemBoxCntlr) {}
