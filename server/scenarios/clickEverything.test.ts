// Taps everything in the game, once as a new player who owns nothing and once as one who owns everything.

import { expect, it, vi } from 'vitest';
import { type BonusItem, BonusWrapper } from '../../src/base/bonus';
import { DAY_MS } from '../../src/base/dateUtil';
import { setErrorSink } from '../../src/base/report';
import { HOUSE } from '../../src/data/careers';
import { MedalData, ModuleOpenData } from '../../src/data/featureData';
import { FeatureId } from '../../src/data/features';
import { Item } from '../../src/data/items';
import { MaterialType } from '../../src/data/materialType';
import { ResearchBranch } from '../../src/data/research';
import {
  Camps,
  FriendGifts,
  Heroes,
  Items,
  Level,
  LevelGifts,
  LotteryPools,
  Medal,
  Money,
  PopupOffers,
  Research,
  TaskProgress,
} from '../../src/data/storedValues';
import { rowsOf, splitList, splitNumbers } from '../../src/data/tables';
import { UIButton } from '../../src/engine/ui/uiButton';
import { PanelManager } from '../../src/framework/panels/panelManager';
import { PopupModuleMgr } from '../../src/game/popup/popupModuleMgr';
import { GameModuleMgr } from '../../src/game/registry/gameModuleMgr';
import { screenTable } from '../../src/game/registry/screenTable';
import { ServiceMgr, serviceOf } from '../../src/game/registry/serviceMgr';
import { PlatformUtils } from '../../src/game/utils/platformUtils';
import { StringUtils } from '../../src/game/utils/stringUtils';
import { AppEnvironment } from '../../src/projectCore/starter/environment';
import { grant } from '../rules/common/materials';
import { isFeatureUnlocked } from '../rules/common/modules';
import { startClient } from '../testing/client';
import { createTestGame, getLastLevel } from '../testing/game';
import { countItems, describeChanges } from '../testing/ownedItems';
import {
  confirmedTexts,
  describeScreens,
  findCoveringObjects,
  findWrongEmptyTexts,
  isOutside,
  openScreens,
} from '../testing/screens';
import { clickEverything } from '../testing/screenTour';
import { getShownPrice } from '../testing/shownPrice';
import { findStaleScreens, ScreenWatch } from '../testing/staleScreens';

type Name = (typeof screenTable)[number]['name'];
/** Screens that can't be opened by taps, with the reason. */
const NOT_REACHABLE: Partial<Record<Name, string>> = {
  HeroTactics: 'tactics have a page next to the equipment',
  HeroRebirth: 'not supported by the server yet',
  FullPanel: 'the frame of other screens',
  CastleUnlockSkill: 'skills of the house are unlocked by its level',
  FurnaceSpeed: 'hourglasses have no use yet',
  PropInformation: 'attributes are explained where they are shown',
  RogueSkillFetter: 'cards have no combinations yet',
  GameNotice: 'needs announcements from the network',
  BattleResult: 'after a battle',
  PrivilegeCard: 'the speed of a battle leads to it',
  ModuleOpen: 'opens automatically',
  Strategy: 'opens automatically after a defeat',
  WeeklyTargetScore: 'opens automatically after new points',
  FashionBuy: 'only during the sale',
  FashionSucc: 'after buying a costume in that sale',
  TacticsUpForamtion: 'only if every slot has a tactic',
};
/** Screens that display their rewards themselves. */
const SELF_DISPLAYING: Name[] = ['Lottery', 'LotteryShow', 'LotteryTreasure', 'SoldierStore', 'MineCave'];
/** On these screens the cost depends on the player's selection, so it can't be read from the button. */
const SELECTION_SCREENS = /^(LotteryShow|BartenderUpgrade|EquipTip|EquipRecycle|RoleEquip|GemMerge)/;
/** Stamina, tower tickets and hero pieces, whose icons are part of the background image. */
const IMAGE_PRICES = new RegExp(`^(2:${Item.stamina}|2:${Item.towerTicket}|6:\\d+):`);
/** These rewards come with a hero and aren't displayed separately. */
const UNDISPLAYED_REWARDS: number[] = [MaterialType.PROFILE_PICTURE, MaterialType.PROFILE_FRAME];
/** Buttons that may do nothing, with the reason. */
const IDLE_BUTTONS: Record<string, string> = {
  'PlayerChic/btn_affirm': 'nothing else is selected',
  'FirstPay/btn_leftNew': 'its page is already shown',
  'LevelGift/btn_gift0': 'it is already selected',
  'LevelGift/list_gift/0': 'the item in it tells what it is',
  'LevelGift/list_gift/1': 'the item in it tells what it is',
  'Friend/comp_friends/btn_give': 'all friends already have a gift',
  'Setting/btn_notice': 'the announcements are loading',
  'RoleRoot/sp_skill0': 'the slot is empty',
  'Lobby/comp_top/comp_money1/btn_add': 'the shop is already open',
  'MineCave/tool1': 'it is already selected',
  'MineCave/tool2': 'it is already selected',
  'MineCave/tool3': 'it is already selected',
};
/** More than one second. */
const CHECK_FRAMES = 80;
const FAR_FUTURE = 4e12;
const PLENTY = 1e6;
const CHAT_COOLDOWN_MS = 4000;

