// Materials that the player has, kept in step with his cells: counted ones, unique ones, and some that end.

import { DateUtil } from '../../../base/dateUtil';
import { EnterFrameDispatcher } from '../../../base/enterFrameDispatcher';
import type { IFrameListener } from '../../../base/frameListener';
import type { CellType } from '../../../base/ids';
import { reportError } from '../../../base/report';
import { MaterialServiceBase } from '../../../framework/services/materialServiceBase';
import { GenProtoSendHelper } from '../../../projectCore/net/sendHelpers';
import {
  Material,
  MaterialServiceUtils,
  UserCountMaterial,
  UserTimeLimitMaterial,
  UserUniqueMaterial,
} from '../../../projectCore/services/materials';
import { UserGenericData } from '../../../protocol/records/userGenericData';

const data = UserGenericData.instance;

/** A material with its row of the tables. */
export class GenGameMaterialBase<R = any> extends Material {
  defineData!: R;
}

export abstract class GenGameMaterialServiceBase<
  D extends Material = any,
  O extends { id: number } = any,
> extends MaterialServiceBase<D, O> {
  /** Type of the cells that hold these materials. */
  abstract getGenDataType(): CellType;

  constructor() {
    super();
    MaterialServiceUtils.registerService(this.getMaterialType(), this);
  }
  getQuality(_id: number): number {
    return 1;
  }

  protected unknown(id: number): void {
    reportError(`cant find material!${this.getMaterialType()}:${id}`);
  }
  addMatChangeListener(): void {
    data.onGenDataChange(this.getGenDataType(), this.onPushDataChange, this);
  }
  abstract onPushDataChange(type: number, id: number): void;
  abstract syncSevData(): void;
  override afterInit(): void {
    this.addMatChangeListener();
  }
}

export abstract class GenGameUserCountMaterialService<
  D extends Material = any,
> extends GenGameMaterialServiceBase<D, UserCountMaterial<D>> {
  createUserCountMaterial(id: number, count: number): UserCountMaterial<D> | null {
    const material = this.getMaterialById(id);
    if (material) return new UserCountMaterial(material, count);
    this.unknown(id);
    return null;
  }
  getCount(id: number): number {
    return data.getData<number>(this.getGenDataType(), id) ?? 0;
  }
  onPushDataChange(type: number, id: number): void {
    this.syncMatCount(type, id);
  }
  syncSevData(): void {
    for (const id of this._materials.keys()) this.syncMatCount(this.getGenDataType(), id);
  }
  syncMatCount(type: number, id: number): void {
    if (type !== this.getGenDataType()) return;
    const owned = this._owned.get(id);
    const count = this.getCount(id);
    if (!owned || owned.count === count) return;
    owned.updateCount(count);
    this.updateMyMaterial(owned);
  }
}

export abstract class GenGameUserUniqueMaterialService<
  D extends Material = any,
  O extends UserUniqueMaterial<D> = any,
> extends GenGameMaterialServiceBase<D, O> {
  buildUserUniqueMaterial(material: D, gId: number): O {
    return new UserUniqueMaterial(material, gId) as O;
  }
  createUserUniqueMaterial(materialId: number, gId: number): O | null {
    const material = this.getMaterialById(materialId);
    if (material) return this.buildUserUniqueMaterial(material, gId);
    this.unknown(materialId);
    return null;
  }
  onPushDataChange(type: number, gId: number): void {
    if (type === this.getGenDataType()) this.syncSingleMat(gId);
  }
  syncSingleMat(gId: number): void {
    const cell = data.getData<{ mId: number }>(this.getGenDataType(), gId);
    const known = this._owned.get(gId);
    // The number may belong to another thing by now, if the old one is gone.
    const owned = known?.materialId === Number(cell?.mId) ? known : null;
    if (known && !owned) this.removeMyMaterial(known);
    if (!cell) return;
    const record = owned ?? this.createUserUniqueMaterial(Number(cell.mId), gId);
    if (!record) return;
    record.fromData(cell);
    this.updateMyMaterial(record);
  }
  syncSevData(): void {
    const ids = data.getDataIds(this.getGenDataType());
    const present = new Set(ids);
    for (const record of this.getMyMaterials()) if (!present.has(record.id)) this.removeMyMaterial(record);
    for (const id of ids) this.syncSingleMat(id);
  }
  override handleReconnect(): void {
    this.syncSevData();
  }
}

const CHECK_MS = 1000;
const ANSWER_MS = 3000;

export abstract class GenGameUserTimeLimitMaterialService<D extends Material = any>
  extends GenGameUserUniqueMaterialService<D, UserTimeLimitMaterial<D>>
  implements IFrameListener
{
  private _changed = true;
  private _askedAt = -1;
  private _byEnd: UserTimeLimitMaterial<D>[] = [];

  override buildUserUniqueMaterial(material: D, gId: number): UserTimeLimitMaterial<D> {
    return new UserTimeLimitMaterial(material, gId);
  }
  protected override onAddObject(): void {
    this._changed = true;
  }
  protected override onUpdateMaterial(): void {
    this._changed = true;
  }
  protected override onRemoveObject(): void {
    this._changed = true;
  }
  override handleReconnect(): void {}
  override afterInit(): void {
    super.afterInit();
    EnterFrameDispatcher.instance.addTimeListener(this, CHECK_MS);
  }

  /** Tells the server when a material has ended: it deletes that. */
  onEnterFrame(): void {
    if (this._changed) {
      this._changed = false;
      this._byEnd = this.getMyMaterials().sort((a, b) => a.expireTime - b.expireTime);
    }
    const now = DateUtil.getServerTimeInMs();
    const [first] = this._byEnd;
    if (!first || first.expireTime > now || (this._askedAt >= 0 && now - this._askedAt <= ANSWER_MS)) return;
    this._askedAt = now;
    GenProtoSendHelper.instance.GenUserTimeMatExpired(this.getMaterialType(), () => {
      this._askedAt = -1;
    });
  }
}
