// Global settings, and the levels of players.

import { HeroCareer } from '../../src/data/careers';
import {
  concatRewards,
  diamonds,
  gold,
  heroCard,
  Item,
  item,
  stamina,
  trainingBooks,
} from '../../src/data/items';
import { MaterialType } from '../../src/data/materialType';
import type {
  CampaignSettingsRow,
  FriendSettingsRow,
  GeneralSettingsRow,
  PlayerLevelRow,
  StaminaSettingsRow,
} from '../../src/data/rows';
import { unlockLevelOf } from './modules';

const FIRST_TEAM_HERO_IDS = [101, 301, 201, 501];
const MAX_STAMINA = 80;
/** Value of `timeUnit`. */
const MINUTES = 2;

export const initializeSetting: GeneralSettingsRow[] = [
  {
    initialItems: concatRewards(
      gold(2000),
      diamonds(300),
      stamina(MAX_STAMINA),
      item(Item.recruitTicket, 3),
      trainingBooks(HeroCareer.Sword, 20),
      trainingBooks(HeroCareer.Archer, 20),
      ...FIRST_TEAM_HERO_IDS.map((id) => heroCard(id)),
      // Profile picture, two frames and the first costume.
      `${MaterialType.PROFILE_PICTURE}:101:1`,
      `${MaterialType.PROFILE_FRAME}:101:1`,
      `${MaterialType.PROFILE_FRAME}:201:1`,
      `${MaterialType.FASHION}:1:1`,
    ),
    initialTeam: FIRST_TEAM_HERO_IDS.join('#'),
    renameCost: diamonds(200),
    // Available battle speeds.
    keyType: '1#2#3',
    // One value per sweep of the day: 1 if it requires an ad.
    wipeoutCost: '0#0#0#0#0#0#0#0#1',
    wipeoutLimit: 9,
    // Diamonds for each minute by which research is accelerated, and rewarded ads per day that accelerate it.
    forgeSpeedCost: 2,
    freeAdTimes: 3,
    shareReward: concatRewards(diamonds(20), `${MaterialType.BUFF}:3:1`),
    talkOpen: `1:${unlockLevelOf('Attendant')}`,
  },
];

/** One point every 6 minutes, so that the full amount takes 8 hours. */
export const staminaSetting: StaminaSettingsRow[] = [
  {
    timeUnit: MINUTES,
    restoreTime: 6,
    staminaToplimit: MAX_STAMINA,
    advertisementToplimit: 3,
    advertisementRestore: stamina(20),
    purchaseToplimit: 5,
    purchaseRestore: stamina(60),
    purchasePrice: diamonds(60),
  },
];

export const friendsSetting: FriendSettingsRow[] = [
  { friendsMax: 50, giveMax: 20, receiveTimes: 10, rewards: stamina(2) },
];

export const barrierConstantSetting: CampaignSettingsRow[] = [
  {
    // Number of monsters that enter together.
    turnMin: 1,
    turnMax: 3,
    maxTime: 420_000,
    // Number of cards that a defeated boss grants, as "cards:weight".
    killBossRogue: '1:60#2:30#3:10',
    // Refreshes of card offers per battle, and doubled rewards per day, for rewarded ads.
    adFreshTime: 2,
    doubleRewardTimes: 2,
  },
];

/** Experience required since the previous level. Each point of stamina spent on a level grants one point. */
export const lvexpSetting: PlayerLevelRow[] = Array.from({ length: 80 }, (_, i) => ({
  level: i + 1,
  experience: i === 0 ? 0 : Math.round((10 + i * 8 + i ** 2 * 0.9) / 5) * 5,
}));
