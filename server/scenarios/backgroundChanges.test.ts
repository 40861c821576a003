// Things that change while the player is busy elsewhere: an ad runs, friends write, the connection is lost.

import { expect, it, vi } from 'vitest';
import { BonusItem } from '../../src/base/bonus';
import { DAY_MS, MINUTE_MS } from '../../src/base/dateUtil';
import { setErrorSink } from '../../src/base/report';
import { battleDebug } from '../../src/battle/define/battleDebug';
import { FeatureId } from '../../src/data/features';
import { ChallengeAbyssData } from '../../src/data/levelData';
import { ResearchBranch } from '../../src/data/research';
import { FriendOp } from '../../src/data/social';
import {
  EquipmentSlots,
  Level,
  LevelGifts,
  PlayerValues,
  PopupOffers,
  Research,
  Tactics,
  TaskProgress,
  Teams,
  Tower,
} from '../../src/data/storedValues';
import { TaskType } from '../../src/data/taskTypes';
import type { UIButton } from '../../src/engine/ui/uiButton';
import type { UIObject } from '../../src/engine/ui/uiObject';
import { NetManager } from '../../src/framework/net/netManager';
import { FloatTipsManager } from '../../src/framework/panels/floatTips';
import { PanelManager } from '../../src/framework/panels/panelManager';
import { AutoBattleCntlr } from '../../src/game/module/debug/autoBattle';
import { GmCntlr } from '../../src/game/module/debug/gm';
import type { M_FriendInfoCell } from '../../src/game/module/friend/friendCell';
import { PopupModuleMgr } from '../../src/game/popup/popupModuleMgr';
import { GameModuleMgr } from '../../src/game/registry/gameModuleMgr';
import { serviceOf } from '../../src/game/registry/serviceMgr';
import type { ChallengeAbyssMain } from '../../src/game/ui/ChallengeAbyss';
import type { ChatChannelButton, ChatMain, PlayerChatItemSkin } from '../../src/game/ui/Chat';
import type { FriendMain } from '../../src/game/ui/Friend';
import type { HeroMain } from '../../src/game/ui/Hero';
import { getMaterialService } from '../../src/game/utils/materials';
import { RandomNameUtils } from '../../src/projectCore/config/randomNames';
import { ProtoSendHelper } from '../../src/projectCore/net/sendHelpers';
import { UserGenericData } from '../../src/protocol/records/userGenericData';
import { Clock } from '../clock';
import { grant } from '../rules/common/materials';
import { OfferTrigger, offerPack } from '../rules/common/offers';
import { confirmOrder } from '../rules/payments';
import { isLit } from '../testing/badges';
import { startClient } from '../testing/client';
import { createTestGame, getLastLevel } from '../testing/game';
import { click, openOnly, openScreens } from '../testing/screens';
import { clickEverything } from '../testing/screenTour';
import { repeatWhile } from '../testing/services';

const game = createTestGame();
game.change(({ player }) => player.set(Level.lastWonLevel, getLastLevel()));
const client = startClient(game);
openScreens(game);
vi.spyOn(serviceOf('BattleEventService'), 'enterBattle').mockImplementation(() => {});

const DIAMONDS = 10008;
const CHAT_COOLDOWN_MS = 4000;
const shownTeam = (): number =>
  (GameModuleMgr.me.getModule(FeatureId.Hero)!.cntlr!.ui as HeroMain).list_team.selectedIndex;

type OtherPlayer = ReturnType<typeof game.join>;
/** Creates another player, who accepts a friend request. */
function joinFriend(name: string): OtherPlayer {
  const friend = game.join(name);
  game.ask('FriendOperate', { userId: friend.uid, opType: FriendOp.apply });
  friend.ask('HandleFriendApply', { batchFlag: 1, opFlag: 1, userId: -1 });
  return friend;
}
/** Sends a private message from a friend to the player. */
function say(friend: OtherPlayer, msg: string): void {
  Clock.move(CHAT_COOLDOWN_MS);
  friend.ask('GenChatSendPrivate', { friendUID: game.uid, msg, chatType: 0, chatExt: '' });
}

