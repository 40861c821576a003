// Friends: requests, the blocklist and daily stamina gifts.

import { DAY_MS, DateUtil } from '../../src/base/dateUtil';
import { FriendData } from '../../src/data/featureData';
import { FriendOp, GiftOp, Relation } from '../../src/data/social';
import { FriendGifts } from '../../src/data/storedValues';
import type { RequestContext, ServerContext, TransactionContext } from '../net/requestContext';
import { type RequestHandlers, throwRequestError } from '../net/requestHandler';
import type { PlayerRow } from '../player/store';
import { BOT_PREFIX, isBot, updateBots } from './common/bots';
import { grant } from './common/materials';
import { findPublicPlayer, getPublicInfo, parseState } from './common/publicProfiles';

const FRIENDS_COLLECTION = 'friends';
/** Result codes for which the client shows a message. */
const OTHER_LIST_FULL = -560001;
const OWN_LIST_FULL = -560003;
const NO_MORE_GIFTS = -560006;
/** Players who were offline for longer aren't suggested as friends. */
const INACTIVE_MS = 14 * DAY_MS;
const MAX_SUGGESTIONS = 10;
/** Selects some of the most recently active players. The parameters are the zone, excluded players and a time. */
const ACTIVE_PLAYERS_SQL = `
  SELECT * FROM players
  WHERE uid IN (SELECT uid FROM players WHERE zone = ?1 AND lastSeenAt > ?3 ORDER BY lastSeenAt DESC LIMIT 100)
  AND uid NOT IN (SELECT value FROM json_each(?2)) AND account NOT GLOB '${BOT_PREFIX}*'
  ORDER BY random() LIMIT ${MAX_SUGGESTIONS}`;
/** Selects some bots. `+zone` makes SQLite search by account, because a search by zone would read all its players. */
const BOTS_SQL = `
  SELECT * FROM players
  WHERE account GLOB '${BOT_PREFIX}*' AND +zone = ?1 AND uid NOT IN (SELECT value FROM json_each(?2))
  ORDER BY random() LIMIT ${MAX_SUGGESTIONS}`;
/** Limits of friend requests and blocked players. The limit of friends is `friendsMax`. */
const MAX_RELATIONSHIPS: Record<number, number> = { [Relation.requester]: 50, [Relation.blocked]: 200 };

/** Relationship to another player. Days are stored as the time of their start. */
interface Relationship {
  type: number;
  since: number;
  /** Day when the last gift was sent to the other player. */
  giftSentDay: number;
  /** Day when the last gift from the other player arrived. */
  giftReceivedDay: number;
  /** Day when the last gift from the other player was claimed. */
  giftClaimedDay: number;
}
type Relationships = Record<string, Relationship>;

const relationshipsOf = (server: ServerContext, uid: number): Relationships =>
  server.store.getSharedValue<Relationships>(FRIENDS_COLLECTION, uid) ?? {};
/** Returns the players with this type of relationship, the oldest one first. */
const getUidsOfType = (relationships: Relationships, type: number): number[] =>
  Object.keys(relationships)
    .map(Number)
    .filter((uid) => relationships[uid].type === type)
    .sort((a, b) => relationships[a].since - relationships[b].since);
const friendUidsIn = (relationships: Relationships): number[] =>
  getUidsOfType(relationships, Relation.friend);
export const areFriends = (server: ServerContext, uid: number, other: number): boolean =>
  relationshipsOf(server, uid)[other]?.type === Relation.friend;
const createRelationship = (type: number, since: number): Relationship => ({
  type,
  since,
  giftSentDay: 0,
  giftReceivedDay: 0,
  giftClaimedDay: 0,
});
const isFull = (relationships: Relationships): boolean =>
  friendUidsIn(relationships).length >= FriendData.basicCfg.friendsMax;

/** Returns the relationships to these players in the client's format, without unknown players. */
function createFriendList(server: ServerContext, uids: number[], relationships: Relationships, now: number) {
  const today = DateUtil.getLocalDayStartTime(now);
  const players = uids.map((uid) => findPublicPlayer(server, uid)).filter((player) => player !== null);
  return players.map((player) => {
    const { uid, lastSeenAt } = player;
    const info = getPublicInfo(player);
    const isOnline = server.isOnline(uid) || isBot(player);
    const relationship: Relationship | undefined = relationships[uid];
    return {
      userId: uid,
      level: info.level,
      nickname: info.nickName,
      headPortrait: info.headPortrait,
      headPortraitFrame: info.headPortraitFrame,
      force: info.battleNumber,
      // 0 means online.
      offlineTime: isOnline ? 0 : Math.max(1, now - lastSeenAt),
      relationType: relationship?.type ?? Relation.removed,
      giftFlag: Number(relationship?.giftSentDay === today),
      // 1: there is no gift to claim.
      receiveFlag: Number(!relationship || !hasGift(server, uid, relationship, today)),
      applyTime: relationship?.since ?? 0,
    };
  });
}
/** Returns true if there is an unclaimed gift. Bots send one every day. */
function hasGift(server: ServerContext, uid: number, relationship: Relationship, today: number): boolean {
  if (relationship.type !== Relation.friend || relationship.giftClaimedDay === today) return false;
  return relationship.giftReceivedDay === today || isBot(findPublicPlayer(server, uid)!);
}

