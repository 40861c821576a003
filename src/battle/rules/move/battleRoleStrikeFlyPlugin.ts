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
  /** Height, distance, duration in ms. */
  effectParam: number[];
  /** From 0 on, whatever the value, the role's skills break and its fall is announced. */
  strikeFlyDelay: number;
}
const PARABOLA = 0;
const LOCK_KEY = 'roleStrikeFlyPluginKey';

const canFly = (state: SceneRoleBuffState): boolean => !state.isImmuneControl() && !state.isInvincible();

/** One role in the air: it slides along the ground and rises and falls. */
class Flight {
  expired = false;
  private _announced: boolean;
  private _elapsed = 0;
  private readonly _duration: number;
  private readonly _height: number;
  private readonly _speed: number;
  private readonly _gravity: number;

  constructor(
    readonly role: BattleSceneRole,
    toRight: boolean,
    [height, distance, duration]: number[],
    delay: number,
  ) {
    this._announced = !(delay >= 0);
    const usable = Number.isFinite(height + distance) && duration > 0 && Number.isFinite(duration);
    // Without time there is no way: the flight ends where it began.
    this._duration = usable ? 0.001 * duration : 0;
    this._height = usable ? height : 0;
    this._speed = usable ? (toRight ? distance : -distance) / this._duration : 0;
    this._gravity = usable ? (8 * height) / (this._duration * this._duration) : 0;
  }

  /** True once, when the fall is to be announced. */
  tick(dt: number): boolean {
    const info = this.role.getInfo();
    const left = this._duration - this._elapsed;
    const step = Math.min(0.001 * dt, left);
    this.expired = 0.001 * dt >= left;
    this._elapsed = this.expired ? this._duration : this._elapsed + step;
    info.getPosition().x += this._speed * step;
    if (this._height !== 0)
      info.z = this.expired ? 0 : -0.5 * this._gravity * this._elapsed * (this._duration - this._elapsed);
    const announce = !this._announced;
    this._announced = true;
    return announce;
  }
}

/** Knocks roles up and away. While they fly they are stunned. No script can ask for it yet. */
export class BattleRoleStrikeFlyPlugin extends BattlePluginModels {
  private readonly _flights = new HashMap<number, Flight>();

  protected override setListeners(_isOn: boolean, method: 'on' | 'off' = 'on'): void {
    const { dispatcher } = this;
    dispatcher[method]('BRLE_strikeFlyRole', this.onStrike, this);
    dispatcher[method]('CE_tickEvent', this.onTick, this);
    dispatcher[method]('RE_roleDead', this.onRoleGone, this);
    dispatcher[method]('RE_roleRemoved', this.onRoleGone, this);
    dispatcher[method]('RE_roleBuffStateChange', this.onBuffStateChange, this);
  }

  private onStrike({ data }: AppEvent<StrikeFlyRequest>): void {
    const { sourceRole, targetRoleId: roleId, strikeFlyType, effectParam, strikeFlyDelay } = data;
    const role = this._roleModel.getAliveRoleById(roleId);
    const state = role?.getInfo().getBuffState();
    if (!role || !state || !canFly(state) || strikeFlyType !== PARABOLA) return;
    this.land(roleId);
    if (strikeFlyDelay >= 0) this.dispatcher.fire('SE_roleSkillBreak', { roleId });
    this._flights.set(roleId, new Flight(role, sourceRole.getInfo().faceRight, effectParam, strikeFlyDelay));
    state.dizzy.setLock(LOCK_KEY, true);
  }
  private onTick(): void {
    if (this._flights.size === 0) return;
    const dt = this._clockModel.getDeltTime();
    this._flights.forEach((sceneRoleId, flight) => {
      if (flight.tick(dt)) this.dispatcher.fire('RE_roleBeginFallDown', { sceneRoleId });
      if (flight.expired) this.land(sceneRoleId);
    });
  }
  private onRoleGone({ data }: AppEvent<{ sceneRole: BattleSceneRole }>): void {
    this.land(data.sceneRole.getInfo().id);
  }
  private onBuffStateChange({
    data,
  }: AppEvent<{ sceneRoleId: number; buffState: SceneRoleBuffState }>): void {
    if (!canFly(data.buffState)) this.land(data.sceneRoleId);
  }
  private land(roleId: number): void {
    const flight = this._flights.get(roleId);
    if (!flight) return;
    this._flights.remove(roleId);
    const info = flight.role.getInfo();
    if (!flight.expired) info.z = 0;
    info.getBuffState().dizzy.setLock(LOCK_KEY, false);
  }

  override dispose(): void {
    super.dispose();
    this._flights.dispose();
  }
}
