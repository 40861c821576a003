import { BonusWrapper } from '../../../base/bonus';
import { DateUtil } from '../../../base/dateUtil';
import { FashionData } from '../../../data/featureData';
import { MaterialType } from '../../../data/materialType';
import { ProductKind } from '../../../data/products';
import { lowestGradeOf } from '../../../data/qualities';
import { AttrData } from '../../../data/roleData';
import { ActivityData, PayData } from '../../../data/shopData';
import { HeroCharacter, ORIGINAL_SIZE } from '../../comp/heroCharacter';
import { PopupCntlr } from '../../comp/popup';
import { createRewardList, type RewardList } from '../../comp/rewardList';
import { screenModule } from '../../registry/screenModule';
import { serviceOf } from '../../registry/serviceMgr';
import { showAward } from '../../services/featureService';
import { FashionBuyBinder, FashionBuyMain } from '../../ui/FashionBuy';
import { ImagePathUtils } from '../../utils/imagePathUtils';
import { formatPrice } from '../../utils/price';
import { formatClock, type SecondListener, setOneSecondTimer, splitDuration } from '../../utils/timers';
import { showToast } from '../../utils/toasts';

const fashionBuyService = () => serviceOf('FashionBuyService');

/** The dialog with a costume that is on sale for some days. */
export class FashionBuyCntlr extends PopupCntlr<FashionBuyMain> implements SecondListener {
  private _itemList!: RewardList;
  private _character!: HeroCharacter;
  private _endTime = 0;
  private _price = '';

  constructor() {
    super(FashionBuyMain, { binder: FashionBuyBinder });
  }
  protected override fullScreenPanel(): boolean {
    return true;
  }
  protected override onBuildComplete(): void {
    this._character = new HeroCharacter(this.ui.loader_role, ORIGINAL_SIZE);
    this._itemList = createRewardList(this.ui.list_item);
    this.ui.btn_close.onClick(this.closeMe, this);
    this.ui.btn_buy.onClick(this.buy, this);
  }
  protected override onShow(): void {
    const { activityId: packId, actEndTime } = fashionBuyService();
    this._endTime = actEndTime;
    this._price = formatPrice(PayData.getOneProductCfg(ProductKind.pack, packId)?.price);
    const items = BonusWrapper.parseOrEmpty(ActivityData.getActCfgById(packId)?.reward).getAllBonuses();
    this._itemList.refresh(items);
    const id = items.find(({ materialType }) => materialType === MaterialType.FASHION)?.materialId;
    if (id !== undefined) this.showFashion(id);
    this.onSecond();
    setOneSecondTimer(this, 'on');
  }
  protected override onHide(): void {
    setOneSecondTimer(this, 'off');
    this._character.clear();
  }
  private showFashion(id: number): void {
    const { ui } = this;
    const row = FashionData.getFashionBasicSetting(id);
    if (!row) return;
    ui.txt_effect.text = FashionData.getFashionSetting(id)?.des ?? '';
    ui.txt_attr.text = AttrData.getAttrTxt(row.collectedAttribute);
    this._character.showAvatar(row.avatar);
    ui.loader_name.url = ImagePathUtils.getFashionName(row.nameArt);
    ui.img_quality.url = ImagePathUtils.getHeroQualityIcon(lowestGradeOf(row.quality));
    ui.loader_bg.url = ImagePathUtils.getFGuiBg('fashionbuy', `bg_${id}`);
    ui.loader_descBg.url = ImagePathUtils.getFGuiBg('fashionbuy', `desc_${id}`);
  }
  private get remainingMs(): number {
    return this._endTime - DateUtil.getServerTimeInMs();
  }
  onSecond(): void {
    const { ui, remainingMs } = this;
    const isOver = remainingMs <= 0;
    ui.btn_buy.grayed = isOver;
    ui.btn_buy.title = isOver ? '已下架' : this._price;
    const { days, hours, minutes, seconds } = splitDuration(remainingMs);
    const time = days > 0 ? `${days}天${hours}小时` : formatClock(hours, minutes, seconds);
    ui.txt_time.text = isOver ? '已结束' : time;
  }
  private buy(): void {
    if (this.remainingMs <= 0) {
      showToast('活动已结束');
      return;
    }
    // The player may have closed and reopened the dialog before the response arrives.
    const close = this.closeCallback();
    fashionBuyService().buyActivityGift((isBought, reward) => {
      if (!isBought) return;
      if (reward && reward.itemCount > 0) showAward(reward);
      close();
    });
  }
}
export const FashionBuyModule = screenModule(FashionBuyCntlr);