const errors: string[] = [];
const lists: BonusItem[][] = [];
const announcements: unknown[] = [];
// Show exact amounts instead of rounded ones.
vi.spyOn(StringUtils, 'processCountStrChinese').mockImplementation(String);
const game = createTestGame();
AppEnvironment.platformType = 'douyinwx';
const client = startClient(game);
openScreens(game);
setErrorSink((title, error) => void errors.push(error instanceof Error ? `${title} ${error.stack}` : title));
vi.spyOn(serviceOf('BattleEventService'), 'enterBattle').mockImplementation(() => {});
const showAnnouncement = PopupModuleMgr.me.showAnnouncement.bind(PopupModuleMgr.me) as (
  ...how: unknown[]
) => void;
vi.spyOn(PopupModuleMgr.me, 'showAnnouncement').mockImplementation((window: unknown, data?: unknown) => {
  if (data instanceof BonusWrapper) lists.push(data.getAllBonuses());
  else announcements.push(window);
  showAnnouncement(window, data);
});

function textOf(items: BonusItem[]): string {
  const sum = new Map<string, number>();
  for (const item of items)
    if (!UNDISPLAYED_REWARDS.includes(item.materialType))
      sum.set(item.bonusKey(), (sum.get(item.bonusKey()) ?? 0) + item.count);
  return describeChanges(new Map(), sum);
}

/** Yields differences between what a tap has granted or taken, and what the screens have shown. */
function* findItemFaults(
  name: string,
  price: string,
  before: ReturnType<typeof countItems>,
  after: ReturnType<typeof countItems>,
): Generator<string> {
  const gained = describeChanges(before, after);
  const shown = lists.map(textOf);
  if (lists.length > 1) yield `opens ${lists.length} dialogs for one reward`;
  if (gained !== shown.join() && !SELF_DISPLAYING.some((screen) => name.startsWith(`${screen}/`)))
    yield `grants ${gained}, but shows ${shown}`;

  const paid = splitList(describeChanges(before, after, -1))
    .filter((factor) => !IMAGE_PRICES.test(factor))
    .join('#');
  if (paid && paid !== price && confirmedTexts.length === 0 && !SELECTION_SCREENS.test(name))
    yield `takes ${paid}, but shows ${price}`;
}

