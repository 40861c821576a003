// The window that tells how likely each draw is.

import { BonusItem } from '../../../base/bonus';
import { LotteryData, LotteryType } from '../../../data/featureData';
import type { RecruitLibraryRow } from '../../../data/rows';
import { CompCntlr, withCntlr } from '../../comp/compCntlr';
import { PopupCntlr } from '../../comp/popup';
import { recordList } from '../../comp/recordList';
import { rewardList } from '../../comp/rewardList';
import { screenModule } from '../../framework/screenModule';
import {
  LotteryProbabilityBinder,
  LotteryProbabilityItem,
  LotteryProbabilityMain,
} from '../../ui/LotteryProbability';
import type { CL_ListComp } from '../../utils/clListComp';
import { itemUrl } from '../../utils/itemUrl';

const LINE = { cells: 5, height: 108, foot: 10 };
const PLAIN_HEIGHT = 67;

/** The words "within so many draws you get …", with both in colour. */
const guaranteeText = (draws: number, color: string, what: string): string =>
  `[color=#c2410c]${draws}[/color]次内必出[color=${color}]${what}[/color]`;
const GUARANTEES: Record<number, [string, string]> = {
  [LotteryType.Normal]: [guaranteeText(10, '#7438d8', '史诗英雄'), guaranteeText(50, '#c2410c', '传说英雄')],
  [LotteryType.Treasure]: [
    guaranteeText(10, '#2f6fe0', '稀有宝石'),
    guaranteeText(50, '#7438d8', '史诗宝石'),
  ],
};

class PoolCntlr extends CompCntlr<LotteryProbabilityItem, RecruitLibraryRow> {
  private _heroes!: ReturnType<typeof rewardList>;

  protected override onInited(): void {
    this._heroes = rewardList(this._ui.list);
  }
  protected override onRefresh(): void {
    const ui = this._ui;
    const { recruitID, qualityLibraryID, showPercent } = this._data;
    ui.img_q.icon = itemUrl(`LotteryProbability/q${recruitID}_${qualityLibraryID}`);
    ui.lb_prob.text = showPercent;
    ui.cntr_type.selectedIndex = recruitID - 1;
    const heroes =
      recruitID === LotteryType.Normal
        ? LotteryData.getCardCfg(recruitID, qualityLibraryID).flatMap(
            ({ itemId }) => BonusItem.parseFromString(itemId) ?? [],
          )
        : [];
    const height = Math.ceil(heroes.length / LINE.cells) * LINE.height;
    ui.list.height = height;
    this._heroes.refresh(heroes);
    ui.height = height > 0 ? ui.list.y + height * ui.list.scaleY + LINE.foot : PLAIN_HEIGHT;
  }
}
class M_LotteryProbabilityItem extends withCntlr(LotteryProbabilityItem, PoolCntlr) {}

export class LotteryProbabilityCntlr extends PopupCntlr<LotteryProbabilityMain, number> {
  private _pools!: CL_ListComp<RecruitLibraryRow, M_LotteryProbabilityItem>;

  constructor() {
    super(LotteryProbabilityMain, {
      binder: LotteryProbabilityBinder,
      logic: [M_LotteryProbabilityItem],
      inLayer: true,
    });
  }
  protected override onBuildComplete(): void {
    super.onBuildComplete();
    this._pools = recordList(this.ui.list, M_LotteryProbabilityItem, false);
  }
  protected override onShow(): void {
    const type = this._data;
    [this.ui.txt1.text, this.ui.txt2.text] = GUARANTEES[type] ?? GUARANTEES[LotteryType.Treasure];
    this._pools.refresh(LotteryData.getQualityCfg(type));
  }
}
export const LotteryProbabilityModule = screenModule(LotteryProbabilityCntlr);
