// Skills that the cards of a level bring: for every career a new skill, a better attack, a lasting strength and a
// combination with another career. The last ones are for the monsters of the tower.

import {
  add,
  aim,
  burn,
  enemies,
  grown,
  hit,
  lunge,
  mend,
  onEach,
  param,
  power,
  raise,
  rushAt,
  self,
  shoot,
  slow,
  stun,
  sweep,
  zone,
} from './actions';
import { chain, type Step, whenever } from './script';
import { attack, passive, type SkillDesign, smallSkill } from './skill';

const LONG = { ms: 3600000 };
const SLASH = { anim: 'slash', wind: 260, rest: 160 };
const THRUST = { anim: 'thrust', wind: 300, rest: 180 };
const SHOOT = { anim: 'shoot', wind: 320, rest: 160 };
const CHARGE = { anim: 'charge', wind: 240, rest: 160 };
const CAST = { anim: 'cast', wind: 380, rest: 200 };

/** Whenever this fighter's own attack has struck somebody, also a house. */
const onOwnHit = (then: (foe: string) => Step, more = ''): Step =>
  whenever(
    'RE_roleDamage',
    `_eventData_.sourceRole==_sourceRole_&&_eventData_.skillInfo&&_eventData_.skillInfo.skillType<=1${more}`,
    then('_eventData_.targetRole'),
  );

