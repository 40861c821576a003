// Rows of the result: who did how much damage, which cards were taken.

import type { UIList } from '../../../engine/ui/uiList';
import { CompCntlr, cntlrOf, withCntlr } from '../../comp/compCntlr';
import type { RogueOptionSettingRow } from '../../data/rows';
import { ServiceMgr } from '../../framework/serviceMgr';
import type { HeroService } from '../../services/hero/heroService';
import { MaterialType } from '../../services/materialServices';
import {
  BattleResultHurtItem,
  type BattleResultRogueItem,
  BattleResultSkillItem,
} from '../../ui/BattleResult';
import { CL_ListComp } from '../../utils/clListComp';

export interface DamageRow {
  id: number;
  record: Record<number, number>;
  damage: number;
  /** Of the whole team. */
  maxDamage: number;
}
export interface SkillRow {
  job: number;
  cfgs: RogueOptionSettingRow[];
}
const DAMAGE = 0;

/** The strongest first; among equals the smaller id. */
export function rankDamage(records: Record<string, Record<number, number>>): DamageRow[] {
  const rows = Object.keys(records)
    .map(Number)
    .filter((id) => id > 0)
    .sort((a, b) => a - b)
    .map((id) => ({ id, record: records[id], damage: records[id][DAMAGE] || 0, maxDamage: 0 }));
  const sum = rows.reduce((all, row) => all + row.damage, 0);
  for (const row of rows) row.maxDamage = sum;
  return rows.sort((a, b) => b.damage - a.damage);
}

class DamageCntlr extends CompCntlr<BattleResultHurtItem, DamageRow> {
  protected override onRefresh(): void {
    const { id, damage, maxDamage } = this._data;
    const heroes = ServiceMgr.me.getMaterialService<HeroService>(MaterialType.HERO)!;
    const hero = heroes.getHeroInfoById(id) ?? heroes.allHeroList.find(({ heroID }) => heroID === id);
    const materialId = hero?.materialId ?? id;
    cntlrOf(this._ui.sp_item)?.refresh({
      materialType: MaterialType.HERO,
      materialId,
      starCur: hero?.starCur ?? 1,
      level: hero?.level,
    });
    this._ui.txt_name.text = String(heroes.getMaterialById(materialId)?.defineData.name ?? '');
    const { bar } = this._ui;
    bar.max = Math.max(1, maxDamage);
    bar.value = damage;
    const title = bar.getChild('title');
    if (title) title.text = `${maxDamage > 0 ? ((damage * 100) / maxDamage).toFixed(2) : '0.00'}%`;
  }
}
export class B_BattleResultHurtItem extends withCntlr(BattleResultHurtItem, DamageCntlr) {}

const PER_LINE = 3;
const HEAD_HEIGHT = 24;
const LINE_HEIGHT = 34;

export class SkillRowCntlr extends CompCntlr<BattleResultSkillItem, SkillRow> {
  rogueClick: ((cfg: RogueOptionSettingRow) => void) | null = null;
  private _list!: CL_ListComp<RogueOptionSettingRow, BattleResultRogueItem>;

  protected override onInited(): void {
    this._list = new CL_ListComp(
      this._ui.list as UIList,
      [],
      this,
      (cfg: RogueOptionSettingRow, cell: BattleResultRogueItem) => {
        cell.txt_skillname.text = cfg.name;
      },
      false,
    );
    this._list.onClick((cfg) => this.rogueClick?.(cfg));
  }
  protected override onRefresh(): void {
    const { job, cfgs } = this._data;
    this._ui.title_job.icon = `ui://BattleUI/title${job}`;
    this._list.refresh(cfgs);
    this._ui.height = HEAD_HEIGHT + LINE_HEIGHT * Math.ceil(cfgs.length / PER_LINE);
  }
}
export class B_BattleResultSkillItem extends withCntlr(BattleResultSkillItem, SkillRowCntlr) {}
