// Skills of the Shadow Legion: one set for each fighting style, and individual ones for every boss.

import {
  allMonsters,
  type BossId,
  type FightingStyle,
  type MonsterDefinition,
  type MonsterId,
} from '../world/monsters';
import {
  addPercentagePoints,
  addShield,
  allies,
  areaEffect,
  burn,
  changeAttributeByPercent,
  dashTo,
  enemies,
  forEachTarget,
  freeze,
  heal,
  healOverTime,
  hit,
  invincible,
  param,
  poison,
  power,
  push,
  self,
  shake,
  shoot,
  showEffect,
  showGroundEffect,
  showThrust,
  slow,
  stun,
  summon,
  target,
} from './actions';
import { activeSkill, attack, rangedAttack, type Skill, ultimateSkill } from './defineSkill';
import { pause, repeat, type Step, sequence } from './script';

/** Units that monsters summon. */
const UNIT_IDS = {
  pumpkin: 2003,
  skeleton: 2006,
  skeletonArcher: 2007,
  explodingPumpkin: 2015,
  skeletonPikeman: 2021,
  skeletonGuard: 2028,
} satisfies Record<string, MonsterId>;

const MELEE_ANIMATION = { anim: 'slash', windUpMs: 260, recoveryMs: 180 };
const SHOOT_ANIMATION = { anim: 'shoot', windUpMs: 340, recoveryMs: 180 };
const CAST_ANIMATION = { anim: 'cast', windUpMs: 380, recoveryMs: 200 };

const MELEE_TEXT = '挥出一击，造成攻击{0}%的伤害。';
const meleeAttack = (id: number, { range = 62, cooldownMs = 1200 } = {}): Skill[] =>
  attack(
    id,
    { ...MELEE_ANIMATION, name: '重击', description: MELEE_TEXT, cooldownMs, range, params: [100] },
    hit(target, power(), { visibleEffect: 'slash' }),
  );
/** Basic attack of monsters that cast spells. */
const casterAttack = (
  id: number,
  projectileKind: 'fire' | 'ice' | 'shadow' | 'nature',
  onHit?: (enemy: string) => Step,
): Skill[] =>
  rangedAttack(
    id,
    {
      ...CAST_ANIMATION,
      name: '法球',
      description: '掷出法球，造成攻击{0}%的伤害。',
      cooldownMs: 1700,
      range: 215,
      params: [100],
    },
    {
      kind: projectileKind,
      damage: power(),
      element: projectileKind === 'fire' || projectileKind === 'ice' ? projectileKind : 'none',
      speed: 360,
      target,
      ...(onHit && { onHit }),
    },
  );

/** Kills the role that uses the skill, with ten times its health, so that nothing can reduce the damage enough. */
const selfDestruct = hit(self, 1000, { percentOf: 'maxHp', isUndodgeable: true, visibleEffect: '' });

/** Attack of the imp that throws fire instead of stones. */
const FIRE_ATTACK_ID = 20090;
/** Basic attack of giants and bosses, which hits up to three enemies in front of them. */
const heavyAttack = (id: number, name: string, { damagePercent = 100, cooldownMs = 1600 } = {}): Skill[] =>
  attack(
    id,
    {
      ...MELEE_ANIMATION,
      windUpMs: 380,
      recoveryMs: 260,
      name,
      description: '重击面前的敌人，造成攻击{0}%的伤害。',
      cooldownMs,
      range: 105,
      params: [damagePercent],
    },
    forEachTarget(enemies({ coneAhead: { radius: 125, degrees: 120 }, limit: 3 }), (enemy) =>
      hit(enemy, power(), { visibleEffect: 'slash' }),
    ),
  );
/**
 * Creates the skills of each fighting style. `id` is the first skill ID: the basic attack uses `id` and `id + 1`, an
 * active skill `id + 2`. `tier` is the strength of the monster.
 */
