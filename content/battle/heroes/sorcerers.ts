// Sorcerers burn, freeze and hit groups of enemies, but are weak at close range.

import { HeroCareer } from '../../../src/data/careers';
import {
  addPercentagePoints,
  addShield,
  allies,
  areaEffect,
  burn,
  changeAttributeByPercent,
  type ElementName,
  enemies,
  forEachTarget,
  freeze,
  heal,
  healOverTime,
  hit,
  type ProjectileOptions,
  param,
  power,
  selectTargets,
  self,
  shoot,
  showGroundEffect,
  slow,
  stun,
  target,
  WHOLE_BATTLE,
} from '../actions';
import { activeSkill, passiveSkill, rangedAttack, type Skill, ultimateSkill } from '../defineSkill';
import { pause, repeat, sequence } from '../script';

const CAST_ANIMATION = { anim: 'cast', windUpMs: 380, recoveryMs: 200 };
const ORB_RANGE = 235;

/** Basic attack: a magic ball that also hits enemies next to its target. */
const orbAttack = (
  id: number,
  name: string,
  damagePercent: number,
  projectileKind: ProjectileOptions['kind'],
  element: ElementName = 'none',
): Skill[] =>
  rangedAttack(
    id,
    {
      ...CAST_ANIMATION,
      name,
      description: '掷出法球，造成攻击{0}%的伤害，旁边{1}名敌人受一半伤害。',
      cooldownMs: 1500,
      range: ORB_RANGE,
      params: [damagePercent, 2],
    },
    {
      kind: projectileKind,
      element,
      damage: power(),
      speed: 400,
      target,
      onHit: (enemy) =>
        forEachTarget(
          enemies({ center: enemy, radius: 55, limit: param(1), includesHouses: false, excluded: enemy }),
          (neighbour) => hit(neighbour, `${power()}*0.5`, { element, isUndodgeable: true }),
        ),
    },
  );
const enemiesInRange = enemies({ radius: ORB_RANGE, includesHouses: false });

