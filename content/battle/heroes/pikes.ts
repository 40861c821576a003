// Pikes hit all enemies in a line, and keep others at a distance.

import {
  addToAttribute,
  bleed,
  burn,
  enemies,
  forEachTarget,
  freeze,
  hit,
  holdPosition,
  param,
  power,
  push,
  raiseAttribute,
  rushAt,
  self,
  shoot,
  showAreaEffect,
  showThrust,
  slow,
  stun,
  target,
  WHOLE_BATTLE,
  zone,
} from '../actions';
import { chain, pause, times } from '../script';
import { attack, bigSkill, passive, type SkillDesign, smallSkill } from '../skill';

const THRUST = { anim: 'thrust', windUp: 300, recovery: 180 };
const closeEnemies = enemies({ radius: 70, limit: 4, includesHouses: false });

/** Basic attack on the target and the enemy behind it. */
const thrustAttack = (id: number, name: string, percent = 95): SkillDesign[] =>
  attack(
    id,
    {
      ...THRUST,
      name,
      des: '长枪直刺，造成攻击{0}%的伤害，身后{1}名敌人受六成伤害。',
      cd: 1150,
      range: 108,
      params: [percent, 1],
    },
    showThrust(115),
    hit(target, power()),
    forEachTarget(
      { ...enemies({ rectAhead: [130, 46] }), limit: param(1), excluded: target, includesHouses: false },
      (enemy) => hit(enemy, `${power()}*0.6`),
    ),
  );

