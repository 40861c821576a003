import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { DateUtil, HOUR_MS } from '../../../base/dateUtil';
import { FeatureId } from '../../../data/features';
import { ChatChannel, FriendOp, Relation } from '../../../data/social';
import { LocalStorage } from '../../../framework/utils/localStorage';
import { ProtoCfgNetUtils } from '../../../projectCore/net/protoCfgNetUtils';
import { ChatInfoItem } from '../../../protocol/records/chatInfoItem';
import { GenUserRankData } from '../../../protocol/records/genUserRankData';
import { UserInfo } from '../../../protocol/records/userInfo';
import { UserInfoData } from '../../../protocol/records/userInfoData';
import { GameModuleMgr } from '../../registry/gameModuleMgr';
import { ServiceKit } from '../testing/serviceKit';
import { ChatService } from './chatService';
import { FriendService } from './friendService';
import { RankService } from './rankService';

const ME = 7;
const PRIVATE_OFFLINE_REQUEST = 'cg_8_41';
const pushHandlers = new Map<string, (push: object) => void>();
beforeEach(() => {
  vi.useFakeTimers();
  UserInfo.userUID = ME;
  vi.spyOn(ProtoCfgNetUtils, 'on').mockImplementation((id, callback, thisArg) => {
    pushHandlers.set(id, (push) => callback.call(thisArg, push as never));
  });
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});
const user = (userUID: number): UserInfoData => UserInfoData.fromObject({ userUID, nickName: `n${userUID}` });

test('relation changes update the lists, and gifts can be claimed up to the daily limit', () => {
  const kit = new ServiceKit({ friendsSetting: [{ friendsMax: 2, receiveTimes: 1 }] });
  const friends = kit.start(new FriendService());
  const row = (userId: number, relationType: number, receiveFlag = 1) => ({
    userId,
    relationType,
    receiveFlag,
  });
  pushHandlers.get('_48_2')!({ result: 0, friendList: [row(9, Relation.friend)] });
  expect(friends.myFriendList).toEqual([]);
  vi.advanceTimersByTime(1000);
  const friendList = [row(1, Relation.blocked), row(2, Relation.friend, 0), row(3, Relation.friend)];
  kit.sent.pop()!.answer({ result: -1 });
  const [onLoaded, onChanged] = [vi.fn(), vi.fn()];
  friends.on('FRIEND_UPDATA_INFO', onChanged);
  friends.getFriendsInfoFromServer(onLoaded);
  // A failed request must not count as a loaded list.
  expect(onLoaded).not.toHaveBeenCalled();
  kit.sent[0].answer({ result: 0, friendList: [...friendList, row(4, Relation.requester)] });
  // Badges depend on the list, whoever has loaded it.
  expect(onChanged).toHaveBeenCalledOnce();
  friends.getFriendsInfoFromServer(onLoaded);
  expect([kit.sent.length, onLoaded.mock.calls.length]).toEqual([1, 2]);
  expect([friends.havePhysical, friends.haveApplyAddMe]).toEqual([true, false]);
  kit.push(48, 1, 1);
  expect(friends.havePhysical).toBe(false);
  pushHandlers.get('_48_2')!({ result: 0, friendList: [row(2, Relation.blocked), row(3, Relation.removed)] });
  expect([friends.myFriendList, friends.blackFriendList, friends.haveApplyAddMe]).toEqual([[], [1, 2], true]);

  friends.changeFriendRelation(5, FriendOp.apply);
  kit.sent[1].answer({ result: 0 });
  friends.changeFriendRelation(5, FriendOp.apply, null, true);
  expect([kit.sent.length, kit.toasts]).toEqual([2, ['已申请添加,等待玩家通过中']]);
});

test('chat: unread conversations, and notices with texts from the tables', () => {
  const kit = new ServiceKit({
    broadcastSetting: [{ id: 3, text: '{a}击败了{b}' }],
    chatSetting: [{ cd: 9 }],
  });
  kit.fakeService(FeatureId.Friend, { myFriendList: [2] });
  const chat = kit.start(new ChatService());
  const pushMessage = (sender: number, recver: number): ChatInfoItem => {
    const [senderInfo, recverInfo] = [user(sender), user(recver)];
    const message = ChatInfoItem.fromChatInfo({
      channel: ChatChannel.PRIVATE,
      msg: 'hi',
      senderInfo,
      recverInfo,
    });
    pushHandlers.get('g_8_11')!({ chatInfo: message });
    return message;
  };
  pushMessage(ME, 2);
  expect(chat.isShowRed()).toBe(false);
  const received = pushMessage(2, ME);
  expect(chat.isShowRed()).toBe(true);
  chat.changeRedTip(received);
  expect(chat.isShowRed()).toBe(false);

  const notice = { id: 3, time: 0, msg: '', params: '["小明","巨龙"]', chatExt: '' };
  pushHandlers.get('g_8_10')!({ noticeData: notice });
  pushHandlers.get('g_8_10')!({ noticeData: { ...notice, id: 4 } });
  expect(chat.getNoticesList()).toEqual(['小明击败了巨龙']);
  // Four more notices arrive while the player is away.
  for (const monster of 'ABCD') chat.addLocalNoticeInfo(3, ['小明', monster], '');
  expect(chat.getNoticesList()).toEqual(['小明击败了巨龙', '小明击败了C', '小明击败了D']);
  expect([chat.getChatCD(0), chat.getChatCD(5)]).toEqual([9000, 3000]);
});

