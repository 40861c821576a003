// Components for monsters and skills.

import { FeatureId } from '../../../data/features';
import type { SkillRow, UnitRow } from '../../../data/rows';
import { SkillData } from '../../../data/skillData';
import { GameModuleMgr } from '../../registry/gameModuleMgr';
import { C_ItemS, C_MonsterBox, C_SkillComp } from '../../ui/Common';
import { ImagePathUtils } from '../../utils/imagePathUtils';
import { ComponentCntlr, withCntlr } from '../componentCntlr';
import { MonsterVo } from '../monsterVo';

/** Portrait of a monster, which is given by its ID or row. A click opens its description. */
class MonsterCellCntlr extends ComponentCntlr<C_MonsterBox, number | UnitRow> {
  private _monster: MonsterVo | null = null;
  protected override onInited(): void {
    this._ui.onClick(() => {
      if (this._monster?.basicCfg)
        GameModuleMgr.me.openModule(FeatureId.MonsterTip, this._monster.basicCfg.id);
    });
  }
  protected override onRefresh(): void {
    this._monster = new MonsterVo(this._data);
    this._ui.img_job.url = this._monster.getJobIcon();
    this._ui.img_icon.url = this._monster.getHeadPath();
  }
}
export class CC_MonsterBox extends withCntlr(C_MonsterBox, MonsterCellCntlr) {}

export interface SkillIconData {
  id: number;
  level?: number;
  cfg?: SkillRow;
}
/** Base class of skill icons. A click opens the description. */
abstract class SkillCntlr<U extends C_ItemS | C_SkillComp> extends ComponentCntlr<U, SkillIconData> {
  hasClick = true;
  protected override onInited(): void {
    this._ui.onClick(() => {
      if (this.hasClick && this._data) GameModuleMgr.me.openModule(FeatureId.SkillTip, this._data);
    });
  }
  protected override onRefresh(): void {
    const skill = this._data;
    if (!skill) return;
    // Stored in the caller's record, because a click passes it on to the description.
    skill.cfg ??= SkillData.getSkillCfg(skill.id);
    this.draw(skill);
  }
  protected abstract draw(skill: SkillIconData): void;
}

/** Icon of a skill. */
class SkillItemCntlr extends SkillCntlr<C_ItemS> {
  protected override draw({ cfg, level }: SkillIconData): void {
    this._ui.img_icon.url = cfg?.icon ? ImagePathUtils.getSkillImg(cfg.icon) : '';
    this._ui.txt_lv.text = String(level || 1);
  }
  showLv(isVisible: boolean): void {
    this._ui.cntrl_showName.selectedState = isVisible ? 'level' : 'plain';
  }
}
export class CC_ItemS extends withCntlr(C_ItemS, SkillItemCntlr) {}

/** Icon of a skill, with its name. */
class SkillRowCntlr extends SkillCntlr<C_SkillComp> {
  protected override draw(skill: SkillIconData): void {
    const item = CC_ItemS.of(this._ui.comp_item);
    item.refresh(skill);
    item.showLv(false);
    this._ui.txt_name.text = skill.cfg?.name ?? '';
  }
}
export class CC_SkillComp extends withCntlr(C_SkillComp, SkillRowCntlr) {}
