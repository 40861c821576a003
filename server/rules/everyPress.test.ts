// Taps everything in the game, once as a new player who owns nothing and once as one who owns everything.

import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { type BonusItem, BonusWrapper } from '../../src/base/bonus';
import { DAY_MS } from '../../src/base/dateUtil';
import type { FeatureId } from '../../src/base/ids';
import { setErrorSink } from '../../src/base/report';
import { HOUSE } from '../../src/data/careers';
import {
  Camps,
  FriendGifts,
  Heroes,
  Items,
  Level,
  LevelGifts,
  Medal,
  Money,
  Pools,
  PushGifts,
  Research,
  TaskProgress,
} from '../../src/data/cells';
import { MedalData, ModuleOpenData } from '../../src/data/featureData';
import { ModuleId } from '../../src/data/features';
import { Item } from '../../src/data/items';
import { MaterialType } from '../../src/data/materialType';
import { ResearchBranch } from '../../src/data/research';
import { rowsOf, splitList, splitNumbers } from '../../src/data/tables';
import { UIButton } from '../../src/engine/ui/uiButton';
import { PanelManager } from '../../src/framework/panels/panelManager';
import { GameModuleMgr } from '../../src/game/framework/gameModuleMgr';
import { moduleTable } from '../../src/game/framework/moduleTable';
import { ServiceMgr, serviceOf } from '../../src/game/framework/serviceMgr';
import { PopupModuleMgr } from '../../src/game/popup/popupModuleMgr';
import { StringUtils } from '../../src/game/utils/stringUtils';
import { PlatformUtils } from '../../src/projectCore/platform/platformUtils';
import { AppEnvironment } from '../../src/projectCore/starter/environment';
import { startClient } from '../testing/client';
import { testGame } from '../testing/game';
import { changes, goodsOf } from '../testing/goods';
import { staleAfter, watchScreens } from '../testing/openedAnew';
import {
  coversNow,
  isOutside,
  look,
  openScreens,
  pressEverything,
  priceShown,
  questions,
  wrongWords,
} from '../testing/screens';
import { grant } from './common/materials';
import { isOpen } from './common/modules';

type Name = (typeof moduleTable)[number]['name'];
/** Screens that can't be opened by taps, with the reason. */
const ELSEWHERE: Partial<Record<Name, string>> = {
  HeroTactics: 'tactics have a page beside the equipment',
  HeroRebirth: 'no server gives levels back yet',
  FullPanel: 'the frame of other screens',
  CastleUnlockSkill: 'skills of the house come with its levels',
  FurnaceSpeed: 'nobody can use an hourglass yet',
  PropInformation: 'attributes explain themselves',
  RogueSkillFetter: 'cards have no combinations yet',
  GameNotice: 'the news come over the web',
  BattleResult: 'after a battle',
  PrivilegeCard: 'the speed of a battle leads to it',
  ModuleOpen: 'comes by itself',
  Strategy: 'comes by itself after a defeat',
  WeeklyTargetScore: 'comes by itself with new points',
  FashionBuy: 'only while the sale is on',
  FashionSucc: 'with an outfit from that sale',
  TacticsUpForamtion: 'only when every place has its tactic',
};
/** Screens that display their rewards themselves. */
const SHOW_IT: Name[] = ['Lottery', 'LotteryShow', 'LotteryTreasure', 'SoldierStore', 'MineCave'];
/** On these screens the cost depends on the player's selection, so it can't be read from the button. */
const CHOSEN = /^(LotteryShow|BartenderUpgrade|EquipTip|EquipRecycle|RoleEquip|GemMerge)/;
/** Stamina, tower tickets and hero pieces, whose icons are part of the background image. */
const PICTURED = new RegExp(`^(2:${Item.stamina}|2:${Item.towerTicket}|6:\\d+):`);
/** These rewards come with a hero and aren't displayed separately. */
const QUIET: number[] = [MaterialType.HEAD, MaterialType.HEAD_FRAME];
/** Buttons that may do nothing, with the reason. */
const SILENT: Record<string, string> = {
  'PlayerChic/btn_affirm': 'nothing else is chosen',
  'FirstPay/btn_leftNew': 'its page is shown already',
  'LevelGift/btn_gift0': 'it is chosen already',
  'LevelGift/list_gift/0': 'the item in it tells what it is',
  'LevelGift/list_gift/1': 'the item in it tells what it is',
  'Friend/comp_friends/btn_give': 'everybody has a gift of today',
  'Setting/btn_notice': 'the news are on their way',
  'RoleRoot/sp_skill0': 'the place is free',
  'Lobby/comp_top/comp_money1/btn_add': 'the shop is open already',
};
/** More than one second. */
const FRAMES_OF_A_CHECK = 80;
const FAR = 4e12;
const PLENTY = 1e6;
const TOP = 60;

