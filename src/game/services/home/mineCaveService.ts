import { BonusWrapper } from '../../../base/bonus';
import { DateUtil } from '../../../base/dateUtil';
import type { CellType, FeatureId } from '../../../base/ids';
import { Mine, type MineCell } from '../../../data/cells';
import { pickaxeRefill } from '../../../data/economy';
import { ModuleId } from '../../../data/features';
import { Item } from '../../../data/items';
import { MaterialType } from '../../../data/materialType';
import { MineTool, VISIBLE_LINES } from '../../../data/mine';
import { ProtoSendHelper } from '../../../projectCore/net/sendHelpers';
import { GameModuleMgr } from '../../framework/gameModuleMgr';
import { getUserGenData, ServiceMgr } from '../../framework/serviceMgr';
import {
  FeatureService,
  onReward,
  onSuccess,
  payOptimistically,
  type ResultCallback,
  showAward,
} from '../featureService';

const FIRST_LINE = Mine.line(0).id;

const countPickaxes = (): number => ServiceMgr.me.getMaterialCount(MaterialType.ITEM, Item.pick);
/** The item that a blow with this tool uses up; empty when it is free, as for a chest that lies open. */
function priceOf(tool: number): string {
  const pick = countPickaxes() > 0 ? Item.pick : Item.sparePick;
  const item = { [MineTool.PICKAXE]: pick, [MineTool.MANIS]: Item.drill, [MineTool.BOMB]: Item.bomb }[tool];
  return item ? `${MaterialType.ITEM}:${item}:1` : '';
}

export class MineCaveGridInfo {
  readonly depth: number;
  readonly index: number;
  readonly configId: number;
  /** How many blows the cell still takes; 0 is a hole. */
  brokenNum: number;
  readonly reachable: boolean;

  constructor(
    cell: MineCell,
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
  /** Whether the other cell lies under the treasure that begins in this one. A treasure covers two by two cells. */
  isHit(other: MineCaveGridInfo): boolean {
    const lines = this.lineId - other.lineId;
    const places = other.index - this.index;
    return (lines === 0 || lines === 1) && (places === 0 || places === 1);
  }
}

/** The mine, in which the player digs for treasures. */
export class MineCaveService extends FeatureService {
  declare readonly fires: FeatureService['fires'] & {
    GEN_DATA_CHANGED: { type: number; id: number };
    /**
     * The player has got something: from a blow with this type of tool, or from a video. Without `popup` no window
     * tells it: ore is seen as it breaks out.
     */
    GAIN_REWARD: { reward: BonusWrapper; type?: number; popup: boolean };
    // No listeners so far: for an offer of new picks.
    PICKAXE_COUNT_OVER: null;
  };
  override getModuleId(): FeatureId {
    return ModuleId.MineCave;
  }
  override getGenDataType(): CellType {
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
  /** How many videos were watched today for each tool. */
  get adTimes(): readonly number[] {
    return this.read(Mine.ads);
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
  /** How many pickaxes come back by themselves, and how long each takes. */
  get picks() {
    return pickaxeRefill(getUserGenData(), DateUtil.getServerTimeInMs());
  }
  get pickaxeLimit(): number {
    return this.picks.limit;
  }
  getLineDataById(line: number): MineCaveGridInfo[] {
    return this.read(Mine.line(line - FIRST_LINE)).map((cell) => new MineCaveGridInfo(cell, line));
  }
  getGridsData(): Map<number, MineCaveGridInfo[]> {
    const lines = Array.from({ length: VISIBLE_LINES }, (_, i) => FIRST_LINE + i);
    return new Map(lines.map((line) => [line, this.getLineDataById(line)]));
  }

  /** Tells the mine's screen what was found. If the player has left it meanwhile, a window tells him. */
  private gain(find: MineCaveService['fires']['GAIN_REWARD']): void {
    if (GameModuleMgr.me.isOpen(ModuleId.MineCave)) this.fire('GAIN_REWARD', find);
    else if (find.reward.getAllBonuses().length > 0) showAward(find.reward);
  }
  /** Digs at a cell. Drills and bombs also open the chests that they hit. */
  reqMineBlock(
    tool: number,
    depth: number,
    index: number,
    callback: ResultCallback = null,
    opensBox = tool === MineTool.GAIN_BOX,
  ): void {
    ProtoSendHelper.instance.MineBlock(
      tool,
      depth,
      index,
      payOptimistically(priceOf(tool), ({ result, reward }) => {
        if (result === 0) {
          this.gain({ reward: BonusWrapper.parseFromString(reward, true), type: tool, popup: opensBox });
          if (tool === MineTool.PICKAXE && countPickaxes() === 0) this.fire('PICKAXE_COUNT_OVER');
        }
        callback?.(result);
      }),
    );
  }
  reqMineTakeAdReward(place: number): void {
    ProtoSendHelper.instance.MineTakeAdReward(
      place,
      onReward('MineTakeAdReward failed result:', (reward) => this.gain({ reward, popup: true })),
    );
  }
  /** Asks for the pickaxes that have come with time. */
  reqMineCheckAndRewardPickaxe(): void {
    ProtoSendHelper.instance.MineCheckAndRewardPickaxe(onSuccess('MineCheckAndRewardPickaxe failed result:'));
  }

  // Unused so far: for the wandering miner and what he sells.
  get shopIndex(): number {
    return this.read(Mine.shopIndex);
  }
}
