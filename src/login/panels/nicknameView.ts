import { getTimer } from '../../base/getTimer';
import { findNameError } from '../../data/nameValidation';
import type { UIInput } from '../../engine/ui/uiInput';
import { NICKNAME_CHECK, RandomNameUtils } from '../../projectCore/config/randomNames';
import { UserInfo } from '../../protocol/records/userInfo';
import type { LoadingSpriteView } from './loadingSpriteView';
import { showTips } from './tips';

const THROTTLE_MS = 1500;

/** Lets the player enter a name for a new role. */
export class NicknameView {
  private _lastAttemptAt = Number.NEGATIVE_INFINITY;

  constructor(
    _layer: unknown,
    private readonly _screen: LoadingSpriteView,
    private readonly _startGame: (name: string) => void,
  ) {
    this.input.text = UserInfo.defaultNickName || RandomNameUtils.getRandomName();
    _screen.ui!.btn_change.onClick(this.onChange, this);
    _screen.ui!.btn_startGame.onClick(this.onStart, this);
  }

  static showTips(text: string): void {
    showTips(text);
  }
  setVisible(isVisible: boolean): void {
    this._screen.ui!.showname.selectedState = isVisible ? 'nickname' : 'server';
  }
  /** Does nothing, because the caller shows the error itself. */
  showInvalid(): void {}
  dispose(): void {
    if (this._screen.destroyed) return;
    this._screen.ui!.btn_change.offClick(this.onChange, this);
    this._screen.ui!.btn_startGame.offClick(this.onStart, this);
  }

  private get input(): UIInput {
    return this._screen.ui!.txt_inputName;
  }
  private onChange(): void {
    this.input.text = RandomNameUtils.getRandomName();
  }
  private onStart(): void {
    // While the player chooses a zone, `ZoneSelectView` handles this button.
    if (this._screen.ui!.showname.selectedState !== 'nickname') return;
    const name = this.input.text.trim();
    // The message for long names uses the second, shorter label.
    const error = UserInfo.canUserLogin ? findNameError(name, '玩家昵称', '名字') : UserInfo.cannotLoginPmt;
    if (error) {
      showTips(error);
      return;
    }
    const now = getTimer();
    if (now - this._lastAttemptAt < THROTTLE_MS) {
      showTips('正在处理, 请稍后');
      return;
    }
    this._lastAttemptAt = now;
    RandomNameUtils.checkMsgValid(name, NICKNAME_CHECK, (code) => {
      if (code === 0) this._startGame(name);
      else showTips('名称不合法, 请重新输入');
    });
  }
}
