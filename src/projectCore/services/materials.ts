// Materials are everything that a player can own, such as items and heroes:
//
//   Material                     what it is: "gold"
//   UserMaterial                 something that the player owns
//     UserCountMaterial          100 gold
//     UserUniqueMaterial         a sword, with its own ID
//       UserTimeLimitMaterial    a profile picture, until tomorrow

import { BonusItem, type MaterialInfo } from '../../base/bonus';
import { DateUtil } from '../../base/dateUtil';
import type { MaterialServiceBase } from '../../framework/services/materialServiceBase';

/** A material by type and ID. Services add the data of the tables. */
export class Material implements MaterialInfo {
  name = '';
  desc = '';

  constructor(
    readonly materialType: number,
    readonly id: number,
  ) {}
}

/** Columns of the tables with materials. */
export interface ItemRow {
  id: number;
  name: string;
  des: string;
  icon: string;
  quality: number;
  access?: string;
  parameter?: number;
}

/** A material with its table row, which the service sets. */
export class GenGameMaterialBase<R = ItemRow> extends Material {
  defineData!: R;
}

/** A material that the player owns. */
export class UserMaterial<M extends Material = Material> {
  constructor(readonly material: M) {}

  get materialId(): number {
    return this.material.id;
  }
  get materialType(): number {
    return this.material.materialType;
  }
  get materialName(): string {
    return this.material.name;
  }
  /** Hook that reads the stored data of the material, such as its expiry time. */
  fromData(_data: unknown): void {}

  // All below is unused so far, meant for screens with descriptions, and services that update a material from newer
  // data.
  get materialDesc(): string {
    return this.material.desc;
  }
  updateMaterial(_other: UserMaterial): void {
    throw new Error("userMaterial can't update。");
  }
}

/** A material of which only the count is stored. */
export class UserCountMaterial<M extends Material = Material> extends UserMaterial<M> {
  constructor(
    material: M,
    public count: number,
  ) {
    super(material);
  }
  get id(): number {
    return this.materialId;
  }
  updateCount(count: number): void {
    this.count = count;
  }

  // All below is unused so far, meant for services that update a material from newer data.
  override updateMaterial(other: UserMaterial): void {
    this.count = (other as UserCountMaterial).count;
  }
}

/** An item with its own ID, `gId`. The player can own several of the same material. */
export class UserUniqueMaterial<M extends Material = Material> extends UserMaterial<M> {
  constructor(
    material: M,
    readonly gId: number,
  ) {
    super(material);
  }
  get id(): number {
    return this.gId;
  }
}

/** 50 years. Materials that expire later are permanent. */
const PERMANENT_THRESHOLD_MS = 1_576_800_000_000;

export class UserTimeLimitMaterial<M extends Material = Material> extends UserUniqueMaterial<M> {
  /** Server time in ms. -1 until `fromData` is called, so that the material counts as expired. */
  expireTime = -1;

  override fromData(data: { expiredTime: number }): void {
    this.expireTime = data.expiredTime;
  }
  get isExpired(): boolean {
    return this.expireTime <= DateUtil.getServerTimeInMs();
  }

  // All below is unused so far, meant for screens that mark permanent materials, and services that update a material
  // from newer data.
  get isForever(): boolean {
    return this.expireTime > DateUtil.getServerTimeInMs() + PERMANENT_THRESHOLD_MS;
  }
  override updateMaterial(other: UserMaterial): void {
    this.expireTime = (other as UserTimeLimitMaterial).expireTime;
  }
}

const services = new Map<number, MaterialServiceBase>();
// Set here, because `BonusItem` belongs to the base layer, which can't import services.
BonusItem.findMaterial = (type, id) => services.get(type)?.getMaterialById(id) ?? null;

export const MaterialServiceUtils = {
  registerService(materialType: number, service: MaterialServiceBase): void {
    services.set(materialType, service);
  },
  getMaterialService(materialType: number): MaterialServiceBase | null {
    return services.get(materialType) ?? null;
  },
};