export const sorcererSkills: Skill[] = [
  activeSkill(
    6050,
    {
      ...CAST_ANIMATION,
      windUpMs: 200,
      name: '护体灵光',
      description: '护体灵光：有敌人贴近时，为自己挡下{0}次攻击并减速身边敌人。',
      icon: 'crystal-ball',
      cooldownMs: 9000,
      firstUseDelayMs: 0,
      params: [2],
      requiredTarget: enemies({ radius: 100, includesHouses: false }),
    },
    forEachTarget(enemies({ radius: 110, limit: 4, includesHouses: false }), (enemy) =>
      slow(enemy, { percent: 45, ms: 2500 }),
    ),
    addShield(self, { hits: param(0), ms: 5000 }),
  ),

  ...orbAttack(5010, '藤球', 100, 'nature'),
  activeSkill(
    5012,
    {
      ...CAST_ANIMATION,
      name: '藤蔓缠绕',
      description: '缠住至多3名敌人1.2秒，造成攻击{0}%的伤害。',
      icon: 'herb',
      cooldownMs: 8000,
      firstUseDelayMs: 2500,
      params: [110],
      requiredTarget: enemiesInRange,
    },
    forEachTarget(enemies({ center: target, radius: 80, limit: 3, includesHouses: false }), (enemy) =>
      sequence(hit(enemy, power(), { visibleEffect: 'nature' }), stun(enemy, 1200)),
    ),
  ),
  ultimateSkill(
    5013,
    {
      ...CAST_ANIMATION,
      name: '林中酣梦',
      description: '催眠粉洒满敌阵，3秒内每半秒造成攻击{0}%的伤害并减速50%。',
      icon: 'zzz',
      cooldownMs: 16500,
      firstUseDelayMs: 6500,
      range: ORB_RANGE,
      params: [44],
    },
    areaEffect({
      kind: 'poison',
      center: target,
      radius: 95,
      durationMs: 3100,
      damage: power(),
      onTick: (enemy) => slow(enemy, { percent: 50, ms: 900 }),
    }),
  ),

  ...orbAttack(5020, '星火', 104, 'star', 'lightning'),
  activeSkill(
    5022,
    {
      ...CAST_ANIMATION,
      name: '连锁闪电',
      description: '闪电击中至多4名敌人，各造成攻击{0}%的雷电伤害。',
      icon: 'high-voltage',
      cooldownMs: 7500,
      firstUseDelayMs: 2000,
      range: ORB_RANGE,
      params: [125],
    },
    showGroundEffect('thunderWave', target, 130),
    forEachTarget(enemies({ center: target, radius: 130, limit: 4 }), (enemy) =>
      hit(enemy, power(), { element: 'lightning' }),
    ),
  ),
  ultimateSkill(
    5023,
    {
      ...CAST_ANIMATION,
      name: '群星坠落',
      description: '5颗流星接连落在敌群中，每颗造成攻击{0}%的雷电伤害。',
      icon: 'shooting-star',
      cooldownMs: 16500,
      firstUseDelayMs: 6500,
      range: ORB_RANGE,
      params: [78],
      recoveryMs: 700,
    },
    repeat(
      5,
      sequence(
        selectTargets(enemies({ center: target, radius: 115, limit: 1, prefer: 'random' }), 'starTargets'),
        shoot({
          kind: 'star',
          fallsFromSky: true,
          scale: 2.2,
          target: `starTargets[0]||${target}`,
          onFlightEnd: (impactPoint) =>
            // With `prefer`, the hit effect is shown where the star lands, not at the role's target.
            forEachTarget(
              enemies({ center: impactPoint, radius: 90, limit: 4, prefer: 'nearest' }),
              (enemy) => hit(enemy, power(), { element: 'lightning' }),
            ),
        }),
        pause(130),
      ),
    ),
  ),

  ...orbAttack(5030, '狐火', 106, 'fire', 'fire'),
  activeSkill(
    5032,
    {
      ...CAST_ANIMATION,
      name: '点燃',
      description: '点燃至多4名敌人，造成攻击{0}%的火焰伤害，灼烧4秒，可叠加。',
      icon: 'fire',
      cooldownMs: 7000,
      firstUseDelayMs: 1500,
      range: ORB_RANGE,
      params: [95],
    },
    showGroundEffect('fireWave', target, 90),
    forEachTarget(enemies({ center: target, radius: 90, limit: 4 }), (enemy) =>
      sequence(hit(enemy, power(), { element: 'fire' }), burn(enemy, { percent: 14, ms: 4000, stacks: 3 })),
    ),
  ),
  ultimateSkill(
    5033,
    {
      ...CAST_ANIMATION,
      name: '九尾焚天',
      description: '九团狐火飞散，每团造成攻击{0}%的火焰伤害并留下火焰。',
      icon: 'volcano',
      cooldownMs: 17000,
      firstUseDelayMs: 6000,
      range: ORB_RANGE,
      params: [105, 26],
    },
    shoot({
      kind: 'fire',
      element: 'fire',
      damage: power(),
      count: 9,
      spread: 9,
      pierceCount: 1,
      radius: 14,
      maxDistance: 330,
      speed: 380,
      target,
    }),
    areaEffect({
      kind: 'fire',
      center: target,
      radius: 90,
      durationMs: 3100,
      damage: power(1),
      element: 'fire',
    }),
  ),

  ...orbAttack(5040, '雪团', 104, 'ice', 'ice'),
  activeSkill(
    5042,
    {
      ...CAST_ANIMATION,
      name: '祈雪',
      description: '治疗伤势最重的3名同伴，恢复攻击{0}%的生命。',
      icon: 'adhesive-bandage',
      cooldownMs: 7000,
      firstUseDelayMs: 2500,
      params: [190],
      requiredInjuredTarget: allies({ radius: 280 }),
    },
    forEachTarget(allies({ radius: 280, limit: 3, prefer: 'lowestHealth' }), (ally) => heal(ally, power())),
  ),
  ultimateSkill(
    5043,
    {
      ...CAST_ANIMATION,
      name: '瑞雪兆丰年',
      description: '雪花飘落，5秒内持续治疗周围同伴，并对敌群造成攻击{0}%的冰霜伤害。',
      icon: 'cloud-with-snow',
      cooldownMs: 17000,
      firstUseDelayMs: 5500,
      range: ORB_RANGE,
      params: [170],
    },
    forEachTarget(allies({ radius: 260, limit: 8 }), (ally) => healOverTime(ally, { percent: 26, ms: 5000 })),
    showGroundEffect('iceWave', target, 100),
    forEachTarget(enemies({ center: target, radius: 100, limit: 6 }), (enemy) =>
      sequence(hit(enemy, power(), { element: 'ice' }), slow(enemy, { percent: 40, ms: 3000 })),
    ),
  ),

  ...orbAttack(5050, '霜语', 110, 'ice', 'ice'),
  activeSkill(
    5052,
    {
      ...CAST_ANIMATION,
      name: '冰牢',
      description: '冻结至多3名敌人1.4秒，造成攻击{0}%的冰霜伤害。',
      icon: 'ice',
      cooldownMs: 7500,
      firstUseDelayMs: 1500,
      range: ORB_RANGE,
      params: [135],
    },
    showGroundEffect('iceWave', target, 85),
    forEachTarget(enemies({ center: target, radius: 85, limit: 3 }), (enemy) =>
      sequence(hit(enemy, power(), { element: 'ice' }), freeze(enemy, 1400)),
    ),
  ),
  ultimateSkill(
    5053,
    {
      ...CAST_ANIMATION,
      name: '永冬',
      description: '暴风雪笼罩敌阵3.5秒，每半秒造成攻击{0}%的冰霜伤害，减速60%，结束前冻结敌人。',
      icon: 'snowflake',
      cooldownMs: 18000,
      firstUseDelayMs: 5500,
      range: 260,
      params: [62],
    },
    areaEffect({
      kind: 'ice',
      center: target,
      radius: 115,
      durationMs: 3600,
      damage: power(),
      element: 'ice',
      onTick: (enemy) => slow(enemy, { percent: 60, ms: 900 }),
    }),
    areaEffect({
      center: target,
      radius: 115,
      delayMs: 2600,
      durationMs: 2700,
      onTick: (enemy) => freeze(enemy, 1000),
    }),
  ),

  ...orbAttack(5060, '星辉', 114, 'star', 'lightning'),
  activeSkill(
    5062,
    {
      ...CAST_ANIMATION,
      name: '天机',
      description: '周围同伴的攻速提高{0}%，持续5秒，并降下一道天雷。',
      icon: 'milky-way',
      cooldownMs: 9000,
      firstUseDelayMs: 1500,
      range: 260,
      params: [20, 170],
    },
    forEachTarget(allies({ radius: 220, limit: 8 }), (ally) =>
      changeAttributeByPercent(ally, 'atkSpeed', param(0), { ms: 5000, visibleEffect: 'boost' }),
    ),
    showGroundEffect('thunderWave', target, 70),
    forEachTarget(enemies({ center: target, radius: 70, limit: 3 }), (enemy) =>
      hit(enemy, power(1), { element: 'lightning' }),
    ),
  ),
  ultimateSkill(
    5063,
    {
      ...CAST_ANIMATION,
      name: '周天星斗大阵',
      description: '七轮天雷，每轮随机劈中4名敌人，造成攻击{0}%的雷电伤害。',
      icon: 'ringed-planet',
      cooldownMs: 18500,
      firstUseDelayMs: 5000,
      range: 280,
      params: [105],
      recoveryMs: 900,
    },
    repeat(
      7,
      sequence(
        forEachTarget(enemies({ center: target, radius: 160, limit: 4, prefer: 'random' }), (enemy) =>
          hit(enemy, power(), { element: 'lightning' }),
        ),
        pause(120),
      ),
    ),
  ),
  passiveSkill(
    6051,
    {
      name: '灵脉光环',
      description: '所有巫师的普攻和技能冷却缩短{0}%。',
      icon: 'glowing-star',
      params: [8],
      sharedWithCareer: HeroCareer.Sorcerer,
    },
    // Negative, because the attribute is the cooldown itself.
    changeAttributeByPercent(self, 'cdDesc', `-${param(0)}`, WHOLE_BATTLE),
  ),
  passiveSkill(
    6052,
    { name: '元素亲和', description: '自身造成的伤害提高{0}%。', icon: 'test-tube', params: [8] },
    addPercentagePoints(self, 'damageUp', param(0), WHOLE_BATTLE),
  ),
];
