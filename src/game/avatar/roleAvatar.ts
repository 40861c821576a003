// Creates the avatars that the battle rules request. `RoleAvatar` puts a character between layers for bars and effects.

import { reportError } from '../../base/report';
import type { AvatarContainer, AvatarProxy } from '../../battle/define/avatar/avatarProxy';
import {
  type AvatarBackend,
  type AvatarRequest,
  setAvatarBackend,
} from '../../battle/define/avatar/avatarProxyFactory';
import type { AnimatorBase } from '../../engine/anim/animator';
import { SkeletonNode } from '../../engine/anim/skeletonNode';
import { Node } from '../../engine/display/node';
import { type AnimAvatar, type Animator, AssetFactory } from './avatars';

const CHARACTER_LAYER = 'layer_role';
/** Minimum time that a character moves between two hit stops. */
const MIN_MOVING_MS = 250;
/** Skeleton slots of the head. Bars are placed above them. */
const HEAD_SLOTS = ['head', 'hat', 'ears'];

/** Avatar of a role, bullet or snare: a character between layers for bars and effects. */
export class RoleAvatar implements AvatarProxy {
  private readonly _container = new Node();
  private readonly _layers = new Map<string, Node>();
  /** Remaining time of the hit stop. If negative, the time since its end. */
  private _hitStopMs = -MIN_MOVING_MS;

  constructor(
    layers: readonly string[],
    private _avatar: AnimAvatar,
  ) {
    this.initLayers(layers);
    this._container.addChild(_avatar.getContainer());
  }
  /** Creates the layers, from bottom to top. `attachLayer` adds them to the scene. Does nothing if they exist already. */
  initLayers(names: readonly string[]): void {
    if (this._layers.size > 0) return;
    const character = this._avatar.getContainer();
    for (const name of names) this._layers.set(name, name === CHARACTER_LAYER ? character : new Node());
  }
  /** Adds a layer to the scene. Called at its first child, because empty layers would slow down rendering. */
  private attachLayer(layer: Node): void {
    if (layer.parent) return;
    const layers = [...this._layers.values()];
    const attachedCountBelow = layers.slice(0, layers.indexOf(layer)).filter((other) => other.parent).length;
    this._container.addChildAt(layer, attachedCountBelow);
  }

  getContainer(): Node {
    return this._container;
  }
  getAnimator(): Animator {
    return this._avatar.getAnimator();
  }
  getLayer(name: string): Node | undefined {
    return this._layers.get(name);
  }
  /** Top edge of the head relative to the feet, as a negative number. Null until the character has loaded. */
  get headTop(): number | null {
    const { node } = this._avatar.getAnimator();
    const headBox = node instanceof SkeletonNode ? node.findBounds(HEAD_SLOTS) : null;
    if (!headBox) return null;
    const { y, scaleY } = this._avatar.getAnimContainer();
    return (y + headBox.y * scaleY) * this._avatar.getContainer().scaleY;
  }
  /** Bounding box of the character on the stage. Null until the character has loaded. */
  get stageBox(): { x: number; y: number; width: number; height: number } | null {
    const { node } = this._avatar.getAnimator();
    const box = node instanceof SkeletonNode ? node.findBounds() : null;
    if (!box) return null;
    const { x, y } = node.localToGlobalEx(box.x, box.y);
    const bottomRight = node.localToGlobalEx(box.x + box.width, box.y + box.height);
    return { x, y, width: bottomRight.x - x, height: bottomRight.y - y };
  }
  setLayerVis(names: readonly string[], visible: boolean): void {
    for (const name of names) {
      const layer = this._layers.get(name);
      if (layer) layer.visible = visible;
    }
  }
  addChildToLayer(name: string, child: AvatarContainer): void {
    const layer = this._layers.get(name);
    if (!layer) return reportError(`can't find layer:${name}`);
    layer.addChild(child as Node);
    this.attachLayer(layer);
  }
  /**
   * Pauses the animation briefly after a hit, unless the last pause ended less than `MIN_MOVING_MS` ago. Rapid hits
   * would stop it permanently.
   */
  startHitStop(ms: number): void {
    if (this._hitStopMs <= -MIN_MOVING_MS) this._hitStopMs = ms;
  }
  tick(dt: number): void {
    this._hitStopMs -= dt;
    if (this._hitStopMs <= 0) this._avatar.getAnimator().tick(dt);
  }
  hasDisposed(): boolean {
    return this._avatar.hasDisposed();
  }
  dispose(): void {
    if (this._avatar.hasDisposed()) return;
    this._avatar.dispose();
    for (const layer of this._layers.values()) layer.destroy();
    this._container.destroy();
  }

