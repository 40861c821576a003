// Mails to players.

import { DAY_MS } from '../../../src/base/dateUtil';
import { Mails } from '../../../src/data/storedValues';
import type { StoredMail } from '../../../src/protocol/records/storedMail';
import type { RequestContext } from '../../net/requestContext';
import type { Player } from '../../player/player';
import { joinRewards } from './materials';

const RETENTION_DAYS = 30;
/** Expired mails with unclaimed rewards are kept, but hidden, in case the clock is wrong. */
const MAX_EXPIRED_REWARDS = 100;
/** Bit of `StoredMail.sts`. */
export const CLAIMED_FLAG = 2;

/** `a` is the reward text, and "-1" means none. */
export const hasUnclaimedReward = ({ a, sts }: StoredMail): boolean =>
  a !== '' && a !== '-1' && !(sts & CLAIMED_FLAG);

export function sendMail(
  player: Player,
  now: number,
  title: string,
  text: string,
  reward = '',
  id = player.getUnusedId(Mails),
): void {
  // `StoredMail` explains the short names of the stored fields.
  player.set(Mails.byId(id), {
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

/**
 * Mails rewards that weren't claimed in time. Adds them to an existing unclaimed mail with the same title.
 */
export function mailUnclaimedReward(
  { player, now }: RequestContext,
  lastDayStart: number,
  title: string,
  text: string,
  reward: string,
): void {
  if (!reward) return;
  const existingMail = player
    .entries(Mails)
    .find(([, mail]) => mail.t === title && mail.et > now && hasUnclaimedReward(mail))?.[1];
  // Never use an earlier time than before, so that the mail doesn't expire if the clock is temporarily
  // behind.
  const time = Math.max(now, lastDayStart, existingMail?.ct ?? 0);
  sendMail(player, time, title, text, joinRewards(existingMail?.a ?? '', reward), existingMail?.id);
}

export function removeOldMails(player: Player, now: number): void {
  const expiredMails = player.entries(Mails).flatMap(([, mail]) => (mail.et <= now ? mail : []));
  const unclaimedMails = expiredMails.filter(hasUnclaimedReward).slice(-MAX_EXPIRED_REWARDS);
  for (const mail of expiredMails) if (!unclaimedMails.includes(mail)) player.set(Mails.byId(mail.id), null);
}
