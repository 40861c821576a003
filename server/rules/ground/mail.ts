// Mails to players.

import { DAY_MS } from '../../../src/base/dateUtil';
import type { Player } from '../../player/player';
import { Cell } from './cells';

/** As the client reads it. */
export interface MailCell {
  id: number;
  tId: number;
  fId: number;
  sId: number;
  t: string;
  c: string;
  /** Reward text. */
  a: string;
  p: string;
  /** Bits: 1 read, 2 claimed. */
  sts: number;
  ct: number;
  et: number;
  ad: number;
}
const KEPT_DAYS = 30;

export function sendMail(player: Player, now: number, title: string, text: string, reward = ''): void {
  const id = player.freeId(Cell.MAIL);
  player.set(Cell.MAIL, id, {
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
  } satisfies MailCell);
}

export function removeOldMails(player: Player, now: number): void {
  for (const id of player.ids(Cell.MAIL))
    if (player.get(Cell.MAIL, id, { et: 0 }).et <= now) player.set(Cell.MAIL, id, null);
}
