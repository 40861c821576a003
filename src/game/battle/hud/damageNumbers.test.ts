import fs from 'node:fs';
import { expect, it, vi } from 'vitest';
import { BattleModelBase } from '../../../battle/core/scene/battleModel';
import { ENEMY_CAMP } from '../../../battle/define/camps';
import { installTestTables, TestBattle, testView } from '../../../battle/testing/testBattle';
import { AssetManager } from '../../../framework/assets/assetManager';
import { SceneRoleDamageNumberPlugin } from './damageNumbers';

it('the battle font has a texture for each character of the damage numbers', () => {
  const { frames } = JSON.parse(fs.readFileSync('res/battle/font/battlefont.json', 'utf8'));
  const requested = new Set<string>();
  const getTexture = (name: string): null => {
    requested.add(name);
    return null;
  };
  vi.spyOn(AssetManager.instance, 'loadAsset').mockImplementation((_path, callback) => callback!(null!));
  vi.spyOn(AssetManager.instance, 'getAssetWrapper').mockReturnValue({ getTexture, dispose() {} } as never);
  installTestTables();
  testView.uiModel = Object.assign(new BattleModelBase('uiModel'), {
    isHelperEnabled: true,
    addUIView() {},
    getSceneUI: () => ({ y: 0 }),
    toDisplayY: (y: number) => y,
    updateSceneEffectPos() {},
  });
  const battle = new TestBattle([{ id: 1 }, { id: -1, camp: ENEMY_CAMP }]);
  const numbers = new SceneRoleDamageNumberPlugin(battle.scene.battleModel);
  numbers.onActive();
  for (const id of [1, -1])
    for (const isCritical of [false, true]) {
      const notice = { targetRole: battle.role(id), reason: 1, isCritical, damage: 12_000 };
      battle.fire('RE_heal', notice as never);
      battle.fire('RE_roleDamage', notice as never);
    }
  const styleCount = 5;
  expect([...requested].filter((name) => name.endsWith('万.png'))).toHaveLength(styleCount);
  expect([...requested].filter((name) => !frames[name])).toEqual([]);
  numbers.dispose();
  testView.uiModel = null;
});
