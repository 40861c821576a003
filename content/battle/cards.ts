// Skills of battle cards. Every career has a new skill, a better attack, a permanent bonus and a combination
// with another career. At the end are the skills of monsters in the tower.

import {
  addPercentagePoints,
  areaEffect,
  burn,
  changeAttributeByPercent,
  dashTo,
  enemies,
  forEachTarget,
  freeze,
  healOverTime,
  hit,
  param,
  paramScaledByLevel,
  power,
  self,
  shock,
  shoot,
  showEffect,
  showGroundEffect,
  showThrust,
  slow,
  target,
  WHOLE_BATTLE,
} from './actions';
import { activeSkill, attackExceptHouses, passiveSkill, type Skill } from './defineSkill';
import { onScriptEvent, type Step, sequence } from './script';

// Animations of the careers' attacks. `windUpMs` is the time before the hit, and `recoveryMs` the time after it.
const SLASH_ANIMATION = { anim: 'slash', windUpMs: 260, recoveryMs: 160 };
const THRUST_ANIMATION = { anim: 'thrust', windUpMs: 300, recoveryMs: 180 };
const SHOOT_ANIMATION = { anim: 'shoot', windUpMs: 320, recoveryMs: 160 };
const CHARGE_ANIMATION = { anim: 'charge', windUpMs: 240, recoveryMs: 160 };
const CAST_ANIMATION = { anim: 'cast', windUpMs: 380, recoveryMs: 200 };

/**
 * Runs `createStep` whenever the role's basic attack hits a target, including houses. `filter` adds a condition, such
 * as "&&_eventData_.isCritical". Skill types 0 and 1 are the basic attacks.
 */
const onAttackHit = (createStep: (enemy: string) => Step, filter = ''): Step =>
  onScriptEvent(
    'RE_roleDamage',
    `_eventData_.sourceRole==_sourceRole_&&_eventData_.skillInfo&&_eventData_.skillInfo.skillType<=1${filter}`,
    createStep('_eventData_.targetRole'),
  );

