// Actions that show something or play sounds. They are skipped in headless battles, and while the view is in the
// background.

import { ObjectUtils } from '../../base/objectUtils';
import type { BattleDispatcher } from '../core/scene/battleDispatcher';
import type { ScriptNode } from '../core/timeline/actionBase';
import type { ActionRunStack } from '../core/timeline/runStack';
import type {
  AddAvatarData,
  BattleActions,
  PauseAnimData,
  PlayAnimData,
  ShowAvatarData,
  TestRoleData,
  TweenAnimData,
} from '../define/actions';
import {
  type Avatar,
  type AvatarAnimator,
  type AvatarContainer,
  type AvatarProxy,
  isAvatar,
  isAvatarProxy,
  tryUpdateView,
} from '../define/avatar/avatarProxy';
import { type AvatarKind, buildAvatar } from '../define/avatar/avatarProxyFactory';
import type { BattleUIModel } from '../define/avatar/battleUIModel';
import type { XY } from '../define/geometry/mathUtil';
import { SceneAvatarViewInfo } from '../define/info/sceneAvatarViewInfo';
import { BattleSceneRole } from '../define/object/battleSceneRole';
import { SceneItemFactory } from '../define/object/sceneItemFactory';
import { type BaseSceneObject, isSceneObject } from '../define/object/sceneObjects';
import { BattleAction, positionOf, scriptEnv } from './battleAction';

/** Value of the variables that these actions change. */
type View = Avatar | BaseSceneObject;
/** Returns arrays unchanged, and puts any other value into one. */
const toArray = <T>(value: T | T[]): T[] => (Array.isArray(value) ? value : [value]);
const isContainer = (value: unknown): value is AvatarContainer =>
  typeof value === 'object' && value !== null && 'anchorOffsetX' in value;

/** Returns the avatar itself, or the one of an object on the field. Returns null if it was disposed. */
function avatarOf(value: unknown): Avatar | null {
  const avatar = isSceneObject(value) ? value.getAvatarProxy() : value;
  return isAvatar(avatar) && !avatar.hasDisposed() ? avatar : null;
}
/** Disposes only the avatar of an object on the field, because the view must not change the battle. */
function disposeView(view: View): void {
  if (isSceneObject(view)) view.disposeAvatar();
  else view.dispose();
}
const containerOf = (value: unknown): AvatarContainer | null =>
  isContainer(value) ? value : (avatarOf(value)?.getContainer() ?? null);

/** Base class for actions that only change the view. */
abstract class BattleViewActionBase<D extends object> extends BattleAction<D> {
  protected get ui(): BattleUIModel | undefined {
    return this.model.getModel('uiModel');
  }
  /** Applies the path handler of the battle, if it has one. */
  protected handlePath(path: string): string {
    const pathHandler = this.getBindPlayer().getEnv<((path: string) => string) | undefined>(
      '_pathModifyFunc_',
    );
    return pathHandler ? pathHandler(path) : path;
  }
  override runLogic(_stack: ActionRunStack): void {
    if (!this.ui?.isHelperEnabled) return;
    tryUpdateView(
      () => this.show(),
      () => `${this.actionCfgData.actionType} of ${this.__DEBUG_getSkillInfo()}`,
    );
  }
  protected abstract show(): void;
}

/** Loads an avatar into a variable. */
abstract class AddAvatarAction extends BattleViewActionBase<AddAvatarData> {
  protected abstract readonly _kind: AvatarKind;

  constructor(node: ScriptNode<AddAvatarData>) {
    super(node);
    this.initCfgExps(['varName']);
  }
  protected override show(): void {
    const { avatarPath, varName } = this.data;
    const avatar = buildAvatar(this._kind, this.handlePath(avatarPath));
    if (!avatar) return;
    this.setExpValue('varName', varName, avatar);
    this.fire('UE_timelineAddAvatar', { avatar, sourceRole: this.source, skillInfo: this.skill });
  }
}
export class AddMcAvatarAction extends AddAvatarAction {
  protected readonly _kind = 'mc';
}
export class AddSpineAvatarAction extends AddAvatarAction {
  protected readonly _kind = 'spn';
}
export class AddFGuiAvatarAction extends AddAvatarAction {
  protected readonly _kind = 'fgui';
}
export class AddDbAvatarAction extends AddAvatarAction {
  protected readonly _kind = 'db';
}

/** Layer of the roles on the field. */
const ROLE_LAYER = 'role_battleArea';

