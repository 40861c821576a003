import type { BonusItem, BonusWrapper } from '../../../base/bonus';
import { FeatureId } from '../../../data/features';
import { UIPackage } from '../../../engine/ui/uiPackage';
import { DefaultPanelOpenEffectDecorator } from '../../../framework/panels/panelDecorators';
import { Tween } from '../../../framework/utils/tween';
import {
  ComponentCntlr,
  getNumberedChildren,
  registerComponents,
  withCntlr,
} from '../../comp/componentCntlr';
import { playBurst } from '../../comp/glowEffects';
import { NO_SOUND, SuccessTitle } from '../../comp/successEffects';
import { PopupModuleMgr } from '../../popup/popupModuleMgr';
import { GameCntlr } from '../../registry/gameCntlr';
import { GameModuleMgr } from '../../registry/gameModuleMgr';
import { screenModule } from '../../registry/screenModule';
import { serviceOf } from '../../registry/serviceMgr';
import { heroService } from '../../services/hero/heroService';
import type { HeroMaterial } from '../../services/hero/userHeroMaterial';
import type { LotteryInfo } from '../../services/lottery/lotteryService';
import { LotteryCard, LotteryShowBinder, LotteryShowMain } from '../../ui/LotteryShow';
import { NO_BADGE, setButtonAvailable } from '../../utils/buttonState';
import { ImagePathUtils } from '../../utils/imagePathUtils';
import { itemUrl } from '../../utils/itemUrl';
import { getItemQuality } from '../../utils/materials';
import { canDraw, drawWithConfirm, lotteryService, MULTI_DRAW_COUNT } from './draw';

/** Delay between the cards. */
const CARD_DELAY_MS = 110;

const materialOf = ({ materialId }: BonusItem): HeroMaterial | undefined =>
  heroService().materialsId2Map.get(materialId);
/** Returns the URLs of the images on a hero's card. */
const cardImagesOf = ({ id }: { id: number }) => ({
  head: ImagePathUtils.getMiddleHeroHeadPath(id),
  name: ImagePathUtils.getHeroNameImg(id),
});
const isNew = (hero: HeroMaterial | undefined): hero is HeroMaterial =>
  Boolean(hero?.basicCfg && !lotteryService().ownerIds.includes(hero.basicCfg.id));

/** A card that turns over and shows the drawn hero. */
class CardCntlr extends ComponentCntlr<LotteryCard, BonusItem> {
  protected override onInited(): void {
    this._ui.gp_info.visible = false;
    this._ui.img_new.visible = false;
    this._ui.onClick(() => {
      const hero = this._data && materialOf(this._data);
      if (hero && this._ui.gp_info.visible)
        GameModuleMgr.me.openModule(
          FeatureId.HeroStarUpgrade,
          heroService().previewHero(hero.defineData.heroID)!,
        );
    });
  }
  protected override onRefresh(): void {
    const heroRow = materialOf(this._data)?.basicCfg;
    if (!heroRow) return;
    // The card turns over once the hero's image has loaded.
    UIPackage.loadImage(cardImagesOf(heroRow).head, () => {
      if (this._ui) this.reveal(Boolean(heroRow.specialHero));
    });
  }
  /** Turns the card over. The cards of special heroes shake instead. */
  private reveal(isSpecial: boolean): void {
    const playLightBurst = (): void => {
      if (this._ui) playBurst(this._ui.gp_role1, getItemQuality(this._data), () => this.showHero());
    };
    if (isSpecial) {
      this._ui.shake.play();
      playLightBurst();
    } else this._ui.roll.play(playLightBurst);
  }
  private showHero(): void {
    const hero = materialOf(this._data);
    const ui = this._ui;
    if (!ui || !hero?.basicCfg) return;
    const { heroType, specialHero } = hero.basicCfg;
    const { head, name } = cardImagesOf(hero.basicCfg);
    const { quality } = hero.defineData;
    ui.gp_info.visible = true;
    ui.face.play();
    ui.img_card.icon = itemUrl(`LotteryShow/card_${quality}`);
    ui.img_hero.icon = head;
    ui.img_name.icon = name;
    ui.img_banner.icon = ImagePathUtils.getBannercImg(quality);
    ui.img_job.icon = ImagePathUtils.getJobImg(heroType);
    ui.img_s.visible = Boolean(specialHero);
    ui.txt_num.text = `+${this._data.count}`;
    ui.img_new.visible = isNew(hero);
    if (ui.img_new.visible) ui.new.play();
  }
}
class M_LotteryCard extends withCntlr(LotteryCard, CardCntlr) {}

