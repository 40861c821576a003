import type { AppEvent } from '../../base/events';
import { PLAYER_CAMP } from '../define/camps';
import type { SceneRoleSkillInfo, SkillUseParam } from '../define/info/sceneRoleSkillInfo';
import type { BattleSceneRole } from '../define/object/battleSceneRole';
import { BattlePluginModels } from '../rules/battlePluginModels';

/** Uses the leader's skills on request. The latest request for each skill waits until the skill is ready. */
export class PveLeaderUseSkillPlugin extends BattlePluginModels {
  private readonly _requests = new Map<number, SkillUseParam>();

  protected override setListeners(_isOn: boolean, method: 'on' | 'off'): void {
    this.dispatcher[method]('CE_tickEvent', this.onTick, this);
    this.dispatcher[method]('SE_useLeaderSkill', this.onRequest, this);
  }

  private onRequest({ data }: AppEvent<{ skillId: number; param: SkillUseParam }>): void {
    const { skillId, param } = data;
    const leader = this._roleModel.getLeader(PLAYER_CAMP);
    if (leader?.getInfo().skillInfoCntlr.hasSkillId(skillId)) this._requests.set(skillId, param);
  }

  private onTick(): void {
    const leader = this._roleModel.getLeader(PLAYER_CAMP);
    if (!leader) return;
    const dt = this._clockModel.getDeltTime();
    for (const skill of this._skillModel.getRoleAllSkillInfo(leader.getInfo().id)) {
      if (skill.hasDisposed()) continue;
      skill.tick(dt);
      if (skill.hasDisposed() || !leader.getInfo().isAlive()) continue;
      this.endFinishedSkill(leader, skill);
      this.tryUseSkill(leader, skill);
    }
  }

  private endFinishedSkill(leader: BattleSceneRole, skill: SceneRoleSkillInfo): void {
    if (skill.isPassive || !skill.isRunning || !skill.testEffectEnd()) return;
    skill.endEffect();
    this._skillModel.notifySkillEnded(leader.getInfo().id, skill);
  }
  private tryUseSkill(leader: BattleSceneRole, skill: SceneRoleSkillInfo): void {
    const info = leader.getInfo();
    if (this._recordModel.hasBattleEnd || !skill.checkSkillCdFinish()) return;
    if (!info.canUseSkill || info.manualCtrl) return;
    const request = this._requests.get(skill.skillId);
    if (!request) return;
    // Each request is tried once, so that a refused skill isn't used later by surprise.
    this._requests.delete(skill.skillId);
    if (!skill.useSkill(request)) return;
    this._recordModel.addLeaderSkillCount(skill.skillId, 1);
    this._skillModel.notifySkillStarted(info.id, skill);
    this.endFinishedSkill(leader, skill);
  }
}
