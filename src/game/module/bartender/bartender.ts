import { EnterFrameDispatcher } from '../../../base/enterFrameDispatcher';
import type { IFrameListener } from '../../../base/frameListener';
import { formatEconomyValue, getEconomyEffectName } from '../../../data/economyEffects';
import { FeatureId } from '../../../data/features';
import { ChapterData } from '../../../data/levelData';
import type { GuestRow } from '../../../data/rows';
import { splitList } from '../../../data/tables';
import { MusicConst } from '../../../framework/sounds/musicConst';
import { Tween } from '../../../framework/utils/tween';
import type { ListenerMethod } from '../../../projectCore/ui/gComponentCntlr';
import { ComponentCntlr, registerComponents, withCntlr } from '../../comp/componentCntlr';
import { createNonVirtualList } from '../../comp/virtualList';
import { GameCntlr } from '../../registry/gameCntlr';
import { screenModule } from '../../registry/screenModule';
import { GuestState } from '../../services/home/bartenderService';
import { BartenderBinder, BartenderItem, BartenderMain } from '../../ui/Bartender';
import type { CL_ListComp } from '../../utils/clListComp';
import { ImagePathUtils } from '../../utils/imagePathUtils';
import { showPlainToast } from '../../utils/toasts';
import { bartenderService, GuestCharacter, getGuestLevel, getGuests, isAwake, showFriendship } from './guest';

/** Time for which a line is visible, and pause before the next one. */
const BUBBLE_TOGGLE_MS = 10_000;
const FADE_MS = 1000;

/** A guest in the list. */
class GuestCellCntlr extends ComponentCntlr<BartenderItem, GuestRow> {
  set selected(isSelected: boolean) {
    this._ui.img_sel.visible = isSelected;
  }
  protected override onRefresh(): void {
    const { id, quality, showIcon } = this._data;
    const isLocked = bartenderService().getBartenderState(id) === GuestState.locked;
    this._ui.img_bg.url = ImagePathUtils.getBartenderQualityImg(quality);
    this._ui.gp_role.url = ImagePathUtils.getBartenderImg(showIcon);
    if (isLocked) this._ui.cntr_state.selectedState = 'locked';
    else this._ui.cntr_state.selectedState = id === bartenderService().curBartenderId ? 'inUse' : 'unlocked';
  }
}
export class M_BartenderItem extends withCntlr(BartenderItem, GuestCellCntlr) {}

/** The tavern: one guest talks, and the list below shows all of them. */
export class BartenderCntlr extends GameCntlr<BartenderMain> implements IFrameListener {
  /** Index of the guest that talks. */
  private _guestIndex = 0;
  private _character!: GuestCharacter;
  private _guestList!: CL_ListComp<GuestRow>;
  /** Line in the guest's speech bubble, and its voice. */
  private _lineIndex = 0;
  /** Time since the bubble was shown or hidden. */
  private _bubbleElapsedMs = 0;
  private _isBubbleVisible = false;
  private _voice: { dispose(): void } | null = null;

  constructor() {
    super(BartenderMain);
  }
  protected override hasMask(): boolean {
    return false;
  }
  protected override onBindGCompents(): void {
    BartenderBinder.bindAll();
    registerComponents(M_BartenderItem);
  }
  private get guest(): GuestRow {
    return getGuests()[this._guestIndex];
  }

  protected override onBuildComplete(): void {
    const { ui } = this;
    ui.img_bg.url = ImagePathUtils.getFGuiBg('bartender', 'QiShibj', 'jpg');
    this._character = new GuestCharacter(ui.gp_attendant);
    this._guestList = createNonVirtualList<GuestRow, BartenderItem>(ui.gp_list, (guest, cell, index) => {
      M_BartenderItem.of(cell).refresh(guest);
      M_BartenderItem.of(cell).selected = index === this._guestIndex;
    }).onClick((guest, _cell, index) => this.selectGuest(guest, index));
    ui.btn_l.onClick(() => this.switchGuest(-1));
    ui.btn_r.onClick(() => this.switchGuest(1));
    ui.btn_rule.onClick(() => this.openModule(FeatureId.Rule, FeatureId.Attendant));
    ui.btn_favorability.onClick(() => this.openModule(FeatureId.BartenderUpgrade, this._guestIndex));
    ui.gp_roleclick.onClick(() => this.showNextLine());
  }
  protected override onShow(): void {
    this.refreshAll();
  }
  protected override setListeners(_isOn: boolean, method: ListenerMethod): void {
    EnterFrameDispatcher.instance[method](this); // Calls `onEnterFrame`.
  }
  protected override onHide(): void {
    this.stopVoice();
    if (this._ui) Tween.removeTweens(this._ui.gp_dialog);
    this._character.clear();
    this._guestIndex = 0;
  }

