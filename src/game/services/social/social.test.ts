import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { ModuleId } from '../../../data/features';
import { ChatChannel, FriendOp, Relation } from '../../../data/social';
import { LocalStorage } from '../../../framework/utils/localStorage';
import { ProtoCfgNetUtils } from '../../../projectCore/net/protoCfgNetUtils';
import { ChatInfoItem } from '../../../protocol/records/chatInfoItem';
import { GenUserRankData } from '../../../protocol/records/genUserRankData';
import { UserInfo } from '../../../protocol/records/userInfo';
import { UserInfoData } from '../../../protocol/records/userInfoData';
import { GameModuleMgr } from '../../framework/gameModuleMgr';
import { ServiceKit } from '../testing/serviceKit';
import { ChatService } from './chatService';
import { FriendService } from './friendService';
import { RankService } from './rankService';

const ME = 7;
const PRIVATE_OFFLINE = 'cg_8_41';
const pushes = new Map<string, (push: object) => void>();
beforeEach(() => {
  vi.useFakeTimers();
  UserInfo.userUID = ME;
  vi.spyOn(ProtoCfgNetUtils, 'on').mockImplementation((id, callback, receiver) => {
    pushes.set(id, (push) => callback.call(receiver, push));
  });
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});
const user = (userUID: number): UserInfoData => UserInfoData.fromObject({ userUID, nickName: `n${userUID}` });

test('friends change place with their relation, and gifts wait only while more may be taken', () => {
  const kit = new ServiceKit({ friendsSetting: [{ friendsMax: 2, receiveTimes: 1 }] });
  const friends = kit.start(new FriendService());
  const row = (userId: number, relationType: number, receiveFlag = 1) => ({
    userId,
    relationType,
    receiveFlag,
  });
  pushes.get('_48_2')!({ result: 0, friendList: [row(9, Relation.friend)] });
  expect(friends.myFriendList).toEqual([]);
  vi.advanceTimersByTime(1000);
  const friendList = [row(1, Relation.blocked), row(2, Relation.friend, 0), row(3, Relation.friend)];
  kit.sent[0].answer({ result: 0, friendList: [...friendList, row(4, Relation.applicant)] });
  friends.getFriendsInfoFromServer();
  expect(kit.sent).toHaveLength(1);
  expect([friends.havePhysical, friends.haveApplyAddMe]).toEqual([true, false]);
  kit.push(48, 1, 1);
  expect(friends.havePhysical).toBe(false);
  pushes.get('_48_2')!({ result: 0, friendList: [row(2, Relation.blocked), row(3, Relation.removed)] });
  expect([friends.myFriendList, friends.blackFriendList, friends.haveApplyAddMe]).toEqual([[], [1, 2], true]);

  friends.changeFriendRelation(5, FriendOp.apply);
  kit.sent[1].answer({ result: 0 });
  friends.changeFriendRelation(5, FriendOp.apply, null, true);
  expect([kit.sent.length, kit.tips]).toEqual([2, ['已申请添加,等待玩家通过中']]);
});

test('chat: unread talks, and notices that take their text from the tables', () => {
  const kit = new ServiceKit({
    broadcastSetting: [{ id: 3, text: '{a}击败了{b}' }],
    chatSetting: [{ cd: 9 }],
  });
  kit.fake(ModuleId.Friend, { myFriendList: [2] });
  const chat = kit.start(new ChatService());
  const say = (sender: number, recver: number): ChatInfoItem => {
    const [senderInfo, recverInfo] = [user(sender), user(recver)];
    const line = ChatInfoItem.fromChatInfo({
      channel: ChatChannel.PRIVATE,
      msg: 'hi',
      senderInfo,
      recverInfo,
    });
    pushes.get('g_8_11')!({ chatInfo: line });
    return line;
  };
  say(ME, 2);
  expect(chat.isShowRed()).toBe(false);
  const line = say(2, ME);
  expect(chat.isShowRed()).toBe(true);
  chat.changeRedTip(line);
  expect(chat.isShowRed()).toBe(false);

  const notice = { id: 3, time: 0, msg: '', params: '["小明","巨龙"]', chatExt: '' };
  pushes.get('g_8_10')!({ noticeData: notice });
  pushes.get('g_8_10')!({ noticeData: { ...notice, id: 4 } });
  expect(chat.getNoticesList()).toEqual(['小明击败了巨龙']);
  // Four more notices come while the player is away.
  for (const monster of 'ABCD') chat.addLocalNoticeInfo(3, ['小明', monster], '');
  expect(chat.getNoticesList()).toEqual(['小明击败了巨龙', '小明击败了C', '小明击败了D']);
  expect([chat.getChatCD(0), chat.getChatCD(5)]).toEqual([9000, 3000]);
});

