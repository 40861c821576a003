import { DateUtil } from '../../../base/dateUtil';
import { EnterFrameDispatcher } from '../../../base/enterFrameDispatcher';
import type { IFrameListener } from '../../../base/frameListener';
import { getTimer } from '../../../base/getTimer';
import type { StoredValueType } from '../../../base/ids';
import { type BonusSums, getResearchBonuses } from '../../../data/bonuses';
import { FeatureId } from '../../../data/features';
import { Item } from '../../../data/items';
import { ResearchBranch, ResearchTarget } from '../../../data/research';
import { Research, ResearchLevels } from '../../../data/storedValues';
import { rowsOf } from '../../../data/tables';
import { ProtoSendHelper } from '../../../projectCore/net/sendHelpers';
import { runAfterDeferredCode } from '../../registry/deferredCode';
import { getUserGenData, serviceOf } from '../../registry/serviceMgr';
import { showPlainToast } from '../../utils/toasts';
import { createSuccessHandler, FeatureService, onDataChange, type ResultCallback } from '../featureService';
import { buildResearch, getRunningResearch, NO_RESEARCH, type ResearchInfo } from './researchInfo';

/** Items that pay for research. */
const COST_ITEMS: number[] = [Item.sunIron, Item.moonSilver];
const CHECK_INTERVAL_MS = 1000;
/** Minimum interval of requests to finish the same research. */
const FINISH_COOLDOWN_MS = 10_000;

/**
 * Research in the smithy, also called furnace or forge. It has two branches, economy and battle, which run one research
 * at a time each.
 */
export class FurnaceService extends FeatureService implements IFrameListener {
  declare readonly eventTypes: FeatureService['eventTypes'] & {
    FE_INFO_UPDATE: null;
    RESEARCH_FINISHED: ResearchInfo;
    // No listeners so far: for screens that show the bonuses of research.
    /** Fired when the bonuses of research must be computed again. */
    FURNACE_ATTR_COMP: null;
  };
  /** Research selected on the screen, by branch. */
  readonly selectedResearchMap: Record<number, ResearchInfo | undefined> = {};
  private _researches: ResearchInfo[] = [];
  /** Value of `getTimer` at the last request to finish research. */
  private _requestTime = Number.NEGATIVE_INFINITY;

  override getModuleId(): FeatureId {
    return FeatureId.FurnaceBattle;
  }
  override getGenDataType(): StoredValueType {
    return Research.type;
  }
  protected override initOKEnd(): void {
    super.initOKEnd();
    this._researches = buildResearch(rowsOf('forgeSetting'));
    onDataChange((type, id) => {
      if (type !== Research.type && type !== ResearchLevels.type) return;
      this.fire('FURNACE_ATTR_COMP');
      this.fire('FE_INFO_UPDATE');
      if (type === ResearchLevels.type) this.onLevelRaised(id);
    });
    serviceOf('BasicItemService').on('ME_MATERIAL_UPDATE', ({ data }) => {
      if (COST_ITEMS.includes(data.id)) this.fire('FE_INFO_UPDATE');
    });
    // A screen announces research that finished while the player was away, so this waits for the screen's code.
    runAfterDeferredCode(() => EnterFrameDispatcher.instance.addTimeListener(this, CHECK_INTERVAL_MS));
  }

  private onLevelRaised(id: number): void {
    // The server raises the level before it clears the running research. Research that no longer runs has ended on
    // another device, which has announced it.
    const isRunning = Object.values(ResearchBranch).some(
      (branch) => getRunningResearch(branch).research === id,
    );
    if (!isRunning) return;
    this.fire('RESEARCH_FINISHED', this.getResearchByType(id)!);
    // The next research may be due before the cooldown ends.
    this._requestTime = Number.NEGATIVE_INFINITY;
  }

  /** Called every second. Reports finished research to the server. */
  onEnterFrame(): void {
    if (!this.hasEndedResearch || getTimer() - this._requestTime < FINISH_COOLDOWN_MS) return;
    this._requestTime = getTimer();
    this.forgeUpgradeEnd();
  }
  /** True if the time of a research is over. It is announced when the server has raised its level. */
  get hasEndedResearch(): boolean {
    const now = DateUtil.getServerTimeInMs();
    return Object.values(ResearchBranch).some((branch) => {
      const { research, finishTime } = getRunningResearch(branch);
      return research !== NO_RESEARCH && finishTime !== 0 && finishTime <= now;
    });
  }
  /** Requests the level-ups of all research whose time is over, in both branches. */
  forgeUpgradeEnd(callback: ResultCallback = null): void {
    ProtoSendHelper.instance.ForgeUpgradeEnd(createSuccessHandler('ForgeUpgradeEnd error', callback));
  }

  get todayWatchedAds(): number {
    return this.read(Research.watchedAdCount);
  }
  getAllResearchList(): ResearchInfo[] {
    return [...this._researches];
  }
  getResearchByType(id: number): ResearchInfo | undefined {
    return this._researches.find(({ type }) => type === id);
  }
  getCurrentResearch(branch: number): ResearchInfo | undefined {
    return this._researches.find((info) => info.branch === branch && info.isInResearch);
  }
  /** Returns the time at which the running research of a branch ends. */
  getServerResearchTime(branch: number): number {
    return getRunningResearch(branch).finishTime;
  }
  hasUpgradableResearch(branch: number): boolean {
    return (
      !this.getCurrentResearch(branch) &&
      this._researches.some((info) => info.branch === branch && info.isUpgradable)
    );
  }

  upgradeResearch(id: number, callback: ResultCallback = null): void {
    ProtoSendHelper.instance.ForgeUpgradeTechnology(
      id,
      createSuccessHandler('upgradeResearch error', callback),
    );
  }
  /** Shortens the running research. `forPayment` is 1 for a payment, 0 for a rewarded ad. */
  private speedUp(branch: number, forPayment: number, callback: ResultCallback): void {
    if (!this.getCurrentResearch(branch)) {
      showPlainToast('锻造完成');
      callback?.(0);
      return;
    }
    ProtoSendHelper.instance.ForgeUpgradeSpeedUp(
      forPayment,
      branch,
      createSuccessHandler('FurnaceSpeedUp error', callback),
    );
  }
  speedUpResearch(branch: number, callback: ResultCallback = null): void {
    this.speedUp(branch, /* forPayment */ 1, callback);
  }
  speedUpResearchByAds(branch: number, callback: ResultCallback = null): void {
    this.speedUp(branch, /* forPayment */ 0, callback);
  }

  // All below is unused so far, meant for screens that show the bonuses of research, or start at the roots of the tree.
  /** Returns the bonuses of all research for a career, a unit type, or the economy. */
  getAttrAddValueMap(kind: number, target = 0): BonusSums {
    return getResearchBonuses(getUserGenData(), kind, target);
  }
  getAttrAddValue(id: number, target = 0, kind: number = ResearchTarget.economy): number {
    return this.getAttrAddValueMap(kind, target)[id] ?? 0;
  }
  getRootResearchList(): ResearchInfo[] {
    return this._researches.filter(({ prerequisites }) => prerequisites.length === 0);
  }
}
