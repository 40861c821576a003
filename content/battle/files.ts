import type { SkillScript } from '../../src/battle/core/timeline/timelinePlayer';
import { scriptPath } from './defineSkill';
import { allSkills } from './skills';

/** Scripts by path. */
export const files: Record<string, SkillScript> = Object.fromEntries(
  allSkills.map(({ row, script }) => [scriptPath(row.id), script]),
);
