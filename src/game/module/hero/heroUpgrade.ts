import { HeroCareer } from '../../../data/careers';
import { FeatureId } from '../../../data/features';
import { Attr } from '../../../data/props';
import { HeroMaxQuality } from '../../../data/qualities';
import type { UIList } from '../../../engine/ui/uiList';
import { formatAttribute } from '../../comp/attrText';
import { CC_HeroBox2, CC_HeroTab, type HeroSlotState } from '../../comp/common/heroes';
import { getNumberedChildren } from '../../comp/componentCntlr';
import { PopupCntlr } from '../../comp/popup';
import { createVirtualList } from '../../comp/virtualList';
import { PopupModuleMgr } from '../../popup/popupModuleMgr';
import { screenModule } from '../../registry/screenModule';
import { heroService } from '../../services/hero/heroService';
import type { C_AttrNum1, C_HeroBox2 } from '../../ui/Common';
import { HeroUpgradeBinder, HeroUpgradeMain } from '../../ui/HeroUpgrade';
import type { CL_ListComp } from '../../utils/clListComp';
import { FormulaRoleUtils } from '../../utils/formulaRoleUtils';
import { ImagePathUtils } from '../../utils/imagePathUtils';
import { showToast } from '../../utils/toasts';
import {
  canConsume,
  findUpgradeRule,
  type HeroOrCard,
  hasUpgrade,
  isCard,
  isMaxQuality,
  listConsumableHeroes,
  listUpgradeableHeroes,
  MAX_CONSUMED_HEROES,
} from './qualityUpgrade';
import type { Hero } from './team';

interface AttributeText {
  name: string;
  value: string;
}
const getAttributeTexts = (hero: Hero): AttributeText[] => {
  const attributes = FormulaRoleUtils.getHeroAttrMapNoEnhancement(hero);
  return [
    { name: '等级上限：', value: String(hero.getCurMaxLevel()) },
    ...[Attr.atk, Attr.maxHp].map((id) => {
      const { name, value } = formatAttribute(id, Math.floor(attributes[id] ?? 0));
      return { name: `${name}：`, value };
    }),
  ];
};

/** Creates a hero for display, of the quality that the upgrade consumes. */
function previewRequiredHero(mainHero: Hero): Hero | null {
  const requiredHero = heroService().previewHero(mainHero.heroID);
  const rule = findUpgradeRule(mainHero);
  if (rule) requiredHero?.setQuality(rule.quality);
  return requiredHero;
}

/** The dialog that upgrades a hero to the next quality, which consumes other heroes. */
export class HeroUpgradeCntlr extends PopupCntlr<HeroUpgradeMain> {
  private _career: number = HeroCareer.ALL;
  private _mainHero: Hero | null = null;
  /** The heroes and cards to consume, null for empty slots. The upgrade rule sets the number of slots. */
  private _consumedHeroes: (HeroOrCard | null)[] = [];
  private _candidateList!: CL_ListComp<HeroOrCard, C_HeroBox2>;

  constructor() {
    super(HeroUpgradeMain, { binder: HeroUpgradeBinder });
  }
  private get consumedHeroCells(): C_HeroBox2[] {
    return getNumberedChildren(this.ui, 'sp_subhero', MAX_CONSUMED_HEROES);
  }
  private get selection(): (HeroOrCard | null)[] {
    return [this._mainHero, ...this._consumedHeroes];
  }

