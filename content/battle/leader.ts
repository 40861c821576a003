// What the house, its tower forms and the player's own tactics can do.

import {
  add,
  addShield,
  aim,
  aimAt,
  allies,
  burn,
  enemies,
  flash,
  forEachTarget,
  freeze,
  heal,
  healOverTime,
  hit,
  house,
  inZone,
  param,
  power,
  push,
  raise,
  scaledParam,
  selectTargets,
  self,
  shake,
  shakeAll,
  shoot,
  showReach,
  showTacticEffect,
  slow,
  stun,
  zone,
} from './actions';
import { chain, each, pause, run, times } from './script';
import { aimedTactic, attack, type SkillDesign, smallSkill, tactic } from './skill';

const TOWER = { anim: 'hit', wind: 60, rest: 120 };
/** So many are struck at most by logs, and by the arrows of the house. */
const MAX_TARGETS = 8;
/** Bosses and the enemy's house bear a quarter of a blow. */
const bossDivisor = (foe: string): string => `(1+3*(${foe}.getInfo().isBoss||${foe}.getInfo().isHouse))`;
/** Whoever stands in a crowd suffers more: each further one of the struck adds to the blow. */
const crowdDamage = (struck: string, foe: string): string =>
  `(${power()}+${power(1)}*(${struck}.length-1))/${bossDivisor(foe)}`;

/** Tactics: same ids as their materials. */
export const tactics: SkillDesign[] = [
  aimedTactic(
    9001,
    {
      name: '滚木礌石',
      des: '滚木砸退至多8名敌人，造成攻击{0}%的伤害，每多1名再加{1}%，首领和巢穴只受四分之一。',
      icon: 'wood',
      cd: 10000,
      first: 5000,
      params: [1000, 800],
      circle: 65,
    },
    (there, circle) =>
      chain(
        showTacticEffect('logs', there),
        pause(260),
        selectTargets(enemies({ at: there, around: circle, most: MAX_TARGETS }), 'struck'),
        each('struck', (foe) => hit(foe, crowdDamage('struck', foe))),
        forEachTarget(enemies({ at: there, around: 60, houses: false }), (foe) => push(foe, 60)),
        shake,
      ),
  ),
  tactic(
    9002,
    {
      name: '甘霖',
      des: '降下甘霖，立即恢复所有同伴攻击{0}%的生命。',
      icon: 'droplet',
      cd: 15000,
      first: 8000,
      params: [6000],
    },
    showTacticEffect('rain'),
    forEachTarget(allies(), (friend) => heal(friend, power())),
  ),
  aimedTactic(
    9003,
    {
      name: '火油罐',
      des: '火油燃烧4秒，每半秒对敌人造成攻击{0}%的伤害，每多1名再加{1}%，首领和巢穴只受四分之一。',
      icon: 'fire',
      cd: 12000,
      first: 6000,
      params: [90, 45],
      circle: 65,
    },
    (there, circle) =>
      chain(
        showTacticEffect('oil', there),
        pause(330),
        zone({
          look: 'fire',
          at: there,
          radius: circle,
          ms: 4100,
          onTick: (foe) => hit(foe, crowdDamage(inZone, foe), { element: 'fire', seen: '' }),
        }),
      ),
  ),
  aimedTactic(
    9004,
    {
      name: '寒潮',
      des: '冻结选定区域的敌人4秒，造成攻击{0}%的冰霜伤害。',
      icon: 'snowflake',
      cd: 14000,
      first: 8000,
      params: [2500],
      circle: 95,
    },
    (there, circle) =>
      chain(
        showTacticEffect('cold', there),
        pause(130),
        forEachTarget(enemies({ at: there, around: circle }), (foe) =>
          chain(hit(foe, power(), { element: 'ice' }), freeze(foe, 4000)),
        ),
      ),
  ),
  tactic(
    9005,
    {
      name: '战鼓',
      des: '擂响战鼓，所有同伴攻击提高{0}%、攻速提高50%，持续10秒。',
      icon: 'drum',
      cd: 18000,
      first: 8000,
      params: [75],
    },
    showTacticEffect('drum', self),
    forEachTarget(allies(), (friend) =>
      chain(
        raise(friend, 'atk', scaledParam(), { ms: 10000, seen: 'up' }),
        raise(friend, 'atkSpeed', 50, { ms: 10000 }),
      ),
    ),
  ),
  aimedTactic(
    9006,
    {
      name: '天雷',
      des: '在选定区域连降5道天雷，每道对至多6名敌人造成攻击{0}%的雷电伤害，首领和巢穴只受四分之一。',
      icon: 'high-voltage',
      cd: 16000,
      first: 10000,
      params: [2200],
      circle: 100,
    },
    (there, circle) =>
      chain(
        showTacticEffect('thunder', there),
        pause(200),
        times(
          5,
          chain(
            forEachTarget(enemies({ at: there, around: circle, most: 6, prefer: 'random' }), (foe) =>
              hit(foe, `${power()}/${bossDivisor(foe)}`, { element: 'thunder' }),
            ),
            pause(200),
          ),
        ),
      ),
  ),
  tactic(
    9007,
    {
      name: '铁壁令',
      des: '10秒内所有同伴各挡下{0}次攻击，大屋恢复8%生命。',
      icon: 'shield',
      cd: 18000,
      first: 10000,
      params: [6],
    },
    showTacticEffect('wall', self),
    forEachTarget(allies(), (friend) =>
      addShield(friend, 'Math.floor(_skillParam_[0]+(_skillLevel_-1)/3)', 10000),
    ),
    forEachTarget(house(), (own) => heal(own, 8, 'maxHp')),
  ),
  tactic(
    9008,
    {
      name: '流星火雨',
      des: '流星砸向全场，对所有敌人造成攻击{0}%的火焰伤害并灼烧。',
      icon: 'comet',
      cd: 25000,
      first: 15000,
      params: [3000],
    },
    showTacticEffect('meteors'),
    pause(530),
    shakeAll,
    forEachTarget(enemies(), (foe) => chain(hit(foe, power(), { element: 'fire' }), burn(foe, 150, 4000))),
  ),
];

