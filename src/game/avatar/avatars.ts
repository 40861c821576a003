// Avatars: characters and effects, on the battlefield and on screens. Each has a container, an animation node, and the
// animator that plays it. Avatars are created immediately, and load their files in the background: skeletons
// through skeletonCache.ts, frame animations through movieClipAnimator.ts, still images through imageAnimator.ts.

import { reportError } from '../../base/report';
import type { PathHandler } from '../../battle/define/avatar/avatarProxyFactory';
import type { AnimatorBase } from '../../engine/anim/animator';
import { SkeletonAnimator } from '../../engine/anim/skeletonAnimator';
import { Node } from '../../engine/display/node';
import { AssetManager } from '../../framework/assets/assetManager';
import { Tween } from '../../framework/utils/tween';
import { ImageAnimator } from './imageAnimator';
import { type ClipDescription, MovieClipAnimator } from './movieClipAnimator';
import { SkeletonCache } from './skeletonCache';

type NodeProps = Record<string, number>;
export type Animator = AnimatorBase & { node: Node };

const FADE_IN_MS = 200;

/** Character or effect: a container with the animated node of its animator. */
export abstract class AnimAvatar<A extends Animator = Animator> {
  private readonly _container = new Node();
  private _isDisposed = false;

  constructor(protected readonly _animator: A) {
    this._container.addChild(_animator.node);
    _animator.bindAvatar(this);
  }
  getContainer(): Node {
    return this._container;
  }
  getAnimContainer(): Node {
    return this._animator.node;
  }
  getAnimator(): A {
    return this._animator;
  }
  /**
   * Called if the avatar's file is missing. Its clips must then end immediately, because callers wait for their
   * end.
   */
  abstract onLoadFailed(): void;
  /** Applies the position and scale from the avatar's file. */
  applyTransform(prop: NodeProps | undefined): void {
    Object.assign(this._animator.node, prop);
  }
  hasDisposed(): boolean {
    return this._isDisposed;
  }
  /** Stops and hides the avatar. If `isDeferred`, `destroyPendingAvatars` destroys its nodes later. */
  dispose(isDeferred = true): void {
    if (this._isDisposed) return;
    this._isDisposed = true;
    this._animator.stop().setPlayCallback(null);
    this._container.alpha = 0;
    if (isDeferred) pendingDestroy.push(this);
    else this.destroyNodes();
  }
  /** Destroys the nodes. */
  destroyNodes(): void {
    this._animator.dispose();
    this._container.destroy();
  }
}

/**
 * Disposed avatars. They are destroyed together, because the renderer traverses the whole field after each removal.
 */
const pendingDestroy: AnimAvatar[] = [];
export function destroyPendingAvatars(): void {
  for (const avatar of pendingDestroy.splice(0)) avatar.destroyNodes();
}

interface SkeletonConfig {
  prop?: NodeProps;
  activeSkin?: string;
  activeArmature?: string;
  skeletonPath?: string;
  texturePath?: string;
}

/** Avatar with a skeleton animation. The skeleton is shared through `SkeletonCache`. */
export class SpineBoneAvatar extends AnimAvatar<SkeletonAnimator> {
  constructor() {
    super(new SkeletonAnimator());
  }
  override onLoadFailed(): void {
    this._animator.setSkeleton(null);
  }
  setup(config: SkeletonConfig, skin: string | null, pathHandler: PathHandler): void {
    this.applyTransform(config.prop);
    if (!config.skeletonPath || !config.texturePath) {
      this.onLoadFailed();
      return;
    }
    // Cached skeletons arrive synchronously, before `load` returns.
    let isAsync = false;
    SkeletonCache.load(pathHandler(config.skeletonPath), pathHandler(config.texturePath), (skeleton) => {
      if (this.hasDisposed()) {
        SkeletonCache.release(skeleton);
        return;
      }
      this._animator.setSkeleton(skeleton, skin ?? config.activeSkin ?? 'default');
      // Fade in, because the scene was already visible without the character.
      if (isAsync) Tween.get(this._animator.node).set({ alpha: 0 }).to({ alpha: 1 }, FADE_IN_MS);
    });
    isAsync = true;
  }
  override destroyNodes(): void {
    const { skeleton } = this._animator;
    super.destroyNodes();
    SkeletonCache.release(skeleton);
  }
}

