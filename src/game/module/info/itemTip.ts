import type { BonusItem } from '../../../base/bonus';
import { MaterialType } from '../../../data/materialType';
import { CC_ItemB } from '../../comp/common/items';
import { PopupCntlr } from '../../comp/popup';
import { screenModule } from '../../framework/screenModule';
import { serviceOf } from '../../framework/serviceMgr';
import { ItemTipBinder, ItemTipMain } from '../../ui/ItemTip';
import { lines } from '../../utils/tableText';

/** The text has at least this height, so that it reaches down to the foot of the cell beside it. */
const BESIDE_CELL = 66;

export class ItemTipCntlr extends PopupCntlr<ItemTipMain, BonusItem> {
  constructor() {
    super(ItemTipMain, { binder: ItemTipBinder });
  }
  protected override getLayerType(): string {
    return 'tips';
  }
  protected override onShow(): void {
    const { ui, _data: item } = this;
    const { materialType, materialId, ext0, material } = item;
    ui.txt_name.text = material?.name ?? '';
    CC_ItemB.of(ui.comp_item).setBonusItem(item);
    ui.txt_desc.text =
      materialType === MaterialType.GEM
        ? (serviceOf('GemService').buildUserGemMaterial(materialId, Number(ext0))?.effectDesc ?? '')
        : lines(material?.desc ?? '');
    this.fitHeight(ui.txt_desc, BESIDE_CELL);
  }
}
export const ItemTipModule = screenModule(ItemTipCntlr);