test('a link opens a feature that the player has unlocked, and nothing else', () => {
  const kit = new ServiceKit({ moduleOpenSetting: [{ id: ModuleId.Shop }, { id: ModuleId.Rank }] });
  kit.closed.add(ModuleId.Rank);
  const open = vi.spyOn(GameModuleMgr.me, 'openModule').mockReturnValue(true);
  const chat = kit.start(new ChatService());
  for (const id of [ModuleId.Shop, ModuleId.Rank, ModuleId.GetAward]) chat.msgJumpCheck(`${id}:3`);
  expect(open.mock.calls).toEqual([[ModuleId.Shop, 3]]);
});

test('lines said while the player was away find their place; a deleted talk stays deleted', () => {
  const kit = new ServiceKit();
  const chat = kit.start(new ChatService());
  const line = (sendTime: number): ChatInfoItem =>
    ChatInfoItem.fromChatInfo({
      channel: ChatChannel.PRIVATE,
      msg: 'hi',
      sendTime,
      senderInfo: user(2),
      recverInfo: user(ME),
    });
  const times = () =>
    chat
      .getPrivateChatInfoFromLocal()
      .get(2)
      ?.map(({ sendTime }) => sendTime);
  const offline = kit.sent.find(({ id }) => id === PRIVATE_OFFLINE)!;
  pushes.get('g_8_11')!({ chatInfo: line(7) });
  offline.answer({ result: 0, msgList: [line(5), line(7)] });
  expect(times()).toEqual([5, 7]);
  chat.handleReconnect();
  const later = kit.sent.findLast(({ id }) => id === PRIVATE_OFFLINE)!;
  later.answer({ result: 0, msgList: [line(5), line(7), line(8)] });
  expect(times()).toEqual([5, 7, 8]);
  chat.deletePrivateMsg(2);
  later.answer({ result: 0, msgList: [line(5), line(8), line(9)] });
  expect(times()).toEqual([9]);
});

test("talks of another account with the same number stay its own; those kept by the number alone are the older one's", () => {
  const line = (sendTime: number) => ({ channel: ChatChannel.PRIVATE, msg: 'hi', sendTime });
  LocalStorage.setLocalObject(`genChatPrivateCache_${ME}`, { 2: [line(5), line(7)] });
  const seenBy = (account: string, createTime: number): (number | undefined)[] | undefined => {
    Object.assign(UserInfo, { platformId: account, createTime });
    const chat = new ServiceKit().start(new ChatService());
    const times = chat
      .getPrivateChatInfoFromLocal()
      .get(2)
      ?.map(({ sendTime }) => sendTime);
    pushes.get('g_8_11')!({
      chatInfo: ChatInfoItem.fromChatInfo({ ...line(9), senderInfo: user(2), recverInfo: user(ME) }),
    });
    vi.advanceTimersByTime(60_000);
    return times;
  };
  const seen = [seenBy('old', 3), seenBy('new', 6), seenBy('newest', 8), seenBy('new', 6)];
  expect(seen).toEqual([[5, 7], [7], [], [7, 9]]);
  Object.assign(UserInfo, { platformId: '', createTime: 0 });
});

test('a ranking shows fifty places, and the own one wherever it is', () => {
  const kit = new ServiceKit();
  kit.fake(ModuleId.UserData, { userInfoData: user(ME) });
  kit.fake(ModuleId.Level, { getCurrLevel: () => 12 });
  const ranks = kit.start(new RankService());
  expect(ranks.getMyRankInfo(1)).toMatchObject({ rank: -1, rankValue: 12 });
  ranks.getRankInfo(1);
  const rankData = Array.from({ length: 80 }, (_, i) =>
    Object.assign(new GenUserRankData(), { userInfo: user(i === 62 ? ME : 1000 + i), rankValue: 100 - i }),
  );
  for (const { id, answer } of kit.sent) answer(id === 'g_7_1' ? { result: 0, rankData } : { result: 0 });
  expect([ranks.getRankList(1).length, ranks.getMyRankInfo(1).rank]).toEqual([50, 63]);
});
