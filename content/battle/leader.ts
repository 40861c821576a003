// Skills of the houses, and the player's tactics.

import {
  addPercentagePoints,
  addShield,
  allies,
  areaEffect,
  burn,
  changeAttributeByPercent,
  enemies,
  forEachTarget,
  freeze,
  heal,
  healOverTime,
  hit,
  house,
  param,
  paramScaledByLevel,
  power,
  push,
  retarget,
  selectTargets,
  self,
  shake,
  shakeScreen,
  shoot,
  showEffect,
  showGroundEffect,
  showTacticEffect,
  slow,
  stun,
  target,
  targetsInArea,
} from './actions';
import { activeSkill, aimedTactic, attackExceptHouses, type Skill, tactic } from './defineSkill';
import { evaluate, forEachIn, pause, repeat, sequence } from './script';

/** Animation of all house skills. */
const HOUSE_ANIMATION = { anim: 'hit', windUpMs: 60, recoveryMs: 120 };
/** Maximum number of targets for the tactic with rolling logs, and for the arrows of the house. */
const MAX_TARGETS = 8;
/** Divides the damage by four for bosses and the enemy's house. */
const bossDivisor = (enemy: string): string =>
  `(1+3*(${enemy}.getInfo().isBoss||${enemy}.getInfo().isHouse))`;
/** Damage to each target, which grows with the number of targets. */
const damageByTargetCount = (targets: string, enemy: string): string =>
  `(${power()}+${power(1)}*(${targets}.length-1))/${bossDivisor(enemy)}`;