  protected override onBuildComplete(): void {
    super.onBuildComplete();
    const { ui } = this;
    this.panel.bannerUrl = ImagePathUtils.getFGuiBg('hero', 'YingXiongJinJiebj');
    this._candidateList = createVirtualList(ui.list_hero, (candidate: HeroOrCard, cell) =>
      this.renderCandidate(candidate, cell),
    );
    this._candidateList.onClick((candidate) => this.onCandidateClick(candidate));
    CC_HeroBox2.of(ui.sp_selhero).clickHandler = () => this.selectMainHero(null);
    // Most names are brown on a light background. These are on a dark image, and need more contrast.
    for (const { lb_name } of [ui.sp_selhero, ui.sp_prehero]) {
      lb_name.color = '#ffffff';
      lb_name.strokeColor = '#2b1a3c';
      lb_name.stroke = 4;
    }
    ui.btn_up.onClick(this.upgradeQuality, this);
    ui.btn_star.onClick(() => {
      if (this._mainHero) this.openModule(FeatureId.HeroStarUpgrade, this._mainHero);
    });
    ui.btn_onekey_up.onClick(() =>
      heroService().starUpOneKey((result, upgradedHeroes) => {
        if (result !== 0) return;
        if (upgradedHeroes.length > 0) this.selectMainHero(null);
        else showToast('暂无紫色以下品质英雄可一键升阶');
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
    this.selectMainHero(null);
  }
  protected override onHide(): void {
    this._mainHero = null;
    this._consumedHeroes = [];
  }

  /** Selects the hero to upgrade. Null clears the selection. */
  private selectMainHero(mainHero: Hero | null): void {
    this._mainHero = mainHero;
    const slotCount = (mainHero && findUpgradeRule(mainHero)?.count) ?? 0;
    this._consumedHeroes = Array(slotCount).fill(null);
    this._career = mainHero?.career ?? HeroCareer.ALL;
    this.refreshView();
  }
  refreshView(): void {
    const { ui, _mainHero: mainHero } = this;
    ui.ctrl.selectedState = mainHero ? 'selected' : 'unselected';
    ui.ctrl_select.selectedState = mainHero ? 'selected' : 'all';
    const isMax = mainHero !== null && isMaxQuality(mainHero);
    ui.lbl_max.visible = ui.btn_star.visible = isMax;
    ui.gp_up.visible = mainHero !== null && !isMax;
    const canUpgrade = this._consumedHeroes.length > 0 && this._consumedHeroes.every(Boolean);
    ui.btn_up.grayed = !canUpgrade;
    ui.btn_up.touchable = canUpgrade;
    showHero(ui.sp_selhero, mainHero);
    this.showUpgrade();
    this.showConsumedHeroes();
    CC_HeroTab.of(ui.tab).selectCareer = this._career;
  }
  /** The main hero as it will be after the upgrade. */
  private get previewedHero(): Hero | null {
    const mainHero = this._mainHero;
    if (!mainHero) return null;
    const maxQuality = mainHero.basicCfg?.highestQuality ?? HeroMaxQuality;
    const previewedHero = heroService().previewHero(mainHero.heroID, {
      star: mainHero.starCur,
      level: mainHero.level,
    });
    return previewedHero?.setQuality(Math.min(mainHero.quality + 1, maxQuality)) ?? null;
  }
  private showUpgrade(): void {
    const { ui, _mainHero: mainHero, previewedHero } = this;
    showHero(ui.sp_prehero, previewedHero);
    const canUpgrade = mainHero !== null && previewedHero !== null && !isMaxQuality(mainHero);
    showAttributes(ui.list_attr1, canUpgrade ? getAttributeTexts(mainHero) : []);
    showAttributes(ui.list_attr2, canUpgrade ? getAttributeTexts(previewedHero) : []);
  }
  /** Shows the heroes to consume. Empty slots show the required hero in grey. */
  private showConsumedHeroes(): void {
    const requiredHero = this._mainHero && previewRequiredHero(this._mainHero);
    this.consumedHeroCells.forEach((cell, i) => {
      const consumedHero = this._consumedHeroes[i];
      cell.visible = i < this._consumedHeroes.length;
      showHero(cell, consumedHero ?? requiredHero);
      cell.grayed = !consumedHero;
    });
  }

  private refreshList(): void {
    const { _career: career, _mainHero: mainHero } = this;
    const heroes = heroService()
      .getMyMaterials()
      .filter((hero) => career === HeroCareer.ALL || hero.career === career);
    this._candidateList.refresh(
      mainHero ? listConsumableHeroes(heroes, mainHero, this.selection) : listUpgradeableHeroes(heroes),
    );
  }
  private stateOf(candidate: HeroOrCard): HeroSlotState {
    if (this.selection.some((other) => other?.gId === candidate.gId)) return 'selected';
    return !this._mainHero || canConsume(candidate, this._mainHero) ? 'hero' : 'incompatible';
  }
  private renderCandidate(candidate: HeroOrCard, cell: C_HeroBox2): void {
    const cellCntlr = CC_HeroBox2.of(cell);
    cellCntlr.refresh(candidate);
    cellCntlr.curState = this.stateOf(candidate);
    cellCntlr.showRedComp = !this._mainHero && hasUpgrade(candidate, heroService().getMyMaterials());
  }
  private onCandidateClick(candidate: HeroOrCard): void {
    if (this.stateOf(candidate) === 'incompatible') {
      showToast(!isCard(candidate) && candidate.inBattle ? '已上阵' : '条件不满足');
      return;
    }
    if (!this._mainHero) {
      if (!isCard(candidate)) this.selectMainHero(candidate);
      return;
    }
    const isMainHero = candidate.gId === this._mainHero.gId;
    if (isMainHero) this.selectMainHero(null);
    else this.toggleConsumedHero(candidate);
  }
  private toggleConsumedHero(candidate: HeroOrCard): void {
    const index = this._consumedHeroes.findIndex((consumedHero) => consumedHero?.gId === candidate.gId);
    const emptySlotIndex = this._consumedHeroes.indexOf(null);
    if (index >= 0) this._consumedHeroes[index] = null;
    else if (emptySlotIndex >= 0) this._consumedHeroes[emptySlotIndex] = candidate;
    this.refreshView();
  }

  private upgradeQuality(): void {
    // Create the preview now, because `selectMainHero(null)` removes the hero that it is based on.
    const { _mainHero: mainHero, previewedHero } = this;
    if (!mainHero) return;
    // The request only has a field for heroes. The server doesn't support upgrades yet, with or without cards.
    const heroIds = this._consumedHeroes
      .filter((candidate): candidate is Hero => candidate !== null && !isCard(candidate))
      .map(({ gId }) => gId);
    heroService().starUp(mainHero.gId, heroIds, (result) => {
      if (result !== 0) return;
      this.selectMainHero(null);
      PopupModuleMgr.me.showAnnouncement(FeatureId.HeroStarUpSucc, previewedHero!);
    });
  }
}

function showHero(cell: C_HeroBox2, candidate: HeroOrCard | null): void {
  const cntlr = CC_HeroBox2.of(cell);
  cntlr.refresh(candidate);
  cntlr.curState = candidate ? 'hero' : 'empty';
}
function showAttributes(list: UIList, texts: AttributeText[]): void {
  list.itemRenderer = (i, cell) => {
    const { txt_name, txt_value } = cell as C_AttrNum1;
    txt_name.text = texts[i].name;
    txt_value.text = texts[i].value;
  };
  list.numItems = texts.length;
}
export const HeroUpgradeModule = screenModule(HeroUpgradeCntlr, [
  ['BasicItemService', 'ME_MATERIAL_UPDATE', 'refreshView'],
  ['HeroService', 'UP_HERO_DATA_UPDATE', 'refreshView'],
]);