  // All below is unused so far, meant for replacing the character of a role, and for playing clips through it.
  private _playSpeed = 1;
  private _curAnim = '';
  /** Replaces the character, and disposes the previous one. */
  setupAvatar(avatar: AnimAvatar): void {
    const previousAvatar = this._avatar;
    const [oldContainer, newContainer] = [previousAvatar.getContainer(), avatar.getContainer()];
    // Keep what was attached to the previous character, such as effects.
    for (const child of [...oldContainer.children])
      if (child !== previousAvatar.getAnimContainer()) newContainer.addChild(child);
    const { visible, scaleX, scaleY } = oldContainer;
    Object.assign(newContainer, { visible, scaleX, scaleY });
    this._container.addChildAt(newContainer, this._container.getChildIndex(oldContainer));
    if (this._layers.has(CHARACTER_LAYER)) this._layers.set(CHARACTER_LAYER, newContainer);
    this._avatar = avatar;
    previousAvatar.dispose();
  }
  /** Last requested clip. */
  get curAnim(): string {
    return this._curAnim;
  }
  getPlaySpeed(): number {
    return this._playSpeed;
  }
  setPlaySpeed(speed: number): void {
    this._playSpeed = this.getAnimator().playSpeed = speed;
  }
  playAnim(
    name: string,
    loop: boolean,
    startTime?: number | null,
    speed?: number | null,
    onEnd: (() => void) | null = null,
    caller: unknown = null,
  ): void {
    this._curAnim = name;
    this._playSpeed = speed ?? this._playSpeed;
    const animator: AnimatorBase = this.getAnimator();
    animator
      .resetAnim(name)
      .play(loop, startTime, speed)
      .setPlayCallback(onEnd?.bind(caller) ?? null);
  }
  /** The animator keeps its speed during a fade, so `speed` is only stored for `getPlaySpeed`. */
  fadeInAnim(
    name: string,
    fadeMs: number,
    loop: boolean,
    _startTime?: number | null,
    speed?: number | null,
    onEnd: (() => void) | null = null,
    caller: unknown = null,
  ): void {
    this._curAnim = name;
    this._playSpeed = speed ?? this._playSpeed;
    const animator: AnimatorBase = this.getAnimator();
    animator.loop = loop;
    animator.fadeTo(name, fadeMs).setPlayCallback(onEnd?.bind(caller) ?? null);
  }
}

/** `variant` is a skin, an armature or a list of clips, depending on the kind of the avatar. */
function buildAvatar({ kind, path, variant, pathHandler }: AvatarRequest): AnimAvatar {
  const toPath = pathHandler ?? undefined; // Undefined selects the default.
  const variantName = typeof variant === 'string' ? variant : null;
  switch (kind) {
    case 'spn': // Skeleton.
      return AssetFactory.buildSpineBoneAvatarFromPath(path, variantName, toPath);
    case 'db': // Skeleton, from files of another format.
      return AssetFactory.buildDragonBonesAvatarFromPath(path, variantName, toPath);
    case 'mc': // Frame-by-frame animation.
      return AssetFactory.buildMovieClipAvatarFromPath(path, Array.isArray(variant) ? variant : null, toPath);
    case 'fgui': // Still image.
      return AssetFactory.buildFGuiAvatar(path, toPath);
  }
}

const backend: AvatarBackend = {
  proxy: (request) => new RoleAvatar(request.layers, buildAvatar(request)),
  avatar: (request) => buildAvatar(request),
};
/** Enables avatars. Without this call, battles are headless. */
export const installAvatarBackend = (): void => setAvatarBackend(backend);
