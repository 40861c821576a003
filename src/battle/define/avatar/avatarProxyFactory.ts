// Creates avatars by kind. The game sets the backend, which draws them. Without it, nothing is created.

import type { Avatar, AvatarProxy } from './avatarProxy';

export type PathHandler = (path: string) => string;
/** Returns the image cache of a kind of avatar. Unused so far: all kinds share one cache. */
type CacheProvider = () => unknown;
/**
 * Values of `avatarType` in tables: skeletal animation in one of two file formats ('db', 'spn'), frame animation ('mc'),
 * or still image ('fgui').
 */
export type AvatarKind = 'db' | 'spn' | 'mc' | 'fgui';

export interface AvatarRequest {
  kind: AvatarKind;
  path: string;
  /** From bottom to top. The avatar itself is in "layer_role". */
  layers: readonly string[];
  /** Armature, skin or clips. By default, those of the file are used. */
  variant?: string | readonly string[] | null;
  pathHandler?: PathHandler | null;
}
export interface AvatarBackend {
  // Both functions return an avatar immediately, and load its files afterwards.
  /** Creates an avatar with layers, for objects on the field. */
  proxy(request: AvatarRequest): AvatarProxy;
  /** Creates an avatar without layers, for effects. */
  avatar(request: AvatarRequest): Avatar;
}

let backend: AvatarBackend | null = null;
export function setAvatarBackend(newBackend: AvatarBackend | null): void {
  backend = newBackend;
}

type ProxyBuilder = (
  provider: CacheProvider,
  path: string,
  layers?: readonly string[],
  variant?: AvatarRequest['variant'],
  pathHandler?: PathHandler | null,
) => AvatarProxy | null;

/** Returns a function that creates avatars of one kind, by default with the default layers. */
function createBuilder(kind: AvatarKind): ProxyBuilder {
  return (_provider, path, layers = AvatarProxyFactory.getProxyDefaultLayers(), variant, pathHandler) =>
    backend?.proxy({ kind, path, layers, variant, pathHandler }) ?? null;
}

/** Creates an avatar without layers. */
export const buildAvatar = (
  kind: AvatarKind,
  path: string,
  pathHandler?: PathHandler | null,
): Avatar | null => backend?.avatar({ kind, path, layers: [], pathHandler }) ?? null;

export const AvatarProxyFactory = {
  /** From bottom to top. Despite its name, "layer_roleTopUI" is behind the role. */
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
  /**
   * Creates the avatar of a role. Movie clips ("mc") are in "…_mc.json" beside `path`. `isExactPath`: `path` is
   * already that file.
   */
  buildRoleAvatar(
    type: string | undefined,
    path: string,
    movieClipProvider: CacheProvider,
    dragonBoneProvider: CacheProvider,
    spineProvider: CacheProvider,
    imageProvider: CacheProvider,
    pathHandler?: PathHandler | null,
    isExactPath = false,
  ): AvatarProxy | null {
    const options = [/* layers */ undefined, /* variant */ undefined, pathHandler] as const;
    switch (type) {
      case 'db':
        return AvatarProxyFactory.buildDragonBoneRoleAvatarProxy(dragonBoneProvider, path, ...options);
      case 'spn':
        return AvatarProxyFactory.buildSpineBoneRoleAvatarProxy(spineProvider, path, ...options);
      case 'mc': {
        const clipPath = isExactPath || path.includes('_mc.json') ? path : path.replace('.json', '_mc.json');
        return AvatarProxyFactory.buildMovieClipRoleAvatarProxy(movieClipProvider, clipPath, ...options);
      }
      case 'fgui':
        return AvatarProxyFactory.buildFGuiRoleAvatarProxy(imageProvider, path, ...options);
      default:
        console.error('role type not support!', type);
        return null;
    }
  },
};