export const pikes: SkillDesign[] = [
  smallSkill(
    6020,
    {
      ...THRUST,
      name: '拒马',
      des: '拒马：枪杆横扫，把贴身的敌人推开并造成攻击{0}%的伤害。',
      icon: 'raised-hand',
      cd: 8000,
      firstUseDelay: 1500,
      params: [80],
      needsTarget: closeEnemies,
    },
    forEachTarget(closeEnemies, (enemy) => chain(hit(enemy, power()), push(enemy, 62))),
  ),

  ...thrustAttack(2010, '犁地枪'),
  smallSkill(
    2012,
    {
      ...THRUST,
      name: '蛮牛顶撞',
      des: '低头猛顶，造成攻击{0}%的伤害并眩晕1秒。',
      icon: 'ox',
      cd: 8000,
      firstUseDelay: 3000,
      range: 100,
      params: [160],
    },
    hit(target, power()),
    stun(target, 1000),
  ),
  bigSkill(
    2013,
    {
      ...THRUST,
      name: '秋收横扫',
      des: '长枪画个大圈，对周围敌人造成攻击{0}%的伤害。',
      icon: 'sheaf-of-rice',
      cd: 16000,
      firstUseDelay: 7000,
      range: 110,
      params: [220],
    },
    showAreaEffect('whirl', self, 125),
    forEachTarget(enemies({ radius: 125, limit: 6 }), (enemy) =>
      hit(enemy, power(), { visibleEffect: 'slash' }),
    ),
  ),

  ...thrustAttack(2020, '守山枪'),
  smallSkill(
    2022,
    {
      ...THRUST,
      name: '山门不开',
      des: '自身受到的伤害降低{0}%，持续5秒，并嘲笑着站在原地反击。',
      icon: 'mountain',
      cd: 9500,
      firstUseDelay: 2000,
      range: 110,
      params: [30],
    },
    addToAttribute(self, 'damageDown', param(0), { ms: 5000, visibleEffect: 'guard' }),
    raiseAttribute(self, 'atkSpeed', 20, { ms: 5000 }),
    holdPosition(5000),
  ),
  bigSkill(
    2023,
    {
      ...THRUST,
      name: '崩山突',
      des: '一枪把整排敌人顶出去，造成攻击{0}%的伤害并击退。',
      icon: 'rock',
      cd: 16000,
      firstUseDelay: 6500,
      range: 120,
      params: [240],
    },
    showThrust(160),
    forEachTarget(enemies({ rectAhead: [160, 90], limit: 6 }), (enemy) => hit(enemy, power())),
    forEachTarget({ ...enemies({ rectAhead: [165, 90], limit: 6 }), includesHouses: false }, (enemy) =>
      push(enemy, 90),
    ),
  ),

  ...thrustAttack(2030, '竹影刺', 98),
  smallSkill(
    2032,
    {
      ...THRUST,
      name: '一串三',
      des: '竹枪贯穿一路3名敌人，造成攻击{0}%的伤害并流血。',
      icon: 'dango',
      cd: 7500,
      firstUseDelay: 2500,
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
  bigSkill(
    2033,
    {
      ...THRUST,
      name: '竹林迷阵',
      des: '连刺五枪，每枪对前方敌人造成攻击{0}%的伤害。',
      icon: 'pine-decoration',
      cd: 17000,
      firstUseDelay: 6500,
      range: 120,
      params: [72],
      recovery: 620,
    },
    times(
      5,
      chain(
        showThrust(145),
        forEachTarget(enemies({ rectAhead: [145, 70], limit: 5 }), (enemy) => hit(enemy, power())),
        pause(110),
      ),
    ),
  ),

  ...thrustAttack(2040, '寒铁枪', 100),
  smallSkill(
    2042,
    {
      ...THRUST,
      name: '冰棱',
      des: '枪尖带霜，对一线敌人造成攻击{0}%的冰霜伤害并减速45%。',
      icon: 'ice',
      cd: 7500,
      firstUseDelay: 2000,
      range: 125,
      params: [150],
    },
    showThrust(150),
    forEachTarget(enemies({ rectAhead: [150, 60], limit: 4 }), (enemy) =>
      chain(hit(enemy, power(), { element: 'ice' }), slow(enemy, { percent: 45, ms: 3000 })),
    ),
  ),
  bigSkill(
    2043,
    {
      ...THRUST,
      name: '霜原封锁',
      des: '插枪入地，冻结周围敌人1.6秒并造成攻击{0}%的冰霜伤害。',
      icon: 'snowflake',
      cd: 17500,
      firstUseDelay: 6000,
      range: 120,
      params: [250],
    },
    showAreaEffect('iceWave', self, 140),
    forEachTarget(enemies({ radius: 140, limit: 6 }), (enemy) =>
      chain(hit(enemy, power(), { element: 'ice' }), freeze(enemy, 1600)),
    ),
  ),

  ...thrustAttack(2050, '炎獒枪', 105),
  smallSkill(
    2052,
    {
      ...THRUST,
      name: '燎原一点',
      des: '枪尖点火，造成攻击{0}%的火焰伤害并灼烧4秒。',
      icon: 'fire',
      cd: 7000,
      firstUseDelay: 2000,
      range: 125,
      params: [190],
    },
    showThrust(150),
    forEachTarget(enemies({ rectAhead: [150, 50], limit: 3 }), (enemy) =>
      chain(hit(enemy, power(), { element: 'fire' }), burn(enemy, { percent: 14, ms: 4000, stacks: 2 })),
    ),
  ),
  bigSkill(
    2053,
    {
      ...THRUST,
      name: '风火枪阵',
      des: '枪影成阵，对前方敌人连续4次造成攻击{0}%的火焰伤害，并留下火海。',
      icon: 'volcano',
      cd: 18000,
      firstUseDelay: 6000,
      range: 130,
      params: [95, 24],
      recovery: 620,
    },
    zone({ kind: 'fire', center: target, radius: 80, ms: 3000, damage: power(1), element: 'fire' }),
    times(
      4,
      chain(
        showThrust(165),
        forEachTarget(enemies({ rectAhead: [165, 90], limit: 6 }), (enemy) =>
          hit(enemy, power(), { element: 'fire', visibleEffect: 'hit' }),
        ),
        pause(130),
      ),
    ),
  ),

  ...thrustAttack(2060, '龙牙刺', 110),
  smallSkill(
    2062,
    {
      ...THRUST,
      name: '龙跃',
      des: '纵身跃向敌人，落地造成攻击{0}%的雷电伤害。',
      icon: 'high-voltage',
      cd: 7500,
      firstUseDelay: 1500,
      range: 210,
      params: [220],
    },
    rushAt(target, { speed: 620 }),
    forEachTarget(enemies({ center: target, radius: 80, limit: 4 }), (enemy) =>
      hit(enemy, power(), { element: 'thunder' }),
    ),
  ),
  bigSkill(
    2063,
    {
      ...THRUST,
      name: '神龙破阵',
      des: '龙形枪气贯穿全场，对一路敌人造成攻击{0}%的雷电伤害并眩晕1秒。',
      icon: 'dragon',
      cd: 18000,
      firstUseDelay: 5500,
      range: 240,
      params: [340],
    },
    shoot({
      kind: 'bolt',
      damage: power(),
      element: 'thunder',
      pierceCount: -1,
      radius: 34,
      speed: 560,
      scale: 2,
      onHit: (enemy) => stun(enemy, 1000),
    }),
  ),
  passive(
    6021,
    {
      name: '枪阵光环',
      des: '所有枪兵受到的伤害降低{0}%。',
      icon: 'glowing-star',
      params: [8],
      sharedWithCareer: '2',
    },
    addToAttribute(self, 'damageDown', param(0), WHOLE_BATTLE),
  ),
];
