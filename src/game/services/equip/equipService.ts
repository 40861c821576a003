import { type BonusSums, getEquipBonuses } from '../../../data/bonuses';
import { careers } from '../../../data/careers';
import { EquipData, type EquipUpgradeCost, IN_INVENTORY } from '../../../data/equipData';
import { FeatureId } from '../../../data/features';
import { MaterialType } from '../../../data/materialType';
import { Attr } from '../../../data/props';
import { AttrData } from '../../../data/roleData';
import type { EquipBonusRow, EquipItemRow } from '../../../data/rows';
import { Equipment, EquipmentSlots } from '../../../data/storedValues';
import { rowsOf } from '../../../data/tables';
import type { MaterialServiceBase } from '../../../framework/services/materialServiceBase';
import { ProtoSendHelper } from '../../../projectCore/net/sendHelpers';
import { getUserGenData } from '../../registry/serviceMgr';
import { ImagePathUtils } from '../../utils/imagePathUtils';
import { oncePerFrame } from '../../utils/timers';
import { showPlainToast } from '../../utils/toasts';
import {
  createRewardHandler,
  createSuccessHandler,
  type ResultCallback,
  type RewardCallback,
  showAward,
  withOptimisticPayment,
  withOptimisticValue,
} from '../featureService';
import { type ItemConfig, PREVIEW_ID, UniqueItemService } from '../material/uniqueItemService';
import { RequestScope } from '../requestScope';
import { type EquipMaterial, UserEquipMaterial } from './userEquipMaterial';

/** An equipment slot. Its level applies to any item in it. */
export interface EquipPosInfo {
  /** ID of the equipped item. */
  id: number;
  type: number;
  level: number;
  /** Cost of the next level. */
  basicCfg: EquipUpgradeCost | undefined;
}
/** Bonuses of the equipment for the heroes of one training camp. */
export interface EquipPropertyInfo {
  /** Career of the camp. */
  castleType: number;
  /** Texts of the attributes. */
  atts: string[];
}
const UPGRADE_ERROR = 'EquipmentLevelUp error code:';
/** Attributes that `getAllCastleAttr` lists. */
const LISTED_ATTRIBUTES = [Attr.atkPercent, Attr.hpPercent, Attr.damageUp];

const equipConfig: ItemConfig = {
  moduleId: FeatureId.Equip,
  materialType: MaterialType.EQUIP,
  dataType: Equipment.type,
  table: 'equipItems',
  icon: ImagePathUtils.getEquipIconPath,
};

/** Manages the player's equipment, which strengthens the heroes of all camps. */
export class EquipService extends UniqueItemService<EquipMaterial, UserEquipMaterial> {
  declare readonly eventTypes: MaterialServiceBase['eventTypes'] & { EQUIP_UPDATA_INFO: null };
  /** True while the server upgrades all slots. Further taps are ignored. */
  private _isUpgradingAll = false;
  private readonly notifyEquipsChanged = oncePerFrame(() => this.fire('EQUIP_UPDATA_INFO'));

  protected override get config(): ItemConfig {
    return equipConfig;
  }
  protected override findBasicCfg({ type, quality }: EquipItemRow): EquipBonusRow | undefined {
    return EquipData.getEquipCfg(type, quality);
  }
  override buildUserUniqueMaterial(material: EquipMaterial, gId: number): UserEquipMaterial {
    return new UserEquipMaterial(material, gId);
  }
  protected override onUserDataChange(type: number): void {
    if (type === EquipmentSlots.type) this.fire('EQUIP_UPDATA_INFO');
    // Batched, because many items can change together.
    else if (type === equipConfig.dataType) this.notifyEquipsChanged();
  }
  /** Creates an item for display. The player needn't own it. */
  previewEquip(id: number, wearState: number = IN_INVENTORY, gId = PREVIEW_ID): UserEquipMaterial | null {
    const material = this.getMaterialById(id);
    if (!material) return null;
    const equip = new UserEquipMaterial(material, gId);
    equip.wearState = wearState;
    return equip;
  }

  get slotTypes(): number[] {
    return rowsOf('equipBasicSetting').map(({ type }) => type);
  }
  /** Returns a slot as it is stored. `getEquipPosInfo` adds the cost of its next level. */
  getPosInfo(slot: number) {
    return getUserGenData().get(EquipmentSlots.byId(slot));
  }
  getEquipPosInfo(slot: number): EquipPosInfo {
    const { equipmentId: id, equipmentType: type, equipmentLevel: level } = this.getPosInfo(slot);
    return { id, type, level, basicCfg: EquipData.getStrengthenCfg(type, level) };
  }

