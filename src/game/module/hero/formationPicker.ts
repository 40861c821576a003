// The screen that asks which place of the team a hero takes.

import { TeamMaxHeroNum } from '../../../data/careers';
import { ModuleId } from '../../../data/features';
import { numberedChildren, withCntlr } from '../../comp/compCntlr';
import { PopupCntlr } from '../../comp/popup';
import { recordList } from '../../comp/recordList';
import { GameModuleMgr } from '../../framework/gameModuleMgr';
import { screenModule } from '../../framework/screenModule';
import { heroService } from '../../services/hero/heroService';
import {
  HeroCareerNum,
  HeroFormationAvatarComp,
  HeroFormationBinder,
  HeroFormationMain,
} from '../../ui/HeroFormation';
import type { CL_ListComp } from '../../utils/clListComp';
import { showTip } from '../../utils/tips';
import { CareerCntlr, HeroCardCntlr } from './cards';
import { type CareerCount, careerCounts, type Hero, placementError, teamSlots } from './team';

class M_HeroFormationAvatarComp extends withCntlr(HeroFormationAvatarComp, HeroCardCntlr) {}
class M_HeroCareerNum extends withCntlr(HeroCareerNum, CareerCntlr) {}

export class HeroFormationCntlr extends PopupCntlr<HeroFormationMain, Hero> {
  private _careers!: CL_ListComp<CareerCount>;

  constructor() {
    super(HeroFormationMain, {
      binder: HeroFormationBinder,
      logic: [M_HeroFormationAvatarComp, M_HeroCareerNum],
      inLayer: true,
    });
  }
  private get places(): HeroCardCntlr[] {
    return numberedChildren(this.ui, 'comp_hero', TeamMaxHeroNum).map((place) =>
      M_HeroFormationAvatarComp.of(place),
    );
  }
  protected override onBuildComplete(): void {
    this._careers = recordList(this.ui.list_careernum, M_HeroCareerNum);
    this.ui.btn_close.onClick(this.closeMe, this);
    this.places.forEach((card, place) => {
      card.setSlot(place);
      card.clickHandler = () => this.choose(place);
    });
  }
  protected override onShow(): void {
    this.refreshView();
  }
  refreshView(): void {
    const team = teamSlots();
    this._careers.refresh(careerCounts(team));
    this.places.forEach((card, place) => {
      card.refresh(team[place]);
      card.isDropTarget = placementError(this._data, place, team) === null;
    });
  }
  private choose(place: number): void {
    const why = placementError(this._data, place, teamSlots());
    if (why) {
      showTip(why);
      return;
    }
    // Closes this screen, and the one about the hero from which it was opened.
    const closers = [ModuleId.HeroFormation, ModuleId.HeroStarUpgrade].map((id) =>
      GameModuleMgr.me.closeCallback(id),
    );
    heroService().upHero(place, this._data.gId, (result) => {
      if (result !== 0) return;
      showTip('上阵成功');
      for (const close of closers) close();
    });
  }
}
export const HeroFormationModule = screenModule(HeroFormationCntlr, [
  ['HeroService', 'ME_MATERIAL_UPDATE', 'refreshView'],
  ['HeroService', 'UP_HERO_DATA_UPDATE', 'refreshView'],
]);
