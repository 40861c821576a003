import type { BonusItem } from '../../../base/bonus';
import { MaterialType } from '../../../data/materialType';
import { CC_ItemB } from '../../comp/common/items';
import { PopupCntlr } from '../../comp/popup';
import { screenModule } from '../../registry/screenModule';
import { serviceOf } from '../../registry/serviceMgr';
import { ItemTipBinder, ItemTipMain } from '../../ui/ItemTip';
import { unescapeLineBreaks } from '../../utils/tableText';

/** The text reaches at least to the bottom of the item's cell. */
const MIN_TEXT_HEIGHT = 66;

/** Shows the name and description of an item. */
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
        : unescapeLineBreaks(material?.desc ?? '');
    this.fitHeight(ui.txt_desc, MIN_TEXT_HEIGHT);
  }
}
export const ItemTipModule = screenModule(ItemTipCntlr);
