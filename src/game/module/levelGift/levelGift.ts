import { type BonusItem, BonusWrapper } from '../../../base/bonus';
import { DateUtil } from '../../../base/dateUtil';
import type { LevelGiftRow } from '../../../data/rows';
import { LevelGiftData, PayData } from '../../../data/shopData';
import type { LevelGift } from '../../../data/storedValues';
import { CC_ItemB } from '../../comp/common/items';
import { PopupCntlr } from '../../comp/popup';
import { createNonVirtualList, createVirtualList } from '../../comp/virtualList';
import { screenModule } from '../../registry/screenModule';
import { serviceOf } from '../../registry/serviceMgr';
import type { LevelGiftService } from '../../services/offers/timedPacks';
import { LevelGiftBinder, LevelGiftMain, levelGiftComp } from '../../ui/LevelGift';
import type { CL_ListComp } from '../../utils/clListComp';
import { ImagePathUtils } from '../../utils/imagePathUtils';
import { formatPrice, showPayButton } from '../../utils/price';
import { formatClock, type SecondListener, setOneSecondTimer, splitDuration } from '../../utils/timers';

/** One of the rewards to choose from. Has no controller, because buttons can't have one. */
export class M_levelGiftComp extends levelGiftComp {
  setBonusItem(reward: BonusItem): void {
    this.txt_name.text = reward.material?.name ?? '';
    CC_ItemB.of(this.comp_item).setBonusItem(reward);
  }
}
/** Price of products that are missing in the table. */
const DEFAULT_PRICE = '￥128';
const parseRewards = (text: string): BonusItem[] => BonusWrapper.parseOrEmpty(text).getAllBonuses();

/** Packs for completed chapters. Each contains one reward of the player's choice. */
export class LevelGiftCntlr extends PopupCntlr<LevelGiftMain> implements SecondListener {
  /** Index of the displayed pack. */
  private _packIndex = 0;
  private _packs: LevelGift[] = [];
  private _choiceButtons: M_levelGiftComp[] = [];
  private _rewardList!: CL_ListComp<BonusItem, M_levelGiftComp>;
  private _pageIndicator!: CL_ListComp<LevelGift>;

  constructor() {
    super(LevelGiftMain, { binder: LevelGiftBinder, logic: [M_levelGiftComp] });
  }
  private get service(): LevelGiftService {
    return serviceOf('LevelGiftService');
  }
  private get pack(): LevelGift | undefined {
    return this._packs[this._packIndex];
  }
  private get packRow(): LevelGiftRow | undefined {
    return this.pack && LevelGiftData.getGiftCfg(this.pack.packageId);
  }
  protected override onBuildComplete(): void {
    super.onBuildComplete();
    const { ui } = this;
    ui.img_bg.url = ImagePathUtils.getFGuiBg('gift', 'levelfgiftBg');
    this._choiceButtons = [
      ui.btn_gift0,
      ui.btn_gift1,
      ui.btn_gift2,
      ui.btn_gift3,
      ui.btn_gift4,
    ] as M_levelGiftComp[];
    this._choiceButtons.forEach((button, i) => {
      button.onClick(() => this.selectChoice(i));
    });
    this._rewardList = createVirtualList<BonusItem, M_levelGiftComp>(ui.list_gift, (reward, cell) =>
      cell.setBonusItem(reward),
    );
    ui.list_tab.touchable = false;
    this._pageIndicator = createNonVirtualList<LevelGift>(ui.list_tab);
    ui.btn_last.onClick(() => this.navigate(-1));
    ui.btn_next.onClick(() => this.navigate(1));
    for (const button of [ui.btn_pay, ui.btn_payDouyin]) button.onClick(this.buy, this);
  }
  protected override setListeners(_isOn: boolean, method: 'on' | 'off'): void {
    setOneSecondTimer(this, method);
  }
  protected override onShow(): void {
    const { gifts, popupGiftId } = this.service;
    this._packs = gifts;
    // Starts with the pack that was just added, if any, otherwise with the first one.
    this._packIndex = Math.max(
      0,
      gifts.findIndex(({ packageId }) => packageId === popupGiftId),
    );
    this.selectChoice(0);
    this.refresh();
    this.onSecond();
    this.service.resetPopupState();
  }
  /** Selects a reward. Its item then takes the next click, which shows its description. */
  private selectChoice(choice: number): void {
    this.ui.c1.selectedIndex = choice; // Highlights the chosen reward.
    this._choiceButtons.forEach((button, i) => {
      button.comp_item.touchable = i === choice;
    });
  }
  private navigate(offset: number): void {
    this._packIndex += offset;
    this.refresh();
  }

  refresh(): void {
    this.updatePacks();
    if (this._packs.length === 0) this.closeMe();
    else if (this.packRow) this.showPack(this.packRow);
  }
  /** Reads the available packs again, and keeps the displayed one if it still exists. */
  private updatePacks(): void {
    const currentId = this.pack?.packageId;
    this._packs = this.service.gifts;
    const index = this._packs.findIndex(({ packageId }) => packageId === currentId);
    if (index >= 0) this._packIndex = index;
    const lastIndex = this._packs.length - 1;
    this._packIndex = Math.max(0, Math.min(this._packIndex, lastIndex));
  }
  private showPack({ name, shopProductID, basicReward, choiceReward }: LevelGiftRow): void {
    const { ui } = this;
    ui.txt_level.text = name;
    const price = formatPrice(PayData.getCfgById(shopProductID)?.price) || DEFAULT_PRICE;
    ui.btn_pay.title = ui.btn_payDouyin.title = price;
    this._rewardList.refresh(parseRewards(basicReward));
    const choices = parseRewards(choiceReward);
    this._choiceButtons.forEach((button, i) => {
      button.visible = i < choices.length;
      if (button.visible) button.setBonusItem(choices[i]);
    });
    if (ui.c1.selectedIndex >= choices.length) this.selectChoice(0);
    this._pageIndicator.refresh(this._packs);
    this._pageIndicator.select(this._packIndex);
    ui.btn_last.visible = this._packIndex > 0;
    ui.btn_next.visible = this._packIndex < this._packs.length - 1;
    showPayButton({ money: ui.btn_pay, coins: ui.btn_payDouyin });
  }
  onSecond(): void {
    if (!this.pack) return;
    const remainingMs = this.pack.endTime - DateUtil.getServerTimeInMs();
    if (remainingMs <= 0) {
      this.refresh();
      return;
    }
    const { days, hours, minutes, seconds } = splitDuration(remainingMs);
    const time = days > 0 ? `${days}天${hours}小时${minutes}分` : formatClock(hours, minutes, seconds);
    this.ui.txt_time.text = `剩余时间：${time}`;
  }
  private buy(): void {
    if (!this.packRow) return;
    const { id, shopProductID } = this.packRow;
    this.service.buyGift(id, Number(shopProductID), this.ui.c1.selectedIndex);
  }
}
export const LevelGiftModule = screenModule(LevelGiftCntlr, [['LevelGiftService', 'UPDATA_INFO', 'refresh']]);
