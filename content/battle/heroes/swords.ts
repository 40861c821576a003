// Swordsmen hold the front line: they draw attacks, block them, and hit all enemies around.

import { HeroCareer } from '../../../src/data/careers';
import {
  addPercentagePoints,
  addShield,
  allies,
  changeAttributeByPercent,
  enemies,
  forEachTarget,
  heal,
  hit,
  immuneToControl,
  invincible,
  onlySelf,
  param,
  power,
  push,
  self,
  shoot,
  showEffect,
  showGroundEffect,
  slow,
  stun,
  target,
  taunt,
  WHOLE_BATTLE,
} from '../actions';
import { activeSkill, attack, passiveSkill, type Skill, ultimateSkill } from '../defineSkill';
import { ifTrue, pause, repeat, sequence } from '../script';

const SLASH_ANIMATION = { anim: 'slash', windUpMs: 260, recoveryMs: 160 };
const nearbyEnemies = enemies({ radius: 130, includesHouses: false });
/** Basic attack on the target, and on enemies next to it if cards allow it. */
const slashAttack = (id: number, name: string, damagePercent = 100): Skill[] =>
  attack(
    id,
    {
      ...SLASH_ANIMATION,
      name,
      description: '近身一击，造成攻击{0}%的伤害。',
      cooldownMs: 1000,
      range: 62,
      // Number of additional targets, which cards raise.
      params: [damagePercent, 0],
    },
    hit(target, power(), { visibleEffect: 'slash' }),
    // A limit of 0 would mean all targets.
    ifTrue(
      `${param(1)}>0`,
      forEachTarget(
        enemies({ radius: 110, limit: param(1), includesHouses: false, excluded: target }),
        (enemy) => hit(enemy, power()),
      ),
    ),
  );

