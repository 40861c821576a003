// Figures by their kind. Who draws the game installs the maker with `installAvatarMaker`; without it nothing is built.

import type { Avatar, AvatarProxy } from './avatarProxy';

export type PathHandler = (path: string) => string;
/** Gives the store of loaded pictures of a kind. Nothing in the game asks it yet: all kinds share one store. */
export type CacheProvider = () => unknown;
export type AvatarKind = 'db' | 'spn' | 'mc' | 'fgui';

export interface AvatarRequest {
  kind: AvatarKind;
  provider: CacheProvider;
  path: string;
  /** From the bottom up; the figure itself stands in "layer_role". */
  layers: readonly string[];
  /** Armature, skin or clips; the file's own without it. */
  part?: string | readonly string[] | null;
  pathHandler?: PathHandler | null;
}
export interface AvatarMaker {
  /** Both return a figure at once; it is seen when its files are loaded. */
  proxy(order: AvatarRequest): AvatarProxy;
  avatar(order: AvatarRequest): Avatar;
}

let maker: AvatarMaker | null = null;
export function setAvatarMaker(next: AvatarMaker | null): void {
  maker = next;
}

const createBuilder =
  (kind: AvatarKind) =>
  (
    provider: CacheProvider,
    path: string,
    layers?: readonly string[] | null,
    part?: AvatarRequest['part'],
    pathHandler?: PathHandler | null,
  ): AvatarProxy | null =>
    maker?.proxy({
      kind,
      provider,
      path,
      layers: layers ?? AvatarProxyFactory.getProxyDefaultLayers(),
      part,
      pathHandler,
    }) ?? null;

/** A picture without layers of its own. */
export const buildAvatar = (
  kind: AvatarKind,
  provider: CacheProvider,
  path: string,
  pathHandler?: PathHandler | null,
): Avatar | null => maker?.avatar({ kind, provider, path, layers: [], pathHandler }) ?? null;

export const AvatarProxyFactory = {
  getProxyDefaultLayers: (): string[] => [
    'layer_belowRole',
    'layer_roleTopUI',
    'layer_role',
    'layer_aboveRole',
    'layer_roleEffect',
  ],
  buildDragonBoneRoleAvatarProxy: createBuilder('db'),
  buildSpineBoneRoleAvatarProxy: createBuilder('spn'),
  buildMovieClipRoleAvatarProxy: createBuilder('mc'),
  buildFGuiRoleAvatarProxy: createBuilder('fgui'),
};

export const BattleRoleAvatarBuildUtil = {
  /** Clips ("mc") lie beside the figure, in a file "…_mc.json". With `keepPath` the path is final. */
  buildRoleAvatar(
    type: string | undefined,
    path: string,
    mcProvider: CacheProvider,
    dbProvider: CacheProvider,
    spnProvider: CacheProvider,
    fguiProvider: CacheProvider,
    pathHandler?: PathHandler | null,
    keepPath = false,
  ): AvatarProxy | null {
    switch (type) {
      case 'db':
        return AvatarProxyFactory.buildDragonBoneRoleAvatarProxy(dbProvider, path, null, null, pathHandler);
      case 'spn':
        return AvatarProxyFactory.buildSpineBoneRoleAvatarProxy(spnProvider, path, null, null, pathHandler);
      case 'mc': {
        const clips = keepPath || path.includes('_mc.json') ? path : path.replace('.json', '_mc.json');
        return AvatarProxyFactory.buildMovieClipRoleAvatarProxy(mcProvider, clips, null, null, pathHandler);
      }
      case 'fgui':
        return AvatarProxyFactory.buildFGuiRoleAvatarProxy(fguiProvider, path, null, null, pathHandler);
      default:
        console.error('role type not support!', type);
        return null;
    }
  },
};
