// Time of the battle's rules for one tick with 300 roles and 300 bullets, beside the distance tests alone that no
// rule can do without. One core, no pictures.

import { BulletMove, ItemEffect } from '../../../src/battle/define/actions';
import { CAMPS, PLAYER } from '../../../src/battle/define/camps';
import { SceneObjectType } from '../../../src/battle/define/info/sceneObjectInfo';
import { TestBattle, useTables } from '../../../src/battle/testing/battleKit';
import { armies, useFighters } from '../../../src/battle/testing/fighters';
import { Attr } from '../../../src/data/props';
import { median, ms, type Result } from '../result';

const BULLETS = 300;
const TICKS = 600;

function shoot(battle: TestBattle, i: number): void {
  const angle = i * 2.4;
  const camp = CAMPS[i % 2];
  const bulletInfo = {
    baseInfo: {
      id: -1,
      campId: camp,
      teamId: camp,
      ownerId: camp === PLAYER ? 10 : -10,
      x: 20 + ((i * 37) % 540),
      y: 20 + ((i * 91) % 870),
      vx: Math.cos(angle),
      vy: Math.sin(angle),
      moveType: BulletMove.mirror,
      effectType: ItemEffect.damage,
      effectParam: [10],
      filterHouse: '0',
    },
    defineData: {
      defineId: -1,
      defineType: SceneObjectType.bullet,
      quality: 1,
      height: 10,
      maxSpeed: 300,
      throughTimes: -1,
      maxLifeTime: 1e9,
    },
  };
  battle.fire('BBE_addBulletByInfo', { bulletInfo });
}

/** Every role against every other and every bullet against every role, once. */
function bareTests(battle: TestBattle): number {
  const roles = battle.roles.aliveRoles().map((role) => role.getInfo().getPosition());
  const bullets = (battle.items.getItemByType(SceneObjectType.bullet) ?? []).map((bullet) =>
    bullet.getInfo().getPosition(),
  );
  const started = performance.now();
  let near = 0;
  for (const list of [roles, bullets])
    for (const a of list)
      for (const b of roles) {
        const x = a.x - b.x;
        const y = a.y - b.y;
        if (x * x + y * y < 400) near++;
      }
  return near < 0 ? 0 : performance.now() - started;
}

export function benchBattle(isShort = false): Result[] {
  useTables();
  useFighters();
  const roles = armies(149).map((role) => ({ ...role, props: { ...role.props, [Attr.hp]: 1e9 } }));
  const battle = new TestBattle(roles, 7);
  battle.tick(60);
  for (let i = 0; i < BULLETS; i++) shoot(battle, i);
  battle.tick(200);
  const rules: number[] = [];
  const bare: number[] = [];
  for (let i = 0; i < (isShort ? 5 : TICKS); i++) {
    const started = performance.now();
    battle.tick();
    rules.push(performance.now() - started);
    bare.push(bareTests(battle));
  }
  const [tick, tests] = [median(rules), median(bare)];
  const bullets = battle.items.getItemByType(SceneObjectType.bullet)?.length ?? 0;
  return [
    {
      what: `battle of ${battle.roles.aliveRoles().length} roles and ${bullets} bullets, a tick`,
      value: ms(tick),
      baseline: `${ms(tests)} bare distance tests`,
      ratio: tick / tests,
      goal: 'under 4 ms',
      good: tick < 4,
    },
  ];
}