interface MovieClipConfig {
  prop?: NodeProps;
  anims?: Record<string, ClipDescription>;
}

/** Avatar with frame animations. */
export class MovieClipAvatar extends AnimAvatar<MovieClipAnimator> {
  constructor() {
    super(new MovieClipAnimator());
  }
  /** Marks the definitions as loaded. Clips without a definition end immediately. */
  override onLoadFailed(): void {
    this._animator.addClips({});
  }
  /** Adds the requested clips, by default all clips of the file. */
  setup(
    { prop, anims = {} }: MovieClipConfig,
    requestedClips: readonly string[] | null,
    pathHandler: PathHandler,
  ): void {
    this.applyTransform(prop);
    const clipNames = (requestedClips ?? Object.keys(anims)).filter((name) => Object.hasOwn(anims, name));
    const clips: Record<string, ClipDescription> = {};
    for (const name of clipNames)
      clips[name] = { ...anims[name], atlasPath: pathHandler(anims[name].atlasPath) };
    this._animator.addClips(clips);
  }
}

/** Avatar with a still image. */
export class FGuiAvatar extends AnimAvatar<ImageAnimator> {
  constructor(path: string) {
    super(new ImageAnimator(path));
  }
  /** Does nothing, because a still image has no clips for whose end a caller could wait. */
  override onLoadFailed(): void {}
}

const returnPath: PathHandler = (path) => path;

/** Types of configuration files, by the names that error messages use. */
const FILE_TYPES = {
  spn: 'spineBoneAvatarConfig',
  db: 'dragonBoneAvatarConfig',
  mc: 'movieClipAvatarConfig',
} as const;
/** Loads the configuration file of an avatar. */
function loadConfig<T>(
  avatar: AnimAvatar,
  path: string,
  typeName: keyof typeof FILE_TYPES,
  apply: (config: T) => void,
): void {
  const assets = AssetManager.instance;
  assets.loadAsset(
    path,
    () => {
      if (avatar.hasDisposed()) return;
      const wrapper = assets.getAssetWrapper<{ fileType: string; data: T } | null>(path);
      const file = wrapper.data;
      wrapper.dispose();
      if (file?.fileType === FILE_TYPES[typeName]) {
        apply(file.data);
        return;
      }
      if (file) reportError(`${path} file type not ${typeName}!${file.fileType}`);
      avatar.onLoadFailed();
    },
    /* thisArg */ null,
    'json',
  );
}

/** Builds avatars from their configuration files. */
export const AssetFactory = {
  buildSpineBoneAvatarFromPath(
    path: string,
    skin: string | null = null,
    pathHandler = returnPath,
  ): SpineBoneAvatar {
    const avatar = new SpineBoneAvatar();
    loadConfig<SkeletonConfig>(avatar, pathHandler(path), 'spn', (config) =>
      avatar.setup(config, skin, pathHandler),
    );
    return avatar;
  },
  /** Uses the same avatar class as above, because both skeleton formats are converted to one. */
  buildDragonBonesAvatarFromPath(
    path: string,
    armature: string | null = null,
    pathHandler = returnPath,
  ): SpineBoneAvatar {
    const avatar = new SpineBoneAvatar();
    loadConfig<SkeletonConfig>(avatar, pathHandler(path), 'db', (config) =>
      avatar.setup(config, armature ?? config.activeArmature ?? null, pathHandler),
    );
    return avatar;
  },
  buildMovieClipAvatarFromPath(
    path: string,
    requestedClips: readonly string[] | null = null,
    pathHandler = returnPath,
  ): MovieClipAvatar {
    const avatar = new MovieClipAvatar();
    loadConfig<MovieClipConfig>(avatar, pathHandler(path), 'mc', (config) =>
      avatar.setup(config, requestedClips, pathHandler),
    );
    return avatar;
  },
  buildFGuiAvatar: (path: string, pathHandler = returnPath): FGuiAvatar => new FGuiAvatar(pathHandler(path)),
};
