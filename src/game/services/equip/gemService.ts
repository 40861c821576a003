import { GemData, GemOperation, MAX_MERGE_QUALITY } from '../../../data/equipData';
import { FeatureId } from '../../../data/features';
import { MaterialType } from '../../../data/materialType';
import type { GemItemRow, GemRow } from '../../../data/rows';
import { Gems } from '../../../data/storedValues';
import type { MaterialServiceBase } from '../../../framework/services/materialServiceBase';
import { ProtoSendHelper } from '../../../projectCore/net/sendHelpers';
import { GameModuleMgr } from '../../registry/gameModuleMgr';
import { serviceOf } from '../../registry/serviceMgr';
import { ImagePathUtils } from '../../utils/imagePathUtils';
import { oncePerFrame } from '../../utils/timers';
import {
  createReplyHandler,
  createRewardHandler,
  createSuccessHandler,
  type ResultCallback,
  type RewardCallback,
  showAward,
} from '../featureService';
import { type ItemConfig, PREVIEW_ID, UniqueItemService } from '../material/uniqueItemService';
import { type GemMaterial, UserGemMaterial } from './userGemMaterial';

/** Effects that the dialog `RoleGemBook` lists: those of the inserted gems, or all that a gem can have. */
export const GemEffectFilter = { inserted: 0, possible: 1 } as const;
export type GemEffectFilter = (typeof GemEffectFilter)[keyof typeof GemEffectFilter];
export interface GemEffect {
  id: number;
  desc: string;
}

const gemConfig: ItemConfig = {
  moduleId: FeatureId.Gem,
  materialType: MaterialType.GEM,
  dataType: Gems.type,
  table: 'gemItems',
  icon: ImagePathUtils.getGemIconPath,
};
/** Number of gems that a merge takes from a stack. */
export interface GemCost {
  gId: number;
  count: number;
}

/** Takes gems from the first stacks that have some. */
function takeGems(stacks: readonly UserGemMaterial[], neededCount: number): GemCost[] {
  const costs: GemCost[] = [];
  let missingCount = neededCount;
  for (const { gId, pkgCount } of stacks) {
    const count = Math.min(missingCount, pkgCount);
    if (count > 0) costs.push({ gId, count });
    missingCount -= count;
  }
  return costs;
}
/** Returns the gems that merging all gems of one type would consume. The results are merged again. */
function getMergeCosts(gems: readonly UserGemMaterial[], gemsPerMerge: number): GemCost[] {
  const costs: GemCost[] = [];
  /** Gems of the current quality that result from merging the previous one. They are used first. */
  let newCount = 0;
  for (let quality = 1; quality <= MAX_MERGE_QUALITY; quality++) {
    const stacks = gems.filter((gem) => gem.quality === quality);
    const ownedCount = stacks.reduce((sum, { pkgCount }) => sum + pkgCount, 0);
    const mergeCount = Math.floor((ownedCount + newCount) / gemsPerMerge);
    const neededCount = Math.max(0, mergeCount * gemsPerMerge - newCount);
    costs.push(...takeGems(stacks, neededCount));
    newCount = mergeCount;
  }
  return costs;
}

/** Manages the player's gems. Each entry is a stack of gems with the same type, quality and effect. */
export class GemService extends UniqueItemService<GemMaterial, UserGemMaterial> {
  declare readonly eventTypes: MaterialServiceBase['eventTypes'] & { Gem_UPDATA_INFO: null };
  private readonly notifyGemsChanged = oncePerFrame(() => this.fire('Gem_UPDATA_INFO'));

  protected override get config(): ItemConfig {
    return gemConfig;
  }
  protected override findBasicCfg({ id }: GemItemRow): GemRow | undefined {
    return GemData.getBasicCfgs(id);
  }
  override buildUserUniqueMaterial(material: GemMaterial, gId: number): UserGemMaterial {
    return new UserGemMaterial(material, gId);
  }
  protected override onUserDataChange(type: number): void {
    if (type === gemConfig.dataType) this.notifyGemsChanged();
  }
  /** Creates a gem for display. The player needn't own it. `entryId` is the ID of its effect. */
  buildUserGemMaterial(id: number, entryId: number, gId = PREVIEW_ID, count = 1): UserGemMaterial | null {
    const material = this.getMaterialById(id);
    if (!material) return null;
    const gem = new UserGemMaterial(material, gId);
    gem.fromData({ entryId, count });
    return gem;
  }

