import type { AppEvent } from '../../../base/events';
import { ClockEvent } from '../../../btcore/clock/clockModelBase';
import { BattlePluginModels } from '../common/battlePluginModels';
import { tellSkillOver, tellSkillStart } from '../common/skill/skillNotices';
import type { SceneRoleSkillInfo, SkillUseParam } from '../define/info/sceneRoleSkillInfo';
import type { BattleSceneRole } from '../define/object/battleSceneRole';
import { USE_LEADER_SKILL } from './modeEvents';

const PLAYER = 1;

interface Request {
  skillId: number;
  param: SkillUseParam;
}

/** The leader uses skills only when asked; a request waits until the skill is ready. */
export class PveLeaderUseSkillPlugin extends BattlePluginModels {
  private readonly _useSkilInfoList: Request[] = [];

  protected override setListeners(_isOn: boolean, method: 'on' | 'off' = 'on'): void {
    this.dispatcher[method](ClockEvent.TICK, this.onTick, this);
    this.dispatcher[method](USE_LEADER_SKILL, this.onRequest, this);
  }

  private onRequest({ data }: AppEvent<Request>): void {
    this._useSkilInfoList.push(data);
    this._recordModel.addLeaderSkillCount(data.skillId, 1);
  }

  private onTick(): void {
    const leader = this._roleModel.getLeader(PLAYER);
    if (!leader) return;
    const dt = this._clockModel.getDeltTime();
    for (const skill of this._skillModel.getRoleAllSkillInfo(leader.getInfo().id)) {
      if (skill.hasDisposed()) continue;
      skill.tick(dt);
      if (skill.hasDisposed() || !leader.getInfo().isAlive()) continue;
      this.endWhenDone(leader, skill);
      this.tryUse(leader, skill);
    }
  }

  private endWhenDone(leader: BattleSceneRole, skill: SceneRoleSkillInfo): void {
    if (skill.isPassive || !skill.isRunning || !skill.testEffectEnd()) return;
    skill.endEffect();
    tellSkillOver(this.dispatcher, this._skillModel, leader.getInfo().id, skill);
  }
  private tryUse(leader: BattleSceneRole, skill: SceneRoleSkillInfo): void {
    const info = leader.getInfo();
    if (this._recordModel.hasBattleEnd || !skill.checkSkillCdFinish()) return;
    if (!info.canUseSkill || info.manualCtrl) return;
    const at = this._useSkilInfoList.findIndex(({ skillId }) => skillId === skill.skillId);
    if (at < 0) return;
    const [{ param }] = this._useSkilInfoList.splice(at, 1);
    if (!skill.useSkill(param)) return;
    tellSkillStart(this.dispatcher, this._skillModel, info.id, skill);
    this.endWhenDone(leader, skill);
  }
}
