// Pictures that skills and events bring to the field: they are moved on, turned with what they belong to, and go when
// they have ended.

import type { AppEvent } from '../../../base/events';
import type { Avatar } from '../../../battle/define/avatar/avatarProxy';
import { type AvatarKind, buildAvatar } from '../../../battle/define/avatar/avatarProxyFactory';
import type { BattleSceneRole } from '../../../battle/define/object/battleSceneRole';
import type {
  BattleEffectView,
  EffectData,
  FollowLink,
  SceneEffect,
  TweenRequest,
} from '../../../battle/define/viewRequests';
import type { Node } from '../../../engine/display/node';
import { BattleViewPlugin } from '../viewPlugin';

/** So many blows are seen at once on one target: more would hide it. */
const MAX_HITS_SHOWN = 2;

/** Plays the animations of effects, which belong to nobody on the field. */
export class TimelineNewAvatarDrivePlugin extends BattleViewPlugin {
  /** Each effect, and whether it shows a blow. */
  private readonly _avatars = new Map<Avatar, boolean>();
  private _links: FollowLink[] = [];

  protected override setListeners(_isOn: boolean, method: 'on' | 'off' = 'on'): void {
    this.dispatcher[method]('UE_timelineAddAvatar', this.onAdd, this);
    this.dispatcher[method]('UE_timelineAvatarDispose', this.onGone, this);
    this.dispatcher[method]('UE_timelineAvatarFollow', this.onFollow, this);
    this.dispatcher[method]('CE_viewTickEvent', this.onViewTick, this);
    // Not fired yet: see `BattleUIModel`.
    this.dispatcher[method]('UE_enterBackground', this.onBackground, this);
  }
  private onAdd({ data }: AppEvent<{ avatar: Avatar; sourceRole?: BattleSceneRole | null }>): void {
    this._avatars.set(data.avatar, Boolean(data.sourceRole));
  }
  private onGone({ data }: AppEvent<{ avatar: Avatar }>): void {
    this._avatars.delete(data.avatar);
  }
  private onFollow({ data }: AppEvent<FollowLink>): void {
    this._links.push(data);
    this.aim(data);
    this.follow(data);
  }
  /** In a crowd figures are drawn beside their places: a fighter's effect is turned to where his target is drawn. */
  private aim({ avatarContainer, followContainer, followRoleId = 0 }: FollowLink): void {
    const target = this._roleModel.getAliveRoleById(followRoleId)?.getInfo().lockTargetId ?? 0;
    const to = this._roleModel.getAliveRoleById(target)?.getAvatarProxy()?.getContainer() as Node | undefined;
    const from = followContainer as Node | undefined;
    if (from && to) avatarContainer.rotation = (Math.atan2(to.y - from.y, to.x - from.x) * 180) / Math.PI;
  }
  private onBackground({ data }: AppEvent<{ isBack: boolean }>): void {
    if (data.isBack) this.disposeAvatars();
  }

  private onViewTick(): void {
    const dt = this._clockModel.getViewDeltTime();
    const blows = new Map<Node, number>();
    for (const [avatar, isBlow] of [...this._avatars]) {
      if (avatar.hasDisposed()) {
        this._avatars.delete(avatar);
        continue;
      }
      if (isBlow) this.hideExcess(avatar.getContainer() as Node, blows);
      (avatar.getAnimator() as unknown as { tick(dt: number): void } | null)?.tick(dt);
    }
    this._links = this._links.filter((link) => this.follow(link));
  }
  private hideExcess(blow: Node, blows: Map<Node, number>): void {
    const target = blow.parent;
    // What stands on the field by itself has no target.
    if (!target || [this.ui.getSceneUI(), this.ui.getRootUI()].includes(target.parent as Node)) return;
    const count = (blows.get(target) ?? 0) + 1;
    blows.set(target, count);
    blow.visible = count <= MAX_HITS_SHOWN;
  }
  /** False when the effect is gone, or what it follows. */
  private follow(link: FollowLink): boolean {
    const { avatarContainer: avatar, itemContainer: item, followContainer, followRoleId, followDir } = link;
    if (avatar.destroyed || !item || item.destroyed || followContainer?.destroyed) return false;
    const sign = (item.scaleX > 0 ? 1 : -1) * (followContainer?.scaleX ?? 1);
    if (sign > 0 !== avatar.scaleX > 0) avatar.scaleX = -avatar.scaleX;
    const role = followDir && followRoleId ? this._roleModel.getAliveRoleById(followRoleId) : undefined;
    if (role) avatar.rotation = role.getInfo().dir;
    return true;
  }
  private disposeAvatars(): void {
    for (const avatar of this._avatars.keys()) if (!avatar.hasDisposed()) avatar.dispose();
    this._avatars.clear();
  }
  override dispose(): void {
    this.disposeAvatars();
    super.dispose();
  }
}

