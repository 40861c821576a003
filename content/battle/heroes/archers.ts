// Archers shoot from a distance, and jump back from enemies that come close.

import { HeroCareer } from '../../../src/data/careers';
import {
  addPercentagePoints,
  areaEffect,
  burn,
  changeAttributeByPercent,
  enemies,
  forEachTarget,
  freeze,
  hit,
  type ProjectileOptions,
  param,
  poison,
  power,
  retreatFrom,
  self,
  shoot,
  slow,
  stun,
  target,
  WHOLE_BATTLE,
} from '../actions';
import { activeSkill, passiveSkill, rangedAttack, type Skill, ultimateSkill } from '../defineSkill';
import { pause, repeat, sequence } from '../script';

const SHOOT_ANIMATION = { anim: 'shoot', windUpMs: 320, recoveryMs: 160 };
const BOW_RANGE = 270;

/** Basic attack with arrows. */
const bowAttack = (
  id: number,
  name: string,
  damagePercent = 92,
  overrides: Partial<ProjectileOptions> = {},
): Skill[] =>
  rangedAttack(
    id,
    {
      ...SHOOT_ANIMATION,
      name,
      description: `射出一${overrides.kind === 'nut' ? '颗榛果' : '箭'}，造成攻击{0}%的伤害。`,
      cooldownMs: 1200,
      range: BOW_RANGE,
      params: [damagePercent, /* arrows */ 1],
    },
    { kind: 'arrow', damage: power(), speed: 560, target, ...overrides },
    // Cards with several arrows only replace the attack on roles, but the attack on houses shares their number.
    { count: param(1), spread: 7 },
  );

const nearbyEnemies = enemies({ radius: 90, includesHouses: false });

