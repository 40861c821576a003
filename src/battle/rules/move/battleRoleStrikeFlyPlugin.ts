import type { AppEvent } from '../../../base/events';
import { HashMap } from '../../../base/hashMap';
import type { SceneRoleBuffState } from '../../define/info/sceneRoleBuffState';
import type { BattleSceneRole } from '../../define/object/battleSceneRole';
import { BattlePluginModels } from '../battlePluginModels';

export interface KnockbackRequest {
  sourceRole: BattleSceneRole;
  targetRoleId: number;
  targetRole: BattleSceneRole;
  strikeFlyType: number;
  /** Height, distance, and duration in ms. */
  effectParam: number[];
  /** A flag, despite its name: 0 or more interrupts the role's skills and reports its fall. */
  strikeFlyDelay: number;
}
const PARABOLA = 0;
const LOCK_KEY = 'roleStrikeFlyPluginKey';

const canBeKnockedBack = (state: SceneRoleBuffState): boolean =>
  !state.isImmuneControl() && !state.isInvincible();

/** A role in the air, which moves along a parabola. */
class Knockback {
  hasEnded = false;
  private _shouldReportFall: boolean;
  // Times in s, speeds and gravity per s.
  private _elapsed = 0;
  private readonly _duration: number;
  private readonly _height: number;
  private readonly _speed: number;
  private readonly _gravity: number;

  constructor(
    readonly role: BattleSceneRole,
    movesRight: boolean,
    [height, distance, duration]: number[],
    delay: number,
  ) {
    // See `KnockbackRequest.strikeFlyDelay`. A missing delay counts as negative.
    this._shouldReportFall = delay >= 0;
    const isValid = Number.isFinite(height + distance) && duration > 0 && Number.isFinite(duration);
    // Invalid parameters end the flight immediately, at its start position.
    this._duration = isValid ? 0.001 * duration : 0;
    this._height = isValid ? height : 0;
    this._speed = isValid ? (movesRight ? distance : -distance) / this._duration : 0;
    // With this gravity, the role reaches `height` halfway through the flight.
    this._gravity = isValid ? (8 * height) / (this._duration * this._duration) : 0;
  }

  /** Moves the role. Returns true in the first tick of knockbacks that interrupt the role, to report them once. */
  tick(dt: number): boolean {
    const info = this.role.getInfo();
    const remainingSeconds = this._duration - this._elapsed;
    const step = Math.min(0.001 * dt, remainingSeconds);
    this.hasEnded = 0.001 * dt >= remainingSeconds;
    this._elapsed = this.hasEnded ? this._duration : this._elapsed + step;
    info.getPosition().x += this._speed * step;
    if (this._height !== 0)
      info.z = this.hasEnded ? 0 : -0.5 * this._gravity * this._elapsed * (this._duration - this._elapsed);
    const shouldReport = this._shouldReportFall;
    this._shouldReportFall = false;
    return shouldReport;
  }
}

/** Knocks roles into the air, and stuns them until they land. No skill script does so yet. */
export class BattleRoleStrikeFlyPlugin extends BattlePluginModels {
  private readonly _knockbacks = new HashMap<number, Knockback>();

  protected override setListeners(_isOn: boolean, method: 'on' | 'off'): void {
    const { dispatcher } = this;
    dispatcher[method]('BRLE_strikeFlyRole', this.onStrike, this);
    dispatcher[method]('CE_tickEvent', this.onTick, this);
    dispatcher[method]('RE_roleDead', this.onRoleDeadOrRemoved, this);
    dispatcher[method]('RE_roleRemoved', this.onRoleDeadOrRemoved, this);
    dispatcher[method]('RE_roleBuffStateChange', this.onBuffStateChange, this);
  }

  private onStrike({ data }: AppEvent<KnockbackRequest>): void {
    const { sourceRole, targetRoleId: roleId, strikeFlyType, effectParam, strikeFlyDelay } = data;
    const role = this._roleModel.getAliveRoleById(roleId);
    const state = role?.getInfo().getBuffState();
    if (!role || !state || !canBeKnockedBack(state) || strikeFlyType !== PARABOLA) return;
    this.endKnockback(roleId);
    const interruptsSkills = strikeFlyDelay >= 0;
    if (interruptsSkills) this.dispatcher.fire('SE_roleSkillBreak', { roleId });
    this._knockbacks.set(
      roleId,
      new Knockback(role, sourceRole.getInfo().faceRight, effectParam, strikeFlyDelay),
    );
    state.dizzy.setLock(LOCK_KEY, true);
  }
  private onTick(): void {
    if (this._knockbacks.size === 0) return;
    const dt = this._clockModel.getDeltTime();
    this._knockbacks.forEach((sceneRoleId, knockback) => {
      if (knockback.tick(dt)) this.dispatcher.fire('RE_roleBeginFallDown', { sceneRoleId });
      if (knockback.hasEnded) this.endKnockback(sceneRoleId);
    });
  }
  private onRoleDeadOrRemoved({ data }: AppEvent<{ sceneRole: BattleSceneRole }>): void {
    this.endKnockback(data.sceneRole.getInfo().id);
  }
  private onBuffStateChange({
    data,
  }: AppEvent<{ sceneRoleId: number; buffState: SceneRoleBuffState }>): void {
    if (!canBeKnockedBack(data.buffState)) this.endKnockback(data.sceneRoleId);
  }
  private endKnockback(roleId: number): void {
    const knockback = this._knockbacks.get(roleId);
    if (!knockback) return;
    this._knockbacks.remove(roleId);
    const info = knockback.role.getInfo();
    if (!knockback.hasEnded) info.z = 0;
    info.getBuffState().dizzy.setLock(LOCK_KEY, false);
  }

  override dispose(): void {
    super.dispose();
    this._knockbacks.dispose();
  }
}
