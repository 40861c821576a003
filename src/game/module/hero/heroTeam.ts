import { HeroCareer, TeamMaxHeroNum } from '../../../data/careers';
import { FeatureId } from '../../../data/features';
import { HeroData } from '../../../data/heroData';
import { PanelManager } from '../../../framework/panels/panelManager';
import { bindBadge } from '../../badges/badgeTree';
import { CC_HeroTab } from '../../comp/common/heroes';
import { getNumberedChildren, registerComponents } from '../../comp/componentCntlr';
import { createAnimatedList, createVirtualList } from '../../comp/virtualList';
import { GameCntlr } from '../../registry/gameCntlr';
import { screenModule } from '../../registry/screenModule';
import { serviceOf } from '../../registry/serviceMgr';
import { heroService } from '../../services/hero/heroService';
import { HeroBinder, HeroMain, type TeamButton } from '../../ui/Hero';
import type { CL_ListComp } from '../../utils/clListComp';
import { ImagePathUtils } from '../../utils/imagePathUtils';
import { showToast } from '../../utils/toasts';
import { M_HeroAvatar, M_HeroAvatarComp, M_HeroBoxComp, M_HeroCareerNum } from './cards';
import { HeroDrag } from './heroDrag';
import { type CareerCount, findPlacementError, getCareerCounts, getTeamSlots, type Hero } from './team';

/** `type` with which the rename dialog renames teams. */
const RENAME_TEAM = 1;

/** The screen with the player's teams, and all heroes that can join them. */
export class HeroCntlr extends GameCntlr<HeroMain> {
  private _career: number = HeroCareer.ALL;
  private _teamList!: CL_ListComp<number, TeamButton>;
  private _careerList!: CL_ListComp<CareerCount>;
  private _heroList!: CL_ListComp<Hero, M_HeroBoxComp>;
  private _drag!: HeroDrag;

  constructor() {
    super(HeroMain);
  }
  protected override getLayerType(): string {
    return 'lobby';
  }
  protected override hasMask(): boolean {
    return false;
  }
  protected override onBindGCompents(): void {
    HeroBinder.bindAll();
    registerComponents(M_HeroAvatar, M_HeroAvatarComp, M_HeroBoxComp, M_HeroCareerNum);
  }

  private get slotComps(): M_HeroAvatarComp[] {
    return getNumberedChildren(this.ui, 'comp_hero', TeamMaxHeroNum) as M_HeroAvatarComp[];
  }

  protected override onBuildComplete(): void {
    const { ui } = this;
    ui.img_bg.url = ImagePathUtils.getFGuiBg('hero', 'YingXiongBeiJing');
    this._teamList = createVirtualList(ui.list_team, (index: number, button: TeamButton) => {
      const { fromationInfo: teams } = heroService();
      button.title = teams[index].formationName;
    });
    this._teamList.onClick((team) => this.onTeamClick(team));
    this._careerList = createVirtualList(ui.list_careernum, M_HeroCareerNum);
    this.slotComps.forEach((slot, i) => {
      slot.cntlr.setSlot(i);
      slot.cntlr.clickHandler = (hero: Hero | null) => {
        if (hero) this.openModule(FeatureId.HeroStarUpgrade, hero);
        else showToast('长按下面的英雄，拖到这里上阵');
      };
    });
    this.createHeroList();
    this.bindButtons();
  }
  /** Creates the list of heroes, which the player can open with a tap, or drag into the team. */
  private createHeroList(): void {
    const { drapAvatar: floatingAvatar, list_hero } = this.ui;
    this._drag = new HeroDrag(floatingAvatar, {
      slots: this.slotComps,
      canDeploy: (hero, slot) => findPlacementError(hero, slot, getTeamSlots()) === null,
      onDragStart: () => serviceOf('GuideService').fire('HERO_LONG_PRESS'),
      onDrop: (hero, slot) => this.deploy(hero, slot),
    });
    // The cells of this kind of list appear one by one.
    this._heroList = createAnimatedList(list_hero, M_HeroBoxComp);
    this._heroList.onDown((hero, cell) => this._drag.startPress(hero, cell));
    this._heroList.onClick((hero, _cell, _index, event) => {
      // A drag also ends with a click. The tutorial triggers clicks without an event, which never end a drag.
      const isEndOfDrag = event !== undefined && this._drag.hasDragged;
      if (!isEndOfDrag) this.openModule(FeatureId.HeroStarUpgrade, hero);
    });
  }
  private bindButtons(): void {
    const { ui } = this;
    const { btn_gongming: resonanceButton } = ui;
    bindBadge(ui.btn_up.comp_redPoint, 'HERO_CAN_STAR_UP');
    bindBadge(resonanceButton.comp_redPoint); // Hides the badge.
    bindBadge(ui.btn_handbook.comp_redPoint, 'HANDBOOK');
    ui.btn_up.onClick(() => this.openModule(FeatureId.HeroUpgrade));
    resonanceButton.onClick(() => this.openModule(FeatureId.HeroResonance));
    ui.btn_handbook.onClick(() => this.openModule(FeatureId.Handbook));
    ui.btn_help.onClick(() => {
      ui.gp_formation.visible = true;
    });
    PanelManager.instance.addOverlay(ui.formation.node, () => {
      ui.gp_formation.visible = false;
    });
    ui.btn_rename.onClick(() =>
      this.openModule(FeatureId.RenameConfirm, {
        type: RENAME_TEAM,
        changeNameCost: '', // Free.
        callBack: (name: string, close: () => void) => heroService().changeName(name, close),
      }),
    );
  }

