// Friends: applications, a list of unwanted people, and a little stamina for each other every day.

import { DAY_MS, DateUtil } from '../../src/base/dateUtil';
import { FriendGifts } from '../../src/data/cells';
import { FriendData } from '../../src/data/featureData';
import { FriendOp, GiftOp, Relation } from '../../src/data/social';
import { type Rules, refuse } from '../net/rules';
import type { Deal, Turn, World } from '../net/turn';
import type { PlayerRow } from '../player/store';
import { give } from './common/materials';
import { isResident, personOf, profileOf, publicInfo, RESIDENT, settleZone } from './common/people';

const TOPIC = 'friends';
const OTHER_FULL = -560001;
const OWN_FULL = -560003;
const NO_MORE_GIFTS = -560006;
/** Whoever has not been there for so long won't answer. */
const AWAY_MS = 14 * DAY_MS;
/** Players to suggest as friends; where there are too few, residents of the zone. */
const SUGGESTED = `
  SELECT *, account LIKE ?3 AS isResident FROM players
  WHERE zone = ?1 AND uid NOT IN (SELECT value FROM json_each(?2)) AND (isResident OR seen > ?4)
  ORDER BY isResident, random() LIMIT 10`;
const MOST: Record<number, number> = { [Relation.applicant]: 50, [Relation.unwanted]: 200 };

/** What one player is to another. Days are stored as the time of their start. */
interface Tie {
  type: number;
  since: number;
  /** The day of the last gift to that player, from that player, and the day that one was taken. */
  gave: number;
  got: number;
  took: number;
}
type Ties = Record<string, Tie>;

const tiesOf = (world: World, uid: number): Ties => world.store.shared<Ties>(TOPIC, uid) ?? {};
/** The oldest tie first. */
const peopleIn = (ties: Ties, type: number): number[] =>
  Object.keys(ties)
    .map(Number)
    .filter((uid) => ties[uid].type === type)
    .sort((a, b) => ties[a].since - ties[b].since);
const friendsIn = (ties: Ties): number[] => peopleIn(ties, Relation.friend);
export const areFriends = (world: World, one: number, other: number): boolean =>
  tiesOf(world, one)[other]?.type === Relation.friend;
const newTie = (type: number, since: number): Tie => ({ type, since, gave: 0, got: 0, took: 0 });
const isFull = (ties: Ties): boolean => friendsIn(ties).length >= FriendData.basicCfg.friendsMax;

function rowOf(world: World, uid: number, tie: Tie | undefined, now: number) {
  const person = personOf(world, uid);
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
      offlineTime: world.isOnline(uid) || isResident(person) ? 0 : Math.max(1, now - person.seen),
      relationType: tie?.type ?? Relation.gone,
      giftFlag: Number(tie?.gave === today),
      receiveFlag: Number(!tie || !hasGift(world, uid, tie, today)),
      applyTime: tie?.since ?? 0,
    },
  ];
}
/** Residents never forget their friends. */
function hasGift(world: World, uid: number, tie: Tie, today: number): boolean {
  if (tie.type !== Relation.friend || tie.took === today) return false;
  return tie.got === today || isResident(personOf(world, uid)!);
}

/** Writes a player's ties down and tells about those that changed. */
function keep({ world, now }: Turn, owner: number, ties: Ties, changed: number[]): void {
  world.store.saveShared(TOPIC, owner, ties);
  const friendList = changed.flatMap((uid) => rowOf(world, uid, ties[uid], now));
  if (friendList.length > 0) world.push(owner, 'on_PushFriendInfo', { friendList });
}

/** Leaves the own ties to the caller, who may have more to write; answers the code of a full list, else 0. */
function befriend(turn: Turn, own: Ties, uid: number): number {
  const { player, now, world } = turn;
  const others = tiesOf(world, uid);
  if (others[player.uid]?.type === Relation.unwanted) {
    delete own[uid];
    return 0;
  }
  if (isFull(own)) return OWN_FULL;
  if (isFull(others)) return OTHER_FULL;
  own[uid] = newTie(Relation.friend, now);
  keep(turn, uid, { ...others, [player.uid]: newTie(Relation.friend, now) }, [player.uid]);
  return 0;
}
function part(turn: Turn, owner: number, uid: number): void {
  const { [uid]: old, ...rest } = tiesOf(turn.world, owner);
  if (old) keep(turn, owner, rest, [uid]);
}

/** The oldest of the kind make room. */
function add(turn: Turn, owner: number, uid: number, type: number): void {
  const { [uid]: _, ...ties } = tiesOf(turn.world, owner);
  const tooMany = peopleIn(ties, type).slice(0, 1 - MOST[type]);
  for (const old of tooMany) delete ties[old];
  keep(turn, owner, { ...ties, [uid]: newTie(type, turn.now) }, [...tooMany, uid]);
}

