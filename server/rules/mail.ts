import type { DeepReadonly } from '../../src/base/ids';
import { Mails } from '../../src/data/storedValues';
import type { StoredMail } from '../../src/protocol/records/storedMail';
import type { RequestContext, TransactionContext } from '../net/requestContext';
import { mapSkippingErrors, type RequestHandlers, throwRequestError } from '../net/requestHandler';
import { CLAIMED_FLAG, hasUnclaimedReward } from './common/mail';
import { grant, joinRewards } from './common/materials';

const READ_FLAG = 1;

function requireMails({ player, now }: RequestContext, ids: readonly number[]): DeepReadonly<StoredMail>[] {
  return mapSkippingErrors([...new Set(ids)], (id) => {
    const mail = player.get(Mails.byId(id));
    return mail && mail.et > now ? mail : throwRequestError(`no mail ${id}`);
  });
}
function claim(context: TransactionContext, mails: DeepReadonly<StoredMail>[]): { bonus: string } {
  const unclaimedMails = mails.filter(hasUnclaimedReward);
  if (unclaimedMails.length === 0) throwRequestError('nothing to claim');
  for (const mail of unclaimedMails)
    context.player.set(Mails.byId(mail.id), { ...mail, sts: mail.sts | READ_FLAG | CLAIMED_FLAG });
  return { bonus: grant(context, joinRewards(...unclaimedMails.map(({ a }) => a))) };
}

export const mailHandlers = {
  GenReadUserMail(context, { mailIds }) {
    for (const mail of requireMails(context, mailIds))
      context.player.set(Mails.byId(mail.id), { ...mail, sts: mail.sts | READ_FLAG });
  },
  GenGetMailReward: (context, { mailIds }) =>
    claim(
      context,
      requireMails(context, mailIds).filter(({ ad }) => !ad),
    ),
  GenGetAdMailReward(context, { mailId }) {
    return claim(context, requireMails(context, [mailId]));
  },
  /** Deletes mails, except those with unclaimed rewards. */
  GenDeleteUserMail(context, { mailIds }) {
    mapSkippingErrors(requireMails(context, mailIds), (mail) => {
      if (hasUnclaimedReward(mail)) throwRequestError(`reward of mail ${mail.id} is not claimed`);
      context.player.set(Mails.byId(mail.id), null);
    });
  },
} satisfies RequestHandlers;