  /** Shows another guest. Locked guests are shown too, with the level that unlocks them. */
  private selectGuest(guest: GuestRow, index: number): void {
    if (bartenderService().getBartenderState(guest.id) === GuestState.locked) {
      const campaignLevel = ChapterData.getChapterInfoById(Number(guest.unlockChapter)); // A "chapter" is a level.
      showPlainToast(`通关${campaignLevel.name}解锁`);
    }
    if (index === this._guestIndex) return;
    this._guestIndex = index;
    this.refreshAll();
  }
  private switchGuest(offset: number): void {
    this._guestIndex = Math.min(Math.max(0, this._guestIndex + offset), getGuests().length - 1);
    this.refreshAll();
  }

  refreshAll(): void {
    const { ui, guest } = this;
    this._guestList.refresh(getGuests());
    ui.img_name.url = ImagePathUtils.getBartenderNameImg(guest.nameArt);
    showFriendship(ui, guest);
    const level = getGuestLevel(guest.id);
    ui.txt_favorlv.text = level >= guest.maxLevel ? '已激活' : `好感度：${level}级`;
    this.showPrivilege(guest, level);
    ui.btn_l.visible = this._guestIndex > 0;
    ui.btn_r.visible = this._guestIndex < getGuests().length - 1;
    this.refreshRed();
    if (this._character.show(guest)) this.showNextLine();
  }
  /** Shows the economic bonus that the guest grants at the maximum level, or always (`isAwake`). */
  private showPrivilege(guest: GuestRow, level: number): void {
    const { ui } = this;
    ui.gp_des.visible = guest.privilege !== '';
    if (!guest.privilege) return;
    const [effect, value] = guest.privilege.split(':').map(Number); // "effect:value".
    const condition = level < guest.maxLevel ? '满级激活：' : '';
    ui.txt_des.text = `${condition}${getEconomyEffectName(effect)}:+${formatEconomyValue(effect, value)}`;
    ui.ctrl_privilege.selectedState = isAwake(guest) ? 'active' : 'inactive';
  }
  /** Updates the badge on the button that opens the gift dialog. */
  refreshRed(): void {
    this.ui.btn_favorability.comp_redPoint.visible = bartenderService().bartenderHasRed(this.guest.id);
  }

  onEnterFrame(elapsed: number): void {
    this._bubbleElapsedMs += elapsed;
    if (this._bubbleElapsedMs < BUBBLE_TOGGLE_MS) return;
    this._bubbleElapsedMs = 0;
    if (this._isBubbleVisible) this.setBubbleVisible(false);
    else this.showNextLine();
  }
  /** Shows and plays a random line. Repeats the last one only if the guest has no other. */
  private showNextLine(): void {
    const lines = splitList(this.guest.interactiveTalk);
    const otherIndexes = [...lines.keys()].filter((i) => i !== this._lineIndex);
    this._lineIndex = otherIndexes[Math.floor(Math.random() * otherIndexes.length)] ?? 0;
    this.ui.lb_tips.text = lines[this._lineIndex] ?? '';
    this.stopVoice();
    const voice = splitList(this.guest.interactiveVoice)[this._lineIndex];
    if (voice) this._voice = MusicConst.playSound(MusicConst.getMusicPath(voice));
    this._character.playOnce(Math.random() < 0.5 ? 'win' : 'talk');
    this.setBubbleVisible(true);
  }
  private setBubbleVisible(isVisible: boolean): void {
    this._isBubbleVisible = isVisible;
    Tween.removeTweens(this.ui.gp_dialog);
    Tween.get(this.ui.gp_dialog).to({ alpha: isVisible ? 1 : 0 }, FADE_MS);
  }
  private stopVoice(): void {
    this._voice?.dispose();
    this._voice = null;
  }
}
export const BartenderModule = screenModule(BartenderCntlr, [
  ['BartenderService', 'BARTENDER_UPDATA_INFO', 'refreshAll'],
  ['BasicItemService', 'ME_MATERIAL_UPDATE', 'refreshRed'],
]);
