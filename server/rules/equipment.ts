// What the player wears: six places, each with a level of its own.

import type { Fixed } from '../../src/base/ids';
import { type EquipCell, Equips, Slots } from '../../src/data/cells';
import { EquipData, IN_BAG, WORN } from '../../src/data/equipData';
import { ModuleId } from '../../src/data/features';
import { byId, rowsOf } from '../../src/data/tables';
import { each, refuse } from '../net/rules';
import type { Deal } from '../net/turn';
import type { Player } from '../player/player';
import { countTask, TaskType } from './common/counters';
import { canPay, give, joinRewards, pay } from './common/materials';
import { behind } from './common/modules';

const itemRow = byId('equipItems');

const slotOf = (player: Player, type: number) => player.get(Slots.at(type));
export const wornIn = (player: Player, type: number): Fixed<EquipCell> | null =>
  player.get(Equips.at(slotOf(player, type).equipmentId));

function requirePiece(player: Player, gId: number) {
  const piece = player.get(Equips.at(gId)) ?? refuse(`no piece ${gId}`);
  return { ...piece, row: itemRow(piece.mId)! };
}

function wear(player: Player, gId: number): void {
  const { mId, row } = requirePiece(player, gId);
  const slot = slotOf(player, row.type);
  const old = wornIn(player, row.type);
  if (old) player.set(Equips.at(slot.equipmentId), { ...old, wearState: IN_BAG });
  player.set(Equips.at(gId), { mId, wearState: WORN });
  player.set(Slots.at(row.type), { ...slot, equipmentId: gId });
}

function costOf(player: Player, type: number): string | null {
  const step = EquipData.getStrengthenCfg(type, slotOf(player, type).equipmentLevel);
  return step && !step.isMax && wornIn(player, type) ? step.cost : null;
}
function strengthen(turn: Deal, type: number): void {
  const slot = slotOf(turn.player, type);
  pay(turn, costOf(turn.player, type) ?? refuse(`place ${type} can't get stronger`));
  turn.player.set(Slots.at(type), { ...slot, equipmentLevel: slot.equipmentLevel + 1 });
  countTask(turn, TaskType.strengthen);
}
/** The weakest place that can be paid for. */
function nextPlace(player: Player): number | undefined {
  return rowsOf('equipBasicSetting')
    .map(({ type }) => type)
    .filter((type) => {
      const cost = costOf(player, type);
      return cost !== null && canPay(player, cost);
    })
    .sort((a, b) => slotOf(player, a).equipmentLevel - slotOf(player, b).equipmentLevel)[0];
}

export const equipmentRules = behind(ModuleId.RoleEquip, {
  EquipmentLevelUp(turn, { oneKeyFlag, equipmentId: place }) {
    const { player } = turn;
    if (oneKeyFlag !== 1) {
      strengthen(turn, place);
      return;
    }
    let next = nextPlace(player) ?? refuse('nothing can get stronger');
    while (next) {
      strengthen(turn, next);
      next = nextPlace(player) ?? 0;
    }
  },

  EquipmentEquip({ player }, { oneKeyFlag, equipmentId }) {
    if (oneKeyFlag !== 1) {
      if (requirePiece(player, equipmentId).wearState === WORN) refuse('worn already');
      wear(player, equipmentId);
      return;
    }
    let better = false;
    for (const gId of player.ids(Equips)) {
      const { wearState, row } = requirePiece(player, gId);
      const worn = wornIn(player, row.type);
      if (wearState === WORN || row.quality <= (worn ? itemRow(worn.mId)!.quality : 0)) continue;
      wear(player, gId);
      better = true;
    }
    if (!better) refuse('nothing better');
  },

  EquipmentDecompose(turn, { equipmentList }) {
    const { player } = turn;
    const rewards = each(equipmentList, (gId) => {
      const { wearState, row } = requirePiece(player, gId);
      if (wearState === WORN) refuse(`piece ${gId} is worn`);
      player.set(Equips.at(gId), null);
      return EquipData.getEquipCfg(row.type, row.quality)!.exchange;
    });
    return { rewards: give(turn, joinRewards(...rewards)) };
  },
});
