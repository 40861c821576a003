// End of played and replayed battles. The server verifies the result of played ones.

import type { AppEvent } from '../../../base/events';
import { getTimer } from '../../../base/getTimer';
import { SERVER_ERROR } from '../../../base/socketFrames';
import { BattlePartVerifyPluginBase } from '../../../battle/core/record/replay';
import { BattleLog } from '../../../battle/define/battleLog';
import { type BattleEndRequest, PveBattleEndBase } from '../../../battle/mode/battleEndPlugins';
import { NO_WINNER } from '../../../data/levelData';
import { NetEvent, NetManager } from '../../../framework/net/netManager';
import { SystemPanels } from '../../../framework/panels/systemPanels';
import { Loggers } from '../../../projectCore/logs/loggers';
import { ProtoSendHelper } from '../../../projectCore/net/sendHelpers';
import { GZipInfoData } from '../../../protocol/records/gzipInfoData';
import { serviceOf } from '../../registry/serviceMgr';
import type { VerifiedBattleEnd } from '../../services/battle/battleEventService';
import { showToast } from '../../utils/toasts';
import { END_ANIMATION_MS, hasEndAnimation } from './endAnimationPlugin';

const VERIFICATION_TIMEOUT_MS = 5000;
/** Key of the loading indicator during the verification. */
const VERIFICATION_KEY = 'verification';
const battleEventService = () => serviceOf('BattleEventService');

/** Delays the result until the final animations have ended. */
abstract class DelayedBattleEnd extends PveBattleEndBase {
  /** Time at which the final animations end. 0 if there are none. */
  private _animationEnd = 0;

  protected override setListeners(isOn: boolean, method: 'on' | 'off'): void {
    this.dispatcher[method]('BRE_notifyBattleEnd', this.onEndNotice, this);
    super.setListeners(isOn, method);
  }
  private onEndNotice({ data }: AppEvent<BattleEndRequest>): void {
    if (this._animationEnd === 0 && hasEndAnimation(data) && !this.getEnterParam().isBack)
      this._animationEnd = getTimer() + END_ANIMATION_MS;
  }
  /** Calls `action` after the final animations, unless the battle was closed. */
  protected runAfterEndAnimation(action: () => void): void {
    setTimeout(
      () => {
        if (!this.hasDisposed()) action();
      },
      Math.max(0, this._animationEnd - getTimer()),
    );
  }
}

/** Sends the result of a battle, and shows the rewards when the server has confirmed it. */
export class PveModeBattleEnd extends DelayedBattleEnd {
  /** Whether the result was sent, but not verified yet. */
  private _isPending = false;
  private _timer: ReturnType<typeof setTimeout> | null = null;

  protected override setListeners(isOn: boolean, method: 'on' | 'off'): void {
    super.setListeners(isOn, method);
    NetManager.instance[method](NetEvent.LOGIN, this.onLogin, this);
  }
  protected override onEnded(): void {
    this.sendResult();
  }
  /** Sends the result again, because the confirmation may be lost. The server grants the rewards only once. */
  private onLogin(): void {
    if (!this._isPending) return;
    setTimeout(() => {
      if (!this.hasDisposed()) this.sendResult();
    }, 0);
  }

  private sendResult(): void {
    const { battleScene: scene } = this.model;
    const service = battleEventService();
    service.fire('BE_OVER_BATTLE_EVENT', scene.modeType);
    this._isPending = true;
    this.storeResult();
    this.waitForVerification();
    service.sendBattelResult(
      scene.battleId,
      scene.battleEndParam!,
      ({ result }) => this.onReply(result),
      (push) => this.onResultVerified(push),
    );
  }
  /** Leaves the battle if the server refuses the result. Otherwise, the server verifies it next. */
  private onReply(result: number): void {
    // After a server error the wait times out, and the result is sent again from the lobby.
    if (result === 0 || result === SERVER_ERROR || this.hasDisposed()) return;
    const { battleId } = this.model.battleScene;
    BattleLog.e(`服务器战斗结算错误 result:${result} 自动退出战斗 battleId:${battleId}`);
    // A refused result ends the battle as if the server had cancelled it.
    battleEventService().finishIfCancelled({ winCamp: NO_WINNER });
    this.leave();
  }
  /** Leaves the battle if the server doesn't confirm the result within `VERIFICATION_TIMEOUT_MS`. */
  private waitForVerification(): void {
    this.stopWaiting();
    this.runAfterEndAnimation(() => {
      // Without a connection a dialog explains the delay.
      if (this._timer !== null && NetManager.instance.hasLogin)
        SystemPanels.showLoading(VERIFICATION_KEY, SystemPanels.NO_TIMEOUT, /* blocks */ false);
    });
    this._timer = setTimeout(() => this.onTimeout(), VERIFICATION_TIMEOUT_MS);
  }
  private onTimeout(): void {
    this.stopWaiting();
    // The result is sent again after the next login.
    if (!NetManager.instance.hasLogin) return;
    const { battleId } = this.model.battleScene;
    BattleLog.e(`服务器战斗结算等待${VERIFICATION_TIMEOUT_MS}毫秒无响应 自动退出战斗 battleId:${battleId}`);
    showToast('战斗还在结算，结果稍后送到');
    this.leave();
  }
  private stopWaiting(): void {
    if (this._timer !== null) clearTimeout(this._timer);
    this._timer = null;
    SystemPanels.closeLoading(VERIFICATION_KEY);
  }
  private onResultVerified(verifiedEnd: VerifiedBattleEnd): void {
    if (this.hasDisposed() || !this._isPending) return;
    this.stopWaiting();
    this._isPending = false;
    const { result, battleId, rewards } = verifiedEnd;
    if (result !== 0) {
      Loggers.error(`server battle verify failed!${result},battleId:${battleId}`);
      this.leave();
      return;
    }
    const { battleScene: scene } = this.model;
    this.runAfterEndAnimation(() => {
      const service = battleEventService();
      if (service.finishIfCancelled(verifiedEnd)) this.leave();
      else service.showPveResultPanel(scene.modeType, scene, rewards, () => this.leave());
    });
  }
  private leave(): void {
    if (!this.hasDisposed()) this.model.battleScene.leaveBattle();
  }
  override dispose(): void {
    this.stopWaiting();
    super.dispose();
  }
}

/** Leaves a replay after its final animations. */
export class PveModeReplayBattleEnd extends DelayedBattleEnd {
  protected override onEnded(): void {
    const { battleScene: scene } = this.model;
    battleEventService().fire('BE_OVER_BATTLE_EVENT', scene.modeType);
    this.runAfterEndAnimation(() => scene.leaveBattle());
  }
}

/** Sends intermediate results of long battles to the server. */
export class PveModePartVerifyPlugin extends BattlePartVerifyPluginBase {
  protected override sendPartResultToServer(param: object): void {
    ProtoSendHelper.instance.PveBattlePartVerify(
      this.model.battleScene.battleId,
      new GZipInfoData().setJsonStr(JSON.stringify(param)),
    );
  }
}
