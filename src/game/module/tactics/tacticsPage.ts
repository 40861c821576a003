import { FeatureId } from '../../../data/features';
import { heroTacticsService, showUndeployedTactic } from '../../comp/tacticsCells';
import { createAnimatedList } from '../../comp/virtualList';
import { GameCntlr } from '../../registry/gameCntlr';
import { screenModule } from '../../registry/screenModule';
import type { TacticsInfo } from '../../services/growth/tacticsInfo';
import { TacticsBinder, type TacticsItem, TacticsMain } from '../../ui/Tactics';
import type { CL_ListComp } from '../../utils/clListComp';

/** The page with the tactics that the team doesn't use, within the screen about the player's equipment. */
export class TacticsCntlr extends GameCntlr<TacticsMain> {
  private _tacticList: CL_ListComp<TacticsInfo, TacticsItem> | null = null;

  constructor() {
    super(TacticsMain);
  }
  protected override hasMask(): boolean {
    return false;
  }
  protected override onBindGCompents(): void {
    TacticsBinder.bindAll();
  }
  protected override onBuildComplete(): void {
    this._tacticList = createAnimatedList(this.ui.list_skill, (tactic: TacticsInfo, cell) =>
      showUndeployedTactic(cell, tactic),
    );
    this._tacticList.onClick((tactic) => this.openModule(FeatureId.TacticsUpgrade, tactic));
  }
  protected override onShow(): void {
    this.refreshView();
  }
  refreshView(): void {
    this._tacticList?.refresh(heroTacticsService().tacticsInfoOutBattleList);
  }
  protected override onHide(): void {
    this._tacticList?.dispose();
    this._tacticList = null;
  }
}
export const TacticsModule = screenModule(TacticsCntlr, [
  ['HeroTacticsService', 'HeroTactics_UPDATA_INFO', 'refreshView'],
]);
