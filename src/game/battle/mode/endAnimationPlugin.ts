import { EnterFrameDispatcher } from '../../../base/enterFrameDispatcher';
import type { AppEvent } from '../../../base/events';
import { CAMPS, ENEMY_CAMP, PLAYER_CAMP } from '../../../battle/define/camps';
import type { BattleSceneRole } from '../../../battle/define/object/battleSceneRole';
import { AnimState, RoleStateHelper } from '../../../battle/define/object/roleStateHelper';
import { type BattleEndRequest, WON_RESULT } from '../../../battle/mode/battleEndPlugins';
import { OVERLAY_LAYERS } from '../../../battle/rules/ai/roleActions';
import { ModuleEvent } from '../../../projectCore/modules/baseModuleMgr';
import { GameModuleMgr } from '../../registry/gameModuleMgr';
import { serviceOf } from '../../registry/serviceMgr';
import { BattleViewPlugin } from '../viewPlugin';

/** Duration of the slow motion after the last hit, and its speed as a fraction. Then the winners cheer. */
const SLOW_MS = 900;
const SLOW_SPEED = 0.5;
/** Time between the end of a battle and its result, for the animations. */
export const END_ANIMATION_MS = 2100;
const VIEW_TICK_MS = 1000 / 60;
/** Limit for long frames, such as after the page was in the background. They would skip the animations. */
const MAX_FRAME_MS = 100;
/** Returns false if the battle was aborted, because the player left or the time limit was exceeded. */
export const hasEndAnimation = ({ result }: BattleEndRequest): boolean => result > 0;

/** Continues the animations after the end of a battle, when its clock has stopped, until the result has opened. */
export class BattleEndAnimationPlugin extends BattleViewPlugin {
  private _elapsedMs = 0;
  /** Animation time that isn't displayed yet, because it is shorter than a tick. */
  private _pendingMs = 0;
  private _winCampId = 0;

  protected override setListeners(_isOn: boolean, method: 'on' | 'off'): void {
    this.dispatcher[method]('BRE_notifyBattleEnd', this.onEnd, this);
    GameModuleMgr.me[method](ModuleEvent.OPEN, this.onScreenOpened, this);
  }
  private onScreenOpened(): void {
    if (serviceOf('BattleEventService').stage === 'resultShown') EnterFrameDispatcher.instance.off(this);
  }
  private onEnd({ data }: AppEvent<BattleEndRequest>): void {
    if (this._winCampId > 0 || this.isInBackground || !hasEndAnimation(data)) return;
    this._winCampId = data.result === WON_RESULT ? PLAYER_CAMP : ENEMY_CAMP;
    // Roles that died last haven't fallen yet, because the clock has stopped.
    for (const role of this._roleModel.getAllDeadRoles())
      if (role.animState !== AnimState.die) this.playDeath(role);
    EnterFrameDispatcher.instance.addEventListener(this);
  }
  onEnterFrame(frameMs: number): void {
    const stepMs = Math.min(frameMs, MAX_FRAME_MS);
    const wasSlow = this._elapsedMs < SLOW_MS;
    this._elapsedMs += stepMs;
    const isSlow = this._elapsedMs < SLOW_MS;
    this._pendingMs += stepMs * (isSlow ? SLOW_SPEED : 1);
    if (wasSlow && !isSlow) this.playVictory();
    while (this._pendingMs >= VIEW_TICK_MS && !this.hasDisposed()) {
      this._pendingMs -= VIEW_TICK_MS;
      this._clockModel.nextViewTick();
    }
  }
  /** Makes the winners cheer. The other roles die together with their house. */
  private playVictory(): void {
    const leaders = CAMPS.map((campId) => this._roleModel.getLeader(campId)).filter(
      (leader) => leader !== undefined,
    );
    for (const role of [...this._roleModel.aliveRoles(), ...leaders]) {
      const { campId, isHouse } = role.getInfo();
      if (isHouse) continue;
      if (campId === this._winCampId) this.playAnimation(role, AnimState.win);
      else this.playDeath(role);
    }
  }
  private playDeath(role: BattleSceneRole): void {
    role.getAvatarProxy()?.setLayerVis(OVERLAY_LAYERS, false);
    this.playAnimation(role, AnimState.die);
  }
  /** Plays an animation, and interrupts the current one. */
  private playAnimation(role: BattleSceneRole, state: number): void {
    role.animState = state;
    const animator = role.getAvatarProxy()?.getAnimator();
    if (!animator) return;
    animator.loop = RoleStateHelper.state2AnimLoop(state);
    animator.setPlayCallback(null);
    animator.fadeTo(RoleStateHelper.state2AnimName(state));
  }
  override dispose(): void {
    EnterFrameDispatcher.instance.off(this);
    super.dispose();
  }
}
