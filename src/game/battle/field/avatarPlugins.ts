// Effects of skills and events: plays them, aligns them with their role, and removes them at the end.

import type { AppEvent } from '../../../base/events';
import type { BattleEvents } from '../../../battle/core/scene/battleDispatcher';
import type { Avatar } from '../../../battle/define/avatar/avatarProxy';
import { type AvatarKind, buildAvatar } from '../../../battle/define/avatar/avatarProxyFactory';
import type { BattleSceneRole } from '../../../battle/define/object/battleSceneRole';
import { isSceneObject } from '../../../battle/define/object/sceneObjects';
import type {
  BattleEffectView,
  FollowRequest,
  RoleEffect,
  SceneEffect,
  TweenRequest,
} from '../../../battle/define/viewRequests';
import type { Node } from '../../../engine/display/node';
import { BattleViewPlugin } from '../viewPlugin';

/** Maximum number of visible effects on a target. More would hide it. */
const MAX_EFFECTS_PER_TARGET = 2;

/** Advances the animations of effects. */
export class TimelineNewAvatarDrivePlugin extends BattleViewPlugin {
  /** Active effects. The value is true if a role has caused the effect: the number of these is limited per target. */
  private readonly _activeEffects = new Map<Avatar, boolean>();
  private _followRequests: FollowRequest[] = [];

  protected override setListeners(_isOn: boolean, method: 'on' | 'off'): void {
    this.dispatcher[method]('UE_timelineAddAvatar', this.onAdd, this);
    this.dispatcher[method]('UE_timelineAvatarDispose', this.onDispose, this);
    this.dispatcher[method]('UE_timelineAvatarFollow', this.onAvatarFollow, this);
    this.dispatcher[method]('CE_viewTickEvent', this.onViewTick, this);
    this.dispatcher[method]('UE_enterBackground', this.onBackground, this);
  }
  private onAdd({ data }: AppEvent<{ avatar: Avatar; sourceRole?: BattleSceneRole | null }>): void {
    this._activeEffects.set(data.avatar, Boolean(data.sourceRole));
  }
  private onDispose({ data }: AppEvent<BattleEvents['UE_timelineAvatarDispose']>): void {
    if (!isSceneObject(data.avatar)) this._activeEffects.delete(data.avatar);
  }
  private onAvatarFollow({ data }: AppEvent<FollowRequest>): void {
    this._followRequests.push(data);
    this.rotateToTarget(data);
    this.alignWithRole(data);
  }
  /** Rotates an effect towards the target of its role, as displayed: `CrowdLayout` moves characters in a crowd. */
  private rotateToTarget({ avatarContainer, followContainer, followRoleId = 0 }: FollowRequest): void {
    const targetId = this._roleModel.getAliveRoleById(followRoleId)?.getInfo().lockTargetId ?? 0;
    const target = this._roleModel.getAliveRoleById(targetId)?.getAvatarProxy()?.getContainer() as
      | Node
      | undefined;
    const source = followContainer as Node | undefined;
    if (source && target)
      avatarContainer.rotation = (Math.atan2(target.y - source.y, target.x - source.x) * 180) / Math.PI;
  }
  private onBackground({ data: { isBack: isInBackground } }: AppEvent<{ isBack: boolean }>): void {
    if (isInBackground) this.disposeAvatars();
  }

  private onViewTick(): void {
    const dt = this._clockModel.getViewDeltTime();
    const effectCounts = new Map<Node, number>();
    // Copied, because callbacks of `tick` can add effects.
    for (const [avatar, hasSource] of [...this._activeEffects]) {
      if (avatar.hasDisposed()) {
        this._activeEffects.delete(avatar);
        continue;
      }
      if (hasSource) this.limitEffects(avatar.getContainer() as Node, effectCounts);
      avatar.getAnimator()?.tick(dt);
    }
    this._followRequests = this._followRequests.filter((request) => this.alignWithRole(request));
  }
  /** Hides the effect if its target already shows `MAX_EFFECTS_PER_TARGET` others. */
  private limitEffects(effect: Node, effectCounts: Map<Node, number>): void {
    const target = effect.parent;
    if (!target) return;
    // Effects that are placed directly in a layer of the field or screen have no target.
    if (target.parent === this.ui.getSceneUI() || target.parent === this.ui.getRootUI()) return;
    const count = (effectCounts.get(target) ?? 0) + 1;
    effectCounts.set(target, count);
    effect.visible = count <= MAX_EFFECTS_PER_TARGET;
  }
  /** Mirrors and rotates an effect with its role. Returns false if one of them was destroyed. */
  private alignWithRole(request: FollowRequest): boolean {
    const {
      avatarContainer: effect,
      itemContainer: owner,
      followContainer: source,
      followRoleId: sourceRoleId,
      followDir: rotatesWithSource,
    } = request;
    if (effect.destroyed || !owner || owner.destroyed || source?.destroyed) return false;
    // A negative `scaleX` mirrors a view. If both the owner and the source are mirrored, the effect isn't.
    const requiredSign = (owner.scaleX > 0 ? 1 : -1) * (source?.scaleX ?? 1);
    const isAligned = requiredSign > 0 === effect.scaleX > 0;
    if (!isAligned) effect.scaleX = -effect.scaleX;
    const role =
      rotatesWithSource && sourceRoleId ? this._roleModel.getAliveRoleById(sourceRoleId) : undefined;
    if (role) effect.rotation = role.getInfo().dir;
    return true;
  }
  private disposeAvatars(): void {
    for (const avatar of this._activeEffects.keys()) if (!avatar.hasDisposed()) avatar.dispose();
    this._activeEffects.clear();
  }
  override dispose(): void {
    this.disposeAvatars();
    super.dispose();
  }
}

