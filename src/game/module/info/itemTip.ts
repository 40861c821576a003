import type { BonusItem } from '../../../base/bonus';
import { cntlrOf } from '../../comp/compCntlr';
import { PopupCntlr } from '../../comp/popup';
import { MaterialType } from '../../data/materialType';
import { screenModule } from '../../framework/screenModule';
import { serviceOf } from '../../framework/serviceMgr';
import { ItemTipBinder, ItemTipMain } from '../../ui/ItemTip';
import { lines } from '../../utils/lines';

/** What a thing is. */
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
    cntlrOf(ui.comp_item).setBonusItem(item);
    ui.txt_desc.text =
      materialType === MaterialType.GEM
        ? (serviceOf('GemService').buildUserGemMaterial(materialId, Number(ext0))?.effectDesc ?? '')
        : lines(material?.desc ?? '');
  }
}
export const ItemTipModule = screenModule(ItemTipCntlr);
