// Public and private chat. Recent messages are stored for players who were offline.

import { BadWordChecker } from '../../src/base/badWords';
import { MINUTE_MS } from '../../src/base/dateUtil';
import { ChatChannel } from '../../src/data/social';
import { rowsOf } from '../../src/data/tables';
import { ChatInfoItem } from '../../src/protocol/records/chatInfoItem';
import { UserInfoData } from '../../src/protocol/records/userInfoData';
import type { RequestContext } from '../net/requestContext';
import { type RequestHandlers, throwRequestError } from '../net/rules';
import { isConditionMet } from './common/modules';
import { findPublicPlayer, getPublicInfo } from './common/publicProfiles';
import { areFriends } from './friends';

const PUBLIC_CHANNELS: number[] = [ChatChannel.WORLD, ChatChannel.PUBLIC, ChatChannel.CROSS];
/** Row of each channel in the table `chatSetting`. */
const CHANNEL_ROWS: Record<number, number> = {
  [ChatChannel.WORLD]: 0,
  [ChatChannel.PUBLIC]: 0,
  [ChatChannel.CROSS]: 1,
  [ChatChannel.PRIVATE]: 2,
};
const PUBLIC_TOPIC = 'chat';
const PRIVATE_TOPIC = 'privateChat';
/** Limit of stored messages for each public channel, and for each pair of players. */
const MAX_LINES = 50;
const MAX_LINES_PER_PLAYER = 500;
const MAX_MESSAGE_LENGTH = 300;
const COOLDOWN_S = 3;
/** Messages may arrive this much before the cooldown ends, because the client's clock differs. */
const TOLERANCE_MS = 500;

type ChatLine = Pick<ChatInfoItem, 'channel' | 'msg' | 'sendTime' | 'chatType' | 'chatExt'> & {
  senderInfo: Partial<UserInfoData>;
  recverInfo?: Partial<UserInfoData>;
};

const toClientMessage = (line: ChatLine): ChatInfoItem =>
  ChatInfoItem.fromChatInfo({
    ...line,
    senderInfo: UserInfoData.fromObject(line.senderInfo),
    recverInfo: line.recverInfo ? UserInfoData.fromObject(line.recverInfo) : null,
  });
/** Returns stored messages, the newest last. Corrects their times if the clock was ahead. */
function loadLines(
  { server: { store }, now }: RequestContext,
  topic: string,
  id: string | number,
): ChatLine[] {
  const lines = store.getSharedIfValid<ChatLine[]>(topic, id) ?? [];
  if ((lines.at(-1)?.sendTime ?? 0) < now + MINUTE_MS) return lines;
  // Move messages with future times into the past, so that their cooldown doesn't block new ones.
  lines.forEach((line, i) => {
    line.sendTime = Math.min(line.sendTime, now - MINUTE_MS - lines.length + i);
  });
  store.saveShared(topic, id, lines);
  return lines;
}

const isBetween = (firstUid: number, secondUid: number, { senderInfo, recverInfo }: ChatLine): boolean =>
  [senderInfo.userUID, recverInfo?.userUID].every((uid) => uid === firstUid || uid === secondUid);

/**
 * Saves a message. Its time must be unique, because clients identify messages by it. The oldest message of
 * the same two players is removed if they have more than `MAX_LINES`, so that chats with other friends stay.
 */
function saveLine(context: RequestContext, topic: string, id: string | number, line: ChatLine): void {
  const { senderInfo, recverInfo } = line;
  const lines = loadLines(context, topic, id);
  line.sendTime = Math.max(line.sendTime, (lines.at(-1)?.sendTime ?? 0) + 1);
  const relatedLines = lines.filter(
    (other) => !recverInfo || isBetween(senderInfo.userUID!, recverInfo.userUID!, other),
  );
  const remainingLines =
    relatedLines.length < MAX_LINES ? lines : lines.filter((other) => other !== relatedLines[0]);
  context.server.store.saveShared(topic, id, [...remainingLines, line].slice(-MAX_LINES_PER_PLAYER));
}

function checkCooldown({ player, now }: RequestContext, channel: number, lines: ChatLine[]): void {
  const lastLine = lines.findLast(({ senderInfo }) => senderInfo.userUID === player.uid);
  const cooldownS = rowsOf('chatSetting')[CHANNEL_ROWS[channel]]?.cd ?? COOLDOWN_S;
  if (lastLine && now < lastLine.sendTime + cooldownS * 1000 - TOLERANCE_MS)
    throwRequestError('sent too soon after the last message');
}

function createLine(
  { player, now }: RequestContext,
  channel: number,
  msg: string,
  chatType: number,
  chatExt: string,
): ChatLine {
  if (player.profile.muted) throwRequestError('player is muted');
  if (msg.trim() === '' || msg.length + chatExt.length > MAX_MESSAGE_LENGTH)
    throwRequestError('empty or too long');
  const senderInfo = getPublicInfo(player);
  return { channel, msg: BadWordChecker.replace(msg), chatType, chatExt, sendTime: now, senderInfo };
}

export const chatHandlers = {
  GenChatSendPublic(context, { channelType, msg, chatType, chatExt }) {
    const { player, server } = context;
    if (!PUBLIC_CHANNELS.includes(channelType)) throwRequestError(`no channel ${channelType}`);
    const row = rowsOf('chatSetting')[CHANNEL_ROWS[channelType]];
    if (row && !isConditionMet(player, row.conditions)) throwRequestError('channel is locked');
    const id = channelType === ChatChannel.CROSS ? channelType : `${channelType}:${player.zone}`;
    checkCooldown(context, channelType, loadLines(context, PUBLIC_TOPIC, id));
    const line = createLine(context, channelType, msg, chatType, chatExt);
    saveLine(context, PUBLIC_TOPIC, id, line);
    server.pushToAll(channelType === ChatChannel.CROSS ? null : player.zone, 'on_GenChatPushChat', {
      chatInfo: toClientMessage(line),
    });
  },
  GenChatSendPrivate(context, { friendUID, msg, chatType, chatExt }) {
    const { player, server } = context;
    const friend = findPublicPlayer(server, friendUID);
    if (!friend || !areFriends(server, friend.uid, player.uid))
      return throwRequestError(`no friend ${friendUID}`);
    checkCooldown(context, ChatChannel.PRIVATE, loadLines(context, PRIVATE_TOPIC, player.uid));
    const line = {
      ...createLine(context, ChatChannel.PRIVATE, msg, chatType, chatExt),
      recverInfo: getPublicInfo(friend),
    };
    for (const uid of [player.uid, friend.uid]) {
      saveLine(context, PRIVATE_TOPIC, uid, line);
      server.push(uid, 'on_GenChatPushChat', { chatInfo: toClientMessage(line) });
    }
  },

  GenChatGetPublicOfflineMsg(context, { channel }) {
    const id = channel === ChatChannel.CROSS ? channel : `${channel}:${context.player.zone}`;
    return { msgList: loadLines(context, PUBLIC_TOPIC, id).map(toClientMessage) };
  },
  GenChatGetPrivateOfflineMsg: (context) => ({
    msgList: loadLines(context, PRIVATE_TOPIC, context.player.uid).map(toClientMessage),
  }),
} satisfies RequestHandlers;
