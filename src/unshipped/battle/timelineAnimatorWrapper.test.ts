import { expect, it, vi } from 'vitest';
import { BattleModeFactory } from '../../battle/core/scene/battleCommands';
import type { BattleScene } from '../../battle/core/scene/battleScene';
import { registerActionsAndModes } from '../../battle/mode/runBattle';
import { addScript, createRoleRecord, installTestTables } from '../../battle/testing/testBattle';
import { TimelineAnimatorWrapper } from './timelineAnimatorWrapper';

it('scripts add their own roles to an empty battlefield, on which no role dies', () => {
  installTestTables();
  registerActionsAndModes();
  const roleData = createRoleRecord({ id: 1 });
  const addRole = { actionType: 'battle_addTestRole', actionData: { roleData }, nextActions: [] };
  addScript('show.json', [
    { actionType: 'procedure', tag: '_preview_', actionData: {}, nextActions: [addRole] },
  ]);
  const build = vi.spyOn(BattleModeFactory, 'buildBattleScene');

  const preview = new TimelineAnimatorWrapper();
  preview.preview('show.json');
  const scene: BattleScene = build.mock.results[0].value;
  // New roles are invulnerable for a moment.
  const clock = scene.battleModel.getModel('clockModel');
  for (let i = 0; i < 2; i++) clock.nextLogicTick();
  const [role] = scene.battleModel.getModel('roleModel').aliveRoles();
  const { id } = role.getInfo();
  for (const damage of [300, 5000]) {
    const hit = { sourceRoleId: id, targetRoleId: id, damage, realDamageType: 0, retLostHp: 0 };
    scene.dispatcher.fire('RDE_buffCauseDamage', hit);
    expect([hit.retLostHp > 0, role.getInfo().hp]).toEqual([true, 1000]);
  }
  preview.destroy();
  expect(scene.hasDisposed()).toBe(true);
});
