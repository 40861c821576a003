// Riders charge through the front row, attack the roles behind it, and leave again.

import { HeroCareer } from '../../../src/data/careers';
import {
  addPercentagePoints,
  bleed,
  changeAttributeByPercent,
  dashTo,
  enemies,
  forEachTarget,
  hit,
  param,
  power,
  push,
  retarget,
  selectTargets,
  self,
  shoot,
  showEffect,
  showGroundEffect,
  showThrust,
  silence,
  slow,
  stun,
  target,
  WHOLE_BATTLE,
} from '../actions';
import { activeSkill, attack, passiveSkill, type Skill, ultimateSkill } from '../defineSkill';
import { forEachIn, pause, repeat, sequence } from '../script';

const CHARGE_ANIMATION = { anim: 'charge', windUpMs: 240, recoveryMs: 160 };
/** Basic attack with a lance. */
const lanceAttack = (id: number, name: string, damagePercent = 102): Skill[] =>
  attack(
    id,
    {
      ...CHARGE_ANIMATION,
      name,
      description: '借马力刺击，造成攻击{0}%的伤害。',
      cooldownMs: 1050,
      range: 68,
      params: [damagePercent],
    },
    showThrust(82),
    hit(target, power()),
  );
/** Makes the farthest enemy the target, usually an archer or a sorcerer. */
const targetFarthest = (radius: number) =>
  retarget(enemies({ radius, prefer: 'farthest', includesHouses: false }));

