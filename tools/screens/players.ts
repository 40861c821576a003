// Creates players in different stages of the game for screenshots, by calling the server's request handlers.

import type { TransactionContext } from '../../server/net/requestContext';
import { RequestError } from '../../server/net/requestHandler';
import { requestHandlers } from '../../server/rules';
import { grant } from '../../server/rules/common/materials';
import { OfferTrigger, offerPack } from '../../server/rules/common/offers';
import type { RunningServer } from '../../server/server';
import { DAY_MS } from '../../src/base/dateUtil';
import { GemOperation } from '../../src/data/equipData';
import { Currency, concatRewards, heroCard } from '../../src/data/items';
import { LevelData } from '../../src/data/levelData';
import { MaterialType } from '../../src/data/materialType';
import type { TableName } from '../../src/data/rows';
import { Gems, Items, Level, LevelGifts, Money, Teams } from '../../src/data/storedValues';
import { rowsOf } from '../../src/data/tables';

/** Large amount, displayed as "9990M" or "99.90亿". */
const LARGE_AMOUNT = 9_990_000_000;

/** Returns a reward text with each row of an item table: "type:ID:count#…". */
const allAsRewards = (table: TableName, materialType: number, count = 1): string =>
  (rowsOf(table) as readonly { id: number }[]).map(({ id }) => `${materialType}:${id}:${count}`).join('#');

/** Marks the first levels as won with two stars each, and adds the shop goods that they unlock. */
function winLevels(context: TransactionContext, level: number): void {
  context.player.set(Level.lastWonLevel, level);
  context.player.set(Level.stars, Array(level).fill(2));
  requestHandlers.ShopRefresh(context, { shopId: 1 });
}
/**
 * Sets the team of eight slots. Hero IDs start with the career, such as 3 for archers (`HeroCareer`). 0 is an empty
 * slot.
 */
function setTeam(context: TransactionContext, ...heroIdList: number[]): void {
  const { formationName } = context.player.get(Teams.byId(0));
  requestHandlers.FormationUpdate(context, { formationId: 0, formationName, heroIdList, skillIdList: [] });
}
function upgradeCamps(context: TransactionContext, levels: number): void {
  for (const campId of [1, 2, 3, 4, 5, 6])
    for (let i = 0; i < levels; i++) requestHandlers.CampUpgrade(context, { campId, oneKeyFlag: 0 });
}

/** Ignores a rejected request. Some tests set up a player repeatedly, and the first call already had the effect. */
function ignoreRequestErrors(callHandler: () => void): void {
  try {
    callHandler();
  } catch (error) {
    if (!(error instanceof RequestError)) throw error;
  }
}

/** Functions that bring a new player to a stage of the game. */
export const playerSetups = {
  /** Leaves the player as the server creates it. */
  new() {},
  /** A player who can afford only some upgrades. */
  midgame(context: TransactionContext): void {
    winLevels(context, 22);
    // Enough for the upgrades.
    grant(
      context,
      concatRewards(
        allAsRewards('basicCurrency', MaterialType.MONEY, 1_000_000),
        allAsRewards('basicItems', MaterialType.ITEM, 1_000_000),
      ),
    );
    upgradeCamps(context, 11);
    // Leave only small amounts.
    for (const id of context.player.ids(Items)) context.player.set(Items.byId(id), 18);
    context.player.set(Money.byId(Currency.gold), 186_400);
    context.player.set(Money.byId(Currency.diamonds), 64);
    grant(
      context,
      concatRewards(
        ...[102, 202, 302].map((hero) => heroCard(hero)),
        `${MaterialType.EQUIP}:11:1`,
        `${MaterialType.GEM}:11:2`,
      ),
    );
    setTeam(context, 101, 301, 201, 501, 102, 202, 0, 0);
  },
  /** A player who owns everything, in large amounts. */
  endgame(context: TransactionContext): void {
    winLevels(context, LevelData.getCopyList().length);
    grant(
      context,
      concatRewards(
        allAsRewards('basicCurrency', MaterialType.MONEY, LARGE_AMOUNT),
        allAsRewards('basicItems', MaterialType.ITEM, LARGE_AMOUNT),
        allAsRewards('heroItems', MaterialType.HERO),
        allAsRewards('equipItems', MaterialType.EQUIP),
        allAsRewards('gemItems', MaterialType.GEM, 3),
        allAsRewards('fashionSetting', MaterialType.FASHION),
      ),
    );
    upgradeCamps(context, 37);
    ignoreRequestErrors(() => requestHandlers.EquipmentEquip(context, { oneKeyFlag: 1, equipmentId: 0 }));
    const gemId = context.player.ids(Gems)[0];
    ignoreRequestErrors(() =>
      requestHandlers.GemEquip(context, { gemId, opFlag: GemOperation.insert, exchangeGemId: 0 }),
    );
    setTeam(context, 101, 301, 201, 501, 102, 202, 302, 402);
    for (const packageId of Object.values(OfferTrigger)) offerPack(context, packageId);
    context.player.set(LevelGifts.byId(1), { packageId: 1, endTime: context.now + DAY_MS, buyFlag: 0 });
  },
} satisfies Record<string, (context: TransactionContext) => void>;
export type PlayerStage = keyof typeof playerSetups;

const ZONE_ID = 1;
const NICKNAMES: Record<PlayerStage, string> = { new: '小竹叶', midgame: '山风', endgame: '椰果剑客' };

/** Creates a player, and returns the account that the client stores for its login. */
export async function createPlayer({ game, port }: RunningServer, stage: PlayerStage): Promise<string> {
  const response = await fetch(`http://localhost:${port}/host/guest`, { method: 'POST', body: '{}' });
  const account = (await response.json()) as { username: string };
  const uid = game.store.createPlayer(account.username, ZONE_ID, NICKNAMES[stage], Date.now());
  game.runForPlayer(uid, 'screens', playerSetups[stage]);
  return JSON.stringify(account);
}
