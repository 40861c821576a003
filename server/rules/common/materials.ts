// Grants and takes everything that players can own. Rewards and prices are texts like
// "type:id:count#type:id:count".

import { BonusItem, BonusWrapper } from '../../../src/base/bonus';
import { DAY_MS } from '../../../src/base/dateUtil';
import type { StoredValues } from '../../../src/base/ids';
import { GemData, IN_INVENTORY } from '../../../src/data/equipData';
import { FashionData } from '../../../src/data/featureData';
import { HeroData } from '../../../src/data/heroData';
import { profilePictureOf } from '../../../src/data/items';
import { MaterialType } from '../../../src/data/materialType';
import {
  type Buffs,
  countedMaterials,
  Equipment,
  Fashions,
  Gems,
  Heroes,
  PlayerValues,
  Tactics,
  timedMaterials,
} from '../../../src/data/storedValues';
import { byId, rowsOf, splitList, splitNumbers } from '../../../src/data/tables';
import type { RequestContext, TransactionContext } from '../../net/requestContext';
import { ResultCode, throwRequestError } from '../../net/requestHandler';
import type { Player } from '../../player/player';
import { addTaskProgress, TaskType } from './counters';
import { pickByWeight, pickRandom } from './random';
import { addToTeam } from './tactics';

/** Expiry time of permanent items, later than any date that the client displays. */
const NEVER_EXPIRES = 1e14;
const MAX_OWNED = 1e12;
/** Added before rounding down, because 1.15 × 100 is slightly less than 115 in floating point. */
const ROUNDING_TOLERANCE = 1e-6;
/** Hero pieces that replace a hero whom the player already owns. */
const PIECES_PER_DUPLICATE = 10;
/** Practice points that replace a tactic that the player already knows. */
const EXP_PER_DUPLICATE = 20;
/** Heroes of this quality or higher also unlock a profile picture. */
export const MIN_PROFILE_PICTURE_QUALITY = 4;

const profilePictureRow = byId('headItems');
const chestRow = byId('randomItems');

/** Materials that players own once or not at all, by material type. */
const uniqueMaterials: Record<number, StoredValues<unknown> | undefined> = {
  [MaterialType.HERO]: Heroes,
  [MaterialType.TACTICS]: Tactics,
  [MaterialType.FASHION]: Fashions,
};

/** Parses a reward text. Merges entries of the same item, rounds counts down and drops empty entries. */
export function parseItems(text: string, times = 1): BonusItem[] {
  const mergedItems = new BonusWrapper();
  for (const item of BonusWrapper.parseOrEmpty(text).getAllBonuses()) {
    item.count = Math.floor(item.count * times + ROUNDING_TOLERANCE);
    if (item.materialType > 0 && item.count > 0) mergedItems.addBonusItem(item);
  }
  return mergedItems.getAllBonuses();
}
export const serializeItems = (items: BonusItem[]): string => new BonusWrapper(items).bonusWrapperToString();
export const joinRewards = (...texts: string[]): string =>
  serializeItems(parseItems(texts.filter(Boolean).join('#')));

/** Returns how many of an item the player owns. */
export function countOf(player: Player, type: number, id: number): number {
  if (countedMaterials[type]) return player.get(countedMaterials[type].byId(id));
  if (uniqueMaterials[type]) return player.has(uniqueMaterials[type].byId(id)) ? 1 : 0;
  if (type === MaterialType.GEM) {
    // Gems with the same effect share a stack.
    const stacks = player.entries(Gems).filter(([, { mId }]) => mId === id);
    return stacks.reduce((sum, [, { count }]) => sum + count, 0);
  }
  // Other items are stored individually.
  const storedItems: StoredValues<{ mId: number } | null> | undefined =
    type === MaterialType.EQUIP ? Equipment : timedMaterials[type];
  return storedItems ? player.entries(storedItems).filter(([, { mId }]) => mId === id).length : 0;
}

