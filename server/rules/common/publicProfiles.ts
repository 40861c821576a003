// Public data of players, and the bots that populate each zone.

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
import { UserInfoData } from '../../../src/protocol/records/userInfoData';
import { Clock } from '../../clock';
import type { ServerContext } from '../../net/requestContext';
import type { Player, PlayerState } from '../../player/player';
import type { PlayerRow } from '../../player/store';
import { MIN_PROFILE_PICTURE_QUALITY } from './materials';
import { isFeatureUnlocked } from './modules';
import { generateNames } from './names';
import { pickTeam, updateScores } from './strength';

export const PROFILE_IMAGE_PREFIX = 'customPhoto://';
export const PROFILE_FRAME_PREFIX = 'customPhotoFrame://';
export const DEFAULT_PROFILE_IMAGE_ID = 101;
export const DEFAULT_PROFILE_FRAME_ID = 201;

type PublicPlayer = Pick<Player, 'uid' | 'account' | 'zone' | 'createdAt' | 'nickname' | 'state'>;

/** Returns the public data that only this game needs, as JSON. */
export function getProfileExtras({ state }: PublicPlayer): string {
  return JSON.stringify({ fashionId: state.costumeId ?? 0 });
}

export function getPublicInfo(player: PublicPlayer): UserInfoData {
  const { state } = player;
  const info = new UserInfoData();
  info.userUID = player.uid;
  info.nickName = player.nickname;
  info.headPortrait = state.headPortrait ?? `${PROFILE_IMAGE_PREFIX}${DEFAULT_PROFILE_IMAGE_ID}`;
  info.headPortraitFrame = state.headPortraitFrame ?? `${PROFILE_FRAME_PREFIX}${DEFAULT_PROFILE_FRAME_ID}`;
  info.level = state.level ?? 1;
  info.battleNumber = state.power ?? 0;
  info.gameExt = getProfileExtras(player);
  info.registTime = Clock.clampToNow(player.createdAt);
  info.subZoneId = player.zone;
  return info;
}

/** Parses the state of a player. Returns an empty one if it is corrupt, so that lists of players still work. */
export function parseState(row: Pick<PlayerRow, 'state'>): PlayerState {
  try {
    return JSON.parse(row.state);
  } catch {
    return {};
  }
}

/** Returns a player's public data as of the last request, or null if the ID is unknown. */
export function findPublicPlayer(
  server: ServerContext,
  uid: number,
): (PublicPlayer & { lastSeenAt: number }) | null {
  const row = server.store.findByUid(uid);
  return row ? { ...row, state: parseState(row) } : null;
}

const BOTS_PER_ZONE = 24;
/** Start of the account names of bots. Other accounts can't contain a line break. */
export const BOT_PREFIX = 'bot\n';
/** Level of the best bot in a new zone. */
const MAX_START_LEVEL = 55;
const BOT_LEVELS_PER_DAY = 0.5;
/** Bots stop here, because they own nearly everything at this level. */
const MAX_BOT_LEVEL = 99;
/** Bots have a record in the tower from this level on. */
const FIRST_LEVEL_WITH_TOWER = 19;
const BEST_QUALITY = qualityNames.length - 1;
export const isBot = ({ account }: Pick<PublicPlayer, 'account'>): boolean => account.startsWith(BOT_PREFIX);

