// The screen on which a hero rises to the next quality, for which others give their strength.

import { HeroCareer } from '../../../data/careers';
import { ModuleId } from '../../../data/features';
import { Attr } from '../../../data/props';
import { HeroMaxQuality } from '../../../data/qualities';
import type { UIList } from '../../../engine/ui/uiList';
import { formatAttribute } from '../../comp/attrText';
import { CC_HeroBox2, CC_HeroTab } from '../../comp/common/heroes';
import { numberedChildren } from '../../comp/compCntlr';
import { PopupCntlr } from '../../comp/popup';
import { screenModule } from '../../framework/screenModule';
import { PopupModuleMgr } from '../../popup/popupModuleMgr';
import { heroService } from '../../services/hero/heroService';
import type { C_AttrNum1, C_HeroBox2 } from '../../ui/Common';
import { HeroUpgradeBinder, HeroUpgradeMain } from '../../ui/HeroUpgrade';
import { CL_ListComp } from '../../utils/clListComp';
import { FormulaRoleUtils } from '../../utils/formulaRoleUtils';
import { ImagePathUtils } from '../../utils/imagePathUtils';
import { showTip } from '../../utils/tips';
import {
  canSelect,
  cardsFor,
  findUpgradeRule,
  type HeroOrCard,
  hasUpgrade,
  isCard,
  isMaxQuality,
  MAX_SACRIFICES,
  sortCandidates,
} from './qualityUpgrade';
import type { Hero } from './team';

/** The pages of a box with a hero. */
const Box = { empty: 0, free: 1, chosen: 4, refused: 5 } as const;

interface Fact {
  name: string;
  value: string;
}
const factsOf = (hero: Hero): Fact[] => {
  const values = FormulaRoleUtils.getHeroAttrMapNoEnhancement(hero);
  return [
    { name: '等级上限：', value: String(hero.getCurMaxLevel()) },
    ...[Attr.atk, Attr.maxHp].map((id) => {
      const { name, value } = formatAttribute(id, Math.floor(values[id] ?? 0));
      return { name: `${name}：`, value };
    }),
  ];
};

export class HeroUpgradeCntlr extends PopupCntlr<HeroUpgradeMain> {
  private _career: number = HeroCareer.ALL;
  private _main: Hero | null = null;
  /** The chosen givers. There are as many places as the rule asks for. */
  private _givers: (HeroOrCard | null)[] = [];
  private _list!: CL_ListComp<HeroOrCard, C_HeroBox2>;

  constructor() {
    super(HeroUpgradeMain, { binder: HeroUpgradeBinder });
  }
  private get boxes(): C_HeroBox2[] {
    return numberedChildren(this.ui, 'sp_subhero', MAX_SACRIFICES);
  }
  private get chosen(): (HeroOrCard | null)[] {
    return [this._main, ...this._givers];
  }

  protected override onBuildComplete(): void {
    super.onBuildComplete();
    const { ui } = this;
    this.panel.bannerUrl = ImagePathUtils.getFGuiBg('hero', 'YingXiongJinJiebj');
    this._list = new CL_ListComp(ui.list_hero, [], this, this.renderGiver);
    this._list.onClick((one) => this.onGiver(one));
    CC_HeroBox2.of(ui.sp_selhero).clickHandler = () => this.choose(null);
    // Names are brown elsewhere, where they stand on paper. Here they stand on a picture.
    for (const { lb_name } of [ui.sp_selhero, ui.sp_prehero]) {
      lb_name.color = '#ffffff';
      lb_name.strokeColor = '#2b1a3c';
      lb_name.stroke = 4;
    }
    ui.btn_up.onClick(this.advance, this);
    ui.btn_star.onClick(() => {
      if (this._main) this.openModule(ModuleId.HeroStarUpgrade, this._main);
    });
    ui.btn_onekey_up.onClick(() =>
      heroService().starUpOneKey((result, risen) => {
        if (result !== 0) return;
        if (risen.length > 0) this.choose(null);
        else showTip('暂无紫色以下品质英雄可一键升阶');
      }),
    );
  }
  protected override onShow(): void {
    const tabs = CC_HeroTab.of(this.ui.tab);
    tabs.refresh();
    tabs.cb = (career: number) => {
      this._career = career;
      this.refreshList();
    };
    this.choose(null);
  }
  protected override onHide(): void {
    this._main = null;
    this._givers = [];
  }

