import { MaterialType } from '../../../data/materialType';
import { AttrData } from '../../../data/roleData';
import type { GuestRow } from '../../../data/rows';
import { splitList } from '../../../data/tables';
import { Ease, Tween } from '../../../framework/utils/tween';
import { AnimAvatarWrapper } from '../../comp/animAvatarWrapper';
import { formatAttribute } from '../../comp/attrText';
import { ComponentCntlr, withCntlr } from '../../comp/componentCntlr';
import { PopupCntlr } from '../../comp/popup';
import { RepeatButton } from '../../comp/repeatButton';
import { createNonVirtualList } from '../../comp/virtualList';
import { screenModule } from '../../registry/screenModule';
import { ServiceMgr, serviceOf } from '../../registry/serviceMgr';
import { GuestState } from '../../services/home/bartenderService';
import {
  BartenderUpgradeBinder,
  BartenderUpgradeMain,
  FavorFoodItem,
  FovorAddTipsItem,
} from '../../ui/BartenderUpgrade';
import { NO_BADGE, setButtonAvailable } from '../../utils/buttonState';
import type { CL_ListComp } from '../../utils/clListComp';
import { formatCount } from '../../utils/counts';
import { ImagePathUtils } from '../../utils/imagePathUtils';
import { showPlainToast } from '../../utils/toasts';
import {
  bartenderService,
  findLevelRow,
  GuestCharacter,
  getGuestLevel,
  getGuests,
  showFriendship,
} from './guest';

const FLOAT_DISTANCE_PX = 72;
const RISE_MS = 175;
const FADE_MS = 1200;

const countOwned = (itemId: number): number => ServiceMgr.me.getMaterialCount(MaterialType.ITEM, itemId);

/** Cell with an item that the player can give to the guest. `_data` is its ID. */
class ItemCntlr extends ComponentCntlr<FavorFoodItem, number> {
  set selected(isSelected: boolean) {
    this._ui.img_sel.visible = isSelected;
  }
  protected override onRefresh(): void {
    const items = serviceOf('BasicItemService');
    const { _ui: ui, _data: itemId } = this;
    ui.loader_quality.url = ImagePathUtils.getItemBoxQualityImg(items.getQuality(itemId));
    ui.img_icon.url = items.getMiddleViewPath(itemId);
    ui.lb_num.text = countOwned(itemId) > 0 ? formatCount(countOwned(itemId)) : '';
    ui.img_icon.grayed = countOwned(itemId) === 0;
  }
}
export class M_FavorFoodItem extends withCntlr(FavorFoodItem, ItemCntlr) {}

/** The dialog in which the player gives presents to a guest. Friendship levels increase attributes. */
export class BartenderUpgradeCntlr extends PopupCntlr<BartenderUpgradeMain, number | undefined> {
  private _guestIndex = 0;
  private _selectedItemId = 0;
  private _character!: GuestCharacter;
  private _itemList!: CL_ListComp<number>;
  private _effect: AnimAvatarWrapper | null = null;
  private _giveButton!: RepeatButton;

  constructor() {
    super(BartenderUpgradeMain, {
      binder: BartenderUpgradeBinder,
      logic: [M_FavorFoodItem],
      ignoresTapsInOtherLayers: true,
    });
  }
  private get guest(): GuestRow {
    return getGuests()[this._guestIndex];
  }
  /** IDs of the items that the guest accepts as presents. */
  private get acceptedItemIds(): number[] {
    return splitList(this.guest.cost).map(Number);
  }
  protected override onBuildComplete(): void {
    super.onBuildComplete();
    const { ui } = this;
    ui.img_bg.url = ImagePathUtils.getFGuiBg('bartender', 'Favorbj');
    this._character = new GuestCharacter(ui.gp_role);
    this._itemList = createNonVirtualList<number, FavorFoodItem>(ui.gp_list, (itemId, cell) => {
      M_FavorFoodItem.of(cell).refresh(itemId);
      M_FavorFoodItem.of(cell).selected = itemId === this._selectedItemId;
    }).onClick((itemId) => {
      this._selectedItemId = itemId;
      this.showItems();
    });
    ui.btn_l.onClick(() => this.selectGuest(this._guestIndex - 1));
    ui.btn_r.onClick(() => this.selectGuest(this._guestIndex + 1));
    // Gives one item after another while the button is held.
    this._giveButton = new RepeatButton(ui.btn_send, (done) => this.giveItem(done));
    const levelUp = (): void =>
      bartenderService().upBartenderLevel(this.guest.id, () => this.playEffect('HAOGANDU_shengji'));
    ui.btn_upgrade.onClick(levelUp);
    ui.btn_active.onClick(levelUp);
  }
  protected override onShow(): void {
    this.selectGuest(this._data ?? 0);
  }
  protected override onHide(): void {
    this._character.clear();
    this._effect?.destroy();
    this._effect = null;
    this._selectedItemId = 0;
  }
  private selectGuest(index: number): void {
    this._guestIndex = index;
    this._selectedItemId = this.acceptedItemIds[0];
    this.refreshView();
  }