let game: ReturnType<typeof testGame>;
let client: ReturnType<typeof startClient>;
const errors: string[] = [];
const lists: BonusItem[][] = [];
const fanfares: unknown[] = [];
beforeAll(() => {
  // Show exact amounts instead of rounded ones.
  vi.spyOn(StringUtils, 'processCountStrChinese').mockImplementation(String);
  game = testGame();
  AppEnvironment.platformType = 'douyinwx';
  client = startClient(game);
  openScreens(game);
  setErrorSink(
    (title, error) => void errors.push(error instanceof Error ? `${title} ${error.stack}` : title),
  );
  vi.spyOn(serviceOf('BattleEventService'), 'enterBattle').mockImplementation(() => {});
  const celebrate = PopupModuleMgr.me.showAnnouncement.bind(PopupModuleMgr.me) as (...how: unknown[]) => void;
  vi.spyOn(PopupModuleMgr.me, 'showAnnouncement').mockImplementation((window: unknown, data?: unknown) => {
    if (data instanceof BonusWrapper) lists.push(data.getAllBonuses());
    else fanfares.push(window);
    celebrate(window, data);
  });
});
afterAll(() => {
  AppEnvironment.platformType = null;
  client.stop();
});

function textOf(items: BonusItem[]): string {
  const sum = new Map<string, number>();
  for (const item of items)
    if (!QUIET.includes(item.materialType))
      sum.set(item.bonusKey(), (sum.get(item.bonusKey()) ?? 0) + item.count);
  return changes(new Map(), sum);
}

/** Yields everything that is wrong after a tap. */
function* faultsOf(
  name: string,
  button: Parameters<typeof priceShown>[0],
  press: () => void,
  watched = false,
): Generator<string> {
  if (isOutside(button)) yield 'lies outside its screen';
  const price = priceShown(button);
  const before = goodsOf(game.player);
  const open = new Set(GameModuleMgr.me.getModuleList());
  const covers = coversNow();
  for (const list of [errors, client.refused, lists, fanfares, questions]) list.length = 0;
  const isButton = button instanceof UIButton && button.mode === 'common' && button.enabled;
  const isReady = isButton && !button.grayed;
  const said = (): number => client.sent.length + client.tips.length + questions.length;
  const [seen, heard, told] = [look(), said(), client.tips.length];
  const asked = client.sent.length;
  const isPressed = watched ? watchScreens() : null;
  press();
  // Check before clocks advance and heartbeats are sent.
  const isSame = seen === look() && heard === said();
  const outdated = isPressed?.(client.sent.length > asked);
  client.wait();
  yield* outdated?.() ?? [];
  const isElsewhere = (): boolean => `${[...open]}` !== `${GameModuleMgr.me.getModuleList()}`;
  const opens = open.size !== GameModuleMgr.me.getModuleList().length;
  if (isButton && isSame && !opens && !SILENT[name]) yield 'changes nothing';
  const refuses = client.tips.slice(told).find((tip) => /不足|用完|上限/.test(tip));
  const showsWay = !open.has(ModuleId.ItemWay) && GameModuleMgr.me.isOpen(ModuleId.ItemWay);
  if (isReady && (refuses || showsWay)) yield `looks ready, and says ${refuses ?? 'what lacks'}`;
  for (const words of wrongWords()) yield `${words}: but there is something`;
  const after = goodsOf(game.player);
  yield* errors;
  if (client.refused.length > 0) yield `the server refuses ${client.refused}`;
  for (const id of GameModuleMgr.me.getModuleList())
    if (!open.has(id) && !isOpen(game.player, id))
      yield `leads to ${ModuleOpenData.getInfoById(id)!.name}, which is closed`;

  const won = changes(before, after);
  const shown = lists.map(textOf);
  if (lists.length > 1) yield `${lists.length} windows for one reward`;
  if (won !== shown.join() && !SHOW_IT.some((screen) => name.startsWith(`${screen}/`)))
    yield `brings ${won}, but shows ${shown}`;
  if (fanfares.length > 1) yield `${fanfares.length} celebrations at once`;

  const paid = splitList(changes(before, after, -1))
    .filter((part) => !PICTURED.test(part))
    .join('#');
  if (paid && paid !== price && questions.length === 0 && !CHOSEN.test(name))
    yield `takes ${paid}, but shows ${price}`;

  if (coversNow().every((each) => covers.includes(each)) || isElsewhere()) return;
  const layers = (): number => coversNow().length + PanelManager.instance.panels.length;
  const all = layers();
  PanelManager.instance.back();
  if (layers() !== all - 1) yield 'lays something over the screen, and "back" takes away more or nothing';
  press();
}
/** Opened screens with the data of each visit. */
const reached = new Map<FeatureId, unknown[]>();
/** Taps everything. `watched` also compares open screens with new copies. */
function pressAll(watched = false): void {
  const faults: string[] = [];
  const visits = pressEverything(
    ModuleId.Lobby,
    () => client.wait(),
    (name, button, press) => {
      for (const fault of faultsOf(name, button, press, watched)) faults.push(`${name} ${fault}`);
    },
  );
  for (const [id, all] of visits) reached.set(id, [...(reached.get(id) ?? []), ...all]);
  expect(faults).toEqual([]);
}

