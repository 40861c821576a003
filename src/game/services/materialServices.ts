// What the player owns, by kind: one service each.

import { BonusWrapper } from '../../base/bonus';
import type { ByteReader } from '../../base/bytes';
import type { CellType, FeatureId } from '../../base/ids';
import { reportError } from '../../base/report';
import { NetManager } from '../../framework/net/netManager';
import type { MaterialServiceBase } from '../../framework/services/materialServiceBase';
import {
  GenGameMaterialBase,
  type GenGameMaterialServiceBase,
  GenGameUserCountMaterialService,
  GenGameUserTimeLimitMaterialService,
  GenGameUserUniqueMaterialService,
} from '../../genlib/services/material/genMaterialServices';
import { UserUniqueMaterial } from '../../projectCore/services/materials';
import { Buffs, Chests, Fashions, HeadFrames, Heads, Items, Money } from '../data/cells';
import { FashionData } from '../data/featureData';
import { ModuleId } from '../data/features';
import type { Prop } from '../data/props';
import { AttrData } from '../data/roleData';
import type { FashionBasicSettingRow, TableName, Tables } from '../data/rows';
import { partsOf, rowsOf } from '../data/tables';
import { getUserGenData, serviceOf } from '../framework/serviceMgr';
import { PopupModuleMgr } from '../popup/popupModuleMgr';
import type { DataChange } from './userDataService';

/** Types of everything that can be owned. */
export const MaterialType = {
  MONEY: 1,
  ITEM: 2,
  CHEST: 3,
  HEAD: 4,
  HEAD_FRAME: 5,
  HERO: 6,
  TACTICS: 7,
  BUFF: 8,
  FASHION: 9,
  EQUIP: 10,
  GEM: 11,
} as const;

interface ItemRow {
  id: number;
  name: string;
  des: string;
  icon: string;
  quality: number;
}
type RewardCallback = ((result: number, reward?: BonusWrapper | null) => void) | null;

/** How the services of this file differ. */
interface Kind {
  moduleId: FeatureId;
  materialType: number;
  dataType: CellType;
  table: TableName;
  folder: string;
}

function materialPath(folder: string, size: string, icon: string | number): string {
  return `res/img/material/${folder}/${size}/${icon}.png`;
}

/** Definitions from a table, and pictures by its icons. */
function define(
  kind: Kind,
  materials: Map<number, GenGameMaterialBase<ItemRow>>,
  make: (row: ItemRow) => GenGameMaterialBase<ItemRow> = (row) =>
    new GenGameMaterialBase(kind.materialType, row.id),
): void {
  for (const row of rowsOf(kind.table) as unknown as ItemRow[]) {
    const material = make(row);
    material.defineData = row;
    material.name = row.name;
    material.desc = row.des;
    materials.set(row.id, material);
  }
}

/** What a kind says about its service. */
function ofKind<B extends abstract new (...args: any[]) => GenGameMaterialServiceBase>(Base: B, kind: Kind) {
  abstract class OfKind extends Base {
    override getModuleId(): FeatureId {
      return kind.moduleId;
    }
    override getMaterialType(): number {
      return kind.materialType;
    }
    override getGenDataType(): CellType {
      return kind.dataType;
    }
    override getQuality(id: number): number {
      return this.getMaterialById(id)?.defineData.quality ?? 1;
    }
    getSmallViewPath(id: number): string {
      return this.path('small', id);
    }
    getMiddleViewPath(id: number): string {
      return this.path('middle', id);
    }
    getBigViewPath(id: number): string {
      return this.path('big', id);
    }
    private path(size: string, id: number): string {
      return materialPath(kind.folder, size, this.getMaterialById(id)?.defineData.icon ?? id);
    }
  }
  return OfKind;
}

/** Of things that are counted. */
function countService(kind: Kind) {
  return class extends ofKind(GenGameUserCountMaterialService<GenGameMaterialBase<ItemRow>>, kind) {
    override childInit(): void {
      define(kind, this._materials);
      for (const id of this._materials.keys()) this._owned.set(id, this.createUserCountMaterial(id, 0)!);
      this.syncSevData();
      this.addMatChangeListener();
      this.notifyInited();
    }

    /** A request with an id and a count; its answer is a result and a reward. */
    protected use(
      message: string,
      id: number,
      count: number,
      onAnswer: (result: number, reward: string) => void,
    ): void {
      const request = this.getOutMsg(message);
      request.writeInt(id).writeInt(count);
      NetManager.instance.send(request, (reply: ByteReader) => {
        const result = reply.readInt();
        onAnswer(result, result >= 0 ? reply.readUTF() : '');
      });
    }
  };
}

export class MoneyService extends countService({
  moduleId: ModuleId.Money,
  materialType: MaterialType.MONEY,
  dataType: Money.type,
  table: 'basicCurrency',
  folder: 'gold',
}) {}

export class BasicItemService extends countService({
  moduleId: ModuleId.BasicItem,
  materialType: MaterialType.ITEM,
  dataType: Items.type,
  table: 'basicItems',
  folder: 'basic',
}) {
  declare readonly fires: MaterialServiceBase['fires'] & { ME_MATERIAL_USE: null };
  showRed(_item: unknown): boolean {
    return false;
  }
  useItem(id: number, count: number, callback: RewardCallback = null): void {
    this.use('12_2', id, count, (result, reward) => {
      if (result < 0) {
        reportError(`物品使用失败${result}`);
        callback?.(result);
        return;
      }
      callback?.(result, BonusWrapper.parseFromString(reward));
      this.fire('ME_MATERIAL_USE');
    });
  }
}

