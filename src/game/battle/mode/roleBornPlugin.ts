import { EnterFrameDispatcher } from '../../../base/enterFrameDispatcher';
import type { IFrameListener } from '../../../base/frameListener';
import { AnimState } from '../../../battle/define/object/roleStateHelper';
import { BattleViewPlugin } from '../viewPlugin';

/** Lets new roles finish their "born" animation while an offer pauses the clock. */
export class RoleBornPlugin extends BattleViewPlugin implements IFrameListener {
  protected override setListeners(isOn: boolean): void {
    if (isOn) EnterFrameDispatcher.instance.addEventListener(this);
    else EnterFrameDispatcher.instance.off(this);
  }
  onEnterFrame(elapsedMs: number): void {
    if (!this._clockModel.isPaused() || this._recordModel.hasBattleEnd) return;
    for (const role of this._roleModel.aliveRoles())
      if (role.animState === AnimState.born) role.tick(elapsedMs);
  }
}