/** Yields everything that is wrong after a tap. */
function* faultsOf(
  name: string,
  button: Parameters<typeof getShownPrice>[0],
  press: () => void,
  watched = false,
): Generator<string> {
  if (isOutside(button)) yield 'is outside its screen';
  const price = getShownPrice(button);
  const before = countItems(game.player);
  const open = new Set(GameModuleMgr.me.getModuleList());
  const covers = findCoveringObjects();
  for (const list of [errors, client.rejected, lists, announcements, confirmedTexts]) list.length = 0;
  const isButton = button instanceof UIButton && button.mode === 'common' && button.enabled;
  const isReady = isButton && !button.grayed;
  const countMessages = (): number => client.sent.length + client.toasts.length + confirmedTexts.length;
  const [lookBefore, messagesBefore, toastsBefore] = [
    describeScreens(),
    countMessages(),
    client.toasts.length,
  ];
  const requestsBefore = client.sent.length;
  const screenWatch = watched ? new ScreenWatch() : null;
  press();
  // Check before clocks advance and heartbeats are sent.
  const isSame = lookBefore === describeScreens() && messagesBefore === countMessages();
  if (client.sent.length > requestsBefore) screenWatch?.openCopies();
  client.wait();
  yield* screenWatch?.compareCopies() ?? [];
  const isElsewhere = (): boolean => `${[...open]}` !== `${GameModuleMgr.me.getModuleList()}`;
  const opens = open.size !== GameModuleMgr.me.getModuleList().length;
  if (isButton && isSame && !opens && !IDLE_BUTTONS[name]) yield 'changes nothing';
  const errorToast = client.toasts.slice(toastsBefore).find((toast) => /不足|用完|上限/.test(toast));
  const showsWay = !open.has(FeatureId.ItemWay) && GameModuleMgr.me.isOpen(FeatureId.ItemWay);
  if (isReady && (errorToast || showsWay))
    yield `looks enabled, but reports ${errorToast ?? 'what is missing'}`;
  for (const text of findWrongEmptyTexts()) yield `${text}: but there is something`;
  yield* findItemFaults(name, price, before, countItems(game.player));
  yield* errors;
  if (client.rejected.length > 0) yield `the server rejects ${client.rejected}`;
  for (const id of GameModuleMgr.me.getModuleList())
    if (!open.has(id) && !isFeatureUnlocked(game.player, id))
      yield `opens ${ModuleOpenData.getInfoById(id)!.name}, which is locked`;
  if (announcements.length > 1) yield `opens ${announcements.length} announcements at once`;

  // The back button must close exactly one of the objects that the tap has opened above the screen.
  if (findCoveringObjects().every((each) => covers.includes(each)) || isElsewhere()) return;
  const layers = (): number => findCoveringObjects().length + PanelManager.instance.panels.length;
  const all = layers();
  PanelManager.instance.handleBackButton();
  if (layers() !== all - 1) yield 'covers the screen, and "back" closes nothing or too much';
  press();
}
/** Opened screens with the data of each visit. */
const openedScreens = new Map<FeatureId, unknown[]>();
/** Taps everything. `watched` also compares open screens with new copies. */
function pressAll(watched = false): void {
  const faults: string[] = [];
  const visits = clickEverything(
    FeatureId.Lobby,
    () => client.wait(),
    (name, button, press) => {
      if (/chat/i.test(name)) client.wait(CHAT_COOLDOWN_MS);
      for (const fault of faultsOf(name, button, press, watched)) faults.push(`${name} ${fault}`);
    },
  );
  for (const [id, all] of visits) openedScreens.set(id, [...(openedScreens.get(id) ?? []), ...all]);
  expect(faults).toEqual([]);
}

it('a new player can tap everything without rejections or unexpected costs', () => {
  game.change(({ player }) => player.set(Level.lastWonLevel, 12));
  client.wait();
  pressAll();
});

it('an advanced player pays the displayed prices, and sees each reward once', () => {
  game.change((context) => {
    const { player } = context;
    player.set(Level.lastWonLevel, getLastLevel());
    player.set(Level.stars, Array(getLastLevel()).fill(3));
    for (const { id } of rowsOf('taskType')) player.set(TaskProgress.byId(id), PLENTY);
    for (const { id } of rowsOf('basicCurrency')) grant(context, `1:${id}:${PLENTY}`);
    for (const { id } of rowsOf('basicItems')) grant(context, `2:${id}:${PLENTY}`);
    // Guarantee a rare hero in the next draw.
    player.set(LotteryPools.byId(1), { ...player.get(LotteryPools.byId(1)), guaranteeInfo: { 4: PLENTY } });
    for (const id of player.ids(Heroes)) grant(context, `6:${id}:50`);
    for (const { id } of rowsOf('equipItems').slice(0, 20)) grant(context, `10:${id}:2`);
    for (const { id } of rowsOf('gemItems').slice(0, 20)) grant(context, `11:${id}:4`);
    for (const { id } of rowsOf('fightSkillItems').slice(-4)) grant(context, `7:${id}:1`);
    const forms = rowsOf('towerUnlockSetting').map(({ id }) => id);
    player.set(Camps.byId(HOUSE), { campType: forms[1], unlockTypeList: forms.slice(0, 2) });
    player.set(
      Medal.completedTasks,
      splitNumbers(MedalData.id2medalConfigMap(player.get(Medal.level) + 1)!.needTask),
    );
    player.set(LevelGifts.byId(1), { packageId: 1, buyFlag: 0, endTime: FAR_FUTURE, rewardIndex: 0 });
    player.set(PopupOffers.byId(1), { packageId: 1, packageEndTime: FAR_FUTURE });
  });
  client.wait();
  pressAll(true);
  const unreachable = screenTable.filter(({ id, name }) => !openedScreens.has(id) && !NOT_REACHABLE[name]);
  expect(
    unreachable.map(({ name }) => name),
    'no button leads to these screens',
  ).toEqual([]);
});

