import { BonusWrapper } from '../../../base/bonus';
import { FeatureId } from '../../../data/features';
import { MaterialType } from '../../../data/materialType';
import type { FirstPayRewardRow, ShopProductRow } from '../../../data/rows';
import { FirstPayData } from '../../../data/shopData';
import { STATE_CHANGED } from '../../../engine/ui/stateController';
import type { UIObject } from '../../../engine/ui/uiObject';
import { bindBadge } from '../../badges/badgeTree';
import { AnimAvatarWrapper } from '../../comp/animAvatarWrapper';
import { ComponentCntlr, withCntlr } from '../../comp/componentCntlr';
import { HeroCharacter } from '../../comp/heroCharacter';
import { PopupCntlr } from '../../comp/popup';
import { createRewardList, type RewardList } from '../../comp/rewardList';
import { createVirtualList } from '../../comp/virtualList';
import { screenModule } from '../../registry/screenModule';
import { serviceOf } from '../../registry/serviceMgr';
import { showAward } from '../../services/featureService';
import { heroService } from '../../services/hero/heroService';
import { FirstPayBinder, FirstPayDailyAward, FirstPayMain } from '../../ui/FirstPay';
import { FirstPayGifBinder, FirstPayGifMain } from '../../ui/FirstPayGif';
import type { CL_ListComp } from '../../utils/clListComp';
import { ImagePathUtils } from '../../utils/imagePathUtils';
import { getMediumIcon } from '../../utils/materials';
import { formatPrice, showPayButton } from '../../utils/price';
import { showToast } from '../../utils/toasts';

const CHARACTER_SCALE = 1.7;
/** Scale of the hero in the separate dialog. */
const DEMO_SCALE = 2.3;
/** Position of a tab that is the only one. */
const SINGLE_TAB_X = 169;
const firstPayService = () => serviceOf('FirstPayService');

function addSkillAnim(container: UIObject, animName: string): AnimAvatarWrapper {
  const path = ImagePathUtils.getAniSpinePath('shouchong'); // First purchase.
  const skillAnim = new AnimAvatarWrapper().setAnimAvatar('spn', path, animName);
  container.displayObject.addChild(skillAnim);
  return skillAnim;
}

/** The reward for one of the days after the first purchase. */
class DayCntlr extends ComponentCntlr<FirstPayDailyAward, FirstPayRewardRow> {
  private _rewardList!: RewardList;

  protected override onInited(): void {
    this._rewardList = createRewardList(this._ui.list_reward);
  }
  protected override onRefresh(): void {
    const { id: day, itemId } = this._data;
    const { isActive, rewardIndex: claimedDays, maxGetRewardCount: reachedDays } = firstPayService();
    this._ui.txt_day.text = `第${day}天`;
    this._rewardList.refresh(BonusWrapper.parseOrEmpty(itemId).getAllBonuses());
    this._ui.group_end.visible = isActive && claimedDays >= day;
    this._ui.img_red.visible = isActive && claimedDays < day && reachedDays >= day;
  }
}
class M_FirstPayDailyAward extends withCntlr(FirstPayDailyAward, DayCntlr) {}

type PageName = FirstPayMain['c1']['selectedState'];

/** The dialog with the rewards for a first purchase, and with the packs that follow it. */
export class FirstPayCntlr extends PopupCntlr<FirstPayMain> {
  private _dayList!: CL_ListComp<FirstPayRewardRow, M_FirstPayDailyAward>;
  private _giftList!: RewardList;
  private _character!: HeroCharacter;
  private _skillAnims: AnimAvatarWrapper[] = [];
  /** The displayed hero, undefined if the page shows an item instead. */
  private _heroId: number | undefined;
  /** The product that the pay button buys. */
  private _product: ShopProductRow | undefined;

  constructor() {
    super(FirstPayMain, { binder: FirstPayBinder, logic: [M_FirstPayDailyAward] });
  }
  protected override onBuildComplete(): void {
    super.onBuildComplete();
    const { ui } = this;
    this._character = new HeroCharacter(ui.ani_avatar, CHARACTER_SCALE);
    this._skillAnims = [addSkillAnim(ui.ani_skill, 'shouchong'), addSkillAnim(ui.ani_skill1, 'shouchong1')];
    this._giftList = createRewardList(ui.list_gift);
    this._dayList = createVirtualList(ui.list_reward, M_FirstPayDailyAward);
    bindBadge(ui.btn_get.comp_redPoint, 'FIRST_PAY');
    ui.btn_close.onClick(this.closeMe, this);
    ui.btn_leftNew.onClick(() => {
      ui.c1.selectedState = 'firstPurchase';
    });
    ui.btn_rightNew.onClick(() => {
      ui.c1.selectedState = 'advancedPack';
    });
    ui.c1.on(STATE_CHANGED, this.refreshView, this);
    for (const button of [ui.btn_pay, ui.btn_payDouyin])
      button.onClick(() => {
        if (this._product) firstPayService().reqPay(this._product.id);
      });
    ui.btn_get.onClick(this.onClaim, this);
    ui.btn_see.onClick(() => {
      if (this._heroId) this.openModule(FeatureId.HeroStarUpgrade, heroService().previewHero(this._heroId)!);
    });
    ui.btn_gif.onClick(() => this.openModule(FeatureId.FirstPayGif, this._heroId));
  }
  protected override onShow(): void {
    this.ui.c1.selectedState = firstPayService().openBaseGift ? 'firstPurchase' : 'advancedPack';
    this.refreshView(); // The state only does this if it has changed.
  }
  protected override onHide(): void {
    this._character.clear();
    // `onBuildComplete` recreates the animations each time the dialog opens.
    for (const skillAnim of this._skillAnims) skillAnim.destroy();
    this._skillAnims = [];
  }

