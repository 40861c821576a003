import { StateLock } from '../../../base/stateLock';
import { exposeToScripts } from '../../core/expression/scriptAccess';
import type { SceneRoleInfo } from '../info/sceneRoleInfo';
import { RoleStateHelper } from './roleStateHelper';
import { BaseSceneObject } from './sceneObjects';

/** Differs from all animation states, so that the next tick applies the current state again. */
const NOT_APPLIED = -1;

/** A role on the battlefield. Plays the animation that matches the state in its `SceneRoleInfo`. */
export class BattleSceneRole extends BaseSceneObject<SceneRoleInfo> {
  private readonly _animLock = new StateLock();
  private _appliedState = NOT_APPLIED;

  get animState(): number {
    return this._info.animState;
  }
  /** Restarts the animation, even if the state is the same. */
  set animState(state: number) {
    this._info.animState = state;
    this._appliedState = NOT_APPLIED;
  }
  get isBoss(): boolean {
    return this._info.isBoss;
  }

  /** While any key is locked, scripts control the animation. */
  setAnimLock(key: string | number, isLocked: boolean): void {
    this._animLock.setLock(key, isLocked);
    if (this._animLock.isLock()) this._appliedState = NOT_APPLIED;
  }

  override tick(dt: number): void {
    const avatar = this._avatar;
    if (!avatar) return;
    avatar.tick(dt);
    const state = this._info.animState;
    if (state === this._appliedState || this._animLock.isLock()) return;
    const animator = avatar.getAnimator();
    if (!animator) return;
    this._appliedState = state;
    const animName = this._info.getAnimName(RoleStateHelper.state2AnimName(state));
    animator.loop = RoleStateHelper.state2AnimLoop(state);
    const isAlreadyLooping = animator.animName === animName && animator.loop;
    if (isAlreadyLooping) {
      animator.play();
    } else {
      // A script may have set a callback that starts another animation, which would make a dead role stand up.
      animator.setPlayCallback(null);
      animator.fadeTo(animName);
    }
  }

  override dispose(): void {
    this._animLock.dispose();
    super.dispose();
  }
}
exposeToScripts(BattleSceneRole, ['isBoss']);