test('links open only features that the player has unlocked', () => {
  const kit = new ServiceKit({ moduleOpenSetting: [{ id: FeatureId.Shop }, { id: FeatureId.Rank }] });
  kit.lockedFeatures.add(FeatureId.Rank);
  const openModule = vi.spyOn(GameModuleMgr.me, 'openModule').mockReturnValue(true);
  const chat = kit.start(new ChatService());
  for (const id of [FeatureId.Shop, FeatureId.Rank, FeatureId.GetAward]) chat.msgJumpCheck(`${id}:3`);
  expect(openModule.mock.calls).toEqual([[FeatureId.Shop, 3]]);
});

test('offline messages are inserted by time, and deleted conversations stay deleted', () => {
  const kit = new ServiceKit();
  const chat = kit.start(new ChatService());
  const createMessage = (sendTime: number): ChatInfoItem =>
    ChatInfoItem.fromChatInfo({
      channel: ChatChannel.PRIVATE,
      msg: 'hi',
      sendTime,
      senderInfo: user(2),
      recverInfo: user(ME),
    });
  const getTimes = () =>
    chat
      .getPrivateChatInfoFromLocal()
      .get(2)
      ?.map(({ sendTime }) => sendTime);
  const offlineRequest = kit.sent.find(({ id }) => id === PRIVATE_OFFLINE_REQUEST)!;
  pushHandlers.get('g_8_11')!({ chatInfo: createMessage(7) });
  offlineRequest.answer({ result: 0, msgList: [createMessage(5), createMessage(7)] });
  expect(getTimes()).toEqual([5, 7]);
  chat.handleReconnect();
  const reconnectRequest = kit.sent.findLast(({ id }) => id === PRIVATE_OFFLINE_REQUEST)!;
  reconnectRequest.answer({ result: 0, msgList: [createMessage(5), createMessage(7), createMessage(8)] });
  expect(getTimes()).toEqual([5, 7, 8]);
  chat.deletePrivateMsg(2);
  reconnectRequest.answer({ result: 0, msgList: [createMessage(5), createMessage(8), createMessage(9)] });
  expect(getTimes()).toEqual([9]);
  // The server's clock was ahead, and is corrected while the connection is lost.
  const now = DateUtil.getServerTimeInMs();
  pushHandlers.get('g_8_11')!({ chatInfo: createMessage(now + HOUR_MS) });
  chat.handleReconnect();
  kit.sent
    .findLast(({ id }) => id === PRIVATE_OFFLINE_REQUEST)!
    .answer({ result: 0, msgList: [createMessage(9), createMessage(now - 1)] });
  expect(getTimes()).toEqual([9, now - 1]);
});

test('conversations are stored per account', () => {
  const createMessage = (sendTime: number) => ({ channel: ChatChannel.PRIVATE, msg: 'hi', sendTime });
  const loadAs = (account: string): (number | undefined)[] | undefined => {
    UserInfo.platformId = account;
    const chat = new ServiceKit().start(new ChatService());
    expect(chat.checkHaveThisChat(3)).toBe(false);
    return chat
      .getPrivateChatInfoFromLocal()
      .get(2)
      ?.map(({ sendTime }) => sendTime);
  };
  LocalStorage.setLocalObject(`genChatPrivateCache_old_${ME}`, {
    1: 'corrupt',
    2: [createMessage(5), createMessage(7)],
    // The server has refused the greeting.
    3: [],
  });
  expect(loadAs('old')).toEqual([5, 7]);
  expect(loadAs('new')).toBeUndefined();
  pushHandlers.get('g_8_11')!({
    chatInfo: ChatInfoItem.fromChatInfo({ ...createMessage(9), senderInfo: user(2), recverInfo: user(ME) }),
  });
  vi.advanceTimersByTime(60_000);
  expect([loadAs('old'), loadAs('new')]).toEqual([[5, 7], [9]]);
  UserInfo.platformId = '';
});

test('a ranking shows 50 players, and the own rank even below them', () => {
  const kit = new ServiceKit();
  kit.fakeService(FeatureId.UserData, { userInfoData: user(ME) });
  kit.fakeService(FeatureId.Level, { getCurrLevel: () => 12 });
  const ranks = kit.start(new RankService());
  expect(ranks.getMyRankInfo(1)).toMatchObject({ rank: -1, rankValue: 12 });
  ranks.getRankInfo(1);
  for (const { answer } of kit.sent.splice(0)) answer({ result: -1 });
  ranks.getRankInfo(1); // A failed load isn't cached.
  const rankData = Array.from({ length: 80 }, (_, i) =>
    Object.assign(new GenUserRankData(), { userInfo: user(i === 62 ? ME : 1000 + i), rankValue: 100 - i }),
  );
  for (const { id, answer } of kit.sent) answer(id === 'g_7_1' ? { result: 0, rankData } : { result: 0 });
  expect([ranks.getRankList(1).length, ranks.getMyRankInfo(1).rank]).toEqual([50, 63]);
});