  refreshView(): void {
    if (!firstPayService().openEntry) {
      this.closeMe();
      return;
    }
    const page = this.findAvailablePage();
    if (page === this.ui.c1.selectedState) this.showPage(page);
    else this.ui.c1.selectedState = page; // Calls `refreshView` again.
  }
  /** Returns the selected page, or the other one if that isn't available any more. */
  private findAvailablePage(): PageName {
    const { openBaseGift, advanceGift } = firstPayService();
    if (!openBaseGift) return 'advancedPack';
    return advanceGift ? this.ui.c1.selectedState : 'firstPurchase';
  }
  private showPage(page: PageName): void {
    this.showTabs(page);
    if (page === 'firstPurchase') this.showFirstPurchase();
    else this.showAdvancedPack();
  }
  /** Shows the tabs of the available pages. A single one is centred. */
  private showTabs(selectedPage: PageName): void {
    const { ui } = this;
    const { openBaseGift, advanceGift, advancePayCfg, haveReward } = firstPayService();
    ui.comp_red.visible = selectedPage === 'advancedPack' && haveReward; // Badge of the left tab.
    ui.img_icon.text = `${formatPrice(advancePayCfg?.price)}礼包`; // Title of the right tab.
    const tabs = [
      {
        page: 'firstPurchase',
        isAvailable: openBaseGift,
        elements: [ui.btn_leftNew, ui.img_leftUnselected],
        highlight: ui.img_left,
      },
      {
        page: 'advancedPack',
        isAvailable: Boolean(advanceGift),
        elements: [ui.btn_rightNew, ui.img_icon, ui.img_rightUnselected],
        highlight: ui.img_tight, // Misspelt "right".
      },
    ];
    for (const { page, isAvailable, elements, highlight } of tabs) {
      for (const element of elements) element.visible = isAvailable;
      highlight.visible = isAvailable && page === selectedPage;
    }
    const [firstTab, ...otherTabs] = tabs.filter(({ isAvailable }) => isAvailable);
    if (otherTabs.length === 0)
      for (const element of [...firstTab.elements, firstTab.highlight]) element.x = SINGLE_TAB_X;
  }
  private showFirstPurchase(): void {
    const { payCfg, isActive: hasPaid } = firstPayService();
    const days = FirstPayData.firstPayBasicCfg;
    this.ui.img_desc.text = '一次购买\n三天连领好礼';
    this._dayList.refresh([...days]);
    this.showMainReward(BonusWrapper.parseOrEmpty(days[0]?.itemId));
    this.showButton(hasPaid ? 'claim' : 'pay', payCfg);
  }
  private showAdvancedPack(): void {
    const { advanceGift, advancePayCfg } = firstPayService();
    const reward = BonusWrapper.parseOrEmpty(advanceGift?.reward);
    this.ui.img_desc.text = advanceGift?.name ?? '';
    this._giftList.refresh(reward.getAllBonuses());
    this.showMainReward(reward);
    this.showButton('pay', advancePayCfg);
  }
  /** Shows the button that pays for the product, or the one that claims the daily rewards of the first purchase. */
  private showButton(action: 'pay' | 'claim', product: ShopProductRow | undefined): void {
    const { ui } = this;
    this._product = product;
    showPayButton({ money: ui.btn_pay, coins: ui.btn_payDouyin }, action === 'pay');
    ui.btn_pay.text = ui.btn_payDouyin.text = formatPrice(product?.price);
    ui.btn_get.visible = action === 'claim';
    ui.btn_get.grayed = !firstPayService().haveReward;
  }
  /** Shows the first hero of the rewards, or the first item if there is none. */
  private showMainReward(reward: BonusWrapper): void {
    const { ui } = this;
    const items = reward.getAllBonuses();
    const heroItem = items.find(({ materialType }) => materialType === MaterialType.HERO);
    this._heroId = heroItem && heroService().getMaterialById(heroItem.materialId)?.defineData.heroID;
    const hero = this._heroId === undefined ? null : heroService().previewHero(this._heroId);
    this._character.showAvatar(hero?.avatarPath ?? '');
    const heroElements = [ui.btn_see, ui.btn_gif, ui.img_job, ui.img_quality, ui.ani_skill];
    const itemElements = [ui.img_skill, ui.ani_skill1];
    for (const element of heroElements) element.visible = hero !== null;
    for (const element of itemElements) element.visible = hero === null;
    if (hero) {
      ui.img_job.icon = ImagePathUtils.getJobImg(hero.career);
      ui.img_quality.icon = ImagePathUtils.getBannercImg(hero.quality);
    } else if (items[0]) ui.img_skill.icon = getMediumIcon(items[0]);
  }

  private onClaim(): void {
    if (firstPayService().haveReward) firstPayService().getReward((_result, reward) => showAward(reward));
    else showToast('今日奖励已领取,请明天再来');
  }
}
export const FirstPayModule = screenModule(FirstPayCntlr, [
  ['FirstPayService', 'FIRST_PAY_FINISH', 'refreshView'],
  ['FirstPayService', 'REWARD_STATE_REFRESH', 'refreshView'],
]);

/** Shows an animation of the offered hero. */
export class FirstPayGifCntlr extends PopupCntlr<FirstPayGifMain, number | undefined> {
  private _character: HeroCharacter | null = null;

  constructor() {
    super(FirstPayGifMain, { binder: FirstPayGifBinder });
  }
  protected override onShow(): void {
    this._character = new HeroCharacter(this.ui.gp_ani, DEMO_SCALE);
    this._character.show(this._data);
    this._character.play('win');
  }
  protected override onHide(): void {
    this._character?.clear();
  }
}
export const FirstPayGifModule = screenModule(FirstPayGifCntlr);
