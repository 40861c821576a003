// Detects anomalies in battles: roles that are stuck or off the field, outdated skill levels, buffs that don't expire,
// cards that are picked too often, and bosses without a warning.

import type { AppEvent } from '../../src/base/events';
import type { BattleScene } from '../../src/battle/core/scene/battleScene';
import type { SceneRoleInfo } from '../../src/battle/define/info/sceneRoleInfo';
import type { SceneRoleSkillInfo } from '../../src/battle/define/info/sceneRoleSkillInfo';
import type { CardEffectEvent } from '../../src/battle/mode/rogueEffects';
import { FIELD_HEIGHT, FIELD_WIDTH } from '../../src/battle/model/battleGeneralUtils';

const TICKS_PER_SECOND = 15;
/** Longer than any forced movement in skill scripts. */
const MAX_FORCED_TICKS = 6 * TICKS_PER_SECOND;
const MAX_IDLE_TICKS = 8 * TICKS_PER_SECOND;
/** Minimum time between a boss warning and the boss. */
const MIN_WARNING_TICKS = 3 * TICKS_PER_SECOND;
/** Tolerance for roles that are summoned at the edge of the field. */
const ENTRY_MARGIN = 30;

interface RoleHistory {
  /** Position at the last activity. */
  x: number;
  y: number;
  /** Last tick without forced movement. */
  lastUnforcedTick: number;
  /** Last tick at which the role moved, used a skill or was stunned. */
  lastActiveTick: number;
}

/** Checks battles of simulations and tests. Call `check` after each tick. */
export class AnomalyDetector {
  /** The first anomaly, because later ones are often its consequences. */
  anomaly: string | null = null;
  private _roleHistories = new Map<number, RoleHistory>();
  /** Ticks at which buffs were last applied, by "role ID, buff ID". */
  private _buffStartTicks = new Map<string, number>();
  private _tick = 0;
  /** Ticks of boss warnings whose boss hasn't appeared yet. */
  private _warningTicks: number[] = [];

  check(scene: BattleScene, tick: number): void {
    this._tick = tick;
    if (tick === 1) this.startBattle(scene);
    if (tick % TICKS_PER_SECOND === 0) this.checkEffectDurations(scene);
    const skillModel = scene.battleModel.getModel('skillModel');
    for (const role of scene.battleModel.getModel('roleModel').aliveRoles()) {
      const info = role.getInfo();
      if (info.isHouse) continue;
      const skills = skillModel.getRoleAllSkillInfo(info.id);
      this.checkSkillLevels(skills);
      const isUsingSkill = skills.some((skill) => !skill.isPassive && skill.isRunning);
      this.checkMovement(info, isUsingSkill);
    }
  }

  private report(message: string): void {
    this.anomaly ??= `tick ${this._tick}: ${message}`;
  }

  /** Skills that are running must adopt the new level when a card raises it. */
  private checkSkillLevels(skills: readonly SceneRoleSkillInfo[]): void {
    for (const { player, skillInfo } of skills) {
      const level = player?.getEnv('_skillLevel_');
      if (player && level !== (skillInfo.skillLevel ?? 1))
        this.report(`skill ${skillInfo.skillId} still plays at level ${level}`);
    }
  }

  private checkMovement(info: SceneRoleInfo, isUsingSkill: boolean): void {
    const { lastUnforcedTick, lastActiveTick } = this.updateHistory(info, isUsingSkill);
    const { x, y } = info.getPosition();
    const subject = `${info.getDefineId()} at ${Math.round(x)},${Math.round(y)}`;
    if (this._tick - lastUnforcedTick > MAX_FORCED_TICKS) this.report(`${subject} is moved without end`);
    if (this._tick - lastActiveTick > MAX_IDLE_TICKS) this.report(`${subject} stands idle`);
  }
  private updateHistory(info: SceneRoleInfo, isUsingSkill: boolean): RoleHistory {
    const tick = this._tick;
    const { x, y } = info.getPosition();
    const buffState = info.getBuffState();
    let history = this._roleHistories.get(info.id);
    if (!history) {
      history = { x, y, lastUnforcedTick: tick, lastActiveTick: tick };
      this._roleHistories.set(info.id, history);
    }
    // `move` is locked while a skill moves the role.
    if (!buffState.move.isLock()) history.lastUnforcedTick = tick;
    const hasMoved = Math.abs(x - history.x) + Math.abs(y - history.y) > 1;
    const isStunned = !buffState.canMove();
    if (isUsingSkill || isStunned || hasMoved) Object.assign(history, { x, y, lastActiveTick: tick });
    return history;
  }

  private startBattle(scene: BattleScene): void {
    this._roleHistories.clear();
    this._buffStartTicks.clear();
    this._warningTicks = [];
    const { dispatcher } = scene;
    const effectCounts = new Map<number, number>();
    dispatcher.on('BattleRogueEvent_add_rogue_effect', ({ data: { cfg } }: AppEvent<CardEffectEvent>) => {
      const effectCount = (effectCounts.get(cfg.id) ?? 0) + 1;
      effectCounts.set(cfg.id, effectCount);
      // The event is fired for each effect of the card.
      const effectsPerCard = cfg.effect.split('#').length;
      if (cfg.useNum > 0 && effectCount / effectsPerCard > cfg.useNum)
        this.report(`card ${cfg.id} is taken more than ${cfg.useNum} times`);
    });
    dispatcher.on('RE_roleAdded', ({ data: { sceneRole } }) => {
      const info = sceneRole.getInfo();
      const { x, y } = info.getPosition();
      const isInside = (coordinate: number, size: number): boolean =>
        coordinate >= -ENTRY_MARGIN && coordinate <= size + ENTRY_MARGIN;
      if (!info.isLeader && !(isInside(x, FIELD_WIDTH) && isInside(y, FIELD_HEIGHT)))
        this.report(`${info.getDefineId()} enters at ${x},${y}, off the field`);
    });
    dispatcher.on('PME_pveBossAboutToRefresh', () => void this._warningTicks.push(this._tick));
    dispatcher.on('RME_bossAdded', ({ data: { sceneRole } }) => {
      const warningTick = this._warningTicks.shift();
      const wasAnnounced = warningTick !== undefined && this._tick - warningTick >= MIN_WARNING_TICKS;
      if (!wasAnnounced) this.report(`boss ${sceneRole.getInfo().getDefineId()} comes without a warning`);
    });
    dispatcher.on('BE_addBuffToRole', ({ data: { buffInfo } }) => {
      this._buffStartTicks.set(`${buffInfo.targetRoleId} ${buffInfo.defineId}`, this._tick);
    });
  }
  private checkEffectDurations(scene: BattleScene): void {
    const buffs = scene.battleModel.getModel('buffModel');
    for (const [role, roleBuffs] of buffs.getAllRoleBuffMap()) {
      for (const [id, buff] of roleBuffs) {
        const startTick = this._buffStartTicks.get(`${role} ${id}`) ?? this._tick;
        const seconds = (buff.getBuffInfo()?.endTriggerParam.fixedTime ?? 0) / 1000;
        // Tolerates one second more than the duration of the effect.
        const maxTicks = (seconds + 1) * TICKS_PER_SECOND;
        if (this._tick - startTick > maxTicks) this.report(`effect ${id} is still on role ${role}`);
      }
    }
  }
}
