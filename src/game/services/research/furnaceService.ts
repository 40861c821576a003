import { DateUtil } from '../../../base/dateUtil';
import { EnterFrameDispatcher } from '../../../base/enterFrameDispatcher';
import type { IFrameListener } from '../../../base/frameListener';
import type { CellType, FeatureId } from '../../../base/ids';
import { type AttrSums, researchSums } from '../../../data/bonuses';
import { Research, ResearchLevels } from '../../../data/cells';
import { ModuleId } from '../../../data/features';
import { Item } from '../../../data/items';
import { EffectKind, ResearchBranch } from '../../../data/research';
import { rowsOf } from '../../../data/tables';
import { ProtoSendHelper } from '../../../projectCore/net/sendHelpers';
import { afterCodeLoaded } from '../../framework/deferredCode';
import { getUserGenData, serviceOf } from '../../framework/serviceMgr';
import { showPlainTip } from '../../utils/tips';
import { FeatureService, onDataChange, onDone, onSuccess, type ResultCallback } from '../featureService';
import { buildResearch, type ResearchInfo, runningOf } from './researchInfo';

/** Items that research is paid with. */
const COST_ITEMS: number[] = [Item.sunIron, Item.moonSilver];
const CHECK_MS = 1000;
/** After a refusal, or without an answer, the server is asked again after this time. */
const RETRY_MS = 10_000;

/** Research in the smithy, in two branches: for the economy and for battles. Each does one research at a time. */
export class FurnaceService extends FeatureService implements IFrameListener {
  declare readonly fires: FeatureService['fires'] & {
    FE_INFO_UPDATE: null;
    FE_RESEARCH_FINISHED: ResearchInfo;
    // No listeners so far: for screens that tell what research adds.
    FURNACE_ATTR_COMP: null;
  };
  /** The research that is chosen on the screen, by branch. */
  readonly selectedResearchMap: Record<number, ResearchInfo | undefined> = {};
  private _list: ResearchInfo[] = [];
  private readonly _askedAt: Record<number, number> = {};

  override getModuleId(): FeatureId {
    return ModuleId.FurnaceBattle;
  }
  override getGenDataType(): CellType {
    return Research.type;
  }
  protected override initOKEnd(): void {
    super.initOKEnd();
    this._list = buildResearch(rowsOf('forgeSetting'));
    onDataChange((type) => {
      if (type !== Research.type && type !== ResearchLevels.type) return;
      this.fire('FURNACE_ATTR_COMP');
      this.fire('FE_INFO_UPDATE');
    });
    serviceOf('BasicItemService').on('ME_MATERIAL_UPDATE', ({ data }) => {
      if (COST_ITEMS.includes(data.id)) this.fire('FE_INFO_UPDATE');
    });
    // Research that has ended while the player was away is told by a screen, so this waits for the code of screens.
    afterCodeLoaded(() => EnterFrameDispatcher.instance.addTimeListener(this, CHECK_MS));
  }

  /** Called every second. Tells the server when a research has come to its end. */
  onEnterFrame(): void {
    const now = DateUtil.getServerTimeInMs();
    for (const branch of this.endedBranches) {
      if (now - (this._askedAt[branch] ?? 0) < RETRY_MS) continue;
      this._askedAt[branch] = now;
      const { research } = runningOf(branch);
      this.forgeUpgradeEnd(() => this.fire('FE_RESEARCH_FINISHED', this.getResearchByType(research)!));
    }
  }
  private get endedBranches(): number[] {
    return Object.values(ResearchBranch).filter((branch) => {
      const { research, finishTime } = runningOf(branch);
      return research !== -1 && finishTime !== 0 && finishTime <= DateUtil.getServerTimeInMs();
    });
  }
  /** Whether a research has ended and the player will be told of it soon. */
  get hasEndedResearch(): boolean {
    return this.endedBranches.length > 0;
  }
  forgeUpgradeEnd(callback: ResultCallback = null): void {
    ProtoSendHelper.instance.ForgeUpgradeEnd(onDone('ForgeUpgradeEnd error', callback));
  }

  get todayWatchedAds(): number {
    return this.read(Research.ads);
  }
  getAllResearchList(): ResearchInfo[] {
    return [...this._list];
  }
  getResearchByType(id: number): ResearchInfo | undefined {
    return this._list.find(({ type }) => type === id);
  }
  getCurrentResearch(branch: number): ResearchInfo | undefined {
    return this._list.find((info) => info.branch === branch && info.isInResearch);
  }
  getServerResearchTime(branch: number): number {
    return runningOf(branch).finishTime;
  }
  hasUpgradableResearch(branch: number): boolean {
    return (
      !this.getCurrentResearch(branch) &&
      this._list.some((info) => info.branch === branch && info.isUpgradable)
    );
  }

  upgradeResearch(id: number, callback: ResultCallback = null): void {
    ProtoSendHelper.instance.ForgeUpgradeTechnology(id, onDone('upgradeResearch error', callback));
  }
  private speedUp(branch: number, withMoney: number, callback: ResultCallback): void {
    const running = this.getCurrentResearch(branch);
    if (!running) {
      showPlainTip('锻造完成');
      callback?.(0);
      return;
    }
    ProtoSendHelper.instance.ForgeUpgradeSpeedUp(
      withMoney,
      branch,
      onSuccess('FurnaceSpeedUp error', () => {
        if (!this.getCurrentResearch(branch)) this.fire('FE_RESEARCH_FINISHED', running);
        callback?.(0);
      }),
    );
  }
  speedUpResearch(branch: number, callback: ResultCallback = null): void {
    this.speedUp(branch, 1, callback);
  }
  speedUpResearchByAds(branch: number, callback: ResultCallback = null): void {
    this.speedUp(branch, 0, callback);
  }

  // Unused so far: for screens that tell what research adds, or begin with the one that needs no
  // other.
  /** All that research adds to a career, to a kind of unit, or to the economy. */
  getAttrAddValueMap(kind: number, target = 0): AttrSums {
    return researchSums(getUserGenData(), kind, target);
  }
  getAttrAddValue(id: number, target = 0, kind: number = EffectKind.economy): number {
    return this.getAttrAddValueMap(kind, target)[id] ?? 0;
  }
  getRootResearchList(): ResearchInfo[] {
    return this._list.filter(({ prerequisites }) => prerequisites.length === 0);
  }
}