/** Saves a player's relationships and notifies the client of the changed ones. */
function saveRelationships(
  { server, now }: RequestContext,
  ownerUid: number,
  relationships: Relationships,
  changedUids: number[],
): void {
  server.store.saveSharedValue(FRIENDS_COLLECTION, ownerUid, relationships);
  const friendList = createFriendList(server, changedUids, relationships, now);
  if (friendList.length > 0) server.push(ownerUid, 'on_PushFriendInfo', { friendList });
}

/**
 * Makes two players friends. Returns the result code of a full list, or 0. The caller has to save the
 * player's own relationships.
 */
function addFriend(context: RequestContext, ownRelationships: Relationships, uid: number): number {
  const { player, now, server } = context;
  const otherRelationships = relationshipsOf(server, uid);
  if (otherRelationships[player.uid]?.type === Relation.blocked) {
    // Drop the request and report success, because players aren't told that they are blocked.
    delete ownRelationships[uid];
    return 0;
  }
  if (isFull(ownRelationships)) return OWN_LIST_FULL;
  if (isFull(otherRelationships)) return OTHER_LIST_FULL;
  ownRelationships[uid] = createRelationship(Relation.friend, now);
  saveRelationships(
    context,
    uid,
    { ...otherRelationships, [player.uid]: createRelationship(Relation.friend, now) },
    [player.uid],
  );
  return 0;
}
function removeRelationship(context: RequestContext, ownerUid: number, uid: number): void {
  const { [uid]: removedRelationship, ...otherRelationships } = relationshipsOf(context.server, ownerUid);
  if (removedRelationship) saveRelationships(context, ownerUid, otherRelationships, [uid]);
}

/** Adds a relationship. Deletes the oldest ones of the same type if there are too many. */
function addRelationship(context: RequestContext, ownerUid: number, uid: number, type: number): void {
  const { [uid]: _, ...relationships } = relationshipsOf(context.server, ownerUid);
  const sameType = getUidsOfType(relationships, type);
  const surplusCount = Math.max(0, sameType.length + 1 - MAX_RELATIONSHIPS[type]);
  const surplusUids = sameType.slice(0, surplusCount);
  for (const oldUid of surplusUids) delete relationships[oldUid];
  relationships[uid] = createRelationship(type, context.now);
  saveRelationships(context, ownerUid, relationships, [...surplusUids, uid]);
}

function sendFriendRequest(context: RequestContext, uid: number): void {
  const { player, server } = context;
  const ownRelationships = relationshipsOf(server, player.uid);
  const otherRelationships = relationshipsOf(server, uid);
  if (ownRelationships[uid]?.type === Relation.friend) throwRequestError('already friends');
  if (isFull(ownRelationships)) throwRequestError('own list is full', OWN_LIST_FULL);
  if (isFull(otherRelationships)) throwRequestError('their list is full', OTHER_LIST_FULL);
  // Players aren't told that they are blocked.
  if (otherRelationships[player.uid]?.type === Relation.blocked) return;
  if (ownRelationships[uid]?.type === Relation.requester || isBot(findPublicPlayer(server, uid)!)) {
    addFriend(context, ownRelationships, uid);
    saveRelationships(context, player.uid, ownRelationships, [uid]);
  } else if (!otherRelationships[player.uid]) addRelationship(context, uid, player.uid, Relation.requester);
}

