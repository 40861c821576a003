// Bots, which populate the rankings of each zone, and can become friends of players.

import { DAY_MS, DateUtil } from '../../../src/base/dateUtil';
import { createSeededRandom, randArray } from '../../../src/base/randomUtil';
import { careers, TeamMaxHeroNum } from '../../../src/data/careers';
import { EQUIPPED } from '../../../src/data/equipData';
import { FeatureId } from '../../../src/data/features';
import { HeroData } from '../../../src/data/heroData';
import { profilePictureOf } from '../../../src/data/items';
import { LevelData } from '../../../src/data/levelData';
import { HeroQualityToColorArr, qualityNames } from '../../../src/data/qualities';
import {
  Camps,
  Equipment,
  EquipmentSlots,
  Fashions,
  Heroes,
  Level,
  Teams,
  Tower,
} from '../../../src/data/storedValues';
import { rowsOf } from '../../../src/data/tables';
import { Clock } from '../../clock';
import type { ServerContext } from '../../net/requestContext';
import type { Player } from '../../player/player';
import { MIN_PROFILE_PICTURE_QUALITY } from './materials';
import { isFeatureUnlocked } from './modules';
import { generateNames } from './names';
import { PROFILE_IMAGE_PREFIX, parseState } from './publicProfiles';
import { pickTeam, updateScores } from './strength';

const BOTS_PER_ZONE = 24;
/** Start of the account names of bots. Other accounts can't contain a line break. */
export const BOT_PREFIX = 'bot\n';
export const isBot = ({ account }: Pick<Player, 'account'>): boolean => account.startsWith(BOT_PREFIX);

/** Levels of the weakest and the best bot in a new zone. */
const MIN_START_LEVEL = 2;
const MAX_START_LEVEL = 110;
const BOT_LEVELS_PER_DAY = 1;
/** Bots stop here, because they own nearly everything at this level. */
const MAX_BOT_LEVEL = 199;
/** Bots have a record in the tower from this level on. */
const FIRST_LEVEL_WITH_TOWER = 20;
const BEST_QUALITY = qualityNames.length - 1;

/** Creates the bots of a zone, from beginners to veterans. Raises their levels once a day. */
export function updateBots(server: ServerContext, zone: number, now: number): void {
  const { store } = server;
  const today = DateUtil.getLocalDayStartTime(now);
  // All bots are updated together, so the first one's `day` is the day of the last update.
  const firstBot = store.findPlayer(`${BOT_PREFIX}0`, zone);
  if (firstBot && parseState(firstBot).day === today) return;
  for (let index = 0; index < BOTS_PER_ZONE; index++) {
    const bot = loadOrCreateBot(server, zone, index, now);
    const firstDay = DateUtil.getLocalDayStartTime(Clock.clampToNow(bot.createdAt));
    setUpBot(bot, getBotLevel(index, (today - firstDay) / DAY_MS));
    bot.state.day = today;
    // Save now, because queries of the current request read the database.
    bot.save(store);
  }
}

function loadOrCreateBot(server: ServerContext, zone: number, index: number, now: number): Player {
  const { store } = server;
  const account = `${BOT_PREFIX}${index}`;
  if (!store.findPlayer(account, zone)) store.createPlayer(account, zone, generateNames(store, 1)[0], now);
  const row = store.findPlayer(account, zone)!;
  // Repair the state, because a corrupt one can't be loaded. `setUpBot` computes everything in it again.
  store.saveState(row.uid, row.nickname, parseState(row));
  return server.player(row.uid)!;
}

/** Returns the level that a bot has reached some days after its creation. */
function getBotLevel(index: number, days: number): number {
  // From 0 for the weakest bot to 1 for the best.
  const rank = index / (BOTS_PER_ZONE - 1);
  // The exponent makes beginners more frequent than veterans.
  const startLevel = MIN_START_LEVEL + (MAX_START_LEVEL - MIN_START_LEVEL) * rank ** 1.5;
  return Math.round(Math.min(startLevel + BOT_LEVELS_PER_DAY * days, MAX_BOT_LEVEL));
}