it('no offer covers the fight button when the player returns from the camps', () => {
  GameModuleMgr.me.openModule(FeatureId.Lobby);
  client.wait();
  repeatWhile(
    () => PopupModuleMgr.me.hasTask,
    () => {
      GameModuleMgr.me.closeModuleAll();
      client.wait();
    },
  );
  GameModuleMgr.me.openModule(FeatureId.Castle);
  game.change((context) => offerPack(context, OfferTrigger.DEFEAT));
  GameModuleMgr.me.openModule(FeatureId.Challenge);
  client.wait();
  expect(GameModuleMgr.me.getModuleList()).toEqual([FeatureId.Lobby, FeatureId.Challenge]);
});

it('rewarded ads grant their reward even if the screen was closed', () => {
  const faults: string[] = [];
  setErrorSink((title, error) => void faults.push(`${title} ${error}`));
  let seen: (() => void) | null = null;
  (globalThis as any).game_js_vars.funcPlayRewardAd = (done: () => void) => {
    seen = done;
  };
  // The test also buys the card that skips ads.
  const card = vi.spyOn(serviceOf('ShopService'), 'hasBoughtAdFreeGift', 'get').mockReturnValue(false);
  const videos: string[] = [];
  clickEverything(
    FeatureId.Lobby,
    () => client.wait(),
    (name, _button, work) => {
      seen = null;
      work();
      if (!seen) return;
      videos.push(name);
      GameModuleMgr.me.closeModuleAll();
      client.sent.length = client.rejected.length = 0;
      (seen as () => void)();
      client.wait();
      if (client.sent.length === 0 || client.rejected.length > 0) faults.push(`${name} brings nothing`);
    },
  );
  card.mockRestore();
  expect(faults).toEqual([]);
  expect(videos.length).toBeGreaterThan(3);
});

it('equipment that the player excludes from recycling stays excluded after updates', () => {
  game.change((context) => grant(context, '10:11:3'));
  const { list_equip, btn_recycle } = openOnly<any>(FeatureId.EquipRecycle);
  client.wait();
  expect(list_equip.numItems).toBe(3);
  click(list_equip.children[0]);
  game.change(({ player }) => {
    const slot = EquipmentSlots.byId(1);
    player.set(slot, { ...player.get(slot), equipmentLevel: player.get(slot).equipmentLevel + 1 });
  });
  const onUpdate = vi.fn();
  serviceOf('EquipService').on('EQUIP_UPDATA_INFO', onUpdate);
  for (let times = 0; times < 2; times++) {
    click(btn_recycle);
    client.wait();
  }
  // The list is redrawn once for all parts of a response.
  expect(onUpdate).toHaveBeenCalledTimes(1);
  expect(serviceOf('EquipService').packageEquips).toHaveLength(1);
});

it.each<[string, FeatureId, (ui: any) => UIObject, (ui: any) => string]>([
  ['an offer', FeatureId.PushGift, (ui) => ui.comp_gift.btn_right, (ui) => ui.comp_gift.img_desc.url],
  ['a gift for a chapter', FeatureId.LevelGift, (ui) => ui.btn_next, (ui) => ui.txt_level.text],
  ['a medal', FeatureId.Medal, (ui) => ui.btn_right, (ui) => ui.txt_level.text],
])('%s stays selected when other entries change', (_what, id, next, look) => {
  const offer = (packageId: number, ms: number): void =>
    game.change(({ player, now }) => {
      const endTime = now + ms;
      player.set(PopupOffers.byId(packageId), { packageId, packageEndTime: endTime });
      player.set(LevelGifts.byId(packageId), { packageId, endTime, buyFlag: 0, rewardIndex: 0 });
      player.set(TaskProgress.byId(TaskType.recruit), player.get(TaskProgress.byId(TaskType.recruit)) + 1);
    });
  for (const gift of [1, 2, 3]) offer(gift, DAY_MS);
  offer(4, -DAY_MS);
  const ui = openOnly(id);
  client.wait();
  const first = look(ui);
  click(next(ui));
  const second = look(ui);
  const news: [number, number][] = [
    [3, 2 * DAY_MS],
    [4, DAY_MS],
    [1, -DAY_MS],
  ];
  const seen = news.map(([gift, ms]) => {
    offer(gift, ms);
    return look(ui);
  });
  expect([...seen, first === second]).toEqual([second, second, second, false]);
});

