// Friends: applications, a list of unwanted people, and a little stamina for each other every day.

import { DAY_MS, DateUtil } from '../../src/base/dateUtil';
import { FriendGifts } from '../../src/data/cells';
import { FriendData } from '../../src/data/featureData';
import { FriendOp, GiftOp, Relation } from '../../src/data/social';
import type { RequestContext, TransactionContext, World } from '../net/requestContext';
import { type Rules, refuse } from '../net/rules';
import type { PlayerRow } from '../player/store';
import { grant } from './common/materials';
import {
  BOT_PREFIX,
  findPublicPlayer,
  isBot,
  parseProfile,
  publicInfo,
  updateBots,
} from './common/publicProfiles';

const TOPIC = 'friends';
const OTHER_LIST_FULL = -560001;
const OWN_LIST_FULL = -560003;
const NO_MORE_GIFTS = -560006;
/** Whoever has not been there for so long won't answer. */
const INACTIVE_MS = 14 * DAY_MS;
/** Players to suggest as friends; where there are too few, residents of the zone. */
const SUGGESTIONS_SQL = `
  SELECT *, account LIKE ?3 AS isResident FROM players
  WHERE zone = ?1 AND uid NOT IN (SELECT value FROM json_each(?2)) AND (isResident OR seen > ?4)
  ORDER BY isResident, random() LIMIT 10`;
const MAX_RELATIONSHIPS: Record<number, number> = { [Relation.applicant]: 50, [Relation.blocked]: 200 };

/** What one player is to another. Days are stored as the time of their start. */
interface Relationship {
  type: number;
  since: number;
  /** The day of the last gift to that player, from that player, and the day that one was taken. */
  gave: number;
  got: number;
  took: number;
}
type Relationships = Record<string, Relationship>;

const relationshipsOf = (world: World, uid: number): Relationships =>
  world.store.shared<Relationships>(TOPIC, uid) ?? {};
/** The oldest tie first. */
const uidsOfType = (ties: Relationships, type: number): number[] =>
  Object.keys(ties)
    .map(Number)
    .filter((uid) => ties[uid].type === type)
    .sort((a, b) => ties[a].since - ties[b].since);
const friendsIn = (ties: Relationships): number[] => uidsOfType(ties, Relation.friend);
export const areFriends = (world: World, one: number, other: number): boolean =>
  relationshipsOf(world, one)[other]?.type === Relation.friend;
const createRelationship = (type: number, since: number): Relationship => ({
  type,
  since,
  gave: 0,
  got: 0,
  took: 0,
});
const isFull = (ties: Relationships): boolean => friendsIn(ties).length >= FriendData.basicCfg.friendsMax;

function rowOf(world: World, uid: number, tie: Relationship | undefined, now: number) {
  const person = findPublicPlayer(world, uid);
  if (!person) return [];
  const info = publicInfo(person);
  const today = DateUtil.getLocalDayStartTime(now);
  return [
    {
      userId: uid,
      level: info.level,
      nickname: info.nickName,
      headPortrait: info.headPortrait,
      headPortraitFrame: info.headPortraitFrame,
      force: info.battleNumber,
      offlineTime: world.isOnline(uid) || isBot(person) ? 0 : Math.max(1, now - person.seen),
      relationType: tie?.type ?? Relation.removed,
      giftFlag: Number(tie?.gave === today),
      receiveFlag: Number(!tie || !hasGift(world, uid, tie, today)),
      applyTime: tie?.since ?? 0,
    },
  ];
}
/** Residents never forget their friends. */
function hasGift(world: World, uid: number, tie: Relationship, today: number): boolean {
  if (tie.type !== Relation.friend || tie.took === today) return false;
  return tie.got === today || isBot(findPublicPlayer(world, uid)!);
}

/** Writes a player's ties down and tells about those that changed. */
function saveRelationships(
  { world, now }: RequestContext,
  owner: number,
  ties: Relationships,
  changed: number[],
): void {
  world.store.saveShared(TOPIC, owner, ties);
  const friendList = changed.flatMap((uid) => rowOf(world, uid, ties[uid], now));
  if (friendList.length > 0) world.push(owner, 'on_PushFriendInfo', { friendList });
}

/** Leaves the own ties to the caller, who may have more to write; answers the code of a full list, else 0. */
function befriend(context: RequestContext, own: Relationships, uid: number): number {
  const { player, now, world } = context;
  const others = relationshipsOf(world, uid);
  if (others[player.uid]?.type === Relation.blocked) {
    delete own[uid];
    return 0;
  }
  if (isFull(own)) return OWN_LIST_FULL;
  if (isFull(others)) return OTHER_LIST_FULL;
  own[uid] = createRelationship(Relation.friend, now);
  saveRelationships(context, uid, { ...others, [player.uid]: createRelationship(Relation.friend, now) }, [
    player.uid,
  ]);
  return 0;
}
function removeRelationship(context: RequestContext, owner: number, uid: number): void {
  const { [uid]: old, ...rest } = relationshipsOf(context.world, owner);
  if (old) saveRelationships(context, owner, rest, [uid]);
}

/** The oldest of the kind make room. */
function add(context: RequestContext, owner: number, uid: number, type: number): void {
  const { [uid]: _, ...ties } = relationshipsOf(context.world, owner);
  const tooMany = uidsOfType(ties, type).slice(0, 1 - MAX_RELATIONSHIPS[type]);
  for (const old of tooMany) delete ties[old];
  saveRelationships(context, owner, { ...ties, [uid]: createRelationship(type, context.now) }, [
    ...tooMany,
    uid,
  ]);
}