/** Shows an avatar on the screen, on the field, or in a layer of another avatar. */
export class AddAvatarToSceneAction extends BattleViewActionBase<ShowAvatarData> {
  constructor(node: ScriptNode<ShowAvatarData>) {
    super(node);
    this.initCfgExps(['varName', 'parentContainerVarName']);
    for (const key of ['offsetXY', 'scale'] as const) this.initCfgArray(key, this.data[key]);
  }

  protected override show(): void {
    const { data } = this;
    const value = this.getExpValue('varName');
    const container = containerOf(value);
    if (!container) return;
    if (data.offsetXY?.length === 2) {
      const [x, y] = this.getXY('offsetXY', 0);
      container.anchorOffsetX = -x;
      container.anchorOffsetY = -y;
    }
    [container.scaleX, container.scaleY] = this.getXY('scale', 1);
    const anchor = data.followSource ? this.getBindPlayer().getEnv(data.followSource) : null;
    if (isSceneObject(anchor)) container.rotation = anchor.getInfo().dir;
    const parent = this.getExpValue('parentContainerVarName');
    if (data.parentContainerType === 'globalUI') this.attachToScreen(container);
    else if (data.parentContainerType === 'sceneUI') this.attachToField(container, value, positionOf(parent));
    else if (data.parentContainerType === 'itemContainer') this.attachToObject(container, parent, anchor);
  }

  private attachToScreen(container: AvatarContainer): void {
    const { parentContainerLayer = '', fullScreenEffect, uiGardType = 0 } = this.data;
    this.ui!.addUIView(parentContainerLayer, container);
    if (fullScreenEffect) this.ui!.centerOnScreen(container);
    if (uiGardType > 0) this.ui!.addGridObject(container, uiGardType);
  }
  private attachToField(container: AvatarContainer, avatar: unknown, position: XY | null): void {
    const { parentContainerLayer = '', asSceneItem, offsetDeep } = this.data;
    const { x, y } = position ?? { x: 0, y: 0 };
    if (asSceneItem && parentContainerLayer === ROLE_LAYER) {
      const info = new SceneAvatarViewInfo();
      info.ownerRoleId = this.source.getInfo().id;
      info.resetPos(x, y);
      info.deepOffset = Number(offsetDeep) || 0;
      this.fire('UE_timelineSceneAvatarViewAdd', {
        avatarView: SceneItemFactory.buildSceneAvatarView(avatar as AvatarProxy, info),
      });
      return;
    }
    this.ui!.addBattleSceneView(parentContainerLayer, container);
    const displayed = this.ui!.toDisplayPosition({ x, y }, this.skill.skillId);
    this.ui!.updateSceneItemPos(container, displayed.x, displayed.y);
  }
  private attachToObject(container: AvatarContainer, parent: unknown, anchor: unknown): void {
    const parents = toArray(parent);
    const proxy = parents.length === 1 ? avatarOf(parents[0]) : null;
    if (!isAvatarProxy(proxy)) return;
    proxy.addChildToLayer(this.data.parentContainerLayer ?? '', container);
    const followContainer = avatarOf(anchor)?.getContainer();
    if (followContainer)
      this.fire('UE_timelineAvatarFollow', {
        avatarContainer: container,
        followContainer,
        followRoleId: anchor instanceof BattleSceneRole ? anchor.getInfo().id : 0,
        itemContainer: proxy.getContainer(),
      });
  }
}

interface AnimationOptions {
  name: string;
  loop: boolean;
  speed: number;
  onEnd: (() => void) | null;
}
/** Plays an animation of one or more objects, then returns to "idle" or removes them. */
export class PlayAnimAction extends BattleViewActionBase<PlayAnimData> {
  constructor(node: ScriptNode<PlayAnimData>) {
    super(node);
    this.initCfgExps(['varName']);
  }
  protected override show(): void {
    const { animName, loop } = this.data;
    const speed = scriptEnv.animSpeed(this.getBindPlayer());
    for (const target of toArray(this.getExpValue<View | View[]>('varName')!)) {
      const onEnd = this.createEndCallback(target, speed);
      this.play(target, { name: animName, loop: Boolean(loop), speed, onEnd });
    }
  }
  /** Returns a function for the end of the animation, which removes the target or returns it to "idle". */
  private createEndCallback(target: View, speed: number): (() => void) | null {
    const { loop, autoIdle, disposeAfterAnim } = this.data;
    if (loop) return null;
    if (disposeAfterAnim) {
      // Read now, because the script may have ended by then.
      const dispatcher = this.getBindPlayer().getEnv<BattleDispatcher | undefined>('_dispatcher_');
      return () => {
        dispatcher?.fire('UE_timelineAvatarDispose', { avatar: target });
        disposeView(target);
      };
    }
    if (autoIdle) return () => this.play(target, { name: 'idle', loop: true, speed, onEnd: null });
    return null;
  }
  private play(target: View, { name, loop, speed, onEnd }: AnimationOptions): void {
    const animator = avatarOf(target)?.getAnimator();
    if (!animator) return;
    const animName = target instanceof BattleSceneRole ? target.getInfo().getAnimName(name) : name;
    // If the script has ended, `onEnd` switches to "idle" without blending.
    const fadeMs = this.hasDisposed() ? 0 : (this.data.fadeInTime ?? 0);
    animator.loop = loop;
    animator.playSpeed = speed;
    animator.setPlayCallback(onEnd);
    startAnimation(animator, animName, fadeMs);
  }
}
function startAnimation(animator: AvatarAnimator, animName: string, fadeMs: number): void {
  if (fadeMs > 0) {
    animator.fadeTo(animName, fadeMs);
  } else {
    animator.resetAnim(animName);
    animator.play();
  }
}

