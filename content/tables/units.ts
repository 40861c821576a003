// Everybody who stands on the field: soldiers of heroes, monsters, houses, the leader; and the camps that train them.

import { AIType, RoleJob } from '../../src/battle/define/info/roleRecord';
import {
  beatenBy,
  buildingNames,
  careerNames,
  careers,
  HeroCareer,
  HOUSE,
  Unit,
  UnitKind,
} from '../../src/data/careers';
import { coins, diamonds, Item } from '../../src/data/items';
import { MaterialType } from '../../src/data/materialType';
import type {
  BaseSkillLevelSettingRow,
  TowerUnlockSettingRow,
  UnitAttributeStrengthenSettingRow,
  UnitBasicSettingRow,
  UnitLvUpCostRow,
  UnitRepressionSettingRow,
  UnitUnlockSettingRow,
} from '../../src/data/rows';
import { skillsOf } from '../battle/monsters';
import { heroes } from '../world/heroes';
import { allMonsters, HOUSE_BREAKERS } from '../world/monsters';
import { CAMP, CAREERS, MONSTER_TIERS, QUALITY, STYLES } from '../world/strength';
import { rogueOptionSetting, scriptSetting } from './cards';

type Needed = Pick<
  UnitBasicSettingRow,
  'id' | 'name' | 'des' | 'avatarPath' | 'type' | 'hp' | 'atk' | 'skillId'
>;
/** What isn't said is that of an ordinary fighter. */
const unit = (row: Needed & Partial<UnitBasicSettingRow>): UnitBasicSettingRow => ({
  avatarType: 'spn',
  avatarHeight: 44,
  aiType: AIType.walks,
  kind: UnitKind.common,
  appearAniTime: 360,
  hitTime: 225,
  def: 0,
  addCrit: 800,
  addCritDamage: 15000,
  addDodge: 300,
  addDodgeOff: 10000,
  addKill: 0,
  atkSpeed: 100,
  moveSpeed: 64,
  atkRange: 62,
  lookRange: 420,
  lockRange: 150,
  coeForce: 0.1,
  ...row,
});

const { Sword, Pike, Archer, Cavalry, Sorcerer } = HeroCareer;
/** Skills that every fighter of a career has. */
const OWN_SKILLS: Record<number, number[]> = {
  [Sword]: [6010],
  [Pike]: [6020],
  [Archer]: [6030],
  [Cavalry]: [6040],
  [Sorcerer]: [6050],
};

const soldiers = heroes.map(({ id, name, des, avatar, career, quality }) => {
  const { hp, atk, speed, range } = CAREERS[career];
  const skills = [id * 10 + 3, id * 10 + 2, ...OWN_SKILLS[career], id * 10, id * 10 + 1];
  return unit({
    id,
    name,
    des,
    avatarPath: avatar,
    type: career,
    hp: Math.round((CAMP.hp * hp * QUALITY[quality]) / 10000),
    atk: Math.round((CAMP.atk * atk * QUALITY[quality]) / 10000),
    moveSpeed: speed,
    atkRange: range,
    lookRange: Math.max(range + 60, 380),
    skillId: skills.join('#'),
    unitHead: String(id),
  });
});

const monsters = allMonsters.map((monster) => {
  const { id, name, des, avatar, career, boss, tier, style, talk = [] } = monster;
  const base = MONSTER_TIERS[tier];
  const { hp, atk, speed, range } = STYLES[style];
  return unit({
    id,
    name,
    des,
    des1: `${careerNames[career]}类`,
    avatarPath: avatar,
    type: career,
    hp: Math.round((base.hp * hp) / 100),
    atk: Math.round((base.atk * atk) / 100),
    moveSpeed: speed,
    atkRange: range,
    lookRange: Math.max(range + 40, 300),
    skillId: skillsOf(monster)
      .map(({ row }) => row.id)
      .join('#'),
    unitHead: String(id),
    addDodge: 200,
    addCrit: 500,
    ...(HOUSE_BREAKERS.includes(style) && { lockRange: 640 }),
    ...(boss && {
      kind: UnitKind.boss,
      aiType: AIType.boss,
      avatarHeight: 96,
      hitTime: 120,
      dialogue: [...talk, ''].join('#'),
      addDodge: 0,
    }),
  });
});

