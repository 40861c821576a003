// Rows with the effect of each level of a building.

import { CastleData } from '../../../data/castleData';
import { FeatureId } from '../../../data/features';
import type { BuildingUnlockRow } from '../../../data/rows';
import { splitList } from '../../../data/tables';
import { SIZE_CHANGED, type UIObject } from '../../../engine/ui/uiObject';
import { bindBadge } from '../../badges/badgeTree';
import { ComponentCntlr, withCntlr } from '../../comp/componentCntlr';
import { GameModuleMgr } from '../../registry/gameModuleMgr';
import { serviceOf } from '../../registry/serviceMgr';
import { CastleUpgradeCampItem, CastleUpgradeItem } from '../../ui/CastleUpgrade';
import { itemUrl } from '../../utils/itemUrl';
import { castleImg } from './castle';

const REACHED_COLOR = '#B05D18';
const LOCKED_COLOR = '#666666';
/** ID of the house's first form. */
const FIRST_HOUSE_FORM = 601;
const MIN_IMAGE_HEIGHT_PX = 36;
/** Space above and below the text of a row, together. */
const TEXT_PADDING_PX = 12;
/** Height of the dark edge at the bottom of a row's image, which is ignored when its text is centred. */
const BOTTOM_EDGE_PX = 3;
const ROW_GAP_PX = 5;

export const castleService = () => serviceOf('CastleService');
/** Returns the level of a house skill, at least 1. */
export const getSkillLevel = ({ id, unitType: building }: BuildingUnlockRow): number =>
  castleService().findBuildingInfo(building)?.skillInfoMap[id] ?? 1;
/** Matches the value at the end of a skill's text, which grows with the level. */
const VALUE_PATTERN = /。([^。]+%)$/;
/** Returns the text of a skill at a level, '' above the maximum. Skills without levels have one text. */
export const formatSkillText = ({ des }: BuildingUnlockRow, level: number): string =>
  (splitList(des)[level - 1] ?? '').replace(VALUE_PATTERN, '。\n[color=#1d7a2e]$1[/color]');
/** Returns the image of the house form that grants the skill. Skills of the first form have their own image. */
export const getSkillIcon = ({ unlockSkill }: BuildingUnlockRow): string => {
  const houseForm = castleService().getCampSkillEffect2CampId(Number(unlockSkill));
  if (houseForm === FIRST_HOUSE_FORM) return castleImg(`skill_${unlockSkill}`);
  return castleImg(CastleData.getHouseFormById(houseForm)?.showIcon ?? '');
};

export interface LevelRow {
  /** What the building unlocks at `row.unlockLv`. */
  row: BuildingUnlockRow;
  /** Current level of the building. */
  level: number;
  /** ID of the house form that the dialog shows. Camps have no forms. */
  shownForm: number;
}
/** A row whose height follows its text, even if the font loads later. */
abstract class RowCntlr<U extends CastleUpgradeItem | CastleUpgradeCampItem> extends ComponentCntlr<
  U,
  LevelRow
> {
  protected override onInited(): void {
    this._ui.lb_telent.on(SIZE_CHANGED, this.updateHeight, this);
  }
  protected showText(text: string, isReached: boolean): void {
    const { lb_lv, img_dot, lb_telent } = this._ui;
    lb_lv.text = String(this._data.row.unlockLv);
    // Background of the level: lit or unlit.
    img_dot.icon = itemUrl(`CastleUpgrade/ShuZiDi-${isReached ? 'DianLiang' : 'WeiDianLiang'}`);
    lb_telent.text = text;
    lb_telent.color = isReached ? REACHED_COLOR : LOCKED_COLOR;
    this.updateHeight();
  }
  /** Elements that are centred vertically. */
  protected get centeredElements(): UIObject[] {
    const { lb_telent, lb_lv, img_dot } = this._ui;
    return [lb_telent, lb_lv, img_dot];
  }
  private updateHeight(): void {
    const { img, line, lb_telent: label } = this._ui;
    img.height = Math.max(MIN_IMAGE_HEIGHT_PX, label.height + TEXT_PADDING_PX);
    for (const element of this.centeredElements)
      element.y = (img.height - BOTTOM_EDGE_PX - element.height * element.scaleY) / 2;
    line.y = img.height;
    this._ui.height = line.y + line.height + ROW_GAP_PX;
  }
}

/** Row of a camp. A tap shows the card that it unlocks. */
class LevelRowCntlr extends RowCntlr<CastleUpgradeItem> {
  /** Called at a tap. */
  cardHandler: ((cardId: number) => void) | null = null;

  protected override onInited(): void {
    super.onInited();
    this._ui.img.onClick(() => this.cardHandler?.(this._data.row.rogueCardId));
  }
  protected override onRefresh(): void {
    const { row, level } = this._data;
    this._ui.btn_up.visible = false;
    this.showText(row.des, level >= row.unlockLv);
  }
}
export class M_CastleUpgradeItem extends withCntlr(CastleUpgradeItem, LevelRowCntlr) {}

/** Row of the house, with a skill that can be upgraded. */
class SkillRowCntlr extends RowCntlr<CastleUpgradeCampItem> {
  /** Called with the explanation of the skill when the player taps its icon. */
  infoHandler: ((text: string) => void) | null = null;
  /** Called with the ID of the house form that has the skill. */
  formHandler: ((houseForm: number) => void) | null = null;

  protected override get centeredElements(): UIObject[] {
    const { btn_camp, btn_up, img_lock } = this._ui;
    return [...super.centeredElements, btn_camp, btn_up, img_lock];
  }
  protected override onInited(): void {
    super.onInited();
    this._ui.btn_camp.onClick(() =>
      this.infoHandler?.(castleService().getCampSkillEffect(Number(this._data.row.unlockSkill))),
    );
    this._ui.btn_up.onClick(() => {
      const { otherForm } = this;
      if (otherForm) this.formHandler?.(otherForm);
      else GameModuleMgr.me.openModule(FeatureId.CastleUpgradeSkill, this._data.row);
    });
  }
  /** Returns the house form that has the skill, if the shown one never has it. Null while the level is too low. */
  private get otherForm(): number | null {
    const { row, level, shownForm } = this._data;
    if (level < row.unlockLv || CastleData.hasFormSkill(shownForm, row.unlockSkill)) return null;
    return CastleData.findRequiredForm(row.unlockSkill);
  }
  protected override onRefresh(): void {
    const { row } = this._data;
    const { _ui: ui, otherForm } = this;
    const isReached = !otherForm && castleService().isSkillUnlocked(row);
    const skillLevel = getSkillLevel(row);
    this.showText(formatSkillText(row, skillLevel), isReached);
    ui.btn_camp.icon = getSkillIcon(row);
    ui.btn_camp.grayed = !isReached;
    ui.gp_lv.visible = !isReached && !otherForm;
    ui.btn_up.visible = Boolean(otherForm) || (isReached && skillLevel < castleService().skillMaxLv);
    ui.btn_up.title = otherForm ? '查看' : '升级';
    bindBadge(ui.btn_up.comp_redPoint, 'CASTLE_SKILL_CAN_LEVEL_UP_ITEM', row.id);
  }
}
export class M_CastleUpgradeCampItem extends withCntlr(CastleUpgradeCampItem, SkillRowCntlr) {}
