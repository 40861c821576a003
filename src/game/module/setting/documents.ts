// Dialogs with texts: agreements, and announcements of the server.

import { HttpUtils } from '../../../projectCore/net/httpUtils';
import { HostEnvironment } from '../../../projectCore/starter/environment';
import { PopupCntlr } from '../../comp/popup';
import { screenModule } from '../../registry/screenModule';
import { GameNoticeBinder, GameNoticeMain } from '../../ui/GameNotice';
import { ProtocolBinder, ProtocolMain } from '../../ui/Protocol';
import { unescapeLineBreaks } from '../../utils/tableText';

const DOCUMENT_TITLES = ['用户协议', '隐私政策'];
type Documents = Record<string, string | undefined>;

/** Shows an agreement. `_data` is 0 for the terms of use, 1 for the privacy policy. */
export class ProtocolCntlr extends PopupCntlr<ProtocolMain, number> {
  /** Texts from the server, as `c0` and `c1`. Kept for the next time, until the server responds again. */
  private static showMsg: Documents | null = null;

  constructor() {
    super(ProtocolMain, { binder: ProtocolBinder });
  }
  protected override onShow(): void {
    this.panel.txtTitle = DOCUMENT_TITLES[this._data] ?? DOCUMENT_TITLES[1];
    this.showDocument();
    const url = HostEnvironment.getVar('webPrivacyFullPath');
    if (!url) return;
    const onResponse = (response: Documents): void => {
      ProtocolCntlr.showMsg = response;
      if (this.isShow) this.showDocument();
    };
    HttpUtils.send(url, {}, onResponse, /* usesPost */ false);
  }
  private showDocument(): void {
    this.ui.comp_content.lab_desc.text = unescapeLineBreaks(ProtocolCntlr.showMsg?.[`c${this._data}`]);
  }
}
export const ProtocolModule = screenModule(ProtocolCntlr);

/** Shows an announcement of the server. */
export class GameNoticeCntlr extends PopupCntlr<GameNoticeMain, { notice?: string }> {
  constructor() {
    super(GameNoticeMain, { binder: GameNoticeBinder });
  }
  protected override onShow(): void {
    this.ui.txt_content.lab_desc.text = this._data?.notice ?? '';
    this.fitHeight(this.ui.txt_content);
  }
}
export const GameNoticeModule = screenModule(GameNoticeCntlr);
