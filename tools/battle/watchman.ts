// Looks for fighters that are stuck, whose skills don't know what cards have made of them, or on whom an effect stays
// after its time.

import type { BattleScene } from '../../src/battle/core/scene/battleScene';
import { BE } from '../../src/battle/define/battleEvents';
import type { BuffModel } from '../../src/battle/model/buffModel';
import type { RoleModel } from '../../src/battle/model/roleModel';
import type { SkillModel } from '../../src/battle/model/skillModel';

const SECOND = 15;
/** Longer than any move that a script forces on somebody. */
const FORCED = 6 * SECOND;
const IDLE = 8 * SECOND;

interface Since {
  x: number;
  y: number;
  /** Ticks since when it has been moved by others, or has done nothing. */
  forced: number;
  idle: number;
}

export class Watchman {
  found: string | null = null;
  private _since = new Map<number, Since>();
  /** By target and number: when the effect was put on last. */
  private _effects = new Map<string, number>();
  private _tick = 0;

  look(scene: BattleScene, tick: number): void {
    this._tick = tick;
    if (tick === 1) this.begin(scene);
    if (tick % SECOND === 0) this.lookAtEffects(scene);
    const roles = scene.battleModel.getModel<RoleModel>('roleModel')!;
    const skills = scene.battleModel.getModel<SkillModel>('skillModel')!;
    for (const role of roles.livingRoles()) {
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
          this.found ??= `tick ${tick}: skill ${skillInfo.skillId} still plays at level ${level}`;
      }
      const who = `tick ${tick}: ${info.getDefineId()} at ${Math.round(x)},${Math.round(y)}`;
      if (tick - since.forced > FORCED) this.found ??= `${who} is moved without end`;
      if (tick - since.idle > IDLE) this.found ??= `${who} stands idle`;
    }
  }

  private begin(scene: BattleScene): void {
    this._since.clear();
    this._effects.clear();
    scene.dispatcher.on(BE.addBuffToRole, ({ data: { buffInfo } }) => {
      this._effects.set(`${buffInfo.targetRoleId} ${buffInfo.defineId}`, this._tick);
    });
  }
  private lookAtEffects(scene: BattleScene): void {
    const buffs = scene.battleModel.getModel<BuffModel>('buffModel')!;
    for (const [role, own] of buffs.getAllRoleBuffMap()) {
      for (const [id, buff] of own) {
        const seconds = (buff.getBuffInfo()?.endTriggerParam.fixedTime ?? 0) / 1000;
        const since = this._effects.get(`${role} ${id}`) ?? this._tick;
        if (this._tick - since > (seconds + 1) * SECOND)
          this.found ??= `tick ${this._tick}: effect ${id} is still on role ${role}`;
      }
    }
  }
}
