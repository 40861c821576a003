// Skills of the house and its tower forms, and the player's tactics.

import {
  addShield,
  addToAttribute,
  allies,
  burn,
  enemies,
  forEachTarget,
  freeze,
  heal,
  healOverTime,
  hit,
  house,
  param,
  power,
  push,
  raiseAttribute,
  retarget,
  scaledParam,
  selectTargets,
  self,
  shake,
  shakeScreen,
  shoot,
  showAreaEffect,
  showEffect,
  showTacticEffect,
  slow,
  stun,
  target,
  targetsInZone,
  zone,
} from './actions';
import { chain, each, pause, run, times } from './script';
import { aimedTactic, normalAttack, type SkillDesign, smallSkill, tactic } from './skill';

/** Animation of all house skills. */
const HOUSE_MOVEMENT = { anim: 'hit', windUp: 60, recovery: 120 };
/** Maximum number of targets for logs and for the arrows of the house. */
const MAX_TARGETS = 8;
/** Divides the damage by four for bosses and the enemy's house. */
const bossDivisor = (enemy: string): string =>
  `(1+3*(${enemy}.getInfo().isBoss||${enemy}.getInfo().isHouse))`;
/** Damage to each target, which grows with the number of targets. */
const crowdDamage = (targets: string, enemy: string): string =>
  `(${power()}+${power(1)}*(${targets}.length-1))/${bossDivisor(enemy)}`;

