// Mails to players.

import { DAY_MS } from '../../../src/base/dateUtil';
import { Mails } from '../../../src/data/storedValues';
import type { StoredMail } from '../../../src/protocol/records/storedMail';
import type { RequestContext } from '../../net/requestContext';
import type { Player } from '../../player/player';
import { joinRewards } from './materials';

const RETENTION_DAYS = 30;
/** Bit of `StoredMail.sts`. */
export const CLAIMED_FLAG = 2;

/** `a` is the reward text, and "-1" means none. */
export const hasUnclaimedReward = ({ a, sts }: StoredMail): boolean =>
  a !== '' && a !== '-1' && !(sts & CLAIMED_FLAG);

interface MailContent {
  title: string;
  text: string;
  reward?: string;
  /** By default a new ID. With the ID of an existing mail, replaces that mail. */
  id?: number;
}

export function sendMail(
  player: Player,
  now: number,
  { title, text, reward = '', id = player.getUnusedId(Mails) }: MailContent,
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
  title: string,
  text: string,
  reward: string,
): void {
  if (!reward) return;
  const mails = player.entries(Mails).map(([, mail]) => mail);
  const existingMail = mails.find((mail) => mail.t === title && hasUnclaimedReward(mail));
  const allRewards = joinRewards(existingMail?.a ?? '', reward);
  sendMail(player, now, { title, text, reward: allRewards, id: existingMail?.id });
}

export function deleteExpiredMails(player: Player, now: number): void {
  for (const [id, mail] of player.entries(Mails)) if (mail.et <= now) player.set(Mails.byId(id), null);
}
