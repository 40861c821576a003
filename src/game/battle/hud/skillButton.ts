import { SkillData } from '../../../data/skillData';
import { AnimAvatarWrapper } from '../../comp/animAvatarWrapper';
import { ComponentCntlr, withCntlr } from '../../comp/componentCntlr';
import { BattleSkillButtonItem } from '../../ui/BattleUI';
import { ImagePathUtils } from '../../utils/imagePathUtils';

/** Slot for a skill of the leader. */
export interface SkillSlot {
  skillId?: number;
  /** Remaining and total cooldown in ms. */
  curCD: number;
  maxCD: number;
  lock?: boolean;
  /** Shown when an empty or locked slot is tapped. */
  desc?: string;
}

/** Flash for a skill that is ready again. */
const READY_ANIMATION = 'zhanjijihuo';

/** Button for a skill of the leader, with its cooldown. */
class SkillButtonCntlr extends ComponentCntlr<BattleSkillButtonItem, SkillSlot> {
  private _flash: AnimAvatarWrapper | null = null;

  protected override onRefresh(): void {
    const { skillId, lock } = this._data;
    const button = this._ui.btn_skill;
    const row = skillId ? SkillData.getSkillCfg(skillId) : undefined;
    // States by release type: none, aimed, direct.
    this._ui.cntrl_type.selectedIndex = Number(row?.releaseType ?? 0);
    if (row) {
      button.icon = ImagePathUtils.getSkillImg(row.icon);
      button.state_ctrl.selectedState = 'skill';
      this._ui.txt_skillName.text = row.name;
    } else {
      button.icon = '';
      button.state_ctrl.selectedState = lock ? 'locked' : 'empty';
      this._ui.txt_skillName.text = lock ? '未解锁' : '未上阵';
    }
    this.drawCooldown();
  }
  /** Updates the cooldown, and flashes when it ends. */
  updateCD(slot: SkillSlot): void {
    const wasCooling = (this._data?.curCD ?? 0) > 0;
    this._data = { ...this._data, curCD: slot.curCD, maxCD: slot.maxCD };
    if (wasCooling && slot.curCD <= 0) this.flash();
    this.drawCooldown();
  }
  private drawCooldown(): void {
    const { curCD, maxCD } = this._data;
    const isCoolingDown = curCD > 0;
    const { txt_time, img_mask } = this._ui.btn_skill;
    txt_time.text = isCoolingDown ? String(Math.ceil(curCD / 1000)) : '';
    img_mask.fillAmount = isCoolingDown && maxCD > 0 ? curCD / maxCD : 0;
  }
  /** Shows that the skill is ready again. */
  private flash(): void {
    this._flash?.destroy();
    const path = ImagePathUtils.getAniMcPath(READY_ANIMATION);
    const flash = new AnimAvatarWrapper().setAnimAvatar('mc', path, READY_ANIMATION);
    this._flash = flash;
    this._ui.ani_container.displayObject.addChild(flash);
    flash.playOnce(READY_ANIMATION, () => {
      flash.visible = false; // Not destroyed, so that its images stay loaded for the next flash.
    });
  }
  protected override onDispose(): void {
    this._flash?.destroy();
  }
}
export class B_BattleSkillButtonItem extends withCntlr(BattleSkillButtonItem, SkillButtonCntlr) {}
