// Announces achievements of a player to the whole zone.

import { ChatChannel, SYSTEM_MESSAGE_TYPE } from '../../../src/data/social';
import { rowsOf } from '../../../src/data/tables';
import { ChatInfoItem } from '../../../src/protocol/records/chatInfoItem';
import { NoticeInfoUtil } from '../../../src/protocol/records/noticeInfo';
import type { RequestContext } from '../../net/requestContext';

/** IDs in the table `broadcastSetting`. Parameters fill the placeholders of its texts in order. */
export const Notice = { HERO: 1, LEVEL: 2, TOWER: 3, MEDAL: 4, TREASURE: 5 } as const;

const SYSTEM = { channel: ChatChannel.SYSTEM, msgType: SYSTEM_MESSAGE_TYPE };

/**
 * Sends an announcement, which scrolls across the lobby and also appears in the system channel of the chat.
 */
export function broadcastNotice(
  { player, now, server }: RequestContext,
  id: number,
  ...values: (string | number)[]
): void {
  const params = [player.nickname, ...values];
  server.pushToAll(player.zone, 'on_GenChatPushNotice', {
    noticeData: { id, time: now, msg: '', params: JSON.stringify(params), chatExt: '' },
  });
  const { text } = rowsOf('broadcastSetting').find((row) => row.id === id)!;
  const msg = NoticeInfoUtil.formatString(text, params);
  server.pushToAll(player.zone, 'on_GenChatPushChat', {
    chatInfo: ChatInfoItem.fromChatInfo({ ...SYSTEM, msg, sendTime: now }),
  });
}
