// Frames of popups, rows of attributes, and scrollable texts.

import { PropNumberType } from '../../../data/props';
import { C_AttrNum3, C_CheckBox3, C_PanelBg2, C_PanelBg3, C_ScrollText } from '../../ui/Common';
import { HtmlTextUtils } from '../../utils/htmlTextUtils';
import { itemUrl } from '../../utils/itemUrl';
import { ComponentCntlr, withCntlr } from '../componentCntlr';

/** Base class of popup frames, which have a title and a close button. */
export abstract class FrameCntlr<
  U extends C_PanelBg2 | C_PanelBg3 = C_PanelBg2 | C_PanelBg3,
> extends ComponentCntlr<U> {
  closeHandler: (() => void) | null = null;

  protected override onInited(): void {
    this._ui.btn_close.onClick(() => this.closeHandler?.());
  }
  set titleUrl(url: string) {
    this._ui.comp_title.title.icon = url;
  }
  protected override onDispose(): void {
    this.closeHandler = null;
  }
}
/** Frame with an image at the top. */
class BannerFrameCntlr extends FrameCntlr<C_PanelBg2> {
  set bannerUrl(url: string) {
    this._ui.img_banner.url = url;
  }
}
/** Frame whose title can be a text. */
class PlainFrameCntlr extends FrameCntlr<C_PanelBg3> {
  set txtTitle(text: string) {
    this.titleUrl = '';
    this._ui.comp_title.txtTitle.text = text;
  }
}
/** Properties that a popup may set, whichever of the two frames it has. Those of the other frame have no effect. */
export type Frame = BannerFrameCntlr & PlainFrameCntlr;
export class CC_PanelBg2 extends withCntlr(C_PanelBg2, BannerFrameCntlr) {}
export class CC_PanelBg3 extends withCntlr(C_PanelBg3, PlainFrameCntlr) {}

/** Icons of attributes. `GAP_TIME` is the interval between soldiers. */
export const AttrNum3Icon = { ATK: 0, HP: 1, CAMP_LEVEL: 2, LEVEL: 3, GAP_TIME: 4 } as const;
export interface AttrRecord {
  attrName: string;
  /** Texts are for values with a unit, such as durations. */
  currValue: number | string;
  /** Increase at the next level. */
  nextAdd?: number;
  /** `PropNumberType` of the values. */
  numberType?: number;
  bright: boolean;
  attrIcon: number;
}
/** Formats the value of an attribute. `PER_MILLION` values are in basis points, despite the name. */
const formatValue = (value: number | string, type: number | undefined): string =>
  typeof value === 'number' && type === PropNumberType.PER_MILLION
    ? `${(value / 100).toFixed(2)}%`
    : String(value);

/** Row with an attribute, and its increase at the next level. */
class AttrCntlr extends ComponentCntlr<C_AttrNum3, AttrRecord> {
  protected override onRefresh(): void {
    const { attrName, currValue, nextAdd, numberType, bright, attrIcon } = this._data;
    this._ui.txt_attr.text = `${attrName}:${formatValue(currValue, numberType)}`;
    this._ui.txt_add.text = nextAdd ? `+${formatValue(nextAdd, numberType)}` : '';
    this._ui.c1.selectedState = bright ? 'bright' : 'dark';
    this._ui.loader_attr.url = itemUrl(`Common/ATTR_ICON_${attrIcon}`);
  }
  set bgBarVisible(isVisible: boolean) {
    this._ui.c2.selectedState = isVisible ? 'card' : 'plain';
  }
}
export class CC_AttrNum3 extends withCntlr(C_AttrNum3, AttrCntlr) {}

export class CC_CheckBox3 extends C_CheckBox3 {
  // All below is unused so far, meant for screens that access the state of the box directly.
  get selected(): boolean {
    return this.btn.selected;
  }
  set selected(isSelected: boolean) {
    this.btn.selected = isSelected;
  }
}

/** Text that is vertically centred if it is short, and scrollable if it is long. */
class ScrollTextCntlr extends ComponentCntlr<C_ScrollText, string> {
  protected override onRefresh(): void {
    const label = this._ui.lab_desc;
    label.text = HtmlTextUtils.processHtmlMsg(this._data);
    label.y = Math.max(0, Math.floor((this._ui.height - label.height) / 2));
    this._ui.scrollPane?.scrollToTop();
  }
  setTextStyle(fontSize: number, color: string): void {
    this._ui.lab_desc.fontSize = fontSize;
    this._ui.lab_desc.color = color;
  }
}
export class CC_ScrollText extends withCntlr(C_ScrollText, ScrollTextCntlr) {}