/** Tactics have the same IDs as their materials. */
export const tactics: Skill[] = [
  aimedTactic(
    9001,
    {
      name: '滚木礌石',
      description: '滚木砸退敌人，至多8名受到攻击{0}%的伤害，每多1名再加{1}%，首领和巢穴只受四分之一。',
      icon: 'wood',
      cooldownMs: 10000,
      firstUseDelayMs: 5000,
      params: [1000, 800],
      aimRadius: 65,
    },
    (position, aimRadius) =>
      sequence(
        showTacticEffect('logs', position),
        pause(260),
        selectTargets(enemies({ center: position, radius: aimRadius, limit: MAX_TARGETS }), 'hitRoles'),
        forEachIn('hitRoles', (enemy) => hit(enemy, damageByTargetCount('hitRoles', enemy))),
        // Pushes any number of enemies, but not those at the edge of the area.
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
      description: '降下甘霖，立即恢复所有同伴攻击{0}%的生命。',
      icon: 'droplet',
      cooldownMs: 15000,
      firstUseDelayMs: 8000,
      params: [6000],
    },
    showTacticEffect('rain'),
    forEachTarget(allies(), (ally) => heal(ally, power())),
  ),
  aimedTactic(
    9003,
    {
      name: '火油罐',
      description: '火油燃烧4秒，每半秒对敌人造成攻击{0}%的伤害，每多1名再加{1}%，首领和巢穴只受四分之一。',
      icon: 'fire',
      cooldownMs: 12000,
      firstUseDelayMs: 6000,
      params: [90, 45],
      aimRadius: 65,
    },
    (position, aimRadius) =>
      sequence(
        showTacticEffect('oil', position),
        pause(330),
        areaEffect({
          kind: 'fire',
          center: position,
          radius: aimRadius,
          durationMs: 4100,
          onTick: (enemy) =>
            hit(enemy, damageByTargetCount(targetsInArea, enemy), { element: 'fire', visibleEffect: '' }),
        }),
      ),
  ),
  aimedTactic(
    9004,
    {
      name: '寒潮',
      description: '冻结选定区域的敌人4秒，造成攻击{0}%的冰霜伤害。',
      icon: 'snowflake',
      cooldownMs: 14000,
      firstUseDelayMs: 8000,
      params: [2500],
      aimRadius: 95,
    },
    (position, aimRadius) =>
      sequence(
        showTacticEffect('cold', position),
        pause(130),
        forEachTarget(enemies({ center: position, radius: aimRadius }), (enemy) =>
          sequence(hit(enemy, power(), { element: 'ice' }), freeze(enemy, 4000)),
        ),
      ),
  ),
  tactic(
    9005,
    {
      name: '战鼓',
      description: '擂响战鼓，所有同伴攻击提高{0}%、攻速提高50%，持续10秒。',
      icon: 'drum',
      cooldownMs: 18000,
      firstUseDelayMs: 8000,
      params: [75],
    },
    showTacticEffect('drum', self),
    forEachTarget(allies(), (ally) =>
      sequence(
        changeAttributeByPercent(ally, 'atk', paramScaledByLevel(), { ms: 10000, visibleEffect: 'boost' }),
        changeAttributeByPercent(ally, 'atkSpeed', 50, { ms: 10000 }),
      ),
    ),
  ),
  aimedTactic(
    9006,
    {
      name: '天雷',
      description: '在选定区域连降5道天雷，每道对至多6名敌人造成攻击{0}%的雷电伤害，首领和巢穴只受四分之一。',
      icon: 'high-voltage',
      cooldownMs: 16000,
      firstUseDelayMs: 10000,
      params: [2200],
      aimRadius: 100,
    },
    (position, aimRadius) =>
      sequence(
        showTacticEffect('thunder', position),
        pause(200),
        repeat(
          5,
          sequence(
            forEachTarget(
              enemies({ center: position, radius: aimRadius, limit: 6, prefer: 'random' }),
              (enemy) => hit(enemy, `${power()}/${bossDivisor(enemy)}`, { element: 'lightning' }),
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
      description: '10秒内所有同伴各挡下{0}次攻击，大屋恢复8%生命。',
      icon: 'shield',
      cooldownMs: 18000,
      firstUseDelayMs: 10000,
      params: [6],
    },
    showTacticEffect('wall', self),
    forEachTarget(allies(), (ally) =>
      addShield(ally, { hits: `Math.round(${paramScaledByLevel()})`, ms: 10000 }),
    ),
    forEachTarget(house(), (ownHouse) => heal(ownHouse, 8, 'maxHp')),
  ),
  tactic(
    9008,
    {
      name: '流星火雨',
      description: '流星砸向全场，对所有敌人造成攻击{0}%的火焰伤害并灼烧。',
      icon: 'comet',
      cooldownMs: 25000,
      firstUseDelayMs: 15000,
      params: [3000],
    },
    showTacticEffect('meteors'),
    pause(530),
    shakeScreen,
    forEachTarget(enemies(), (enemy) =>
      sequence(hit(enemy, power(), { element: 'fire' }), burn(enemy, { percent: 150, ms: 4000 })),
    ),
  ),
];

/** Script expression: 1 if the house has less than half of its health, else 0. */
const isHalfDestroyed = `(2*${self}.getInfo().hp<${self}.getInfo().maxHp)`;
/** Basic attacks of the houses, and skills of the forms that players can buy for theirs. */
export const houseSkills: Skill[] = [
  // The player's house. It kills even the strongest enemy after some hits, so that the front line can
  // recover.
  attackExceptHouses(
    8001,
    {
      ...HOUSE_ANIMATION,
      name: '箭雨',
      description:
        '向靠近的至多8名敌人射箭，各造成其生命上限{0}%的伤害，首领只受十分之一。生命不足一半时，受到的伤害降低{1}%。',
      cooldownMs: 1400,
      range: 300,
      params: [10, 50],
    },
    // Lasts until the next attack.
    addPercentagePoints(self, 'damageDown', `${param(1)}*${isHalfDestroyed}`, { ms: 1400 }),
    // Without this, all arrows would fly at the house's own target.
    evaluate('_skillUseParam_=null'),
    forEachTarget(enemies({ radius: 350, limit: MAX_TARGETS }), (enemy) =>
      sequence(
        shoot({ kind: 'arrow', speed: 900, target: enemy }),
        hit(enemy, `${power()}/(1+9*${enemy}.getInfo().isBoss)`, { percentOf: 'maxHp' }),
      ),
    ),
  ),
  attackExceptHouses(
    8000,
    {
      ...HOUSE_ANIMATION,
      name: '箭塔',
      description: '向靠近的敌人射箭，造成攻击{0}%的伤害。',
      cooldownMs: 1400,
      range: 300,
      params: [100],
    },
    shoot({ kind: 'arrow', damage: power(), speed: 620, target }),
  ),
  activeSkill(
    8002,
    {
      ...HOUSE_ANIMATION,
      name: '投石',
      description: '投出巨石，对一片敌人造成攻击{0}%的伤害。',
      icon: 'rock',
      cooldownMs: 7000,
      firstUseDelayMs: 4000,
      range: 340,
      params: [180],
    },
    shoot({
      kind: 'stone',
      arcDurationMs: 700,
      scale: 1.8,
      target,
      onFlightEnd: (impactPoint) =>
        forEachTarget(enemies({ center: impactPoint, radius: 75, limit: 6 }), (enemy) => hit(enemy, power())),
    }),
  ),
  activeSkill(
    8003,
    {
      ...HOUSE_ANIMATION,
      name: '生命之泉',
      description: '治疗大屋附近的同伴，每次恢复攻击{0}%的生命。',
      icon: 'fountain',
      cooldownMs: 8000,
      firstUseDelayMs: 5000,
      params: [150],
      requiredInjuredTarget: allies({ radius: 300 }),
    },
    forEachTarget(allies({ radius: 300, limit: 5, prefer: 'lowestHealth' }), (ally) =>
      // Heals eight times, every 500 ms.
      healOverTime(ally, { percent: `${power()}/8`, ms: 4000 }),
    ),
  ),
  activeSkill(
    8004,
    {
      ...HOUSE_ANIMATION,
      name: '寒冰守护',
      description: '冰霜扩散，对附近敌人造成攻击{0}%的冰霜伤害并减速40%。',
      icon: 'snowflake',
      cooldownMs: 8000,
      firstUseDelayMs: 5000,
      range: 230,
      params: [110],
    },
    showGroundEffect('iceWave', self, 240),
    forEachTarget(enemies({ radius: 240, limit: 8 }), (enemy) =>
      sequence(hit(enemy, power(), { element: 'ice' }), slow(enemy, { percent: 40, ms: 3000 })),
    ),
  ),
  activeSkill(
    8005,
    {
      ...HOUSE_ANIMATION,
      name: '火炮',
      description: '向最强的敌人开炮，造成攻击{0}%的火焰伤害并眩晕0.8秒。',
      icon: 'bomb',
      cooldownMs: 9000,
      firstUseDelayMs: 6000,
      range: 400,
      params: [320],
    },
    retarget(enemies({ radius: 400, prefer: 'highestAttack', includesHouses: false })),
    shoot({
      kind: 'fire',
      fallsFromSky: true,
      scale: 1.8,
      target,
      onFlightEnd: () =>
        sequence(
          showGroundEffect('fireWave', target, 55),
          hit(target, power(), { element: 'fire' }),
          stun(target, 800),
        ),
    }),
  ),
  activeSkill(
    8006,
    {
      ...HOUSE_ANIMATION,
      name: '壮行鼓',
      description: '附近同伴受到的伤害降低{0}%，持续6秒。',
      icon: 'drum',
      cooldownMs: 12000,
      firstUseDelayMs: 3000,
      params: [15],
      requiredTarget: allies({ radius: 320 }),
    },
    forEachTarget(allies({ radius: 320, limit: 8 }), (ally) =>
      addPercentagePoints(ally, 'damageDown', paramScaledByLevel(), { ms: 6000, visibleEffect: 'guard' }),
    ),
    showEffect('boost', self),
  ),
  activeSkill(
    8013,
    {
      ...HOUSE_ANIMATION,
      name: '藤蔓',
      description: '藤蔓缠住附近的敌人，造成攻击{0}%的伤害并定身1.5秒。',
      icon: 'herb',
      cooldownMs: 11000,
      firstUseDelayMs: 5000,
      range: 230,
      params: [80],
    },
    forEachTarget(enemies({ radius: 240, limit: 5, includesHouses: false }), (enemy) =>
      sequence(hit(enemy, power(), { visibleEffect: 'nature' }), stun(enemy, 1500)),
    ),
  ),
  activeSkill(
    8014,
    {
      ...HOUSE_ANIMATION,
      name: '暴风雪',
      description: '风雪席卷四方，对敌人造成攻击{0}%的冰霜伤害并减速60%。',
      icon: 'snowman',
      cooldownMs: 11000,
      firstUseDelayMs: 5000,
      range: 320,
      params: [120],
    },
    showGroundEffect('iceWave', self, 340),
    forEachTarget(enemies({ radius: 340, limit: 10, includesHouses: false }), (enemy) =>
      sequence(hit(enemy, power(), { element: 'ice' }), slow(enemy, { percent: 60, ms: 3000 })),
    ),
  ),
  activeSkill(
    8015,
    {
      ...HOUSE_ANIMATION,
      name: '落雷',
      description: '雷电劈中最强的3名敌人，造成攻击{0}%的伤害并眩晕1秒。',
      icon: 'high-voltage',
      cooldownMs: 10000,
      firstUseDelayMs: 6000,
      range: 400,
      params: [260],
    },
    forEachTarget(
      enemies({ radius: 400, limit: 3, prefer: 'highestAttack', includesHouses: false }),
      (enemy) => sequence(hit(enemy, power(), { visibleEffect: 'lightning' }), stun(enemy, 1000)),
    ),
  ),
];
