import { FeatureId } from '../../../data/features';
import { PopupCntlr } from '../../comp/popup';
import { heroTacticsService } from '../../comp/tacticsCells';
import { screenModule } from '../../registry/screenModule';
import type { TacticsInfo } from '../../services/growth/tacticsInfo';
import { TacticsUpgradeBinder, TacticsUpgradeMain } from '../../ui/TacticsUpgrade';
import { ImagePathUtils } from '../../utils/imagePathUtils';
import { showPlainToast } from '../../utils/toasts';
import { buildTacticIdsWith, buildTacticIdsWithout, deployTactics, levelUp } from './deploy';
import { showOnlyIcon, TacticDetail } from './tacticDetail';

/** Space for at least one source. */
const MIN_SOURCES_HEIGHT = 70;
/** Height of the popup at the highest level, where it has no next level to show. */
const MAX_LEVEL_HEIGHT = 468;

/** The dialog about one tactic: whether the team uses it, its next level, or how to get it. */
export class TacticsUpgradeCntlr extends PopupCntlr<TacticsUpgradeMain, TacticsInfo> {
  private _detail!: TacticDetail;

  constructor() {
    super(TacticsUpgradeMain, { binder: TacticsUpgradeBinder, ignoresTapsInOtherLayers: true });
  }
  protected override onBuildComplete(): void {
    super.onBuildComplete();
    const { ui } = this;
    this._detail = new TacticDetail(ui, /* cooldownLabel */ 'CD', () => this.closeMe());
    ui.btn_up.onClick(this.onDeploy, this);
    ui.btn_down.onClick(() => this.deploy(buildTacticIdsWithout(this._data.id), '已卸下技能'));
    ui.btn_upgrade.onClick(() => levelUp(this._data.id));
  }
  protected override onShow(): void {
    this.refreshView();
  }
  refreshView(): void {
    const { ui } = this;
    const tactic = heroTacticsService().tacticsInfoMap[this._data.id];
    const { tacticsUserMaterial, proficiencyCost, isMax, unlock } = tactic;
    this.panel.txtTitle = tactic.basicCfg?.name ?? '';
    const cell = ui.sp_skill;
    cell.ctrl.selectedState = 'unlocked';
    cell.img_icon.url = ImagePathUtils.getMiddleSkillPath(tacticsUserMaterial.material.defineData.icon);
    showOnlyIcon(cell);
    this._detail.refresh(tactic);
    ui.bar.max = proficiencyCost;
    ui.bar.value = tacticsUserMaterial.exp;
    if (unlock) this.setHeight(isMax ? MAX_LEVEL_HEIGHT : ui.designHeight);
    else this.fitHeight(this._detail.listOf(tactic), MIN_SOURCES_HEIGHT);
  }
  private onDeploy(): void {
    const ids = buildTacticIdsWith(this._data.id);
    if (ids) {
      this.deploy(ids, '上阵成功');
      return;
    }
    // No slot is free, so the player selects a tactic to replace.
    showPlainToast('请选择已上阵替换技能');
    this.openModule(FeatureId.TacticsUpForamtion, this._data);
  }
  private deploy(ids: number[], successText: string): void {
    deployTactics(ids, (result) => {
      if (result === 0) showPlainToast(successText);
    });
  }
}
export const TacticsUpgradeModule = screenModule(TacticsUpgradeCntlr, [
  ['HeroTacticsService', 'HeroTactics_UPDATA_INFO', 'refreshView'],
]);
