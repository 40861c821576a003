import { BonusWrapper } from '../../../base/bonus';
import { HandbookData } from '../../../data/featureData';
import { AttrData } from '../../../data/roleData';
import type { HandbookRewardRow } from '../../../data/rows';
import { CC_AttrNum3 } from '../../comp/common/panels';
import { ComponentCntlr, withCntlr } from '../../comp/componentCntlr';
import { PopupCntlr } from '../../comp/popup';
import { createRewardList, type RewardList } from '../../comp/rewardList';
import { createVirtualList } from '../../comp/virtualList';
import { screenModule } from '../../registry/screenModule';
import {
  HandbookBubble,
  HandbookRewardBinder,
  HandbookRewardCell,
  HandbookRewardMain,
} from '../../ui/HandbookReward';
import type { CL_ListComp } from '../../utils/clListComp';
import { createBonusRows, getRequiredScore, handbookService } from './handbook';
import { getScoreProgress } from './scoreMarker';

/** Bubble with the current score, next to the bar. */
class BubbleCntlr extends ComponentCntlr<HandbookBubble, number> {
  protected override onRefresh(): void {
    this._ui.txt_value.text = String(this._data);
  }
}
export class M_HandbookBubble extends withCntlr(HandbookBubble, BubbleCntlr) {}

/** Space below the first reward for the end of the bar. */
const FIRST_CELL_PADDING = 52;

/** A reward with its required score. */
class RewardCntlr extends ComponentCntlr<HandbookRewardCell, HandbookRewardRow> {
  private _rewards!: RewardList;
  protected override onInited(): void {
    this._rewards = createRewardList(this._ui.list_reward);
  }
  protected override onRefresh(): void {
    const { _ui: ui, _data: row } = this;
    const { totalScore: total, rewardIndex } = handbookService();
    const previousRow = HandbookData.getRewardCfg(row.id - 1);
    const isFirst = !previousRow;
    const neededScore = getRequiredScore(row);
    const isClaimed = row.id <= rewardIndex; // IDs start at 1, and `rewardIndex` is the number of claimed rewards.
    ui.txt_value.text = String(neededScore);
    // `des` lists the rewards.
    this._rewards.refresh(BonusWrapper.parseOrEmpty(row.des).getAllBonuses());
    // The cell is highlighted once the score exceeds the requirement. At an equal score, the marker is still in it.
    const isPassed = total > neededScore;
    const unclaimedState = isPassed ? 'passed' : 'notPassed';
    ui.ctrl.selectedState = isClaimed ? 'claimed' : unclaimedState;
    ui.barCtrl.selectedState = isFirst ? 'lowest' : 'upper';
    ui.height = ui.designHeight + (isFirst ? FIRST_CELL_PADDING : 0);
    const isLast = row === HandbookData.maxRewardCfg;
    const previousScore = getRequiredScore(previousRow);
    const progress = getScoreProgress(total, { previousScore, neededScore, isFirst, isLast });
    ui.bar_progress.value = progress.filledPercent;
    ui.comp_curr.visible = progress.markerY !== null;
    if (progress.markerY !== null) ui.comp_curr.y = progress.markerY;
    M_HandbookBubble.of(ui.comp_curr).refresh(total);
    const props = AttrData.transformProps(row.propsAdd);
    const bonuses = createBonusRows(
      Object.fromEntries(props.map(({ propType, propValue }) => [propType, propValue])),
      isClaimed,
    );
    [ui.attr_atk, ui.attr_hp].forEach((attrComp, i) => {
      attrComp.visible = bonuses[i] !== undefined;
      if (bonuses[i]) CC_AttrNum3.of(attrComp).refresh(bonuses[i]);
      CC_AttrNum3.of(attrComp).bgBarVisible = false;
    });
  }
}
export class M_HandbookRewardCell extends withCntlr(HandbookRewardCell, RewardCntlr) {}

/** The dialog with all rewards of the handbook, along a bar with the required scores. */
export class HandbookRewardCntlr extends PopupCntlr<HandbookRewardMain> {
  private _rewardList!: CL_ListComp<HandbookRewardRow>;

  constructor() {
    super(HandbookRewardMain, {
      binder: HandbookRewardBinder,
      logic: [M_HandbookBubble, M_HandbookRewardCell],
    });
  }
  protected override fullScreenPanel(): boolean {
    return true;
  }
  protected override onBuildComplete(): void {
    this.ui.btn_close.onClick(this.closeMe, this);
    this._rewardList = createVirtualList(this.ui.list_reward, M_HandbookRewardCell).refresh(
      [...HandbookData.rewardCfgs].reverse(),
    );
  }
  /** Scrolls to the next reward, so that the previous one is visible, too. */
  protected override onShow(): void {
    const lastIndex = HandbookData.rewardCfgs.length - 1;
    const nextRewardIndex = lastIndex - handbookService().rewardIndex; // The list starts with the highest reward.
    const previousRewardIndex = Math.min(lastIndex, nextRewardIndex + 1);
    this._rewardList.scrollTo(previousRewardIndex);
  }
}
export const HandbookRewardModule = screenModule(HandbookRewardCntlr);
