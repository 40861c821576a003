import { type SceneObjectBase, SceneObjectInfo, type SceneObjectRecord } from './sceneObjectInfo';
import type { SceneRoleSkillInfo } from './sceneRoleSkillInfo';

export interface SkillItemBase extends SceneObjectBase {
  ownerId: number;
  moveType: number;
  moveParam?: number[];
  effectType: number;
  effectParam: number[];
  realDamageType?: number;
  skillInfo?: SceneRoleSkillInfo | null;
}

/** Common state of bullets and snares, the items that skills put on the field. */
export abstract class SkillItemInfo<
  R extends SceneObjectRecord & { baseInfo: SkillItemBase },
> extends SceneObjectInfo<R> {
  ownerId = 0;
  skillInfo: SceneRoleSkillInfo | null = null;
  moveType = 0;
  moveParam: number[] = [];
  effectType = 0;
  effectParam: number[] = [];
  realDamageType = 0;

  override parse(record: R): void {
    super.parse(record);
    const base = record.baseInfo;
    this.ownerId = base.ownerId;
    this.skillInfo = base.skillInfo ?? null;
    this.moveType = base.moveType;
    this.moveParam = base.moveParam ?? [];
    this.effectType = base.effectType;
    this.effectParam = base.effectParam;
    this.realDamageType = base.realDamageType ?? 0;
  }
}