it('auto battle ends when its dialog closes, even while a request is pending', () => {
  const ask = vi.spyOn(ProtoSendHelper.instance, 'CheatOp').mockReturnValue();
  for (const withNewTeam of [true, false]) {
    battleDebug.isAI = true;
    battleDebug.isRandHero = withNewTeam;
    const window = new AutoBattleCntlr();
    window.startup();
    window.buildUI();
    window.show(undefined);
    for (let second = 0; second < 4; second++) window.onSecond();
    window.hide();
    ask.mock.lastCall![2]!({ result: 1 } as never);
    expect([battleDebug.isAI, serviceOf('BattleEventService').stage]).toEqual([false, 'none']);
  }
  expect(ask).toHaveBeenCalledTimes(2);
  ask.mockRestore();
});

it('the developer panel gives the selected item of each type', () => {
  const ask = vi.spyOn(ProtoSendHelper.instance, 'CheatOp').mockReturnValue();
  const panel = new GmCntlr();
  panel.startup();
  panel.buildUI();
  panel.show(undefined);
  const { list_itemType, list_item, btn } = panel.ui;
  const selectedNames = list_itemType.children.map((typeButton) => {
    click(typeButton);
    click(btn);
    return (list_item.children[0] as UIButton).title!.split(' · ')[0];
  });
  const sentNames = ask.mock.calls.map(([, [item]]) => {
    const { materialType, materialId } = BonusItem.parseFromString(item)!;
    return getMaterialService(materialType)!.getMaterialById(materialId)!.name;
  });
  expect(sentNames).toEqual(selectedNames);
  panel.hide();
  ask.mockRestore();
});

it('the chat keeps its scroll position when messages arrive', () => {
  const friends = ['first', 'second'].map((name) => joinFriend(name));
  for (const friend of friends) for (let i = 0; i < 20; i++) say(friend, `line ${i}`);
  serviceOf('FriendService').getFriendsInfoFromServer(() => {});
  client.wait();
  const ui = openOnly<ChatMain>(FeatureId.Chat, { defaultChatType: 2 });
  const rows = [...ui.gp_friendList.children];
  const pane = ui.gp_friendCon.scrollPane!;
  click(rows[1]);
  expect(pane.posY).toBe(pane.maxY);
  say(friends[0], 'news');
  expect(pane.posY).toBe(pane.maxY);
  pane.posY = 100;
  say(friends[0], 'more news');
  expect(pane.posY).toBe(100);
  expect(ui.gp_friendList.children).toEqual(rows);
  // The player sends a message, and scrolls up before it arrives.
  client.wait(CHAT_COOLDOWN_MS);
  client.late(
    () => {
      ui.txt_content.text = '你好！';
      click(ui.btn_send);
    },
    () => {
      expect(pane.posY).toBe(pane.maxY);
      pane.posY = 100;
    },
  );
  expect(pane.posY).toBe(100);
});