const SKILLS_BY_STYLE: Record<Exclude<FightingStyle, 'boss'>, (id: number, tier: number) => Skill[]> = {
  melee: (id) => meleeAttack(id),
  runner: (id) => meleeAttack(id, { range: 58, cooldownMs: 900 }),
  guard: (id, tier) => [
    activeSkill(
      id + 2,
      {
        ...MELEE_ANIMATION,
        name: '架盾',
        description: '举起盾牌，挡下{0}次攻击。',
        icon: 'shield',
        cooldownMs: 9000,
        firstUseDelayMs: 1500,
        range: 120,
        params: [Math.ceil(tier / 2)],
      },
      addShield(self, { hits: param(0), ms: 6000 }),
    ),
    ...meleeAttack(id, { cooldownMs: 1350 }),
  ],
  thrust: (id) => [
    ...attack(
      id,
      {
        anim: 'thrust',
        windUpMs: 300,
        recoveryMs: 180,
        name: '长枪',
        description: MELEE_TEXT,
        cooldownMs: 1300,
        range: 105,
        params: [100],
      },
      showThrust(115),
      hit(target, power()),
    ),
  ],
  shoot: (id) =>
    rangedAttack(
      id,
      {
        ...SHOOT_ANIMATION,
        name: '射箭',
        description: '射出一箭，造成攻击{0}%的伤害。',
        cooldownMs: 1500,
        range: 240,
        params: [100],
      },
      { kind: 'arrow', damage: power(), speed: 470, target },
    ),
  throw: (id) =>
    rangedAttack(
      id,
      {
        ...SHOOT_ANIMATION,
        name: '投掷',
        description: '抛出重物，落地对一小片敌人造成攻击{0}%的伤害。',
        cooldownMs: 2400,
        range: 230,
        params: [120],
      },
      {
        kind: id === FIRE_ATTACK_ID ? 'fire' : 'stone',
        arcDurationMs: 750,
        target,
        onFlightEnd: (impactPoint) =>
          forEachTarget(enemies({ center: impactPoint, radius: 48, limit: 4 }), (enemy) =>
            hit(enemy, power()),
          ),
      },
    ),
  selfDestruct: (id) =>
    attack(
      id,
      {
        ...MELEE_ANIMATION,
        windUpMs: 420,
        name: '自爆',
        description: '炸开自己，对周围造成攻击{0}%的伤害。',
        cooldownMs: 3000,
        range: 60,
        params: [320],
      },
      forEachTarget(enemies({ radius: 92 }), (enemy) =>
        hit(enemy, power(), { element: 'fire', isUndodgeable: true }),
      ),
      selfDestruct,
    ),
  charge: (id) => [
    activeSkill(
      id + 2,
      {
        ...MELEE_ANIMATION,
        anim: 'charge',
        windUpMs: 160,
        name: '冲撞',
        description: '撞向敌人，造成攻击{0}%的伤害并击退。',
        icon: 'boar',
        cooldownMs: 9000,
        firstUseDelayMs: 0,
        range: 210,
        params: [160],
      },
      dashTo(target, { speed: 480 }),
      hit(target, power()),
      push(target, 45),
    ),
    ...meleeAttack(id),
  ],
  burn: (id) => casterAttack(id, 'fire', (enemy) => burn(enemy, { percent: 12, ms: 3000, stacks: 2 })),
  freeze: (id, tier) => [
    activeSkill(
      id + 2,
      {
        ...CAST_ANIMATION,
        name: '冻气',
        description: '冻住敌人1秒，造成攻击{0}%的冰霜伤害。',
        icon: 'ice',
        cooldownMs: 10000,
        firstUseDelayMs: 3000,
        range: 150,
        params: [100 + tier * 10],
      },
      hit(target, power(), { element: 'ice' }),
      freeze(target, 1000),
    ),
    ...casterAttack(id, 'ice', (enemy) => slow(enemy, { percent: 20, ms: 1500 })),
  ],
  poison: (id) =>
    attack(
      id,
      {
        ...CAST_ANIMATION,
        name: '毒粉',
        description: '喷出毒粉，造成攻击{0}%的伤害并使敌人中毒。',
        cooldownMs: 1900,
        range: 85,
        params: [70],
      },
      forEachTarget(enemies({ radius: 95, limit: 3 }), (enemy) =>
        sequence(
          hit(enemy, power(), { visibleEffect: 'nature' }),
          poison(enemy, { percent: 8, ms: 4000, stacks: 3 }),
        ),
      ),
    ),
  heal: (id) => [
    activeSkill(
      id + 2,
      {
        ...CAST_ANIMATION,
        name: '治愈孢子',
        description: '治疗伤势最重的2名同伴，恢复攻击{0}%的生命。',
        icon: 'mushroom',
        cooldownMs: 6500,
        firstUseDelayMs: 2500,
        params: [180],
        requiredInjuredTarget: allies({ radius: 220 }),
      },
      forEachTarget(allies({ radius: 220, limit: 2, prefer: 'lowestHealth' }), (ally) => heal(ally, power())),
    ),
    ...casterAttack(id, 'nature'),
  ],
  summon: (id) => [
    activeSkill(
      id + 2,
      {
        ...CAST_ANIMATION,
        name: '唤骨',
        description: '召唤一名骷髅兵。',
        icon: 'skull',
        cooldownMs: 14000,
        firstUseDelayMs: 3500,
        range: 320,
      },
      summon(UNIT_IDS.skeleton, { percent: 45, dx: 40, dy: 10 }),
    ),
    ...casterAttack(id, 'shadow'),
  ],
  giant: (id) => heavyAttack(id, '巨力'),
};

