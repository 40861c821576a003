// Test player whose numbers are all different, so that tests notice a number in the wrong place. The values themselves
// have no meaning.

import { Clock } from '../../../server/clock';
import type { TransactionContext } from '../../../server/net/requestContext';
import { sendMail } from '../../../server/rules/common/mail';
import { getPublicInfo, parseState } from '../../../server/rules/common/publicProfiles';
import type { TestGame } from '../../../server/testing/game';
import { DAY_MS, HOUR_MS, MINUTE_MS } from '../../../src/base/dateUtil';
import { careers, HOUSE } from '../../../src/data/careers';
import { Currency, Item } from '../../../src/data/items';
import { ProductKind } from '../../../src/data/products';
import { ResearchBranch } from '../../../src/data/research';
import { ChatChannel, FriendOp } from '../../../src/data/social';
import {
  Camps,
  EquipmentSlots,
  FirstPay,
  Guests,
  Handbook,
  Heroes,
  Items,
  Level,
  LotteryPools,
  Medal,
  Mine,
  Money,
  Outposts,
  PaidCards,
  Passes,
  PiggyBank,
  PlayerValues,
  Research,
  ResearchLevels,
  SignIn,
  TaskProgress,
  Teams,
  Tower,
  WeeklyTarget,
} from '../../../src/data/storedValues';
import { rowsOf } from '../../../src/data/tables';
import { playerSetups } from '../players';

const PASSED_LEVELS = 107;
/** Returns a number that stays the same when heroes are added, so that they only change screens that show them. */
export const heroNumberOf = (id: number): number => 6 * Math.floor(id / 100 - 1) + (id % 100) - 1;

export function setUpCollector(context: TransactionContext): void {
  const { player, now } = context;
  playerSetups.endgame(context);
  player.set(Level.lastWonLevel, PASSED_LEVELS);
  player.set(
    Level.stars,
    Array.from({ length: PASSED_LEVELS }, (_, i) => 1 + (i % 3)),
  );
  player.set(Level.sweeps, 1);
  player.set(Money.byId(Currency.gold), 7_654_321);
  player.set(Money.byId(Currency.diamonds), 4_321);
  for (const [i, { id }] of rowsOf('basicItems').entries()) player.set(Items.byId(id), 301 + 17 * i);
  player.set(Items.byId(Item.stamina), 43);
  player.set(Items.byId(Item.towerTicket), 2);
  for (const id of player.ids(Heroes)) {
    const number = heroNumberOf(id);
    player.set(Heroes.byId(id), {
      ...player.get(Heroes.byId(id))!,
      heroStar: 1 + ((number + 3) % 13),
      heroPiece: 3 + 2 * number,
    });
  }
  for (const campId of [...careers, HOUSE])
    player.set(Camps.byId(campId), { ...player.get(Camps.byId(campId)), campLevel: 20 + 3 * campId });
  for (const slot of player.ids(EquipmentSlots))
    player.set(EquipmentSlots.byId(slot), {
      ...player.get(EquipmentSlots.byId(slot)),
      equipmentLevel: 10 + slot,
    });
  for (const [i, { id }] of rowsOf('taskType').entries()) player.set(TaskProgress.byId(id), 2 + 3 * i);
  for (const [i, { id }] of rowsOf('forgeSetting').entries())
    if (i % 4 === 0) player.set(ResearchLevels.byId(id), 1 + (i % 3));
  const { id: researchId } = rowsOf('forgeSetting').find((row) => row.talentType === ResearchBranch.battle)!;
  player.set(Research.running(ResearchBranch.battle), researchId);
  player.set(Research.finishTime(ResearchBranch.battle), now + 2 * HOUR_MS + 5 * MINUTE_MS);
  for (const [i, id] of player.ids(Outposts).entries())
    player.set(Outposts.byId(id), {
      ...player.get(Outposts.byId(id))!,
      adventureLevel: 2 + i,
      lastTakeRewardTime: now - (3 + i) * HOUR_MS,
    });
  player.set(LotteryPools.byId(1), {
    drawCount: 3,
    freeDrawCount: 1,
    totalDrawCount: 58,
    guaranteeInfo: { 4: 7 },
  });
  player.set(LotteryPools.byId(2), {
    drawCount: 5,
    freeDrawCount: 0,
    totalDrawCount: 29,
    guaranteeInfo: { 4: 11 },
  });
  player.set(SignIn.weeklyRewardDays, 4);
  player.set(SignIn.totalDays, 11);
  player.set(SignIn.lastTime, now - DAY_MS);
  player.set(Tower.highestFloor, 23);
  player.set(Medal.level, 2);
  player.set(Guests.byId(2), { level: 3, exp: 6 });
  player.set(Handbook.score, 37);
  player.set(PlayerValues.shareCount, 1);
  player.set(WeeklyTarget.score, 26);
  player.set(PaidCards.byId(1), { endTime: now + 9 * DAY_MS, lastTakeRewardTime: now - DAY_MS });
  player.set(FirstPay.payTime, now - 2 * DAY_MS);
  player.set(FirstPay.claimedDays, 1);
  const pass = rowsOf('shopProductSetting').find(({ functionID1 }) => functionID1 === ProductKind.pass)!;
  player.set(Passes.byId(1), { passportActiveList: [pass.functionID2] });
  player.set(PiggyBank.diamondCount, 140);
  player.set(Mine.watchedAdCounts, [1, 2, 0]);
  const team = player.get(Teams.byId(0));
  for (const id of [1, 2])
    player.set(Teams.byId(id), {
      ...team,
      formationId: id,
      heroIdList: team.heroIdList.toReversed().slice(id),
    });
  sendGifts(context);
}

