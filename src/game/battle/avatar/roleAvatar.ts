// Where a fighter gets his picture. The rules of the battle ask for it by its kind and its file: `build` makes the
// figure, and RoleAvatar holds it between layers for bars, marks and effects.

import { reportError } from '../../../base/report';
import type { AvatarContainer, AvatarProxy } from '../../../battle/define/avatar/avatarProxy';
import {
  type AvatarMaker,
  type AvatarRequest,
  setAvatarMaker,
} from '../../../battle/define/avatar/avatarProxyFactory';
import type { AnimatorBase } from '../../../engine/anim/animator';
import { SkeletonNode } from '../../../engine/anim/skeletonNode';
import { Node } from '../../../engine/display/node';
import { type AnimAvatar, AssetFactory } from './avatars';

const FIGURE_LAYER = 'layer_role';
/** So long a figure moves at least between two stops. */
const MIN_MOVING_MS = 250;
/** Pieces of a figure above which its bar hangs. */
const HEAD_SLOTS = ['head', 'hat', 'ears'];

/** What a role, a bullet or a snare looks like: its figure among layers for bars, marks and effects. */
export class RoleAvatar implements AvatarProxy {
  private readonly _container = new Node();
  private readonly _layers = new Map<string, Node>();
  /** For how many ms the figure still stands; below 0, for how many it has moved again. */
  private _held = -MIN_MOVING_MS;

  constructor(
    layers: readonly string[],
    private _avatar: AnimAvatar,
  ) {
    this.initLayers(layers);
    this._container.addChild(_avatar.getContainer());
  }
  /** Makes the layers, the lowest first. Once they are there, another call changes nothing. */
  initLayers(names: readonly string[]): void {
    if (this._layers.size > 0) return;
    const figure = this._avatar.getContainer();
    for (const name of names) this._layers.set(name, name === FIGURE_LAYER ? figure : new Node());
  }
  /** Most layers of most roles stay empty: only those that hold something are drawn. */
  private attachLayer(layer: Node): void {
    if (layer.parent) return;
    const all = [...this._layers.values()];
    const below = all.slice(0, all.indexOf(layer)).filter((each) => each.parent).length;
    this._container.addChildAt(layer, below);
  }

  getContainer(): Node {
    return this._container;
  }
  getAnimator(): any {
    return this._avatar.getAnimator();
  }
  getLayer(name: string): Node | undefined {
    return this._layers.get(name);
  }
  /** Upper edge of the head, from the feet: a negative number. Null as long as the figure's files haven't come. */
  get headTop(): number | null {
    const { node } = this._avatar.getAnimator();
    const head = node instanceof SkeletonNode ? node.boxOf(HEAD_SLOTS) : null;
    const { y, scaleY } = this._avatar.getAnimContainer();
    return head && (y + head.y * scaleY) * this._avatar.getContainer().scaleY;
  }
  /** The part of the stage that the figure covers; null as long as its files haven't come. */
  get stageBox(): { x: number; y: number; width: number; height: number } | null {
    const { node } = this._avatar.getAnimator();
    const box = node instanceof SkeletonNode ? node.boxOf() : null;
    if (!box) return null;
    const { x, y } = node.localToGlobalEx(box.x, box.y);
    const end = node.localToGlobalEx(box.x + box.width, box.y + box.height);
    return { x, y, width: end.x - x, height: end.y - y };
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
  /** Stops the figure for so many ms, but not again at once: a hail of blows would turn it to stone. */
  freeze(ms: number): void {
    if (this._held <= -MIN_MOVING_MS) this._held = ms;
  }
  tick(dt: number): void {
    this._held -= dt;
    if (this._held <= 0) this._avatar.getAnimator().tick(dt);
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

  // Unused so far: for roles whose figure is exchanged, and who plays clips through them.
  private _playSpeed = 1;
  private _curAnim = '';
  /** Puts another figure in place of the present one, which is disposed. */
  setupAvatar(avatar: AnimAvatar): void {
    const before = this._avatar;
    const [old, figure] = [before.getContainer(), avatar.getContainer()];
    for (const child of [...old.children]) if (child !== before.getAnimContainer()) figure.addChild(child);
    const { visible, scaleX, scaleY } = old;
    Object.assign(figure, { visible, scaleX, scaleY });
    this._container.addChildAt(figure, this._container.getChildIndex(old));
    if (this._layers.has(FIGURE_LAYER)) this._layers.set(FIGURE_LAYER, figure);
    this._avatar = avatar;
    before.dispose();
  }
  /** The clip that was asked for last. */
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
    ended: (() => void) | null = null,
    caller: unknown = null,
  ): void {
    this._curAnim = name;
    this._playSpeed = speed ?? this._playSpeed;
    const animator: AnimatorBase = this.getAnimator();
    animator
      .resetAnim(name)
      .play(loop, startTime, speed)
      .setPlayCallback(ended?.bind(caller) ?? null);
  }
  /** `speed` is what `getPlaySpeed` tells from now on; the figure itself moves on as fast as before. */
  fadeInAnim(
    name: string,
    fadeMs: number,
    loop: boolean,
    _startTime?: number | null,
    speed?: number | null,
    ended: (() => void) | null = null,
    caller: unknown = null,
  ): void {
    this._curAnim = name;
    this._playSpeed = speed ?? this._playSpeed;
    const animator: AnimatorBase = this.getAnimator();
    animator.loop = loop;
    animator.fadeTo(name, fadeMs).setPlayCallback(ended?.bind(caller) ?? null);
  }
}

function build({ kind, path, part, pathHandler }: AvatarRequest): AnimAvatar {
  const pathOf = pathHandler ?? undefined;
  const name = typeof part === 'string' ? part : null;
  switch (kind) {
    case 'spn':
      return AssetFactory.buildSpineBoneAvatarFromPath(path, name, pathOf);
    case 'db':
      return AssetFactory.buildDragonBonesAvatarFromPath(path, name, pathOf);
    case 'mc':
      return AssetFactory.buildMovieClipAvatarFromPath(path, Array.isArray(part) ? part : null, pathOf);
    case 'fgui':
      return AssetFactory.buildFGuiAvatar(path, pathOf);
  }
}

const maker: AvatarMaker = {
  proxy: (order) => new RoleAvatar(order.layers, build(order)),
  avatar: (order) => build(order) as never,
};
/** From now on battles are drawn: without this the rules get no figures. */
export const installAvatarMaker = (): void => setAvatarMaker(maker);
