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
  // Times in s, speeds and gravity per s.
  private _elapsed = 0;
  private _duration = 0;
  private _height = 0;
  private _speed = 0;
  private _gravity = 0;

  constructor(
    readonly role: BattleSceneRole,
    movesRight: boolean,
    [height, distance, duration]: number[],
    /** True until the plugin has reported the fall. */
    public mustReportFall: boolean,
  ) {
    const isValid = Number.isFinite(height + distance) && duration > 0 && Number.isFinite(duration);
    // Without a duration, the flight ends in its first tick, at its start position.
    if (!isValid) return;
    this._duration = 0.001 * duration;
    this._height = height;
    this._speed = (movesRight ? distance : -distance) / this._duration;
    // With this gravity, the role reaches `height` halfway through the flight.
    this._gravity = (8 * height) / (this._duration * this._duration);
  }

  tick(dt: number): void {
    const info = this.role.getInfo();
    const remainingSeconds = this._duration - this._elapsed;
    const step = Math.min(0.001 * dt, remainingSeconds);
    this._elapsed += step;
    this.hasEnded = step === remainingSeconds;
    info.getPosition().x += this._speed * step;
    if (this._height === 0) return;
    info.z = this.hasEnded ? 0 : -0.5 * this._gravity * this._elapsed * (this._duration - this._elapsed);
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
    // False if the delay is missing.
    const breaksSkills = strikeFlyDelay >= 0;
    if (breaksSkills) this.dispatcher.fire('SE_roleSkillBreak', { roleId });
    const movesRight = sourceRole.getInfo().faceRight;
    this._strikeFlies.set(roleId, new StrikeFly(role, movesRight, effectParam, breaksSkills));
    state.dizzy.setLock(LOCK_KEY, true);
  }
  private onTick(): void {
    if (this._strikeFlies.size === 0) return;
    const dt = this._clockModel.getDeltTime();
    this._strikeFlies.forEach((sceneRoleId, strikeFly) => {
      strikeFly.tick(dt);
      if (strikeFly.mustReportFall) {
        strikeFly.mustReportFall = false;
        this.dispatcher.fire('RE_roleBeginFallDown', { sceneRoleId });
      }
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
