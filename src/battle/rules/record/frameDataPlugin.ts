import { battleDebug } from '../../define/battleDebug';
import type { SceneObjectInfo } from '../../define/info/sceneObjectInfo';
import type { SceneRoleInfo } from '../../define/info/sceneRoleInfo';
import type { FrameSnapshot, RoleSnapshot, SkillSnapshot } from '../../model/frameSnapshot';
import { BattlePluginModels } from '../battlePluginModels';

const createObjectSnapshot = (info: SceneObjectInfo) => ({
  id: info.id,
  defineId: info.getDefineId(),
  pos: { x: info.getPosition().x, y: info.getPosition().y },
  speed: info.speed,
  dir: info.dir,
});

/**
 * For debugging: stores the state of the battle in every tick. Runs before all other plugins, so that it records the
 * result of the previous tick.
 */
export class FrameDataPlugin extends BattlePluginModels {
  protected override setListeners(isOn: boolean, method: 'on' | 'off'): void {
    if (isOn && !battleDebug.recordFrame) return;
    this.dispatcher[method]('CE_tickEvent', this.onTick, this);
  }
  private onTick(): void {
    this._recordModel.addFrame(this.takeSnapshot());
  }

  /** Returns the complete state of the battle. */
  takeSnapshot(): FrameSnapshot {
    const roles: FrameSnapshot['roles'] = {};
    const bullets: FrameSnapshot['bullets'] = {};
    this._roleModel.traversalRoles((role) => {
      const info = role.getInfo();
      roles[info.id] = this.createRoleSnapshot(info);
    }, /* aliveOnly */ false);
    this._itemModel.forEachItem((item) => {
      const info = item.getInfo();
      bullets[info.id] = { ...createObjectSnapshot(info), type: info.type };
    });
    return { frameIndex: this._clockModel.getFrameIndex(), roles, bullets };
  }
  private createRoleSnapshot(info: SceneRoleInfo): RoleSnapshot {
    const prop: Record<string, number> = {};
    info.forEachProp((id, value) => {
      prop[id] = value;
    });
    const skills = info.skillInfoCntlr.getSkillInfoList().map((skill) => skill.skillId);
    const skillInfos: Record<number, SkillSnapshot> = {};
    for (const skillId of skills) {
      const skill = this._skillModel.getRoleSkillInfo(info.id, skillId);
      if (!skill) continue;
      const { skillLevel: level = 0, skillAwaken: awaken = 0, skillParams: params = '' } = skill.skillInfo;
      skillInfos[skillId] = { id: skillId, level, awaken, params, isRunning: skill.isRunning };
    }
    return {
      ...createObjectSnapshot(info),
      lockId: info.lockTargetId,
      isAlive: info.isAlive(),
      prop,
      skills,
      skillInfos,
    };
  }
}
