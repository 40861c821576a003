// Mails to players.

import { DAY_MS } from '../../../src/base/dateUtil';
import { Mails } from '../../../src/data/cells';
import type { Player } from '../../player/player';

const KEPT_DAYS = 30;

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
  for (const [id, { et }] of player.all(Mails)) if (et <= now) player.set(Mails.at(id), null);
}