/** Shows the drawn heroes: the cards turn over, and then new heroes are presented. */
export class LotteryShowCntlr extends GameCntlr<LotteryShowMain, BonusWrapper> {
  private _newHeroes: HeroMaterial[] = [];
  private _successTitle!: SuccessTitle;

  constructor() {
    super(LotteryShowMain);
  }
  protected override hasMask(): boolean {
    return false;
  }
  protected override fullScreenPanel(): boolean {
    return true;
  }
  protected override isOpaque(): boolean {
    return false;
  }
  /** The flash of the crystal ball replaces the usual opening effect. */
  protected override onAddDecorators(): void {
    this.removeDecorator(DefaultPanelOpenEffectDecorator);
  }
  protected override onBindGCompents(): void {
    LotteryShowBinder.bindAll();
    registerComponents(M_LotteryCard);
  }
  protected override onBuildComplete(): void {
    this._successTitle = new SuccessTitle(this.ui.gp_ani);
    this.ui.btn_ok.onClick(this.closeMe, this);
    this.ui.btn_again.onClick(this.drawAgain, this);
  }
  private get isMultiDraw(): boolean {
    return this._data.itemCount > 1;
  }
  private get count(): number {
    return this.isMultiDraw ? MULTI_DRAW_COUNT : 1;
  }
  private get pool(): LotteryInfo | null {
    return lotteryService().getLotteryInfo(lotteryService().lotteryType);
  }
  protected override onShow(): void {
    setButtonAvailable(this.ui.btn_again, Boolean(this.pool && canDraw(this.pool, this.count)), NO_BADGE);
    const cards = this.ui.gp_card;
    const items = this._data.getAllBonuses();
    const heroes = items.map(materialOf);
    // Heroes that were drawn twice are presented once.
    this._newHeroes = [...new Set(heroes.filter(isNew))];
    // Preloads the images of the heroes while the cards are moving.
    const imageUrls = heroes.flatMap((hero) =>
      hero?.basicCfg ? Object.values(cardImagesOf(hero.basicCfg)) : [],
    );
    for (const url of imageUrls) UIPackage.loadImage(url, () => {});
    this.ui.ctrl.selectedState = cards.ctrl.selectedState = this.isMultiDraw ? 'ten' : 'one';
    cards.gp_1.visible = cards.gp_10.visible = false;
    // The cards have their own sounds.
    this._successTitle.play('gongxihuode', NO_SOUND);
    this.ui.flash.play(() => this.reveal(items));
  }
  private reveal(items: BonusItem[]): void {
    const cards = this.ui.gp_card;
    cards.gp_1.visible = !this.isMultiDraw;
    cards.gp_10.visible = this.isMultiDraw;
    if (!this.isMultiDraw) {
      M_LotteryCard.of(cards.img_card).refresh(items[0]);
      return;
    }
    cards.move.play(() => {
      getNumberedChildren(cards, 'img_card', items.length).forEach((card, i) => {
        const revealCard = (): void => {
          // Moves the card to the front, so that its glow covers the others.
          cards.setChildIndex(card, cards.numChildren - 1);
          M_LotteryCard.of(card).refresh(items[i]);
        };
        Tween.get(card)
          .wait(i * CARD_DELAY_MS)
          .call(revealCard);
      });
    });
  }
  protected override onHide(): void {
    this._successTitle.clear();
    if (this._newHeroes.length > 0) PopupModuleMgr.me.showAnnouncement(FeatureId.HeroShow, this._newHeroes);
    this._newHeroes = [];
    serviceOf('GuideService').fire('LOTTERY_SHOW_COMPLETE');
  }
  private drawAgain(): void {
    const { pool, count } = this;
    this.closeMe();
    if (pool) drawWithConfirm(pool, count, '招募', () => lotteryService().lotteryAgain(count));
  }
}
export const LotteryShowModule = screenModule(LotteryShowCntlr);