it('an open chat limits its messages, and keeps showing those that the player reads', () => {
  const [friend, other] = ['fourth', 'fifth'].map((name) => joinFriend(name));
  say(friend, '你好！');
  const ui = openOnly<ChatMain>(FeatureId.Chat, { defaultChatType: 2, uid: friend.uid });
  const pane = ui.gp_friendCon.scrollPane!;

  for (let i = 0; i < 300; i++) say(friend, `line ${i}`);
  expect(ui.gp_friendCon.numChildren).toBeLessThan(110);
  expect(pane.posY).toBe(pane.maxY);
  // A player who has scrolled up keeps seeing the same messages.
  pane.posY = pane.maxY / 2;
  const getVisibleMessages = (): string[] =>
    ui.gp_friendCon.children.flatMap((line) => {
      const y = line.y - pane.posY;
      return y > 0 && y < pane.viewHeight ? `${(line as PlayerChatItemSkin).txt_content?.text} ${y}` : [];
    });
  const before = getVisibleMessages();
  for (let i = 0; i < 300; i++) say(friend, `more ${i}`);
  expect(getVisibleMessages()).toEqual(before);
  expect(ui.gp_friendCon.numChildren).toBeLessThan(110);
  pane.posY = pane.maxY;
  pane.posY = pane.maxY;
  expect((ui.gp_friendCon.children.at(-1) as PlayerChatItemSkin).txt_content.text).toBe('more 299');
  // Unread messages of one chat aren't reported in another.
  pane.posY = 100;
  for (let i = 0; i < 100; i++) say(friend, `much ${i}`);
  say(other, '有人吗？');
  click(ui.gp_friendList.children.at(-1)!);
  expect(
    ui.gp_friendCon.children.flatMap((line) => (line as PlayerChatItemSkin).txt_content?.text ?? []),
  ).toEqual(['有人吗？']);
});

it('the rows of a full chat stay together when a message is confirmed after the player has scrolled up', () => {
  const friend = joinFriend('fifteenth');
  serviceOf('FriendService').getFriendsInfoFromServer(null, /* force */ true);
  const ui = openOnly<ChatMain>(FeatureId.Chat, { defaultChatType: 2, uid: friend.uid });
  const { gp_friendCon: list } = ui;
  while (list.numChildren < 95) say(friend, '你好！');
  client.wait(CHAT_COOLDOWN_MS);
  client.late(
    () => {
      ui.txt_content.text = '在吗？';
      click(ui.btn_send);
    },
    () => {
      while (list.numChildren < 100) say(friend, '在！');
      list.scrollPane!.posY -= 30;
    },
  );
  const gaps = list.children.slice(1).map((row, i) => row.y - list.children[i].y - list.children[i].height);
  expect(new Set(gaps).size).toBe(1);
  expect(getMessages(ui).slice(-2)).toEqual(['在！ 1', '在吗？ 1']);
});

it('an open chat updates names and removed friends, and keeps rejected messages', () => {
  const [friend, other] = ['tenth', 'eleventh'].map((name) => joinFriend(name));
  const { uid } = friend;
  say(friend, '你好！');
  const ui = openOnly<ChatMain>(FeatureId.Chat, { defaultChatType: 2, uid });

  friend.ask('SetNickname', { nickname: '新名字', isWechat: false });
  say(friend, '我改名了');
  expect(ui.lbl_chatname.text).toContain('新名字');
  friend.ask('FriendOperate', { userId: game.uid, opType: FriendOp.remove });
  expect(ui.lbl_chatname.text).toBe('对方已不是好友');
  say(other, '在吗？');
  ui.txt_content.text = '再见';
  vi.spyOn(serviceOf('ChatService'), 'getChatCD').mockReturnValue(0);
  click(ui.btn_send);
  expect(ui.txt_content.text).toBe('再见');

  const service = serviceOf('FriendService');
  service.changeFriendRelation(uid, FriendOp.apply, null, true);
  friend.ask('HandleFriendApply', { batchFlag: 1, opFlag: 1, userId: -1 });
  expect(ui.lbl_chatname.text).toContain('新名字');
  service.changeFriendRelation(uid, FriendOp.remove);
  expect(service.isApplyedUser(uid)).toBe(false);

  const showTip = vi.spyOn(FloatTipsManager.instance, 'addFloatTips');
  service.changeFriendRelation(uid, FriendOp.block);
  click(ui.btn_send);
  expect(showTip).toHaveBeenCalledWith('您已被拉黑');
});

