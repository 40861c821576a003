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

/** Gems are described by their effect, whose ID is in `ext0`. */
function getDescription({ materialType, materialId, ext0, material }: BonusItem): string {
  if (materialType !== MaterialType.GEM) return unescapeLineBreaks(material?.desc);
  return serviceOf('GemService').buildUserGemMaterial(materialId, Number(ext0))?.effectDesc ?? '';
}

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
    ui.txt_name.text = item.material?.name ?? '';
    CC_ItemB.of(ui.comp_item).setBonusItem(item);
    ui.txt_desc.text = getDescription(item);
    this.fitHeight(ui.txt_desc, MIN_TEXT_HEIGHT);
  }
}
export const ItemTipModule = screenModule(ItemTipCntlr);