/** Shows the effects that stand on the field by themselves: `UIModel.addEffectToScene`. */
export class SceneEffectViewPlugin extends BattleViewPlugin {
  protected override setListeners(_isOn: boolean, method: 'on' | 'off' = 'on'): void {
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

/** Animations on a role that play once, or until somebody takes them away. */
export class BattleEffectViewPlugin extends BattleViewPlugin {
  private readonly _effects = new Map<string, BattleEffectView>();

  protected override setListeners(_isOn: boolean, method: 'on' | 'off' = 'on'): void {
    this.dispatcher[method]('EE_afterBuffAdded', this.onAdd, this);
    this.dispatcher[method]('EE_afterBuffRemoved', this.onRemove, this);
  }
  private onAdd({ data }: AppEvent<EffectData>): void {
    const effect = data;
    const role = this._roleModel.getRoleByIdIgnoreAlive(effect.targetRoleId);
    if (!this.ui.isHelperEnabled || !role) return;
    const avatar = buildAvatar(
      effect.avatarType as AvatarKind,
      () => null,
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
    const ended = effect.loopAniName
      ? () => {
          animator.loop = true;
          animator.resetAnim(effect.loopAniName!);
        }
      : () => {
          if (effect.callback) effect.callback.call(effect.caller, view);
          else if (effect.autoDel) this.remove(effect.entityId);
        };
    animator.loop = Boolean(effect.isLoop) && !effect.loopAniName;
    animator.resetAnim(effect.aniName);
    animator.setPlayCallback(ended);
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

type Animated = { -readonly [Name in TweenRequest['propName']]: unknown };
interface TweenEntry extends TweenRequest {
  passed: number;
}

/** Changes of a picture's place, size or opacity that scripts ask for. */
export class SceneAvatarTweenAnimPlugin extends BattleViewPlugin {
  private _tweens: TweenEntry[] = [];

  protected override setListeners(_isOn: boolean, method: 'on' | 'off' = 'on'): void {
    this.dispatcher[method]('UE_timelineAvatarTweenAnim', this.onTween, this);
    this.dispatcher[method]('CE_viewTickEvent', this.onViewTick, this);
    // Not fired yet: see `BattleUIModel`.
    this.dispatcher[method]('UE_enterBackground', this.onBackground, this);
  }
  private onTween({ data }: AppEvent<TweenRequest>): void {
    const tween = { ...data, passed: 0 };
    if (!tween.container || tween.container.destroyed) return;
    (tween.container as Animated)[tween.propName] = tween.initValue;
    this._tweens.push(tween);
  }
  private onBackground({ data }: AppEvent<{ isBack: boolean }>): void {
    if (data.isBack) this._tweens = [];
  }
  private onViewTick(): void {
    if (this._tweens.length === 0) return;
    const dt = this._clockModel.getViewDeltTime();
    this._tweens = this._tweens.filter((tween) => {
      const { container, propName, fadeTime, initValue, finalValue } = tween;
      if (!container || container.destroyed) return false;
      tween.passed = Math.min(tween.passed + dt, fadeTime);
      const share = fadeTime > 0 ? tween.passed / fadeTime : 1;
      (container as Animated)[propName] = initValue + (finalValue - initValue) * share;
      return tween.passed < fadeTime;
    });
  }
}