/**
 * Returns what a typical player owns after winning `level`. Levels above the last one stand for players who have continued
 * since then. The divisors are levels per step: a new star every 14 levels.
 */
const getTypicalProgress = (level: number) => ({
  playerLevel: 1 + Math.floor(level / 4),
  campLevel: 1 + level,
  /** Null without a record in the tower. */
  towerFloor: level >= FIRST_LEVEL_WITH_TOWER ? Math.floor((level - 14) / 5) : null,
  teamSize: Math.min(4 + Math.floor(level / 16), TeamMaxHeroNum),
  bestHeroQuality: 2 + Math.floor(level / 24),
  heroStars: 1 + Math.floor(level / 14),
  equipmentQuality: Math.min(1 + Math.floor(level / 28), BEST_QUALITY),
  equipmentLevel: 1 + Math.floor(level / 6),
});
type Progress = ReturnType<typeof getTypicalProgress>;

/** Returns the grade of a hero, which tables call `heroQuality`. */
const gradeOf = (heroId: number): number => HeroData.getHeroCfg(heroId)!.heroQuality;

/** Gives a bot everything that a typical player owns after winning `level`. */
function setUpBot(player: Player, level: number): void {
  const progress = getTypicalProgress(level);
  const heroIdList = addHeroes(player, progress);
  for (const camp of careers) player.set(Camps.byId(camp), { campLevel: progress.campLevel });
  player.set(Level.lastWonLevel, Math.min(level, LevelData.getCopyList().length));
  if (progress.towerFloor !== null) player.set(Tower.highestFloor, progress.towerFloor);
  player.set(Teams.byId(0), { ...Teams.byId(0).defaultValue(), heroIdList });
  player.state.level = progress.playerLevel;
  const portraitHero = heroIdList.find((id) => gradeOf(id) >= MIN_PROFILE_PICTURE_QUALITY);
  if (portraitHero) player.state.headPortrait = `${PROFILE_IMAGE_PREFIX}${profilePictureOf(portraitHero)}`;
  // The levels that were set above unlock these features.
  if (isFeatureUnlocked(player, FeatureId.RoleEquip)) addEquipment(player, progress);
  if (isFeatureUnlocked(player, FeatureId.Fashion)) addCostume(player);
  updateScores(player);
}

/** Adds heroes for a team, and returns their IDs. */
function addHeroes(player: Player, { bestHeroQuality, teamSize, heroStars }: Progress): number[] {
  // Seed with the ID, so that a bot always prefers the same heroes.
  const random = createSeededRandom(player.uid);
  const shuffledIds = randArray([...HeroData.heroMetarialIds], () => random.nextFloat());
  const availableIds = shuffledIds.filter((id) => HeroQualityToColorArr[gradeOf(id)] <= bestHeroQuality);
  const heroIds = pickTeam(availableIds, teamSize);
  for (const id of heroIds) {
    const heroStar = Math.min(heroStars, HeroData.getHeroMaxStarNum(gradeOf(id)));
    player.set(Heroes.byId(id), { mId: id, heroStar, heroPiece: 0, force: 0 });
  }
  return heroIds;
}

function addEquipment(player: Player, { equipmentQuality, equipmentLevel }: Progress): void {
  for (const { id, type, quality } of rowsOf('equipItems')) {
    if (quality !== equipmentQuality) continue;
    player.set(Equipment.byId(type), { mId: id, wearState: EQUIPPED });
    player.set(EquipmentSlots.byId(type), { equipmentId: type, equipmentType: type, equipmentLevel });
  }
}

function addCostume(player: Player): void {
  const costumes = rowsOf('fashionBasicSetting');
  const { id } = costumes[player.uid % costumes.length];
  player.set(Fashions.byId(id), { mId: id });
  player.state.costumeId = id;
}
