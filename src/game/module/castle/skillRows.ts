// What the levels of a building bring, one row each.

import type { UIObject } from '../../../engine/ui/uiObject';
import type { UIText } from '../../../engine/ui/uiText';
import { bindRed } from '../../badges/badgeTree';
import { CompCntlr, withCntlr } from '../../comp/compCntlr';
import { CastleData } from '../../data/castleData';
import { ModuleId } from '../../data/features';
import { itemUrl } from '../../data/itemUrl';
import type { UnitUnlockSettingRow } from '../../data/rows';
import { partsOf } from '../../data/tables';
import { GameModuleMgr } from '../../framework/gameModuleMgr';
import { serviceOf } from '../../framework/serviceMgr';
import { CastleUpgradeCampItem, CastleUpgradeItem } from '../../ui/CastleUpgrade';
import { StringUtils } from '../../utils/stringUtils';
import { castleImg } from './castle';

const LINE = 23;
const REACHED = '#B05D18';
const NOT_YET = '#666666';

export const castle = () => serviceOf('CastleService');
/** Skills of the house start at level 1. */
export const skillLevel = ({ id, unitType }: UnitUnlockSettingRow): number =>
  castle().castleMapInfo?.[unitType]?.skillInfoMap[id] ?? 1;
/** The text of a level; empty behind the last one. Skills that never change have a single text. */
export const skillText = ({ des }: UnitUnlockSettingRow, level: number): string =>
  partsOf(des)[level - 1] ?? '';
export const formIcon = ({ unlockSkill }: UnitUnlockSettingRow): string => {
  const form = castle().getCampSkillEffect2CampId(Number(unlockSkill));
  return castleImg(CastleData.getTowerUnlockCfgById(form)?.showIcon ?? '');
};

interface RowUI {
  img: UIObject;
  line: UIObject;
  lb_telent: UIText;
  lb_lv: UIObject;
  img_dot: UIObject;
  height: number;
}
/** The row is as high as its words. */
function describe(ui: RowUI, text: string, unlockLv: number, reached: boolean): void {
  const { img, line, lb_telent: label } = ui;
  ui.lb_lv.text = String(unlockLv);
  ui.img_dot.icon = itemUrl(`CastleUpgrade/ShuZiDi-${reached ? 'DianLiang' : 'WeiDianLiang'}`);
  label.text = text;
  label.color = reached ? REACHED : NOT_YET;
  label.height = LINE * StringUtils.checkTxtLineNum({ fontSize: 18, width: label.width }, text);
  img.height = Math.max(36, label.height + 12);
  line.y = Math.max(img.height, label.y + label.height + 5);
  ui.height = line.y + line.height + 5;
}

export interface LevelRow {
  row: UnitUnlockSettingRow;
  level: number;
}
class LevelRowCntlr extends CompCntlr<CastleUpgradeItem, LevelRow> {
  cardHandler: ((card: number) => void) | null = null;

  protected override onInited(): void {
    this._ui.img.onClick(() => this.cardHandler?.(this._data.row.rogueCardId));
  }
  protected override onRefresh(): void {
    const { row, level } = this._data;
    this._ui.btn_up.visible = false;
    describe(this._ui, row.des, row.unlockLv, level >= row.unlockLv);
  }
}
export class M_CastleUpgradeItem extends withCntlr(CastleUpgradeItem, LevelRowCntlr) {}

class SkillRowCntlr extends CompCntlr<CastleUpgradeCampItem, LevelRow> {
  infoHandler: ((text: string) => void) | null = null;

  protected override onInited(): void {
    this._ui.btn_camp.onClick(() =>
      this.infoHandler?.(castle().getCampSkillEffect(Number(this._data.row.unlockSkill))),
    );
    this._ui.btn_up.onClick(() => GameModuleMgr.me.openModule(ModuleId.CastleUpgradeSkill, this._data.row));
  }
  protected override onRefresh(): void {
    const { row, level } = this._data;
    const ui = this._ui;
    const reached = level >= row.unlockLv;
    const current = skillLevel(row);
    describe(ui, skillText(row, current), row.unlockLv, reached);
    ui.btn_camp.icon = formIcon(row);
    ui.btn_camp.grayed = !reached;
    ui.gp_lv.visible = !reached;
    ui.btn_up.visible = reached && current < castle().skillMaxLv;
    bindRed(ui.btn_up.comp_redPoint, 'CASTLE_SKILL_CAN_LEVEL_UP_ITEM', row.id);
  }
}
export class M_CastleUpgradeCampItem extends withCntlr(CastleUpgradeCampItem, SkillRowCntlr) {}