function apply(turn: Turn, uid: number): void {
  const { player, world } = turn;
  const own = tiesOf(world, player.uid);
  const others = tiesOf(world, uid);
  if (own[uid]?.type === Relation.friend) refuse('friends already');
  if (isFull(own)) refuse('own list is full', OWN_FULL);
  if (isFull(others)) refuse('their list is full', OTHER_FULL);
  // Who is unwanted isn't told so.
  if (others[player.uid]?.type === Relation.unwanted) return;
  if (own[uid]?.type === Relation.applicant || isResident(personOf(world, uid)!)) {
    befriend(turn, own, uid);
    keep(turn, player.uid, own, [uid]);
  } else if (!others[player.uid]) add(turn, uid, player.uid, Relation.applicant);
}

function giveGifts(turn: Turn, friends: number[], ties: Ties, today: number): void {
  const { player, world } = turn;
  const given = player.get(FriendGifts.given);
  const chosen = friends
    .filter((uid) => ties[uid].gave !== today)
    .slice(0, FriendData.basicCfg.giveMax - given);
  if (chosen.length === 0) refuse('no more gifts today');
  for (const uid of chosen) {
    ties[uid].gave = today;
    const others = tiesOf(world, uid);
    if (!others[player.uid]) continue;
    others[player.uid].got = today;
    keep(turn, uid, others, [player.uid]);
  }
  player.set(FriendGifts.given, given + chosen.length);
  keep(turn, player.uid, ties, chosen);
}
function takeGifts(turn: Deal, friends: number[], ties: Ties, today: number): string {
  const { player, world } = turn;
  const taken = player.get(FriendGifts.received);
  const { receiveTimes, rewards } = FriendData.basicCfg;
  if (taken >= receiveTimes) refuse('no more gifts today', NO_MORE_GIFTS);
  const chosen = friends
    .filter((uid) => hasGift(world, uid, ties[uid], today))
    .slice(0, receiveTimes - taken);
  if (chosen.length === 0) refuse('no gift waits');
  for (const uid of chosen) ties[uid].took = today;
  player.set(FriendGifts.received, taken + chosen.length);
  keep(turn, player.uid, ties, chosen);
  return give(turn, rewards, chosen.length);
}

export const friendRules = {
  GetFriendList({ player, now, world }) {
    const ties = tiesOf(world, player.uid);
    return { friendList: Object.entries(ties).flatMap(([uid, tie]) => rowOf(world, Number(uid), tie, now)) };
  },
  FriendOperate(turn, { userId, opType }) {
    const { player, world } = turn;
    if (userId === player.uid || !personOf(world, userId)) refuse(`no other player ${userId}`);
    if (opType === FriendOp.apply) apply(turn, userId);
    else if (opType === FriendOp.unwanted || opType === FriendOp.remove) {
      // Their own block stays, and so does an application: whoever took it back could send it again and again.
      if (areFriends(world, userId, player.uid)) part(turn, userId, player.uid);
      if (opType === FriendOp.remove) part(turn, player.uid, userId);
      else add(turn, player.uid, userId, Relation.unwanted);
    } else refuse(`no operation ${opType}`);
  },
  HandleFriendApply(turn, { batchFlag, opFlag, userId }) {
    const { player, world } = turn;
    const ties = tiesOf(world, player.uid);
    const applicants = peopleIn(ties, Relation.applicant).filter((uid) => batchFlag === 1 || uid === userId);
    if (applicants.length === 0) refuse('no application');
    const accepts = opFlag === 1;
    let answered = applicants;
    if (accepts) {
      // In order, as many as there is room for.
      const codes = applicants.map((uid) => befriend(turn, ties, uid));
      answered = applicants.filter((_, i) => codes[i] === 0);
      if (answered.length === 0) refuse('no room for a friend', codes[0]);
    } else for (const uid of applicants) delete ties[uid];
    keep(turn, player.uid, ties, answered);
  },
  HandleFriendGift(turn, { batchFlag, opFlag, userId }) {
    const { player, now, world } = turn;
    const ties = tiesOf(world, player.uid);
    const friends = friendsIn(ties).filter((uid) => batchFlag === 1 || uid === userId);
    const today = DateUtil.getLocalDayStartTime(now);
    if (opFlag === GiftOp.receive) return { rewards: takeGifts(turn, friends, ties, today) };
    giveGifts(turn, friends, ties, today);
    return { rewards: '' };
  },

  FriendGetRecommendList({ player, now, world }) {
    settleZone(world, player.zone, now);
    const ties = tiesOf(world, player.uid);
    const known = [player.uid, ...Object.keys(ties).map(Number)];
    const people = world.store.db.all<PlayerRow>(
      SUGGESTED,
      player.zone,
      JSON.stringify(known),
      `${RESIDENT}%`,
      now - AWAY_MS,
    );
    return { friendList: people.map((row) => publicInfo({ ...row, profile: profileOf(row) })) };
  },
  /** Finds players by their name or their number. */
  FriendSearch({ player, world }, { searchInfoStr }) {
    const text = searchInfoStr.trim();
    const row =
      world.store.findByName(text) ?? (/^\d+$/.test(text) ? world.store.findByUid(Number(text)) : undefined);
    if (!row || row.uid === player.uid) return { friendList: [] };
    return { friendList: [publicInfo({ ...row, profile: profileOf(row) })] };
  },
} satisfies Rules;