// `power()` is the first of a skill's `params`, a percentage of the attack, with the bonuses for levels.
export const cardSkills: Skill[] = [
  activeSkill(
    7101,
    {
      ...SLASH_ANIMATION,
      name: '剑轮',
      description: '旋转剑刃，对周围敌人造成攻击{0}%的伤害。',
      icon: 'cyclone',
      cooldownMs: 7000,
      firstUseDelayMs: 1000,
      range: 80,
      params: [220],
    },
    showGroundEffect('whirl', self, 92),
    forEachTarget(enemies({ radius: 92, limit: 5 }), (enemy) =>
      hit(enemy, power(), { visibleEffect: 'slash' }),
    ),
  ),
  attackExceptHouses(
    7102,
    {
      ...SLASH_ANIMATION,
      name: '剑气斩',
      description: '剑气造成攻击{0}%的伤害，并波及身边{1}名敌人。',
      cooldownMs: 1000,
      range: 66,
      params: [220, 2],
    },
    hit(target, power(), { visibleEffect: 'slash' }),
    forEachTarget(
      enemies({ radius: 110, limit: param(1), includesHouses: false, excluded: target }),
      (enemy) => hit(enemy, power()),
    ),
  ),
  passiveSkill(
    7103,
    {
      name: '不动如山',
      description: '剑士受到的伤害降低{0}%，每半秒恢复攻击{1}%的生命。',
      icon: 'mountain',
      params: [26, 3],
    },
    addPercentagePoints(self, 'damageDown', param(0), WHOLE_BATTLE),
    // An empty `visibleEffect` shows nothing, because this would last for the whole battle.
    healOverTime(self, { percent: param(1), ms: WHOLE_BATTLE.ms, visibleEffect: '' }),
  ),
  passiveSkill(
    7104,
    {
      name: '烈焰剑',
      description: '剑士的普通攻击点燃敌人3秒，每半秒造成攻击{0}%的伤害，可叠3层。',
      icon: 'fire',
      params: [220],
    },
    onAttackHit((enemy) => burn(enemy, { percent: power(), ms: 3000, stacks: 3 })),
  ),

  activeSkill(
    7201,
    {
      ...THRUST_ANIMATION,
      name: '龙卷枪',
      description: '枪势如龙卷，对一线敌人造成攻击{0}%的伤害并减速。',
      icon: 'tornado',
      cooldownMs: 7000,
      firstUseDelayMs: 1000,
      range: 125,
      params: [330],
    },
    showThrust(170),
    forEachTarget(enemies({ rectAhead: { length: 170, width: 80 }, limit: 5 }), (enemy) =>
      sequence(hit(enemy, power()), slow(enemy, { percent: 35, ms: 2000 })),
    ),
  ),
  attackExceptHouses(
    7202,
    {
      ...THRUST_ANIMATION,
      name: '连环刺',
      description: '连刺造成攻击{0}%的伤害，并刺中附近{1}名敌人。',
      cooldownMs: 1100,
      range: 118,
      params: [220, 3],
    },
    showThrust(150),
    hit(target, power()),
    forEachTarget(
      enemies({
        rectAhead: { length: 160, width: 110 },
        limit: param(1),
        includesHouses: false,
        excluded: target,
      }),
      (enemy) => hit(enemy, power()),
    ),
  ),
  passiveSkill(
    7203,
    { name: '重甲', description: '枪兵受到的伤害降低{0}%。', icon: 'shield', params: [43] },
    addPercentagePoints(self, 'damageDown', param(0), WHOLE_BATTLE),
  ),
  passiveSkill(
    7204,
    {
      name: '雷枪',
      description: '枪兵普攻使敌人3秒内减速50%，每半秒造成攻击{0}%的伤害，可叠2层。',
      icon: 'high-voltage',
      params: [60],
    },
    onAttackHit((enemy) =>
      sequence(
        showEffect('lightning', enemy),
        shock(enemy, { percent: power(), ms: 3000, stacks: 2 }),
        slow(enemy, { percent: 50, ms: 3000 }),
      ),
    ),
  ),

  activeSkill(
    7301,
    {
      ...SHOOT_ANIMATION,
      name: '箭雨',
      description: '箭雨覆盖一片敌人，2秒内每半秒造成攻击{0}%的伤害。',
      icon: 'cloud-with-rain',
      cooldownMs: 8000,
      firstUseDelayMs: 1000,
      range: 270,
      params: [50],
    },
    areaEffect({ kind: 'arrows', center: target, radius: 75, durationMs: 2100, damage: power() }),
  ),
  attackExceptHouses(
    7302,
    {
      ...SHOOT_ANIMATION,
      name: '双矢',
      description: '同时射出{1}支箭，每支造成攻击{0}%的伤害。',
      cooldownMs: 1200,
      range: 275,
      params: [180, 2],
    },
    shoot({
      kind: 'arrow',
      damage: power(),
      speed: 560,
      count: param(1),
      spread: 7,
      radius: 10,
      pierceCount: 0,
      maxDistance: 380,
      target,
    }),
  ),
  passiveSkill(
    7303,
    {
      name: '猎心',
      description: '弓兵造成的伤害提高{0}%，暴击率提高{1}%。',
      icon: 'bullseye',
      params: [55, 30],
    },
    addPercentagePoints(self, 'damageUp', param(0), WHOLE_BATTLE),
    addPercentagePoints(self, 'addCrit', param(1), WHOLE_BATTLE),
  ),
  passiveSkill(
    7304,
    {
      name: '火矢',
      description: '弓兵的箭点燃敌人3秒，每半秒造成攻击{0}%的伤害，可叠3层。',
      icon: 'fire',
      params: [100],
    },
    onAttackHit((enemy) => burn(enemy, { percent: power(), ms: 3000, stacks: 3 })),
  ),

  activeSkill(
    7401,
    {
      ...CHARGE_ANIMATION,
      name: '马踏连营',
      description: '跃向敌人，对落点周围造成攻击{0}%的伤害。',
      icon: 'horse',
      cooldownMs: 7500,
      firstUseDelayMs: 500,
      range: 210,
      params: [240],
    },
    dashTo(target, { speed: 560 }),
    forEachTarget(enemies({ center: target, radius: 75, limit: 4 }), (enemy) => hit(enemy, power())),
  ),
  attackExceptHouses(
    7402,
    {
      ...CHARGE_ANIMATION,
      name: '回马枪',
      description: '造成攻击{0}%的伤害，回身再刺中{1}名敌人。',
      cooldownMs: 1000,
      range: 72,
      params: [220, 1],
    },
    showThrust(85),
    hit(target, power()),
    forEachTarget(
      enemies({ radius: 110, limit: param(1), includesHouses: false, excluded: target }),
      (enemy) => hit(enemy, power()),
    ),
  ),
  passiveSkill(
    7403,
    {
      name: '疾风',
      description: '骑兵造成的伤害提高{0}%，攻速和移速提高{1}%。',
      icon: 'dashing-away',
      params: [55, 30],
    },
    addPercentagePoints(self, 'damageUp', param(0), WHOLE_BATTLE),
    changeAttributeByPercent(self, 'atkSpeed', param(1), WHOLE_BATTLE),
    changeAttributeByPercent(self, 'moveSpeed', param(1), WHOLE_BATTLE),
  ),
  passiveSkill(
    7404,
    {
      name: '破甲',
      description: '骑兵普攻再造成攻击{0}%的伤害，并使敌人3秒内多受20%的伤害。',
      icon: 'hammer',
      params: [180],
    },
    onAttackHit((enemy) =>
      sequence(
        hit(enemy, power()),
        addPercentagePoints(enemy, 'damageDown', -20, { ms: 3000, isDebuff: true }),
      ),
    ),
  ),

  activeSkill(
    7501,
    {
      ...CAST_ANIMATION,
      name: '陨火',
      description: '火球砸落，对一片敌人造成攻击{0}%的火焰伤害并灼烧。',
      icon: 'comet',
      cooldownMs: 8000,
      firstUseDelayMs: 1000,
      range: 235,
      params: [380],
    },
    shoot({
      kind: 'fire',
      fallsFromSky: true,
      scale: 2,
      target,
      onFlightEnd: (impactPoint) =>
        sequence(
          showGroundEffect('fireWave', target, 85),
          forEachTarget(enemies({ center: impactPoint, radius: 85, limit: 5 }), (enemy) =>
            sequence(hit(enemy, power(), { element: 'fire' }), burn(enemy, { percent: 9, ms: 3000 })),
          ),
        ),
    }),
  ),
  attackExceptHouses(
    7502,
    {
      ...CAST_ANIMATION,
      name: '巨型法球',
      description: '法球造成攻击{0}%的伤害，并溅射旁边{1}名敌人。',
      cooldownMs: 1500,
      range: 240,
      params: [240, 3],
    },
    shoot({
      kind: 'shadow',
      scale: 1.6,
      damage: power(),
      speed: 400,
      target,
      onHit: (enemy) =>
        forEachTarget(
          enemies({ center: enemy, radius: 75, limit: param(1), includesHouses: false, excluded: enemy }),
          (neighbour) => hit(neighbour, power(), { isUndodgeable: true }),
        ),
    }),
  ),
  passiveSkill(
    7503,
    { name: '聚灵', description: '巫师的普攻和技能冷却缩短{0}%。', icon: 'crystal-ball', params: [25] },
    // Negative, because the attribute is the cooldown itself.
    changeAttributeByPercent(self, 'cdDesc', `-${param(0)}`, WHOLE_BATTLE),
  ),
  passiveSkill(
    7504,
    {
      name: '霜火同源',
      description: '巫师的普通攻击再造成攻击{0}%的火焰伤害，暴击时冻结敌人1秒。',
      icon: 'snowflake',
      params: [240],
    },
    onAttackHit((enemy) => hit(enemy, power(), { element: 'fire' })),
    onAttackHit((enemy) => freeze(enemy, 1000), '&&_eventData_.isCritical'),
  ),
];