it('there is no badge for the chat with a removed friend', () => {
  serviceOf('ChatService').getPrivateChatInfoFromLocal().clear();
  const friend = joinFriend('sixth');
  serviceOf('FriendService').getFriendsInfoFromServer(null, true);
  const { gp_channel } = openOnly<ChatMain>(FeatureId.Chat, { defaultChatType: 0 });
  const getBadges = () => {
    client.frames(1);
    return [(gp_channel.getChildAt(2) as ChatChannelButton).comp_redPoint.visible, isLit('CHAT')];
  };
  expect(getBadges()).toEqual([false, false]);
  say(friend, '你好！');
  expect(getBadges()).toEqual([true, true]);
  friend.ask('FriendOperate', { userId: game.uid, opType: FriendOp.remove });
  expect(getBadges()).toEqual([false, false]);
});

it('a deleted conversation is replaced by another one without its draft, and the rest stay unread', () => {
  serviceOf('ChatService').getPrivateChatInfoFromLocal().clear();
  const friends = ['seventh', 'eighth', 'ninth'].map((name) => joinFriend(name));
  for (const friend of friends) say(friend, '你好！');
  serviceOf('FriendService').getFriendsInfoFromServer(null, /* force */ true);
  const [unread, deleted, next] = friends.map(({ uid }) => uid);
  const ui = openOnly<ChatMain>(FeatureId.Chat, { defaultChatType: 2, uid: deleted });
  ui.txt_content.text = '在吗？';
  click(ui.btn_delMsg);
  expect(ui.txt_content.text).toBe('');
  const messages = serviceOf('ChatService').getPrivateChatInfoFromLocal();
  expect([next, unread].map((uid) => messages.get(uid)![0].isRedTip)).toEqual([false, true]);
  expect([...messages.keys()]).toEqual([unread, next]);
});

/** Returns the texts of the open private chat, each with its opacity. */
const getMessages = ({ gp_friendCon }: ChatMain): string[] =>
  (gp_friendCon.children as PlayerChatItemSkin[]).flatMap((row) =>
    row.txt_content ? `${row.txt_content.text} ${row.txt_content.alpha}` : [],
  );

it('a sent message appears at once in its chat, and is confirmed when it arrives', () => {
  const [friend, other] = ['twelfth', 'thirteenth'].map((name) => joinFriend(name));
  serviceOf('FriendService').getFriendsInfoFromServer(null, /* force */ true);
  const openChat = ({ uid }: OtherPlayer) => openOnly<ChatMain>(FeatureId.Chat, { defaultChatType: 2, uid });
  client.wait(CHAT_COOLDOWN_MS);
  let ui = openChat(friend);
  client.late(
    () => {
      ui.txt_content.text = '在吗？';
      click(ui.btn_send);
      expect([ui.txt_content.text, getMessages(ui)]).toEqual(['', ['在吗？ 0.5']]);
    },
    () => {
      expect(getMessages(openChat(other))).toEqual([]);
      ui = openChat(friend);
      expect(getMessages(ui)).toEqual(['在吗？ 0.5']);
    },
  );
  expect(getMessages(ui)).toEqual(['在吗？ 1']);
});

it('on a slow connection, a friend is greeted once, and each message arrives once', () => {
  joinFriend('sixteenth');
  serviceOf('FriendService').getFriendsInfoFromServer(null, /* force */ true);
  const [friendCell] = openOnly<FriendMain>(FeatureId.Friend).comp_friends.list_friend
    .children as M_FriendInfoCell[];
  const { uid } = friendCell.cntlr.data;
  serviceOf('ChatService').deletePrivateMsg(uid);
  client.late(
    () => {
      for (let taps = 0; taps < 2; taps++) click(friendCell.btn_chat);
    },
    () => {},
  );
  const ui = openOnly<ChatMain>(FeatureId.Chat, { defaultChatType: 2, uid });
  // The platform answers twice.
  const checkText = vi.spyOn(RandomNameUtils, 'checkMsgValid').mockImplementation((_text, _kind, done) => {
    for (let answers = 0; answers < 2; answers++) done(0);
  });
  client.late(
    () => {
      for (let messages = 0; messages < 2; messages++) {
        Clock.move(CHAT_COOLDOWN_MS);
        ui.txt_content.text = '在吗？';
        click(ui.btn_send);
      }
    },
    () => {},
  );
  checkText.mockRestore();
  expect(getMessages(ui)).toEqual(['你好！ 1', '在吗？ 1', '在吗？ 1']);
});

