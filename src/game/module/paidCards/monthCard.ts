// The dialog with the two monthly cards.

import { BonusItem, BonusWrapper } from '../../../base/bonus';
import { DAY_MS, DateUtil } from '../../../base/dateUtil';
import { FeatureId } from '../../../data/features';
import { Currency } from '../../../data/items';
import { MaterialType } from '../../../data/materialType';
import { PaidCardType, ProductKind } from '../../../data/products';
import { PayData, PrivilegeCardData } from '../../../data/shopData';
import { splitList } from '../../../data/tables';
import type { UIObject } from '../../../engine/ui/uiObject';
import { bindBadge } from '../../badges/badgeTree';
import { AnimAvatarWrapper } from '../../comp/animAvatarWrapper';
import { ComponentCntlr, withCntlr } from '../../comp/componentCntlr';
import { PopupCntlr } from '../../comp/popup';
import { createRewardList } from '../../comp/rewardList';
import { createVirtualList } from '../../comp/virtualList';
import { GameModuleMgr } from '../../registry/gameModuleMgr';
import { screenModule } from '../../registry/screenModule';
import { serviceOf } from '../../registry/serviceMgr';
import { showAward } from '../../services/featureService';
import {
  MonthCardBinder,
  MonthCardMain,
  MonthCardNormalCardComp,
  MonthCardPrivilegeCardComp,
  MonthCardPrivilegeCardDesc,
} from '../../ui/MonthCard';
import { formatCount } from '../../utils/counts';
import { ImagePathUtils } from '../../utils/imagePathUtils';
import { PlatformUtils } from '../../utils/platformUtils';
import { formatPrice, showPayButton } from '../../utils/price';

const DIAMOND_ITEM = BonusItem.parseFromTypeIdCount(MaterialType.MONEY, Currency.diamonds, 1);
const privilegeCardService = () => serviceOf('PrivilegeCardService');
const productOf = (card: number) => PayData.getOneProductCfg(ProductKind.card, card);

export function buyCard(card: number): void {
  const product = productOf(card);
  if (product) serviceOf('BillService').pay(product.id);
}
export const formatCardPrice = (card: number): string => formatPrice(productOf(card)?.price);

/** Returns the remaining days of an active card, or the days that a new card is valid. */
function formatValidity(card: number): string {
  if (!privilegeCardService().checkCardActived(card)) return '开通后有效30天';
  const remainingMs = privilegeCardService().getInfoByType(card).endTime - DateUtil.getServerTimeInMs();
  return `剩余${Math.max(0, Math.floor(remainingMs / DAY_MS))}天`;
}

interface Benefit {
  /** Type of the card. */
  type: number;
  desc: string;
}
class BenefitCntlr extends ComponentCntlr<MonthCardPrivilegeCardDesc, Benefit> {
  protected override onRefresh(): void {
    this._ui.txt_desc.text = this._data.desc;
    this._ui.c1.selectedIndex = this._data.type - 1; // Card types start at 1.
  }
}
class M_MonthCardPrivilegeCardDesc extends withCntlr(MonthCardPrivilegeCardDesc, BenefitCntlr) {}

const getBenefits = (type: number): Benefit[] =>
  splitList(PrivilegeCardData.getCardBasicCfg(type)?.des).map((desc) => ({ type, desc }));

const BUTTON_HIGHLIGHT_SCALE = 0.9;
const createHighlight = (anim: string): AnimAvatarWrapper =>
  new AnimAvatarWrapper().setAnimAvatar('spn', ImagePathUtils.getAniSpinePath('yueka'), anim);

/** Plays highlight animations on a card, and on its buttons while the card can be bought. */
class CardHighlight {
  private readonly _cardAnimation = createHighlight('saoguang_ka');
  private readonly _buttonAnimations: AnimAvatarWrapper[];

  constructor(
    container: UIObject,
    buttons: UIObject[],
    private readonly _activeAnim: string,
  ) {
    container.displayObject.addChild(this._cardAnimation);
    this._buttonAnimations = buttons.map((button) => {
      const animation = createHighlight('saoguang_goumaianniu');
      animation.scaleX = animation.scaleY = BUTTON_HIGHLIGHT_SCALE;
      animation.x = button.width / 2;
      animation.y = button.height / 2;
      button.displayObject.addChild(animation);
      return animation;
    });
  }
  show(isActive: boolean): void {
    this._cardAnimation.setAnim(isActive ? this._activeAnim : 'saoguang_ka');
    for (const animation of this._buttonAnimations) animation.visible = !isActive;
  }
}

/** The card with a daily reward of items. Its button buys the card, and claims the reward once the card is active. */
class MonthCntlr extends ComponentCntlr<MonthCardNormalCardComp> {
  private _highlight!: CardHighlight;
  /** Card state that the button shows. If the card has expired since then, a click only updates the button. */
  private _isActive = false;