const still = {
  aiType: AIType.stands,
  moveSpeed: 0,
  addDodge: 0,
  addCrit: 0,
  lookRange: 320,
  atkRange: 300,
  lockRange: 0,
};
/** Of the player's house: it stands long enough for its arrows and the next soldiers to save it. */
const BASE_HP = 125000;
const BASE_ATK = 120;
/** Of what the castle's page reckons as power: house and camps of one level show the same, however long the house stands. */
const FORCE = 0.1;
const powerOf = (hp: number, atk: number): number => 2 * hp + 8 * atk;
const BASE_FORCE = (FORCE * powerOf(CAMP.hp, CAMP.atk)) / powerOf(BASE_HP, BASE_ATK);

const houses = [
  unit({
    ...still,
    id: Unit.house,
    name: '爪爪大屋',
    des: '王国最后的家，屋在人在。',
    avatarPath: 'house',
    avatarHeight: 110,
    type: HOUSE,
    hp: BASE_HP,
    atk: BASE_ATK,
    coeForce: Math.ceil(BASE_FORCE * 1e6) / 1e6,
    skillId: '8001',
    unitLvUpCost: `${MaterialType.ITEM}:${Item.houseBlueprint}`,
  }),
  unit({
    ...still,
    id: Unit.enemyHouse,
    name: '暗影巢穴',
    des: '怪物从这里涌出来。',
    avatarPath: 'enemyhouse',
    avatarHeight: 110,
    type: HOUSE,
    hp: 13000,
    atk: 160,
    skillId: '8000#8002',
  }),
  unit({
    ...still,
    id: Unit.leader,
    name: '小屋主人',
    des: '坐在屋顶上指挥大家。',
    avatarPath: 'lion',
    type: RoleJob.leader,
    hp: 1000,
    atk: 100,
    skillId: '9001',
  }),
  // Camps never fight; their strength is that of the heroes who train there.
  ...careers.map((career) =>
    unit({
      ...still,
      id: 1000 + career,
      name: buildingNames[career],
      des: `${careerNames[career]}在这里训练，等级越高，${careerNames[career]}越强。`,
      des1: `${careerNames[career]}英雄按比例获得兵营的生命与攻击。`,
      avatarPath: 'house',
      type: career,
      hp: CAMP.hp,
      atk: CAMP.atk,
      skillId: `${career}010`,
      unitLvUpCost: `${MaterialType.ITEM}:${Item.training + career}`,
    }),
  ),
];

export const unitBasicSetting: UnitBasicSettingRow[] = [...soldiers, ...houses, ...monsters];

const levels = Array.from({ length: CAMP.topLevel }, (_, i) => i + 1);
/** What each level adds. The rows of level 1 stand for the buildings, with ids 1 to 6. */
export const unitAttributeStrengthenSetting: UnitAttributeStrengthenSettingRow[] = [
  ...careers,
  HOUSE,
].flatMap((unitType) =>
  levels.map((level) => {
    const grown = CAMP.growth ** (level - 1) - 1;
    const [hp, atk] = unitType === HOUSE ? [BASE_HP, BASE_ATK] : [CAMP.hp, CAMP.atk];
    return {
      id: level === 1 ? unitType : unitType * 1000 + level,
      unitType,
      level,
      hp: Math.round(hp * grown),
      atk: Math.round(atk * grown),
      ...(level === 1 && {
        name: buildingNames[unitType],
        campLvMax: CAMP.topLevel,
        mappingId: unitType === HOUSE ? Unit.house : 1000 + unitType,
        ...(unitType === HOUSE && { defaultAvatar: 601 }),
      }),
    };
  }),
);

const CAMPS = 1;
const BASE = 2;
/**
 * While the campaign lasts, levels become only a little dearer, so that camps grow evenly and nobody waits long for the
 * strength that the next level of the game asks for. The first days and the years after it have steeper steps.
 */
