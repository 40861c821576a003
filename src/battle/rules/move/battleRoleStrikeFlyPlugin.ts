import type { AppEvent } from '../../../base/events';
import { HashMap } from '../../../base/hashMap';
import type { SceneRoleBuffState } from '../../define/info/sceneRoleBuffState';
import type { BattleSceneRole } from '../../define/object/battleSceneRole';
import { BattlePluginModels } from '../battlePluginModels';

export interface StrikeFlyRequest {
  sourceRole: BattleSceneRole;
  targetRoleId: number;
  targetRole: BattleSceneRole;
  strikeFlyType: number;
  /** Height, distance, and duration in ms. */
  effectParam: number[];
  /** A flag, despite its name: 0 or more breaks the role's skills off and reports its fall. */
  strikeFlyDelay: number;
}
const PARABOLA = 0;
const LOCK_KEY = 'roleStrikeFlyPluginKey';

const canBeStruck = (state: SceneRoleBuffState): boolean => !state.isImmuneControl() && !state.isInvincible();

/** Flight of a role that was knocked into the air, along a parabola. */
class StrikeFly {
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
    // See `StrikeFlyRequest.strikeFlyDelay`. A missing delay counts as negative.
    this._shouldReportFall = delay >= 0;
    const isValid = Number.isFinite(height + distance) && duration > 0 && Number.isFinite(duration);
    // Invalid parameters end the flight immediately, at its start position.
    this._duration = isValid ? 0.001 * duration : 0;
    this._height = isValid ? height : 0;
    this._speed = isValid ? (movesRight ? distance : -distance) / this._duration : 0;
    // With this gravity, the role reaches `height` halfway through the flight.
    this._gravity = isValid ? (8 * height) / (this._duration * this._duration) : 0;
  }

  /** Moves the role. Returns true in the first tick of flights that break skills off, to report their fall once. */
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

/** Knocks roles into the air ("strike fly"), and stuns them until they land. No skill script does so yet. */
export class BattleRoleStrikeFlyPlugin extends BattlePluginModels {
  private readonly _strikeFlies = new HashMap<number, StrikeFly>();

  protected override setListeners(_isOn: boolean, method: 'on' | 'off'): void {
    const { dispatcher } = this;
    dispatcher[method]('BRLE_strikeFlyRole', this.onStrikeFly, this);
    dispatcher[method]('CE_tickEvent', this.onTick, this);
    dispatcher[method]('RE_roleDead', this.onRoleDeadOrRemoved, this);
    dispatcher[method]('RE_roleRemoved', this.onRoleDeadOrRemoved, this);
    dispatcher[method]('RE_roleBuffStateChange', this.onBuffStateChange, this);
  }

  private onStrikeFly({ data }: AppEvent<StrikeFlyRequest>): void {
    const { sourceRole, targetRoleId: roleId, strikeFlyType, effectParam, strikeFlyDelay } = data;
    const role = this._roleModel.getAliveRoleById(roleId);
    const state = role?.getInfo().getBuffState();
    if (!role || !state || !canBeStruck(state) || strikeFlyType !== PARABOLA) return;
    this.endStrikeFly(roleId);
    const breaksSkills = strikeFlyDelay >= 0;
    if (breaksSkills) this.dispatcher.fire('SE_roleSkillBreak', { roleId });
    this._strikeFlies.set(
      roleId,
      new StrikeFly(role, sourceRole.getInfo().faceRight, effectParam, strikeFlyDelay),
    );
    state.dizzy.setLock(LOCK_KEY, true);
  }
  private onTick(): void {
    if (this._strikeFlies.size === 0) return;
    const dt = this._clockModel.getDeltTime();
    this._strikeFlies.forEach((sceneRoleId, strikeFly) => {
      if (strikeFly.tick(dt)) this.dispatcher.fire('RE_roleBeginFallDown', { sceneRoleId });
      if (strikeFly.hasEnded) this.endStrikeFly(sceneRoleId);
    });
  }
  private onRoleDeadOrRemoved({ data }: AppEvent<{ sceneRole: BattleSceneRole }>): void {
    this.endStrikeFly(data.sceneRole.getInfo().id);
  }
  private onBuffStateChange({
    data,
  }: AppEvent<{ sceneRoleId: number; buffState: SceneRoleBuffState }>): void {
    if (!canBeStruck(data.buffState)) this.endStrikeFly(data.sceneRoleId);
  }
  private endStrikeFly(roleId: number): void {
    const strikeFly = this._strikeFlies.get(roleId);
    if (!strikeFly) return;
    this._strikeFlies.remove(roleId);
    const info = strikeFly.role.getInfo();
    if (!strikeFly.hasEnded) info.z = 0;
    info.getBuffState().dizzy.setLock(LOCK_KEY, false);
  }

  override dispose(): void {
    super.dispose();
    this._strikeFlies.dispose();
  }
}
