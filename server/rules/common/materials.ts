// Everything that can be owned comes and goes here. Texts are "type:id:count#type:id:count".

import { BonusItem, BonusWrapper } from '../../../src/base/bonus';
import { DAY_MS } from '../../../src/base/dateUtil';
import { randByWeight } from '../../../src/base/randomUtil';
import {
  type Buffs,
  countedMaterials,
  Equips,
  Fashions,
  Gems,
  Global,
  Heroes,
  Tactics,
  timedMaterials,
} from '../../../src/data/cells';
import { EQUIP_IN_BAG, GemData } from '../../../src/data/equipData';
import { FashionData } from '../../../src/data/featureData';
import { HeroData } from '../../../src/data/heroData';
import { headOfHero } from '../../../src/data/items';
import { MaterialType } from '../../../src/data/materialType';
import { byId, rowsOf, splitList, splitNumbers } from '../../../src/data/tables';
import type { RequestContext, TransactionContext } from '../../net/requestContext';
import { Code, refuse } from '../../net/rules';
import type { Player } from '../../player/player';
import { countTask, TaskType } from './counters';
import { addToTeam } from './tactics';

/** Later than any date that the client tells from "for ever". */
const NEVER_EXPIRES = 1e14;
const MAX_OWNED = 1e12;
/** Added before rounding down: to the computer 1.15 × 100 is a little less than 115. */
const EPSILON = 1e-6;
/** So many pieces come instead of a hero whom the player has already. */
const PIECES_PER_DUPLICATE = 10;
/** So much practice comes instead of tactics that the player has already. */
const EXP_PER_DUPLICATE = 20;
/** Heroes of these qualities have a picture for the player's badge. */
const HEAD_QUALITY = 4;

const headRow = byId('headItems');
const chestRow = byId('randomItems');

/** The same material only once, whole counts; entries without a count are left out. */
export function parse(text: string, times = 1): BonusItem[] {
  const merged = new BonusWrapper();
  for (const item of BonusWrapper.parseFromString(text, true).getAllBonuses()) {
    item.count = Math.floor(item.count * times + EPSILON);
    if (item.materialType > 0 && item.count > 0) merged.addBonusItem(item);
  }
  return merged.getAllBonuses();
}
export const serializeItems = (items: BonusItem[]): string => new BonusWrapper(items).bonusWrapperToString();
export const joinRewards = (...texts: string[]): string =>
  serializeItems(parse(texts.filter(Boolean).join('#')));

export function countOf(player: Player, type: number, id: number): number {
  const count = (all: [number, { mId: number; count?: number }][]): number =>
    all.reduce((sum, [, each]) => sum + (each.mId === id ? (each.count ?? 1) : 0), 0);
  if (countedMaterials[type]) return player.get(countedMaterials[type].at(id));
  if (timedMaterials[type]) return count(player.all(timedMaterials[type]));
  if (type === MaterialType.GEM) return count(player.all(Gems));
  if (type === MaterialType.EQUIP) return count(player.all(Equips));
  const single = {
    [MaterialType.HERO]: Heroes,
    [MaterialType.TACTICS]: Tactics,
    [MaterialType.FASHION]: Fashions,
  }[type];
  return single && player.has(single.at(id)) ? 1 : 0;
}

/** Gives the reward and returns its text, for the answer: boxes are opened as they come. */
export function grant(context: TransactionContext, bonusText: string, times = 1): string {
  const opened = parse(bonusText, times).map((item) =>
    item.materialType === MaterialType.CHEST ? openBoxes(item.materialId, item.count) : item.bonusToString(),
  );
  const items = drawGemEffects(parse(opened.join('#')));
  for (const { materialType, materialId, count, ext0 } of items)
    add(context, materialType, materialId, count, Number(ext0));
  return serializeItems(items);
}

/** Gems get their effects before they are given, and the text tells of them. */
function drawGemEffects(items: BonusItem[]): BonusItem[] {
  const result = new BonusWrapper();
  for (const item of items) {
    const { materialType, materialId, count, ext0 } = item;
    if (materialType !== MaterialType.GEM || ext0) result.addBonusItem(item);
    else
      for (let i = 0; i < count; i++)
        result.addBonusItem(
          BonusItem.parseFromTypeIdCount(materialType, materialId, 1, drawGemEntry(materialId)),
        );
  }
  return result.getAllBonuses();
}

/** What a price takes: each material once, whatever else its entries say. */
export function priceOf(costText: string, times = 1): BonusItem[] {
  const price = new BonusWrapper();
  for (const { materialType, materialId, count } of parse(costText, times))
    price.addBonusItem(new BonusItem(materialType, materialId, count));
  return price.getAllBonuses();
}