  /** Gems in the inventory. */
  get packageGems(): UserGemMaterial[] {
    return this.getMyMaterials().filter((gem) => gem.pkgCount > 0);
  }
  /** Returns the gems in the equipped item of a slot. */
  getBodyGems(slot: number): UserGemMaterial[] {
    return this.getMyMaterials().filter((gem) => gem.wearFlag && gem.type === slot);
  }
  /** Returns whether any gem would improve the equipped items. */
  checkHaveBestGem(): boolean {
    return this.getMyMaterials().some((gem) => gem.isBest);
  }
  findWearGem(slot: number, entryId: number): UserGemMaterial | undefined {
    return this.getBodyGems(slot).find((gem) => gem.entryId === entryId);
  }
  findGemByMIdAndEffId(id: number, entryId: number): UserGemMaterial | undefined {
    return this.getMyMaterials().find((gem) => gem.materialId === id && gem.entryId === entryId);
  }

  /** Returns the gems that merging the whole inventory would consume. Locked gems stay. */
  getQuickCombineCosts(): GemCost[] {
    const gemsPerMerge = GemData.defaultCfg.gemCombineCount;
    if (gemsPerMerge < 1) return [];
    const gems = this.packageGems.filter((gem) => !gem.lockFlag).sort((a, b) => a.gId - b.gId);
    const types = [...new Set(gems.map(({ type }) => type))].sort((a, b) => a - b);
    return types.flatMap((type) =>
      getMergeCosts(
        gems.filter((gem) => gem.type === type),
        gemsPerMerge,
      ),
    );
  }

  /** Opens the dialog with the effects of gems. `possible` lists the effects for the type and quality of `gem`. */
  showRoleGemBook(type: GemEffectFilter, gem: UserGemMaterial | null = null): void {
    let gembooks: GemEffect[];
    if (type === GemEffectFilter.inserted) {
      gembooks = serviceOf('EquipService')
        .getBodyEquips()
        .flatMap(({ gems }) => gems.map(({ entryId, effectDesc }) => ({ id: entryId, desc: effectDesc })));
    } else {
      if (!gem) return;
      gembooks = GemData.getGemTotalEffect(gem.type, gem.quality);
    }
    GameModuleMgr.me.openModule(FeatureId.RoleGemBook, { type, gembooks });
  }

  private sendUseRequest(gId: number, operation: number, callback: ResultCallback, otherGId = 0): void {
    ProtoSendHelper.instance.GemEquip(
      gId,
      operation,
      otherGId,
      createSuccessHandler('GemEquip error code:', callback),
    );
  }
  reqUseGem(gId: number, callback: ResultCallback = null): void {
    this.sendUseRequest(gId, GemOperation.insert, callback);
  }
  reqUnfixGem(gId: number, callback: ResultCallback = null): void {
    this.sendUseRequest(gId, GemOperation.remove, callback);
  }
  reqLockGem(gId: number, callback: ResultCallback = null): void {
    this.sendUseRequest(gId, GemOperation.lock, callback);
  }
  reqUnlockGem(gId: number, callback: ResultCallback = null): void {
    this.sendUseRequest(gId, GemOperation.unlock, callback);
  }
  reqReplaceGem(gId: number, insertedGId: number, callback: ResultCallback = null): void {
    this.sendUseRequest(gId, GemOperation.replace, callback, insertedGId);
  }
  reqMergeGem(callback: RewardCallback = null): void {
    ProtoSendHelper.instance.GemCombine(
      createRewardHandler('GemCombine error code:', (result, reward) => {
        callback?.(result, reward);
        if (reward.itemCount > 0) showAward(reward);
      }),
    );
  }
  /** Replaces the gem's effect by another one. */
  reqWashGem(gId: number, callback: ((gemId: number, entryId: number) => void) | null = null): void {
    ProtoSendHelper.instance.GemRefine(
      gId,
      createReplyHandler('GemRefine error code:', ({ gemId, entryId }) => callback?.(gemId, entryId)),
    );
  }
  /** Marks a gem as seen. */
  removeNewFlag(gId: number): void {
    ProtoSendHelper.instance.GemCheck(gId, createReplyHandler('GemCheck error code:'));
  }
}