  protected override onShow(): void {
    const tabs = CC_HeroTab.of(this.ui.tab);
    tabs.refresh();
    tabs.selectCareer = this._career;
    tabs.cb = (career: number) => {
      this._career = career;
      this.refreshHeroes();
    };
    this.refreshView();
  }
  protected override onHide(): void {
    this._drag.end();
    this._heroList.dispose(); // Created again with the UI when the screen opens.
  }

  refreshView(): void {
    const { fromationInfo: teams } = heroService();
    this._teamList.refresh(teams.map((_team, index) => index));
    this.ui.list_team.selectedIndex = heroService().serverFormationId;
    this.refreshTeam();
    this.refreshHeroes();
  }
  private refreshTeam(): void {
    const team = getTeamSlots();
    this.slotComps.forEach((slot, i) => {
      slot.cntlr.refresh(team[i]);
    });
    this.ui.lb_power.text = String(heroService().currSelectTeamFormationInfo.battleForce);
    this._careerList.refresh(getCareerCounts(team));
  }
  /** Shows the heroes that can get a star first. Both groups keep the service's order by power. */
  private refreshHeroes(): void {
    const heroes = heroService().getOwnedHeroByCareer(this._career);
    this.ui.txt_empty.visible = heroes.length === 0;
    const upgradable = new Set(heroes.filter((hero) => hero.canUpgrade));
    this._heroList.refresh([...upgradable, ...heroes.filter((hero) => !upgradable.has(hero))]);
    const { ownedHeroMaterails: ownedHeroIds } = heroService();
    this.ui.lb_heronum.text = `${ownedHeroIds.length}/${HeroData.getHeroCfgCount()}`;
  }

  private onTeamClick(index: number): void {
    const heroes = heroService();
    if (index === heroes.serverFormationId) return;
    heroes.changeFormation(index, (result) => {
      if (result === 0) showToast('设置出战队伍成功');
      else if (this.isShow) this.refreshView();
    });
    this.refreshView();
  }
  private deploy(hero: Hero, slot: number): void {
    const error = findPlacementError(hero, slot, getTeamSlots());
    if (error) showToast(error);
    else
      heroService().upHero(slot, hero.gId, (result) => {
        if (result === 0) showToast('上阵成功');
      });
  }
}
export const HeroModule = screenModule(HeroCntlr, [
  ['HeroService', 'ME_MATERIAL_UPDATE', 'refreshView'],
  ['HeroService', 'UP_HERO_DATA_UPDATE', 'refreshView'],
  ['HeroService', 'HERO_INFO_UPGRADE', 'refreshView'],
]);
