import { FeatureId } from '../../../data/features';
import { LayerManager } from '../../../framework/panels/layerManager';
import { PanelManager } from '../../../framework/panels/panelManager';
import { Ease, Tween } from '../../../framework/utils/tween';
import { GameModuleMgr } from '../../registry/gameModuleMgr';
import { serviceOf } from '../../registry/serviceMgr';
import { NoticeBinder, NoticeRollTip } from '../../ui/Notice';
import { isFeatureUnlocked } from '../moduleOpenService';

/** Vertical position in px, below the header of the lobby. */
const TOP_Y = 166;
/** Time for which each notice scrolls, regardless of its length. */
const SCROLL_MS = 15_000;
const RETRY_DELAY_MS = 1000;

/** Scrolls the server's notices across the top of the screen, one after another. */
export class NoticeTicker {
  private _bar: NoticeRollTip | null = null;
  private _retryTimeout: ReturnType<typeof setTimeout> | undefined;
  /** Fraction of the first notice that was already shown when a screen covered it. */
  private _progress = 0;

  /** `_onChange` is called when the ticker appears or disappears. */
  constructor(private readonly _onChange: () => void) {}

  get isShown(): boolean {
    return this._bar !== null;
  }
  private get chatService() {
    return serviceOf('ChatService');
  }
  init(): void {
    this.chatService.on('CHAT_NOTICE', this.rollIfIdle, this);
  }
  dispose(): void {
    this.chatService.off('CHAT_NOTICE', this.rollIfIdle, this);
    clearTimeout(this._retryTimeout);
    this.closeBar();
  }
  private rollIfIdle(): void {
    if (!this._bar && isFeatureUnlocked(FeatureId.Chat)) this.roll();
  }
  /** True while notices must wait, because only the lobby's page for battles has space for them. */
  protected get mustWait(): boolean {
    const lobby = LayerManager.instance.get2dLayerByType('lobby');
    return (
      serviceOf('BattleEventService').hasBattleForeground() ||
      GameModuleMgr.me.getModule(FeatureId.Lobby)?.child?.moduleID !== FeatureId.Challenge ||
      PanelManager.instance.panels.some(({ panel, container }) => container !== lobby && !panel.isIndicator)
    );
  }

  protected get queuedNotices(): readonly string[] {
    return this.chatService.getNoticesList();
  }
  protected removeFirstNotice(): void {
    this.chatService.changeNoticesList();
  }
  /** Scrolls the next notice, or hides the bar if there is none. */
  protected roll(): void {
    const [text] = this.queuedNotices;
    if (text === undefined) {
      this.closeBar();
      return;
    }
    if (this.mustWait) {
      this.closeBar();
      clearTimeout(this._retryTimeout);
      this._retryTimeout = setTimeout(() => this.rollIfIdle(), RETRY_DELAY_MS);
      return;
    }
    // Skip empty notices.
    if (text === '') {
      this.showNextNotice();
      return;
    }
    const bar = this.openBar();
    if (!bar) return;
    const label = bar.com_notice.text_notice;
    label.text = text;
    const { width } = bar.com_notice;
    const distance = width + label.textWidth;
    label.x = width - this._progress * distance;
    // A screen can open while the text scrolls. The notice continues afterwards.
    const pauseIfCovered = (): void => {
      if (!this.mustWait) return;
      this._progress = (width - label.x) / distance;
      this.roll();
    };
    Tween.get(label)
      .to({ x: -label.textWidth }, SCROLL_MS * (1 - this._progress), Ease.linear, pauseIfCovered)
      .call(this.showNextNotice, this);
  }
  private showNextNotice(): void {
    this.removeFirstNotice();
    this._progress = 0;
    // Deferred, because the callback of the current animation must return first.
    setTimeout(() => this.roll(), 0);
  }

  private openBar(): NoticeRollTip | null {
    if (this._bar) return this._bar;
    NoticeBinder.bindAll();
    const bar = NoticeRollTip.createInstance();
    if (!bar) return null;
    bar.touchable = false;
    const { logicWidth, topInset } = LayerManager.instance;
    bar.setXY(Math.floor((logicWidth - bar.width) / 2), TOP_Y + topInset);
    LayerManager.instance.get2dLayerByType('tips').addChild(bar.displayObject);
    this._bar = bar;
    this._onChange();
    return bar;
  }
  private closeBar(): void {
    if (!this._bar) return;
    Tween.removeTweens(this._bar.com_notice.text_notice);
    this._bar.dispose();
    this._bar = null;
    this._onChange();
  }
}
