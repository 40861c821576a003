import { BonusItem, type BonusWrapper } from '../../../base/bonus';
import type { CellType, FeatureId } from '../../../base/ids';
import { type PoolCell, Pools } from '../../../data/cells';
import { LotteryData, LotteryType } from '../../../data/featureData';
import { ModuleId } from '../../../data/features';
import type { RecruitRow } from '../../../data/rows';
import { ProtoSendHelper } from '../../../projectCore/net/sendHelpers';
import { ServiceMgr, serviceOf } from '../../framework/serviceMgr';
import { PopupModuleMgr } from '../../popup/popupModuleMgr';
import { FeatureService, onReward, type RewardCallback } from '../featureService';
import { isModuleOpen } from '../moduleOpenService';

export interface LotteryInfo extends PoolCell {
  lotteryType: number;
  cfg: RecruitRow;
  itemCost1: BonusItem;
  itemCost10: BonusItem;
  moneyCost1: BonusItem;
  moneyCost10: BonusItem;
  itemCost1Enough: boolean;
  itemCost10Enough: boolean;
  moneyCost1Enough: boolean;
  moneyCost10Enough: boolean;
  /** How many draws are left today. */
  left: number;
  canAdLottery: boolean;
  canLottery: boolean;
}
const isEnough = ({ materialType, materialId, count }: BonusItem): boolean =>
  ServiceMgr.me.getMaterialCount(materialType, materialId) >= count;

/** The draws of heroes and of gems. */
export class LotteryService extends FeatureService {
  declare readonly fires: FeatureService['fires'] & { LOTTERY_INFO_UPGRADE: null };
  /** The heroes that the player had before the last draw. The others are shown as new. */
  ownerIds: number[] = [];
  /** The pool of the last draw. */
  lotteryType: number = LotteryType.Normal;
  /** The server hasn't answered the last draw yet. */
  isLottery = false;

  override getModuleId(): FeatureId {
    return ModuleId.Lottery;
  }
  override getGenDataType(): CellType {
    return Pools.type;
  }
  protected override onCellChanged(): void {
    this.fire('LOTTERY_INFO_UPGRADE');
  }

  getLotteryInfo(pool: number): LotteryInfo | null {
    const cfg = LotteryData.idlotteryConfig(pool);
    if (!cfg) return null;
    const cell = this.read(Pools.at(pool));
    const left = cfg.limitTimes - cell.drawCount;
    const item = (text: string): BonusItem => BonusItem.parseFromString(text)!;
    const [itemCost1, itemCost10] = [item(cfg.cost1), item(cfg.cost2)];
    const [moneyCost1, moneyCost10] = [item(cfg.price1), item(cfg.price2)];
    return {
      lotteryType: pool,
      ...cell,
      cfg,
      itemCost1,
      itemCost10,
      moneyCost1,
      moneyCost10,
      itemCost1Enough: isEnough(itemCost1),
      itemCost10Enough: isEnough(itemCost10),
      moneyCost1Enough: isEnough(moneyCost1),
      moneyCost10Enough: isEnough(moneyCost10),
      left,
      canAdLottery: left > 0 && cfg.adv > cell.freeDrawCount,
      canLottery: left > 0 && isEnough(itemCost1),
    };
  }
  private canDraw(pool: number): boolean {
    const info = this.getLotteryInfo(pool);
    return info !== null && (info.canAdLottery || info.canLottery);
  }
  get isShowRed(): boolean {
    return (
      this.canDraw(LotteryType.Normal) ||
      (isModuleOpen(ModuleId.LotteryTreasure) && this.canDraw(LotteryType.Treasure))
    );
  }

  /** Draws once or ten times. While a draw is on its way there is no other, from whichever screen. */
  lottery(
    pool: number,
    count: number,
    forAd: boolean,
    callback: ((reward: BonusWrapper) => void) | null = null,
  ): void {
    if (this.isLottery) return;
    this.isLottery = true;
    this.ownerIds = [...serviceOf('HeroService').ownedHeroMaterails];
    const done = onReward('Lottery error', (reward) => {
      this.lotteryType = pool;
      callback?.(reward);
    });
    ProtoSendHelper.instance.Lottery(pool, count, Number(forAd), (reply) => {
      this.isLottery = false;
      done(reply);
    });
  }
  /** Draws from the same pool again, for the screen that shows what was drawn. */
  lotteryAgain(count: number, callback: RewardCallback = null): void {
    this.lottery(this.lotteryType, count, false, (reward) => {
      callback?.(0, reward);
      PopupModuleMgr.me.showAnnouncement(ModuleId.LotteryShow, reward);
    });
  }
}
