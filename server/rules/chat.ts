// Talk: in public and between two. What was said while somebody was away is kept for a while.

import { BadWordChecker } from '../../src/base/badWords';
import { MINUTE_MS } from '../../src/base/dateUtil';
import { ChatChannel } from '../../src/data/social';
import { rowsOf } from '../../src/data/tables';
import { ChatInfoItem } from '../../src/protocol/records/chatInfoItem';
import { UserInfoData } from '../../src/protocol/records/userInfoData';
import type { RequestContext } from '../net/requestContext';
import { type Rules, refuse } from '../net/rules';
import { isMet } from './common/modules';
import { findPublicPlayer, publicInfo } from './common/publicProfiles';
import { areFriends } from './friends';

const PUBLIC_CHANNELS: number[] = [ChatChannel.WORLD, ChatChannel.PUBLIC, ChatChannel.CROSS];
/** The row of each channel in the table `chatSetting`. */
const ROWS: Record<number, number> = {
  [ChatChannel.WORLD]: 0,
  [ChatChannel.PUBLIC]: 0,
  [ChatChannel.CROSS]: 1,
  [ChatChannel.PRIVATE]: 2,
};
const PUBLIC_TOPIC = 'chat';
const PRIVATE_TOPIC = 'privateChat';
/** So many lines are kept of a public channel, and of the talk between two players. */
const MAX_LINES = 50;
const MAX_LINES_PER_PLAYER = 500;
const MAX_LENGTH = 300;
const COOLDOWN_S = 3;
/** A line may come so much sooner than the pause allows: the client's clock isn't the server's. */
const TOLERANCE_MS = 500;

type Line = Pick<ChatInfoItem, 'channel' | 'msg' | 'sendTime' | 'chatType' | 'chatExt'> & {
  senderInfo: Partial<UserInfoData>;
  recverInfo?: Partial<UserInfoData>;
};

const toClientMessage = (line: Line): ChatInfoItem =>
  ChatInfoItem.fromChatInfo({
    ...line,
    senderInfo: UserInfoData.fromObject(line.senderInfo),
    recverInfo: line.recverInfo ? UserInfoData.fromObject(line.recverInfo) : null,
  });
function linesOf({ world: { store }, now }: RequestContext, topic: string, id: string | number): Line[] {
  const lines = store.sharedIfValid<Line[]>(topic, id) ?? [];
  if ((lines.at(-1)?.sendTime ?? 0) < now + MINUTE_MS) return lines;
  // What a clock that was ahead has told was said a minute ago: nobody has to pause for it.
  lines.forEach((line, i) => {
    line.sendTime = Math.min(line.sendTime, now - MINUTE_MS - lines.length + i);
  });
  store.saveShared(topic, id, lines);
  return lines;
}

const isBetween = (one: number, other: number, { senderInfo, recverInfo }: Line): boolean =>
  [senderInfo.userUID, recverInfo?.userUID].every((uid) => uid === one || uid === other);

/** Lines are told apart by their time. Talk with one friend doesn't push out that with others. */
function saveLine(context: RequestContext, topic: string, id: string | number, line: Line): void {
  const { senderInfo, recverInfo } = line;
  const lines = linesOf(context, topic, id);
  line.sendTime = Math.max(line.sendTime, (lines.at(-1)?.sendTime ?? 0) + 1);
  const same = lines.filter(
    (each) => !recverInfo || isBetween(senderInfo.userUID!, recverInfo.userUID!, each),
  );
  const kept = same.length < MAX_LINES ? lines : lines.filter((each) => each !== same[0]);
  context.world.store.saveShared(topic, id, [...kept, line].slice(-MAX_LINES_PER_PLAYER));
}

function checkCooldown({ player, now }: RequestContext, channel: number, lines: Line[]): void {
  const last = lines.findLast(({ senderInfo }) => senderInfo.userUID === player.uid);
  const pause = rowsOf('chatSetting')[ROWS[channel]]?.cd ?? COOLDOWN_S;
  if (last && now < last.sendTime + pause * 1000 - TOLERANCE_MS) refuse('too fast');
}

function write(
  { player, now }: RequestContext,
  channel: number,
  msg: string,
  chatType: number,
  chatExt: string,
): Line {
  if (player.profile.muted) refuse('not allowed to speak');
  if (msg.trim() === '' || msg.length + chatExt.length > MAX_LENGTH) refuse('nothing, or too much');
  const senderInfo = publicInfo(player);
  return { channel, msg: BadWordChecker.replace(msg), chatType, chatExt, sendTime: now, senderInfo };
}

export const chatRules = {
  GenChatSendPublic(context, { channelType, msg, chatType, chatExt }) {
    const { player, world } = context;
    if (!PUBLIC_CHANNELS.includes(channelType)) refuse(`no channel ${channelType}`);
    const row = rowsOf('chatSetting')[ROWS[channelType]];
    if (row && !isMet(player, row.conditions)) refuse('channel is still closed');
    const id = channelType === ChatChannel.CROSS ? channelType : `${channelType}:${player.zone}`;
    checkCooldown(context, channelType, linesOf(context, PUBLIC_TOPIC, id));
    const line = write(context, channelType, msg, chatType, chatExt);
    saveLine(context, PUBLIC_TOPIC, id, line);
    world.pushToAll(channelType === ChatChannel.CROSS ? null : player.zone, 'on_GenChatPushChat', {
      chatInfo: toClientMessage(line),
    });
  },
  GenChatSendPrivate(context, { friendUID, msg, chatType, chatExt }) {
    const { player, world } = context;
    const other = findPublicPlayer(world, friendUID);
    if (!other || !areFriends(world, other.uid, player.uid)) return refuse(`no friend ${friendUID}`);
    checkCooldown(context, ChatChannel.PRIVATE, linesOf(context, PRIVATE_TOPIC, player.uid));
    const line = {
      ...write(context, ChatChannel.PRIVATE, msg, chatType, chatExt),
      recverInfo: publicInfo(other),
    };
    for (const uid of [player.uid, other.uid]) {
      saveLine(context, PRIVATE_TOPIC, uid, line);
      world.push(uid, 'on_GenChatPushChat', { chatInfo: toClientMessage(line) });
    }
  },

  GenChatGetPublicOfflineMsg(context, { channel }) {
    const id = channel === ChatChannel.CROSS ? channel : `${channel}:${context.player.zone}`;
    return { msgList: linesOf(context, PUBLIC_TOPIC, id).map(toClientMessage) };
  },
  GenChatGetPrivateOfflineMsg: (context) => ({
    msgList: linesOf(context, PRIVATE_TOPIC, context.player.uid).map(toClientMessage),
  }),
} satisfies Rules;