  protected override onInited(): void {
    const ui = this._ui;
    const row = PrivilegeCardData.getCardBasicCfg(PaidCardType.month);
    bindBadge(ui.btn_buy.comp_red, 'MONTH_CARD');
    ui.txt_num.text = `x${formatCount(BonusItem.parseFromString(row?.firstReward)?.count ?? 0)}`;
    createRewardList(ui.list_reward).refresh(BonusWrapper.parseOrEmpty(row?.cycleReward).getAllBonuses());
    createVirtualList(ui.list_cardTQ, M_MonthCardPrivilegeCardDesc).refresh(getBenefits(PaidCardType.month));
    this._highlight = new CardHighlight(ui.gp_base, [ui.btn_buy, ui.btn_payDouyin], 'chaozhiyueka');
    ui.btn_buy.onClick(this.onButtonClick, this);
    ui.btn_payDouyin.onClick(this.onButtonClick, this);
    ui.Diamond.onClick(() => GameModuleMgr.me.openModule(FeatureId.ItemTip, DIAMOND_ITEM));
  }
  protected override onRefresh(): void {
    const ui = this._ui;
    const isActive = privilegeCardService().checkCardActived(PaidCardType.month);
    this._isActive = isActive;
    const hasReward = privilegeCardService().checkCardHaveReward(PaidCardType.month);
    this._highlight.show(isActive);
    // On iOS, this platform has a separate button, with the icon of its own currency.
    const showsDouyinButton = !isActive && PlatformUtils.isIOSDouyin();
    ui.img_ylq.visible = isActive && !hasReward; // "Claimed".
    ui.btn_buy.visible = (!isActive || hasReward) && !showsDouyinButton;
    ui.btn_payDouyin.visible = showsDouyinButton;
    ui.btn_buy.text = isActive ? '领取' : formatCardPrice(PaidCardType.month);
    ui.btn_payDouyin.text = formatCardPrice(PaidCardType.month);
    ui.txt_time.text = formatValidity(PaidCardType.month);
  }
  private onButtonClick(): void {
    const isActive = privilegeCardService().checkCardActived(PaidCardType.month);
    // A click on "claim" must not buy the card again after it has expired.
    if (isActive !== this._isActive) this.refresh();
    else if (!isActive) buyCard(PaidCardType.month);
    else if (privilegeCardService().checkCardHaveReward(PaidCardType.month))
      privilegeCardService().gainReward(PaidCardType.month, (_result, reward) => showAward(reward));
  }
}
class M_MonthCardNormalCardComp extends withCntlr(MonthCardNormalCardComp, MonthCntlr) {}

/** The card that only has benefits. */
class PrivilegeCntlr extends ComponentCntlr<MonthCardPrivilegeCardComp> {
  private _highlight!: CardHighlight;

  protected override onInited(): void {
    const ui = this._ui;
    const benefits = getBenefits(PaidCardType.privilege);
    createVirtualList(ui.list_cardTQ, M_MonthCardPrivilegeCardDesc).refresh(benefits);
    ui.txt_numTQ.text = `${benefits.length}项超级特权`;
    const buttons = [ui.btn_buy, ui.btn_buyDouyin];
    this._highlight = new CardHighlight(ui.gp_base, buttons, 'tequanyueka');
    for (const button of buttons) button.onClick(() => buyCard(PaidCardType.privilege));
  }
  protected override onRefresh(): void {
    const ui = this._ui;
    const isActive = privilegeCardService().checkCardActived(PaidCardType.privilege);
    this._highlight.show(isActive);
    ui.img_yjh.visible = isActive; // "Active".
    showPayButton({ money: ui.btn_buy, coins: ui.btn_buyDouyin }, !isActive);
    ui.btn_buy.text = ui.btn_buyDouyin.text = formatCardPrice(PaidCardType.privilege);
    ui.txt_time.text = formatValidity(PaidCardType.privilege);
  }
}
class M_MonthCardPrivilegeCardComp extends withCntlr(MonthCardPrivilegeCardComp, PrivilegeCntlr) {}

export class MonthCardCntlr extends PopupCntlr<MonthCardMain> {
  constructor() {
    super(MonthCardMain, {
      binder: MonthCardBinder,
      logic: [M_MonthCardNormalCardComp, M_MonthCardPrivilegeCardComp, M_MonthCardPrivilegeCardDesc],
    });
  }
  protected override onShow(): void {
    this.refreshMonthCard();
  }
  refreshMonthCard(): void {
    M_MonthCardNormalCardComp.of(this.ui.comp_normal).refresh();
    M_MonthCardPrivilegeCardComp.of(this.ui.comp_privilege).refresh();
  }
}
export const MonthCardModule = screenModule(MonthCardCntlr, [
  ['PrivilegeCardService', 'MONTHLY_CARD_INFO_INIT', 'refreshMonthCard'],
  ['PrivilegeCardService', 'MONTHLY_CARD_BUY_SUCCESS', 'refreshMonthCard'],
  ['PrivilegeCardService', 'MONTHLY_CARD_INFO_UPDATE', 'refreshMonthCard'],
]);
