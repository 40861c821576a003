// Mails to players.

import { DAY_MS } from '../../../src/base/dateUtil';
import { Mails } from '../../../src/data/cells';
import type { MailCell } from '../../../src/protocol/records/mailCell';
import type { Player } from '../../player/player';

const KEPT_DAYS = 30;
/** Gifts whose time is over stay for a while, unseen: the clock may be wrong. */
const KEPT_GIFTS = 100;
export const CLAIMED = 2;

export const holdsGift = ({ a, sts }: MailCell): boolean => a !== '' && a !== '-1' && !(sts & CLAIMED);

export function sendMail(player: Player, now: number, title: string, text: string, reward = ''): void {
  const id = player.freeId(Mails);
  player.set(Mails.at(id), {
    id,
    tId: player.uid,
    fId: 0,
    sId: 0,
    t: title,
    c: text,
    a: reward,
    p: '',
    sts: 0,
    ct: now,
    et: now + KEPT_DAYS * DAY_MS,
    ad: 0,
  });
}

export function removeOldMails(player: Player, now: number): void {
  const old = player.all(Mails).flatMap(([, mail]) => (mail.et <= now ? mail : []));
  const gifts = old.filter(holdsGift).slice(-KEPT_GIFTS);
  for (const mail of old) if (!gifts.includes(mail)) player.set(Mails.at(mail.id), null);
}