  refreshView(): void {
    const { ui, guest } = this;
    const level = getGuestLevel(guest.id);
    const state = bartenderService().getBartenderState(guest.id);
    this._character.show(guest);
    showFriendship(ui, guest);
    ui.txt_favorlv.text = `好感度：${level}级`;
    this.showAttributes(guest.id, level);
    this.showItems();
    ui.cntr_state.selectedIndex = state; // The states are in the order of `GuestState`.
    // Stops giving items, because the player must first confirm the next level.
    if (state === GuestState.canLevelUp || state === GuestState.canFinish) this._giveButton.stopRepeating();
    ui.btn_l.visible = this._guestIndex > 0;
    ui.btn_r.visible = this._guestIndex < getGuests().length - 1;
  }
  private showItems(): void {
    this._itemList.refresh(this.acceptedItemIds);
    setButtonAvailable(this.ui.btn_send, countOwned(this._selectedItemId) > 0, NO_BADGE);
  }
  private showAttributes(id: number, level: number): void {
    const { ui } = this;
    const getAttributeTexts = (attributeLevel: number) =>
      AttrData.transformProps(findLevelRow(id, attributeLevel)?.getProps ?? '').map(
        ({ propType, propValue }) => formatAttribute(propType, propValue, /* decimals */ 0),
      );
    const currentTexts = getAttributeTexts(level);
    const nextTexts = getAttributeTexts(level + 1);
    [ui.txt_cur0, ui.txt_cur1].forEach((label, i) => {
      label.text = currentTexts[i] ? `${currentTexts[i].name}:${currentTexts[i].value}` : '';
    });
    [ui.txt_next0, ui.txt_next1].forEach((label, i) => {
      label.text = nextTexts[i]?.value ?? '已满级';
    });
  }

  /** Gives the selected item to the guest. Without a call of `done`, the button stops giving items. */
  private giveItem(done: () => void): void {
    const { guest, _selectedItemId: itemId } = this;
    if (bartenderService().getBartenderState(guest.id) === GuestState.locked) {
      showPlainToast('未解锁');
      return;
    }
    if (countOwned(itemId) === 0) {
      showPlainToast('道具不足');
      return;
    }
    bartenderService().upBartenderExp(guest.id, `${MaterialType.ITEM}:${itemId}:1`, () => {
      if (!this._ui) return;
      this.playEffect('HAOGANDU_zengsong');
      const item = serviceOf('BasicItemService').getMaterialById(itemId);
      this.showFriendshipGain(item?.defineData.parameter ?? 0); // `parameter` is the number of friendship points.
      done();
    });
  }
  private playEffect(anim: string): void {
    if (!this._ui) return;
    this._effect?.destroy();
    const path = ImagePathUtils.getAniSpinePath('huanzhuang');
    const effect = new AnimAvatarWrapper().setAnimAvatar('spn', path, anim);
    this._effect = effect;
    this.ui.ani_effect.displayObject.addChild(effect);
    effect.playOnce(anim, () => {
      effect.visible = false;
    });
  }
  /** Shows the gained points in a text that rises from the guest, and fades out. */
  private showFriendshipGain(count: number): void {
    const label = FovorAddTipsItem.createInstance();
    if (!label) return;
    label.txt_des.text = `好感度+${count}`;
    label.touchable = false;
    this.ui.gp_tips.addChild(label);
    label.setXY(0, FLOAT_DISTANCE_PX / 2);
    label.setScale(0.2, 0.2);
    Tween.get(label)
      .to({ scaleX: 1, scaleY: 1, y: -FLOAT_DISTANCE_PX / 2 }, RISE_MS, Ease.backOut)
      .to({ alpha: 0 }, FADE_MS)
      .call(() => label.dispose());
  }
}
export const BartenderUpgradeModule = screenModule(BartenderUpgradeCntlr, [
  ['BartenderService', 'BARTENDER_UPDATA_INFO', 'refreshView'],
  ['BasicItemService', 'ME_MATERIAL_UPDATE', 'refreshView'],
]);
