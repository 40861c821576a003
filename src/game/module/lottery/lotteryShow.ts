// Shows the heroes that were drawn: cards turn over, and new heroes introduce themselves afterwards.

import type { BonusItem, BonusWrapper } from '../../../base/bonus';
import { ModuleId } from '../../../data/features';
import { UIPackage } from '../../../engine/ui/uiPackage';
import { DefaultPanelOpenEffectDecorator } from '../../../framework/panels/panelDecorators';
import { Tween } from '../../../framework/utils/tween';
import { CompCntlr, numberedChildren, registerComponents, withCntlr } from '../../comp/compCntlr';
import { Fanfare } from '../../comp/fanfare';
import { playBurst } from '../../comp/glowEffects';
import { GameCntlr } from '../../framework/gameCntlr';
import { GameModuleMgr } from '../../framework/gameModuleMgr';
import { screenModule } from '../../framework/screenModule';
import { serviceOf } from '../../framework/serviceMgr';
import { PopupModuleMgr } from '../../popup/popupModuleMgr';
import { heroService } from '../../services/hero/heroService';
import type { HeroMaterial } from '../../services/hero/userHeroMaterial';
import type { LotteryInfo } from '../../services/lottery/lotteryService';
import { LotteryCard, LotteryShowBinder, LotteryShowMain } from '../../ui/LotteryShow';
import { ImagePathUtils } from '../../utils/imagePathUtils';
import { itemUrl } from '../../utils/itemUrl';
import { colorOf } from '../../utils/materials';
import { setPayable } from '../../utils/matNotEnough';
import { canDraw, drawWithConfirm, lotteryService, MULTI_DRAW_COUNT } from './draw';

/** Each card turns a little after the one before it. */
const CARD_DELAY_MS = 110;

const materialOf = ({ materialId }: BonusItem): HeroMaterial | undefined =>
  heroService().materialsId2Map.get(materialId);
/** What a card shows of its hero. */
const cardImagesOf = ({ id }: { id: number }) => ({
  head: ImagePathUtils.getMiddleHeroHeadPath(id),
  name: ImagePathUtils.getHeroNameImg(id),
});
const isNew = (hero: HeroMaterial | undefined): hero is HeroMaterial =>
  Boolean(hero?.basicCfg && !lotteryService().ownerIds.includes(hero.basicCfg.id));

class CardCntlr extends CompCntlr<LotteryCard, BonusItem> {
  protected override onInited(): void {
    this._ui.gp_info.visible = false;
    this._ui.img_new.visible = false;
    this._ui.onClick(() => {
      const hero = this._data && materialOf(this._data);
      if (hero && this._ui.gp_info.visible)
        GameModuleMgr.me.openModule(
          ModuleId.HeroStarUpgrade,
          heroService().previewHero(hero.defineData.heroID)!,
        );
    });
  }
  protected override onRefresh(): void {
    const cfg = materialOf(this._data)?.basicCfg;
    if (!cfg) return;
    // A card turns over only when the picture of its hero is there.
    UIPackage.loadImage(cardImagesOf(cfg).head, () => {
      const light = (): void => {
        if (this._ui) playBurst(this._ui.gp_role1, colorOf(this._data), () => this.showFace());
      };
      if (!this._ui) return;
      if (cfg.specialHero) {
        this._ui.shake.play();
        light();
      } else this._ui.roll.play(light);
    });
  }
  private showFace(): void {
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

export class LotteryShowCntlr extends GameCntlr<LotteryShowMain, BonusWrapper> {
  private _news: HeroMaterial[] = [];
  private _fanfare!: Fanfare;

  constructor() {
    super(LotteryShowMain);
  }
  protected override hasMask(): boolean {
    return false;
  }
  protected override fullScreenPanel(): boolean {
    return true;
  }
  /** The screen opens out of the light of the crystal ball, not with the usual effect. */
  protected override onAddDecorators(): void {
    this.removeDecorator(DefaultPanelOpenEffectDecorator);
  }
  protected override onBindGCompents(): void {
    LotteryShowBinder.bindAll();
    registerComponents(M_LotteryCard);
  }
  protected override onBuildComplete(): void {
    this._fanfare = new Fanfare(this.ui.gp_ani);
    this.ui.btn_ok.onClick(this.closeMe, this);
    this.ui.btn_again.onClick(this.onAgain, this);
  }
  private get several(): boolean {
    return this._data.itemCount > 1;
  }
  private get count(): number {
    return this.several ? MULTI_DRAW_COUNT : 1;
  }
  private get pool(): LotteryInfo | null {
    return lotteryService().getLotteryInfo(lotteryService().lotteryType);
  }
  protected override onShow(): void {
    setPayable(this.ui.btn_again, Boolean(this.pool && canDraw(this.pool, this.count)), null);
    const cards = this.ui.gp_card;
    const items = this._data.getAllBonuses();
    const heroes = items.map(materialOf);
    // A hero who was drawn twice is introduced once.
    this._news = [...new Set(heroes.filter(isNew))];
    // Loads the pictures of the heroes while the cards are still flying.
    for (const hero of heroes)
      if (hero?.basicCfg)
        for (const url of Object.values(cardImagesOf(hero.basicCfg))) UIPackage.loadImage(url, () => {});
    this.ui.ctrl.selectedIndex = cards.ctrl.selectedIndex = Number(this.several);
    cards.gp_1.visible = cards.gp_10.visible = false;
    // The title makes no sound, since the cards do.
    this._fanfare.play('gongxihuode', 0);
    this.ui.flash.play(() => this.reveal(items));
  }
  private reveal(items: BonusItem[]): void {
    const cards = this.ui.gp_card;
    cards.gp_1.visible = !this.several;
    cards.gp_10.visible = this.several;
    if (!this.several) M_LotteryCard.of(cards.img_card).refresh(items[0]);
    else
      cards.move.play(() => {
        for (const [i, card] of numberedChildren(cards, 'img_card', items.length).entries())
          Tween.get(card)
            .wait(i * CARD_DELAY_MS)
            .call(() => {
              // The card lies on top while it turns, so that its light falls on the others.
              cards.setChildIndex(card, cards.numChildren - 1);
              M_LotteryCard.of(card).refresh(items[i]);
            });
      });
  }
  protected override onHide(): void {
    this._fanfare?.clear();
    if (this._news.length > 0) PopupModuleMgr.me.showAnnouncement(ModuleId.HeroShow, this._news);
    this._news = [];
    serviceOf('GuideService').fire('LOTTERY_SHOW_COMPLETE');
  }
  private onAgain(): void {
    const { pool: info, count } = this;
    this.closeMe();
    if (info) drawWithConfirm(info, count, '招募', () => lotteryService().lotteryAgain(count));
  }
}
export const LotteryShowModule = screenModule(LotteryShowCntlr);
