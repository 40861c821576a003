// Riders break in: they charge through the front, strike what stands behind it, and don't stay.

import {
  add,
  aim,
  bleed,
  enemies,
  hit,
  onEach,
  param,
  power,
  push,
  raise,
  rushAt,
  self,
  shoot,
  silence,
  slow,
  stun,
} from '../actions';
import { chain, pause, times } from '../script';
import { attack, bigSkill, passive, type SkillDesign, smallSkill } from '../skill';

const CHARGE = { anim: 'charge', wind: 240, rest: 160 };
const lance = (id: number, name: string, percent = 102): SkillDesign[] =>
  attack(
    id,
    { ...CHARGE, name, des: '借马力刺击，造成攻击{0}%的伤害。', cd: 1050, range: 68, params: [percent] },
    hit(aim, power(), { seen: 'slash' }),
  );
/** The one furthest from the front: archers and sorcerers. */
const behind = (most = 1, reach = 300) => enemies({ around: reach, most, prefer: 'far', houses: false });

export const riders: SkillDesign[] = [
  smallSkill(
    6040,
    {
      ...CHARGE,
      wind: 120,
      name: '冲锋',
      des: '策马冲向敌人，撞开它并造成攻击{0}%的伤害。',
      icon: 'horse-racing',
      cd: 9000,
      first: 0,
      range: 230,
      params: [130],
    },
    rushAt(aim, 0, 520),
    hit(aim, power()),
    push(aim, 40),
  ),

  ...lance(4010, '小飞刺'),
  smallSkill(
    4012,
    {
      ...CHARGE,
      name: '钻空子',
      des: '溜到最远的敌人身边咬一口，造成攻击{0}%的伤害。',
      icon: 'mouse',
      cd: 7500,
      first: 2500,
      range: 280,
      params: [170],
    },
    onEach(behind(), (foe) => chain(rushAt(foe, 0, 620), hit(foe, power()))),
  ),
  bigSkill(
    4013,
    {
      ...CHARGE,
      name: '鼠窜连环',
      des: '在敌群里乱窜，3次对身边敌人造成攻击{0}%的伤害。',
      icon: 'cheese-wedge',
      cd: 16000,
      first: 6500,
      range: 120,
      params: [88],
      rest: 560,
    },
    times(
      3,
      chain(
        onEach(enemies({ around: 95, most: 4 }), (foe) => hit(foe, power(), { seen: 'slash' })),
        pause(170),
      ),
    ),
  ),

  ...lance(4020, '忠义剑', 104),
  smallSkill(
    4022,
    {
      ...CHARGE,
      name: '死咬不放',
      des: '造成攻击{0}%的伤害，使目标流血并减速40%。',
      icon: 'bone',
      cd: 7000,
      first: 2000,
      range: 75,
      params: [170],
    },
    hit(aim, power()),
    bleed(aim, 12, 4000),
    slow(aim, 40, 3000),
  ),
  bigSkill(
    4023,
    {
      ...CHARGE,
      name: '破阵冲锋',
      des: '贯穿敌阵，对沿途敌人造成攻击{0}%的伤害并击退。',
      icon: 'dashing-away',
      cd: 16000,
      first: 6000,
      range: 220,
      params: [230],
    },
    rushAt(aim, 50, 600),
    onEach(enemies({ ahead: [200, 80], most: 6 }), (foe) => hit(foe, power())),
    onEach(enemies({ around: 90, most: 5, houses: false }), (foe) => push(foe, 50)),
  ),

  ...lance(4030, '金甲枪', 106),
  smallSkill(
    4032,
    {
      ...CHARGE,
      name: '直取后排',
      des: '跃向最远的敌人，造成攻击{0}%的伤害并沉默2秒。',
      icon: 'paw-prints',
      cd: 8000,
      first: 1500,
      range: 300,
      params: [190],
    },
    onEach(behind(1, 330), (foe) =>
      chain(rushAt(foe, 0, 640), hit(foe, power(), { crit: 20 }), silence(foe, 2000)),
    ),
  ),
  bigSkill(
    4033,
    {
      ...CHARGE,
      name: '金光马踏',
      des: '战马人立而起，重踏地面，对周围敌人造成攻击{0}%的伤害并眩晕1秒。',
      icon: 'sparkles',
      cd: 16500,
      first: 6000,
      range: 95,
      params: [240],
    },
    onEach(enemies({ around: 110, most: 6 }), (foe) => chain(hit(foe, power()), stun(foe, 1000))),
  ),

  ...lance(4040, '夜行刀', 108),
  smallSkill(
    4042,
    {
      ...CHARGE,
      name: '夜影',
      des: '隐入夜色，闪避提高{0}%，移速提高40%，持续4秒。',
      icon: 'new-moon',
      cd: 9500,
      first: 1000,
      range: 260,
      params: [45],
    },
    add(self, 'addDodge', param(0), { ms: 4000 }),
    raise(self, 'moveSpeed', 40, { ms: 4000, seen: 'up' }),
    raise(self, 'atkSpeed', 25, { ms: 4000 }),
  ),
  bigSkill(
    4043,
    {
      ...CHARGE,
      name: '百鬼夜行',
      des: '接连斩击最虚弱的5名敌人，每次造成攻击{0}%的伤害。',
      icon: 'ghost',
      cd: 17000,
      first: 5500,
      range: 200,
      params: [225],
    },
    onEach(enemies({ around: 230, most: 5, prefer: 'hurt' }), (foe) =>
      hit(foe, power(), { crit: 25, seen: 'slash' }),
    ),
  ),

  ...lance(4050, '虎牙戟', 112),
  smallSkill(
    4052,
    {
      ...CHARGE,
      name: '虎跃',
      des: '跃入敌群，对落点周围敌人造成攻击{0}%的伤害。',
      icon: 'tiger',
      cd: 7500,
      first: 1000,
      range: 240,
      params: [200],
    },
    rushAt(aim, 0, 620),
    onEach(enemies({ at: aim, around: 85, most: 5 }), (foe) => hit(foe, power(), { seen: 'slash' })),
  ),
  bigSkill(
    4053,
    {
      ...CHARGE,
      name: '万军辟易',
      des: '大戟横扫，对大范围敌人造成攻击{0}%的伤害并击退，自身减伤30%，持续5秒。',
      icon: 'tornado',
      cd: 18000,
      first: 5500,
      range: 110,
      params: [330],
    },
    add(self, 'damageDown', 30, { ms: 5000, seen: 'shield' }),
    onEach(enemies({ around: 135, most: 8 }), (foe) => hit(foe, power(), { seen: 'slash' })),
    onEach(enemies({ around: 140, most: 8, houses: false }), (foe) => push(foe, 70)),
  ),

  ...lance(4060, '云雷枪', 116),
  smallSkill(
    4062,
    {
      ...CHARGE,
      name: '踏云',
      des: '踏云冲向最远的敌人，造成攻击{0}%的雷电伤害并眩晕0.8秒。',
      icon: 'cloud-with-lightning',
      cd: 7500,
      first: 800,
      range: 320,
      params: [230],
    },
    onEach(behind(1, 350), (foe) =>
      chain(rushAt(foe, 0, 680), hit(foe, power(), { element: 'thunder' }), stun(foe, 800)),
    ),
  ),
  bigSkill(
    4063,
    {
      ...CHARGE,
      name: '天马行空',
      des: '雷光四射，8道雷弹各造成攻击{0}%的雷电伤害，并提升自身攻击25%，持续6秒。',
      icon: 'high-voltage',
      cd: 18000,
      first: 5000,
      range: 130,
      params: [165],
    },
    shoot({
      look: 'star',
      damage: power(),
      element: 'thunder',
      count: 8,
      spread: 45,
      pierce: 1,
      reach: 260,
      radius: 20,
      speed: 420,
      at: aim,
    }),
    raise(self, 'atk', 25, { ms: 6000, seen: 'up' }),
  ),
  passive(
    6041,
    {
      name: '铁骑光环',
      des: '所有骑兵的移动速度提高{0}%，攻击提高6%。',
      icon: 'glowing-star',
      params: [12],
      sharedWith: '4',
    },
    raise(self, 'moveSpeed', param(0), { ms: 3600000 }),
    raise(self, 'atk', 6, { ms: 3600000 }),
  ),
  passive(
    6042,
    { name: '借势', des: '骑兵造成的伤害提高{0}%。', icon: 'racing-car', params: [8] },
    add(self, 'damageUp', param(0), { ms: 3600000 }),
  ),
];
