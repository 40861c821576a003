import { afterEach, expect, it } from 'vitest';
import {
  AvatarProxyFactory,
  type AvatarRequest,
  BattleRoleAvatarBuildUtil,
  setAvatarBackend,
} from './avatarProxyFactory';

const noCache = (): null => null;

afterEach(() => setAvatarBackend(null));

it('requests avatars with the given layers and skin, or with the defaults', () => {
  const requests: AvatarRequest[] = [];
  const record = (request: AvatarRequest): never => {
    requests.push(request);
    return {} as never;
  };
  setAvatarBackend({ proxy: record, avatar: record });
  AvatarProxyFactory.buildSpineBoneRoleAvatarProxy(noCache, 'cat.json', ['layer_role'], 'gold');
  const buildRole = (path: string, isExactPath?: boolean): unknown =>
    BattleRoleAvatarBuildUtil.buildRoleAvatar(
      'mc',
      path,
      noCache,
      noCache,
      noCache,
      noCache,
      /* pathHandler */ null,
      isExactPath,
    );
  buildRole('fire.json');
  buildRole('fire_mc.json');
  buildRole('fire.json', /* isExactPath */ true);
  const layers = ['layer_belowRole', 'layer_roleTopUI', 'layer_role', 'layer_aboveRole', 'layer_roleEffect'];
  expect(requests).toEqual([
    { kind: 'spn', path: 'cat.json', layers: ['layer_role'], variant: 'gold' },
    { kind: 'mc', path: 'fire_mc.json', layers, pathHandler: null },
    { kind: 'mc', path: 'fire_mc.json', layers, pathHandler: null },
    { kind: 'mc', path: 'fire.json', layers, pathHandler: null },
  ]);
});