it('a greeting that the server has refused is sent again at the next tap', () => {
  const other = joinFriend('twentieth');
  serviceOf('FriendService').getFriendsInfoFromServer(null, /* force */ true);
  const [{ btn_chat, cntlr }] = openOnly<FriendMain>(FeatureId.Friend).comp_friends.list_friend
    .children as M_FriendInfoCell[];
  const { uid } = cntlr.data;
  serviceOf('ChatService').deletePrivateMsg(uid);
  client.wait(MINUTE_MS);
  for (let i = 0; i < 5; i++)
    game.ask('GenChatSendPrivate', { friendUID: other.uid, msg: '你好！', chatType: 0, chatExt: '' });
  click(btn_chat);
  client.wait(MINUTE_MS);
  click(btn_chat);
  const ui = openOnly<ChatMain>(FeatureId.Chat, { defaultChatType: 2, uid });
  expect(getMessages(ui)).toEqual(['你好！ 1']);
});

it('a text for a friend who has just removed the player is sent to no one', () => {
  const [friend, formerFriend] = ['seventeenth', 'eighteenth'].map((name) => joinFriend(name));
  serviceOf('FriendService').getFriendsInfoFromServer(null, /* force */ true);
  openOnly(FeatureId.Chat, { defaultChatType: 2, uid: friend.uid });
  formerFriend.ask('FriendOperate', { userId: game.uid, opType: FriendOp.remove });
  const ui = openOnly<ChatMain>(FeatureId.Chat, { defaultChatType: 2, uid: formerFriend.uid });
  client.wait(CHAT_COOLDOWN_MS);
  ui.txt_content.text = '在吗？';
  click(ui.btn_send);
  expect([ui.lbl_chatname.text, ui.txt_content.text]).toEqual(['对方已不是好友', '在吗？']);
});

it('no message appears twice after the clock of the server was set back', () => {
  const friend = joinFriend('nineteenth');
  const texts = Array.from({ length: 6 }, (_, i) => `${i}`);
  for (const text of texts) {
    Clock.move(MINUTE_MS / 2);
    say(friend, text);
  }
  Clock.move(-2 * MINUTE_MS);
  serviceOf('ChatService').handleReconnect();
  Clock.move(2 * MINUTE_MS);
  const messages = serviceOf('ChatService').getPrivateChatInfoFromLocal().get(friend.uid)!;
  expect(messages.map(({ msg }) => msg)).toEqual(texts);
});

it('rejected texts and drafts return to the input field once their conversation is open and the field is empty', () => {
  const [friend, other] = ['third', 'fourteenth'].map((name) => joinFriend(name));
  serviceOf('FriendService').getFriendsInfoFromServer(null, /* force */ true);
  const openChat = ({ uid }: OtherPlayer) => openOnly<ChatMain>(FeatureId.Chat, { defaultChatType: 2, uid });
  const answers: ((code: number) => void)[] = [];
  const checkText = vi
    .spyOn(RandomNameUtils, 'checkMsgValid')
    .mockImplementation((_text, _kind, done) => void answers.push(done));
  let ui = openChat(friend);
  for (const text of ['一', '二', '三']) {
    Clock.move(CHAT_COOLDOWN_MS);
    ui.txt_content.text = text;
    click(ui.btn_send);
  }
  ui.txt_content.text = '四';
  // The platform rejects the first message, the server the second one, and the third one is never checked.
  answers[0](-1);
  for (let i = 0; i < 5; i++)
    game.ask('GenChatSendPrivate', { friendUID: other.uid, msg: '你好！', chatType: 0, chatExt: '' });
  answers[1](0);
  expect([ui.txt_content.text, getMessages(ui)]).toEqual(['四', ['三 0.5']]);
  // A lost connection closes all panels.
  PanelManager.instance.removeAll();
  expect(openChat(other).txt_content.text).toBe('');
  client.wait(MINUTE_MS);
  answers[2](0);
  checkText.mockRestore();

  ui = openChat(friend);
  repeatWhile(
    () => ui.txt_content.text !== '',
    () => {
      client.wait(CHAT_COOLDOWN_MS);
      click(ui.btn_send);
    },
  );
  expect(getMessages(ui)).toEqual(['四 1', '一 1', '二 1', '三 1']);
});

