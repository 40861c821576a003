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

/** Space below the first reward for the end of the bar. It is the lowest cell of the list. */
const FIRST_CELL_PADDING = 52;

/** A reward with its required score. */
class RewardCntlr extends ComponentCntlr<HandbookRewardCell, HandbookRewardRow> {
  private _rewards!: RewardList;
  protected override onInited(): void {
    this._rewards = createRewardList(this._ui.list_reward);
  }
  protected override onRefresh(): void {
    const { _ui: ui, _data: row } = this;
    ui.ctrl.selectedState = this.findState();
    ui.txt_value.text = String(getRequiredScore(row));
    // `des` lists the rewards.
    this._rewards.refresh(BonusWrapper.parseOrEmpty(row.des).getAllBonuses());
    this.showProgress();
    this.showAttributes();
  }
  private get isClaimed(): boolean {
    // `rewardIndex` is the number of claimed rewards, whose IDs start at 1.
    return this._data.id <= handbookService().rewardIndex;
  }
  private findState(): HandbookRewardCell['ctrl']['selectedState'] {
    if (this.isClaimed) return 'claimed';
    // At exactly the required score, the bubble is still next to this reward.
    const isPassed = handbookService().totalScore > getRequiredScore(this._data);
    return isPassed ? 'passed' : 'notPassed';
  }
  /** Shows the bar between the previous reward and this one, and the bubble if the score is on this bar. */
  private showProgress(): void {
    const { _ui: ui, _data: row } = this;
    const { totalScore } = handbookService();
    const previousRow = HandbookData.getRewardCfg(row.id - 1);
    const isFirst = !previousRow;
    ui.barCtrl.selectedState = isFirst ? 'lowest' : 'upper';
    ui.height = ui.designHeight + (isFirst ? FIRST_CELL_PADDING : 0);
    const { filledPercent, markerY } = getScoreProgress(totalScore, {
      previousScore: getRequiredScore(previousRow),
      neededScore: getRequiredScore(row),
      isFirst,
      isLast: row === HandbookData.maxRewardCfg,
    });
    ui.bar_progress.value = filledPercent;
    ui.comp_curr.visible = markerY !== null;
    if (markerY !== null) ui.comp_curr.y = markerY;
    M_HandbookBubble.of(ui.comp_curr).refresh(totalScore);
  }
  /** Shows the attributes that the reward adds to all heroes. */
  private showAttributes(): void {
    const { _ui: ui, _data: row } = this;
    const props = AttrData.transformProps(row.propsAdd);
    const values = Object.fromEntries(props.map(({ propType, propValue }) => [propType, propValue]));
    const attributes = createBonusRows(values, /* bright */ this.isClaimed);
    [ui.attr_atk, ui.attr_hp].forEach((cell, i) => {
      cell.visible = i < attributes.length;
      if (cell.visible) CC_AttrNum3.of(cell).refresh(attributes[i]);
      CC_AttrNum3.of(cell).bgBarVisible = false;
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
