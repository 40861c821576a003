// Trigger and effect of skills that are run by a script. The script sets two flags: one if the skill can start, and
// one when it has ended.

import { ProcedureAction } from '../../core/timeline/procedureAction';
import { TimelinePlayer } from '../../core/timeline/timelinePlayer';
import type { Values } from '../../core/timeline/varScope';
import type { BattleConfig } from '../../define/battleConfig';
import type { SceneRoleSkillInfo } from '../../define/info/sceneRoleSkillInfo';
import { RoleSkillEffectBase, RoleSkillTriggerBase } from '../../define/info/skillParts';
import type { BattleSceneRole } from '../../define/object/battleSceneRole';
import { TimelineLibrary } from '../../define/timelineLibrary';

const START_FLAG = '_skill_trigger_flag_';
const END_FLAG = '_skill_finish_flag_';

function findProcedure(player: TimelinePlayer, tag: string): ProcedureAction | null {
  const action = player.getActionByTag(tag);
  if (!action || action instanceof ProcedureAction) return action;
  console.error('trigger should be a procedure action!', tag);
  return null;
}

/** Loads the script of a skill, and runs the procedure that checks whether the skill can start. */
export class TimelineBasedSkillTrigger extends RoleSkillTriggerBase {
  private _player: TimelinePlayer | null = null;
  private _procedure: ProcedureAction | null = null;

  override bind(sceneRole: BattleSceneRole, skill: SceneRoleSkillInfo): void {
    super.bind(sceneRole, skill);
    if (skill.player) return;
    const { pathHandler }: BattleConfig = this._battleModel!.battleScene.enterBattleParam!.enterParam;
    const scriptPath = skill.skillInfo.timelinePath ?? '';
    const path = pathHandler ? pathHandler(scriptPath) : scriptPath;
    const script = TimelineLibrary.find(path);
    if (!script) return;
    try {
      this._player = TimelinePlayer.fromScript(script, this.buildEnv(sceneRole, skill, pathHandler));
    } catch (error) {
      TimelineLibrary.reject(path, `can't be loaded for skill ${skill.skillId}`, error);
      return;
    }
    skill.setPlayer(this._player);
    this._procedure = findProcedure(this._player, '_skillTriggerFunc_');
    this._player.play();
  }

  private buildEnv(role: BattleSceneRole, skill: SceneRoleSkillInfo, pathHandler: unknown): Values {
    const info = role.getInfo();
    const record = skill.skillInfo;
    const env: Values = {
      _sourceRoleInfo_: info,
      _sourceRole_: role,
      _model_: this._battleModel,
      _dispatcher_: this._battleModel!.dispatcher,
      _qualityParam_: info.qualityParams,
      _cardParam_: info.cardParams,
      _pathModifyFunc_: pathHandler,
      _skillInfo_: skill,
      _skillParam_: record.skillParams ? record.skillParams.split('#').map((part) => Number(part) || 0) : [],
      _skillLevel_: record.skillLevel ?? 1,
      _skillAwaken_: record.skillAwaken,
      // Set before the first run, so that they are global variables of the script.
      [START_FLAG]: false,
      [END_FLAG]: false,
    };
    if (skill.isNormal) env._animSpeedUpFunc_ = () => info.atkSpeed / 100;
    return env;
  }

  override tryTrigger(): boolean {
    const player = this._player;
    if (!player || player.isAborted) return false;
    const procedure = this._procedure;
    if (!procedure) return true;
    player.setEnv(START_FLAG, false);
    procedure.startProcedure();
    return !player.isAborted && Boolean(player.getEnv(START_FLAG));
  }
  override resetTimelineEnv(): void {
    this._player?.setEnv('_skillLevel_', this._skill?.skillInfo.skillLevel);
  }
  override dispose(): void {
    if (this._player) {
      this._player.dispose();
      this._skill?.setPlayer(null);
    }
    this._player = null;
    this._procedure = null;
    super.dispose();
  }
}

/** Runs the script procedures for the effect of a skill, and for breaking it off. */
export class TimelineBasedSkillEffect extends RoleSkillEffectBase {
  private _player: TimelinePlayer | null = null;
  private _effectProcedure: ProcedureAction | null = null;
  private _breakProcedure: ProcedureAction | null = null;
  /** Number of failed runs when the skill started. */
  private _failedRunsAtStart = 0;

  override startEffect(): void {
    if (!this._player) this.findProcedures();
    const player = this._player;
    const procedure = this._effectProcedure;
    // Activated first, because the script may break the skill off immediately.
    super.startEffect();
    if (!player || !procedure) return;
    player.setEnv(END_FLAG, false);
    this._failedRunsAtStart = player.failedRuns;
    procedure.startProcedure();
  }
  private findProcedures(): void {
    this._player = this._skill?.player ?? null;
    if (!this._player) return;
    this._effectProcedure = findProcedure(this._player, '_skillEffectFunc_');
    this._breakProcedure = findProcedure(this._player, '_skillBreakFunc_');
  }
  /** Failed runs also end the skill, because they may never set the flag. */
  override testEffectEnd(): boolean {
    const player = this._player;
    if (!player) return false;
    return (
      player.isAborted || player.failedRuns > this._failedRunsAtStart || Boolean(player.getEnv(END_FLAG))
    );
  }
  override breakSkill(): void {
    super.breakSkill();
    this._effectProcedure?.stopAllRunningStack();
    this._breakProcedure?.startProcedure();
  }
  override dispose(): void {
    this._player = null;
    this._effectProcedure = null;
    this._breakProcedure = null;
    super.dispose();
  }

  // All below is unused so far, meant for scripts that repeat an attack in another form (`util.triggerRoleSpecSkill`).
  override tryUseSpecSkillEffect(loopTimes = 0): boolean {
    const procedure = this._player && findProcedure(this._player, '_specSkillEffectFunc_');
    if (!procedure) return false;
    procedure.startProcedure({ _isSpecSkillAttack_: true, _specSkillLoopTimes_: loopTimes });
    return true;
  }
}