/** Takes the whole price, or refuses without having taken anything. */
export function pay({ player }: TransactionContext, costText: string, times = 1): void {
  const items = priceOf(costText, times);
  for (const { materialType, materialId, count } of items) {
    if (!countedMaterials[materialType]) refuse(`${materialType}:${materialId} can't be paid with`);
    if (countOf(player, materialType, materialId) < count)
      refuse(`not enough of ${materialType}:${materialId}`, Code.NOT_ENOUGH);
  }
  for (const { materialType, materialId, count } of items)
    player.set(
      countedMaterials[materialType]!.at(materialId),
      countOf(player, materialType, materialId) - count,
    );
}

export function canPay(player: Player, costText: string, times = 1): boolean {
  return priceOf(costText, times).every(
    ({ materialType, materialId, count }) => countOf(player, materialType, materialId) >= count,
  );
}

function add(context: RequestContext, type: number, id: number, count: number, effect = 0): void {
  const { player } = context;
  if (countedMaterials[type]) {
    const cell = countedMaterials[type].at(id);
    player.set(cell, Math.min(player.get(cell) + count, MAX_OWNED));
  } else if (timedMaterials[type])
    addTime(context, timedMaterials[type], id, type === MaterialType.BUFF ? count * DAY_MS : NEVER_EXPIRES);
  else if (type === MaterialType.HERO) addHero(context, id, count);
  else if (type === MaterialType.TACTICS) addTactics(player, id, count);
  else if (type === MaterialType.FASHION) {
    if (player.has(Fashions.at(id))) return;
    const isFirst = player.ids(Fashions).length === 0;
    player.set(Fashions.at(id), { mId: id });
    // An outfit comes with its skill; that of the one everybody begins with is learnt.
    if (!isFirst) addTactics(player, Number(FashionData.getFashionBasicSetting(id)!.skill), 1);
  } else if (type === MaterialType.EQUIP) {
    for (let i = 0; i < count; i++)
      player.set(Equips.at(player.freeId(Equips)), { mId: id, wearState: EQUIP_IN_BAG });
  } else if (type === MaterialType.GEM) addGem(player, id, effect, count);
  else throw new Error(`no material ${type}:${id}`);
}

/** One cell for each kind; more of the same lasts longer. */
function addTime({ player, now }: RequestContext, cells: typeof Buffs, id: number, duration: number): void {
  const [gId, known] = player.all(cells).find(([, { mId }]) => mId === id) ?? [player.freeId(cells)];
  const end = Math.max(now, known?.expiredTime ?? 0);
  player.set(cells.at(gId), { mId: id, expiredTime: Math.min(end + duration, NEVER_EXPIRES) });
}

function addHero(context: RequestContext, id: number, count: number): void {
  const { player } = context;
  const row = HeroData.getHeroCfg(id);
  if (!row) throw new Error(`no hero ${id}`);
  const known = player.get(Heroes.at(id));
  const hero = known ?? { mId: id, heroStar: 1, heroPiece: 0, force: 0 };
  const heroPiece = hero.heroPiece + PIECES_PER_DUPLICATE * (known ? count : count - 1);
  player.set(Heroes.at(id), { ...hero, heroPiece });
  if (known) return;
  const kinds = player.get(Global.heroKinds);
  if (!kinds.includes(id)) player.set(Global.heroKinds, [...kinds, id]);
  countTask(context, TaskType.ownHeroes);
  if (row.heroQuality >= HEAD_QUALITY && headRow(headOfHero(id)))
    add(context, MaterialType.HEAD, headOfHero(id), 1);
}

function addTactics(player: Player, id: number, count: number): void {
  const known = player.get(Tactics.at(id));
  const exp = known.exp + EXP_PER_DUPLICATE * (known.level > 0 ? count : count - 1);
  if (known.level === 0) addToTeam(player, id);
  player.set(Tactics.at(id), { ...known, exp, level: known.level || 1 });
}

/** Gems of one kind with one effect lie in one stack. */
export function addGem(player: Player, id: number, entryId: number, count: number): number {
  const [gId, known] = player.all(Gems).find(([, gem]) => gem.mId === id && gem.entryId === entryId) ?? [
    player.freeId(Gems),
  ];
  const gem = known ?? { mId: id, count: 0, newFlag: 1, entryId, wearFlag: 0, lockFlag: 0 };
  player.set(Gems.at(gId), { ...gem, count: gem.count + count });
  return gId;
}

export function drawGemEntry(gemId: number): number {
  const groups = splitNumbers(GemData.getBasicCfgs(gemId)?.defaultEntryGroup);
  const entries = rowsOf('entrySetting').filter((row) => groups.includes(row.group));
  if (entries.length === 0) throw new Error(`no gem ${gemId}`);
  return entries[Math.floor(Math.random() * entries.length)].id;
}

/** What is in so many boxes of a kind. */
export function openBoxes(id: number, count: number): string {
  const row = chestRow(id);
  if (!row) return refuse(`no box ${id}`);
  const entries = splitList(row.contents).map((entry) => entry.split('|'));
  const weights = entries.map(([weight]) => Number(weight));
  const rewards: string[] = [];
  for (let i = 0; i < row.draws * count; i++) rewards.push(entries[randByWeight(weights, Math.random)][1]);
  return joinRewards(...rewards);
}
