// The players whose screens are filmed, made by the server's own rules.

import type { Deal } from '../../server/net/turn';
import { rules } from '../../server/rules';
import { give } from '../../server/rules/common/materials';
import { Offer, offerPack } from '../../server/rules/common/offers';
import type { GameServer } from '../../server/server';
import { DAY_MS } from '../../src/base/dateUtil';
import { Gems, Items, Level, LevelGifts, Money } from '../../src/data/cells';
import { GemUse } from '../../src/data/equipData';
import { Currency } from '../../src/data/items';
import { MaterialType } from '../../src/data/materialType';
import type { TableName } from '../../src/data/rows';
import { rowsOf } from '../../src/data/tables';

/** A count that takes as much room as counts can. */
const RICH = 9_990_000_000;

const each = (table: TableName, kind: number, count = 1): string =>
  (rowsOf(table) as readonly { id: number }[]).map(({ id }) => `${kind}:${id}:${count}`).join('#');

function reach(turn: Deal, level: number): void {
  turn.player.set(Level.passed, level);
  turn.player.set(Level.stars, Array(level).fill(2));
  rules.ShopRefresh(turn, { shopId: 1 });
}
function choose(turn: Deal, ...heroIdList: number[]): void {
  rules.FormationUpdate(turn, { formationId: 0, formationName: '', heroIdList, skillIdList: [] });
}
function train(turn: Deal, levels: number): void {
  for (const campId of [1, 2, 3, 4, 5, 6])
    for (let i = 0; i < levels; i++) rules.CampUpgrade(turn, { campId, oneKeyFlag: 0 });
}

export const players = {
  new() {},
  /** Can pay for some things and not for others. */
  middle(turn: Deal): void {
    reach(turn, 22);
    give(
      turn,
      `${each('basicCurrency', MaterialType.MONEY, 1_000_000)}#${each('basicItems', MaterialType.ITEM, 1_000_000)}`,
    );
    train(turn, 11);
    for (const id of turn.player.ids(Items)) turn.player.set(Items.at(id), 18);
    turn.player.set(Money.at(Currency.gold), 186_400);
    turn.player.set(Money.at(Currency.diamonds), 64);
    give(turn, '6:102:1#6:202:1#6:302:1#10:11:1#11:11:2');
    choose(turn, 101, 301, 201, 501, 102, 202, 0, 0);
  },
  /** Has everything, in counts that are as wide as they get. */
  late(turn: Deal): void {
    reach(turn, 60);
    give(
      turn,
      `${each('basicCurrency', MaterialType.MONEY, RICH)}#${each('basicItems', MaterialType.ITEM, RICH)}`,
    );
    give(turn, `${each('heroItems', MaterialType.HERO)}#${each('equipItems', MaterialType.EQUIP)}`);
    give(turn, `${each('gemItems', MaterialType.GEM, 3)}#${each('fashionSetting', MaterialType.FASHION)}`);
    train(turn, 37);
    rules.EquipmentEquip(turn, { oneKeyFlag: 1, equipmentId: 0 });
    rules.GemEquip(turn, { gemId: turn.player.ids(Gems)[0], opFlag: GemUse.putIn, exchangeGemId: 0 });
    choose(turn, 101, 301, 201, 501, 102, 202, 302, 402);
    for (const packageId of Object.values(Offer)) offerPack(turn, packageId);
    turn.player.set(LevelGifts.at(1), { packageId: 1, endTime: turn.now + DAY_MS, buyFlag: 0 });
  },
} satisfies Record<string, (turn: Deal) => void>;
export type PlayerName = keyof typeof players;

const ZONE = 1;
const NAMES: Record<PlayerName, string> = { new: '小竹叶', middle: '山风', late: '椰果剑客' };

/** The account that logs in as this player. */
export async function createPlayer({ game, port }: GameServer, name: PlayerName): Promise<string> {
  const answer = await fetch(`http://localhost:${port}/host/guest`, { method: 'POST', body: '{}' });
  const account = (await answer.json()) as { username: string };
  const uid = game.store.createPlayer(account.username, ZONE, NAMES[name], Date.now());
  game.act(uid, 'film', players[name]);
  return JSON.stringify(account);
}