export const cardSkills: SkillDesign[] = [
  smallSkill(
    7101,
    {
      ...SLASH,
      name: '剑轮',
      des: '旋转剑刃，对周围敌人造成攻击{0}%的伤害。',
      icon: 'cyclone',
      cd: 7000,
      first: 1000,
      range: 80,
      params: [260],
    },
    sweep('whirl', self, 92),
    onEach(enemies({ around: 92, most: 5 }), (foe) => hit(foe, power(), { seen: 'slash' })),
  ),
  attack(
    7102,
    {
      ...SLASH,
      name: '剑气斩',
      des: '剑气造成攻击{0}%的伤害，波及1名敌人。',
      cd: 1000,
      range: 66,
      params: [160, 1],
    },
    hit(aim, power(), { seen: 'slash' }),
    onEach({ ...enemies({ ahead: [150, 60], most: param(1), houses: false }), except: aim }, (foe) =>
      hit(foe, `${power()}*0.5`),
    ),
  )[0],
  passive(
    7103,
    { name: '不动如山', des: '受到的伤害降低{0}%，并持续恢复生命。', icon: 'mountain', params: [25] },
    add(self, 'damageDown', param(0), LONG),
    mend(self, 8, LONG.ms, ''),
  ),
  passive(
    7104,
    { name: '烈焰剑', des: '剑士的普通攻击点燃敌人3秒。', icon: 'fire' },
    onOwnHit((foe) => burn(foe, 16, 3000, 2)),
  ),

  smallSkill(
    7201,
    {
      ...THRUST,
      name: '龙卷枪',
      des: '枪势如龙卷，对一线敌人造成攻击{0}%的伤害并减速。',
      icon: 'tornado',
      cd: 7000,
      first: 1000,
      range: 125,
      params: [260],
    },
    lunge(170),
    onEach(enemies({ ahead: [170, 60], most: 5 }), (foe) => chain(hit(foe, power()), slow(foe, 35, 2000))),
  ),
  attack(
    7202,
    {
      ...THRUST,
      name: '连环刺',
      des: '连刺造成攻击{0}%的伤害，刺中身后2名敌人。',
      cd: 1100,
      range: 118,
      params: [145, 2],
    },
    lunge(150),
    hit(aim, power()),
    onEach({ ...enemies({ ahead: [160, 52], most: param(1), houses: false }), except: aim }, (foe) =>
      hit(foe, `${power()}*0.7`),
    ),
  )[0],
  passive(
    7203,
    { name: '重甲', des: '枪兵受到的伤害降低{0}%。', icon: 'shield', params: [25] },
    add(self, 'damageDown', param(0), LONG),
  ),
  passive(
    7204,
    { name: '雷枪', des: '枪兵的普通攻击有雷光，使敌人减速50%。', icon: 'high-voltage' },
    onOwnHit((foe) => slow(foe, 50, 2000)),
  ),

  smallSkill(
    7301,
    {
      ...SHOOT,
      name: '箭雨',
      des: '箭雨覆盖一片敌人，2秒内每半秒造成攻击{0}%的伤害。',
      icon: 'cloud-with-rain',
      cd: 8000,
      first: 1000,
      range: 270,
      params: [80],
    },
    zone({ look: 'arrows', at: aim, radius: 75, ms: 2100, damage: power() }),
  ),
  attack(
    7302,
    {
      ...SHOOT,
      name: '双矢',
      des: '同时射出{1}支箭，每支造成攻击{0}%的伤害。',
      cd: 1200,
      range: 275,
      params: [85, 2],
    },
    shoot({
      look: 'arrow',
      damage: power(),
      speed: 560,
      count: param(1),
      spread: 7,
      radius: 10,
      pierce: 0,
      reach: 380,
      at: aim,
    }),
  )[0],
  passive(
    7303,
    { name: '猎心', des: '弓兵的暴击率提高{0}%。', icon: 'bullseye', params: [30] },
    add(self, 'addCrit', param(0), LONG),
  ),
  passive(
    7304,
    { name: '火矢', des: '弓兵的箭点燃敌人3秒。', icon: 'fire' },
    onOwnHit((foe) => burn(foe, 16, 3000, 2)),
  ),

  smallSkill(
    7401,
    {
      ...CHARGE,
      name: '马踏连营',
      des: '跃向敌人，对落点周围造成攻击{0}%的伤害。',
      icon: 'horse',
      cd: 7500,
      first: 500,
      range: 210,
      params: [240],
    },
    rushAt(aim, 0, 560),
    onEach(enemies({ at: aim, around: 75, most: 4 }), (foe) => hit(foe, power())),
  ),
  attack(
    7402,
    {
      ...CHARGE,
      name: '回马枪',
      des: '造成攻击{0}%的伤害，回身再刺中1名敌人。',
      cd: 1000,
      range: 72,
      params: [165, 1],
    },
    lunge(85),
    hit(aim, power()),
    onEach({ ...enemies({ around: 90, most: param(1), houses: false }), except: aim }, (foe) =>
      hit(foe, `${power()}*0.5`),
    ),
  )[0],
  passive(
    7403,
    { name: '疾风', des: '骑兵的攻速提高{0}%，移速提高15%。', icon: 'dashing-away', params: [30] },
    raise(self, 'atkSpeed', param(0), LONG),
    raise(self, 'moveSpeed', 15, LONG),
  ),
  passive(
    7404,
    { name: '破甲', des: '骑兵的普通攻击使敌人多受20%的伤害，持续3秒。', icon: 'hammer' },
    onOwnHit((foe) => add(foe, 'damageDown', -20, { ms: 3000, bad: true })),
  ),

  smallSkill(
    7501,
    {
      ...CAST,
      name: '陨火',
      des: '火球砸落，对一片敌人造成攻击{0}%的火焰伤害并灼烧。',
      icon: 'comet',
      cd: 8000,
      first: 1000,
      range: 235,
      params: [260],
    },
    shoot({
      look: 'fire',
      falls: true,
      scale: 2,
      at: aim,
      onEnd: (place) =>
        chain(
          sweep('fireWave', aim, 85),
          onEach(enemies({ at: place, around: 85, most: 5 }), (foe) =>
            chain(hit(foe, power(), { element: 'fire' }), burn(foe, 9, 3000)),
          ),
        ),
    }),
  ),
  attack(
    7502,
    {
      ...CAST,
      name: '巨型法球',
      des: '法球造成攻击{0}%的伤害，溅射旁边3名敌人。',
      cd: 1500,
      range: 240,
      params: [150, 3],
    },
    shoot({
      look: 'shadow',
      scale: 1.6,
      damage: power(),
      speed: 400,
      at: aim,
      onHit: (foe) =>
        onEach({ ...enemies({ at: foe, around: 75, most: param(1), houses: false }), except: foe }, (one) =>
          hit(one, `${power()}*0.6`, { sure: true }),
        ),
    }),
  )[0],
  passive(
    7503,
    { name: '聚灵', des: '巫师的技能冷却缩短{0}%。', icon: 'crystal-ball', params: [30] },
    raise(self, 'cdDesc', `-${param(0)}`, LONG),
  ),
  passive(
    7504,
    { name: '霜火同源', des: '巫师的普通攻击有机会使敌人眩晕0.8秒。', icon: 'snowflake' },
    onOwnHit((foe) => stun(foe, 800), '&&_eventData_.isCritical'),
  ),
];

const gift = (
  id: number,
  name: string,
  des: string,
  icon: string,
  params: number[],
  ...steps: Step[]
): SkillDesign => passive(id, { name, des, icon, params }, ...steps);

/** What a tower's run gives its monsters, better with every floor. */
export const towerGifts: SkillDesign[] = [
  gift(7901, '狂暴', '怪物的攻击提高{0}%。', 'angry-face', [15], raise(self, 'atk', grown(), LONG)),
  gift(
    7902,
    '硬皮',
    '怪物受到的伤害降低{0}%，至多{1}%。',
    'shield',
    [12, 50],
    add(self, 'damageDown', `Math.min(${grown()},${param(1)})`, LONG),
  ),
  gift(7903, '迅捷', '怪物的移速提高{0}%。', 'dashing-away', [25], raise(self, 'moveSpeed', grown(), LONG)),
  gift(7904, '狂乱', '怪物的攻速提高{0}%。', 'cyclone', [20], raise(self, 'atkSpeed', grown(), LONG)),
  gift(7905, '再生', '怪物每半秒恢复攻击{0}%的生命。', 'herb', [4], mend(self, grown(), LONG.ms, '')),
  gift(7906, '致命', '怪物的暴击率提高{0}%。', 'bullseye', [15], add(self, 'addCrit', grown(), LONG)),
];