const ownHouseInfo = `${self}.getInfo()`;
/** Skills of the house: its own arrow, and what its tower forms add. */
export const houseSkills: SkillDesign[] = [
  // The player's house. Even the strongest foe falls after some arrows, so that the line can come back.
  attack(
    8001,
    {
      ...TOWER,
      name: '箭雨',
      des: '向靠近的至多8名敌人射箭，各造成其生命上限{0}%的伤害，首领只受十分之一。生命不足一半时，受到的伤害降低{1}%。',
      cd: 1400,
      range: 300,
      params: [10, 50],
    },
    add(self, 'damageDown', `${param(1)}*(2*${ownHouseInfo}.hp<${ownHouseInfo}.maxHp)`, { ms: 1400 }),
    // Else all arrows fly to the one whom the house has aimed at.
    run('_skillUseParam_=null'),
    forEachTarget(enemies({ around: 350, most: MAX_TARGETS }), (foe) =>
      chain(
        shoot({ look: 'arrow', speed: 900, at: foe }),
        hit(foe, `${power()}/(1+9*${foe}.getInfo().isBoss)`, { of: 'maxHp' }),
      ),
    ),
  )[0],
  attack(
    8000,
    {
      ...TOWER,
      name: '箭塔',
      des: '向靠近的敌人射箭，造成攻击{0}%的伤害。',
      cd: 1400,
      range: 300,
      params: [100],
    },
    shoot({ look: 'arrow', damage: power(), speed: 620, at: aim }),
  )[0],
  smallSkill(
    8002,
    {
      ...TOWER,
      name: '投石',
      des: '投出巨石，对一片敌人造成攻击{0}%的伤害。',
      icon: 'rock',
      cd: 7000,
      first: 4000,
      range: 340,
      params: [180],
    },
    shoot({
      look: 'stone',
      lob: 700,
      scale: 1.8,
      at: aim,
      onEnd: (place) =>
        forEachTarget(enemies({ at: place, around: 75, most: 6 }), (foe) => hit(foe, power())),
    }),
  ),
  smallSkill(
    8003,
    {
      ...TOWER,
      name: '生命之泉',
      des: '治疗大屋附近的同伴，每次恢复攻击{0}%的生命。',
      icon: 'fountain',
      cd: 8000,
      first: 5000,
      params: [150],
      heals: allies({ around: 300 }),
    },
    forEachTarget(allies({ around: 300, most: 5, prefer: 'hurt' }), (friend) =>
      healOverTime(friend, `${power()}/8`, 4000),
    ),
  ),
  smallSkill(
    8004,
    {
      ...TOWER,
      name: '寒冰守护',
      des: '冰霜扩散，对附近敌人造成攻击{0}%的冰霜伤害并减速40%。',
      icon: 'snowflake',
      cd: 8000,
      first: 5000,
      range: 230,
      params: [110],
    },
    showReach('iceWave', self, 240),
    forEachTarget(enemies({ around: 240, most: 8 }), (foe) =>
      chain(hit(foe, power(), { element: 'ice' }), slow(foe, 40, 3000)),
    ),
  ),
  smallSkill(
    8005,
    {
      ...TOWER,
      name: '火炮',
      des: '向最强的敌人开炮，造成攻击{0}%的火焰伤害并眩晕0.8秒。',
      icon: 'bomb',
      cd: 9000,
      first: 6000,
      range: 400,
      params: [320],
    },
    aimAt(enemies({ around: 400, prefer: 'strong', houses: false })),
    shoot({
      look: 'fire',
      falls: true,
      scale: 1.8,
      at: aim,
      onEnd: () =>
        chain(showReach('fireWave', aim, 55), hit(aim, power(), { element: 'fire' }), stun(aim, 800)),
    }),
  ),
  smallSkill(
    8006,
    {
      ...TOWER,
      name: '壮行鼓',
      des: '附近同伴受到的伤害降低{0}%，持续6秒。',
      icon: 'drum',
      cd: 12000,
      first: 3000,
      params: [15],
      needs: allies({ around: 320 }),
    },
    forEachTarget(allies({ around: 320, most: 8 }), (friend) =>
      add(friend, 'damageDown', scaledParam(), { ms: 6000, seen: 'guard' }),
    ),
    flash('up', self),
  ),
  smallSkill(
    8013,
    {
      ...TOWER,
      name: '藤蔓',
      des: '藤蔓缠住附近的敌人，造成攻击{0}%的伤害并定身1.5秒。',
      icon: 'herb',
      cd: 11000,
      first: 5000,
      range: 230,
      params: [80],
    },
    forEachTarget(enemies({ around: 240, most: 5, houses: false }), (foe) =>
      chain(hit(foe, power(), { seen: 'nature' }), stun(foe, 1500)),
    ),
  ),
  smallSkill(
    8014,
    {
      ...TOWER,
      name: '暴风雪',
      des: '风雪席卷四方，对敌人造成攻击{0}%的冰霜伤害并减速60%。',
      icon: 'snowman',
      cd: 11000,
      first: 5000,
      range: 320,
      params: [120],
    },
    showReach('iceWave', self, 340),
    forEachTarget(enemies({ around: 340, most: 10, houses: false }), (foe) =>
      chain(hit(foe, power(), { element: 'ice' }), slow(foe, 60, 3000)),
    ),
  ),
  smallSkill(
    8015,
    {
      ...TOWER,
      name: '落雷',
      des: '雷电劈中最强的三个敌人，造成攻击{0}%的伤害并眩晕1秒。',
      icon: 'high-voltage',
      cd: 10000,
      first: 6000,
      range: 400,
      params: [260],
    },
    forEachTarget(enemies({ around: 400, most: 3, prefer: 'strong', houses: false }), (foe) =>
      chain(hit(foe, power(), { seen: 'lightning' }), stun(foe, 1000)),
    ),
  ),
];