export const archerSkills: Skill[] = [
  activeSkill(
    6030,
    {
      ...SHOOT_ANIMATION,
      windUpMs: 80,
      name: '后跃',
      description: '后跃：有敌人贴近时向后跃开，并回身一箭，造成攻击{0}%的伤害。',
      icon: 'person-running',
      cooldownMs: 5000,
      firstUseDelayMs: 0,
      params: [90, 1],
      requiredTarget: nearbyEnemies,
    },
    retreatFrom(target, 85),
    shoot({
      kind: 'arrow',
      damage: power(),
      speed: 560,
      target,
      count: param(1),
      spread: 9,
      radius: 10,
      pierceCount: 0,
    }),
  ),

  ...bowAttack(3010, '榛果弹', 92, { kind: 'nut' }),
  activeSkill(
    3012,
    {
      ...SHOOT_ANIMATION,
      name: '爆炒榛果',
      description: '抛出一把热榛果，落地对一小片敌人造成攻击{0}%的伤害。',
      icon: 'chestnut',
      cooldownMs: 8000,
      firstUseDelayMs: 3000,
      range: BOW_RANGE,
      params: [120],
    },
    shoot({
      kind: 'nut',
      arcDurationMs: 620,
      target,
      onFlightEnd: (impactPoint) =>
        forEachTarget(enemies({ center: impactPoint, radius: 62, limit: 5 }), (enemy) => hit(enemy, power())),
    }),
  ),
  ultimateSkill(
    3013,
    {
      ...SHOOT_ANIMATION,
      name: '颊囊连射',
      description: '一口气吐出5颗榛果，每颗造成攻击{0}%的伤害。',
      icon: 'peanuts',
      cooldownMs: 16000,
      firstUseDelayMs: 7000,
      range: BOW_RANGE,
      params: [75],
      recoveryMs: 620,
    },
    repeat(5, sequence(shoot({ kind: 'nut', damage: power(), speed: 520, target }), pause(110))),
  ),

  ...bowAttack(3020, '荷叶箭', 95),
  activeSkill(
    3022,
    {
      ...SHOOT_ANIMATION,
      name: '毒刺',
      description: '箭上抹了蛙毒，造成攻击{0}%的伤害，并中毒5秒。',
      icon: 'nauseated-face',
      cooldownMs: 7000,
      firstUseDelayMs: 2500,
      range: BOW_RANGE,
      params: [130],
    },
    shoot({
      kind: 'poisonArrow',
      damage: power(),
      target,
      onHit: (enemy) => poison(enemy, { percent: 10, ms: 5000, stacks: 3 }),
    }),
  ),
  ultimateSkill(
    3023,
    {
      ...SHOOT_ANIMATION,
      name: '荷塘骤雨',
      description: '箭雨落下，在敌群中持续3秒，每半秒造成攻击{0}%的伤害并减速。',
      icon: 'cloud-with-rain',
      cooldownMs: 16500,
      firstUseDelayMs: 6500,
      range: BOW_RANGE,
      params: [42],
    },
    areaEffect({
      kind: 'arrows',
      center: target,
      radius: 85,
      durationMs: 3100,
      damage: power(),
      onTick: (enemy) => slow(enemy, { percent: 30, ms: 800 }),
    }),
  ),

  ...bowAttack(3030, '灵猴箭', 96),
  activeSkill(
    3032,
    {
      ...SHOOT_ANIMATION,
      name: '三箭齐发',
      description: '同时射出3支箭，每支造成攻击{0}%的伤害。',
      icon: 'bow-and-arrow',
      cooldownMs: 7000,
      firstUseDelayMs: 2000,
      range: BOW_RANGE,
      params: [95],
    },
    shoot({
      kind: 'arrow',
      damage: power(),
      speed: 540,
      count: 3,
      spread: 12,
      maxDistance: 360,
      radius: 9,
      pierceCount: 0,
      target,
    }),
  ),
  ultimateSkill(
    3033,
    {
      ...SHOOT_ANIMATION,
      name: '猴王乱弓',
      description: '向前方扇形连射3轮，每支箭造成攻击{0}%的伤害。',
      icon: 'monkey',
      cooldownMs: 16500,
      firstUseDelayMs: 6500,
      range: BOW_RANGE,
      params: [68],
      recoveryMs: 560,
    },
    repeat(
      3,
      sequence(
        shoot({
          kind: 'arrow',
          damage: power(),
          speed: 540,
          count: 5,
          spread: 11,
          maxDistance: 380,
          radius: 9,
          pierceCount: 0,
          target,
        }),
        pause(170),
      ),
    ),
  ),

  ...bowAttack(3040, '月光箭', 98),
  activeSkill(
    3042,
    {
      ...SHOOT_ANIMATION,
      name: '追月',
      description: '攻速提高{0}%，持续5秒，并立刻射出一支追月箭。',
      icon: 'crescent-moon',
      cooldownMs: 9500,
      firstUseDelayMs: 2000,
      range: BOW_RANGE,
      params: [45, 150],
    },
    changeAttributeByPercent(self, 'atkSpeed', param(0), { ms: 5000, visibleEffect: 'boost' }),
    shoot({ kind: 'lance', damage: power(1), speed: 600, target }),
  ),
  ultimateSkill(
    3043,
    {
      ...SHOOT_ANIMATION,
      name: '满月贯空',
      description: '拉满月弓，箭光贯穿一路敌人，造成攻击{0}%的伤害。',
      icon: 'full-moon-face',
      cooldownMs: 16500,
      firstUseDelayMs: 6000,
      range: 300,
      params: [290],
    },
    shoot({
      kind: 'lance',
      damage: power(),
      pierceCount: -1,
      radius: 24,
      speed: 640,
      scale: 1.7,
      target,
    }),
  ),

  ...bowAttack(3050, '寒羽箭', 98, {
    kind: 'iceArrow',
    element: 'ice',
    onHit: (enemy) => slow(enemy, { percent: 20, ms: 1200 }),
  }),
  activeSkill(
    3052,
    {
      ...SHOOT_ANIMATION,
      name: '冰封箭',
      description: '造成攻击{0}%的冰霜伤害，并冻结目标1.5秒。',
      icon: 'ice',
      cooldownMs: 7500,
      firstUseDelayMs: 1500,
      range: BOW_RANGE,
      params: [170],
    },
    shoot({
      kind: 'iceArrow',
      element: 'ice',
      damage: power(),
      target,
      onHit: (enemy) => freeze(enemy, 1500),
    }),
  ),
  ultimateSkill(
    3053,
    {
      ...SHOOT_ANIMATION,
      name: '雪林狩猎',
      description: '冰箭在至多6名敌人之间弹射，每次造成攻击{0}%的冰霜伤害。',
      icon: 'snowflake',
      cooldownMs: 17000,
      firstUseDelayMs: 6000,
      range: 300,
      params: [165],
    },
    shoot({
      kind: 'iceArrow',
      element: 'ice',
      damage: power(),
      target,
      bounceCount: 5,
      scale: 1.5,
      speed: 620,
      onHit: (enemy) => slow(enemy, { percent: 40, ms: 2500 }),
    }),
  ),

  ...bowAttack(3060, '逐日箭', 104, { kind: 'fireArrow', element: 'fire' }),
  activeSkill(
    3062,
    {
      ...SHOOT_ANIMATION,
      name: '烈日标记',
      description: '点燃至多3名敌人，造成攻击{0}%的火焰伤害并灼烧4秒。',
      icon: 'sun',
      cooldownMs: 7500,
      firstUseDelayMs: 1500,
      range: BOW_RANGE,
      params: [130],
    },
    forEachTarget(enemies({ radius: 290, limit: 3 }), (enemy) =>
      sequence(hit(enemy, power(), { element: 'fire' }), burn(enemy, { percent: 13, ms: 4000, stacks: 2 })),
    ),
  ),
  ultimateSkill(
    3063,
    {
      ...SHOOT_ANIMATION,
      name: '九日箭雨',
      description: '火箭如雨，3秒内每半秒对大片敌人造成攻击{0}%的火焰伤害，落下时眩晕0.8秒。',
      icon: 'comet',
      cooldownMs: 18000,
      firstUseDelayMs: 5500,
      range: 300,
      params: [66],
    },
    forEachTarget(enemies({ center: target, radius: 105, limit: 8, includesHouses: false }), (enemy) =>
      stun(enemy, 800),
    ),
    areaEffect({
      kind: 'fireArrows',
      center: target,
      radius: 105,
      durationMs: 3100,
      damage: power(),
      element: 'fire',
    }),
  ),
  passiveSkill(
    6031,
    {
      name: '鹰眼光环',
      description: '所有弓兵的暴击率提高{0}%。',
      icon: 'glowing-star',
      params: [8],
      sharedWithCareer: HeroCareer.Archer,
    },
    addPercentagePoints(self, 'addCrit', param(0), WHOLE_BATTLE),
  ),
  passiveSkill(
    6032,
    { name: '轻装', description: '自身的闪避提高{0}%。', icon: 'leaf-fluttering-in-wind', params: [10] },
    addPercentagePoints(self, 'addDodge', param(0), WHOLE_BATTLE),
  ),
];