/** Creates the bots of a zone, from beginners to veterans. Raises their levels once a day. */
export function updateBots(server: ServerContext, zone: number, now: number): void {
  const { store } = server;
  const today = DateUtil.getLocalDayStartTime(now);
  // All bots are updated together, so the first one's `day` is the day of the last update.
  const firstBot = store.findPlayer(`${BOT_PREFIX}0`, zone);
  if (firstBot && parseState(firstBot).day === today) return;
  for (let i = 0; i < BOTS_PER_ZONE; i++) {
    const account = `${BOT_PREFIX}${i}`;
    if (!store.findPlayer(account, zone)) store.createPlayer(account, zone, generateNames(store, 1)[0], now);
    const row = store.findPlayer(account, zone)!;
    const { uid, createdAt, nickname } = row;
    // Rewrite the state, because it may be corrupt. Everything in it is recomputed below.
    store.saveState(uid, nickname, parseState(row));
    const bot = server.player(uid)!;
    const days = (today - DateUtil.getLocalDayStartTime(Clock.clampToNow(createdAt))) / DAY_MS;
    // The exponent makes beginners more frequent than veterans.
    const level = 2 + (MAX_START_LEVEL - 2) * (i / (BOTS_PER_ZONE - 1)) ** 1.5 + BOT_LEVELS_PER_DAY * days;
    setUpBot(bot, Math.round(Math.min(level, MAX_BOT_LEVEL)));
    bot.state.day = today;
    // Save now, because queries of the current request read the database.
    bot.save(store);
  }
}
/**
 * Gives a bot the heroes, camps and equipment of a typical player who has passed `level`. Values above the last level
 * stand for players who have continued since then. The divisors are levels per step: a new star every 7 levels.
 */
function setUpBot(player: Player, level: number): void {
  const bestQuality = 2 + Math.floor(level / 12);
  // Seed with the ID, so that a bot always prefers the same heroes.
  const random = createSeededRandom(player.uid);
  const shuffledIds = randArray([...HeroData.heroMetarialIds], () => random.nextFloat());
  const availableIds = shuffledIds.filter(
    // The table maps the grade of a hero to its quality.
    (id) => HeroQualityToColorArr[HeroData.getHeroCfg(id)!.heroQuality] <= bestQuality,
  );
  const heroIdList = pickTeam(availableIds, Math.min(TeamMaxHeroNum, 4 + Math.floor(level / 8)));
  for (const id of heroIdList) {
    const maxStars = HeroData.getHeroMaxStarNum(HeroData.getHeroCfg(id)!.heroQuality);
    const heroStar = Math.min(1 + Math.floor(level / 7), maxStars);
    player.set(Heroes.byId(id), { mId: id, heroStar, heroPiece: 0, force: 0 });
  }
  for (const camp of careers) player.set(Camps.byId(camp), { campLevel: 1 + level * 2 });
  player.set(Level.lastWonLevel, Math.min(level, LevelData.getCopyList().length));
  if (level >= FIRST_LEVEL_WITH_TOWER) player.set(Tower.highestFloor, Math.floor((level - 16) / 2));
  player.set(Teams.byId(0), { ...Teams.byId(0).defaultValue(), heroIdList });
  player.state.level = 1 + Math.floor(level / 2);
  const portraitHero = heroIdList.find(
    (id) => HeroData.getHeroCfg(id)!.heroQuality >= MIN_PROFILE_PICTURE_QUALITY,
  );
  if (portraitHero) player.state.headPortrait = `${PROFILE_IMAGE_PREFIX}${profilePictureOf(portraitHero)}`;
  equipBot(player, level);
  updateScores(player);
}

/** Gives a bot equipment and a costume for its level. */
function equipBot(player: Player, level: number): void {
  const quality = Math.min(1 + Math.floor(level / 14), BEST_QUALITY);
  if (isFeatureUnlocked(player, FeatureId.RoleEquip))
    for (const { id, type } of rowsOf('equipItems').filter((row) => row.quality === quality)) {
      player.set(Equipment.byId(type), { mId: id, wearState: EQUIPPED });
      player.set(EquipmentSlots.byId(type), {
        equipmentId: type,
        equipmentType: type,
        equipmentLevel: 1 + Math.floor(level / 3),
      });
    }
  if (!isFeatureUnlocked(player, FeatureId.Fashion)) return;
  const costumes = rowsOf('fashionBasicSetting');
  const { id } = costumes[player.uid % costumes.length];
  player.set(Fashions.byId(id), { mId: id });
  player.state.costumeId = id;
}
