// Functions for cells of tactics, which several packages contain.

import { QualityToColor } from '../../data/qualities';
import type { StateController } from '../../engine/ui/stateController';
import type { UIButton } from '../../engine/ui/uiButton';
import type { UIDynamicImage } from '../../engine/ui/uiDynamicImage';
import type { UIObject } from '../../engine/ui/uiObject';
import type { UIProgressBar } from '../../engine/ui/uiProgressBar';
import type { UIText } from '../../engine/ui/uiText';
import { serviceOf } from '../registry/serviceMgr';
import type { TacticsSlot } from '../services/growth/heroTacticsService';
import { type TacticsInfo, TacticsTaskState } from '../services/growth/tacticsInfo';
import { ImagePathUtils } from '../utils/imagePathUtils';
import { itemUrl } from '../utils/itemUrl';

export const heroTacticsService = () => serviceOf('HeroTacticsService');

interface TacticView extends UIButton {
  ctrl: StateController<'locked' | 'unlocked'>;
  ctrl_loc: StateController<'slot' | 'list' | 'detail'>;
  img_icon: UIDynamicImage;
  bar: UIProgressBar;
  img_action: UIDynamicImage;
  txt_name: UIText;
  txt_level: UIText;
}
export interface TacticsCell extends TacticView {
  gp_level: UIObject;
  red: UIObject;
}
/** Type of the tactics that players trigger themselves. */
const MANUAL_TACTIC = 1;

export const isManual = (tactic: TacticsInfo): boolean => Number(tactic.basicCfg?.type) === MANUAL_TACTIC;
/** Returns the icon for manual or automatic tactics. */
export const getModeIcon = (tactic: TacticsInfo): string =>
  itemUrl(`Common/${isManual(tactic) ? 'Shou' : 'Zi'}`);

/** Shows a tactic's icon, level and name, and whether the player triggers it. */
export function showTactic(cell: TacticView, tactic: TacticsInfo): void {
  const { basicCfg, level, tacticsUserMaterial } = tactic;
  const { icon } = tacticsUserMaterial.material.defineData;
  cell.img_icon.url = ImagePathUtils.getMiddleSkillPath(icon);
  cell.txt_level.text = String(level);
  cell.txt_name.text = basicCfg?.name ?? '';
  cell.txt_name.color = QualityToColor[basicCfg?.quality ?? 0] ?? QualityToColor[0];
  cell.img_action.url = getModeIcon(tactic);
  cell.img_icon.visible = cell.img_action.visible = true;
}

/** Returns true if the tactic can be improved, or if the reward of one of its tasks can be claimed (`canTask`). */
const hasBadge = ({ canLevelUp, canTask }: TacticsInfo): boolean => canLevelUp || canTask;

/** Shows a tactic slot of the team. */
export function showTacticSlot(cell: TacticsCell, { unlock, tacticsInfo }: TacticsSlot): void {
  const tactic = unlock ? tacticsInfo : null;
  cell.ctrl.selectedState = unlock ? 'unlocked' : 'locked';
  cell.bar.visible = false;
  cell.gp_level.visible = Boolean(tactic);
  cell.red.visible = Boolean(tactic && hasBadge(tactic));
  if (tactic) {
    showTactic(cell, tactic);
    return;
  }
  cell.txt_name.text = unlock ? '可上阵' : '未解锁';
  cell.txt_name.color = QualityToColor[0];
  cell.img_icon.visible = cell.img_action.visible = false;
}

/** Shows a tactic that isn't assigned to a slot. */
export function showUndeployedTactic(cell: TacticsCell, tactic: TacticsInfo): void {
  showTactic(cell, tactic);
  const { unlock, lastUnlock: ownsPrerequisite, taskInfos } = tactic;
  cell.ctrl.selectedState = unlock ? 'unlocked' : 'locked';
  cell.red.visible = hasBadge(tactic);
  cell.gp_level.visible = unlock;
  cell.bar.visible = !unlock && ownsPrerequisite && taskInfos.length > 0;
  if (!cell.bar.visible) return;
  cell.bar.max = taskInfos.length;
  cell.bar.value = taskInfos.filter(({ state }) => state === TacticsTaskState.done).length;
}
