// The dialog with recommended teams, which also shows which of their heroes the player owns.

import { type BonusItem, BonusWrapper } from '../../../base/bonus';
import { SuggestData } from '../../../data/featureData';
import type { RecommendedTeamRow } from '../../../data/rows';
import { splitList, splitNumbers } from '../../../data/tables';
import { STATE_CHANGED } from '../../../engine/ui/stateController';
import { CC_ItemB } from '../../comp/common/items';
import { ComponentCntlr, withCntlr } from '../../comp/componentCntlr';
import { PopupCntlr } from '../../comp/popup';
import { createNonVirtualList, createVirtualList } from '../../comp/virtualList';
import { screenModule } from '../../registry/screenModule';
import { heroService } from '../../services/hero/heroService';
import { SuggestBinder, SuggestCell, SuggestHeroCell, SuggestMain } from '../../ui/Suggest';
import type { CL_ListComp } from '../../utils/clListComp';

/** Heights of a collapsed and an expanded row. */
const ROW_HEIGHTS = { collapsed: 237, open: 347 };

/** A hero of a recommended team. */
interface RecommendedHero {
  isOwned: boolean;
  item: BonusItem;
  /** What the hero contributes to the team. */
  effect: string;
  /** True for heroes on which the team depends. */
  isCore: boolean;
}
/** Returns the heroes of a recommended team with their descriptions. */
function getRecommendedHeroes({ lineupHero, heroDes, coreHeroFlag }: RecommendedTeamRow): RecommendedHero[] {
  const effects = splitList(heroDes);
  const corePositions = splitNumbers(coreHeroFlag);
  const { ownedHeroMaterails: ownedHeroIds, materialsId2Map } = heroService();
  return BonusWrapper.parseOrEmpty(lineupHero)
    .getAllBonuses()
    .map((item, i) => ({
      isOwned: ownedHeroIds.includes(materialsId2Map.get(item.materialId)?.basicCfg?.id ?? -1),
      item,
      effect: effects[i] ?? '',
      // The table counts the heroes from 1.
      isCore: corePositions.includes(i + 1),
    }));
}

/** A hero in a recommended team. Grayed if the player doesn't own it. */
class HeroCellCntlr extends ComponentCntlr<SuggestHeroCell, RecommendedHero> {
  protected override onRefresh(): void {
    const { isOwned, item, effect, isCore } = this._data;
    this._ui.img_core.visible = isCore;
    this._ui.txt_effect.text = effect;
    CC_ItemB.of(this._ui.comp_hero).setBonusItem(item);
    this._ui.comp_hero.grayed = !isOwned;
  }
}
class M_SuggestHeroCell extends withCntlr(SuggestHeroCell, HeroCellCntlr) {}

/** A recommended team, which can be expanded. */
class TeamCellCntlr extends ComponentCntlr<SuggestCell, RecommendedTeamRow> {
  private _heroList!: CL_ListComp<RecommendedHero, M_SuggestHeroCell>;

  protected override onInited(): void {
    this._heroList = createVirtualList(this._ui.list_hero, M_SuggestHeroCell);
    this._ui.c1.on(STATE_CHANGED, this.updateHeight, this);
  }
  private updateHeight(): void {
    this._ui.height = ROW_HEIGHTS[this._ui.c1.selectedState];
  }
  protected override onRefresh(): void {
    const ui = this._ui;
    const { title, lineupTrait, lineupContent } = this._data;
    const heroes = getRecommendedHeroes(this._data);
    const ownedCount = heroes.filter((hero) => hero.isOwned).length;
    ui.txt_name.text = title;
    ui.txt_desc.text = `阵容特点:${lineupTrait}\n阵容描述:${lineupContent}`;
    this._heroList.refresh(heroes);
    ui.img_full.visible = ownedCount >= heroes.length;
    ui.txt_num.visible = !ui.img_full.visible;
    ui.txt_num.text = `${ownedCount}/${heroes.length}`;
    this.updateHeight();
  }
}
class M_SuggestCell extends withCntlr(SuggestCell, TeamCellCntlr) {}

/** The dialog with the list of recommended teams. */
export class SuggestCntlr extends PopupCntlr<SuggestMain> {
  private _teamList!: CL_ListComp<RecommendedTeamRow, M_SuggestCell>;

  constructor() {
    super(SuggestMain, {
      binder: SuggestBinder,
      logic: [M_SuggestCell, M_SuggestHeroCell],
    });
  }
  protected override onBuildComplete(): void {
    super.onBuildComplete();
    // Expanded rows are taller, so the list can't reuse its cells.
    this._teamList = createNonVirtualList(this.ui.list_team, M_SuggestCell);
  }
  protected override onShow(): void {
    this._teamList.refresh([...SuggestData.suggestCfgs]);
  }
}
export const SuggestModule = screenModule(SuggestCntlr);
