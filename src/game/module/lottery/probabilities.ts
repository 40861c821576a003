import { BonusItem } from '../../../base/bonus';
import { LotteryData, LotteryType } from '../../../data/featureData';
import type { LootTableRow } from '../../../data/rows';
import { ComponentCntlr, withCntlr } from '../../comp/componentCntlr';
import { PopupCntlr } from '../../comp/popup';
import { createRewardList, type RewardList } from '../../comp/rewardList';
import { createNonVirtualList } from '../../comp/virtualList';
import { screenModule } from '../../registry/screenModule';
import {
  LotteryProbabilityBinder,
  LotteryProbabilityItem,
  LotteryProbabilityMain,
} from '../../ui/LotteryProbability';
import type { CL_ListComp } from '../../utils/clListComp';
import { itemUrl } from '../../utils/itemUrl';

const HEROES_PER_ROW = 5;
const ROW_HEIGHT_PX = 108;
/** Space below the list of heroes. */
const BOTTOM_MARGIN_PX = 10;
const HEIGHT_WITHOUT_LIST = 67;

/** Returns the text "guaranteed within N draws: …" with coloured values. */
const formatGuarantee = (draws: number, color: string, reward: string): string =>
  `[color=#c2410c]${draws}[/color]次内必出[color=${color}]${reward}[/color]`;
/** Texts about the guaranteed qualities, by type of draw. */
const GUARANTEES: Record<number, [string, string]> = {
  [LotteryType.Normal]: [
    formatGuarantee(10, '#7438d8', '史诗英雄'),
    formatGuarantee(50, '#c2410c', '传说英雄'),
  ],
  [LotteryType.Treasure]: [
    formatGuarantee(10, '#2f6fe0', '稀有宝石'),
    formatGuarantee(50, '#7438d8', '史诗宝石'),
  ],
};

/** Returns the heroes of a quality. Draws for gems have none. */
const getHeroes = ({ recruitID, qualityLibraryID }: LootTableRow): BonusItem[] =>
  recruitID === LotteryType.Normal
    ? LotteryData.getCardCfg(recruitID, qualityLibraryID)
        .map(({ itemId }) => BonusItem.parseFromString(itemId))
        .filter((hero) => hero !== null)
    : [];

/** A quality with its probability, and its heroes. Gems aren't listed. */
class PoolCntlr extends ComponentCntlr<LotteryProbabilityItem, LootTableRow> {
  private _heroList!: RewardList;

  protected override onInited(): void {
    this._heroList = createRewardList(this._ui.list);
  }
  protected override onRefresh(): void {
    const ui = this._ui;
    const { recruitID, qualityLibraryID, showPercent } = this._data;
    ui.img_q.icon = itemUrl(`LotteryProbability/q${recruitID}_${qualityLibraryID}`);
    ui.lb_prob.text = showPercent;
    ui.cntr_type.selectedIndex = recruitID - 1; // Draw types start at 1.
    const heroes = getHeroes(this._data);
    const listHeight = Math.ceil(heroes.length / HEROES_PER_ROW) * ROW_HEIGHT_PX;
    const listBottom = ui.list.y + listHeight * ui.list.scaleY;
    ui.list.height = listHeight;
    this._heroList.refresh(heroes);
    ui.height = heroes.length > 0 ? listBottom + BOTTOM_MARGIN_PX : HEIGHT_WITHOUT_LIST;
  }
}
class M_LotteryProbabilityItem extends withCntlr(LotteryProbabilityItem, PoolCntlr) {}

/** The dialog with the probabilities of a draw. */
export class LotteryProbabilityCntlr extends PopupCntlr<LotteryProbabilityMain, number> {
  private _poolList!: CL_ListComp<LootTableRow, M_LotteryProbabilityItem>;

  constructor() {
    super(LotteryProbabilityMain, {
      binder: LotteryProbabilityBinder,
      logic: [M_LotteryProbabilityItem],
      ignoresTapsInOtherLayers: true,
    });
  }
  protected override onBuildComplete(): void {
    super.onBuildComplete();
    this._poolList = createNonVirtualList(this.ui.list, M_LotteryProbabilityItem);
  }
  protected override onShow(): void {
    const type = this._data;
    const [firstGuarantee, secondGuarantee] = GUARANTEES[type] ?? GUARANTEES[LotteryType.Treasure];
    this.ui.txt1.text = firstGuarantee;
    this.ui.txt2.text = secondGuarantee;
    this._poolList.refresh(LotteryData.getQualityCfg(type));
  }
}
export const LotteryProbabilityModule = screenModule(LotteryProbabilityCntlr);
