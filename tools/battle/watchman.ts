// Looks for fighters that are stuck, or whose skills don't know what cards have made of them.

import type { BattleScene } from '../../src/battle/core/scene/battleScene';
import type { RoleModel } from '../../src/battle/model/roleModel';
import type { SkillModel } from '../../src/battle/model/skillModel';

const SECOND = 15;
/** Longer than any move that a script forces on somebody. */
const FORCED = 5 * SECOND;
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

  look(scene: BattleScene, tick: number): void {
    if (tick === 1) this._since.clear();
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
}
