import { BonusItem } from '../../../base/bonus';
import { DateUtil } from '../../../base/dateUtil';
import { SoldierStoreData } from '../../../data/featureData';
import { FeatureId } from '../../../data/features';
import { heroGrade } from '../../../data/qualities';
import type { SoldierCard } from '../../../data/storedValues';
import { ClickOutPanelInLayerCloseDecorator } from '../../../framework/panels/panelDecorators';
import type { ListenerMethod } from '../../../projectCore/ui/gComponentCntlr';
import { ComponentCntlr, registerComponents, withCntlr } from '../../comp/componentCntlr';
import { playBurst } from '../../comp/glowEffects';
import { createVirtualList } from '../../comp/virtualList';
import { GameCntlr } from '../../registry/gameCntlr';
import { GameModuleMgr } from '../../registry/gameModuleMgr';
import { screenModule } from '../../registry/screenModule';
import { serviceOf } from '../../registry/serviceMgr';
import type { HeroMaterial } from '../../services/hero/userHeroMaterial';
import { SoldierStoreBinder, SoldierStoreCard, SoldierStoreMain } from '../../ui/SoldierStore';
import { NO_BADGE, setButtonAvailable } from '../../utils/buttonState';
import { MatNotEnoughUtil } from '../../utils/costs';
import { formatCount } from '../../utils/counts';
import { ImagePathUtils } from '../../utils/imagePathUtils';
import { type ItemName, itemUrl } from '../../utils/itemUrl';
import { getSmallIcon } from '../../utils/materials';
import { type SecondListener, setOneSecondTimer } from '../../utils/timers';
import { showPlainToast, showToast } from '../../utils/toasts';

const CARD_INDEXES = [0, 1, 2];
const soldierStoreService = () => serviceOf('SoldierStoreService');

/** A card that a tap turns over. `_data` is its index. */
class StoreCardCntlr extends ComponentCntlr<SoldierStoreCard, number> {
  private get card(): SoldierCard | undefined {
    return soldierStoreService().goodsList[this._data];
  }
  /** The offered hero. */
  private get hero(): HeroMaterial | null {
    const reward = BonusItem.parseFromString(this.card?.reward);
    return reward && serviceOf('HeroService').getMaterialById(reward.materialId);
  }
  private get price(): BonusItem | null {
    const goods = SoldierStoreData.getGoods(this.card?.mercenaryCampId ?? 0);
    return BonusItem.parseFromString(goods?.needItems);
  }
  protected override onInited(): void {
    const { _ui: ui } = this;
    for (const button of [ui.img_card, ui.btn_open]) button.onClick(this.turnCard, this);
    ui.btn_buy.onClick(this.onBuy, this);
    ui.img_hero.onClick(() => {
      const id = this.hero?.defineData.heroID;
      if (id)
        GameModuleMgr.me.openModule(FeatureId.HeroStarUpgrade, serviceOf('HeroService').previewHero(id)!);
    });
  }
  protected override setListeners(_isOn: boolean, method: ListenerMethod): void {
    serviceOf('MoneyService')[method]('ME_MATERIAL_UPDATE', this.updateBuyButton, this);
  }
  private onBuy(): void {
    if (!MatNotEnoughUtil.checkMatEnough(this.price)) {
      showPlainToast('货币不足');
      return;
    }
    const { _ui: ui } = this; // The player can close the store before the response, which clears `_ui`.
    soldierStoreService().reqBuyCard(this._data, () => {
      if (!ui.isDisposed) this.onRefresh();
      showToast('购买成功');
    });
  }
  private turnCard(): void {
    const { _ui: ui } = this;
    if (this.card?.showFlag) return; // Already turned.
    // `play` does nothing if the player has closed the store before the response.
    soldierStoreService().reqOpenCard(this._data, () => ui.roll.play(() => this.onCardTurned()));
  }
  private onCardTurned(): void {
    const { _ui: ui, hero } = this;
    playBurst(ui.gp_role1, heroGrade(hero?.defineData.quality ?? 1).quality, () => {
      if (!ui.isDisposed) this.onRefresh();
    });
  }
  protected override onRefresh(): void {
    const { _ui: ui, card } = this;
    if (!card?.showFlag) {
      ui.c1.selectedState = 'hidden';
      ui.img_card.url = itemUrl('SoldierStore/card_0');
      return;
    }
    ui.c1.selectedState = card.buyFlag ? 'hired' : 'offered';
    this.showPrice(card);
    this.showHero();
  }
  private showPrice({ mercenaryCampId }: SoldierCard): void {
    const { _ui: ui, price } = this;
    const { discount = 0, discountIcon = '' } = SoldierStoreData.getGoods(mercenaryCampId) ?? {};
    ui.txt_discount.text = Number(discount) > 0 ? `${discount}折` : '';
    ui.img_dis.url = discountIcon ? itemUrl(`SoldierStore/${discountIcon}` as ItemName) : '';
    if (!price) return; // The table no longer contains these goods.
    ui.btn_buy.title = formatCount(price.count);
    ui.btn_buy.icon = getSmallIcon(price);
    this.updateBuyButton();
  }
  /** Called when the player's money changes, for example because of another purchase. */
  private updateBuyButton(): void {
    setButtonAvailable(this._ui.btn_buy, MatNotEnoughUtil.checkMatEnough(this.price), NO_BADGE);
  }
  private showHero(): void {
    const { _ui: ui, hero } = this;
    if (!hero?.basicCfg) return;
    const { id, heroType } = hero.basicCfg;
    const { quality } = hero.defineData;
    ui.img_card.url = itemUrl(`SoldierStore/card_${quality}`);
    ui.img_hero.url = ImagePathUtils.getMiddleHeroHeadPath(id);
    ui.img_name.url = ImagePathUtils.getHeroNameImg(id);
    ui.img_banner.url = ImagePathUtils.getBannercImg(quality);
    ui.img_job.url = ImagePathUtils.getJobImg(heroType);
  }
}
export class M_SoldierStoreCard extends withCntlr(SoldierStoreCard, StoreCardCntlr) {}

/** The dialog with heroes for hire: three face-down cards, which are replaced regularly. */
export class SoldierStoreCntlr extends GameCntlr<SoldierStoreMain> implements SecondListener {
  private _nextRefreshTime = 0;

  constructor() {
    super(SoldierStoreMain);
  }
  protected override onAddDecorators(): void {
    this.addDecorator(new ClickOutPanelInLayerCloseDecorator());
  }
  protected override onBindGCompents(): void {
    SoldierStoreBinder.bindAll();
    registerComponents(M_SoldierStoreCard);
  }
  protected override onBuildComplete(): void {
    this.ui.btn_close.onClick(() => this.closeMe());
  }
  protected override onShow(): void {
    createVirtualList(this.ui.list_card, M_SoldierStoreCard).refresh(CARD_INDEXES);
    this._nextRefreshTime = soldierStoreService().nextRefrshTime;
    this.onSecond();
    setOneSecondTimer(this, 'on');
  }
  protected override onHide(): void {
    setOneSecondTimer(this, 'off');
  }
  /** The countdown stops at 0, and the cards are replaced when the dialog opens again. */
  onSecond(): void {
    const remainingMs = this._nextRefreshTime - DateUtil.getServerTimeInMs();
    if (this._ui)
      this._ui.txt_time.text = `距离刷新剩余：${DateUtil.formatDeltTime('HH:mm:ss', remainingMs)}`;
  }
}
export const SoldierStoreModule = screenModule(SoldierStoreCntlr);