export const swordSkills: Skill[] = [
  passiveSkill(
    6010,
    { name: '坚守', description: '坚守：剑士站稳脚跟，受到的伤害降低{0}%。', icon: 'shield', params: [15] },
    addPercentagePoints(self, 'damageDown', param(0), WHOLE_BATTLE),
  ),

  ...slashAttack(1010, '木剑劈砍'),
  activeSkill(
    1012,
    {
      ...SLASH_ANIMATION,
      name: '吃饱再战',
      description: '啃一口红薯，恢复自身{0}%最大生命。',
      icon: 'roasted-sweet-potato',
      cooldownMs: 9000,
      firstUseDelayMs: 4000,
      params: [14],
      requiredInjuredTarget: onlySelf,
    },
    heal(self, param(0), 'maxHp'),
  ),
  ultimateSkill(
    1013,
    {
      ...SLASH_ANIMATION,
      name: '木剑乱舞',
      description: '闭着眼睛乱挥，对身边敌人造成3次攻击{0}%的伤害。',
      icon: 'dizzy',
      cooldownMs: 16000,
      firstUseDelayMs: 7000,
      range: 80,
      params: [75],
      recoveryMs: 500,
    },
    repeat(3, spinAttack({ radius: 85, limit: 4, pauseMs: 160 })),
  ),

  ...slashAttack(1020, '赤影剑'),
  activeSkill(
    1022,
    {
      ...SLASH_ANIMATION,
      name: '双生剑气',
      description: '斩出剑气，贯穿一路敌人，造成攻击{0}%的伤害。',
      icon: 'dashing-away',
      cooldownMs: 7500,
      firstUseDelayMs: 2500,
      range: 170,
      params: [150],
    },
    shoot({ kind: 'blade', damage: power(), pierceCount: 3, radius: 18, maxDistance: 240, speed: 420 }),
  ),
  ultimateSkill(
    1023,
    {
      ...SLASH_ANIMATION,
      name: '狐影回旋',
      description: '化作红影旋身一斩，对周围敌人造成攻击{0}%的伤害，并提升自身攻速30%，持续5秒。',
      icon: 'cyclone',
      cooldownMs: 16000,
      firstUseDelayMs: 6000,
      range: 90,
      params: [230],
    },
    showGroundEffect('whirl', self, 100),
    forEachTarget(enemies({ radius: 100, limit: 5 }), (enemy) =>
      hit(enemy, power(), { visibleEffect: 'slash' }),
    ),
    changeAttributeByPercent(self, 'atkSpeed', 30, { ms: 5000, visibleEffect: 'boost' }),
  ),

  ...slashAttack(1030, '虎爪斧', 105),
  activeSkill(
    1032,
    {
      ...SLASH_ANIMATION,
      name: '虎啸',
      description: '怒吼一声，嘲讽周围敌人3秒，自身受到的伤害降低{0}%。',
      icon: 'speaking-head',
      cooldownMs: 10000,
      firstUseDelayMs: 2000,
      params: [25],
      requiredTarget: nearbyEnemies,
    },
    forEachTarget({ ...nearbyEnemies, limit: 5 }, (enemy) => taunt(enemy, 3000)),
    addPercentagePoints(self, 'damageDown', param(0), { ms: 3000, visibleEffect: 'guard' }),
  ),
  ultimateSkill(
    1033,
    {
      ...SLASH_ANIMATION,
      name: '猛虎下山',
      description: '重斧砸地，对前方敌人造成攻击{0}%的伤害并击退。',
      icon: 'collision',
      cooldownMs: 16000,
      firstUseDelayMs: 7000,
      range: 90,
      params: [260],
    },
    showGroundEffect('slam', self, 110),
    forEachTarget(enemies({ coneAhead: { radius: 120, degrees: 140 }, limit: 5 }), (enemy) =>
      hit(enemy, power()),
    ),
    forEachTarget(
      enemies({ coneAhead: { radius: 130, degrees: 140 }, limit: 5, includesHouses: false }),
      (enemy) => push(enemy, 60),
    ),
  ),

  ...slashAttack(1040, '银月斩', 110),
  activeSkill(
    1042,
    {
      ...SLASH_ANIMATION,
      name: '破绽',
      description: '看准要害一击，造成攻击{0}%的伤害，暴击率额外提高40%。',
      icon: 'bullseye',
      cooldownMs: 7000,
      firstUseDelayMs: 2500,
      range: 70,
      params: [210],
    },
    hit(target, power(), { critBonus: 40, visibleEffect: 'slash' }),
  ),
  ultimateSkill(
    1043,
    {
      ...SLASH_ANIMATION,
      name: '月轮三斩',
      description: '连斩三轮，每轮对周围敌人造成攻击{0}%的伤害。',
      icon: 'full-moon',
      cooldownMs: 17000,
      firstUseDelayMs: 6500,
      range: 95,
      params: [115],
      recoveryMs: 620,
    },
    repeat(3, spinAttack({ radius: 110, limit: 6, pauseMs: 190 })),
  ),

  ...slashAttack(1050, '盾击', 95),
  activeSkill(
    1052,
    {
      ...SLASH_ANIMATION,
      name: '举盾',
      description: '举起大盾，为自己和身边两名同伴各挡下{0}次攻击。',
      icon: 'shield',
      cooldownMs: 10000,
      firstUseDelayMs: 1500,
      range: 140,
      params: [3],
    },
    forEachTarget(allies({ radius: 120, limit: 3 }), (ally) => addShield(ally, { hits: param(0), ms: 8000 })),
  ),
  ultimateSkill(
    1053,
    {
      ...SLASH_ANIMATION,
      name: '铁壁震击',
      description: '盾牌砸地，对周围敌人造成攻击{0}%的伤害并眩晕1.2秒，嘲讽他们4秒。',
      icon: 'brick',
      cooldownMs: 17000,
      firstUseDelayMs: 6000,
      range: 100,
      params: [200],
    },
    showGroundEffect('slam', self, 120),
    forEachTarget(enemies({ radius: 120, limit: 6 }), (enemy) => hit(enemy, power())),
    forEachTarget(enemies({ radius: 120, limit: 6, includesHouses: false }), (enemy) => stun(enemy, 1200)),
    forEachTarget(enemies({ radius: 120, limit: 6, includesHouses: false }), (enemy) => taunt(enemy, 4000)),
  ),

  ...slashAttack(1060, '王者之剑', 115),
  activeSkill(
    1062,
    {
      ...SLASH_ANIMATION,
      name: '王旗所向',
      description: '竖起王旗，周围同伴攻击提高{0}%，持续6秒。',
      icon: 'crown',
      cooldownMs: 10000,
      firstUseDelayMs: 2000,
      range: 160,
      params: [20],
    },
    forEachTarget(allies({ radius: 170, limit: 6 }), (ally) =>
      changeAttributeByPercent(ally, 'atk', param(0), { ms: 6000, visibleEffect: 'boost' }),
    ),
  ),
  ultimateSkill(
    1063,
    {
      ...SLASH_ANIMATION,
      name: '狮王天威',
      description: '无敌2秒，挥出巨剑，对大范围敌人造成攻击{0}%的伤害并减速50%。',
      icon: 'lion',
      cooldownMs: 18000,
      firstUseDelayMs: 6000,
      range: 120,
      params: [330],
    },
    invincible(self, 2000),
    immuneToControl(self, 4000),
    showGroundEffect('whirl', self, 150),
    forEachTarget(enemies({ radius: 150, limit: 8 }), (enemy) =>
      hit(enemy, power(), { visibleEffect: 'slash' }),
    ),
    forEachTarget(enemies({ radius: 150, limit: 8 }), (enemy) => slow(enemy, { percent: 50, ms: 3000 })),
    showEffect('boost', self),
  ),
  passiveSkill(
    6011,
    {
      name: '王者光环',
      description: '所有剑士的攻击提高{0}%。',
      icon: 'glowing-star',
      params: [8],
      sharedWithCareer: HeroCareer.Sword,
    },
    changeAttributeByPercent(self, 'atk', param(0), WHOLE_BATTLE),
  ),
  passiveSkill(
    6012,
    { name: '怒目', description: '自身的暴击率提高{0}%。', icon: 'angry-face', params: [10] },
    addPercentagePoints(self, 'addCrit', param(0), WHOLE_BATTLE),
  ),
];

/** Hits up to `limit` enemies around the role, then waits. */
function spinAttack({ radius, limit, pauseMs }: { radius: number; limit: number; pauseMs: number }) {
  return sequence(
    showGroundEffect('whirl', self, radius),
    forEachTarget(enemies({ radius, limit }), (enemy) => hit(enemy, power(), { visibleEffect: 'slash' })),
    pause(pauseMs),
  );
}
