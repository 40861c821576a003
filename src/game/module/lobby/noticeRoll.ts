import type { Node } from '../../../engine/display/node';
import { LayerManager } from '../../../framework/panels/layerManager';
import { type IPanel, PanelManager } from '../../../framework/panels/panelManager';
import { Tween } from '../../../framework/utils/tween';
import { ModuleId } from '../../data/features';
import { GameModuleMgr } from '../../framework/gameModuleMgr';
import { serviceOf } from '../../framework/serviceMgr';
import { isModuleOpen } from '../../services/moduleOpenService';
import { NoticeBinder, NoticeRollTip } from '../../ui/Notice';

const TOP = 166;
const ROLL_MS = 15_000;
const LATER_MS = 1000;

/** The server's notices roll over the top of the screen, one after another in one bar. */
export class NoticeRoll {
  private _bar: NoticeRollTip | null = null;
  private _later: ReturnType<typeof setTimeout> | undefined;

  private get chat() {
    return serviceOf('ChatService');
  }
  init(): void {
    this.chat.on('CHAT_NOTICE', this.onNotice, this);
  }
  dispose(): void {
    this.chat.off('CHAT_NOTICE', this.onNotice, this);
    clearTimeout(this._later);
    this.close();
  }
  private onNotice(): void {
    if (!this._bar && isModuleOpen(ModuleId.Chat)) this.roll();
  }
  /** Hidden during battles, and the bar with it. News may come before it stands. */
  private get lobby(): Node | undefined {
    return GameModuleMgr.me.getModule(ModuleId.Lobby)?.cntlr?.view?.container;
  }
  /** Only who sees the lobby can read them. */
  private get mustWait(): boolean {
    const { lobby } = this;
    const hides = ({ panel, container }: { panel: IPanel; container: Node }): boolean =>
      container !== lobby?.parent && !panel.isSign;
    return !lobby?.visible || PanelManager.instance.panels.some(hides);
  }

  private roll(): void {
    const [text] = this.chat.getNoticesList();
    if (text === undefined) {
      this.close();
      return;
    }
    if (this.mustWait) {
      this.close();
      clearTimeout(this._later);
      this._later = setTimeout(() => this.onNotice(), LATER_MS);
      return;
    }
    if (text === '') {
      this.finish();
      return;
    }
    const bar = this.open();
    if (!bar) return;
    const label = bar.com_notice.text_notice;
    label.text = text;
    label.x = bar.com_notice.width;
    Tween.get(label).to({ x: -label.textWidth }, ROLL_MS).call(this.finish, this);
  }
  private finish(): void {
    this.chat.changeNoticesList();
    // The next one doesn't start from within the end of this one.
    setTimeout(() => this.roll(), 0);
  }

  private open(): NoticeRollTip | null {
    if (this._bar) return this._bar;
    NoticeBinder.bindAll();
    const bar = NoticeRollTip.createInstance();
    if (!bar) return null;
    bar.touchable = false;
    bar.setXY(Math.floor((LayerManager.instance.logicWidth - bar.width) / 2), TOP);
    this.lobby?.addChild(bar.displayObject);
    this._bar = bar;
    return bar;
  }
  private close(): void {
    if (this._bar) Tween.removeTweens(this._bar.com_notice.text_notice);
    this._bar?.dispose();
    this._bar = null;
  }
}