export class PauseResumeAnimAction extends BattleViewActionBase<PauseAnimData> {
  constructor(node: ScriptNode<PauseAnimData>) {
    super(node);
    this.initCfgExps(['varName']);
  }
  protected override show(): void {
    for (const target of toArray(this.getExpValue('varName'))) {
      const animator = avatarOf(target)?.getAnimator();
      if (this.data.pauseAnim) animator?.stop();
      else animator?.play();
    }
  }
}

export class DisposeAvatarAction extends BattleViewActionBase<BattleActions['battle_disposeAvatar']> {
  constructor(node: ScriptNode<BattleActions['battle_disposeAvatar']>) {
    super(node);
    this.initCfgExps(['varName']);
  }
  protected override show(): void {
    const value = this.getExpValue<View | View[] | null>('varName');
    for (const avatar of toArray(value)) {
      if (typeof avatar?.dispose !== 'function') continue;
      this.fire('UE_timelineAvatarDispose', { avatar });
      disposeView(avatar);
    }
    if (!Array.isArray(value)) this.setExpValue('varName', this.data.varName, null);
  }
}

/** Animates a numeric property of an avatar. */
export class AvatarTweenAnimAction extends BattleViewActionBase<TweenAnimData> {
  constructor(node: ScriptNode<TweenAnimData>) {
    super(node);
    this.initCfgExps(['varName', 'fadeInTime', 'initValue', 'finalValue']);
  }
  protected override show(): void {
    const { propName } = this.data;
    const avatar = this.getExpValue<Avatar>('varName');
    const container = containerOf(avatar);
    if (!container) return;
    this.fire('UE_timelineAvatarTweenAnim', {
      avatar,
      container,
      propName,
      fadeTime: this.getExpValue('fadeInTime')!,
      initValue: this.getExpValue<number>('initValue') ?? container[propName] ?? 0,
      finalValue: this.getExpValue('finalValue')!,
    });
  }
}

export class PlayStopSkillSoundAction extends BattleViewActionBase<BattleActions['battle_playSkillSound']> {
  protected override show(): void {
    this.fire('SE_roleSkillSoundPlayStop', {
      sourceRole: this.source,
      skillInfo: this.skill,
      soundPath: this.handlePath(this.data.soundPath),
      isStop: Boolean(this.data.isStop),
    });
  }
}

export class SceneShakeEffectAction extends BattleViewActionBase<BattleActions['battle_sceneShake']> {
  protected override show(): void {
    this.fire('UE_shakeSceneEffect', { sourceRole: this.source, shakeType: this.data.effectType });
  }
}

export class ShowHideBattleUIAction extends BattleViewActionBase<BattleActions['battle_hideBattleUI']> {
  protected override show(): void {
    this.fire('UE_hideUI', { hideTime: this.data.deltTime });
  }
}

/** Counts down, far from the IDs of other roles. */
let nextTestRoleId = -10000;

/** Adds a test role to the field, to try out a script. */
export class AddTestHeroRoleAction extends BattleViewActionBase<TestRoleData> {
  protected override show(): void {
    const { roleData, varName, avatarName } = this.data;
    const record = ObjectUtils.deepCopy(roleData);
    record.baseInfo.id = nextTestRoleId--;
    const roles = this.model.getModel('roleModel');
    roles.notifyAddRole(record);
    const role = roles.getAliveRoleById(record.baseInfo.id);
    if (role && varName) this.getBindPlayer().setEnv(varName, role);
    if (role && avatarName) this.getBindPlayer().setEnv(avatarName, role.getAvatarProxy());
  }
}
