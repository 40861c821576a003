import { rowsOf } from '../../../data/tables';
import { PopupCntlr } from '../../comp/popup';
import { screenModule } from '../../registry/screenModule';
import { RuleBinder, RuleMain } from '../../ui/Rule';
import { unescapeLineBreaks } from '../../utils/tableText';

/** The dialog that explains a feature. `_data` is the feature's ID. */
export class RuleCntlr extends PopupCntlr<RuleMain, number> {
  constructor() {
    super(RuleMain, { binder: RuleBinder });
  }
  protected override onShow(): void {
    const row = rowsOf('explain').find(({ id }) => id === this._data);
    this.ui.content_desc.lab_desc.text = unescapeLineBreaks(row?.textContent);
    this.fitHeight(this.ui.content_desc);
  }
}
export const RuleModule = screenModule(RuleCntlr);
