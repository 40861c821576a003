import { EnterFrameDispatcher } from '../../../base/enterFrameDispatcher';
import type { AppEvent } from '../../../base/events';
import { CAMPS } from '../../../battle/define/camps';
import type { BattleSceneRole } from '../../../battle/define/object/battleSceneRole';
import { AnimState, RoleStateHelper } from '../../../battle/define/object/roleStateHelper';
import type { BattleEndRequest } from '../../../battle/mode/battleEndPlugins';
import { OVERLAY_LAYERS } from '../../../battle/rules/ai/roleActions';
import { BattleViewPlugin } from '../viewPlugin';

/** The last blow is seen in slow motion, then the victors cheer. */
const SLOW_MS = 900;
const SLOW_SPEED = 0.5;
export const FINALE_MS = 2100;
const STEP_MS = 1000 / 60;
const MAX_FRAME_MS = 100;
const WON = 1;
/** Whoever leaves a battle sees no end of it. */
export const hasFinale = ({ result }: BattleEndRequest): boolean => result > 0;

/** The fight's clock stands still from its end on; what is seen of it goes on until the result covers it. */
export class BattleFinalePlugin extends BattleViewPlugin {
  private _passed = 0;
  private _owed = 0;
  private _winner = 0;

  protected override setListeners(_isOn: boolean, method: 'on' | 'off' = 'on'): void {
    this.dispatcher[method]('BRE_notifyBattleEnd', this.onEnd, this);
  }
  private onEnd({ data }: AppEvent<BattleEndRequest>): void {
    if (this._winner > 0 || !this.ui.isHelperEnabled || !hasFinale(data)) return;
    this._winner = data.result === WON ? 1 : 2;
    // Who died last had no time to fall: the fight's clock has stopped.
    for (const role of this._roleModel.getAllDeadRoles())
      if (role.animState !== AnimState.die) this.playDeath(role);
    EnterFrameDispatcher.instance.addEventListener(this);
  }
  onEnterFrame(sinceLast: number): void {
    const elapsed = Math.min(sinceLast, MAX_FRAME_MS);
    const before = this._passed;
    this._passed += elapsed;
    this._owed += elapsed * (this._passed < SLOW_MS ? SLOW_SPEED : 1);
    if (before < SLOW_MS && this._passed >= SLOW_MS) this.playVictory();
    for (; this._owed >= STEP_MS && !this.hasDisposed(); this._owed -= STEP_MS)
      this._clockModel.nextViewTick();
  }
  /** The victors cheer; all others fall together with their house. */
  private playVictory(): void {
    const leaders = CAMPS.flatMap((campId) => this._roleModel.getLeader(campId) ?? []);
    for (const role of [...this._roleModel.aliveRoles(), ...leaders]) {
      const { campId, isHouse } = role.getInfo();
      if (isHouse) continue;
      if (campId === this._winner) this.play(role, AnimState.win);
      else this.playDeath(role);
    }
  }
  private playDeath(role: BattleSceneRole): void {
    role.getAvatarProxy()?.setLayerVis(OVERLAY_LAYERS, false);
    this.play(role, AnimState.die);
  }
  /** Whoever is in the middle of a blow breaks it off. */
  private play(role: BattleSceneRole, state: number): void {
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
