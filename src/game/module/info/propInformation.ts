// A bubble that lists properties over the thing that has them.

import type { AppEvent } from '../../../base/events';
import { formatAttribute } from '../../comp/attrText';
import { BubbleScreenCntlr, bubbleLeft } from '../../comp/bubble';
import { screenModule } from '../../framework/screenModule';
import type { ShownProps } from '../../services/player/popupServices';
import { type PropComp, PropInformationBinder, PropInformationMain } from '../../ui/PropInformation';

const EXTRA_HEIGHT = 23;

export class PropInformationCntlr extends BubbleScreenCntlr<PropInformationMain, ShownProps | null> {
  constructor() {
    super(PropInformationMain);
  }
  protected override onBindGCompents(): void {
    PropInformationBinder.bindAll();
  }
  protected override onShow(): void {
    this.draw();
  }
  protected override onHide(): void {
    this._data = null;
  }
  updateVo({ data }: AppEvent<ShownProps>): void {
    this._data = data;
    this.draw();
  }
  private draw(): void {
    if (!this._data) return;
    const { target, props } = this._data;
    const body = this.ui.comp_prop as PropComp;
    body.lb.text = props
      .filter(({ propValue }) => propValue > 0)
      .map(({ propType, propValue }) => {
        const { name, value } = formatAttribute(propType, propValue);
        return `${name}：${value}`;
      })
      .join('\n');
    const at = target.localToGlobal(target.width / 2, 0);
    const from = this.ui.localToGlobal(0, 0);
    const height = body.lb.y + body.lb.height + EXTRA_HEIGHT;
    body.setXY(bubbleLeft(at.x - from.x, body.width, this.ui.width), Math.max(0, at.y - from.y - height));
    body.visible = true;
  }
}
export const PropInformationModule = screenModule(PropInformationCntlr, [
  ['PropInformationService', 'PropInformation_INFO_CHANGE', 'updateVo'],
]);
