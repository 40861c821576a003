// What a player owns: a material with a count, a unique id or an end.

import { BonusItem } from '../../base/bonus';
import { DateUtil } from '../../base/dateUtil';
import type { MaterialServiceBase } from '../../framework/services/materialServiceBase';

/** A thing by type and id; services add what the tables say of it. */
export class Material {
  name = '';
  desc = '';
  [key: string]: unknown;

  constructor(
    readonly materialType: number,
    readonly id: number,
  ) {}
}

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
  fromData(_data: any): void {}

  // Unused so far: for screens that describe a thing, and services that take over its values from
  // a newer record of it.
  get materialDesc(): string {
    return this.material.desc;
  }
  updateMaterial(_other: UserMaterial): void {
    throw new Error("userMaterial can't update。");
  }
}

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

  // Unused so far: for services that take over a thing's values from a newer record of it.
  override updateMaterial(other: UserMaterial): void {
    this.count = (other as UserCountMaterial).count;
  }
}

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

/** 50 years: what ends later never ends. */
const FOREVER_MS = 1_576_800_000_000;

export class UserTimeLimitMaterial<M extends Material = Material> extends UserUniqueMaterial<M> {
  /** Server time in ms; -1 until it is known. */
  expireTime = -1;

  override fromData(data: { expiredTime: number }): void {
    this.expireTime = data.expiredTime;
  }
  get isExpired(): boolean {
    return this.expireTime <= DateUtil.getServerTimeInMs();
  }

  // Unused so far: for screens that mark what lasts for ever, and services that take over a
  // thing's values from a newer record of it.
  get isForever(): boolean {
    return this.expireTime > DateUtil.getServerTimeInMs() + FOREVER_MS;
  }
  override updateMaterial(other: UserMaterial): void {
    this.expireTime = (other as UserTimeLimitMaterial).expireTime;
  }
}

const services = new Map<number, MaterialServiceBase>();
BonusItem.findMaterial = (type, id) => services.get(type)?.getMaterialById(id) ?? null;

export const MaterialServiceUtils = {
  registerService(materialType: number, service: MaterialServiceBase): void {
    services.set(materialType, service);
  },
  getMaterialService(materialType: number): MaterialServiceBase | null {
    return services.get(materialType) ?? null;
  },
};
