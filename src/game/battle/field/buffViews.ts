// Shows buffs on their roles.

import type { AppEvent } from '../../../base/events';
import type { BuffData } from '../../../battle/define/actions';
import type { Avatar, AvatarAnimator, AvatarProxy } from '../../../battle/define/avatar/avatarProxy';
import { buildAvatar } from '../../../battle/define/avatar/avatarProxyFactory';
import { buildFieldAvatar } from '../../../battle/define/avatar/battleUIModel';
import type { BattleSceneRole } from '../../../battle/define/object/battleSceneRole';
import type { BattleBuff } from '../../../battle/model/battleBuff';
import type { Node } from '../../../engine/display/node';
import { BattleViewPlugin } from '../viewPlugin';

/** `viewType` of buffs with an animation. */
const ANIMATION_VIEW = 1;
/** Values of `bindRoleDir`: rotated to the role's direction at the start, or together with the role. */
const RotationBinding = { initial: 1, continuous: 2 } as const;

/** Scale of buff animations on giants, bosses and houses. */
const LARGE_BUFF_SCALE = 1.7;
const getBuffScale = (role: BattleSceneRole): number => (role.getInfo().isLarge ? LARGE_BUFF_SCALE : 1);

type ViewParam = NonNullable<BuffData['viewParam']>;
/** Plays a clip in a loop. With `loopAnimName`, plays it once, and then the other clip in a loop. */
function playClips(animator: AvatarAnimator, { animName, loopAnimName }: ViewParam): void {
  animator.loop = !loopAnimName;
  animator.resetAnim(animName);
  if (!loopAnimName) return;
  animator.setPlayCallback(() => {
    animator.loop = true;
    animator.resetAnim(loopAnimName);
  });
}

/** Shows the animations of buffs on their roles. */
export class BattleBuffViewPlugin extends BattleViewPlugin {
  /** Avatars by role ID and by `defineId` of the buff. */
  private readonly _avatars = new Map<number, Map<number, Avatar>>();

  protected override setListeners(_isOn: boolean, method: 'on' | 'off'): void {
    this.dispatcher[method]('BE_afterBuffAdded', this.onBuffAdded, this);
    this.dispatcher[method]('BE_afterBuffRemoved', this.onRemoved, this);
  }
  private onBuffAdded({ data }: AppEvent<{ battleBuff: BattleBuff }>): void {
    const { targetRoleId, defineId, viewType, viewParam } = data.battleBuff.getBuffInfo()!;
    if (this.isInBackground || viewType !== ANIMATION_VIEW || !viewParam) return;
    this.remove(targetRoleId, defineId);
    const role = this._roleModel.getAliveRoleById(targetRoleId);
    const avatar = role && this.build(role, viewParam);
    if (!avatar) return;
    const avatars = this._avatars.get(targetRoleId) ?? new Map<number, Avatar>();
    this._avatars.set(targetRoleId, avatars.set(defineId, avatar));
  }
  private onRemoved({ data }: AppEvent<{ battleBuff: BattleBuff }>): void {
    const { targetRoleId, defineId } = data.battleBuff.getBuffInfo()!;
    this.remove(targetRoleId, defineId);
  }

  /** Shows the animation of a buff on a role. */
  private build(role: BattleSceneRole, param: ViewParam): Avatar | null {
    const avatar = buildAvatar(param.avatarType, param.avatarPath, this.getEnterParam().pathHandler);
    const animator = avatar?.getAnimator();
    const proxy = role.getAvatarProxy();
    if (!avatar || !animator || !proxy) return null;
    playClips(animator, param);
    const container = avatar.getContainer() as Node;
    proxy.addChildToLayer(param.parentContainerLayer ?? 'layer_aboveRole', container);
    if (param.offsetXY?.length === 2) [container.x, container.y] = param.offsetXY;
    const [scaleX, scaleY] = param.scale?.length === 2 ? param.scale : [1, 1];
    container.scaleX = scaleX * getBuffScale(role);
    container.scaleY = scaleY * getBuffScale(role);
    if (param.bindRoleDir === RotationBinding.initial) container.rotation = role.getInfo().dir;
    this.dispatcher.fire('UE_timelineAddAvatar', { avatar });
    const followsRotation = param.bindRoleDir === RotationBinding.continuous;
    if (param.fixedDir || followsRotation)
      this.dispatcher.fire('UE_timelineAvatarFollow', {
        avatarContainer: container,
        itemContainer: proxy.getContainer(),
        followRoleId: followsRotation ? role.getInfo().id : 0,
        followDir: followsRotation,
        fixedDir: Boolean(param.fixedDir),
      });
    return avatar;
  }
  private remove(roleId: number, defineId: number): void {
    const avatar = this._avatars.get(roleId)?.get(defineId);
    if (!avatar) return;
    this._avatars.get(roleId)!.delete(defineId);
    this.dispatcher.fire('UE_timelineAvatarDispose', { avatar });
    avatar.dispose();
  }
  override dispose(): void {
    if (!this.hasDisposed())
      for (const [roleId, avatars] of this._avatars)
        for (const defineId of [...avatars.keys()]) this.remove(roleId, defineId);
    super.dispose();
  }
}