export const cavalrySkills: Skill[] = [
  activeSkill(
    6040,
    {
      ...CHARGE_ANIMATION,
      windUpMs: 120,
      name: '冲锋',
      description: '冲锋：策马冲向敌人，撞开它并造成攻击{0}%的伤害。',
      icon: 'horse-racing',
      cooldownMs: 9000,
      firstUseDelayMs: 0,
      range: 230,
      // Damage in percent, and number of enemies.
      params: [130, 1],
    },
    dashTo(target, { speed: 520 }),
    forEachTarget(enemies({ center: target, radius: 70, limit: param(1) }), (enemy) => hit(enemy, power())),
    push(target, 40),
  ),

  ...lanceAttack(4010, '小飞刺'),
  activeSkill(
    4012,
    {
      ...CHARGE_ANIMATION,
      name: '钻空子',
      description: '溜到最远的敌人身边咬一口，造成攻击{0}%的伤害。',
      icon: 'mouse',
      cooldownMs: 7500,
      firstUseDelayMs: 2500,
      range: 280,
      params: [170],
    },
    targetFarthest(300),
    dashTo(target, { speed: 620 }),
    hit(target, power()),
  ),
  ultimateSkill(
    4013,
    {
      ...CHARGE_ANIMATION,
      name: '鼠窜连环',
      description: '在敌群里乱窜，对身边敌人造成3次攻击{0}%的伤害。',
      icon: 'cheese-wedge',
      cooldownMs: 16000,
      firstUseDelayMs: 6500,
      range: 90,
      params: [88],
      recoveryMs: 560,
    },
    repeat(
      3,
      sequence(
        showGroundEffect('whirl', self, 95),
        forEachTarget(enemies({ radius: 95, limit: 4 }), (enemy) =>
          hit(enemy, power(), { visibleEffect: 'slash' }),
        ),
        pause(170),
      ),
    ),
  ),

  ...lanceAttack(4020, '忠义剑', 104),
  activeSkill(
    4022,
    {
      ...CHARGE_ANIMATION,
      name: '死咬不放',
      description: '造成攻击{0}%的伤害，使目标流血并减速40%。',
      icon: 'bone',
      cooldownMs: 7000,
      firstUseDelayMs: 2000,
      range: 75,
      params: [170],
    },
    hit(target, power()),
    bleed(target, { percent: 12, ms: 4000 }),
    slow(target, { percent: 40, ms: 3000 }),
  ),
  ultimateSkill(
    4023,
    {
      ...CHARGE_ANIMATION,
      name: '破阵冲锋',
      description: '贯穿敌阵，对沿途敌人造成攻击{0}%的伤害并击退。',
      icon: 'dashing-away',
      cooldownMs: 16000,
      firstUseDelayMs: 6000,
      range: 220,
      params: [230],
    },
    selectTargets(enemies({ rectAhead: { length: 300, width: 90 }, limit: 6 }), 'hitRoles'),
    dashTo(target, { overshoot: 70, speed: 600 }),
    forEachIn('hitRoles', (enemy) => sequence(hit(enemy, power()), push(enemy, 50))),
  ),

  ...lanceAttack(4030, '金甲枪', 106),
  activeSkill(
    4032,
    {
      ...CHARGE_ANIMATION,
      name: '直取后排',
      description: '跃向最远的敌人，造成攻击{0}%的伤害并沉默2秒。',
      icon: 'paw-prints',
      cooldownMs: 8000,
      firstUseDelayMs: 1500,
      range: 300,
      params: [190],
    },
    targetFarthest(330),
    dashTo(target, { speed: 640 }),
    hit(target, power(), { critBonus: 20 }),
    silence(target, 2000),
  ),
  ultimateSkill(
    4033,
    {
      ...CHARGE_ANIMATION,
      name: '金光马踏',
      description: '战马人立而起，重踏地面，对周围敌人造成攻击{0}%的伤害并眩晕1秒。',
      icon: 'sparkles',
      cooldownMs: 16500,
      firstUseDelayMs: 6000,
      range: 95,
      params: [240],
    },
    showGroundEffect('slam', self, 110),
    forEachTarget(enemies({ radius: 110, limit: 6 }), (enemy) =>
      sequence(hit(enemy, power()), stun(enemy, 1000)),
    ),
  ),

  ...lanceAttack(4040, '夜行刀', 108),
  activeSkill(
    4042,
    {
      ...CHARGE_ANIMATION,
      name: '夜影',
      description: '隐入夜色，闪避提高{0}%，移速提高40%，持续4秒。',
      icon: 'new-moon',
      cooldownMs: 9500,
      firstUseDelayMs: 1000,
      range: 260,
      params: [45],
    },
    addPercentagePoints(self, 'addDodge', param(0), { ms: 4000 }),
    changeAttributeByPercent(self, 'moveSpeed', 40, { ms: 4000, visibleEffect: 'boost' }),
    changeAttributeByPercent(self, 'atkSpeed', 25, { ms: 4000 }),
  ),
  ultimateSkill(
    4043,
    {
      ...CHARGE_ANIMATION,
      name: '百鬼夜行',
      description: '接连斩击最虚弱的5名敌人，每次造成攻击{0}%的伤害。',
      icon: 'ghost',
      cooldownMs: 17000,
      firstUseDelayMs: 5500,
      range: 200,
      params: [225],
      recoveryMs: 620,
    },
    forEachTarget(enemies({ radius: 230, limit: 5, prefer: 'lowestHealth' }), (enemy) =>
      sequence(
        hit(enemy, power(), { critBonus: 25, visibleEffect: '' }),
        showEffect('slash', enemy),
        showEffect('shadow', enemy),
        pause(110),
      ),
    ),
  ),

  ...lanceAttack(4050, '虎牙戟', 112),
  activeSkill(
    4052,
    {
      ...CHARGE_ANIMATION,
      name: '虎跃',
      description: '跃入敌群，对落点周围敌人造成攻击{0}%的伤害。',
      icon: 'tiger',
      cooldownMs: 7500,
      firstUseDelayMs: 1000,
      range: 240,
      params: [200],
    },
    dashTo(target, { speed: 620 }),
    showGroundEffect('slam', target, 85),
    forEachTarget(enemies({ center: target, radius: 85, limit: 5 }), (enemy) =>
      hit(enemy, power(), { visibleEffect: 'slash' }),
    ),
  ),
  ultimateSkill(
    4053,
    {
      ...CHARGE_ANIMATION,
      name: '万军辟易',
      description: '大戟横扫，对大范围敌人造成攻击{0}%的伤害并击退，自身减伤30%，持续5秒。',
      icon: 'tornado',
      cooldownMs: 18000,
      firstUseDelayMs: 5500,
      range: 110,
      params: [330],
    },
    addPercentagePoints(self, 'damageDown', 30, { ms: 5000, visibleEffect: 'guard' }),
    showGroundEffect('whirl', self, 135),
    forEachTarget(enemies({ radius: 135, limit: 8 }), (enemy) =>
      hit(enemy, power(), { visibleEffect: 'slash' }),
    ),
    forEachTarget(enemies({ radius: 140, limit: 8, includesHouses: false }), (enemy) => push(enemy, 70)),
  ),

  ...lanceAttack(4060, '云雷枪', 116),
  activeSkill(
    4062,
    {
      ...CHARGE_ANIMATION,
      name: '踏云',
      description: '踏云冲向最远的敌人，造成攻击{0}%的雷电伤害并眩晕0.8秒。',
      icon: 'cloud-with-lightning',
      cooldownMs: 7500,
      firstUseDelayMs: 800,
      range: 320,
      params: [230],
    },
    targetFarthest(350),
    dashTo(target, { speed: 680 }),
    hit(target, power(), { element: 'lightning' }),
    stun(target, 800),
  ),
  ultimateSkill(
    4063,
    {
      ...CHARGE_ANIMATION,
      name: '天马行空',
      description: '雷光四射，9道雷弹各造成攻击{0}%的雷电伤害，并提升自身攻击25%，持续6秒。',
      icon: 'high-voltage',
      cooldownMs: 18000,
      firstUseDelayMs: 5000,
      range: 130,
      params: [165],
    },
    shoot({
      kind: 'thunder',
      damage: power(),
      element: 'lightning',
      // An odd number, so that one of the shots flies straight at the target.
      count: 9,
      spread: 40,
      pierceCount: 1,
      maxDistance: 260,
      radius: 20,
      speed: 420,
      target,
    }),
    changeAttributeByPercent(self, 'atk', 25, { ms: 6000, visibleEffect: 'boost' }),
  ),
  passiveSkill(
    6041,
    {
      name: '铁骑光环',
      description: '所有骑兵的移速提高{0}%，攻击提高6%。',
      icon: 'glowing-star',
      params: [12],
      sharedWithCareer: HeroCareer.Cavalry,
    },
    changeAttributeByPercent(self, 'moveSpeed', param(0), WHOLE_BATTLE),
    changeAttributeByPercent(self, 'atk', 6, WHOLE_BATTLE),
  ),
  passiveSkill(
    6042,
    { name: '借势', description: '自身造成的伤害提高{0}%。', icon: 'racing-car', params: [8] },
    addPercentagePoints(self, 'damageUp', param(0), WHOLE_BATTLE),
  ),
];