  private get equippedItems(): UserEquipMaterial[] {
    return this.getMyMaterials().filter((equip) => equip.isEquipped);
  }
  /** Returns the equipped items in the order of their slots. `withDefaults` fills empty slots with initial items. */
  getBodyEquips(withDefaults = false): UserEquipMaterial[] {
    const { equippedItems } = this;
    const items = this.slotTypes.map((slot) => {
      const equip = equippedItems.find(({ type }) => type === slot);
      if (equip || !withDefaults) return equip;
      return this.previewEquip(EquipData.getBasicCfg(slot)?.initEquip ?? 0);
    });
    return items.filter((equip) => equip != null);
  }
  /** Items in the inventory. */
  get packageEquips(): UserEquipMaterial[] {
    return this.getMyMaterials().filter((equip) => !equip.isEquipped);
  }
  /** Returns the equipped item of a slot. */
  getBodyEquip(slot: number, exceptGId = -1): UserEquipMaterial | undefined {
    return this.equippedItems.find(({ type, gId }) => type === slot && gId !== exceptGId);
  }
  get haveUpgradeEquip(): boolean {
    return this.equippedItems.some((equip) => equip.canUpgrade);
  }
  get haveBetterEquip(): boolean {
    const { equippedQualities } = this;
    return this.packageEquips.some(({ type, quality }) => quality > (equippedQualities.get(type) ?? 0));
  }
  /** Quality of the equipped item in each slot. */
  get equippedQualities(): Map<number, number> {
    return new Map(this.equippedItems.map(({ type, quality }) => [type, quality]));
  }

  /** Returns the bonuses of all equipped items for a training camp or the house. */
  getAttrByCastleType(castleType: number): BonusSums {
    return getEquipBonuses(getUserGenData(), castleType);
  }
  /** Returns the attributes that equipment adds to each career, as texts. */
  getAllCastleAttr(): EquipPropertyInfo[] {
    return careers.map((castleType) => {
      const sum = this.getAttrByCastleType(castleType);
      const atts = LISTED_ATTRIBUTES.map((id) => {
        const text = AttrData.getAttrTxt(`${id}:${sum[id] ?? 0}`);
        // Shortens the name of the attribute to two characters.
        return text.slice(0, 2) + text.slice(text.indexOf('+'));
      });
      return { castleType, atts };
    });
  }

  /** Upgrades a slot by one level, or all slots as far as the player can pay. */
  reqUpgradeEquip(scope: RequestScope, slot: number, callback: ResultCallback = null): void {
    if (scope === RequestScope.single) this.upgradeSlot(slot, callback);
    else this.upgradeAllSlots(slot, callback);
  }
  private upgradeSlot(slot: number, callback: ResultCallback): void {
    const { basicCfg, level } = this.getEquipPosInfo(slot);
    const onReply = withOptimisticPayment(
      basicCfg?.cost ?? '',
      createSuccessHandler(UPGRADE_ERROR, callback),
    );
    const upgradedSlot = { ...this.getPosInfo(slot), equipmentLevel: level + 1 };
    ProtoSendHelper.instance.EquipmentLevelUp(
      Number(RequestScope.single),
      slot,
      withOptimisticValue(EquipmentSlots.byId(slot), upgradedSlot, onReply),
    );
  }
  private upgradeAllSlots(slot: number, callback: ResultCallback): void {
    if (!this.haveUpgradeEquip) {
      showPlainToast('当前没有可强化的装备');
      return;
    }
    if (this._isUpgradingAll) return;
    this._isUpgradingAll = true;
    const handleReply = createSuccessHandler(UPGRADE_ERROR, callback);
    ProtoSendHelper.instance.EquipmentLevelUp(Number(RequestScope.all), slot, (reply) => {
      this._isUpgradingAll = false;
      handleReply(reply);
    });
  }
  /** Equips an item, or the best item for each slot. */
  reqWearEquip(scope: RequestScope, gId: number, callback: ResultCallback = null): void {
    if (scope !== RequestScope.single && !this.haveBetterEquip) {
      showPlainToast('当前没有更好的装备');
      return;
    }
    ProtoSendHelper.instance.EquipmentEquip(
      Number(scope),
      scope === RequestScope.single ? gId : -1,
      createSuccessHandler('EquipmentEquip error code:', callback),
    );
  }
  /** Dismantles items into materials. */
  reqRecycleEquip(gIds: number[], callback: RewardCallback = null): void {
    ProtoSendHelper.instance.EquipmentDecompose(
      gIds,
      createRewardHandler('EquipmentDecompose error code:', (result, reward) => {
        callback?.(result, reward);
        showAward(reward);
      }),
    );
  }

  // All below is unused so far, meant for screens that show the levels of all slots.
  get posIntensifyInfo(): Record<number, EquipPosInfo> {
    return Object.fromEntries(this.slotTypes.map((slot) => [slot, this.getEquipPosInfo(slot)]));
  }
}
