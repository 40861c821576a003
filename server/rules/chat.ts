// Public and private chat. Recent messages are stored for players who were offline.

import { BadWordChecker } from '../../src/base/badWords';
import { MINUTE_MS } from '../../src/base/dateUtil';
import { ChatChannel } from '../../src/data/social';
import { rowsOf } from '../../src/data/tables';
import { ChatInfoItem } from '../../src/protocol/records/chatInfoItem';
import { UserInfoData } from '../../src/protocol/records/userInfoData';
import type { RequestContext, ServerContext } from '../net/requestContext';
import { type RequestHandlers, throwRequestError } from '../net/requestHandler';
import { isConditionMet } from './common/modules';
import { findPublicPlayer, getPublicInfo } from './common/publicProfiles';
import { areFriends } from './friends';

const PUBLIC_CHANNELS: number[] = [ChatChannel.WORLD, ChatChannel.PUBLIC, ChatChannel.CROSS_SERVER];
/** Row of each channel in the table `chatSetting`. */
const CHANNEL_ROWS: Record<number, number> = {
  [ChatChannel.WORLD]: 0,
  [ChatChannel.PUBLIC]: 0,
  [ChatChannel.CROSS_SERVER]: 1,
  [ChatChannel.PRIVATE]: 2,
};
const PUBLIC_COLLECTION = 'chat';
const PRIVATE_COLLECTION = 'privateChat';
/** Limit of stored messages for each public channel, and for each pair of players. */
const MAX_MESSAGES = 50;
/** Limit of stored messages for all private chats of a player. */
const MAX_MESSAGES_PER_PLAYER = 500;
const MAX_MESSAGE_LENGTH = 300;
const COOLDOWN_S = 3;
/** Number of messages that may arrive together, because a bad connection delays the first ones. */
const MAX_BURST = 5;

type ChatMessage = Pick<ChatInfoItem, 'channel' | 'msg' | 'sendTime' | 'chatType' | 'chatExt'> & {
  senderInfo: Partial<UserInfoData>;
  recverInfo?: Partial<UserInfoData>;
};

const toClientMessage = (message: ChatMessage): ChatInfoItem =>
  ChatInfoItem.fromChatInfo({
    ...message,
    senderInfo: UserInfoData.fromObject(message.senderInfo),
    recverInfo: message.recverInfo ? UserInfoData.fromObject(message.recverInfo) : null,
  });
/** Returns the ID of the stored messages of a public channel. */
const publicChatId = (channel: number, zone: number): string | number =>
  channel === ChatChannel.CROSS_SERVER ? channel : `${channel}:${zone}`;

/** Returns stored messages, the newest last. Corrects their times if the clock was ahead. */
function loadMessages(
  { server: { store }, now }: RequestContext,
  collection: string,
  id: string | number,
): ChatMessage[] {
  const messages = store.getSharedValueIfValid<ChatMessage[]>(collection, id) ?? [];
  const maxTime = now + MINUTE_MS;
  if ((messages.at(-1)?.sendTime ?? 0) <= maxTime) return messages;
  // Clients drop the messages after `maxTime`. They keep the others, and would show them twice if their times changed.
  messages.forEach((message, i) => {
    if (message.sendTime > maxTime) message.sendTime = (messages[i - 1]?.sendTime ?? now - MINUTE_MS) + 1;
  });
  store.saveSharedValue(collection, id, messages);
  return messages;
}

/** Operators ban players with an entry in the database, also while the server runs. */
export const isBannedFromChat = ({ store }: ServerContext, uid: number): boolean =>
  store.db.get("SELECT 1 FROM shared WHERE collection = 'chatBans' AND id = ?", String(uid)) !== undefined;

const isMessageBetween = (
  firstUid: number,
  secondUid: number,
  { senderInfo, recverInfo }: ChatMessage,
): boolean => [senderInfo.userUID, recverInfo?.userUID].every((uid) => uid === firstUid || uid === secondUid);

/**
 * Saves a message, and makes its time unique, because clients identify messages by it. Removes the oldest message of the same
 * chat if it has more than `MAX_MESSAGES`, so that chats with other friends stay.
 */
