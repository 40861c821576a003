import { DateUtil } from '../../../base/dateUtil';
import { EnterFrameDispatcher } from '../../../base/enterFrameDispatcher';
import type { IFrameListener } from '../../../base/frameListener';
import type { CellType, FeatureId } from '../../../base/ids';
import { Research, ResearchLevels } from '../../../data/cells';
import { ModuleId } from '../../../data/features';
import { Item } from '../../../data/items';
import { EffectKind, ResearchBranch } from '../../../data/research';
import { partsOf, rowsOf } from '../../../data/tables';
import { ProtoSendHelper } from '../../../projectCore/net/sendHelpers';
import { withAllCode } from '../../framework/lateCode';
import { serviceOf } from '../../framework/serviceMgr';
import { plainTip } from '../../utils/tips';
import { answer, type Done, doneAnswer, FeatureService, fromData, onDataChange } from '../featureService';
import { buildResearch, type ResearchInfo, runningOf } from './researchInfo';

type Sums = Record<number, number>;
interface Effects {
  economy: Sums;
  /** What research adds to heroes by their career, and to units by their kind. */
  heroes: Record<number, Sums>;
  units: Record<number, Sums>;
}
/** Items that research is paid with. */
const COSTS: number[] = [Item.sunIron, Item.moonSilver];
const CHECK_MS = 1000;
/** After a refusal, or without an answer, the server is asked again after this time. */
const ASK_AGAIN_MS = 10_000;

/** Research in the smithy, in two branches: for the economy and for battles. Each does one research at a time. */
export class FurnaceService extends FeatureService implements IFrameListener {
  declare readonly fires: FeatureService['fires'] & {
    FE_INFO_UPDATE: null;
    FURNACE_ATTR_COMP: null;
    FE_RESEARCH_FINISHED: ResearchInfo;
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
      if (COSTS.includes(data.id)) this.fire('FE_INFO_UPDATE');
    });
    // Research that has ended while the player was away is told by a screen, so this waits for the code of screens.
    withAllCode(() => EnterFrameDispatcher.instance.addTimeListener(this, CHECK_MS));
  }

  /** Called every second. Tells the server when a research has come to its end. */
  onEnterFrame(): void {
    const now = DateUtil.getServerTimeInMs();
    for (const branch of this.endedBranches) {
      if (now - (this._askedAt[branch] ?? 0) < ASK_AGAIN_MS) continue;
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
  forgeUpgradeEnd(callback: Done = null): void {
    ProtoSendHelper.instance.ForgeUpgradeEnd(doneAnswer('ForgeUpgradeEnd error', callback));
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

  private readonly _effects = fromData((): Effects => {
    const effects: Effects = { economy: {}, heroes: {}, units: {} };
    const add = (sums: Sums, [id, value]: [number, number]): void => {
      sums[id] = (sums[id] ?? 0) + value;
    };
    const targets: Record<string, Record<number, Sums>> = {
      [EffectKind.heroes]: effects.heroes,
      [EffectKind.units]: effects.units,
    };
    for (const { branch, cfg, currAddEconomyArr, currAddFightArr } of this._list) {
      if (branch === ResearchBranch.economy) {
        if (currAddEconomyArr) add(effects.economy, currAddEconomyArr);
      } else if (currAddFightArr) {
        for (const kind of partsOf(cfg.targetType, ','))
          for (const id of partsOf(cfg.targetId, ',').map(Number))
            add((targets[kind][id] ??= {}), currAddFightArr);
      }
    }
    return effects;
  });
  /** All that research adds to a career, to a kind of unit, or to the economy. */
  getAttrAddValueMap(kind: number, target = 0): Sums {
    if (kind === EffectKind.economy) return this._effects().economy;
    return (kind === EffectKind.heroes ? this._effects().heroes : this._effects().units)[target] ?? {};
  }
  getAttrAddValue(id: number, target = 0, kind: number = EffectKind.economy): number {
    return this.getAttrAddValueMap(kind, target)[id] ?? 0;
  }

  upgradeResearch(id: number, callback: Done = null): void {
    ProtoSendHelper.instance.ForgeUpgradeTechnology(id, doneAnswer('upgradeResearch error', callback));
  }
  private speedUp(branch: number, withMoney: number, callback: Done): void {
    const running = this.getCurrentResearch(branch);
    if (!running) {
      plainTip('锻造完成');
      callback?.(0);
      return;
    }
    ProtoSendHelper.instance.ForgeUpgradeSpeedUp(
      withMoney,
      branch,
      answer('FurnaceSpeedUp error', () => {
        if (!this.getCurrentResearch(branch)) this.fire('FE_RESEARCH_FINISHED', running);
        callback?.(0);
      }),
    );
  }
  speedUpResearch(branch: number, callback: Done = null): void {
    this.speedUp(branch, 1, callback);
  }
  speedUpResearchByAds(branch: number, callback: Done = null): void {
    this.speedUp(branch, 0, callback);
  }

  // Nothing in the game uses this yet: for screens that begin with the research that needs no other.
  getRootResearchList(): ResearchInfo[] {
    return this._list.filter(({ prerequisites }) => prerequisites.length === 0);
  }
}
