// The name of a new role, when one has to be typed.

import { BadWordChecker } from '../../base/badWords';
import { getTimer } from '../../base/getTimer';
import { StringUtils } from '../../base/stringUtils';
import type { UIInput } from '../../engine/ui/uiInput';
import { RandomNameUtils } from '../../projectCore/config/randomNames';
import { UserInfo } from '../../protocol/records/userInfo';
import type { LoadingSpriteView } from './loadingSpriteView';
import { showTips } from './tips';

const ALLOWED = /^[0-9a-zA-Z\u4e00-\u9fa5]+$/;
const LONGEST = 12;
const THROTTLE_MS = 1500;

/** What is wrong with a name, or nothing. */
export function faultOfName(name: string): string | null {
  if (!name) return '玩家昵称不能为空';
  if (!ALLOWED.test(name)) return '玩家昵称不能含有非法字符';
  if (/^\d+$/.test(name)) return '玩家昵称不能为纯数字';
  if (StringUtils.getStringReallyLength(name) > LONGEST) return '名字不能超过6个字';
  return BadWordChecker.validate(name) ? null : '您输入的内容包含敏感信息';
}

export class NicknameView {
  private _lastStart = -1;

  constructor(
    _layer: unknown,
    private readonly _screen: LoadingSpriteView,
    private readonly _start: (name: string) => void,
  ) {
    this.input.text = UserInfo.defaultNickName || RandomNameUtils.getRandomName();
    _screen.ui!.btn_change.onClick(this.onChange, this);
    _screen.ui!.btn_startGame.onClick(this.onStart, this);
  }

  static showTips(text: string): void {
    showTips(text);
  }
  show(flag: boolean): void {
    this._screen.ui!.showname.selectedIndex = flag ? 1 : 0;
  }
  showInvalid(): void {}
  dispose(): void {
    if (this._screen.destroyed) return;
    this._screen.ui!.btn_change.offClick(this.onChange, this);
    this._screen.ui!.btn_startGame.offClick(this.onStart, this);
  }

  private get input(): UIInput {
    return this._screen.ui!.txt_inputName as unknown as UIInput;
  }
  private onChange(): void {
    this.input.text = RandomNameUtils.getRandomName();
  }
  private onStart(): void {
    if (this._screen.ui!.showname.selectedIndex !== 1) return;
    const name = this.input.text.trim();
    const fault = UserInfo.canUserLogin ? faultOfName(name) : UserInfo.cannotLoginPmt;
    if (fault) {
      showTips(fault);
      return;
    }
    const now = getTimer();
    if (this._lastStart >= 0 && now - this._lastStart < THROTTLE_MS) {
      showTips('正在处理, 请稍后');
      return;
    }
    this._lastStart = now;
    RandomNameUtils.checkMsgValid(name, 1, (code) => {
      if (code === 0) this._start(name);
      else showTips('名称不合法, 请重新输入');
    });
  }
}
