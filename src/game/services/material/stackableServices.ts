import { BonusWrapper } from '../../../base/bonus';
import type { ByteReader } from '../../../base/bytes';
import { reportError } from '../../../base/report';
import { FeatureId } from '../../../data/features';
import { MaterialType } from '../../../data/materialType';
import { Chests, Items, Money } from '../../../data/storedValues';
import { NetManager } from '../../../framework/net/netManager';
import type { MaterialServiceBase } from '../../../framework/services/materialServiceBase';
import type { GenGameMaterialBase } from '../../../projectCore/services/materials';
import type { RewardResultCallback } from '../featureService';
import { GenGameUserCountMaterialService } from './genMaterialServices';
import { defineMaterials, type MaterialConfig, withMaterialConfig } from './materialConfig';

/** Message IDs of the requests. */
const RequestId = { useItem: '12_2', openChest: '3_4' } as const;

/** Creates the base class of a service for countable materials, such as gold. */
function createStackableService(config: MaterialConfig) {
  return class extends withMaterialConfig(GenGameUserCountMaterialService<GenGameMaterialBase>, config) {
    override childInit(): void {
      defineMaterials(config, this._materials);
      // Starts with a count of 0 for each material. `syncSevData` reads the stored counts.
      for (const id of this._materials.keys()) this._ownedItems.set(id, this.createUserCountMaterial(id, 0)!);
      this.syncSevData();
      this.addMatChangeListener();
      this.notifyInited();
    }

    /** Sends a request with an ID and a count. The response has a result, and a reward on success. */
    protected sendUseRequest(
      requestId: string,
      id: number,
      count: number,
      onReply: (result: number, reward: string) => void,
    ): void {
      const request = this.getOutMsg(requestId);
      request.writeInt(id).writeInt(count);
      NetManager.instance.send(request, (reply: ByteReader) => {
        const result = reply.readInt();
        onReply(result, result >= 0 ? reply.readUTF() : '');
      });
    }
  };
}

/** Currencies, such as gold and diamonds. */
export class MoneyService extends createStackableService({
  moduleId: FeatureId.Money,
  materialType: MaterialType.MONEY,
  dataType: Money.type,
  table: 'basicCurrency',
  folder: 'gold',
}) {}

/** Other countable items, such as stamina and tickets. */
export class BasicItemService extends createStackableService({
  moduleId: FeatureId.BasicItem,
  materialType: MaterialType.ITEM,
  dataType: Items.type,
  table: 'basicItems',
  folder: 'basic',
}) {
  declare readonly eventTypes: MaterialServiceBase['eventTypes'] & {
    // No listeners so far: for screens that use items.
    ME_MATERIAL_USE: null;
  };

  // All below is unused so far, meant for items that the player uses in the inventory. `showRed` will return whether an item
  // has a badge.
  showRed(_item: unknown): boolean {
    return false;
  }
  useItem(id: number, count: number, callback: RewardResultCallback = null): void {
    this.sendUseRequest(RequestId.useItem, id, count, (result, reward) => {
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

/** Chests with random rewards. */
export class TreasureChestService extends createStackableService({
  moduleId: FeatureId.TreasureChest,
  materialType: MaterialType.CHEST,
  dataType: Chests.type,
  table: 'randomItems',
  folder: 'randomitems',
}) {
  declare readonly eventTypes: MaterialServiceBase['eventTypes'] & {
    // No listeners so far: for screens that open chests.
    ME_MATERIAL_USE: null;
  };

  // All below is unused so far, meant for chests that the player keeps and opens later.
  get itemTypeCount(): number {
    return this.getMyMaterials().filter(({ count }) => count > 0).length;
  }
  get hasRed(): boolean {
    return this.itemTypeCount > 0;
  }
  /** Opens chests. Unlike `useItem`, it calls back only on success. */
  openTreasureChest(id: number, count: number, callback: RewardResultCallback = null): void {
    this.sendUseRequest(RequestId.openChest, id, count, (result, reward) => {
      if (result < 0) {
        reportError(`开启物品宝箱失败${result}`);
        return;
      }
      callback?.(result, BonusWrapper.parseFromString(reward));
      this.fire('ME_MATERIAL_USE');
    });
  }
}