/** Shows effects that don't belong to a role: see `UIModel.addEffectToScene`. */
export class SceneEffectViewPlugin extends BattleViewPlugin {
  protected override setListeners(_isOn: boolean, method: 'on' | 'off'): void {
    this.dispatcher[method]('UE_addSceneEffect', this.onAdd, this);
    this.dispatcher[method]('UE_removeSceneEffect', this.onRemove, this);
  }
  private onAdd({ data }: AppEvent<SceneEffect>): void {
    const { avatar, sceneLayer, x, y } = data;
    const container = avatar.getContainer()!;
    this.ui.addBattleSceneView(sceneLayer, container);
    this.ui.updateSceneItemPos(container, x, y);
    this.dispatcher.fire('UE_timelineAddAvatar', { avatar });
  }
  private onRemove({ data }: AppEvent<{ avatar: Avatar }>): void {
    this.dispatcher.fire('UE_timelineAvatarDispose', data);
    (data.avatar.getContainer() as Node | null)?.removeFromParent();
  }
}

/** Plays animations on roles, once or until they are removed. */
export class BattleEffectViewPlugin extends BattleViewPlugin {
  private readonly _effects = new Map<string, BattleEffectView>();

  protected override setListeners(_isOn: boolean, method: 'on' | 'off'): void {
    this.dispatcher[method]('EE_afterBuffAdded', this.onAdd, this);
    this.dispatcher[method]('EE_afterBuffRemoved', this.onRemove, this);
  }
  private onAdd({ data: effect }: AppEvent<RoleEffect>): void {
    const role = this._roleModel.getRoleByIdIgnoreAlive(effect.targetRoleId);
    if (this.isInBackground || !role) return;
    const avatar = buildAvatar(
      effect.avatarType as AvatarKind,
      effect.avatarPath,
      this.getEnterParam().pathHandler,
    );
    if (!avatar) return;
    const view = { entityId: effect.entityId, avatar };
    this._effects.set(effect.entityId, view);
    this.dispatcher.fire('UE_timelineAddAvatar', { avatar });

    const container = avatar.getContainer() as Node;
    const proxy = role.getAvatarProxy();
    container.scaleX = container.scaleY = effect.scale ?? 1;
    proxy?.addChildToLayer(effect.targetRoleLayer, container);
    if (proxy && effect.fixedDir)
      this.dispatcher.fire('UE_timelineAvatarFollow', {
        avatarContainer: container,
        itemContainer: proxy.getContainer(),
        fixedDir: true,
      });

    const animator = avatar.getAnimator()!;
    const { isLoop, loopAniName } = effect;
    animator.loop = Boolean(isLoop) && !loopAniName;
    animator.resetAnim(effect.aniName);
    animator.setPlayCallback(() => {
      if (loopAniName) {
        animator.loop = true;
        animator.resetAnim(loopAniName);
      } else if (effect.callback) effect.callback.call(effect.caller, view);
      else if (effect.autoDel) this.remove(effect.entityId);
    });
  }
  private onRemove({ data }: AppEvent<string>): void {
    this.remove(data);
  }
  private remove(id: string): void {
    const view = this._effects.get(id);
    if (!view) return;
    this._effects.delete(id);
    this.dispatcher.fire('UE_timelineAvatarDispose', { avatar: view.avatar });
    view.avatar.dispose();
  }
  override dispose(): void {
    for (const id of [...this._effects.keys()]) this.remove(id);
    super.dispose();
  }
}

interface TweenEntry extends TweenRequest {
  elapsedMs: number;
}

/** Runs tweens of position, scale and opacity for scripts. */
export class SceneAvatarTweenAnimPlugin extends BattleViewPlugin {
  private _tweens: TweenEntry[] = [];

  protected override setListeners(_isOn: boolean, method: 'on' | 'off'): void {
    this.dispatcher[method]('UE_timelineAvatarTweenAnim', this.onTween, this);
    this.dispatcher[method]('CE_viewTickEvent', this.onViewTick, this);
    this.dispatcher[method]('UE_enterBackground', this.onBackground, this);
  }
  private onTween({ data }: AppEvent<TweenRequest>): void {
    const tween = { ...data, elapsedMs: 0 };
    if (!tween.container || tween.container.destroyed) return;
    tween.container[tween.propName] = tween.initValue;
    this._tweens.push(tween);
  }
  private onBackground({ data: { isBack: isInBackground } }: AppEvent<{ isBack: boolean }>): void {
    if (isInBackground) this._tweens = [];
  }
  private onViewTick(): void {
    if (this._tweens.length === 0) return;
    const dt = this._clockModel.getViewDeltTime();
    this._tweens = this._tweens.filter((tween) => {
      const { container, propName, fadeTime, initValue, finalValue } = tween;
      if (!container || container.destroyed) return false;
      tween.elapsedMs = Math.min(tween.elapsedMs + dt, fadeTime);
      const progress = fadeTime > 0 ? tween.elapsedMs / fadeTime : 1;
      container[propName] = initValue + (finalValue - initValue) * progress;
      return tween.elapsedMs < fadeTime;
    });
  }
}
