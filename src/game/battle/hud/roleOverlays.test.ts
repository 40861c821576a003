import { expect, it } from 'vitest';
import { BattleModelBase } from '../../../battle/core/scene/battleModel';
import { setAvatarBackend } from '../../../battle/define/avatar/avatarProxyFactory';
import { ENEMY_CAMP } from '../../../battle/define/camps';
import type { BattleSceneRole } from '../../../battle/define/object/battleSceneRole';
import { installTestTables, TestBattle, testView } from '../../../battle/testing/testBattle';
import { Attr } from '../../../data/props';
import { RoleOverlayPlugin } from './roleOverlays';

class Labels extends RoleOverlayPlugin<string> {
  readonly seen: string[] = [];
  protected override attach(role: BattleSceneRole): string {
    const label = `over ${role.getInfo().id}`;
    this.seen.push(label);
    return label;
  }
  protected override detach(label: string): void {
    this.seen.splice(this.seen.indexOf(label), 1);
  }
  protected override onViewTick(): void {}
}

it('shows overlays above living roles only, and none in the background', () => {
  installTestTables();
  const ui = Object.assign(new BattleModelBase('uiModel'), { isHelperEnabled: true });
  testView.uiModel = ui;
  setAvatarBackend({
    proxy: () => ({ getAnimator: () => null, getContainer: () => null, dispose() {} }) as never,
    avatar: () => null as never,
  });
  const battle = new TestBattle([
    { id: 1 },
    { id: 2 },
    { id: -1, camp: ENEMY_CAMP },
    { id: -2, camp: ENEMY_CAMP },
  ]);
  const labels = new Labels(battle.scene.battleModel);
  labels.onActive();
  const listIds = (): string => labels.seen.map((label) => label.slice(5)).join();
  const setBackground = (isBack: boolean): void => {
    ui.isHelperEnabled = !isBack;
    battle.fire('UE_enterBackground', { isBack });
  };

  expect(listIds()).toBe('1,2,-1,-2');
  battle.fire('RDE_buffKill', {
    sourceRoleId: 1,
    targetRoleId: -1,
    damage: 0,
    realDamageType: 0,
    retLostHp: 0,
  });
  expect(listIds()).toBe('1,2,-2');
  battle.info(-1).setBaseValue(Attr.hp, 10);
  battle.roles.notifyRoleRevived(battle.role(-1));
  battle.roles.disposeRole(battle.role(2));
  expect(listIds()).toBe('1,-2,-1');
  setBackground(true);
  expect(listIds()).toBe('');
  setBackground(false);
  expect(listIds()).toBe('1,-1,-2');
  labels.dispose();
  expect(listIds()).toBe('');
  testView.uiModel = null;
  setAvatarBackend(null);
});