/** Grants a reward and returns the granted items as text. Chests are opened immediately. */
export function grant(context: TransactionContext, bonusText: string, times = 1): string {
  const rewardTexts = parseItems(bonusText, times).map((item) =>
    item.materialType === MaterialType.CHEST
      ? drawChestContents(item.materialId, item.count)
      : item.bonusToString(),
  );
  // Parse the texts again, which merges items that several chests contained.
  const items = drawGemEffects(parseItems(rewardTexts.join('#')));
  for (const { materialType, materialId, count, ext0 } of items)
    addItem(context, materialType, materialId, count, Number(ext0));
  return serializeItems(items);
}

/** Draws the effects of new gems, so that the returned text contains them. */
function drawGemEffects(items: BonusItem[]): BonusItem[] {
  const result = new BonusWrapper();
  for (const item of items) {
    const { materialType, materialId, count, ext0: effect } = item;
    if (materialType !== MaterialType.GEM || effect) {
      result.addBonusItem(item);
      continue;
    }
    for (let i = 0; i < count; i++)
      result.addBonusItem(
        BonusItem.parseFromTypeIdCount(materialType, materialId, 1, drawGemEffect(materialId)),
      );
  }
  return result.getAllBonuses();
}

/**
 * Parses a price. Merges all entries of an item, even if additional fields like "2:3:1:x" differ, so that `pay` checks their
 * total.
 */
export function priceOf(costText: string, times = 1): BonusItem[] {
  const price = new BonusWrapper();
  for (const { materialType, materialId, count } of parseItems(costText, times))
    price.addBonusItem(new BonusItem(materialType, materialId, count));
  return price.getAllBonuses();
}

/** Takes the complete price. Throws without taking anything if the player can't pay. */
export function pay({ player }: TransactionContext, costText: string, times = 1): void {
  const items = priceOf(costText, times);
  for (const { materialType, materialId, count } of items) {
    if (!countedMaterials[materialType])
      throwRequestError(`${materialType}:${materialId} can't be paid with`);
    if (countOf(player, materialType, materialId) < count)
      throwRequestError(`not enough of ${materialType}:${materialId}`, ResultCode.INSUFFICIENT_ITEMS);
  }
  for (const { materialType, materialId, count } of items)
    player.set(
      countedMaterials[materialType]!.byId(materialId),
      countOf(player, materialType, materialId) - count,
    );
}

export function canPay(player: Player, costText: string, times = 1): boolean {
  return priceOf(costText, times).every(
    ({ materialType, materialId, count }) =>
      countedMaterials[materialType] !== undefined && countOf(player, materialType, materialId) >= count,
  );
}

function addItem(context: RequestContext, type: number, id: number, count: number, effect = 0): void {
  const { player } = context;
  if (countedMaterials[type]) {
    const storedValue = countedMaterials[type].byId(id);
    player.set(storedValue, Math.min(player.get(storedValue) + count, MAX_OWNED));
  } else if (timedMaterials[type]) {
    // The count of a buff is its duration in days.
    const duration = type === MaterialType.BUFF ? count * DAY_MS : NEVER_EXPIRES;
    addTimedItem(context, timedMaterials[type], id, duration);
  } else if (type === MaterialType.HERO) addHero(context, id, count);
  else if (type === MaterialType.TACTICS) addTactics(player, id, count);
  else if (type === MaterialType.FASHION) addFashion(player, id);
  else if (type === MaterialType.EQUIP) addEquipment(player, id, count);
  else if (type === MaterialType.GEM) addGem(player, id, effect, count);
  else throw new Error(`no material ${type}:${id}`);
}

function addFashion(player: Player, id: number): void {
  if (player.has(Fashions.byId(id))) return;
  const isFirst = player.ids(Fashions).length === 0;
  player.set(Fashions.byId(id), { mId: id });
  // Fashions grant their tactic, except for the first one, whose tactic is learnt by tasks.
  if (!isFirst) addTactics(player, Number(FashionData.getFashionBasicSetting(id)!.skill), 1);
}

