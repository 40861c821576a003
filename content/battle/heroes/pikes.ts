// Pikemen hit all enemies in a line, and keep others at a distance.

import { HeroCareer } from '../../../src/data/careers';
import {
  addPercentagePoints,
  areaEffect,
  bleed,
  burn,
  changeAttributeByPercent,
  dashTo,
  enemies,
  forEachTarget,
  freeze,
  hit,
  holdPosition,
  param,
  power,
  push,
  self,
  shoot,
  showGroundEffect,
  showThrust,
  slow,
  stun,
  target,
  WHOLE_BATTLE,
} from '../actions';
import { activeSkill, attack, passiveSkill, type Skill, ultimateSkill } from '../defineSkill';
import { pause, repeat, sequence } from '../script';

const THRUST_ANIMATION = { anim: 'thrust', windUpMs: 300, recoveryMs: 180 };
const nearbyEnemies = enemies({ radius: 70, limit: 4, includesHouses: false });

/** Basic attack on the target and the enemy behind it. */
const thrustAttack = (id: number, name: string, damagePercent = 95): Skill[] =>
  attack(
    id,
    {
      ...THRUST_ANIMATION,
      name,
      description: '长枪直刺，造成攻击{0}%的伤害，身后{1}名敌人受六成伤害。',
      cooldownMs: 1150,
      range: 108,
      params: [damagePercent, 1],
    },
    showThrust(115),
    hit(target, power()),
    forEachTarget(
      enemies({
        rectAhead: { length: 130, width: 46 },
        limit: param(1),
        includesHouses: false,
        excluded: target,
      }),
      (enemy) => hit(enemy, `${power()}*0.6`),
    ),
  );

