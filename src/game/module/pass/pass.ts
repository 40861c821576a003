import { type BonusItem, BonusWrapper } from '../../../base/bonus';
import { DateUtil } from '../../../base/dateUtil';
import type { AppEvent } from '../../../base/events';
import { FeatureId } from '../../../data/features';
import { ProductKind } from '../../../data/products';
import type { PassRewardRow } from '../../../data/rows';
import { PayData } from '../../../data/shopData';
import { splitList } from '../../../data/tables';
import { SystemPanels } from '../../../framework/panels/systemPanels';
import { CC_ItemB } from '../../comp/common/items';
import { ComponentCntlr, registerComponents, withCntlr } from '../../comp/componentCntlr';
import { createVirtualList } from '../../comp/virtualList';
import { GameCntlr } from '../../registry/gameCntlr';
import { screenModule } from '../../registry/screenModule';
import { serviceOf } from '../../registry/serviceMgr';
import { type PermitsInfo, PermitsRewardState } from '../../services/offers/permitsService';
import {
  PhysicalPermitsBinder,
  PhysicalPermitsItem,
  PhysicalPermitsItemB,
  PhysicalPermitsMain,
} from '../../ui/PhysicalPermits';
import { setButtonAvailable } from '../../utils/buttonState';
import type { CL_ListComp } from '../../utils/clListComp';
import { itemUrl } from '../../utils/itemUrl';
import { showPayButton } from '../../utils/price';
import { setOneSecondTimer, splitDuration } from '../../utils/timers';
import { showToast } from '../../utils/toasts';

/** Position of the button that claims everything, next to the buy buttons and alone. */
const CLAIM_ALL_X = { nextToBuyButtons: 43, alone: 240 };
const passService = () => serviceOf('PermitsService');

export const findTrackProduct = (track: number) => PayData.getOneProductCfg(ProductKind.pass, track);
/** Returns the rewards of a level on one of the three tracks. The table stores them as `text|rewards`. */
export function parseTrackRewards(row: PassRewardRow, track: number): BonusItem[] {
  const column = [row.freeReward, row.lowReward, row.highReward][track];
  return BonusWrapper.parseOrEmpty(column?.split('|')[1]).getAllBonuses();
}

const CELL_STATES: Record<number, PhysicalPermitsItemB['ctrl']['selectedState']> = {
  [PermitsRewardState.Lock]: 'locked',
  [PermitsRewardState.Unlock]: 'unlocked',
  [PermitsRewardState.CanGet]: 'unlocked',
  [PermitsRewardState.Getted]: 'claimed',
};

/** A reward on a track, with its `PermitsRewardState`. */
interface TrackReward {
  groupId: number;
  item: BonusItem;
  state: number;
}
/** A cell with a reward. A tap on a claimable one claims all rewards of the pass. */
class RewardCntlr extends ComponentCntlr<PhysicalPermitsItemB, TrackReward> {
  protected override onInited(): void {
    this._ui.onClick(() => {
      if (this._data?.state === PermitsRewardState.CanGet)
        passService().passportTakeReward(this._data.groupId);
    });
  }
  protected override onRefresh(): void {
    const { item, state } = this._data;
    const isClaimable = state === PermitsRewardState.CanGet;
    const cell = CC_ItemB.of(this._ui.sp_item);
    cell.setBonusItem(item);
    cell.hasClick = !isClaimable;
    this._ui.red.visible = isClaimable;
    this._ui.ctrl.selectedState = CELL_STATES[state];
  }
}
class M_PhysicalPermitsItemB extends withCntlr(PhysicalPermitsItemB, RewardCntlr) {}

/** The rewards of a level, one cell or list for each track. */
class LevelCntlr extends ComponentCntlr<PhysicalPermitsItem, PassRewardRow> {
  info!: PermitsInfo;
  private _trackLists: CL_ListComp<TrackReward, M_PhysicalPermitsItemB>[] = [];

  protected override onInited(): void {
    this._trackLists = [this._ui.list1, this._ui.list2].map((list) =>
      createVirtualList(list, M_PhysicalPermitsItemB),
    );
  }
  protected override onRefresh(): void {
    const row = this._data;
    const { activityCfgs, rewardState, groupId, level } = this.info;
    this._ui.lb_level.text = String(row.level);
    const isReached = level >= row.level;
    this._ui.img_bg.icon = itemUrl(isReached ? 'PhysicalPermits/DiBan01' : 'PhysicalPermits/DiBan02');
    const [freeCells, ...paidCells] = activityCfgs.map(({ id }, track) =>
      parseTrackRewards(row, track).map(
        (item): TrackReward => ({ groupId, item, state: rewardState[id][row.level] }),
      ),
    );
    // The free track has a single reward per level.
    if (freeCells?.[0]) M_PhysicalPermitsItemB.of(this._ui.sp_item).refresh(freeCells[0]);
    for (const [i, list] of this._trackLists.entries()) list.refresh(paidCells[i]);
  }
}
class M_PhysicalPermitsItem extends withCntlr(PhysicalPermitsItem, LevelCntlr) {}

/** The monthly pass, also called permit or energy passport. Each level has rewards on three tracks. */
export class PhysicalPermitsCntlr extends GameCntlr<PhysicalPermitsMain> {
  private _levelList!: CL_ListComp<PassRewardRow, M_PhysicalPermitsItem>;
  private _passInfo!: PermitsInfo;
  private _endTime = 0;