function addEquipment(player: Player, id: number, count: number): void {
  for (let i = 0; i < count; i++)
    player.set(Equipment.byId(player.getUnusedId(Equipment)), { mId: id, wearState: IN_INVENTORY });
}

/** Adds a timed item, or extends the one that the player already has. */
function addTimedItem(
  { player, now }: RequestContext,
  timedItems: typeof Buffs,
  id: number,
  duration: number,
): void {
  const [gId, existingItem] = player.entries(timedItems).find(([, { mId }]) => mId === id) ?? [
    player.getUnusedId(timedItems),
    null,
  ];
  const previousEnd = Math.max(now, existingItem?.expiredTime ?? 0);
  player.set(timedItems.byId(gId), {
    mId: id,
    expiredTime: Math.min(previousEnd + duration, NEVER_EXPIRES),
  });
}

function addHero(context: RequestContext, id: number, count: number): void {
  const { player } = context;
  const row = HeroData.getHeroCfg(id);
  if (!row) throw new Error(`no hero ${id}`);
  const existingHero = player.get(Heroes.byId(id));
  const hero = existingHero ?? { mId: id, heroStar: 1, heroPiece: 0, force: 0 };
  // The first copy is the hero itself. All others are converted to pieces.
  const heroPiece = hero.heroPiece + PIECES_PER_DUPLICATE * (existingHero ? count : count - 1);
  player.set(Heroes.byId(id), { ...hero, heroPiece });
  if (existingHero) return;
  const heroIds = player.get(PlayerValues.ownedHeroIds);
  if (!heroIds.includes(id)) player.set(PlayerValues.ownedHeroIds, [...heroIds, id]);
  addTaskProgress(context, TaskType.ownHeroes);
  if (row.heroQuality >= MIN_PROFILE_PICTURE_QUALITY && profilePictureRow(profilePictureOf(id)))
    addItem(context, MaterialType.PROFILE_PICTURE, profilePictureOf(id), 1);
}

function addTactics(player: Player, id: number, count: number): void {
  const existingTactic = player.get(Tactics.byId(id));
  const exp = existingTactic.exp + EXP_PER_DUPLICATE * (existingTactic.level > 0 ? count : count - 1);
  if (existingTactic.level === 0) addToTeam(player, id);
  player.set(Tactics.byId(id), { ...existingTactic, exp, level: existingTactic.level || 1 });
}

/** Adds gems to the stack of the same kind and effect. Returns the ID of the stack. */
export function addGem(player: Player, id: number, entryId: number, count: number): number {
  const [gId, existingStack] = player
    .entries(Gems)
    .find(([, gem]) => gem.mId === id && gem.entryId === entryId) ?? [player.getUnusedId(Gems), null];
  const gem = existingStack ?? { mId: id, count: 0, newFlag: 1, entryId, wearFlag: 0, lockFlag: 0 };
  player.set(Gems.byId(gId), { ...gem, count: gem.count + count });
  return gId;
}

/** Draws the random effect of a new gem. Returns its ID in `entrySetting`. */
export function drawGemEffect(gemId: number): number {
  const groups = splitNumbers(GemData.getBasicCfgs(gemId)?.defaultEntryGroup);
  const entries = rowsOf('entrySetting').filter((row) => groups.includes(row.group));
  if (entries.length === 0) throw new Error(`no gem ${gemId}`);
  return pickRandom(entries).id;
}

/** Draws the contents of chests and returns them as a reward text. Their table contains "weight|reward" entries. */
export function drawChestContents(id: number, count: number): string {
  const row = chestRow(id);
  if (!row) throwRequestError(`no box ${id}`);
  const entries = splitList(row.contents).map((entry) => {
    const [weight, reward] = entry.split('|');
    return { weight: Number(weight), reward };
  });
  const rewards = Array.from({ length: row.drawCount * count }, () => pickByWeight(entries).reward);
  return joinRewards(...rewards);
}
