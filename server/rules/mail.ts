import type { Fixed } from '../../src/base/ids';
import { Mails } from '../../src/data/cells';
import type { MailCell } from '../../src/protocol/records/mailCell';
import { each, type Rules, refuse } from '../net/rules';
import type { Deal, Turn } from '../net/turn';
import { CLAIMED, holdsGift } from './common/mail';
import { give, joinRewards } from './common/materials';

const READ = 1;

function requireMails({ player, now }: Turn, ids: readonly number[]): Fixed<MailCell>[] {
  return each([...new Set(ids)], (id) => {
    const mail = player.get(Mails.at(id));
    return mail && mail.et > now ? mail : refuse(`no mail ${id}`);
  });
}
function claim(turn: Deal, mails: Fixed<MailCell>[]): { bonus: string } {
  const open = mails.filter(holdsGift);
  if (open.length === 0) refuse('nothing to claim');
  for (const mail of open) turn.player.set(Mails.at(mail.id), { ...mail, sts: mail.sts | READ | CLAIMED });
  return { bonus: give(turn, joinRewards(...open.map(({ a }) => a))) };
}

export const mailRules = {
  GenReadUserMail(turn, { mailIds }) {
    for (const mail of requireMails(turn, mailIds))
      turn.player.set(Mails.at(mail.id), { ...mail, sts: mail.sts | READ });
  },
  GenGetMailReward: (turn, { mailIds }) =>
    claim(
      turn,
      requireMails(turn, mailIds).filter(({ ad }) => !ad),
    ),
  GenGetAdMailReward(turn, { mailId }) {
    return claim(turn, requireMails(turn, [mailId]));
  },
  /** Rewards that nobody has claimed stay. */
  GenDeleteUserMail(turn, { mailIds }) {
    each(requireMails(turn, mailIds), (mail) => {
      if (holdsGift(mail)) refuse(`reward of mail ${mail.id} is not claimed`);
      turn.player.set(Mails.at(mail.id), null);
    });
  },
} satisfies Rules;
