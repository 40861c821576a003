import { TeamMaxHeroNum } from '../../../data/careers';
import { FeatureId } from '../../../data/features';
import { getNumberedChildren, withCntlr } from '../../comp/componentCntlr';
import { PopupCntlr } from '../../comp/popup';
import { createVirtualList } from '../../comp/virtualList';
import { GameModuleMgr } from '../../registry/gameModuleMgr';
import { screenModule } from '../../registry/screenModule';
import { heroService } from '../../services/hero/heroService';
import {
  HeroCareerNum,
  HeroFormationAvatarComp,
  HeroFormationBinder,
  HeroFormationMain,
} from '../../ui/HeroFormation';
import type { CL_ListComp } from '../../utils/clListComp';
import { showToast } from '../../utils/toasts';
import { CareerCntlr, HeroCardCntlr } from './cards';
import { type CareerCount, findPlacementError, getCareerCounts, getTeamSlots, type Hero } from './team';

class M_HeroFormationAvatarComp extends withCntlr(HeroFormationAvatarComp, HeroCardCntlr) {}
class M_HeroCareerNum extends withCntlr(HeroCareerNum, CareerCntlr) {}

/** The dialog in which the player selects a team slot for a hero. */
export class HeroFormationCntlr extends PopupCntlr<HeroFormationMain, Hero> {
  private _careerList!: CL_ListComp<CareerCount>;

  constructor() {
    super(HeroFormationMain, {
      binder: HeroFormationBinder,
      logic: [M_HeroFormationAvatarComp, M_HeroCareerNum],
      ignoresTapsInOtherLayers: true,
    });
  }
  private get slotCards(): HeroCardCntlr[] {
    return getNumberedChildren(this.ui, 'comp_hero', TeamMaxHeroNum).map((slot) =>
      M_HeroFormationAvatarComp.of(slot),
    );
  }
  protected override onBuildComplete(): void {
    this._careerList = createVirtualList(this.ui.list_careernum, M_HeroCareerNum);
    this.ui.btn_close.onClick(this.closeMe, this);
    this.slotCards.forEach((card, slot) => {
      card.setSlot(slot);
      card.clickHandler = () => this.selectSlot(slot);
    });
  }
  protected override onShow(): void {
    this.refreshView();
  }
  refreshView(): void {
    const team = getTeamSlots();
    this._careerList.refresh(getCareerCounts(team));
    this.slotCards.forEach((card, slot) => {
      card.refresh(team[slot]);
      card.isSelectable = findPlacementError(this._data, slot, team) === null;
    });
  }
  private selectSlot(slot: number): void {
    const error = findPlacementError(this._data, slot, getTeamSlots());
    if (error) {
      showToast(error);
      return;
    }
    // Closes this dialog, and the one about the hero from which it was opened.
    const closeCallbacks = [FeatureId.HeroFormation, FeatureId.HeroStarUpgrade].map((id) =>
      GameModuleMgr.me.closeCallback(id),
    );
    heroService().upHero(slot, this._data.gId, (result) => {
      if (result !== 0) return;
      showToast('上阵成功');
      for (const close of closeCallbacks) close();
    });
  }
}
export const HeroFormationModule = screenModule(HeroFormationCntlr, [
  ['HeroService', 'ME_MATERIAL_UPDATE', 'refreshView'],
  ['HeroService', 'UP_HERO_DATA_UPDATE', 'refreshView'],
]);