/** Animations above roles with at least one buff of the tag. */
const TAG_ANIMATIONS = [
  // Bleeding.
  { tag: 1, avatarType: 'spn', avatarPath: 'res/battle/common/buff/buff.json', anim: 'diaoxue' },
];

/** Shows one animation per tag, however many buffs with this tag a role has. */
export class BattleBuffTagViewEffectPlugin extends BattleViewPlugin {
  /** Visible animations by role ID and tag, such as "5_1". */
  private readonly _animations = new Map<string, { roleId: number; tag: number; proxy: AvatarProxy }>();

  protected override setListeners(_isOn: boolean, method: 'on' | 'off'): void {
    this.dispatcher[method]('CE_tickEvent', this.onTick, this);
    this.dispatcher[method]('CE_viewTickEvent', this.onViewTick, this);
    this.dispatcher[method]('RE_rolePrevDispose', this.onRoleDispose, this);
    this.dispatcher[method]('UE_enterBackground', this.clear, this);
  }
  private hasBuff(roleId: number, tag: number): boolean {
    return (this._buffModel.getRoleTagBuffList(roleId, tag)?.length ?? 0) > 0;
  }
  private onTick(): void {
    this.removeEnded();
    if (!this.isInBackground) this.addMissing();
  }
  private removeEnded(): void {
    for (const [key, { roleId, tag }] of this._animations)
      if (!this._roleModel.getAliveRoleById(roleId) || !this.hasBuff(roleId, tag)) this.remove(key);
  }
  private addMissing(): void {
    for (const role of this._roleModel.aliveRoles()) {
      const { id } = role.getInfo();
      for (const animation of TAG_ANIMATIONS) {
        const key = `${id}_${animation.tag}`;
        if (!this._animations.has(key) && this.hasBuff(id, animation.tag)) this.add(key, role, animation);
      }
    }
  }
  /** Shows a looping animation above the role. */
  private add(key: string, role: BattleSceneRole, animation: (typeof TAG_ANIMATIONS)[number]): void {
    const parent = role.getAvatarProxy();
    if (!parent) return;
    const proxy = buildFieldAvatar(this.ui, animation, this.getEnterParam().pathHandler);
    const container = proxy?.getContainer();
    if (!proxy || !container) return;
    parent.addChildToLayer('layer_aboveRole', container);
    container.scaleX = container.scaleY = getBuffScale(role);
    const animator = proxy.getAnimator()!;
    animator.loop = true;
    animator.resetAnim(animation.anim);
    this._animations.set(key, { roleId: role.getInfo().id, tag: animation.tag, proxy });
  }
  private onViewTick(): void {
    const dt = this._clockModel.getViewDeltTime();
    for (const { proxy } of this._animations.values()) proxy.tick(dt);
  }
  private onRoleDispose({ data }: AppEvent<{ sceneRole: BattleSceneRole }>): void {
    for (const { tag } of TAG_ANIMATIONS) this.remove(`${data.sceneRole.getInfo().id}_${tag}`);
  }
  private remove(key: string): void {
    this._animations.get(key)?.proxy.dispose();
    this._animations.delete(key);
  }
  private clear(): void {
    for (const key of [...this._animations.keys()]) this.remove(key);
  }
  override dispose(): void {
    if (!this.hasDisposed()) this.clear();
    super.dispose();
  }
}