  constructor() {
    super(PhysicalPermitsMain);
  }
  protected override hasMask(): boolean {
    return false;
  }
  protected override onBindGCompents(): void {
    PhysicalPermitsBinder.bindAll();
    registerComponents(M_PhysicalPermitsItem, M_PhysicalPermitsItemB);
  }
  protected override onBuildComplete(): void {
    const { ui } = this;
    this._levelList = createVirtualList(ui.list, (row: PassRewardRow, cell: M_PhysicalPermitsItem) => {
      cell.cntlr.info = this._passInfo;
      cell.cntlr.refresh(row);
    });
    for (const [i, { money, coins }] of this.buyButtons.entries())
      for (const button of [money, coins]) button.onClick(() => this.buy(i + 1)); // Track 0 is free.
    ui.btn_onekey.onClick(() => {
      const { red: hasClaimableReward, groupId } = this._passInfo;
      if (hasClaimableReward) passService().passportTakeReward(groupId);
      else showToast('没有可领取的奖励');
    });
    ui.btn_reset.onClick(this.onReset, this);
  }
  /** Buy buttons of the two paid tracks, each for money and for coins of the platform. */
  private get buyButtons() {
    const { btn_1, btn_1Douyin, btn_2, btn_2Douyin } = this.ui;
    return [
      { money: btn_1, coins: btn_1Douyin },
      { money: btn_2, coins: btn_2Douyin },
    ];
  }
  protected override onShow(): void {
    this.refreshView();
    const index = this._passInfo.rewardCfgs.findIndex(({ level }) => level >= this._passInfo.level);
    if (index > 0) this._levelList.scrollTo(index);
    setOneSecondTimer(this, 'on');
  }
  protected override onHide(): void {
    setOneSecondTimer(this, 'off');
  }
  refreshView(): void {
    const info = passService().getGroupInfo(passService().getGroup(FeatureId.PhysicalPermits) ?? 0);
    if (!info) return;
    this._passInfo = info;
    this._endTime = passService().refreshTimes;
    const { ui } = this;
    ui.lb_level.text = String(info.level);
    ui.btn_reset.visible = info.freeComplete;
    ui.lb_desc.text = this.description;
    ui.bar.max = info.maxvalue;
    ui.bar.value = Math.min(info.currvalue, info.maxvalue);
    for (const [i, buttons] of this.buyButtons.entries()) {
      // Track 0 is free. Tracks that the pass doesn't have get no buttons.
      const isOwned = info.activityState[info.activityCfgs[i + 1]?.id] ?? true;
      showPayButton(buttons, !isOwned);
    }
    setButtonAvailable(ui.btn_onekey, info.red);
    // Without buttons for tracks, the button is centred.
    ui.btn_onekey.x = Object.values(info.activityState).every(Boolean)
      ? CLAIM_ALL_X.alone
      : CLAIM_ALL_X.nextToBuyButtons;
    this._levelList.refresh([...info.rewardCfgs]);
    this.onSecond();
  }
  /** The column `des` has two texts, of which the second one is for the highest level. */
  private get description(): string {
    const [text, maxLevelText] = splitList(this._passInfo.basicCfg.des);
    return this._passInfo.isMax ? maxLevelText : text;
  }
  onSecond(): void {
    const remainingMs = this._endTime - DateUtil.getServerTimeInMs();
    const { days, hours, minutes, seconds } = splitDuration(remainingMs);
    this.ui.lb_time.text = `活动时间：${days ? `${days}天` : ''}${hours}小时${minutes}分钟${seconds}秒`;
    if (remainingMs <= 0) this.refreshView();
  }
  onPaid({ data }: AppEvent<{ billId: number }>): void {
    if (this._passInfo.activityCfgs.some(({ id }) => findTrackProduct(id)?.id === data.billId))
      this.refreshView();
  }

  /** Opens the dialog that sells a track. */
  private buy(track: number): void {
    if (this._passInfo.activityCfgs[track]?.shopProductID > 0)
      this.openModule(FeatureId.PhysicalPermitsBuy, { ...this._passInfo, selectTypeIndex: track });
  }
  /** Restarts the pass, so that its rewards can be gained again. Allowed a few times per month. */
  private onReset(): void {
    const { canReset, sevData, basicCfg, red: hasClaimableReward, activityState, groupId } = this._passInfo;
    if (!canReset) {
      const isUsedUp = (sevData.resetCount ?? 0) >= basicCfg.resetTimes;
      showToast(isUsedUp ? '本月已无重置次数' : this.description);
      return;
    }
    if (hasClaimableReward) {
      showToast('还有未领取的奖励');
      return;
    }
    const reset = (): void =>
      passService().passportReset(groupId, (result) => {
        if (result === 0) showToast('重置成功');
      });
    const ownsAllTracks = Object.values(activityState).every(Boolean);
    if (ownsAllTracks) reset();
    else SystemPanels.showConfirmPanel('当前有未购买的通行证，是否确认重置进度', reset);
  }
}
export const PhysicalPermitsModule = screenModule(PhysicalPermitsCntlr, [
  ['PermitsService', 'PERMITS_UPDATA_INFO', 'refreshView'],
  ['BillService', 'BE_USER_PAY_SUCCESS', 'onPaid'],
]);
