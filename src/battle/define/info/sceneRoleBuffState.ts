import { StateLock } from '../../../base/stateLock';
import { exposeToScripts } from '../../core/expression/scriptAccess';

type BuffStateListener = (state: SceneRoleBuffState) => void;

/** What is done to a role at the moment. Each flag stays on until its last holder has let go. */
export class SceneRoleBuffState {
  readonly dizzy = this.flag();
  readonly stall = this.flag();
  readonly frost = this.flag();
  /** Taunted: goes for whoever has done it, with plain blows. */
  readonly sneer = this.flag();
  /** Takes its own camp for the enemy. */
  readonly bewitch = this.flag();
  readonly immuneControl = this.flag();
  readonly undizzy = this.flag();
  readonly unfrost = this.flag();
  readonly unStall = this.flag();
  readonly unBewitch = this.flag();
  /** Stops piercing bullets. */
  readonly unPierce = this.flag();
  readonly unmove = this.flag();
  readonly silence = this.flag();
  /** Under a forced move. */
  readonly move = this.flag();
  readonly cannotBeTarget = this.flag();
  readonly invincible = this.flag();

  constructor(private _onChange: BuffStateListener | null) {}

  /** Neither moves nor starts a skill. */
  isHold(): boolean {
    return this.dizzy.isLock() || this.stall.isLock() || this.frost.isLock();
  }
  canMove(): boolean {
    return !this.isHold();
  }
  canUseNormalSkill(): boolean {
    return !this.isHold();
  }
  canUseSmallSkill(): boolean {
    return !this.isHold() && !this.sneer.isLock() && !this.silence.isLock();
  }
  isImmuneControl(): boolean {
    return this.immuneControl.isLock();
  }
  isInvincible(): boolean {
    return this.invincible.isLock();
  }
  isUnTeleport(): boolean {
    return this.unmove.isLock();
  }
  isTeleport(): boolean {
    return this.move.isLock();
  }
  isSneer(): boolean {
    return this.sneer.isLock();
  }
  isCannotBeTarget(): boolean {
    return this.cannotBeTarget.isLock();
  }
  canUpierce(): boolean {
    return !this.unPierce.isLock();
  }

  notifyStateChange(): void {
    this._onChange?.(this);
  }

  dispose(): void {
    this._onChange = null;
  }

  private flag(): StateLock {
    return new StateLock(this.notifyStateChange, this);
  }

  // Unused so far: for scripts that ask which of these three can't be done to a role.
  isUndizzy(): boolean {
    return this.undizzy.isLock();
  }
  isUnfrost(): boolean {
    return this.unfrost.isLock();
  }
  isUnStall(): boolean {
    return this.unStall.isLock();
  }
}

exposeToScripts(SceneRoleBuffState, [
  ...['isHold', 'canMove', 'canUseNormalSkill', 'canUseSmallSkill', 'isImmuneControl', 'isInvincible'],
  ...['isUndizzy', 'isUnfrost', 'isUnStall', 'isUnTeleport', 'isTeleport', 'isSneer', 'isCannotBeTarget'],
]);
