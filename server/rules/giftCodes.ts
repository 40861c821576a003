// Gift codes and their rewards.

import { HOUR_MS } from '../../src/base/dateUtil';
import { Chest, chest, concatRewards, diamonds, gold, Item, item } from '../../src/data/items';
import { materialTables } from '../../src/data/materialType';
import { rowsOf } from '../../src/data/tables';
import type { RequestContext } from '../net/requestContext';
import { throwRequestError } from '../net/requestHandler';
import { isPublic } from '../settings';
import { parseItems } from './common/materials';

/** Codes of local servers. Public ones reject them, because everyone can read them here. */
export const GIFT_CODES: Record<string, string> = {
  PAW666: concatRewards(diamonds(100), item(Item.recruitTicket, 2)),
  PAW888: concatRewards(gold(8888), chest(Chest.training, 2)),
  CARROT: concatRewards(chest(Chest.silver), item(Item.fish, 5)),
};

/** Result code for which the client says that a limit is reached. */
const LIMIT_REACHED = -10010007;
/** Limit of wrong codes per player and hour, so that codes can't be guessed. */
const MAX_WRONG_CODES = 20;
const wrongCodeCounts = new Map<number, number>();
/** The hour of `wrongCodeCounts`, in hours since 1970. */
let countedHour = 0;

/** Whether a text like "1:2:100" contains an existing item and its count. Operators may have mistyped it. */
const isValidItem = (text: string): boolean =>
  parseItems(text).some(({ materialType, materialId }) =>
    rowsOf(materialTables[materialType]).some(({ id }) => id === materialId),
  );

/** Returns the reward of a code in capital letters. Operators add codes to the database, also while the server runs. */
export function getGiftCodeReward({ player: { uid }, now, server }: RequestContext, code: string): string {
  const hour = Math.floor(now / HOUR_MS);
  if (hour !== countedHour) wrongCodeCounts.clear();
  countedHour = hour;
  const wrongCodeCount = wrongCodeCounts.get(uid) ?? 0;
  if (wrongCodeCount >= MAX_WRONG_CODES) throwRequestError('too many wrong codes', LIMIT_REACHED);
  if (!isPublic(server.settings) && Object.hasOwn(GIFT_CODES, code)) return GIFT_CODES[code];
  const sql = "SELECT value AS reward FROM shared WHERE collection = 'giftCodes' AND UPPER(id) = ?";
  const reward = server.store.db.get<{ reward: string }>(sql, code)?.reward;
  if (reward === undefined) {
    wrongCodeCounts.set(uid, wrongCodeCount + 1);
    throwRequestError('no such code');
  }
  if (!reward.split('#').every(isValidItem))
    throwRequestError(`code ${code} has the invalid reward "${reward}"`);
  return reward;
}
