// The screen with the player's teams, and with all heroes who could join them.

import type { FeatureId } from '../../../base/ids';
import { HeroCareer, TeamMaxHeroNum } from '../../../data/careers';
import { ModuleId } from '../../../data/features';
import { HeroData } from '../../../data/heroData';
import { PanelManager } from '../../../framework/panels/panelManager';
import type { BadgeName } from '../../badges/badges';
import { bindBadge } from '../../badges/badgeTree';
import { CC_HeroTab } from '../../comp/common/heroes';
import { numberedChildren, registerComponents } from '../../comp/compCntlr';
import { recordList } from '../../comp/recordList';
import { GameCntlr } from '../../framework/gameCntlr';
import { GameModuleMgr } from '../../framework/gameModuleMgr';
import { screenModule } from '../../framework/screenModule';
import { serviceOf } from '../../framework/serviceMgr';
import { heroService } from '../../services/hero/heroService';
import { HeroBinder, HeroMain, type TeamButton } from '../../ui/Hero';
import { CL_AListComp, CL_ListComp } from '../../utils/clListComp';
import { ImagePathUtils } from '../../utils/imagePathUtils';
import { showTip } from '../../utils/tips';
import { M_HeroAvatar, M_HeroAvatarComp, M_HeroBoxComp, M_HeroCareerNum } from './cards';
import { HeroDrag } from './heroDrag';
import { type CareerCount, careerCounts, type Hero, placementError, teamSlots } from './team';

const RENAME_TEAM = 1;

export class HeroCntlr extends GameCntlr<HeroMain> {
  private _career: number = HeroCareer.ALL;
  private _teams!: CL_ListComp<number, TeamButton>;
  private _careers!: CL_ListComp<CareerCount>;
  private _heroes!: CL_AListComp<Hero, M_HeroBoxComp>;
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

  private get places(): M_HeroAvatarComp[] {
    return numberedChildren(this.ui, 'comp_hero', TeamMaxHeroNum) as M_HeroAvatarComp[];
  }

  protected override onBuildComplete(): void {
    const { ui, places } = this;
    ui.img_bg.url = ImagePathUtils.getFGuiBg('hero', 'YingXiongBeiJing');
    this._teams = new CL_ListComp(ui.list_team, [], this, (team: number, button: TeamButton) => {
      button.title = heroService().fromationInfo[team].formationName;
    });
    this._teams.onClick((team) => this.onTeam(team));
    this._careers = recordList(ui.list_careernum, M_HeroCareerNum);
    this._drag = new HeroDrag(ui.drapAvatar, {
      slots: places,
      canTake: (hero, place) => placementError(hero, place, teamSlots()) === null,
      onDragStart: () => serviceOf('GuideService').fire('HERO_LONG_PRESS'),
      onDrop: (hero, place) => this.deploy(hero, place),
    });
    this._heroes = new CL_AListComp(ui.list_hero, [], this, (hero: Hero, cell: M_HeroBoxComp) =>
      cell.cntlr.refresh(hero),
    );
    this._heroes.onDown((hero, cell) => this._drag.press(hero, cell));
    // Without an event the press comes from the guide.
    this._heroes.onClick((hero, _cell, _index, event) => {
      if (!event || !this._drag.wasDragged) this.openModule(ModuleId.HeroStarUpgrade, hero);
    });
    places.forEach((place, i) => {
      place.cntlr.setSlot(i);
      place.cntlr.clickHandler = (hero: Hero | null) => {
        if (hero) this.openModule(ModuleId.HeroStarUpgrade, hero);
        else showTip('长按下面的英雄，拖到这里上阵');
      };
    });
    this.bindButtons();
  }
  private bindButtons(): void {
    const { ui } = this;
    const opens: [button: HeroMain['btn_up' | 'btn_handbook'], moduleId: FeatureId, red?: BadgeName][] = [
      [ui.btn_up, ModuleId.HeroUpgrade, 'HERO_CAN_STAR_UP'],
      [ui.btn_gongming, ModuleId.HeroResonance],
      [ui.btn_handbook, ModuleId.Handbook, 'HANDBOOK'],
    ];
    for (const [button, moduleId, red] of opens) {
      bindBadge(button.comp_redPoint, red);
      button.onClick(() => GameModuleMgr.me.openUntyped(moduleId));
    }
    ui.btn_help.onClick(() => {
      ui.gp_formation.visible = true;
    });
    PanelManager.instance.addOverlay(ui.formation.node, () => {
      ui.gp_formation.visible = false;
    });
    ui.btn_rename.onClick(() =>
      this.openModule(ModuleId.RenameConfirm, {
        type: RENAME_TEAM,
        changeNameCost: '',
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
    this._heroes.dispose();
  }

  refreshView(): void {
    this._teams.refresh(heroService().fromationInfo.map((_team, index) => index));
    this.ui.list_team.selectedIndex = heroService().serverFormationId;
    this.refreshTeam();
    this.refreshHeroes();
  }
  private refreshTeam(): void {
    const team = teamSlots();
    this.places.forEach((place, i) => {
      place.cntlr.refresh(team[i]);
    });
    this.ui.lb_power.text = String(heroService().currSelectTeamFormationInfo.battleForce);
    this._careers.refresh(careerCounts(team));
  }
  /** Shows the heroes: those who can get a star first, then the others, all in the service's order by power. */
  private refreshHeroes(): void {
    const heroes = heroService().getOwnedHeroByCareer(this._career);
    this.ui.txt_empty.visible = heroes.length === 0;
    const ready = new Set(heroes.filter((hero) => hero.canUpgrade));
    this._heroes.refresh([...ready, ...heroes.filter((hero) => !ready.has(hero))]);
    this.ui.lb_heronum.text = `${heroService().ownedHeroMaterails.length}/${HeroData.getHeroCfgCount()}`;
  }

  private onTeam(index: number): void {
    const heroes = heroService();
    if (index === heroes.serverFormationId) return;
    heroes.changeFormation(index, (result) => {
      if (result === 0) showTip('设置出战队伍成功');
      else if (this.isShow) this.refreshView();
    });
    this.refreshView();
  }
  private deploy(hero: Hero, place: number): void {
    const why = placementError(hero, place, teamSlots());
    if (why) showTip(why);
    else
      heroService().upHero(place, hero.gId, (result) => {
        if (result === 0) showTip('上阵成功');
      });
  }
}
export const HeroModule = screenModule(HeroCntlr, [
  ['HeroService', 'ME_MATERIAL_UPDATE', 'refreshView'],
  ['HeroService', 'UP_HERO_DATA_UPDATE', 'refreshView'],
  ['HeroService', 'HERO_INFO_UPGRADE', 'refreshView'],
]);