/** Sends two mails with rewards. */
export function sendGifts({ player, now }: TransactionContext): void {
  for (const [i, title] of ['补偿', '活动'].entries())
    sendMail(player, now - (1 + i * 40) * HOUR_MS, { title, text: `第${i + 1}封`, reward: `2:3:${6 + i}` });
}

/** Adds a friend and applicants, with chat messages of different age. Returns the friend. */
export function addAcquaintances(game: TestGame) {
  const [friend, stranger, ...applicants] = ['竹子', '松果', '栗子', '核桃'].map((name) => game.join(name));
  friend.ask('FriendOperate', { userId: game.uid, opType: FriendOp.apply });
  game.ask('HandleFriendApply', { batchFlag: 0, opFlag: 1, userId: friend.uid });
  for (const applicant of [stranger, ...applicants])
    applicant.ask('FriendOperate', { userId: game.uid, opType: FriendOp.apply });
  game.game.store.db.run(
    'UPDATE players SET lastSeenAt = ? WHERE uid = ?',
    Clock.now() - 5 * DAY_MS,
    friend.uid,
  );
  const addChatMessage = (
    channel: number,
    id: string,
    senderId: number,
    msg: string,
    ageMs: number,
  ): void => {
    const { store } = game.game;
    const chatLine = { channel, msg, chatType: 0, chatExt: '', sendTime: Clock.now() - ageMs };
    const sender = store.findByUid(senderId)!;
    const senderInfo = getPublicInfo({ ...sender, state: parseState(sender) });
    store.saveSharedValue('chat', id, [
      ...(store.getSharedValue<object[]>('chat', id) ?? []),
      { ...chatLine, senderInfo },
    ]);
  };
  for (const [i, ageMs] of [340 * DAY_MS, 30 * HOUR_MS, 3 * MINUTE_MS].entries())
    addChatMessage(
      ChatChannel.WORLD,
      `${ChatChannel.WORLD}:1`,
      [friend, stranger][i % 2].uid,
      `第${i + 1}句`,
      ageMs,
    );
  friend.ask('GenChatSendPrivate', { friendUID: game.uid, msg: '在吗？', chatType: 0, chatExt: '' });
  return friend;
}
