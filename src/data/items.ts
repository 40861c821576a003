// IDs of items, and functions that format rewards and prices as "type:id:count".

import { MaterialType } from './materialType';

export const Currency = { gold: 1, diamonds: 2 } as const;

export const Item = {
  recruitTicket: 3,
  wood: 4,
  sunIron: 5,
  moonSilver: 6,
  sparePickaxe: 7,
  pickaxe: 8,
  bomb: 9,
  drill: 10,
  towerTicket: 11,
  stamina: 12,
  researchSpeedUp: 13,
  forgeStone: 14,
  forgeOil: 15,
  gemDust: 16,
  fish: 21,
  honey: 22,
  cake: 23,
  houseBlueprint: 106,
  treasureTicket: 4005,
} as const;
/** Training books have the IDs 101 to 105: this offset plus the career. */
export const TRAINING_BOOK_OFFSET = 100;

export const Chest = {
  wood: 1,
  silver: 2,
  gold: 3,
  equip: 4,
  gem: 5,
  training: 6,
  treasureBay: 7,
  darkTide: 8,
} as const;

const createFormatter =
  (materialType: number) =>
  (id: number, count = 1): string =>
    `${materialType}:${id}:${Math.max(1, Math.round(count))}`;

/** Rounds to two significant digits, for amounts that players read: 1234 becomes 1200. */
export function roundForDisplay(count: number): number {
  const digitsAfterFirst = Math.floor(Math.log10(Math.max(1, count)));
  const step = 10 ** Math.max(0, digitsAfterFirst - 1);
  return Math.max(1, Math.round(count / step) * step);
}

export const item = createFormatter(MaterialType.ITEM);
export const chest = createFormatter(MaterialType.CHEST);
export const heroCard = createFormatter(MaterialType.HERO);
/** Returns the ID of the profile picture that comes with a hero of the higher qualities. */
export const profilePictureOf = (heroId: number): number => 1000 + heroId;
/** Formats an exact amount of gold as a cost. */
export const toGoldCost = (count: number): string => `${MaterialType.MONEY}:${Currency.gold}:${count}`;
/** Formats a rounded amount of gold, for rewards and prices that players read. */
export const gold = (count: number): string => toGoldCost(roundForDisplay(count));
export const diamonds = (count: number): string =>
  `${MaterialType.MONEY}:${Currency.diamonds}:${Math.round(count)}`;
export const stamina = (count: number): string => item(Item.stamina, count);
/** Formats training books for a career, or blueprints for the house, whose ID follows those of the books. */
export const trainingBooks = (career: number, count: number): string =>
  item(TRAINING_BOOK_OFFSET + career, roundForDisplay(count));
export const concatRewards = (...rewards: (string | false | undefined)[]): string =>
  rewards.filter(Boolean).join('#');
