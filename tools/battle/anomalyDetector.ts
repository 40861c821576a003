// Looks for fighters that are stuck or off the field, whose skills don't know what cards have made of them, or on whom
// an effect stays after its time; for cards that come too often, and for bosses who come without a warning.

import type { AppEvent } from '../../src/base/events';
import type { BattleScene } from '../../src/battle/core/scene/battleScene';
import type { CardEffectNotice } from '../../src/battle/mode/rogueEffects';
import { FIELD_HEIGHT, FIELD_WIDTH } from '../../src/battle/model/battleGeneralUtils';

const TICKS_PER_SECOND = 15;
/** Longer than any move that a script forces on somebody. */
const MAX_FORCED_TICKS = 6 * TICKS_PER_SECOND;
const MAX_IDLE_TICKS = 8 * TICKS_PER_SECOND;
/** How long a player needs to see which boss comes, and to get ready. */
const MIN_WARNING_TICKS = 3 * TICKS_PER_SECOND;
/** How far outside of the field somebody may enter: others may have called him from its edge. */
const ENTRY_MARGIN = 30;

interface RoleHistory {
  x: number;
  y: number;
  /** The last ticks at which nobody moved the fighter against its will, and at which it did something. */
  forced: number;
  idle: number;
}

export class AnomalyDetector {
  anomaly: string | null = null;
  private _since = new Map<number, RoleHistory>();
  /** The tick at which each effect was put on last, by its target and number. */
  private _effects = new Map<string, number>();
  private _tick = 0;
  private _warnings: number[] = [];

  check(scene: BattleScene, tick: number): void {
    this._tick = tick;
    if (tick === 1) this.begin(scene);
    if (tick % TICKS_PER_SECOND === 0) this.lookAtEffects(scene);
    const roles = scene.battleModel.getModel('roleModel');
    const skills = scene.battleModel.getModel('skillModel');
    for (const role of roles.aliveRoles()) {
      const info = role.getInfo();
      if (info.isHouse) continue;
      const { x, y } = info.getPosition();
      const state = info.getBuffState();
      const since = this._since.get(info.id) ?? { x, y, forced: tick, idle: tick };
      this._since.set(info.id, since);
      if (!state.move.isLock()) since.forced = tick;
      const busy = skills.getRoleAllSkillInfo(info.id).some((skill) => !skill.isPassive && skill.isRunning);
      if (busy || !state.canMove() || Math.abs(x - since.x) + Math.abs(y - since.y) > 1)
        Object.assign(since, { x, y, idle: tick });
      for (const { player, skillInfo } of skills.getRoleAllSkillInfo(info.id)) {
        const level = player?.getEnv('_skillLevel_');
        if (player && level !== (skillInfo.skillLevel ?? 1))
          this.anomaly ??= `tick ${tick}: skill ${skillInfo.skillId} still plays at level ${level}`;
      }
      const who = `tick ${tick}: ${info.getDefineId()} at ${Math.round(x)},${Math.round(y)}`;
      if (tick - since.forced > MAX_FORCED_TICKS) this.anomaly ??= `${who} is moved without end`;
      if (tick - since.idle > MAX_IDLE_TICKS) this.anomaly ??= `${who} stands idle`;
    }
  }

  private begin(scene: BattleScene): void {
    this._since.clear();
    this._effects.clear();
    this._warnings = [];
    const { dispatcher } = scene;
    const effects = new Map<number, number>();
    dispatcher.on('BattleRogueEvent_add_rogue_effect', ({ data: { cfg } }: AppEvent<CardEffectNotice>) => {
      const count = (effects.get(cfg.id) ?? 0) + 1;
      effects.set(cfg.id, count);
      if (cfg.useNum > 0 && count > cfg.useNum * cfg.effect.split('#').length)
        this.anomaly ??= `tick ${this._tick}: card ${cfg.id} is taken more than ${cfg.useNum} times`;
    });
    dispatcher.on('RE_roleAdded', ({ data: { sceneRole } }) => {
      const info = sceneRole.getInfo();
      const { x, y } = info.getPosition();
      const inside = (at: number, size: number): boolean => at >= -ENTRY_MARGIN && at <= size + ENTRY_MARGIN;
      if (!info.isLeader && !(inside(x, FIELD_WIDTH) && inside(y, FIELD_HEIGHT)))
        this.anomaly ??= `tick ${this._tick}: ${info.getDefineId()} enters at ${x},${y}, off the field`;
    });
    dispatcher.on('PME_pveBossAboutToRefresh', () => void this._warnings.push(this._tick));
    dispatcher.on('RME_bossAdded', ({ data: { sceneRole } }) => {
      if (this._tick - (this._warnings.shift() ?? this._tick) < MIN_WARNING_TICKS)
        this.anomaly ??= `tick ${this._tick}: boss ${sceneRole.getInfo().getDefineId()} comes without a warning`;
    });
    dispatcher.on('BE_addBuffToRole', ({ data: { buffInfo } }) => {
      this._effects.set(`${buffInfo.targetRoleId} ${buffInfo.defineId}`, this._tick);
    });
  }
  private lookAtEffects(scene: BattleScene): void {
    const buffs = scene.battleModel.getModel('buffModel');
    for (const [role, own] of buffs.getAllRoleBuffMap()) {
      for (const [id, buff] of own) {
        const seconds = (buff.getBuffInfo()?.endTriggerParam.fixedTime ?? 0) / 1000;
        const since = this._effects.get(`${role} ${id}`) ?? this._tick;
        if (this._tick - since > (seconds + 1) * TICKS_PER_SECOND)
          this.anomaly ??= `tick ${this._tick}: effect ${id} is still on role ${role}`;
      }
    }
  }
}
