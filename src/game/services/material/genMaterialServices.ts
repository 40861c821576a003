// Base classes for owned materials: countable ones, unique ones, and those that expire. They update their materials
// when the player data changes. `Definition` is the definition of a material, `Owned` a material that the player owns.

import { DateUtil } from '../../../base/dateUtil';
import { EnterFrameDispatcher } from '../../../base/enterFrameDispatcher';
import type { IFrameListener } from '../../../base/frameListener';
import type { StoredValueType } from '../../../base/ids';
import { reportError } from '../../../base/report';
import { MaterialServiceBase } from '../../../framework/services/materialServiceBase';
import { GenProtoSendHelper } from '../../../projectCore/net/sendHelpers';
import {
  type GenGameMaterialBase,
  type Material,
  MaterialServiceUtils,
  UserCountMaterial,
  type UserMaterial,
  UserTimeLimitMaterial,
  UserUniqueMaterial,
} from '../../../projectCore/services/materials';
import { UserGenericData } from '../../../protocol/records/userGenericData';

const userData = UserGenericData.instance;

export abstract class GenGameMaterialServiceBase<
  Definition extends Material = GenGameMaterialBase,
  Owned extends UserMaterial<Definition> & { id: number } = UserMaterial<Definition> & { id: number },
> extends MaterialServiceBase<Definition, Owned> {
  /** Type of the stored values that hold these materials. */
  abstract getGenDataType(): StoredValueType;

  constructor() {
    super();
    MaterialServiceUtils.registerService(this.getMaterialType(), this);
  }
  getQuality(_id: number): number {
    return 1;
  }
  // Paths of the icon. Empty for materials without one.
  getSmallViewPath(_id: number): string {
    return '';
  }
  getMiddleViewPath(_id: number): string {
    return '';
  }

  protected reportUnknown(id: number): void {
    reportError(`cant find material!${this.getMaterialType()}:${id}`);
  }
  addMatChangeListener(): void {
    userData.onGenDataChange(this.getGenDataType(), this.onPushDataChange, this);
  }
  /** Called when a stored material has changed. */
  abstract onPushDataChange(type: number, id: number): void;
  /** Updates all owned materials from the player data. */
  abstract syncSevData(): void;
  override afterInit(): void {
    this.addMatChangeListener();
  }
}

/** Materials with a count, such as gold. */
export abstract class GenGameUserCountMaterialService<
  Definition extends Material = Material,
> extends GenGameMaterialServiceBase<Definition, UserCountMaterial<Definition>> {
  createUserCountMaterial(id: number, count: number): UserCountMaterial<Definition> | null {
    const material = this.getMaterialById(id);
    if (material) return new UserCountMaterial(material, count);
    this.reportUnknown(id);
    return null;
  }
  getCount(id: number): number {
    return userData.getData<number>(this.getGenDataType(), id) ?? 0;
  }
  onPushDataChange(type: number, id: number): void {
    this.syncMatCount(type, id);
  }
  syncSevData(): void {
    for (const id of this._materials.keys()) this.syncMatCount(this.getGenDataType(), id);
  }
  syncMatCount(type: number, id: number): void {
    if (type !== this.getGenDataType()) return;
    // Services create an entry for each material at the start, also for those that the player doesn't have.
    const ownedMaterial = this._ownedItems.get(id);
    const count = this.getCount(id);
    if (!ownedMaterial || ownedMaterial.count === count) return;
    ownedMaterial.updateCount(count);
    this.updateMyMaterial(ownedMaterial);
  }
}

/** Materials that are stored individually by a unique ID (`gId`), such as equipment. */
export abstract class GenGameUserUniqueMaterialService<
  Definition extends Material = Material,
  Owned extends UserUniqueMaterial<Definition> = UserUniqueMaterial<Definition>,
> extends GenGameMaterialServiceBase<Definition, Owned> {
  buildUserUniqueMaterial(material: Definition, gId: number): Owned {
    return new UserUniqueMaterial(material, gId) as Owned;
  }
  createUserUniqueMaterial(materialId: number, gId: number): Owned | null {
    const material = this.getMaterialById(materialId);
    if (material) return this.buildUserUniqueMaterial(material, gId);
    this.reportUnknown(materialId);
    return null;
  }
  onPushDataChange(type: number, gId: number): void {
    if (type === this.getGenDataType()) this.syncSingleMat(gId);
  }
  syncSingleMat(gId: number): void {
    // Null if the player no longer owns the material.
    const storedMaterial = userData.getData<{ mId: number }>(this.getGenDataType(), gId);
    const previousMaterial = this._ownedItems.get(gId);
    // The ID can belong to another material now, if the old one was removed.
    if (previousMaterial && previousMaterial.materialId !== Number(storedMaterial?.mId))
      this.removeMyMaterial(previousMaterial);
    if (!storedMaterial) return;
    const ownedMaterial =
      this._ownedItems.get(gId) ?? this.createUserUniqueMaterial(Number(storedMaterial.mId), gId);
    if (!ownedMaterial) return;
    ownedMaterial.fromData(storedMaterial);
    this.updateMyMaterial(ownedMaterial);
  }
  syncSevData(): void {
    const ids = userData.getDataIds(this.getGenDataType());
    const storedIds = new Set(ids);
    for (const ownedMaterial of this.getMyMaterials())
      if (!storedIds.has(ownedMaterial.id)) this.removeMyMaterial(ownedMaterial);
    for (const id of ids) this.syncSingleMat(id);
  }
  override handleReconnect(): void {
    this.syncSevData();
  }
}

const EXPIRY_CHECK_INTERVAL_MS = 1000;
const REPLY_TIMEOUT_MS = 3000;

/** Materials that expire, such as potions. */
export abstract class GenGameUserTimeLimitMaterialService<Definition extends Material = Material>
  extends GenGameUserUniqueMaterialService<Definition, UserTimeLimitMaterial<Definition>>
  implements IFrameListener
{
  private _needsSort = true;
  /** Time of the pending request, or -1. */
  private _requestTime = -1;
  private _sortedByExpiry: UserTimeLimitMaterial<Definition>[] = [];

  override buildUserUniqueMaterial(material: Definition, gId: number): UserTimeLimitMaterial<Definition> {
    return new UserTimeLimitMaterial(material, gId);
  }
  protected override onAddObject(): void {
    this._needsSort = true;
  }
  protected override onUpdateMaterial(): void {
    this._needsSort = true;
  }
  protected override onRemoveObject(): void {
    this._needsSort = true;
  }
  /** Does nothing, because `UserDataService` reloads the player's data and reports the changes. */
  override handleReconnect(): void {}
  override afterInit(): void {
    super.afterInit();
    EnterFrameDispatcher.instance.addTimeListener(this, EXPIRY_CHECK_INTERVAL_MS);
  }

  /** Reports expired materials to the server, which deletes them. */
  onEnterFrame(): void {
    if (this._needsSort) {
      this._needsSort = false;
      this._sortedByExpiry = this.getMyMaterials().sort((a, b) => a.expireTime - b.expireTime);
    }
    const now = DateUtil.getServerTimeInMs();
    const [nextToExpire] = this._sortedByExpiry;
    if (!nextToExpire || nextToExpire.expireTime > now) return;
    const isRequestPending = this._requestTime >= 0 && now - this._requestTime <= REPLY_TIMEOUT_MS;
    if (isRequestPending) return;
    this._requestTime = now;
    GenProtoSendHelper.instance.GenUserTimeMatExpired(this.getMaterialType(), () => {
      this._requestTime = -1;
    });
  }
}
