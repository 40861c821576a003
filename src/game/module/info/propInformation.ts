import type { AppEvent } from '../../../base/events';
import { formatAttribute } from '../../comp/attrText';
import { getTooltipX, TooltipScreenCntlr } from '../../comp/tooltip';
import { screenModule } from '../../registry/screenModule';
import type { AttributeTooltipData } from '../../services/player/popupServices';
import { PropInformationBinder, PropInformationMain } from '../../ui/PropInformation';

/** Height of the tooltip below its text. */
const BOTTOM_PADDING = 23;

/** Tooltip with a list of attributes, above the element that they belong to. */
export class PropInformationCntlr extends TooltipScreenCntlr<PropInformationMain, AttributeTooltipData> {
  constructor() {
    super(PropInformationMain);
  }
  protected override onBindGCompents(): void {
    PropInformationBinder.bindAll();
  }
  protected override onShow(): void {
    this.updateTooltip();
  }
  protected override onHide(): void {
    this._data = null;
  }
  /** Called when another element was tapped while the tooltip is open. */
  updateVo({ data }: AppEvent<AttributeTooltipData>): void {
    this._data = data;
    this.updateTooltip();
  }
  private updateTooltip(): void {
    if (!this._data) return;
    const { target, props } = this._data;
    const tooltip = this.ui.comp_prop;
    tooltip.lb.text = props
      .filter(({ propValue }) => propValue > 0)
      .map(({ propType, propValue }) => {
        const { name, value } = formatAttribute(propType, propValue);
        return `${name}：${value}`;
      })
      .join('\n');
    const targetPosition = target.localToGlobal(target.width / 2, 0);
    const origin = this.ui.localToGlobal(0, 0);
    const height = tooltip.lb.y + tooltip.lb.height + BOTTOM_PADDING;
    tooltip.setXY(
      getTooltipX(targetPosition.x - origin.x, tooltip.width, this.ui.width),
      Math.max(0, targetPosition.y - origin.y - height),
    );
    tooltip.visible = true;
  }
}
export const PropInformationModule = screenModule(PropInformationCntlr, [
  ['PropInformationService', 'PropInformation_INFO_CHANGE', 'updateVo'],
]);
