import { EQUIP_GEM_LIMIT, GemData } from '../../../data/equipData';
import type { EntrySettingRow, GemBasicSettingRow, GemItemsRow } from '../../../data/rows';
import { UserUniqueMaterial } from '../../../projectCore/services/materials';
import { serviceOf } from '../../framework/serviceMgr';
import type { ItemMaterial } from '../uniqueItemService';

export type GemMaterial = ItemMaterial<GemItemsRow, GemBasicSettingRow>;

/** Results of comparing a gem with those in the equipped item of its type. */
export const GEM_COMPARE_RESULT = {
  /** The gem is already inserted. */
  RESULT_0: 0,
  /** The item has an empty socket. */
  RESULT_1: 1,
  /** The gem is better than the inserted one with the same effect. */
  RESULT_2: 2,
  /** The gem would have to replace one with another effect. */
  RESULT_3: 3,
  /** No item is equipped. */
  RESULT_4: 4,
  /** The gem is no better than the inserted one with the same effect. */
  RESULT_5: 5,
} as const;

interface GemCell {
  count?: number;
  newFlag?: number;
  entryId?: number;
  wearFlag?: number;
  lockFlag?: number;
}

/** All gems of a type with the same effect. One of them can be inserted in an item. */
export class UserGemMaterial extends UserUniqueMaterial<GemMaterial> {
  count = 1;
  newFlag = false;
  entryId = 0;
  wearFlag = false;
  lockFlag = false;

  /** Reason why the gem can't be refined, or an empty text. */
  get washRefusal(): string {
    if (this.lockFlag) return '宝石已上锁,无法洗炼';
    return this.wearFlag && this.pkgCount === 0 ? '镶嵌中的宝石无法洗炼' : '';
  }
  override fromData({ count, newFlag, entryId, wearFlag, lockFlag }: GemCell): void {
    this.count = count ?? 1;
    this.newFlag = Boolean(newFlag);
    this.entryId = entryId ?? 0;
    this.wearFlag = Boolean(wearFlag);
    this.lockFlag = Boolean(lockFlag);
  }
  override updateMaterial(): void {}
  /** Type of the equipment that accepts the gem. */
  get type(): number {
    return this.material.defineData.type;
  }
  get quality(): number {
    return this.material.basicCfg?.quality ?? 1;
  }
  get pkgCount(): number {
    return this.wearFlag ? Math.max(0, this.count - 1) : this.count;
  }
  get effectCfg(): EntrySettingRow | undefined {
    return GemData.getGemEffectCfg(this.entryId);
  }
  get effectDesc(): string {
    return GemData.describeEntry(this.entryId, this.quality);
  }
  get otherPlayerOwn(): boolean {
    return this.gId < -1;
  }

  get compare(): number {
    const Result = GEM_COMPARE_RESULT;
    if (this.wearFlag) return Result.RESULT_0;
    const gems = serviceOf('EquipService').getBodyEquip(this.type)?.gems;
    if (!gems) return Result.RESULT_4;
    const sameEffect = gems.find(({ entryId }) => entryId === this.entryId);
    if (sameEffect) return this.quality > sameEffect.quality ? Result.RESULT_2 : Result.RESULT_5;
    return gems.length < EQUIP_GEM_LIMIT ? Result.RESULT_1 : Result.RESULT_3;
  }
  get isBest(): boolean {
    const result = this.compare;
    return result === GEM_COMPARE_RESULT.RESULT_1 || result === GEM_COMPARE_RESULT.RESULT_2;
  }
}