function sendGifts(
  context: RequestContext,
  friends: number[],
  relationships: Relationships,
  today: number,
): void {
  const { player, server } = context;
  const sentCount = player.get(FriendGifts.given);
  const selectedUids = friends
    .filter((uid) => relationships[uid].giftSentDay !== today)
    .slice(0, FriendData.basicCfg.giveMax - sentCount);
  if (selectedUids.length === 0) throwRequestError('no more gifts today');
  for (const uid of selectedUids) {
    relationships[uid].giftSentDay = today;
    const otherRelationships = relationshipsOf(server, uid);
    otherRelationships[player.uid].giftReceivedDay = today;
    saveRelationships(context, uid, otherRelationships, [player.uid]);
  }
  player.set(FriendGifts.given, sentCount + selectedUids.length);
  saveRelationships(context, player.uid, relationships, selectedUids);
}
function claimGifts(
  context: TransactionContext,
  friends: number[],
  relationships: Relationships,
  today: number,
): string {
  const { player, server } = context;
  const claimedCount = player.get(FriendGifts.received);
  const { receiveTimes, rewards } = FriendData.basicCfg;
  if (claimedCount >= receiveTimes) throwRequestError('no more gifts today', NO_MORE_GIFTS);
  const selectedUids = friends
    .filter((uid) => hasGift(server, uid, relationships[uid], today))
    .slice(0, receiveTimes - claimedCount);
  if (selectedUids.length === 0) throwRequestError('no gift to claim');
  for (const uid of selectedUids) relationships[uid].giftClaimedDay = today;
  player.set(FriendGifts.received, claimedCount + selectedUids.length);
  saveRelationships(context, player.uid, relationships, selectedUids);
  return grant(context, rewards, selectedUids.length);
}

export const friendHandlers = {
  GetFriendList({ player, now, server }) {
    const relationships = relationshipsOf(server, player.uid);
    const uids = Object.keys(relationships).map(Number);
    return { friendList: createFriendList(server, uids, relationships, now) };
  },
  FriendOperate(context, { userId, opType }) {
    const { player, server } = context;
    if (userId === player.uid || !findPublicPlayer(server, userId))
      throwRequestError(`no other player ${userId}`);
    if (opType === FriendOp.apply) {
      sendFriendRequest(context, userId);
      return;
    }
    if (opType !== FriendOp.block && opType !== FriendOp.remove) throwRequestError(`no operation ${opType}`);
    // In the other player's list, only delete a friend. A deleted block would allow new requests, and a deleted friend
    // request could be sent again.
    if (areFriends(server, userId, player.uid)) removeRelationship(context, userId, player.uid);
    if (opType === FriendOp.remove) removeRelationship(context, player.uid, userId);
    else addRelationship(context, player.uid, userId, Relation.blocked);
  },
  HandleFriendApply(context, { batchFlag, opFlag, userId }) {
    const { player, server } = context;
    const relationships = relationshipsOf(server, player.uid);
    const requesters = getUidsOfType(relationships, Relation.requester).filter(
      (uid) => batchFlag === 1 || uid === userId,
    );
    if (requesters.length === 0) throwRequestError('no friend request');
    const isAccepted = opFlag === 1;
    if (!isAccepted) {
      for (const uid of requesters) delete relationships[uid];
      saveRelationships(context, player.uid, relationships, requesters);
      return;
    }
    // Accept in order until the list is full.
    const codes = requesters.map((uid) => addFriend(context, relationships, uid));
    const acceptedUids = requesters.filter((_, i) => codes[i] === 0);
    if (acceptedUids.length === 0) throwRequestError('friend list is full', codes[0]);
    saveRelationships(context, player.uid, relationships, acceptedUids);
  },
  HandleFriendGift(context, { batchFlag, opFlag, userId }) {
    const { player, now, server } = context;
    const relationships = relationshipsOf(server, player.uid);
    const friends = friendUidsIn(relationships).filter((uid) => batchFlag === 1 || uid === userId);
    const today = DateUtil.getLocalDayStartTime(now);
    if (opFlag === GiftOp.receive) return { rewards: claimGifts(context, friends, relationships, today) };
    sendGifts(context, friends, relationships, today);
    return { rewards: '' };
  },

  FriendGetRecommendList({ player, now, server }) {
    updateBots(server, player.zone, now);
    const relationships = relationshipsOf(server, player.uid);
    const excludedUids = [player.uid, ...Object.keys(relationships).map(Number)];
    const { db } = server.store;
    const parameters = [player.zone, JSON.stringify(excludedUids)];
    const activePlayers = db.all<PlayerRow>(ACTIVE_PLAYERS_SQL, ...parameters, now - INACTIVE_MS);
    const bots = db.all<PlayerRow>(BOTS_SQL, ...parameters);
    const suggestions = [...activePlayers, ...bots].slice(0, MAX_SUGGESTIONS);
    return { friendList: suggestions.map((row) => getPublicInfo({ ...row, state: parseState(row) })) };
  },
  /** Finds players by nickname or ID. */
  FriendSearch({ player, server }, { searchInfoStr }) {
    const text = searchInfoStr.trim();
    const isUid = /^\d+$/.test(text);
    const row = server.store.findByName(text) ?? (isUid ? server.store.findByUid(Number(text)) : undefined);
    if (!row || row.uid === player.uid) return { friendList: [] };
    return { friendList: [getPublicInfo({ ...row, state: parseState(row) })] };
  },
} satisfies RequestHandlers;
