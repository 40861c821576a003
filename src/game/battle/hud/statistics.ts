// Who did how much damage, and which cards were taken: rows of the helper's panel and of the battle's result.

import type { RogueOptionSettingRow } from '../../../data/rows';
import { CC_ItemB } from '../../comp/common/items';
import { CompCntlr, withCntlr } from '../../comp/compCntlr';
import { serviceOf } from '../../framework/serviceMgr';
import type { BattleResultHurtItem } from '../../ui/BattleResult';
import { BattleHurtItem, BattleSkillItem } from '../../ui/BattleUI';
import { CL_ListComp } from '../../utils/clListComp';
import { itemUrl } from '../../utils/itemUrl';
import { StringUtils } from '../../utils/stringUtils';

const HERO_MATERIAL_TYPE = 6;

export interface DamageStat {
  /** The hero's number. */
  id: number;
  damage: number;
  /** The damage of all heroes together. */
  maxDamage: number;
  /** 1 did most. */
  place: number;
}

/** The player's heroes by what they did, the strongest first; equals keep their order. */
export function getDamageStats(damages: [id: number, damage: number][]): DamageStat[] {
  const own = damages.filter(([id]) => id > 0).sort(([, a], [, b]) => b - a);
  const maxDamage = own.reduce((sum, [, damage]) => sum + damage, 0);
  return own.map(([id, damage], i) => ({ id, damage, maxDamage, place: i + 1 }));
}

/** The row of the battle's result lacks `comp_hurt`. */
type HurtItem = BattleResultHurtItem & Partial<Pick<BattleHurtItem, 'comp_hurt'>>;

export class HurtItemCntlr extends CompCntlr<HurtItem, DamageStat> {
  protected override onInited(): void {
    // A face is all that can be told at this size.
    const { gp_title, gp_job, star, starNew } = this._ui.sp_item;
    for (const part of [gp_title, gp_job, star, starNew]) part.alpha = 0;
  }
  protected override onRefresh(): void {
    const { id, damage, maxDamage, place } = this._data;
    const heroes = serviceOf('HeroService');
    const hero = heroes.getHeroInfoById(id);
    const materialId = hero?.materialId ?? id;
    const { starCur = 1, level = 1 } = hero ?? {};
    CC_ItemB.of(this._ui.sp_item)?.refresh({ materialType: HERO_MATERIAL_TYPE, materialId, starCur, level });
    // A large picture would be jagged in so small a cell.
    this._ui.sp_item.img_icon.url = heroes.getSmallViewPath(materialId);
    this._ui.txt_name.text = String(heroes.getMaterialById(materialId)?.defineData.name ?? '');
    this._ui.img_place.icon = itemUrl(`BattleUI/place_${place}`);
    const { bar, comp_hurt } = this._ui;
    bar.max = Math.max(1, maxDamage);
    bar.value = damage;
    const share = maxDamage > 0 ? (100 * damage) / maxDamage : 0;
    bar.title.text = `${share.toFixed(2)}%`;
    const sum = StringUtils.processCountStrChinese(Math.round(damage));
    (comp_hurt?.txt_num ?? this._ui.txt_hurt).text = sum;
  }
}
export class B_BattleHurtItem extends withCntlr(BattleHurtItem, HurtItemCntlr) {}

/** The cards of one career. */
export interface JobCards {
  job: number;
  cfgs: RogueOptionSettingRow[];
}

const PER_LINE = 3;
const HEAD_HEIGHT = 24;
const LINE_HEIGHT = 34;

export class SkillItemCntlr extends CompCntlr<BattleSkillItem, JobCards> {
  rogueClick: ((card: RogueOptionSettingRow) => void) | null = null;
  private _list!: CL_ListComp<RogueOptionSettingRow>;

  protected override onInited(): void {
    this._list = new CL_ListComp(
      this._ui.list,
      [],
      this,
      (card: RogueOptionSettingRow, cell) => {
        cell.txt_skillname.text = card.name;
      },
      false,
    ).onClick((card) => this.rogueClick?.(card));
  }
  protected override onRefresh(): void {
    const { job, cfgs } = this._data;
    this._ui.title_job.img_title.icon = itemUrl(`BattleUI/title${job}`);
    this._list.refresh(cfgs);
    this._ui.height = HEAD_HEIGHT + LINE_HEIGHT * Math.ceil(cfgs.length / PER_LINE);
  }
  protected override onDispose(): void {
    this._list.dispose();
  }
}
export class B_BattleSkillItem extends withCntlr(BattleSkillItem, SkillItemCntlr) {}