function applyForFriendship(context: RequestContext, uid: number): void {
  const { player, world } = context;
  const own = relationshipsOf(world, player.uid);
  const others = relationshipsOf(world, uid);
  if (own[uid]?.type === Relation.friend) refuse('friends already');
  if (isFull(own)) refuse('own list is full', OWN_LIST_FULL);
  if (isFull(others)) refuse('their list is full', OTHER_LIST_FULL);
  // Who is unwanted isn't told so.
  if (others[player.uid]?.type === Relation.blocked) return;
  if (own[uid]?.type === Relation.applicant || isBot(findPublicPlayer(world, uid)!)) {
    befriend(context, own, uid);
    saveRelationships(context, player.uid, own, [uid]);
  } else if (!others[player.uid]) add(context, uid, player.uid, Relation.applicant);
}

function sendGifts(context: RequestContext, friends: number[], ties: Relationships, today: number): void {
  const { player, world } = context;
  const given = player.get(FriendGifts.given);
  const chosen = friends
    .filter((uid) => ties[uid].gave !== today)
    .slice(0, FriendData.basicCfg.giveMax - given);
  if (chosen.length === 0) refuse('no more gifts today');
  for (const uid of chosen) {
    ties[uid].gave = today;
    const others = relationshipsOf(world, uid);
    if (!others[player.uid]) continue;
    others[player.uid].got = today;
    saveRelationships(context, uid, others, [player.uid]);
  }
  player.set(FriendGifts.given, given + chosen.length);
  saveRelationships(context, player.uid, ties, chosen);
}
function claimGifts(
  context: TransactionContext,
  friends: number[],
  ties: Relationships,
  today: number,
): string {
  const { player, world } = context;
  const taken = player.get(FriendGifts.received);
  const { receiveTimes, rewards } = FriendData.basicCfg;
  if (taken >= receiveTimes) refuse('no more gifts today', NO_MORE_GIFTS);
  const chosen = friends
    .filter((uid) => hasGift(world, uid, ties[uid], today))
    .slice(0, receiveTimes - taken);
  if (chosen.length === 0) refuse('no gift waits');
  for (const uid of chosen) ties[uid].took = today;
  player.set(FriendGifts.received, taken + chosen.length);
  saveRelationships(context, player.uid, ties, chosen);
  return grant(context, rewards, chosen.length);
}

export const friendRules = {
  GetFriendList({ player, now, world }) {
    const ties = relationshipsOf(world, player.uid);
    return { friendList: Object.entries(ties).flatMap(([uid, tie]) => rowOf(world, Number(uid), tie, now)) };
  },
  FriendOperate(context, { userId, opType }) {
    const { player, world } = context;
    if (userId === player.uid || !findPublicPlayer(world, userId)) refuse(`no other player ${userId}`);
    if (opType === FriendOp.apply) applyForFriendship(context, userId);
    else if (opType === FriendOp.block || opType === FriendOp.remove) {
      // Their own block stays, and so does an application: whoever took it back could send it again and again.
      if (areFriends(world, userId, player.uid)) removeRelationship(context, userId, player.uid);
      if (opType === FriendOp.remove) removeRelationship(context, player.uid, userId);
      else add(context, player.uid, userId, Relation.blocked);
    } else refuse(`no operation ${opType}`);
  },
  HandleFriendApply(context, { batchFlag, opFlag, userId }) {
    const { player, world } = context;
    const ties = relationshipsOf(world, player.uid);
    const applicants = uidsOfType(ties, Relation.applicant).filter(
      (uid) => batchFlag === 1 || uid === userId,
    );
    if (applicants.length === 0) refuse('no application');
    const accepts = opFlag === 1;
    let answered = applicants;
    if (accepts) {
      // In order, as many as there is room for.
      const codes = applicants.map((uid) => befriend(context, ties, uid));
      answered = applicants.filter((_, i) => codes[i] === 0);
      if (answered.length === 0) refuse('no room for a friend', codes[0]);
    } else for (const uid of applicants) delete ties[uid];
    saveRelationships(context, player.uid, ties, answered);
  },
  HandleFriendGift(context, { batchFlag, opFlag, userId }) {
    const { player, now, world } = context;
    const ties = relationshipsOf(world, player.uid);
    const friends = friendsIn(ties).filter((uid) => batchFlag === 1 || uid === userId);
    const today = DateUtil.getLocalDayStartTime(now);
    if (opFlag === GiftOp.receive) return { rewards: claimGifts(context, friends, ties, today) };
    sendGifts(context, friends, ties, today);
    return { rewards: '' };
  },

  FriendGetRecommendList({ player, now, world }) {
    updateBots(world, player.zone, now);
    const ties = relationshipsOf(world, player.uid);
    const known = [player.uid, ...Object.keys(ties).map(Number)];
    const people = world.store.db.all<PlayerRow>(
      SUGGESTIONS_SQL,
      player.zone,
      JSON.stringify(known),
      `${BOT_PREFIX}%`,
      now - INACTIVE_MS,
    );
    return { friendList: people.map((row) => publicInfo({ ...row, profile: parseProfile(row) })) };
  },
  /** Finds players by their name or their number. */
  FriendSearch({ player, world }, { searchInfoStr }) {
    const text = searchInfoStr.trim();
    const row =
      world.store.findByName(text) ?? (/^\d+$/.test(text) ? world.store.findByUid(Number(text)) : undefined);
    if (!row || row.uid === player.uid) return { friendList: [] };
    return { friendList: [publicInfo({ ...row, profile: parseProfile(row) })] };
  },
} satisfies Rules;