const priceAt = (level: number): number => {
  const steep = Math.min(level, 30) + Math.max(0, level - 150);
  return 1.07 ** (steep - 1) * 1.02 ** (level - steep);
};
export const unitLvUpCost: UnitLvUpCostRow[] = [CAMPS, BASE].flatMap((type) =>
  levels.slice(0, -1).map((level) => ({
    type,
    level,
    cost1: Math.round((type === BASE ? 12 : 10) * priceAt(level)),
    cost2: Math.round((type === BASE ? 200 : 120) * priceAt(level)),
  })),
);

export const unitRepressionSetting: UnitRepressionSettingRow[] = careers.map((id) => ({
  id,
  attackJob: String(beatenBy(id)),
  damageAdd: 2500,
  type: String(beatenBy(id)),
  damageReduce: 1500,
}));

/** Each level adds a fifth to what a skill does. */
const HOUSE_SKILL_LEVELS = 10;
const byLevel = (des: string): string =>
  Array.from({ length: HOUSE_SKILL_LEVELS }, (_, i) => `${des}威力${100 + 20 * i}%`).join('#');

/** The house learns skills, the camps teach cards. */
export const unitUnlockSetting: UnitUnlockSettingRow[] = [
  ...(
    [
      [61, 1, 8002, '推下巨石，砸伤一片敌人。'],
      [62, 8, 8006, '擂鼓壮行，同伴更加结实。'],
      [63, 16, 8004, '冰霜环绕大屋，靠近的敌人变慢。'],
      [64, 24, 8003, '泉水流淌，治疗屋前的同伴。'],
      [65, 35, 8005, '屋顶架起火炮，专打最强的敌人。'],
      // Only in the form that brings them.
      [66, 10, 8013, '藤蔓缠住靠近的敌人。'],
      [67, 20, 8014, '风雪席卷四方，敌人变慢。'],
      [68, 35, 8015, '雷电劈中最强的敌人。'],
    ] as const
  ).map(([id, unlockLv, skill, des]) => ({
    id,
    unitType: HOUSE,
    unlockLv,
    unlockSkill: String(skill),
    rogueCardId: 0,
    unlockCost: '',
    des: byLevel(des),
  })),
  ...careers.flatMap((career) =>
    scriptSetting
      .filter(({ job, unLock }) => job === career && unLock)
      .map(({ rogueSkillId, unLock }, i) => ({
        id: career * 10 + 1 + i,
        unitType: career,
        unlockLv: Number(unLock.split(':')[1]),
        unlockSkill: '',
        rogueCardId: rogueSkillId,
        unlockCost: '',
        des: `新战技「${rogueOptionSetting.find(({ id }) => id === rogueSkillId)!.name}」`,
      })),
  ),
];

export const baseSkillLevelSetting: BaseSkillLevelSettingRow[] = Array.from(
  { length: HOUSE_SKILL_LEVELS },
  (_, i) => ({
    level: i + 1,
    levelCost: i + 1 === HOUSE_SKILL_LEVELS ? '' : coins(2000 * (i + 1) ** 2),
  }),
);

/** Forms that the house can take. */
export const towerUnlockSetting: TowerUnlockSettingRow[] = (
  [
    [601, 'house', 1, 0, '8002', '', '投石机守着院子'],
    [602, 'grovehouse', 10, 10, '8013', diamonds(200), '藤蔓缠住靠近的敌人'],
    [603, 'icehouse', 20, 25, '8014', diamonds(400), '暴风雪席卷四方'],
    [604, 'stormhouse', 35, 40, '8015', diamonds(800), '雷电劈中最强的敌人'],
  ] as const
).map(([id, effectAvatar, unlockLv, unlockDungeon, effectSkill, unitType, des]) => ({
  id,
  campId: HOUSE,
  unlockLv,
  unlockDungeon,
  effectSkill,
  unitType,
  des,
  effectAvatar,
  showIcon: `castle_${id}`,
  showText: `castle_name_${id}`,
}));
