// What the player wears: six places, each with a level of its own.

import type { DeepReadonly } from '../../src/base/ids';
import { type EquipCell, EquipSlots, Equips } from '../../src/data/cells';
import { EQUIP_IN_BAG, EQUIP_WORN, EquipData } from '../../src/data/equipData';
import { ModuleId } from '../../src/data/features';
import { byId, rowsOf } from '../../src/data/tables';
import type { TransactionContext } from '../net/requestContext';
import { mapAllowed, refuse } from '../net/rules';
import type { Player } from '../player/player';
import { countTask, TaskType } from './common/counters';
import { canPay, grant, joinRewards, pay } from './common/materials';
import { requireFeature } from './common/modules';

const itemRow = byId('equipItems');

const slotOf = (player: Player, type: number) => player.get(EquipSlots.at(type));
export const equippedIn = (player: Player, type: number): DeepReadonly<EquipCell> | null =>
  player.get(Equips.at(slotOf(player, type).equipmentId));

function requireEquip(player: Player, gId: number) {
  const piece = player.get(Equips.at(gId)) ?? refuse(`no piece ${gId}`);
  return { ...piece, row: itemRow(piece.mId)! };
}

function equip(player: Player, gId: number): void {
  const { mId, row } = requireEquip(player, gId);
  const slot = slotOf(player, row.type);
  const old = equippedIn(player, row.type);
  if (old) player.set(Equips.at(slot.equipmentId), { ...old, wearState: EQUIP_IN_BAG });
  player.set(Equips.at(gId), { mId, wearState: EQUIP_WORN });
  player.set(EquipSlots.at(row.type), { ...slot, equipmentId: gId });
}

function costOf(player: Player, type: number): string | null {
  const step = EquipData.getStrengthenCfg(type, slotOf(player, type).equipmentLevel);
  return step && !step.isMax && equippedIn(player, type) ? step.cost : null;
}
function upgradeSlot(context: TransactionContext, type: number): void {
  const slot = slotOf(context.player, type);
  pay(context, costOf(context.player, type) ?? refuse(`place ${type} can't get stronger`));
  context.player.set(EquipSlots.at(type), { ...slot, equipmentLevel: slot.equipmentLevel + 1 });
  countTask(context, TaskType.strengthen);
}
/** The weakest place that can be paid for. */
function nextSlotToUpgrade(player: Player): number | undefined {
  return rowsOf('equipBasicSetting')
    .map(({ type }) => type)
    .filter((type) => {
      const cost = costOf(player, type);
      return cost !== null && canPay(player, cost);
    })
    .sort((a, b) => slotOf(player, a).equipmentLevel - slotOf(player, b).equipmentLevel)[0];
}

export const equipmentRules = requireFeature(ModuleId.RoleEquip, {
  EquipmentLevelUp(context, { oneKeyFlag, equipmentId: place }) {
    const { player } = context;
    if (oneKeyFlag !== 1) {
      upgradeSlot(context, place);
      return;
    }
    let next = nextSlotToUpgrade(player) ?? refuse('nothing can get stronger');
    while (next) {
      upgradeSlot(context, next);
      next = nextSlotToUpgrade(player) ?? 0;
    }
  },

  EquipmentEquip({ player }, { oneKeyFlag, equipmentId }) {
    if (oneKeyFlag !== 1) {
      if (requireEquip(player, equipmentId).wearState === EQUIP_WORN) refuse('worn already');
      equip(player, equipmentId);
      return;
    }
    let better = false;
    for (const gId of player.ids(Equips)) {
      const { wearState, row } = requireEquip(player, gId);
      const worn = equippedIn(player, row.type);
      if (wearState === EQUIP_WORN || row.quality <= (worn ? itemRow(worn.mId)!.quality : 0)) continue;
      equip(player, gId);
      better = true;
    }
    if (!better) refuse('nothing better');
  },

  EquipmentDecompose(context, { equipmentList }) {
    const { player } = context;
    const rewards = mapAllowed(equipmentList, (gId) => {
      const { wearState, row } = requireEquip(player, gId);
      if (wearState === EQUIP_WORN) refuse(`piece ${gId} is worn`);
      player.set(Equips.at(gId), null);
      return EquipData.getEquipCfg(row.type, row.quality)!.exchange;
    });
    return { rewards: grant(context, joinRewards(...rewards)) };
  },
});
