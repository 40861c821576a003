// Skill tables, and the player's tactics with their costs.

import { FeatureId } from '../../src/data/features';
import { diamonds, toGoldCost } from '../../src/data/items';
import type {
  SkillBuffRow,
  SkillRow,
  TacticItemRow,
  TacticLevelsRow,
  TacticRow,
  TacticSettingsRow,
  TacticTagRow,
  TacticTaskRow,
} from '../../src/data/rows';
import { SKILL_GROWTH_PER_LEVEL, SkillData } from '../../src/data/skillData';
import { splitNumbers } from '../../src/data/tables';
import { TaskType } from '../../src/data/taskTypes';
import { tactics } from '../battle/leader';
import { allSkills } from '../battle/skills';
import { createTask } from './tasks';

export const skillBase: SkillRow[] = allSkills.map(({ row }) => row);

/** Damage over time, which scripts refer to by ID. */
export const skillBuff: SkillBuffRow[] = [
  { id: 1, damageParameters: 10, buffType: 1, time: 3000 },
  { id: 2, damageParameters: 14, buffType: 2, time: 4000 },
  { id: 3, damageParameters: 8, buffType: 3, time: 5000 },
].map((row) => ({ ...row, isBad: 1, maxNum: 3, repeat: 0, triggerInterval: 500 }));

/** Tags that describe a tactic. */
export const TacticTag = {
  damage: 1,
  heal: 2,
  control: 3,
  buff: 4,
  area: 5,
  fire: 6,
  ice: 7,
  thunder: 8,
} as const;
const tagNames: Record<keyof typeof TacticTag, string> = {
  damage: '伤害',
  heal: '治疗',
  control: '控制',
  buff: '增益',
  area: '群体',
  fire: '火焰',
  ice: '冰霜',
  thunder: '雷电',
};
export const fightSkillTag: TacticTagRow[] = Object.entries(TacticTag).map(([name, id]) => ({
  id,
  des: tagNames[name as keyof typeof TacticTag],
}));

/** Value of `type`. The player triggers active tactics. There are no passive ones. */
const ACTIVE_TYPE = 1;
const MAX_TACTIC_LEVEL = 10;
const upgradableLevels = Array.from({ length: MAX_TACTIC_LEVEL - 1 }, (_, i) => i + 1);

interface Tactic {
  quality: number;
  tags: [number, number];
  /** Tactic that must be unlocked first, or -1. */
  requiredTactic: number;
  tasks: [id: number, type: TaskType, requiredAmount: number][];
}
const TACTICS: Record<number, Tactic> = {
  9001: {
    quality: 4,
    tags: [TacticTag.damage, TacticTag.area],
    requiredTactic: -1,
    tasks: [[11, TaskType.winLevels, 1]],
  },
  9002: {
    quality: 4,
    tags: [TacticTag.heal, TacticTag.area],
    requiredTactic: 9001,
    tasks: [[21, TaskType.winLevels, 5]],
  },
  9003: {
    quality: 4,
    tags: [TacticTag.damage, TacticTag.fire],
    requiredTactic: 9001,
    tasks: [
      [31, TaskType.winLevels, 10],
      [32, TaskType.killMonsters, 500],
    ],
  },
  9004: {
    quality: 5,
    tags: [TacticTag.control, TacticTag.ice],
    requiredTactic: 9002,
    tasks: [
      [41, TaskType.winLevels, 18],
      [42, TaskType.killBosses, 10],
    ],
  },
  9005: {
    quality: 5,
    tags: [TacticTag.buff, TacticTag.area],
    requiredTactic: 9002,
    tasks: [
      [51, TaskType.upgradeBuildings, 60],
      [52, TaskType.ownHeroes, 10],
    ],
  },
  9006: {
    quality: 5,
    tags: [TacticTag.damage, TacticTag.thunder],
    requiredTactic: 9003,
    tasks: [
      [61, TaskType.killMonsters, 3000],
      [62, TaskType.climbTower, 10],
    ],
  },
  9007: {
    quality: 6,
    tags: [TacticTag.buff, TacticTag.area],
    requiredTactic: 9005,
    tasks: [
      [71, TaskType.winLevels, 60],
      [72, TaskType.raiseStars, 30],
    ],
  },
  // Only available in a pack.
  9008: { quality: 6, tags: [TacticTag.damage, TacticTag.fire], requiredTactic: -1, tasks: [] },
};
const getTactic = (tactic: number): Tactic => {
  if (!TACTICS[tactic]) throw new Error(`tactic ${tactic} needs a row in TACTICS`);
  return TACTICS[tactic];
};

export const fightSkillTaskSetting: TacticTaskRow[] = Object.values(TACTICS).flatMap(({ tasks }) =>
  tasks.map(([id, type, requiredAmount], i) => {
    const { des: name, ...rest } = createTask(type, requiredAmount);
    return { ...rest, id, name, reward: diamonds(20 + 10 * i) };
  }),
);

export const fightSkillBasicSetting: TacticRow[] = tactics.map(({ row }) => {
  const { quality, tags, requiredTactic, tasks } = getTactic(row.id);
  return {
    id: row.id,
    name: row.name,
    des: SkillData.describe(row),
    quality,
    type: ACTIVE_TYPE,
    fightSkillTag: tags.join('#'),
    condition: String(requiredTactic),
    needTask: tasks.map(([id]) => id).join('#') || '-1',
    unlockWay: tasks.length > 0 ? '' : String(FeatureId.FirstPay),
  };
});

export const fightSkillItems: TacticItemRow[] = tactics.map(({ row }) => ({
  id: row.id,
  name: row.name,
  des: SkillData.describe(row),
  icon: String(row.id),
  quality: getTactic(row.id).quality,
}));

export const advancedLevelSetting: TacticLevelsRow[] = tactics.map(({ row }) => {
  // Values of each parameter at all levels, as "1000,1200,…#800,960,…".
  const parameters = splitNumbers(row.skillParams).map((firstValue) =>
    [...upgradableLevels, MAX_TACTIC_LEVEL]
      .map((level) => Math.round(firstValue * (1 + SKILL_GROWTH_PER_LEVEL * (level - 1))))
      .join(','),
  );
  return {
    fightSkillId: row.id,
    des1: row.describe,
    parameter: parameters.join('#'),
    cd: Array(MAX_TACTIC_LEVEL)
      .fill(row.skillCD / 1000)
      .join('#'),
    cost: upgradableLevels.map((level) => toGoldCost(1500 * getTactic(row.id).quality * level)).join('#'),
    proficiencyCost: upgradableLevels.map((level) => 20 * level).join('#'),
  };
});

/**
 * Conditions for the three tactic slots, separated by "#": "task type:count", or "-1:0" for none. "|" separates
 * alternatives.
 */
export const fightSkillConstantSetting: TacticSettingsRow[] = [
  { condition: `-1:0#${TaskType.winLevels}:15#${TaskType.winLevels}:40|${TaskType.climbTower}:20` },
];
