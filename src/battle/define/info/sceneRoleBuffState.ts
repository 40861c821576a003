import { StateLock } from '../../../base/stateLock';
import { exposeToScripts } from '../../core/expression/scriptAccess';

type BuffStateListener = (state: SceneRoleBuffState) => void;

/**
 * Current effects on a role. Each flag stays set until all buffs that set it have ended: `isLock()` returns whether it is
 * set.
 */
export class SceneRoleBuffState {
  /** Stunned: can neither move nor use skills. */
  readonly dizzy = this.createFlag();
  /** Paralysed: like stunned, but a separate effect, against which other immunities help. */
  readonly stall = this.createFlag();
  /** Frozen: like stunned, but a separate effect, against which other immunities help. */
  readonly frost = this.createFlag();
  /** Taunted: attacks the role that taunted it, and only with basic attacks. */
  readonly sneer = this.createFlag();
  /** Bewitched: treats its own camp as the enemy. */
  readonly bewitch = this.createFlag();
  /** Can't be stunned, paralysed, frozen, taunted, bewitched or moved by enemies. */
  readonly immuneControl = this.createFlag();
  /** Can't be stunned. */
  readonly undizzy = this.createFlag();
  /** Can't be frozen. */
  readonly unfrost = this.createFlag();
  /** Can't be paralysed. */
  readonly unStall = this.createFlag();
  /** Can't be bewitched. */
  readonly unBewitch = this.createFlag();
  /** Stops piercing bullets. */
  readonly unPierce = this.createFlag();
  /** Can only use basic attacks. */
  readonly silence = this.createFlag();
  /** Set during a forced move ("teleport") by a skill. */
  readonly move = this.createFlag();
  /** Can't be moved by skills of enemies, but can walk. */
  readonly unmove = this.createFlag();
  readonly cannotBeTarget = this.createFlag();
  readonly invincible = this.createFlag();

  constructor(private _onChange: BuffStateListener | null) {}

  /** True if the role can neither move nor start a skill. */
  isHold(): boolean {
    return this.dizzy.isLock() || this.stall.isLock() || this.frost.isLock();
  }
  /** Returns whether the role can walk. */
  canMove(): boolean {
    return !this.isHold();
  }
  /** Returns whether the role can use its basic attack. */
  canUseNormalSkill(): boolean {
    return !this.isHold();
  }
  /** Returns whether the role can use other skills than its basic attack. */
  canUseSmallSkill(): boolean {
    return !this.isHold() && !this.sneer.isLock() && !this.silence.isLock();
  }
  isImmuneControl(): boolean {
    return this.immuneControl.isLock();
  }
  isInvincible(): boolean {
    return this.invincible.isLock();
  }
  /** True if skills of enemies can't move the role. */
  isUnTeleport(): boolean {
    return this.unmove.isLock();
  }
  /** True during a forced move. */
  isTeleport(): boolean {
    return this.move.isLock();
  }
  /** True if the role is taunted: it must attack the role that did it. */
  isSneer(): boolean {
    return this.sneer.isLock();
  }
  /** True if other roles can't choose the role as their target. */
  isCannotBeTarget(): boolean {
    return this.cannotBeTarget.isLock();
  }
  /** True if piercing bullets fly through the role. */
  canUpierce(): boolean {
    return !this.unPierce.isLock();
  }

  notifyStateChange(): void {
    this._onChange?.(this);
  }

  dispose(): void {
    this._onChange = null;
  }

  private createFlag(): StateLock {
    return new StateLock(this.notifyStateChange, this);
  }

  // All below is unused so far, meant for scripts that check these immunities.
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
  'isHold',
  'canMove',
  'canUseNormalSkill',
  'canUseSmallSkill',
  'isImmuneControl',
  'isInvincible',
  'isUndizzy',
  'isUnfrost',
  'isUnStall',
  'isUnTeleport',
  'isTeleport',
  'isSneer',
  'isCannotBeTarget',
]);