it('screens are never out of date, and listen to changes of money and items', () => {
  const owned = [Money, Items].flatMap((storedValues) =>
    game.player.entries(storedValues).map(([id, count]) => [storedValues.byId(id), count] as const),
  );
  const setAmounts =
    (factor: number): (() => void) =>
    () =>
      game.change(({ player }) => {
        for (const [storedValue, count] of owned) player.set(storedValue, factor * count);
      });
  expect([
    ...findStaleScreens([setAmounts(0), setAmounts(1)], () => client.frames(CHECK_FRAMES), openedScreens),
  ]).toEqual([]);
});

it('every hint in the tables leads to a screen, and costs nothing', () => {
  const hints = new Set<string>();
  for (const table of ['basicCurrency', 'basicItems'] as const)
    for (const { access } of rowsOf(table)) for (const hint of splitList(access)) hints.add(hint);
  for (const table of [
    'dailyTaskSetting',
    'achiveTaskSetting',
    'medalTaskSetting',
    'fightSkillTaskSetting',
  ] as const)
    for (const { jump } of rowsOf(table)) if (jump !== -1) hints.add(String(jump));
  for (const { jump } of rowsOf('strongMethod')) for (const hint of splitList(jump)) hints.add(hint);
  for (const { jumpId } of rowsOf('circulateWeekRewardSetting')) if (jumpId !== -1) hints.add(String(jumpId));
  const faults = [...hints].flatMap((hint) => {
    const [id, data] = hint.split(':').map(Number);
    GameModuleMgr.me.closeModuleAll();
    const open = (): void => void GameModuleMgr.me.openUntyped(id as FeatureId, data);
    const found = [...faultsOf(hint, GameModuleMgr.me.getModule(FeatureId.Lobby)!.cntlr!.ui, open)];
    if (!GameModuleMgr.me.isOpen(id as FeatureId)) found.push('opens nothing');
    return found.map((fault) => `${hint} ${fault}`);
  });
  expect(faults).toEqual([]);
});

it('buttons explain what is missing, and offer no purchases where payments are disabled', () => {
  game.change(({ player }) => {
    for (const id of player.ids(Money)) player.set(Money.byId(id), 0);
    // Pickaxes would regenerate during the test.
    for (const id of player.ids(Items)) if (id !== Item.pickaxe) player.set(Items.byId(id), 0);
  });
  game.game.settings.host = '0.0.0.0';
  vi.spyOn(PlatformUtils, 'curCanPay').mockReturnValue(false);
  // A new day restocks the packs.
  client.wait(DAY_MS);
  game.change(({ player, now }) => {
    for (const storedValue of [
      FriendGifts.received,
      FriendGifts.given,
      Level.sweeps,
      Research.watchedAdCount,
    ])
      player.set(storedValue, PLENTY);
    for (const branch of Object.values(ResearchBranch)) {
      player.set(
        Research.running(branch),
        rowsOf('forgeSetting').find((row) => row.talentType === branch)!.id,
      );
      player.set(Research.finishTime(branch), now + DAY_MS);
    }
  });
  vi.spyOn(serviceOf('FriendService'), 'isFull', 'get').mockReturnValue(true);
  client.wait();
  pressAll();
});

it('all screens that open automatically have a service that triggers them', () => {
  const wrong = rowsOf('moduleOpenSetting').filter(({ id, push }) => {
    const service = ServiceMgr.me.getService(id);
    return push && !(service && 'needPopup' in service);
  });
  expect(wrong.map(({ name }) => name)).toEqual([]);
});
