// Damage of the heroes and picked cards: rows of the information panel and of the battle result.

import { MaterialType } from '../../../data/materialType';
import type { CardRow } from '../../../data/rows';
import { CC_ItemB } from '../../comp/common/items';
import { ComponentCntlr, withCntlr } from '../../comp/componentCntlr';
import { createNonVirtualList } from '../../comp/virtualList';
import { serviceOf } from '../../registry/serviceMgr';
import type { BattleResultHurtItem } from '../../ui/BattleResult';
import { BattleHurtItem, BattleSkillItem } from '../../ui/BattleUI';
import type { CL_ListComp } from '../../utils/clListComp';
import { itemUrl } from '../../utils/itemUrl';
import { StringUtils } from '../../utils/stringUtils';

export interface DamageStat {
  /** Hero ID. */
  id: number;
  damage: number;
  /** Total damage of all heroes. */
  maxDamage: number;
  /** Rank by damage, from 1. */
  rank: number;
}

/** Returns the player's heroes, sorted by damage in descending order. */
export function getDamageStats(damages: [id: number, damage: number][]): DamageStat[] {
  const heroes = damages.filter(([id]) => id > 0).sort(([, a], [, b]) => b - a);
  const totalDamage = heroes.reduce((sum, [, damage]) => sum + damage, 0);
  return heroes.map(([id, damage], i) => ({ id, damage, maxDamage: totalDamage, rank: i + 1 }));
}

/** `BattleResultHurtItem` has no `comp_hurt`. */
type DamageItem = BattleResultHurtItem & Partial<Pick<BattleHurtItem, 'comp_hurt'>>;

/** Row for a hero, with its share of the total damage. */
export class DamageItemCntlr extends ComponentCntlr<DamageItem, DamageStat> {
  protected override onInited(): void {
    // Hide details that would be illegible at this size.
    const { gp_title, gp_job, star, starNew } = this._ui.sp_item;
    for (const part of [gp_title, gp_job, star, starNew]) part.alpha = 0;
  }
  protected override onRefresh(): void {
    const { id, damage, maxDamage: totalDamage, rank } = this._data;
    const heroes = serviceOf('HeroService');
    const hero = heroes.getHeroInfoById(id);
    const materialId = hero?.materialId ?? id;
    const { starCur = 1, level = 1 } = hero ?? {};
    CC_ItemB.of(this._ui.sp_item).refresh({ materialType: MaterialType.HERO, materialId, starCur, level });
    // Use the small image, because a large one would look jagged in this cell.
    this._ui.sp_item.img_icon.url = heroes.getSmallViewPath(materialId);
    this._ui.txt_name.text = String(heroes.getMaterialById(materialId)?.defineData.name ?? '');
    this._ui.img_rank.icon = itemUrl(`BattleUI/rank_${rank}`);
    const { bar, comp_hurt } = this._ui;
    bar.max = Math.max(1, totalDamage);
    bar.value = damage;
    const percent = totalDamage > 0 ? (100 * damage) / totalDamage : 0;
    bar.title.text = `${percent.toFixed(2)}%`;
    const damageText = StringUtils.processCountStrChinese(Math.round(damage));
    const damageLabel = comp_hurt?.txt_num ?? this._ui.txt_hurt; // The latter after the battle.
    damageLabel.text = damageText;
  }
}
export class B_BattleHurtItem extends withCntlr(BattleHurtItem, DamageItemCntlr) {}

export interface CareerCards {
  job: number;
  cfgs: CardRow[];
}

const CARDS_PER_LINE = 3;
const TITLE_HEIGHT = 24;
const LINE_HEIGHT = 34;

/** The picked cards of one career. */
export class CareerCardsCntlr extends ComponentCntlr<BattleSkillItem, CareerCards> {
  /** Called when the player taps a card. */
  rogueClick: ((card: CardRow) => void) | null = null;
  private _cardList!: CL_ListComp<CardRow>;

  protected override onInited(): void {
    this._cardList = createNonVirtualList(this._ui.list, (card: CardRow, cell) => {
      cell.txt_skillname.text = card.name;
    }).onClick((card) => this.rogueClick?.(card));
  }
  protected override onRefresh(): void {
    const { job, cfgs } = this._data;
    this._ui.title_job.img_title.icon = itemUrl(`BattleUI/title${job}`);
    this._cardList.refresh(cfgs);
    this._ui.height = TITLE_HEIGHT + LINE_HEIGHT * Math.ceil(cfgs.length / CARDS_PER_LINE);
  }
  protected override onDispose(): void {
    this._cardList.dispose();
  }
}
export class B_BattleSkillItem extends withCntlr(BattleSkillItem, CareerCardsCntlr) {}