export class TreasureChestService extends countService({
  moduleId: ModuleId.TreasureChest,
  materialType: MaterialType.CHEST,
  dataType: Chests.type,
  table: 'randomItems',
  folder: 'randomitems',
}) {
  declare readonly fires: MaterialServiceBase['fires'] & { ME_MATERIAL_USE: null };
  get itemTypeCount(): number {
    return this.getMyMaterials().filter(({ count }) => count > 0).length;
  }
  get hasRed(): boolean {
    return this.itemTypeCount > 0;
  }
  openTreasureChest(id: number, count: number, callback: RewardCallback = null): void {
    this.use('3_4', id, count, (result, reward) => {
      if (result < 0) {
        reportError(`开启物品宝箱失败${result}`);
        return;
      }
      callback?.(result, BonusWrapper.parseFromString(reward));
      this.fire('ME_MATERIAL_USE');
    });
  }
}

/** Of things that may end. */
function timeLimitService(kind: Kind) {
  return class extends ofKind(GenGameUserTimeLimitMaterialService<GenGameMaterialBase<ItemRow>>, kind) {
    override childInit(): void {
      define(kind, this._materials);
      this.syncSevData();
      this.addMatChangeListener();
      this.notifyInited();
    }
  };
}

export class HeadService extends timeLimitService({
  moduleId: ModuleId.Head,
  materialType: MaterialType.HEAD,
  dataType: Heads.type,
  table: 'headItems',
  folder: 'head',
}) {}
export class HeadFrameService extends timeLimitService({
  moduleId: ModuleId.HeadFrame,
  materialType: MaterialType.HEAD_FRAME,
  dataType: HeadFrames.type,
  table: 'headFrameItems',
  folder: 'headframe',
}) {}

export class BuffItemService extends timeLimitService({
  moduleId: ModuleId.BuffItem,
  materialType: MaterialType.BUFF,
  dataType: Buffs.type,
  table: 'buffItems',
  folder: 'buffItems',
}) {
  declare readonly fires: MaterialServiceBase['fires'] & { BUFF_ITEM_INFO_CHANGE: null };
  override childInit(): void {
    serviceOf('UserDataService').on('UDE_pushUserGenDataChanged', this.onDataChange, this);
    super.childInit();
  }
  private onDataChange(event: { data: DataChange }): void {
    if (event.data.type === this.getGenDataType()) this.fire('BUFF_ITEM_INFO_CHANGE');
  }
  getUnexpiredBuffItem(materialId: number) {
    return this.getMyMaterials().find((each) => each.materialId === materialId && !each.isExpired) ?? null;
  }
  getUnexpiredBuffItemByEcoType(ecoType: number) {
    return (
      this.getMyMaterials().find((each) => {
        const { addEconomyValue } = each.material.defineData as unknown as Tables['buffItems'];
        return (
          !each.isExpired && partsOf(addEconomyValue).some((pair) => Number(pair.split(':')[0]) === ecoType)
        );
      }) ?? null
    );
  }
}

export class FashionMaterial extends GenGameMaterialBase<ItemRow> {
  basicCfg: FashionBasicSettingRow | undefined;
}
export class UserFashionMaterial extends UserUniqueMaterial<FashionMaterial> {
  override updateMaterial(): void {}
}

const FASHION: Kind = {
  moduleId: ModuleId.Fashion,
  materialType: MaterialType.FASHION,
  dataType: Fashions.type,
  table: 'fashionSetting',
  folder: 'fashionicon',
};
export class FashionService extends ofKind(
  GenGameUserUniqueMaterialService<FashionMaterial, UserFashionMaterial>,
  FASHION,
) {
  declare readonly fires: MaterialServiceBase['fires'] & { Fashion_UPDATA_INFO: number };
  override childInit(): void {
    define(FASHION, this._materials, (row) => {
      const material = new FashionMaterial(FASHION.materialType, row.id);
      material.basicCfg = FashionData.getFashionBasicSetting(row.id);
      return material;
    });
    serviceOf('UserDataService').on('UDE_pushUserGenDataChanged', this.onDataChange, this);
    this.syncSevData();
    this.notifyInited();
  }
  private onDataChange(event: { data: DataChange }): void {
    const { type, id } = event.data;
    if (type !== this.getGenDataType() || id === serviceOf('UserDataService').useFashionId) return;
    this.fire('Fashion_UPDATA_INFO', id);
    PopupModuleMgr.me.celebrate(ModuleId.FashionSucc, id);
  }

  /** Attributes of all fashions that the player has collected. */
  get totalFashionProps(): Map<number, number> {
    const total = new Map<number, number>();
    for (const { id } of FashionData.fashionBasicSettings) {
      const text = getUserGenData().getData(this.getGenDataType(), id)
        ? this.getMaterialById(id)?.basicCfg?.collectedAttribute
        : '';
      const props: Prop[] = AttrData.transformProps(text ?? '');
      for (const { propType, propValue } of props)
        total.set(propType, (total.get(propType) ?? 0) + propValue);
    }
    return total;
  }
}