/** Tactics have the same IDs as their materials. */
export const tactics: SkillDesign[] = [
  aimedTactic(
    9001,
    {
      name: '滚木礌石',
      des: '滚木砸退至多8名敌人，造成攻击{0}%的伤害，每多1名再加{1}%，首领和巢穴只受四分之一。',
      icon: 'wood',
      cd: 10000,
      firstUseDelay: 5000,
      params: [1000, 800],
      aimRadius: 65,
    },
    (position, aimRadius) =>
      chain(
        showTacticEffect('logs', position),
        pause(260),
        selectTargets(enemies({ center: position, radius: aimRadius, limit: MAX_TARGETS }), 'struck'),
        each('struck', (enemy) => hit(enemy, crowdDamage('struck', enemy))),
        forEachTarget(enemies({ center: position, radius: 60, includesHouses: false }), (enemy) =>
          push(enemy, 60),
        ),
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
      firstUseDelay: 8000,
      params: [6000],
    },
    showTacticEffect('rain'),
    forEachTarget(allies(), (ally) => heal(ally, power())),
  ),
  aimedTactic(
    9003,
    {
      name: '火油罐',
      des: '火油燃烧4秒，每半秒对敌人造成攻击{0}%的伤害，每多1名再加{1}%，首领和巢穴只受四分之一。',
      icon: 'fire',
      cd: 12000,
      firstUseDelay: 6000,
      params: [90, 45],
      aimRadius: 65,
    },
    (position, aimRadius) =>
      chain(
        showTacticEffect('oil', position),
        pause(330),
        zone({
          kind: 'fire',
          center: position,
          radius: aimRadius,
          ms: 4100,
          onTick: (enemy) =>
            hit(enemy, crowdDamage(targetsInZone, enemy), { element: 'fire', visibleEffect: '' }),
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
      firstUseDelay: 8000,
      params: [2500],
      aimRadius: 95,
    },
    (position, aimRadius) =>
      chain(
        showTacticEffect('cold', position),
        pause(130),
        forEachTarget(enemies({ center: position, radius: aimRadius }), (enemy) =>
          chain(hit(enemy, power(), { element: 'ice' }), freeze(enemy, 4000)),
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
      firstUseDelay: 8000,
      params: [75],
    },
    showTacticEffect('drum', self),
    forEachTarget(allies(), (ally) =>
      chain(
        raiseAttribute(ally, 'atk', scaledParam(), { ms: 10000, visibleEffect: 'up' }),
        raiseAttribute(ally, 'atkSpeed', 50, { ms: 10000 }),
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
      firstUseDelay: 10000,
      params: [2200],
      aimRadius: 100,
    },
    (position, aimRadius) =>
      chain(
        showTacticEffect('thunder', position),
        pause(200),
        times(
          5,
          chain(
            forEachTarget(
              enemies({ center: position, radius: aimRadius, limit: 6, prefer: 'random' }),
              (enemy) => hit(enemy, `${power()}/${bossDivisor(enemy)}`, { element: 'thunder' }),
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
      firstUseDelay: 10000,
      params: [6],
    },
    showTacticEffect('wall', self),
    forEachTarget(allies(), (ally) =>
      addShield(ally, { hits: 'Math.floor(_skillParam_[0]+(_skillLevel_-1)/3)', ms: 10000 }),
    ),
    forEachTarget(house(), (ownHouse) => heal(ownHouse, 8, 'maxHp')),
  ),
  tactic(
    9008,
    {
      name: '流星火雨',
      des: '流星砸向全场，对所有敌人造成攻击{0}%的火焰伤害并灼烧。',
      icon: 'comet',
      cd: 25000,
      firstUseDelay: 15000,
      params: [3000],
    },
    showTacticEffect('meteors'),
    pause(530),
    shakeScreen,
    forEachTarget(enemies(), (enemy) =>
      chain(hit(enemy, power(), { element: 'fire' }), burn(enemy, { percent: 150, ms: 4000 })),
    ),
  ),
];

const ownHouseInfo = `${self}.getInfo()`;
/** Skills of the houses: their basic attacks, and the skills of the tower forms. */
export const houseSkills: SkillDesign[] = [
  // The player's house. It kills even the strongest enemy after some hits, so that the front line can
  // recover.
  normalAttack(
    8001,
    {
      ...HOUSE_MOVEMENT,
      name: '箭雨',
      des: '向靠近的至多8名敌人射箭，各造成其生命上限{0}%的伤害，首领只受十分之一。生命不足一半时，受到的伤害降低{1}%。',
      cd: 1400,
      range: 300,
      params: [10, 50],
    },
    addToAttribute(self, 'damageDown', `${param(1)}*(2*${ownHouseInfo}.hp<${ownHouseInfo}.maxHp)`, {
      ms: 1400,
    }),
    // Without this, all arrows would fly at the house's own target.
    run('_skillUseParam_=null'),
    forEachTarget(enemies({ radius: 350, limit: MAX_TARGETS }), (enemy) =>
      chain(
        shoot({ kind: 'arrow', speed: 900, target: enemy }),
        hit(enemy, `${power()}/(1+9*${enemy}.getInfo().isBoss)`, { percentOf: 'maxHp' }),
      ),
    ),
  ),
  normalAttack(
    8000,
    {
      ...HOUSE_MOVEMENT,
      name: '箭塔',
      des: '向靠近的敌人射箭，造成攻击{0}%的伤害。',
      cd: 1400,
      range: 300,
      params: [100],
    },
    shoot({ kind: 'arrow', damage: power(), speed: 620, target }),
  ),
  smallSkill(
    8002,
    {
      ...HOUSE_MOVEMENT,
      name: '投石',
      des: '投出巨石，对一片敌人造成攻击{0}%的伤害。',
      icon: 'rock',
      cd: 7000,
      firstUseDelay: 4000,
      range: 340,
      params: [180],
    },
    shoot({
      kind: 'stone',
      lobMs: 700,
      scale: 1.8,
      target,
      onEnd: (place) =>
        forEachTarget(enemies({ center: place, radius: 75, limit: 6 }), (enemy) => hit(enemy, power())),
    }),
  ),
  smallSkill(
    8003,
    {
      ...HOUSE_MOVEMENT,
      name: '生命之泉',
      des: '治疗大屋附近的同伴，每次恢复攻击{0}%的生命。',
      icon: 'fountain',
      cd: 8000,
      firstUseDelay: 5000,
      params: [150],
      needsInjured: allies({ radius: 300 }),
    },
    forEachTarget(allies({ radius: 300, limit: 5, prefer: 'hurt' }), (ally) =>
      healOverTime(ally, { percent: `${power()}/8`, ms: 4000 }),
    ),
  ),
  smallSkill(
    8004,
    {
      ...HOUSE_MOVEMENT,
      name: '寒冰守护',
      des: '冰霜扩散，对附近敌人造成攻击{0}%的冰霜伤害并减速40%。',
      icon: 'snowflake',
      cd: 8000,
      firstUseDelay: 5000,
      range: 230,
      params: [110],
    },
    showAreaEffect('iceWave', self, 240),
    forEachTarget(enemies({ radius: 240, limit: 8 }), (enemy) =>
      chain(hit(enemy, power(), { element: 'ice' }), slow(enemy, { percent: 40, ms: 3000 })),
    ),
  ),
  smallSkill(
    8005,
    {
      ...HOUSE_MOVEMENT,
      name: '火炮',
      des: '向最强的敌人开炮，造成攻击{0}%的火焰伤害并眩晕0.8秒。',
      icon: 'bomb',
      cd: 9000,
      firstUseDelay: 6000,
      range: 400,
      params: [320],
    },
    retarget(enemies({ radius: 400, prefer: 'strong', includesHouses: false })),
    shoot({
      kind: 'fire',
      fallsFromSky: true,
      scale: 1.8,
      target,
      onEnd: () =>
        chain(
          showAreaEffect('fireWave', target, 55),
          hit(target, power(), { element: 'fire' }),
          stun(target, 800),
        ),
    }),
  ),
  smallSkill(
    8006,
    {
      ...HOUSE_MOVEMENT,
      name: '壮行鼓',
      des: '附近同伴受到的伤害降低{0}%，持续6秒。',
      icon: 'drum',
      cd: 12000,
      firstUseDelay: 3000,
      params: [15],
      needsTarget: allies({ radius: 320 }),
    },
    forEachTarget(allies({ radius: 320, limit: 8 }), (ally) =>
      addToAttribute(ally, 'damageDown', scaledParam(), { ms: 6000, visibleEffect: 'guard' }),
    ),
    showEffect('up', self),
  ),
  smallSkill(
    8013,
    {
      ...HOUSE_MOVEMENT,
      name: '藤蔓',
      des: '藤蔓缠住附近的敌人，造成攻击{0}%的伤害并定身1.5秒。',
      icon: 'herb',
      cd: 11000,
      firstUseDelay: 5000,
      range: 230,
      params: [80],
    },
    forEachTarget(enemies({ radius: 240, limit: 5, includesHouses: false }), (enemy) =>
      chain(hit(enemy, power(), { visibleEffect: 'nature' }), stun(enemy, 1500)),
    ),
  ),
  smallSkill(
    8014,
    {
      ...HOUSE_MOVEMENT,
      name: '暴风雪',
      des: '风雪席卷四方，对敌人造成攻击{0}%的冰霜伤害并减速60%。',
      icon: 'snowman',
      cd: 11000,
      firstUseDelay: 5000,
      range: 320,
      params: [120],
    },
    showAreaEffect('iceWave', self, 340),
    forEachTarget(enemies({ radius: 340, limit: 10, includesHouses: false }), (enemy) =>
      chain(hit(enemy, power(), { element: 'ice' }), slow(enemy, { percent: 60, ms: 3000 })),
    ),
  ),
  smallSkill(
    8015,
    {
      ...HOUSE_MOVEMENT,
      name: '落雷',
      des: '雷电劈中最强的三个敌人，造成攻击{0}%的伤害并眩晕1秒。',
      icon: 'high-voltage',
      cd: 10000,
      firstUseDelay: 6000,
      range: 400,
      params: [260],
    },
    forEachTarget(enemies({ radius: 400, limit: 3, prefer: 'strong', includesHouses: false }), (enemy) =>
      chain(hit(enemy, power(), { visibleEffect: 'lightning' }), stun(enemy, 1000)),
    ),
  ),
];