it('a new player can tap everything without refusals or unexpected costs', () => {
  game.change(({ player }) => player.set(Level.passed, 12));
  client.wait();
  pressAll();
});

it('an advanced player pays the displayed prices, and sees each reward once', () => {
  game.change((context) => {
    const { player } = context;
    player.set(Level.passed, TOP);
    player.set(Level.stars, Array(TOP).fill(3));
    for (const { id } of rowsOf('taskType')) player.set(TaskProgress.at(id), PLENTY);
    for (const { id } of rowsOf('basicCurrency')) grant(context, `1:${id}:${PLENTY}`);
    for (const { id } of rowsOf('basicItems')) grant(context, `2:${id}:${PLENTY}`);
    // Guarantee a rare hero in the next draw.
    player.set(Pools.at(1), { ...player.get(Pools.at(1)), guaranteeInfo: { 4: PLENTY } });
    for (const id of player.ids(Heroes)) grant(context, `6:${id}:50`);
    for (const { id } of rowsOf('equipItems').slice(0, 20)) grant(context, `10:${id}:2`);
    for (const { id } of rowsOf('gemItems').slice(0, 20)) grant(context, `11:${id}:4`);
    for (const { id } of rowsOf('fightSkillItems').slice(-4)) grant(context, `7:${id}:1`);
    const forms = rowsOf('towerUnlockSetting').map(({ id }) => id);
    player.set(Camps.at(HOUSE), { campType: forms[1], unlockTypeList: forms.slice(0, 2) });
    player.set(Medal.tasks, splitNumbers(MedalData.id2medalConfigMap(player.get(Medal.level) + 1)!.needTask));
    player.set(LevelGifts.at(1), { packageId: 1, buyFlag: 0, endTime: FAR, rewardIndex: 0 });
    player.set(PushGifts.at(1), { packageId: 1, packageEndTime: FAR });
  });
  client.wait();
  pressAll(true);
  const lost = moduleTable.filter(({ id, name }) => !reached.has(id) && !ELSEWHERE[name]);
  expect(
    lost.map(({ name }) => name),
    'no button leads to these screens',
  ).toEqual([]);
});

it('screens are never out of date, and listen to changes of money and items', () => {
  const owned = [Money, Items].flatMap((cells) =>
    game.player.all(cells).map(([id, count]) => [cells.at(id), count] as const),
  );
  const own =
    (part: number): (() => void) =>
    () =>
      game.change(({ player }) => {
        for (const [cell, count] of owned) player.set(cell, part * count);
      });
  expect([...staleAfter([own(0), own(1)], () => client.frames(FRAMES_OF_A_CHECK), reached)]).toEqual([]);
});

it('every hint in the tables leads to a screen, and costs nothing', () => {
  const ways = new Set<string>();
  for (const table of ['basicCurrency', 'basicItems'] as const)
    for (const { access } of rowsOf(table)) for (const way of splitList(access)) ways.add(way);
  for (const table of [
    'dailyTaskSetting',
    'achiveTaskSetting',
    'medalTaskSetting',
    'fightSkillTaskSetting',
  ] as const)
    for (const { jump } of rowsOf(table)) if (jump !== -1) ways.add(String(jump));
  for (const { jump } of rowsOf('strongMethod')) for (const way of splitList(jump)) ways.add(way);
  for (const { jumpId } of rowsOf('circulateWeekRewardSetting')) if (jumpId !== -1) ways.add(String(jumpId));
  const faults = [...ways].flatMap((way) => {
    const [id, data] = way.split(':').map(Number);
    GameModuleMgr.me.closeModuleAll();
    const open = (): void => void GameModuleMgr.me.openUntyped(id as FeatureId, data);
    const found = [...faultsOf(way, GameModuleMgr.me.getModule(ModuleId.Lobby)!.cntlr!.ui, open)];
    if (!GameModuleMgr.me.isOpen(id as FeatureId)) found.push('opens nothing');
    return found.map((fault) => `${way} ${fault}`);
  });
  expect(faults).toEqual([]);
});

it('buttons explain what is missing, and offer no purchases where payments are disabled', () => {
  game.change(({ player }) => {
    for (const id of player.ids(Money)) player.set(Money.at(id), 0);
    // Pickaxes would regenerate during the test.
    for (const id of player.ids(Items)) if (id !== Item.pick) player.set(Items.at(id), 0);
  });
  game.game.settings.host = '0.0.0.0';
  vi.spyOn(PlatformUtils, 'curCanPay').mockReturnValue(false);
  // A new day restocks the packs.
  client.wait(DAY_MS);
  game.change(({ player, now }) => {
    for (const cell of [FriendGifts.received, FriendGifts.given, Level.sweeps, Research.ads])
      player.set(cell, PLENTY);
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