function saveMessage(
  context: RequestContext,
  collection: string,
  id: string | number,
  message: ChatMessage,
): void {
  const { senderInfo, recverInfo } = message;
  const messages = loadMessages(context, collection, id);
  const lastTime = messages.at(-1)?.sendTime ?? 0;
  message.sendTime = Math.max(message.sendTime, lastTime + 1);
  const sameChat = recverInfo
    ? messages.filter((other) => isMessageBetween(senderInfo.userUID!, recverInfo.userUID!, other))
    : messages;
  if (sameChat.length >= MAX_MESSAGES) messages.splice(messages.indexOf(sameChat[0]), 1);
  messages.push(message);
  context.server.store.saveSharedValue(collection, id, messages.slice(-MAX_MESSAGES_PER_PLAYER));
}

/** Limits messages to one per cooldown on average. The client enforces each single cooldown. */
function checkCooldown({ player, now }: RequestContext, channel: number): void {
  const cooldownMs = (rowsOf('chatSetting')[CHANNEL_ROWS[channel]]?.cd ?? COOLDOWN_S) * 1000;
  const maxEnd = now + MAX_BURST * cooldownMs;
  const previousEnd = player.state.chatCooldownEnds?.[channel] ?? 0;
  // An end after `maxEnd` comes from a clock that was ahead.
  const start = previousEnd > maxEnd ? now : Math.max(previousEnd, now);
  const end = start + cooldownMs;
  if (end > maxEnd) throwRequestError('too many messages');
  player.state.chatCooldownEnds = { ...player.state.chatCooldownEnds, [channel]: end };
}

function createMessage(
  { player, now, server }: RequestContext,
  channel: number,
  { msg, chatType, chatExt }: Pick<ChatMessage, 'msg' | 'chatType' | 'chatExt'>,
): ChatMessage {
  if (isBannedFromChat(server, player.uid)) throwRequestError('player is banned from the chat');
  if (msg.trim() === '' || msg.length + chatExt.length > MAX_MESSAGE_LENGTH)
    throwRequestError('empty or too long');
  const senderInfo = getPublicInfo(player);
  return { channel, msg: BadWordChecker.replace(msg), chatType, chatExt, sendTime: now, senderInfo };
}

export const chatHandlers = {
  GenChatSendPublic(context, { channelType, ...content }) {
    const { player, server } = context;
    if (!PUBLIC_CHANNELS.includes(channelType)) throwRequestError(`no channel ${channelType}`);
    const row = rowsOf('chatSetting')[CHANNEL_ROWS[channelType]];
    if (row && !isConditionMet(player, row.conditions)) throwRequestError('channel is locked');
    const id = publicChatId(channelType, player.zone);
    checkCooldown(context, channelType);
    const message = createMessage(context, channelType, content);
    saveMessage(context, PUBLIC_COLLECTION, id, message);
    const zone = channelType === ChatChannel.CROSS_SERVER ? null : player.zone;
    server.pushToAll(zone, 'on_GenChatPushChat', { chatInfo: toClientMessage(message) });
  },
  GenChatSendPrivate(context, { friendUID, ...content }) {
    const { player, server } = context;
    const friend = findPublicPlayer(server, friendUID);
    if (!friend || !areFriends(server, friend.uid, player.uid)) throwRequestError(`no friend ${friendUID}`);
    checkCooldown(context, ChatChannel.PRIVATE);
    const message = {
      ...createMessage(context, ChatChannel.PRIVATE, content),
      recverInfo: getPublicInfo(friend),
    };
    for (const uid of [player.uid, friend.uid]) {
      saveMessage(context, PRIVATE_COLLECTION, uid, message);
      server.push(uid, 'on_GenChatPushChat', { chatInfo: toClientMessage(message) });
    }
  },

  GenChatGetPublicOfflineMsg(context, { channel }) {
    const id = publicChatId(channel, context.player.zone);
    return { msgList: loadMessages(context, PUBLIC_COLLECTION, id).map(toClientMessage) };
  },
  GenChatGetPrivateOfflineMsg: (context) => ({
    msgList: loadMessages(context, PRIVATE_COLLECTION, context.player.uid).map(toClientMessage),
  }),
} satisfies RequestHandlers;
