import { EQUIP_GEM_LIMIT, GemData } from '../../../data/equipData';
import type { GemEffectRow, GemItemRow, GemRow } from '../../../data/rows';
import { UserUniqueMaterial } from '../../../projectCore/services/materials';
import { serviceOf } from '../../registry/serviceMgr';
import { type ItemMaterial, PREVIEW_ID } from '../material/uniqueItemService';

export type GemMaterial = ItemMaterial<GemItemRow, GemRow>;

/** Values of `compare`. `GemComparison` has their readable names. */
const GEM_COMPARE_RESULT = {
  RESULT_0: 0,
  RESULT_1: 1,
  RESULT_2: 2,
  RESULT_3: 3,
  RESULT_4: 4,
  RESULT_5: 5,
} as const;
/** Results of comparing a gem with those in the equipped item of its type. */
export const GemComparison = {
  /** The gem is already inserted. */
  INSERTED: GEM_COMPARE_RESULT.RESULT_0,
  /** The item has an empty slot. */
  EMPTY_SLOT: GEM_COMPARE_RESULT.RESULT_1,
  /** The gem is better than the inserted one with the same effect. */
  BETTER: GEM_COMPARE_RESULT.RESULT_2,
  /** All slots have gems with other effects. The gem would have to replace one of them. */
  SLOTS_FULL: GEM_COMPARE_RESULT.RESULT_3,
  /** No item is equipped. */
  NO_ITEM: GEM_COMPARE_RESULT.RESULT_4,
  /** The gem is no better than the inserted one with the same effect. */
  NOT_BETTER: GEM_COMPARE_RESULT.RESULT_5,
} as const;

/** Stored state of a stack of gems. The flags are 0 or 1. */
interface StoredGem {
  count?: number;
  newFlag?: number;
  entryId?: number;
  wearFlag?: number;
  lockFlag?: number;
}

/** A stack of gems with the same type, quality and effect. One of them can be inserted in an equipped item. */
export class UserGemMaterial extends UserUniqueMaterial<GemMaterial> {
  count = 1;
  /** True until the player has seen the gem. */
  newFlag = false;
  /** ID of the effect. */
  entryId = 0;
  /** True if one gem of the stack is inserted in an item. */
  wearFlag = false;
  lockFlag = false;

  /** Reason why the gem can't be refined, or an empty text. */
  get rerollError(): string {
    if (this.lockFlag) return '宝石已上锁,无法洗炼';
    return this.wearFlag && this.pkgCount === 0 ? '镶嵌中的宝石无法洗炼' : '';
  }
  override fromData({ count, newFlag, entryId, wearFlag, lockFlag }: StoredGem): void {
    this.count = count ?? 1;
    this.newFlag = Boolean(newFlag);
    this.entryId = entryId ?? 0;
    this.wearFlag = Boolean(wearFlag);
    this.lockFlag = Boolean(lockFlag);
  }
  /** Does nothing, because `fromData` updates the gem. */
  override updateMaterial(): void {}
  /** Type of the equipment that accepts the gem. */
  get type(): number {
    return this.material.defineData.type;
  }
  get quality(): number {
    return this.material.basicCfg?.quality ?? 1;
  }
  /** Number of gems in the inventory, without the inserted one. */
  get pkgCount(): number {
    return this.wearFlag ? Math.max(0, this.count - 1) : this.count;
  }
  get effectCfg(): GemEffectRow | undefined {
    return GemData.getGemEffectCfg(this.entryId);
  }
  get effectDesc(): string {
    return GemData.describeEffect(this.entryId, this.quality);
  }
  get otherPlayerOwn(): boolean {
    return this.gId < PREVIEW_ID;
  }

  /** Compares the gem with those in the equipped item. Returns a `GemComparison`. */
  get compare(): number {
    if (this.wearFlag) return GemComparison.INSERTED;
    const gems = serviceOf('EquipService').getBodyEquip(this.type)?.gems;
    if (!gems) return GemComparison.NO_ITEM;
    const gemWithSameEffect = gems.find(({ entryId }) => entryId === this.entryId);
    if (gemWithSameEffect)
      return this.quality > gemWithSameEffect.quality ? GemComparison.BETTER : GemComparison.NOT_BETTER;
    return gems.length < EQUIP_GEM_LIMIT ? GemComparison.EMPTY_SLOT : GemComparison.SLOTS_FULL;
  }
  /** True if inserting the gem would improve the equipped item, without losing an effect. */
  get isBest(): boolean {
    const result = this.compare;
    return result === GemComparison.EMPTY_SLOT || result === GemComparison.BETTER;
  }
}