it('a rejected text does not replace the next one while an input method is composing it', () => {
  client.wait(CHAT_COOLDOWN_MS);
  const ui = openOnly<ChatMain>(FeatureId.Chat, { defaultChatType: 0 });
  const checkText = vi.spyOn(RandomNameUtils, 'checkMsgValid').mockImplementation(() => {});
  ui.txt_content.text = '在吗？';
  click(ui.btn_send);
  const [[, , reject]] = checkText.mock.calls;
  checkText.mockRestore();
  const composing = vi.spyOn(ui.txt_content.node, 'isComposing', 'get').mockReturnValue(true);
  reject(-1);
  expect(ui.txt_content.text).toBe('');
  composing.mockRestore();
  ui.txt_content.text = '你好！';
  client.wait(CHAT_COOLDOWN_MS);
  click(ui.btn_send);
  expect(ui.txt_content.text).toBe('在吗？');
  ui.txt_content.text = '';
});

it('a draft returns to its tab, also if the connection is lost while the player reads another one', () => {
  const openWorldChat = () => openOnly<ChatMain>(FeatureId.Chat, { defaultChatType: 0 });
  let ui = openWorldChat();
  ui.txt_content.text = '在吗？';
  const [, , privateTab, systemTab] = ui.gp_channel.children;
  click(privateTab);
  expect(ui.txt_content.text).toBe('');
  click(systemTab);
  PanelManager.instance.removeAll();
  ui = openWorldChat();
  expect(ui.txt_content.text).toBe('在吗？');
  ui.txt_content.text = '';
});

it('each payment is confirmed once, at the latest after the next login', () => {
  const announcement = vi.spyOn(PopupModuleMgr.me, 'showAnnouncement').mockImplementation(() => {});
  const pay = (): void => {
    const { orderId, price } = JSON.parse(game.ask('GenGetOrderInfo', { billId: DIAMONDS }).payParam);
    confirmOrder(game.game, orderId, price);
    game.game.store.transactions.commit();
  };
  const logIn = (): void => serviceOf('UserDataService').handleReconnect();
  pay();
  logIn();
  expect(announcement).toHaveBeenCalledTimes(1);
  const dropMessages = vi.spyOn(NetManager.instance as any, 'onData').mockReturnValue(undefined);
  for (let times = 0; times < 2; times++) pay();
  dropMessages.mockRestore();
  for (let times = 0; times < 2; times++) logIn();
  expect(announcement).toHaveBeenCalledTimes(3);
  announcement.mockRestore();
});

/** Starts a tower run, selects the heroes and marks the first card. */
function enterTower(): ChallengeAbyssMain {
  const heroIdList = [101, 201, 301, 401, 501];
  game.change((context) => {
    const { player } = context;
    grant(context, `6:401:1#${ChallengeAbyssData.constantCfg.item}`);
    player.set(Teams.byId(0), { ...player.get(Teams.byId(0)), heroIdList });
    for (const storedValue of [
      PlayerValues.selectedTeam,
      Tower.state,
      Tower.highestFloor,
      Tower.round,
      Tower.pickCount,
    ])
      player.set(storedValue, null);
  });
  GameModuleMgr.me.closeModuleAll();
  GameModuleMgr.me.openModule(FeatureId.ChallengeAbyss);
  game.ask('TowerPickBattleHero', { heroIdList });
  const ui = GameModuleMgr.me.getModule(FeatureId.ChallengeAbyss)!.cntlr!.ui as ChallengeAbyssMain;
  click(ui.btn_ok);
  expect(ui.cntlr_type.selectedIndex).toBe(1);
  click(ui.list_card.children[0]);
  return ui;
}