/**
 * Permanent bonuses of monsters in the tower. Their first parameter grows with the skill level, and thus with every
 * floor.
 */
export const towerMonsterSkills: Skill[] = [
  passiveSkill(
    7901,
    { name: '狂暴', description: '怪物的攻击提高{0}%。', icon: 'angry-face', params: [15] },
    changeAttributeByPercent(self, 'atk', paramScaledByLevel(), WHOLE_BATTLE),
  ),
  passiveSkill(
    7902,
    { name: '硬皮', description: '怪物受到的伤害降低{0}%，至多{1}%。', icon: 'shield', params: [12, 50] },
    addPercentagePoints(self, 'damageDown', `Math.min(${paramScaledByLevel()},${param(1)})`, WHOLE_BATTLE),
  ),
  passiveSkill(
    7903,
    { name: '迅捷', description: '怪物的移速提高{0}%。', icon: 'dashing-away', params: [25] },
    changeAttributeByPercent(self, 'moveSpeed', paramScaledByLevel(), WHOLE_BATTLE),
  ),
  passiveSkill(
    7904,
    { name: '狂乱', description: '怪物的攻速提高{0}%。', icon: 'cyclone', params: [20] },
    changeAttributeByPercent(self, 'atkSpeed', paramScaledByLevel(), WHOLE_BATTLE),
  ),
  passiveSkill(
    7905,
    { name: '再生', description: '怪物每半秒恢复攻击{0}%的生命。', icon: 'herb', params: [4] },
    healOverTime(self, { percent: paramScaledByLevel(), ms: WHOLE_BATTLE.ms, visibleEffect: '' }),
  ),
  passiveSkill(
    7906,
    { name: '致命', description: '怪物的暴击率提高{0}%。', icon: 'bullseye', params: [15] },
    addPercentagePoints(self, 'addCrit', paramScaledByLevel(), WHOLE_BATTLE),
  ),
];