// Slow animations for the strongest skills, so that players see them coming.
const HEAVY_ANIMATION = { ...MELEE_ANIMATION, windUpMs: 620, recoveryMs: 300 };
const SPELL_ANIMATION = { ...CAST_ANIMATION, windUpMs: 620, recoveryMs: 300 };

/** Creates the skills of each boss, by its unit ID. The ultimate skill is `id + 3`. */
const SKILLS_BY_BOSS: Record<BossId, (id: number) => Skill[]> = {
  3001: (id) => [
    ultimateSkill(
      id + 3,
      {
        ...HEAVY_ANIMATION,
        name: '鬼王震地',
        description: '大棒砸地，对周围敌人造成攻击{0}%的伤害并眩晕1秒。',
        icon: 'collision',
        cooldownMs: 13000,
        firstUseDelayMs: 5000,
        range: 120,
        params: [220],
      },
      shake,
      showGroundEffect('slam', self, 150),
      forEachTarget(enemies({ radius: 150 }), (enemy) => sequence(hit(enemy, power()), stun(enemy, 1000))),
    ),
    ...heavyAttack(id, '大棒'),
  ],
  3002: (id) => [
    ultimateSkill(
      id + 3,
      {
        ...SPELL_ANIMATION,
        name: '南瓜大军',
        description: '从地里叫出3名南瓜兵。',
        icon: 'jack-o-lantern',
        cooldownMs: 15000,
        firstUseDelayMs: 4000,
        range: 500,
      },
      summon(UNIT_IDS.pumpkin, { percent: 25, dx: -60, dy: 30 }),
      summon(UNIT_IDS.pumpkin, { percent: 25, dx: 60, dy: 30 }),
      summon(UNIT_IDS.explodingPumpkin, { percent: 25, dx: 0, dy: 50 }),
    ),
    ...heavyAttack(id, '藤鞭'),
  ],
  3003: (id) => [
    ultimateSkill(
      id + 3,
      {
        ...HEAVY_ANIMATION,
        anim: 'charge',
        windUpMs: 420,
        name: '青鬼冲阵',
        description: '直冲敌阵，对落点周围造成攻击{0}%的伤害并击退。',
        icon: 'dashing-away',
        cooldownMs: 11000,
        firstUseDelayMs: 3500,
        range: 330,
        params: [200],
      },
      dashTo(target, { speed: 560 }),
      showGroundEffect('slam', self, 140),
      forEachTarget(enemies({ radius: 140 }), (enemy) => hit(enemy, power())),
      forEachTarget(enemies({ radius: 140, includesHouses: false }), (enemy) => push(enemy, 70)),
    ),
    ...heavyAttack(id, '斩马刀', { damagePercent: 105, cooldownMs: 1400 }),
  ],
  3004: (id) => [
    ultimateSkill(
      id + 3,
      {
        ...SPELL_ANIMATION,
        name: '亡兵再起',
        description: '召唤2名骷髅兵，并为自己挡下5次攻击。',
        icon: 'skull-and-crossbones',
        cooldownMs: 14000,
        firstUseDelayMs: 4000,
        range: 400,
      },
      addShield(self, { hits: 5, ms: 8000 }),
      summon(UNIT_IDS.skeleton, { percent: 30, dx: -55, dy: 30 }),
      summon(UNIT_IDS.skeletonPikeman, { percent: 30, dx: 55, dy: 30 }),
    ),
    ...heavyAttack(id, '骨剑', { damagePercent: 105 }),
  ],
  3005: (id) => [
    ultimateSkill(
      id + 3,
      {
        ...SPELL_ANIMATION,
        name: '毒息',
        description: '喷出毒雾，4秒内每半秒造成攻击{0}%的伤害。',
        icon: 'dragon-face',
        cooldownMs: 13000,
        firstUseDelayMs: 4500,
        range: 260,
        params: [48],
      },
      areaEffect({
        kind: 'poison',
        center: target,
        radius: 130,
        durationMs: 4100,
        damage: power(),
        onTick: (enemy) => slow(enemy, { percent: 30, ms: 900 }),
      }),
    ),
    ...heavyAttack(id, '龙爪', { damagePercent: 110 }),
  ],
  3006: (id) => [
    ultimateSkill(
      id + 3,
      {
        ...HEAVY_ANIMATION,
        name: '熔岩喷发',
        description: '岩浆四溅，对周围造成攻击{0}%的火焰伤害并留下火海。',
        icon: 'volcano',
        cooldownMs: 14000,
        firstUseDelayMs: 5000,
        range: 140,
        params: [210, 30],
      },
      shake,
      showGroundEffect('fireWave', self, 160),
      forEachTarget(enemies({ radius: 160 }), (enemy) =>
        sequence(hit(enemy, power(), { element: 'fire' }), burn(enemy, { percent: 12, ms: 4000 })),
      ),
      areaEffect({
        kind: 'fire',
        center: self,
        radius: 120,
        durationMs: 4100,
        damage: power(1),
        element: 'fire',
      }),
    ),
    activeSkill(
      id + 2,
      {
        ...HEAVY_ANIMATION,
        name: '岩甲',
        description: '受到的伤害降低{0}%，持续6秒。',
        icon: 'rock',
        cooldownMs: 15000,
        firstUseDelayMs: 9000,
        range: 400,
        params: [45],
      },
      addPercentagePoints(self, 'damageDown', param(0), { ms: 6000, visibleEffect: 'guard' }),
    ),
    ...heavyAttack(id, '岩拳', { damagePercent: 115, cooldownMs: 1900 }),
  ],
  3007: (id) => [
    ultimateSkill(
      id + 3,
      {
        ...SPELL_ANIMATION,
        name: '永夜寒潮',
        description: '冻结大片敌人1.2秒，造成攻击{0}%的冰霜伤害。',
        icon: 'new-moon-face',
        cooldownMs: 14000,
        firstUseDelayMs: 5000,
        range: 280,
        params: [170],
      },
      showGroundEffect('iceWave', target, 140),
      forEachTarget(enemies({ center: target, radius: 140 }), (enemy) =>
        sequence(hit(enemy, power(), { element: 'ice' }), freeze(enemy, 1200)),
      ),
    ),
    activeSkill(
      id + 2,
      {
        ...SPELL_ANIMATION,
        name: '亡灵契约',
        description: '召唤2名骷髅兵，并持续恢复生命。',
        icon: 'scroll',
        cooldownMs: 17000,
        firstUseDelayMs: 9000,
        range: 500,
      },
      summon(UNIT_IDS.skeletonGuard, { percent: 22, dx: -55, dy: 30 }),
      summon(UNIT_IDS.skeletonArcher, { percent: 22, dx: 55, dy: 30 }),
      healOverTime(self, { percent: 40, ms: 4000 }),
    ),
    ...casterAttack(id, 'shadow'),
  ],
  3008: (id) => [
    ultimateSkill(
      id + 3,
      {
        ...SPELL_ANIMATION,
        name: '焚天火海',
        description: '火球连落3次，每次对一片敌人造成攻击{0}%的火焰伤害并灼烧。',
        icon: 'fire',
        cooldownMs: 14000,
        firstUseDelayMs: 5000,
        range: 320,
        params: [120],
      },
      repeat(
        3,
        sequence(
          shoot({
            kind: 'fire',
            fallsFromSky: true,
            scale: 2.4,
            target,
            onFlightEnd: (impactPoint) =>
              sequence(
                // Drawn on the target, because the projectile's own image disappears when it lands.
                showGroundEffect('fireWave', target, 130),
                forEachTarget(enemies({ center: impactPoint, radius: 130 }), (enemy) =>
                  sequence(
                    hit(enemy, power(), { element: 'fire' }),
                    burn(enemy, { percent: 10, ms: 3000, stacks: 2 }),
                  ),
                ),
              ),
          }),
          pause(260),
        ),
      ),
    ),
    activeSkill(
      id + 2,
      {
        ...HEAVY_ANIMATION,
        name: '魔龙怒吼',
        description: '无敌1.5秒，攻速提高{0}%，持续8秒。',
        icon: 'angry-face-with-horns',
        cooldownMs: 18000,
        firstUseDelayMs: 10000,
        range: 500,
        params: [40],
      },
      invincible(self, 1500),
      changeAttributeByPercent(self, 'atkSpeed', param(0), { ms: 8000, visibleEffect: 'boost' }),
      showEffect('taunt', self),
    ),
    ...heavyAttack(id, '龙爪', { damagePercent: 120 }),
  ],
};

/** Returns the skills of a monster. Their IDs start at its own ID × 10. */
export function skillsOf({ id, fightingStyle, tier }: MonsterDefinition): Skill[] {
  const firstSkillId = id * 10;
  if (fightingStyle !== 'boss') return SKILLS_BY_STYLE[fightingStyle](firstSkillId, tier);
  const createBossSkills = SKILLS_BY_BOSS[id as BossId];
  if (!createBossSkills) throw new Error(`boss ${id} needs its skills in SKILLS_BY_BOSS`);
  return createBossSkills(firstSkillId);
}

export const monsterSkills: Skill[] = allMonsters.flatMap(skillsOf);
