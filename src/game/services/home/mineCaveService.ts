import { BonusWrapper } from '../../../base/bonus';
import { DateUtil } from '../../../base/dateUtil';
import type { StoredValueType } from '../../../base/ids';
import { getPickaxeRefill } from '../../../data/economy';
import { FeatureId } from '../../../data/features';
import { Item } from '../../../data/items';
import { MaterialType } from '../../../data/materialType';
import { MineTool, VISIBLE_ROWS } from '../../../data/mine';
import { Mine, type MineCell } from '../../../data/storedValues';
import { ProtoSendHelper } from '../../../projectCore/net/sendHelpers';
import { GameModuleMgr } from '../../registry/gameModuleMgr';
import { getUserGenData, ServiceMgr } from '../../registry/serviceMgr';
import {
  createReplyHandler,
  createRewardHandler,
  FeatureService,
  type ResultCallback,
  showAward,
  withOptimisticPayment,
} from '../featureService';

/** ID of the topmost visible row. */
const FIRST_ROW_ID = Mine.row(0).id;

const countPickaxes = (): number => ServiceMgr.me.getMaterialCount(MaterialType.ITEM, Item.pickaxe);
/** Items that the tools consume. Other tools are free. */
const ITEM_BY_TOOL: Record<number, number | undefined> = {
  [MineTool.PICKAXE]: Item.pickaxe,
  [MineTool.MANIS]: Item.drill,
  [MineTool.BOMB]: Item.bomb,
};
/** Returns the cost of using a tool, or an empty text if it's free. Spare pickaxes are used after the normal ones. */
function getToolCost(tool: number): string {
  const needsSparePickaxe = tool === MineTool.PICKAXE && countPickaxes() <= 0;
  const itemId = needsSparePickaxe ? Item.sparePickaxe : ITEM_BY_TOOL[tool];
  return itemId ? `${MaterialType.ITEM}:${itemId}:1` : '';
}

/** A cell of the mine. */
export class MineCaveGridInfo {
  readonly depth: number;
  /** Column. */
  readonly index: number;
  /** Row of the table with the cell's contents. */
  readonly configId: number;
  /** Remaining hits until the cell breaks. 0 for a hole. */
  brokenNum: number;
  /** True if the cell is connected to the surface by holes. */
  readonly reachable: boolean;

  constructor(
    cell: MineCell,
    /** ID of the stored row. The visible rows are numbered from top to bottom. */
    readonly lineId: number,
  ) {
    this.depth = cell.depth;
    this.index = cell.index;
    this.configId = cell.configId;
    this.brokenNum = cell.brokenNum;
    this.reachable = cell.reachable;
  }
  clone(): MineCaveGridInfo {
    return new MineCaveGridInfo(this, this.lineId);
  }
  /** Returns whether the chest in this cell covers the other one. Chests cover 2 × 2 cells, from the lower left one. */
  isHit(other: MineCaveGridInfo): boolean {
    const rowsAbove = this.lineId - other.lineId;
    const columnsToTheRight = other.index - this.index;
    return (rowsAbove === 0 || rowsAbove === 1) && (columnsToTheRight === 0 || columnsToTheRight === 1);
  }
}

/** Manages the mine, where the player digs for ore and chests. The server stores the visible rows. */
export class MineCaveService extends FeatureService {
  declare readonly eventTypes: FeatureService['eventTypes'] & {
    GEN_DATA_CHANGED: { type: number; id: number };
    /**
     * Fired for rewards from digging, where `type` is the tool, and from rewarded ads. Without `popup` no dialog opens,
     * because the screen animates the ore.
     */
    GAIN_REWARD: { reward: BonusWrapper; type?: number; popup: boolean };
    // No listeners so far: for an offer of new pickaxes.
    PICKAXE_COUNT_OVER: null;
  };
  override getModuleId(): FeatureId {
    return FeatureId.MineCave;
  }
  override getGenDataType(): StoredValueType {
    return Mine.type;
  }
  protected override initOKEnd(): void {
    super.initOKEnd();
    getUserGenData().onGenDataChange(
      this.getGenDataType(),
      (type, id) => this.fire('GEN_DATA_CHANGED', { type, id }),
      this,
    );
  }
  /** Number of rewarded ads watched today, by tool. */
  get adTimes(): readonly number[] {
    return this.read(Mine.watchedAdCounts);
  }
  get depth(): number {
    return this.read(Mine.depth);
  }
  get pickaxeRecoverTime(): number {
    return this.read(Mine.recoverTime);
  }
  get shopAppearTime(): number {
    return this.read(Mine.shopTime);
  }
  /** Limit of the pickaxes that are restored automatically, and the time for each. */
  get pickaxeRefill() {
    return getPickaxeRefill(getUserGenData(), DateUtil.getServerTimeInMs());
  }
  get pickaxeLimit(): number {
    return this.pickaxeRefill.limit;
  }
  getLineDataById(row: number): MineCaveGridInfo[] {
    return this.read(Mine.row(row - FIRST_ROW_ID)).map((cell) => new MineCaveGridInfo(cell, row));
  }
  /** Returns the cells of all visible rows, by row ID. */
  getGridsData(): Map<number, MineCaveGridInfo[]> {
    const rows = Array.from({ length: VISIBLE_ROWS }, (_, i) => FIRST_ROW_ID + i);
    return new Map(rows.map((row) => [row, this.getLineDataById(row)]));
  }

  /** Notifies the mine's screen of a reward. Shows it in a dialog if the player has left the screen. */
  private showReward(rewardEvent: MineCaveService['eventTypes']['GAIN_REWARD']): void {
    if (GameModuleMgr.me.isOpen(FeatureId.MineCave)) this.fire('GAIN_REWARD', rewardEvent);
    else if (rewardEvent.reward.getAllBonuses().length > 0) showAward(rewardEvent.reward);
  }
  /** Digs at a cell. Drills and bombs also open the chests that they hit. */
  reqMineBlock(
    tool: number,
    depth: number,
    index: number,
    callback: ResultCallback = null,
    opensChest = tool === MineTool.GAIN_BOX,
  ): void {
    ProtoSendHelper.instance.MineBlock(
      tool,
      depth,
      index,
      withOptimisticPayment(getToolCost(tool), ({ result, reward }) => {
        if (result === 0) {
          this.showReward({ reward: BonusWrapper.parseOrEmpty(reward), type: tool, popup: opensChest });
          if (tool === MineTool.PICKAXE && countPickaxes() === 0) this.fire('PICKAXE_COUNT_OVER');
        }
        callback?.(result);
      }),
    );
  }
  reqMineTakeAdReward(toolIndex: number): void {
    ProtoSendHelper.instance.MineTakeAdReward(
      toolIndex,
      createRewardHandler('MineTakeAdReward failed result:', (_result, reward) =>
        this.showReward({ reward, popup: true }),
      ),
    );
  }
  /** Claims the pickaxes that were restored over time. */
  reqMineCheckAndRewardPickaxe(): void {
    ProtoSendHelper.instance.MineCheckAndRewardPickaxe(
      createReplyHandler('MineCheckAndRewardPickaxe failed result:'),
    );
  }

  // All below is unused so far, meant for a travelling merchant in the mine.
  get shopIndex(): number {
    return this.read(Mine.shopIndex);
  }
}