export const pikeSkills: Skill[] = [
  activeSkill(
    6020,
    {
      ...THRUST_ANIMATION,
      name: '拒马',
      description: '拒马：枪杆横扫，把贴身的敌人推开并造成攻击{0}%的伤害。',
      icon: 'raised-hand',
      cooldownMs: 8000,
      firstUseDelayMs: 1500,
      params: [80],
      requiredTarget: nearbyEnemies,
    },
    forEachTarget(nearbyEnemies, (enemy) => sequence(hit(enemy, power()), push(enemy, 62))),
  ),

  ...thrustAttack(2010, '犁地枪'),
  activeSkill(
    2012,
    {
      ...THRUST_ANIMATION,
      name: '蛮牛顶撞',
      description: '低头猛顶，造成攻击{0}%的伤害并眩晕1秒。',
      icon: 'ox',
      cooldownMs: 8000,
      firstUseDelayMs: 3000,
      range: 100,
      params: [160],
    },
    hit(target, power()),
    stun(target, 1000),
  ),
  ultimateSkill(
    2013,
    {
      ...THRUST_ANIMATION,
      name: '秋收横扫',
      description: '长枪画个大圈，对周围敌人造成攻击{0}%的伤害。',
      icon: 'sheaf-of-rice',
      cooldownMs: 16000,
      firstUseDelayMs: 7000,
      range: 110,
      params: [220],
    },
    showGroundEffect('whirl', self, 125),
    forEachTarget(enemies({ radius: 125, limit: 6 }), (enemy) =>
      hit(enemy, power(), { visibleEffect: 'slash' }),
    ),
  ),

  ...thrustAttack(2020, '守山枪'),
  activeSkill(
    2022,
    {
      ...THRUST_ANIMATION,
      name: '山门不开',
      description: '站在原地反击5秒，自身受到的伤害降低{0}%。',
      icon: 'mountain',
      cooldownMs: 9500,
      firstUseDelayMs: 2000,
      range: 110,
      params: [30],
    },
    addPercentagePoints(self, 'damageDown', param(0), { ms: 5000, visibleEffect: 'guard' }),
    changeAttributeByPercent(self, 'atkSpeed', 20, { ms: 5000 }),
    holdPosition(5000),
  ),
  ultimateSkill(
    2023,
    {
      ...THRUST_ANIMATION,
      name: '崩山突',
      description: '一枪把整排敌人顶出去，造成攻击{0}%的伤害并击退。',
      icon: 'rock',
      cooldownMs: 16000,
      firstUseDelayMs: 6500,
      range: 120,
      params: [240],
    },
    showThrust(160),
    forEachTarget(enemies({ rectAhead: { length: 160, width: 90 }, limit: 6 }), (enemy) =>
      hit(enemy, power()),
    ),
    forEachTarget(
      enemies({ rectAhead: { length: 165, width: 90 }, limit: 6, includesHouses: false }),
      (enemy) => push(enemy, 90),
    ),
  ),

  ...thrustAttack(2030, '竹影刺', 98),
  activeSkill(
    2032,
    {
      ...THRUST_ANIMATION,
      name: '一串三',
      description: '竹枪贯穿一路3名敌人，造成攻击{0}%的伤害并流血。',
      icon: 'dango',
      cooldownMs: 7500,
      firstUseDelayMs: 2500,
      range: 190,
      params: [140],
    },
    shoot({
      kind: 'lance',
      damage: power(),
      pierceCount: 2,
      radius: 14,
      maxDistance: 270,
      speed: 520,
      onHit: (enemy) => bleed(enemy, { percent: 12, ms: 3000 }),
    }),
  ),
  ultimateSkill(
    2033,
    {
      ...THRUST_ANIMATION,
      name: '竹林迷阵',
      description: '连刺五枪，每枪对前方敌人造成攻击{0}%的伤害。',
      icon: 'pine-decoration',
      cooldownMs: 17000,
      firstUseDelayMs: 6500,
      range: 120,
      params: [72],
      recoveryMs: 620,
    },
    repeat(
      5,
      sequence(
        showThrust(145),
        forEachTarget(enemies({ rectAhead: { length: 145, width: 70 }, limit: 5 }), (enemy) =>
          hit(enemy, power()),
        ),
        pause(110),
      ),
    ),
  ),

  ...thrustAttack(2040, '寒铁枪', 100),
  activeSkill(
    2042,
    {
      ...THRUST_ANIMATION,
      name: '冰棱',
      description: '枪尖带霜，对一线敌人造成攻击{0}%的冰霜伤害并减速45%。',
      icon: 'ice',
      cooldownMs: 7500,
      firstUseDelayMs: 2000,
      range: 125,
      params: [150],
    },
    showThrust(150),
    forEachTarget(enemies({ rectAhead: { length: 150, width: 60 }, limit: 4 }), (enemy) =>
      sequence(hit(enemy, power(), { element: 'ice' }), slow(enemy, { percent: 45, ms: 3000 })),
    ),
  ),
  ultimateSkill(
    2043,
    {
      ...THRUST_ANIMATION,
      name: '霜原封锁',
      description: '插枪入地，冻结周围敌人1.6秒并造成攻击{0}%的冰霜伤害。',
      icon: 'snowflake',
      cooldownMs: 17500,
      firstUseDelayMs: 6000,
      range: 120,
      params: [250],
    },
    showGroundEffect('iceWave', self, 140),
    forEachTarget(enemies({ radius: 140, limit: 6 }), (enemy) =>
      sequence(hit(enemy, power(), { element: 'ice' }), freeze(enemy, 1600)),
    ),
  ),

  ...thrustAttack(2050, '炎獒枪', 105),
  activeSkill(
    2052,
    {
      ...THRUST_ANIMATION,
      name: '燎原一点',
      description: '枪尖点火，造成攻击{0}%的火焰伤害并灼烧4秒。',
      icon: 'fire',
      cooldownMs: 7000,
      firstUseDelayMs: 2000,
      range: 125,
      params: [190],
    },
    showThrust(150),
    forEachTarget(enemies({ rectAhead: { length: 150, width: 50 }, limit: 3 }), (enemy) =>
      sequence(hit(enemy, power(), { element: 'fire' }), burn(enemy, { percent: 14, ms: 4000, stacks: 2 })),
    ),
  ),
  ultimateSkill(
    2053,
    {
      ...THRUST_ANIMATION,
      name: '风火枪阵',
      description: '枪影成阵，对前方敌人连续4次造成攻击{0}%的火焰伤害，并留下火海。',
      icon: 'volcano',
      cooldownMs: 18000,
      firstUseDelayMs: 6000,
      range: 130,
      params: [95, 24],
      recoveryMs: 620,
    },
    areaEffect({
      kind: 'fire',
      center: target,
      radius: 80,
      durationMs: 3000,
      damage: power(1),
      element: 'fire',
    }),
    repeat(
      4,
      sequence(
        showThrust(165),
        forEachTarget(enemies({ rectAhead: { length: 165, width: 90 }, limit: 6 }), (enemy) =>
          hit(enemy, power(), { element: 'fire', visibleEffect: 'hit' }),
        ),
        pause(130),
      ),
    ),
  ),

  ...thrustAttack(2060, '龙牙刺', 110),
  activeSkill(
    2062,
    {
      ...THRUST_ANIMATION,
      name: '龙跃',
      description: '纵身跃向敌人，落地造成攻击{0}%的雷电伤害。',
      icon: 'high-voltage',
      cooldownMs: 7500,
      firstUseDelayMs: 1500,
      range: 210,
      params: [220],
    },
    dashTo(target, { speed: 620 }),
    forEachTarget(enemies({ center: target, radius: 80, limit: 4 }), (enemy) =>
      hit(enemy, power(), { element: 'lightning' }),
    ),
  ),
  ultimateSkill(
    2063,
    {
      ...THRUST_ANIMATION,
      name: '神龙破阵',
      description: '龙形枪气贯穿全场，对一路敌人造成攻击{0}%的雷电伤害并眩晕1秒。',
      icon: 'dragon',
      cooldownMs: 18000,
      firstUseDelayMs: 5500,
      range: 240,
      params: [340],
    },
    shoot({
      kind: 'bolt',
      damage: power(),
      element: 'lightning',
      pierceCount: -1,
      radius: 34,
      speed: 560,
      scale: 2,
      onHit: (enemy) => stun(enemy, 1000),
    }),
  ),
  passiveSkill(
    6021,
    {
      name: '枪阵光环',
      description: '所有枪兵受到的伤害降低{0}%。',
      icon: 'glowing-star',
      params: [8],
      sharedWithCareer: HeroCareer.Pike,
    },
    addPercentagePoints(self, 'damageDown', param(0), WHOLE_BATTLE),
  ),
];