  /** Chooses the hero who is to rise. With null the choice begins anew. */
  private choose(main: Hero | null): void {
    this._main = main;
    this._givers = Array(main ? (findUpgradeRule(main)?.count ?? 0) : 0).fill(null);
    this._career = main?.career ?? HeroCareer.ALL;
    this.refreshView();
  }
  refreshView(): void {
    const { ui, _main: main } = this;
    ui.ctrl.selectedIndex = main ? 0 : 1;
    ui.ctrl_select.selectedIndex = main ? 1 : 0;
    const atTop = main !== null && isMaxQuality(main);
    ui.lbl_max.visible = ui.btn_star.visible = atTop;
    ui.gp_up.visible = main !== null && !atTop;
    const ready = this._givers.length > 0 && this._givers.every(Boolean);
    ui.btn_up.grayed = !ready;
    ui.btn_up.touchable = ready;
    show(ui.sp_selhero, main);
    this.showNext();
    this.showGivers();
    CC_HeroTab.of(ui.tab).selectCareer = this._career;
  }
  private get next(): Hero | null {
    const main = this._main;
    if (!main) return null;
    const top = main.basicCfg?.highestQuality ?? HeroMaxQuality;
    const next = heroService().previewHero(main.heroID, main.starCur, main.level);
    return next?.setQuality(Math.min(main.quality + 1, top)) ?? null;
  }
  private showNext(): void {
    const { ui, _main: main, next } = this;
    show(ui.sp_prehero, next);
    const rises = main !== null && next !== null && !isMaxQuality(main);
    showFacts(ui.list_attr1, rises ? factsOf(main) : []);
    showFacts(ui.list_attr2, rises ? factsOf(next) : []);
  }
  /** Shows the givers. Places that are still free show in grey whom they ask for. */
  private showGivers(): void {
    const main = this._main;
    const wanted = main && heroService().previewHero(main.heroID);
    const rule = main && findUpgradeRule(main);
    if (rule) wanted?.setQuality(rule.quality);
    this.boxes.forEach((box, i) => {
      const giver = this._givers[i];
      box.visible = i < this._givers.length;
      show(box, giver ?? wanted);
      box.grayed = !giver;
    });
  }

  private refreshList(): void {
    const { _career: career, _main: main } = this;
    const heroes = heroService()
      .getMyMaterials()
      .filter((hero) => career === HeroCareer.ALL || hero.career === career);
    const cards = main && heroes.includes(main) ? cardsFor(main) : [];
    this._list.refresh(sortCandidates([...heroes, ...cards], main, this.chosen));
  }
  private pageOf(one: HeroOrCard): number {
    if (this.chosen.some((other) => other?.gId === one.gId)) return Box.chosen;
    return !this._main || canSelect(one, this._main, this.chosen) ? Box.free : Box.refused;
  }
  private renderGiver(one: HeroOrCard, cell: C_HeroBox2): void {
    const box = CC_HeroBox2.of(cell);
    box.refresh(one);
    box.curState = this.pageOf(one);
    box.showRedComp = !this._main && hasUpgrade(one, heroService().getMyMaterials());
  }
  private onGiver(one: HeroOrCard): void {
    if (this.pageOf(one) === Box.refused) {
      showTip(!isCard(one) && one.inBattle ? '已上阵' : '条件不满足');
      return;
    }
    if (one.gId === this._main?.gId) this.choose(null);
    else if (!this._main) {
      if (!isCard(one)) this.choose(one);
    } else this.toggle(one);
  }
  private toggle(one: HeroOrCard): void {
    const place = this._givers.findIndex((giver) => giver?.gId === one.gId);
    const free = this._givers.indexOf(null);
    if (place >= 0) this._givers[place] = null;
    else if (free >= 0) this._givers[free] = one;
    this.refreshView();
  }

  private advance(): void {
    const { _main: main, next } = this;
    if (!main) return;
    const heroes = this._givers.flatMap((giver) => (giver && !isCard(giver) ? giver.gId : []));
    heroService().starUp(main.gId, heroes, (result) => {
      if (result !== 0) return;
      this.choose(null);
      PopupModuleMgr.me.showAnnouncement(ModuleId.HeroStarUpSucc, next!);
    });
  }
}

function show(box: C_HeroBox2, one: HeroOrCard | null): void {
  const cntlr = CC_HeroBox2.of(box);
  cntlr.refresh(one);
  cntlr.curState = one ? Box.free : Box.empty;
}
function showFacts(list: UIList, facts: Fact[]): void {
  list.itemRenderer = (i, cell) => {
    const { txt_name, txt_value } = cell as C_AttrNum1;
    txt_name.text = facts[i].name;
    txt_value.text = facts[i].value;
  };
  list.numItems = facts.length;
}
export const HeroUpgradeModule = screenModule(HeroUpgradeCntlr, [
  ['BasicItemService', 'ME_MATERIAL_UPDATE', 'refreshView'],
  ['HeroService', 'UP_HERO_DATA_UPDATE', 'refreshView'],
]);
