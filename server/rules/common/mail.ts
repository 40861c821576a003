// Mails to players.

import { DAY_MS } from '../../../src/base/dateUtil';
import { Mails } from '../../../src/data/cells';
import type { MailCell } from '../../../src/protocol/records/mailCell';
import type { RequestContext } from '../../net/requestContext';
import type { Player } from '../../player/player';
import { joinRewards } from './materials';

const RETENTION_DAYS = 30;
/** Gifts whose time is over stay for a while, unseen: the clock may be wrong. */
const MAX_EXPIRED_GIFTS = 100;
export const CLAIMED = 2;

export const hasUnclaimedReward = ({ a, sts }: MailCell): boolean =>
  a !== '' && a !== '-1' && !(sts & CLAIMED);

export function sendMail(
  player: Player,
  now: number,
  title: string,
  text: string,
  reward = '',
  id = player.freeId(Mails),
): void {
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
    et: now + RETENTION_DAYS * DAY_MS,
    ad: 0,
  });
}

/** For what wasn't taken in its time: until it is claimed, one letter gathers it all. */
export function mailUnclaimedReward(
  { player, now }: RequestContext,
  last: number,
  title: string,
  text: string,
  reward: string,
): void {
  if (!reward) return;
  const known = player
    .all(Mails)
    .find(([, mail]) => mail.t === title && mail.et > now && hasUnclaimedReward(mail))?.[1];
  // When the clock has been set back, the letter is still there once it is right again.
  const time = Math.max(now, last, known?.ct ?? 0);
  sendMail(player, time, title, text, joinRewards(known?.a ?? '', reward), known?.id);
}

export function removeOldMails(player: Player, now: number): void {
  const old = player.all(Mails).flatMap(([, mail]) => (mail.et <= now ? mail : []));
  const gifts = old.filter(hasUnclaimedReward).slice(-MAX_EXPIRED_GIFTS);
  for (const mail of old) if (!gifts.includes(mail)) player.set(Mails.at(mail.id), null);
}
