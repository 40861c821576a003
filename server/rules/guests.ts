// Guests of the tavern. Food gives them experience.

import { BartenderData, CommonItemTableData } from '../../src/data/featureData';
import { FeatureId } from '../../src/data/features';
import { getReachedLevel } from '../../src/data/levelData';
import { MaterialType } from '../../src/data/materialType';
import { Guests } from '../../src/data/storedValues';
import { splitNumbers } from '../../src/data/tables';
import { checkInteger, throwRequestError } from '../net/requestHandler';
import type { Player } from '../player/player';
import { pay, priceOf, serializeItems } from './common/materials';
import { requireFeature } from './common/modules';

const MAX_FOOD = 10_000;

function requireGuest(player: Player, id: number) {
  const row = BartenderData.getBartenderCfgById(id) ?? throwRequestError(`no guest ${id}`);
  if (getReachedLevel(player) < row.unlockChapter) throwRequestError(`guest ${id} is locked`);
  return { row, guest: player.get(Guests.byId(id)) ?? { level: 1, exp: 0 } };
}

export const guestHandlers = requireFeature(FeatureId.Bartender, {
  BartenderExpUp(context, { bartenderId, cost }) {
    const { player } = context;
    const { row, guest } = requireGuest(player, bartenderId);
    if (guest.level >= row.maxLevel) throwRequestError('highest level');
    const food = priceOf(cost);
    if (food.length === 0) throwRequestError('no food');
    let { exp } = guest;
    for (const { materialType, materialId, count } of food) {
      if (materialType !== MaterialType.ITEM || !splitNumbers(row.cost).includes(materialId))
        throwRequestError('wrong food');
      // `parameter` is the experience that one piece gives.
      const { parameter = 0 } = CommonItemTableData.getBasicItemTableInfo(materialId) ?? {};
      exp += parameter * checkInteger(count, { max: MAX_FOOD });
    }
    pay(context, serializeItems(food));
    player.set(Guests.byId(bartenderId), { ...guest, exp });
  },
  BartenderLevelUp({ player }, { bartenderId }) {
    const { row, guest } = requireGuest(player, bartenderId);
    const upgradeRow = BartenderData.getChessAttentantLvUpCfg(bartenderId, guest.level);
    if (!upgradeRow || guest.level >= row.maxLevel || guest.exp < upgradeRow.costNum)
      throwRequestError('not enough experience');
    player.set(Guests.byId(bartenderId), { level: guest.level + 1, exp: guest.exp - upgradeRow.costNum });
  },
  BartenderUse({ player }, { bartenderId }) {
    const { row, guest } = requireGuest(player, bartenderId);
    // Guests with a negative `unlockChapter` can be used from the start.
    if (row.unlockChapter >= 0 && guest.level < row.maxLevel) throwRequestError('not enough experience');
    player.set(Guests.selectedId, bartenderId);
  },
});
