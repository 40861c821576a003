import type { BonusItem } from '../../../base/bonus';
import { ModuleOpenData } from '../../../data/featureData';
import { FeatureId } from '../../../data/features';
import { splitList } from '../../../data/tables';
import { type IPanel, PanelManager } from '../../../framework/panels/panelManager';
import { CC_ItemB } from '../../comp/common/items';
import { ComponentCntlr, withCntlr } from '../../comp/componentCntlr';
import { PopupCntlr } from '../../comp/popup';
import { createVirtualList } from '../../comp/virtualList';
import { GameModuleMgr } from '../../registry/gameModuleMgr';
import { screenModule } from '../../registry/screenModule';
import { isFeatureUnlocked } from '../../services/moduleOpenService';
import { ItemWay, ItemWayBinder, ItemWayMain } from '../../ui/ItemWay';
import type { CL_ListComp } from '../../utils/clListComp';
import { screensToClose } from '../../utils/costs';
import { ImagePathUtils } from '../../utils/imagePathUtils';
import { getSources } from '../../utils/materials';
import { unescapeLineBreaks } from '../../utils/tableText';

/** Closes all other screens when the player opens a source of the item. */
function closeOtherScreens(id: FeatureId): void {
  const screensToKeep = [FeatureId.Lobby, id, GameModuleMgr.me.getParentModuleId(id) as FeatureId];
  // Dialogs inside a screen that stays open have to be closed separately. Copies the list, because closing changes it.
  for (const screenId of [...screensToClose])
    if (!screensToKeep.includes(screenId)) GameModuleMgr.me.closeModule(screenId);
  GameModuleMgr.me.closeModuleAll(/* keptIds */ screensToKeep);
}

/** Parses a source of an item: `moduleId`, or `moduleId:data`. */
function parseSource(text: string): { screenId: FeatureId; data: number | undefined } {
  const [id, data] = text.split(':');
  return { screenId: Number(id) as FeatureId, data: data === undefined ? undefined : Number(data) };
}

/** Returns whether the screen is already visible, with only this dialog over it. */
function isVisibleBehind(id: FeatureId, dialog: IPanel): boolean {
  const node = GameModuleMgr.me.getModule(id)?.cntlr?.ui?.displayObject;
  const { panels } = PanelManager.instance;
  const index = panels.findIndex(({ panel }) => node?.testAncestors(panel.getContent()));
  const panelsAbove = panels.slice(index + 1).filter(({ panel }) => !panel.isIndicator);
  return index >= 0 && panelsAbove.every(({ panel }) => panel === dialog);
}

/** A source of the item, as text: see `parseSource`. */
class ItemSourceCntlr extends ComponentCntlr<ItemWay, string> {
  protected override onInited(): void {
    this._ui.btn.onClick(() => {
      if (!this._data) return;
      const { screenId, data } = parseSource(this._data);
      const hasOpened = GameModuleMgr.me.openUntyped(screenId, data);
      if (hasOpened) closeOtherScreens(screenId);
    });
  }
  protected override onRefresh(): void {
    const { screenId } = parseSource(this._data);
    const row = ModuleOpenData.getInfoById(screenId);
    this._ui.img_banner.url = ImagePathUtils.getModuleIconPath(screenId);
    this._ui.txt_desc.text = row?.name ?? '';
    this._ui.txt_unlock.text = row?.show ?? '';
    this._ui.ctrl.selectedState = isFeatureUnlocked(screenId) ? 'unlocked' : 'locked';
  }
}
export class M_ItemWay extends withCntlr(ItemWay, ItemSourceCntlr) {}

/** The dialog that lists where a missing item can be found. */
export class ItemWayCntlr extends PopupCntlr<ItemWayMain, BonusItem> {
  private _sourceList!: CL_ListComp<string>;

  constructor() {
    super(ItemWayMain, { binder: ItemWayBinder, logic: [M_ItemWay] });
  }
  protected override onBuildComplete(): void {
    super.onBuildComplete();
    this._sourceList = createVirtualList(this.ui.list, M_ItemWay);
  }
  protected override onShow(): void {
    const { ui, _data: item } = this;
    const { material } = item;
    const singleItem = item.clone();
    singleItem.count = 1;
    CC_ItemB.of(ui.sp_item).setBonusItem(singleItem);
    ui.txt_name.text = material?.name ?? '';
    ui.txt_desc.text = unescapeLineBreaks(material?.desc ?? '');
    // Omits screens that the player already sees.
    const sources = splitList(getSources(item)).filter(
      (source) => !isVisibleBehind(parseSource(source).screenId, this._view),
    );
    this._sourceList.refresh(sources);
    this.fitHeight(ui.list);
  }
}
/** Forgets the screens to close when the dialog closes. */
export class ItemWayModule extends screenModule(ItemWayCntlr) {
  /** IDs of the dialogs for which the item was missing. */
  static readonly ItemWay = screensToClose;

  protected override onClose(): void {
    super.onClose();
    ItemWayModule.ItemWay.length = 0;
  }
}
