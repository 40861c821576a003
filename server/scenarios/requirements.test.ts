// The client offers a request with exactly the required amount, and not with one less.

import { isDeepStrictEqual } from 'node:util';
import { expect, it } from 'vitest';
import { ByteReader } from '../../src/base/bytes';
import { Heroes, Level, PaidCards, TaskProgress } from '../../src/data/storedValues';
import { rowsOf } from '../../src/data/tables';
import { DAILY_COUNTER_OFFSET, MONTHLY_COUNTER_OFFSET, TaskType, taskTypes } from '../../src/data/taskTypes';
import { readRequest } from '../../src/protocol/codec/readRequest';
import type { Message } from '../../src/protocol/fieldTypes';
import { protocol } from '../net/requestHandler';
import { requestHandlers } from '../rules';
import { grant } from '../rules/common/materials';
import { BADGE_ACTIONS, getBadgeLeaves, isDue } from '../testing/badges';
import { startClient } from '../testing/client';
import { createTestGame } from '../testing/game';
import { type NumericField, nameOfField, replaceNumber } from '../testing/numericFields';
import { FIRST_TIME } from '../testing/printValues';
import { Sandbox, type Work } from '../testing/sandbox';
import { restoreValues } from '../testing/saves';

const LAST_LEVEL = 98;

const game = createTestGame();
game.change((context) => {
  const { player, now } = context;
  player.set(Level.lastWonLevel, LAST_LEVEL);
  player.set(Level.stars, Array(LAST_LEVEL).fill(3));
  for (const { id } of rowsOf('basicCurrency')) grant(context, `1:${id}:500000`);
  for (const { id } of rowsOf('basicItems')) grant(context, `2:${id}:5000`);
  for (const { id } of taskTypes)
    for (const offset of [0, DAILY_COUNTER_OFFSET, MONTHLY_COUNTER_OFFSET])
      player.set(TaskProgress.byId(offset + id), 300);
  // Otherwise it would unlock features instead of the last won level.
  player.set(TaskProgress.byId(TaskType.reachLevel), null);
  for (const id of player.ids(Heroes)) grant(context, `6:${id}:5`);
  grant(context, '10:15:1#11:13:1#7:9001:2');
  player.set(PaidCards.byId(2), { endTime: now + 1e9, lastTakeRewardTime: 0, rewardsLeft: 3 });
});
const client = startClient(game);
client.wait();

/** Numbers that only the server changes, or that select another request. */
const EXCLUDED_FIELDS = /^(ClaimedTasks\.lastAchievementListId|SignIn\.weekNumber|Mails:\d+\.ad)$/;
/** Passed levels never decrease, and times advance during the test. */
const canChange = ({ storedValue, path, value }: NumericField): boolean =>
  storedValue !== Level.lastWonLevel &&
  value < FIRST_TIME &&
  !EXCLUDED_FIELDS.test(nameOfField({ storedValue, path }));

interface Sent {
  name: keyof typeof requestHandlers;
  request: object;
}
const sentRequests = (): Sent[] =>
  client.sent.flatMap(({ id, body }) => {
    const found = Object.entries(protocol).find(
      ([name, message]) => message.id === id && name in requestHandlers,
    );
    if (!found) return [];
    const [name, message] = found as [keyof typeof requestHandlers, Message];
    return [{ name, request: readRequest(message.request ?? [], new ByteReader(body)) }];
  });

it('badges and buttons are active exactly when the server grants the request', () => {
  const savedValues = game.player.serializeValues();
  const sandbox = new Sandbox(game.game, game.uid);
  const testedRequests = new Set<string>();
  const faults: string[] = [];
  for (const leaf of getBadgeLeaves()) {
    /** Performs the action of a badge and rolls back its effects. */
    const press = (): Sent[] => {
      client.sent.length = 0;
      try {
        if (isDue(leaf)) BADGE_ACTIONS[leaf.name](leaf.item ?? 0, false);
      } catch {
        // Stop here, because the action would be repeated after a rejection.
      }
      const sent = sentRequests();
      game.change(({ player }) => restoreValues(player, savedValues));
      client.frames(1);
      return sent;
    };
    // Later requests of the same kind depend on the first one.
    const firstRequests = new Map(
      press()
        .toReversed()
        .map((sent) => [sent.name, sent]),
    );
    for (const { name, request } of firstRequests.values()) {
      const label = `${name} ${JSON.stringify(request)}`;
      if (testedRequests.has(label)) continue;
      testedRequests.add(label);
      const work: Work = (context) => requestHandlers[name](context, request as never);
      const { isRejected, read } = sandbox.run(() => {}, work);
      for (const field of isRejected ? [] : read.filter(canChange)) {
        const { min, max } = sandbox.limitsOf(() => {}, work, field);
        const values = [min !== null && [min, min - 1], max !== null && [max, max + 1]];
        for (const [allowedValue, rejectedValue] of values.filter((each) => each !== false)) {
          const isOffered = [allowedValue, rejectedValue].map((value) => {
            game.change(({ player }) =>
              player.set<unknown>(
                field.storedValue,
                replaceNumber(player.get(field.storedValue), field.path, value),
              ),
            );
            client.frames(1);
            return press().some((each) => isDeepStrictEqual(each, { name, request }));
          });
          if (!isOffered[0] || isOffered[1])
            faults.push(
              `${leaf.name}: ${label} with ${nameOfField(field)} = ${isOffered[0] ? rejectedValue : allowedValue}`,
            );
        }
      }
    }
  }
  expect(testedRequests.size).toBeGreaterThan(30);
  expect(faults).toEqual([]);
});
