// Great moments of one player are told to the whole zone.

import type { Turn } from '../../net/turn';

/** Rows of the table of broadcasts; what their texts need comes in order. */
export const Notice = { HERO: 1, LEVEL: 2, TOWER: 3, MEDAL: 4, TREASURE: 5 } as const;

export function announce({ player, now, world }: Turn, id: number, ...values: (string | number)[]): void {
  const params = JSON.stringify([player.nickname, ...values]);
  world.pushToAll(player.zone, 'on_GenChatPushNotice', {
    noticeData: { id, time: now, msg: '', params, chatExt: '' },
  });
}
