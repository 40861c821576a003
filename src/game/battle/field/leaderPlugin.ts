import type { AppEvent } from '../../../base/events';
import { CAMPS } from '../../../battle/define/camps';
import type { BattleSceneRole } from '../../../battle/define/object/battleSceneRole';
import { BattleViewPlugin } from '../viewPlugin';

/** Plays the idle animation of the leaders. Other roles are animated by the battle rules. */
export class BattleLeaderPlugin extends BattleViewPlugin {
  protected override setListeners(_isOn: boolean, method: 'on' | 'off'): void {
    this.dispatcher[method]('RE_roleAdded', this.onRoleAdded, this);
    this.dispatcher[method]('CE_viewTickEvent', this.onViewTick, this);
  }
  private onRoleAdded({ data }: AppEvent<{ sceneRole: BattleSceneRole }>): void {
    const { sceneRole } = data;
    const animator = sceneRole.getInfo().isLeader ? sceneRole.getAvatarProxy()?.getAnimator() : null;
    if (!animator) return;
    animator.loop = true;
    animator.resetAnim('idle');
  }
  private onViewTick(): void {
    const dt = this._clockModel.getViewDeltTime();
    for (const campId of CAMPS) this._roleModel.getLeader(campId)?.getAvatarProxy()?.tick(dt);
  }
}
