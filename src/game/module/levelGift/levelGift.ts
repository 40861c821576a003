// Packs for finished chapters: each brings one reward of the player's choice.

import { type BonusItem, BonusWrapper } from '../../../base/bonus';
import { DateUtil } from '../../../base/dateUtil';
import type { IFrameListener } from '../../../base/frameListener';
import { LevelGiftData, PayData } from '../../../data/activityData';
import type { LevelGift } from '../../../data/cells';
import type { ChapterActivityBasicSettingRow } from '../../../data/rows';
import { CC_ItemB } from '../../comp/common/items';
import { PopupCntlr } from '../../comp/popup';
import { rewardKeyOf } from '../../comp/rewardList';
import { screenModule } from '../../framework/screenModule';
import { serviceOf } from '../../framework/serviceMgr';
import type { LevelGiftService } from '../../services/offers/timedGifts';
import { LevelGiftBinder, LevelGiftMain, levelGiftComp } from '../../ui/LevelGift';
import { CL_ListComp } from '../../utils/clListComp';
import { ImagePathUtils } from '../../utils/imagePathUtils';
import { PlatformUtils } from '../../utils/platformUtils';
import { formatClock, listenEverySecond } from '../../utils/timers';

/** One of the rewards to choose from. It is a button, and buttons can't have a controller. */
export class M_levelGiftComp extends levelGiftComp {
  setBonusItem(reward: BonusItem): void {
    this.txt_name.text = reward.material?.name ?? '';
    CC_ItemB.of(this.comp_item).setBonusItem(reward);
  }
}
const rewardsOf = (text: string): BonusItem[] => BonusWrapper.parseFromString(text, true).getAllBonuses();

export class LevelGiftCntlr extends PopupCntlr<LevelGiftMain> implements IFrameListener {
  private _index = 0;
  private _gifts: LevelGift[] = [];
  private _pack: ChapterActivityBasicSettingRow | undefined;
  private _choices: M_levelGiftComp[] = [];
  private _rewards!: CL_ListComp<BonusItem, M_levelGiftComp>;
  private _marks!: CL_ListComp<LevelGift>;

  constructor() {
    super(LevelGiftMain, { binder: LevelGiftBinder, logic: [M_levelGiftComp] });
  }
  private get service(): LevelGiftService {
    return serviceOf('LevelGiftService');
  }
  protected override onBuildComplete(): void {
    super.onBuildComplete();
    const { ui } = this;
    ui.img_bg.url = ImagePathUtils.getFGuiBg('gift', 'levelfgiftBg');
    this._choices = [
      ui.btn_gift0,
      ui.btn_gift1,
      ui.btn_gift2,
      ui.btn_gift3,
      ui.btn_gift4,
    ] as M_levelGiftComp[];
    this._choices.forEach((button, i) => {
      button.onClick(() => this.choose(i));
    });
    this._rewards = new CL_ListComp<BonusItem, M_levelGiftComp>(ui.list_gift, [], this, (reward, cell) =>
      cell.setBonusItem(reward),
    ).keyedBy(rewardKeyOf);
    ui.list_tab.touchable = false;
    this._marks = new CL_ListComp<LevelGift>(ui.list_tab, [], this, null, false);
    ui.btn_last.onClick(() => this.turn(-1));
    ui.btn_next.onClick(() => this.turn(1));
    for (const button of [ui.btn_pay, ui.btn_payDouyin]) button.onClick(this.buy, this);
  }
  protected override setListeners(flag: boolean): void {
    listenEverySecond(this, flag);
  }
  protected override onShow(): void {
    const { gifts, popupGiftId } = this.service;
    // Shows the newest pack first. Packs that come later aren't shown until the window is opened again.
    this._gifts = gifts;
    this._index = gifts.findIndex(({ packageId }) => packageId === popupGiftId);
    this.choose(0);
    this.refresh();
    this.onEnterFrame();
    this.service.resetPopupState();
  }
  /** Chooses a reward. A second press on it tells what it is. */
  private choose(choice: number): void {
    this.ui.c1.selectedIndex = choice;
    this._choices.forEach((button, i) => {
      button.comp_item.touchable = i === choice;
    });
  }
  private turn(by: number): void {
    this._index += by;
    this.refresh();
  }

  refresh(): void {
    const { ui } = this;
    const shown = this._gifts[this._index]?.packageId;
    this._gifts = this.service.gifts;
    const at = this._gifts.findIndex(({ packageId }) => packageId === shown);
    if (at >= 0) this._index = at;
    if (this._gifts.length === 0) {
      this.closeMe();
      return;
    }
    const last = this._gifts.length - 1;
    this._index = Math.min(Math.max(this._index, 0), last);
    this._pack = LevelGiftData.getGiftCfg(this._gifts[this._index].packageId);
    if (!this._pack) return;
    const { name, shopProductID, basicReward, choiceReward } = this._pack;
    ui.txt_level.text = name;
    const price = PayData.getCfgById(shopProductID)?.price;
    ui.btn_pay.title = price === undefined ? '￥128' : `￥${price / 100}`;
    ui.btn_payDouyin.title = price === undefined ? '￥128' : String(price / 10);
    this._rewards.refresh(rewardsOf(basicReward));
    const choices = rewardsOf(choiceReward);
    this._choices.forEach((button, i) => {
      button.visible = i < choices.length;
      if (button.visible) button.setBonusItem(choices[i]);
    });
    if (ui.c1.selectedIndex >= choices.length) this.choose(0);
    this._marks.refresh(this._gifts);
    this._marks.select(this._index);
    ui.btn_last.visible = this._index > 0;
    ui.btn_next.visible = this._index < last;
    const inIngots = PlatformUtils.isIOSDouyin();
    ui.btn_pay.visible = !inIngots;
    ui.btn_payDouyin.visible = inIngots;
  }
  /** Called every second. */
  onEnterFrame(): void {
    const gift = this._gifts[this._index];
    if (!gift) return;
    const left = gift.endTime - DateUtil.getServerTimeInMs();
    if (left <= 0) {
      this.refresh();
      return;
    }
    const time = DateUtil.formatDeltTime('d:H:m:s', left, (d, h, m, s) =>
      d > 0 ? `${d}天${h}小时${m}分` : formatClock(h, m, s),
    );
    this.ui.txt_time.text = `剩余时间：${time}`;
  }
  private buy(): void {
    if (!this._pack) return;
    const { id, shopProductID } = this._pack;
    this.service.buyGift(id, Number(shopProductID), this.ui.c1.selectedIndex);
  }
}
export const LevelGiftModule = screenModule(LevelGiftCntlr, [['LevelGiftService', 'UPDATA_INFO', 'refresh']]);
