// Information panels of the title screen: notice, age rating, legal documents, and the request to accept them.

import { EnterFrameDispatcher } from '../../base/enterFrameDispatcher';
import type { IFrameListener } from '../../base/frameListener';
import type { UIComponent } from '../../engine/ui/uiComponent';
import { AsyncFguiPanel, type UIClass } from '../../framework/panels/asyncPanels';
import { ClickOutPanelCloseDecorator } from '../../framework/panels/panelDecorators';
import { LocalStorage } from '../../framework/utils/localStorage';
import { HttpUtils } from '../../projectCore/net/httpUtils';
import { HostEnvironment } from '../../projectCore/starter/environment';
import type { Notice } from '../../protocol/webReplies';
import * as Login from '../ui/Login';
import { AGE_NOTICE } from './ageNotice';

export const LEGAL_CONSENT_KEY = 'ProtocolState';
export const LegalDocument = { agreement: 0, privacy: 1 } as const;
export type LegalDocument = (typeof LegalDocument)[keyof typeof LegalDocument];

/** Replaces "\n" in stored texts by line breaks. */
const unescapeLineBreaks = (text: string): string => text.replace(/\\n/g, '\n');

type InfoSkin = UIComponent & Partial<Pick<Login.LoginAgeSkin, 'btn_close' | 'txt_content'>>;

/** Base class for panels with a text. A click outside closes them. */
abstract class LoginInfoPanel<T extends InfoSkin> extends AsyncFguiPanel<T> {
  constructor(uiClass: UIClass<T>) {
    super(uiClass);
    this.addDecorator(new ClickOutPanelCloseDecorator());
  }
  protected override bind(done: () => void): void {
    Login.LoginBinder.bindAll();
    done();
  }
  protected override onCreated(): void {
    this.ui.btn_close?.onClick(this.closeMe, this);
  }
  /** Shows a text. `width` is the width of its label in px, by default that of the layout. */
  protected setDocument(text: string, width?: number): void {
    const label = this.ui.txt_content!.lab_desc;
    if (width) label.width = width;
    label.htmlText = unescapeLineBreaks(text);
  }
}

/** Shows the operator's notice. Its title is the only tab. */
export class GameNoticePanel extends LoginInfoPanel<Login.GameNoticePanelSkin> {
  constructor(private readonly _notice: Notice | null) {
    super(Login.GameNoticePanelSkin);
  }
  protected override onCreated(): void {
    super.onCreated();
    this.setDocument(this._notice?.notice ?? '');
    const title = this._notice?.title;
    const { list_tab } = this.ui;
    list_tab.itemRenderer = (_index, cell) => {
      cell.title = title ?? '';
    };
    list_tab.numItems = title ? 1 : 0;
    list_tab.selectedIndex = 0;
  }
}

/** Shows the age rating. */
export class LoginAgePanel extends LoginInfoPanel<Login.LoginAgeSkin> {
  constructor() {
    super(Login.LoginAgeSkin);
  }
  protected override onCreated(): void {
    super.onCreated();
    this.setDocument(AGE_NOTICE, /* width */ 432);
  }
}

/** Loaded once. */
let documents: Record<LegalDocument, string | undefined> | null = null;
const DOCUMENT_WIDTH = 428;
/** Frames until the opening animation has ended. */
const TEXT_DELAY_FRAMES = 60;

/** Shows one of the legal documents. */
export class LoginProtocolPanel extends LoginInfoPanel<Login.LoginProtocolSkin> {
  private _type: LegalDocument = LegalDocument.agreement;

  constructor() {
    super(Login.LoginProtocolSkin);
  }
  /** Selects the document to show. */
  updateMsg(type: LegalDocument): this {
    this._type = type;
    return this;
  }
  protected override bind(done: () => void): void {
    super.bind(() => {
      const url = HostEnvironment.getVar('webPrivacyFullPath');
      if (documents || !url) return done();
      HttpUtils.send(
        url,
        {},
        ({ c0, c1 }: { c0?: string; c1?: string }) => {
          documents = { [LegalDocument.agreement]: c0, [LegalDocument.privacy]: c1 };
          done();
        },
        /* usesPost */ false,
      );
    });
  }
  protected override onCreated(): void {
    super.onCreated();
    this.ui.img_titlec0.visible = this._type === LegalDocument.agreement;
    this.ui.img_titlec1.visible = this._type === LegalDocument.privacy;
    // Sets the long text after the opening animation, which would stutter otherwise.
    const listener: IFrameListener = {
      onEnterFrame: () => {
        EnterFrameDispatcher.instance.off(listener);
        if (!this.hasDisposed()) this.setDocument(documents?.[this._type] ?? '', DOCUMENT_WIDTH);
      },
    };
    EnterFrameDispatcher.instance.on(listener, TEXT_DELAY_FRAMES);
  }
}

/** Asks the player to accept the legal documents. */
export class LoginSelectProtocolPanel extends LoginInfoPanel<Login.LoginSelectProtocolSkin> {
  private _onAgree: (() => void) | null = null;

  constructor() {
    super(Login.LoginSelectProtocolSkin);
  }
  updateMsg(): this {
    return this;
  }
  setSelectFunc(callback: () => void): this {
    this._onAgree = callback;
    return this;
  }
  protected override onCreated(): void {
    super.onCreated();
    const documentButtons = [
      [this.ui.img0, LegalDocument.agreement],
      [this.ui.img1, LegalDocument.privacy],
    ] as const;
    for (const [link, type] of documentButtons)
      link.onClick(() => new LoginProtocolPanel().updateMsg(type).showWithLoadingSprite('popupcustom'));
    this.ui.btn_agree.onClick(() => {
      LocalStorage.setLocalString(LEGAL_CONSENT_KEY, 'read');
      this.closeMe();
      this._onAgree?.();
    });
    this.ui.btn_disagree.onClick(() => {
      LocalStorage.setLocalString(LEGAL_CONSENT_KEY, 'noread');
      this.closeMe();
    });
  }
}