it.each([
  { after: 'a victory', storedValue: Tower.round, value: 1 },
  { after: 'the first floor of another run', storedValue: Tower.highestFloor, value: 2 },
])('the tower restarts after $after that is verified while a card is pending', ({ storedValue, value }) => {
  const ui = enterTower();
  client.late(
    () => {
      game.change(({ player }) => {
        player.set(storedValue, value);
        player.set(Tower.offeredCards, []);
      });
      click(ui.btn_ok);
    },
    () => {},
  );
  expect(ui.cntlr_type.selectedIndex).toBe(0);
});

it('no battle starts automatically if the tower is closed and reopened while the last card is pending', () => {
  const ui = enterTower();
  const lastBattle = game.game.player(game.uid)!.get(PlayerValues.runningBattle);
  for (let picks = 1; picks < 5; picks++) {
    click(ui.btn_ok);
    click(ui.list_card.children[0]);
  }
  client.late(
    () => click(ui.btn_ok),
    () => {
      click(ui.btn_quite);
      GameModuleMgr.me.openModule(FeatureId.ChallengeAbyss);
    },
  );
  const player = game.game.player(game.uid)!;
  expect([player.get(Tower.pickCount), player.get(PlayerValues.runningBattle)]).toEqual([5, lastBattle]);
});

it.each([
  { name: 'UserSign', request: {}, seen: () => isLit('TODAY_SIGN_IN') },
  { name: 'ChangeUsingFormationId', request: { formationId: 1 }, seen: () => shownTeam() },
] as const)('$name while offline is shown after the reconnect', ({ name, request, seen }) => {
  client.wait(DAY_MS);
  for (const id of [FeatureId.Lobby, FeatureId.Hero]) GameModuleMgr.me.openModule(id);
  const before = seen();
  const dropMessages = vi.spyOn(UserGenericData.instance, '_syncSevData').mockReturnValue();
  game.ask(name, request);
  dropMessages.mockRestore();
  expect(seen()).toBe(before);
  const events: string[] = [];
  const player = serviceOf('UserDataService');
  for (const event of ['GUDE_userGenDataReset', 'UDE_pushUserGenDataChanged'] as const)
    player.on(event, () => events.push(event));
  player.handleReconnect();
  client.frames(1);
  expect(seen()).not.toBe(before);
  expect(events.lastIndexOf('GUDE_userGenDataReset')).toBe(0);
});

it('research is announced when it ends, but not again after it ended on another device', () => {
  const announced: number[] = [];
  serviceOf('FurnaceService').on('RESEARCH_FINISHED', ({ data }) => announced.push(data.type));
  const finishResearch = (id: number): void => {
    game.change(({ player, now }) => {
      player.set(Research.running(ResearchBranch.economy), id);
      player.set(Research.finishTime(ResearchBranch.economy), now);
    });
    game.ask('ForgeUpgradeEnd', {});
  };
  finishResearch(101);
  expect(announced).toEqual([101]);
  const dropMessages = vi.spyOn(serviceOf('UserDataService') as any, 'applyEntry').mockReturnValue(undefined);
  for (const id of [102, 103, 104]) finishResearch(id);
  dropMessages.mockRestore();
  serviceOf('UserDataService').handleReconnect();
  expect(serviceOf('FurnaceService').getResearchByType(104)!.level).toBe(1);
  expect(announced).toEqual([101]);
});

it('a tactic that is added while heroes swap positions stays in the team', () => {
  const team = () => game.player.get(Teams.byId(0));
  game.change(({ player }) => {
    player.set(TaskProgress.byId(TaskType.winLevels), 15);
    player.set(PlayerValues.selectedTeam, 0);
    player.set(Tactics.byId(9001), null);
    player.set(Tactics.byId(9002), { ...player.get(Tactics.byId(9002)), level: 1 });
    player.set(Teams.byId(0), { ...team(), skillList: [9002] });
  });
  client.late(
    () => {
      game.change((context) => void grant(context, '7:9001:1'));
      serviceOf('HeroService').upHero(0, team().heroIdList[0]);
    },
    () => {},
  );
  expect(team().skillList).toEqual([9002, 9001]);
  expect(serviceOf('HeroTacticsService').battleTacticsIds).toEqual([9002, 9001]);
});
