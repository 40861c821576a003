// Equipment: six slots, each with its own level.

import type { DeepReadonly } from '../../src/base/ids';
import { EQUIPPED, EquipData, IN_INVENTORY } from '../../src/data/equipData';
import { FeatureId } from '../../src/data/features';
import { Equipment, EquipmentSlots, type StoredEquipment } from '../../src/data/storedValues';
import { byId, rowsOf } from '../../src/data/tables';
import type { TransactionContext } from '../net/requestContext';
import { mapSkippingErrors, throwRequestError } from '../net/requestHandler';
import type { Player } from '../player/player';
import { addTaskProgress, TaskType } from './common/counters';
import { canPay, grant, joinRewards, pay } from './common/materials';
import { requireFeature } from './common/modules';

const itemRow = byId('equipItems');

const slotOf = (player: Player, type: number) => player.get(EquipmentSlots.byId(type));
export const equippedIn = (player: Player, type: number): DeepReadonly<StoredEquipment> | null =>
  player.get(Equipment.byId(slotOf(player, type).equipmentId));

/** Returns the quality of the equipped item, or 0 if the slot is empty. */
function equippedQuality(player: Player, type: number): number {
  const item = equippedIn(player, type);
  return item ? itemRow(item.mId)!.quality : 0;
}

/** Returns an owned item. `gId` is its ID, whereas `mId` is the ID of its kind. */
function requireEquip(player: Player, gId: number) {
  const item = player.get(Equipment.byId(gId)) ?? throwRequestError(`no equipment ${gId}`);
  return { ...item, row: itemRow(item.mId)! };
}

function equip(player: Player, gId: number): void {
  const { mId, row } = requireEquip(player, gId);
  const slot = slotOf(player, row.type);
  const previousEquip = equippedIn(player, row.type);
  if (previousEquip)
    player.set(Equipment.byId(slot.equipmentId), { ...previousEquip, wearState: IN_INVENTORY });
  player.set(Equipment.byId(gId), { mId, wearState: EQUIPPED });
  player.set(EquipmentSlots.byId(row.type), { ...slot, equipmentId: gId });
}

/** Returns the price of a slot's next level, or null if it can't be upgraded. */
function costOf(player: Player, type: number): string | null {
  const upgradeRow = EquipData.getStrengthenCfg(type, slotOf(player, type).equipmentLevel);
  return upgradeRow && !upgradeRow.isMax && equippedIn(player, type) ? upgradeRow.cost : null;
}
function upgradeSlot(context: TransactionContext, type: number): void {
  const slot = slotOf(context.player, type);
  pay(context, costOf(context.player, type) ?? throwRequestError(`slot ${type} can't be upgraded`));
  context.player.set(EquipmentSlots.byId(type), { ...slot, equipmentLevel: slot.equipmentLevel + 1 });
  addTaskProgress(context, TaskType.upgradeEquips);
}
/** Returns the slot with the lowest level whose upgrade the player can afford. */
function nextSlotToUpgrade(player: Player): number | undefined {
  return rowsOf('equipBasicSetting')
    .map(({ type }) => type)
    .filter((type) => {
      const cost = costOf(player, type);
      return cost !== null && canPay(player, cost);
    })
    .sort((a, b) => slotOf(player, a).equipmentLevel - slotOf(player, b).equipmentLevel)[0];
}

export const equipmentHandlers = requireFeature(FeatureId.RoleEquip, {
  /** Upgrades a slot, or all that the player can pay for if `oneKeyFlag` is 1. `equipmentId` is the type of a slot here. */
  EquipmentLevelUp(context, { oneKeyFlag, equipmentId: slotType }) {
    const { player } = context;
    if (oneKeyFlag !== 1) {
      upgradeSlot(context, slotType);
      return;
    }
    let type = nextSlotToUpgrade(player);
    if (type === undefined) throwRequestError('no slot can be upgraded');
    while (type !== undefined) {
      upgradeSlot(context, type);
      type = nextSlotToUpgrade(player);
    }
  },

  /** Equips an item, or the best one for each slot if `oneKeyFlag` is 1. */
  EquipmentEquip({ player }, { oneKeyFlag, equipmentId }) {
    if (oneKeyFlag !== 1) {
      if (requireEquip(player, equipmentId).wearState === EQUIPPED) throwRequestError('already equipped');
      equip(player, equipmentId);
      return;
    }
    let hasChanged = false;
    for (const gId of player.ids(Equipment)) {
      const { wearState, row } = requireEquip(player, gId);
      if (wearState === EQUIPPED || row.quality <= equippedQuality(player, row.type)) continue;
      equip(player, gId);
      hasChanged = true;
    }
    if (!hasChanged) throwRequestError('no better equipment');
  },

  EquipmentDecompose(context, { equipmentList }) {
    const { player } = context;
    const rewards = mapSkippingErrors(equipmentList, (gId) => {
      const { wearState, row } = requireEquip(player, gId);
      if (wearState === EQUIPPED) throwRequestError(`equipment ${gId} is equipped`);
      player.set(Equipment.byId(gId), null);
      return EquipData.getEquipCfg(row.type, row.quality)!.exchange;
    });
    return { rewards: grant(context, joinRewards(...rewards)) };
  },
});
