// Compares the content of all screens for two players, and the effects of all buttons, with reviewed files:
// snapshots/*.txt. After an intended change: npx vitest run tools/screens/screens.test.ts -u, and review the
// difference.

import fs from 'node:fs';
import path from 'node:path';
import { ImageSource, Texture } from 'pixi.js';
import { beforeEach, expect, it, vi } from 'vitest';
import { Clock } from '../../server/clock';
import type { TransactionContext } from '../../server/net/requestContext';
import { protocol } from '../../server/net/requestHandler';
import { broadcastNotice, Notice } from '../../server/rules/common/notices';
import { describeActivity } from '../../server/testing/activity';
import { startClient } from '../../server/testing/client';
import { createTestGame, type TestGame } from '../../server/testing/game';
import {
  click,
  confirmedTexts,
  createDragActions,
  loadPackages,
  nameOf,
  openScreens,
  pathOf,
  visibleObjectsIn,
} from '../../server/testing/screens';
import { clickEverything, clickScreen } from '../../server/testing/screenTour';
import { repeatWhile } from '../../server/testing/services';
import { compareWithCopy } from '../../server/testing/staleScreens';
import { DAY_MS, HOUR_MS, MINUTE_MS } from '../../src/base/dateUtil';
import { EnterFrameDispatcher } from '../../src/base/enterFrameDispatcher';
import { gunzipText } from '../../src/base/gzipUtils';
import { RandomUtil } from '../../src/base/randomUtil';
import { battleDebug } from '../../src/battle/define/battleDebug';
import type { BattleReport } from '../../src/battle/model/recordModel';
import { GemOperation } from '../../src/data/equipData';
import { FurnaceData } from '../../src/data/featureData';
import { FeatureId } from '../../src/data/features';
import { Currency, Item } from '../../src/data/items';
import { ModeType } from '../../src/data/modeType';
import { ResearchBranch } from '../../src/data/research';
import { FriendOp } from '../../src/data/social';
import {
  Camps,
  ClaimedTasks,
  Equipment,
  EquipmentSlots,
  Fashions,
  Guests,
  Items,
  Level,
  LevelGifts,
  Money,
  PopupOffers,
  Research,
  Stamina,
  Tactics,
  TaskProgress,
} from '../../src/data/storedValues';
import { rowsOf } from '../../src/data/tables';
import { TaskType } from '../../src/data/taskTypes';
import { InputNodeEvent } from '../../src/engine/display/inputNode';
import { PointerType } from '../../src/engine/display/pointer';
import { Transition } from '../../src/engine/ui/transition';
import type { UIComponent } from '../../src/engine/ui/uiComponent';
import { UIInput } from '../../src/engine/ui/uiInput';
import type { UIObject } from '../../src/engine/ui/uiObject';
import { UIText } from '../../src/engine/ui/uiText';
import type { AssetKind } from '../../src/framework/assets/assetBundle';
import { AssetManager } from '../../src/framework/assets/assetManager';
import { parseAtlas } from '../../src/framework/assets/atlasSheet';
import { LayerManager } from '../../src/framework/panels/layerManager';
import { PanelManager } from '../../src/framework/panels/panelManager';
import { SystemPanels } from '../../src/framework/panels/systemPanels';
import { MusicConst } from '../../src/framework/sounds/musicConst';
import { LocalStorage } from '../../src/framework/utils/localStorage';
import { RegisterModule } from '../../src/game/boot/registerModule';
import { AnimAvatarWrapper } from '../../src/game/comp/animAvatarWrapper';
import { FurnaceSuccCntlr } from '../../src/game/module/furnace/success';
import { moduleClasses } from '../../src/game/module/moduleClasses';
import { PopupModuleMgr } from '../../src/game/popup/popupModuleMgr';
import { GameModuleMgr } from '../../src/game/registry/gameModuleMgr';
import { debugScreens, screenTable } from '../../src/game/registry/screenTable';
import { serviceOf } from '../../src/game/registry/serviceMgr';
import { storeResult } from '../../src/game/services/battle/storedResult';
import { GemComparison } from '../../src/game/services/equip/userGemMaterial';
import { PlatformUtils } from '../../src/game/utils/platformUtils';
import { StringUtils } from '../../src/game/utils/stringUtils';
import { EuiSystemPanels, type SystemCommonPanel } from '../../src/login/panels/systemPanels';
import { ProtoCfgNetUtils } from '../../src/projectCore/net/protoCfgNetUtils';
import { UNSHIPPED_DIR } from '../content/paths';
import { playerSetups } from './players';
import { type Game, idOf, type ScreenVariant, screenVariantsOf, unshippedNames } from './screenVariants';
import { addAcquaintances, sendGifts, setUpCollector } from './testing/collector';
import { characters, describeScreen, findComponents, nameOfPicture } from './testing/screenText';
import { createSwitches, getStoredValues, recordReadTypes, type ValueSwitch } from './testing/storedValues';
import { setUpVeteran } from './testing/veteran';
import { addUnshippedScreens } from './unshipped';

const START = Date.parse('2026-12-23T02:00Z');
/** More than one second. */
const CHECK_FRAMES = 80;
const FRAME_MS = 16;
const SECOND_MS = 1000;
/** Frames between two calls of a listener that runs every second. */
const FRAMES_PER_SECOND = Math.ceil(SECOND_MS / FRAME_MS);
/** Printed characters of values that the browser stores. */
const MAX_STORED_LENGTH = 40;
/** Restarts the random numbers, so that a step with more calls than before doesn't affect later steps. */
function reseed(): void {
  const random = new RandomUtil(
    /* multiplier */ 16807,
    /* increment */ 0,
    /* modulus */ 2147483647,
    /* seed */ 1,
  );
  vi.spyOn(Math, 'random').mockImplementation(() => random.nextFloat());
}

/** Loads all files synchronously, so that animations have their real duration and end. Images are empty. */
function loadFilesImmediately(): void {
  const assets = AssetManager.instance;
  const avatars = JSON.parse(gunzipText(fs.readFileSync('res/battle/avatars.data'))) as [string, unknown][];
  for (const [file, config] of avatars) {
    assets.cacheAsset(file, 'json', config);
    assets.markPermanent(file);
  }
  const image = new Texture({ source: new ImageSource({ width: 8, height: 8 }) });
  const read = (file: string, kind: AssetKind): unknown => {
    if (kind === 'image') return image;
    const text = fs.readFileSync(file, 'utf8');
    if (kind === 'text') return text;
    return kind === 'atlas' ? parseAtlas(JSON.parse(text), image) : JSON.parse(text);
  };
  const loadAsset = assets.loadAsset.bind(assets);
  vi.spyOn(assets, 'loadAsset').mockImplementation((file, callback, target, kind = 'image', options) => {
    if (!assets.isAssetLoaded(file) && fs.existsSync(file)) assets.cacheAsset(file, kind, read(file, kind));
    if (assets.isAssetLoaded(file)) loadAsset(file, callback, target, kind, options);
    // The file is missing. Requests would never end, because they need `await`.
    else callback.call(target, file);
  });
}

/** Makes `change` throw errors, which the server would only log, and mutes the announcements of what it adds. */
function prepareChanges(testGame: TestGame): void {
  const change = testGame.change.bind(testGame);
  testGame.change = (work) => {
    const announce = vi.spyOn(PopupModuleMgr.prototype, 'showAnnouncement').mockReturnValue();
    const errors: unknown[] = [];
    change((context) => {
      try {
        work(context);
      } catch (error) {
        errors.push(error);
        throw error;
      }
    });
    announce.mockRestore();
    if (errors.length > 0) throw errors[0];
  };
}

/** Requests, battles, stored values and copied texts since the last action. */
const calls: string[] = [];
/** Characters and transitions that have started since the last action. */
const animations: string[] = [];

reseed();
// Chat displays the local time of the device.
vi.stubEnv('TZ', 'Asia/Shanghai');
vi.spyOn(Date, 'now').mockReturnValue(START);
Clock.move(START - Clock.now());
const game = createTestGame();
prepareChanges(game);
// Sort suggested friends by ID instead of randomly.
const { db } = game.game.store;
const queryAll = db.all.bind(db) as (sql: string, ...values: never[]) => never[];
vi.spyOn(db, 'all').mockImplementation((sql, ...values) =>
  queryAll(sql.replace('random()', 'uid'), ...(values as never[])),
);
game.change(playerSetups.midgame);
const friend = addAcquaintances(game);
const showCharacter = AnimAvatarWrapper.prototype.setAnimAvatar;
vi.spyOn(AnimAvatarWrapper.prototype, 'setAnimAvatar').mockImplementation(function (
  this: AnimAvatarWrapper,
  ...args
) {
  characters.set(this, () => {
    const { animName, loop } = this.animator!;
    return `${nameOfPicture(args[1])} ${animName}${loop ? '' : ' once'}`;
  });
  animations.push(`${nameOfPicture(args[1])} ${args[2] ?? ''}`.trimEnd());
  return showCharacter.apply(this, args);
});
// Only the panel for developers uses the stored battles.
battleDebug.keepBattles = true;
const client = startClient(game);
// Cooldowns don't end between the recorded steps, although `Clock.move` advances the date.
const time = performance.now();
performance.now = () => time;
const firstFrame = EnterFrameDispatcher.instance.frameCount;
battleDebug.keepBattles = false;
openScreens(game, { loadsFiles: true });
loadPackages(`${UNSHIPPED_DIR}/screens.bin`);
addUnshippedScreens();
loadFilesImmediately();
const names = new Map(Object.entries(protocol).map(([name, { id }]) => [id, name]));
const send = ProtoCfgNetUtils.send.bind(ProtoCfgNetUtils);
vi.spyOn(ProtoCfgNetUtils, 'send').mockImplementation((id, request, callback) => {
  calls.push(`sends ${names.get(id)} ${JSON.stringify(request)}`);
  send(id, request, callback);
});
vi.spyOn(serviceOf('BattleEventService'), 'enterBattle').mockImplementation((param) => {
  const { modeType, modeData } = JSON.parse(param);
  calls.push(`enters a battle of mode ${modeType} ${JSON.stringify(modeData)}`);
});
const store = LocalStorage.setLocalString;
vi.spyOn(LocalStorage, 'setLocalString').mockImplementation((key, text) => {
  calls.push(`stores ${key} ${text.slice(0, MAX_STORED_LENGTH)}`);
  store(key, text);
});
vi.spyOn(StringUtils, 'copy').mockImplementation((text) => void calls.push(`copies ${text}`));
const playTransition = Transition.prototype.play;
vi.spyOn(Transition.prototype, 'play').mockImplementation(function (this: Transition, ...args) {
  animations.push(this.name);
  playTransition.apply(this, args);
});
beforeEach(({ task }) => {
  if (task.file.tasks.some(({ mode }) => mode === 'skip'))
    throw new Error("Run the whole file, because each test continues with the last one's player.");
  vi.mocked(MusicConst.playSound).mockClear();
});
const modules = GameModuleMgr.me;
const fileOf = (name: string): string => path.resolve(import.meta.dirname, `snapshots/${name}.txt`);
function settle(): void {
  reseed();
  client.wait();
  // `closeModuleAll` keeps this dialog open, and the next rewards would wait for it.
  PanelManager.instance.getPanel(FurnaceSuccCntlr)?.closeMe();
}

const gameHandle: Game = { service: serviceOf, open: (id, data) => void modules.openUntyped(id, data) };

/** 9 px on a phone of 360 px, because the stage has a width of 640. */
const MIN_FONT_SIZE = 16;
/** Texts that are too small to read, with their size. */
const smallTexts = new Set<string>();
function findSmallTexts(ui: UIComponent): void {
  for (const object of visibleObjectsIn(ui)) {
    if (!(object instanceof UIText) || !object.text || object.alpha === 0) continue;
    let size = object.node.format.fontSize;
    for (let ancestor: UIObject | null = object; ancestor; ancestor = ancestor.parent)
      size *= ancestor.scaleX;
    if (size < MIN_FONT_SIZE)
      smallTexts.add(`${nameOfPicture(ui.resourceURL)}${pathOf(object)}: ${size.toFixed(1)}`);
  }
}

/** Opens a screen variant. Throws if it needs something that the player doesn't own. */
function openVariant(module: string, { getArgument, openScreen }: ScreenVariant): void {
  if (openScreen) openScreen(gameHandle);
  else gameHandle.open(idOf(module), getArgument?.(gameHandle));
}

/** Lines that each screen has displayed last. */
const lastLines = new Map<FeatureId, string[]>();
/** Opens a screen variant, and returns its lines. */
function showVariant(module: string, screenVariant: ScreenVariant): string[] {
  const id = idOf(module);
  modules.closeModuleAll();
  try {
    openVariant(module, screenVariant);
    settle();
    client.frames((screenVariant.delayMs ?? 0) / FRAME_MS);
  } catch {
    return ['needs what the player has not got'];
  }
  const ui = modules.getModule<any>(id)?.cntlr?.ui;
  if (ui) findSmallTexts(ui);
  const lines = ui ? describeScreen(ui) : ['does not open'];
  if (!lastLines.has(id)) lastLines.set(id, lines);
  return lines;
}
/** Shows all variants of these screens that need no other player and no clicks. */
function showAll(
  names: readonly string[] = [...screenTable.map(({ name }) => name), ...unshippedNames],
): string {
  const texts: string[] = [];
  for (const module of names) {
    for (const screenVariant of screenVariantsOf(module)) {
      const { name = '', player = 'endgame', clicks } = screenVariant;
      if (player !== 'endgame' || clicks) continue;
      const title = `# ${module} ${name}`.trimEnd();
      texts.push([title, ...showVariant(module, screenVariant)].join('\n'));
    }
  }
  modules.closeModuleAll();
  return `${texts.join('\n\n')}\n`;
}
/** Closes everything except the lobby, and lists what is still active. */
function showRemainingActivity(): string {
  modules.closeModuleAll();
  modules.openUntyped(FeatureId.Castle);
  settle();
  return ['# When everything is closed', ...describeActivity(), ''].join('\n');
}

it('shows all screens for a mid-game player', async () => {
  await expect(`${showAll()}\n${showRemainingActivity()}`).toMatchFileSnapshot(fileOf('midgame'));
});
/** Opens the first variant of a screen, or the one with this name. Returns false if it didn't open. */
function openScreenVariant(module: string, wantedName?: string): boolean {
  const screenVariant = screenVariantsOf(module).find(
    ({ name, player = 'endgame', clicks }) =>
      player === 'endgame' && !clicks && (wantedName === undefined || name === wantedName),
  );
  modules.closeModuleAll();
  if (!screenVariant) return false;
  try {
    openVariant(module, screenVariant);
  } catch {}
  return modules.isOpen(idOf(module));
}
/** Values that services cache, so that opening a screen doesn't read them. */
const CACHED = ['ProfilePictures', 'ProfileFrames', 'Gems', 'Mails', 'Settings', 'Items', 'Money'];
/** Lists the changes of stored values that open screens only display after they are reopened. */
function listIgnoredChanges(): string {
  const valuesBefore = getStoredValues();
  game.change(setUpCollector);
  const switches = createSwitches(game, valuesBefore, getStoredValues());
  const cachedValues = switches.filter(({ name }) => CACHED.includes(name));
  const readTypes = recordReadTypes();
  const lines = screenTable.flatMap(({ name: screen, id }) => {
    readTypes.clear();
    if (!openScreenVariant(screen)) return [];
    const shownValues = switches.filter(({ type }) => readTypes.has(type));
    const isIgnored = (changedValues: ValueSwitch[]): boolean => {
      if (!modules.isOpen(id)) openScreenVariant(screen);
      for (const values of changedValues) values.toggle();
      client.frames(2);
      if ([...compareWithCopy(id, () => client.frames(2))].length === 0) return false;
      // Some screens update after a delay.
      settle();
      if ([...compareWithCopy(id, settle)].length === 0) return false;
      modules.closeModule(id);
      return true;
    };
    const ignored = shownValues.filter((values) => isIgnored([values])).map(({ name }) => name);
    if (isIgnored(cachedValues)) ignored.push('cached values');
    return ignored.length > 0 ? `${screen} ignores ${ignored.join(', ')}` : [];
  });
  for (const values of switches) if (values.isChanged) values.toggle();
  return ['# Changes that open screens only display after they are reopened', ...lines, ''].join('\n');
}
it('open screens display changes', async () => {
  await expect(listIgnoredChanges()).toMatchFileSnapshot(fileOf('changes'));
});

it('shows all screens for a player whose values are all different', async () => {
  game.change(setUpCollector);
  settle();
  await expect(showAll()).toMatchFileSnapshot(fileOf('collector'));
});

it('no text is too small on a phone', () => {
  expect([...smallTexts]).toEqual([]);
});

/** Screens with payment buttons, or with texts about payments. */
const PAYMENT_SCREENS = [
  ...[
    'Lobby',
    'Shop',
    'Activity',
    'GiftDaily',
    'GiftWeekly',
    'GiftMonthly',
    'FirstPay',
    'LevelGift',
    'PushGift',
  ],
  ...[
    'Permits',
    'PhysicalPermits',
    'PhysicalPermitsBuy',
    'GemGoblet',
    'PrivilegeCard',
    'MonthCard',
    'LevelSweep',
  ],
];
const showPaymentScreens = (): string[] => showAll(PAYMENT_SCREENS).split('\n');
it('platforms have different payment buttons', async () => {
  const usualLines = showPaymentScreens();
  const listDifferences = (): string[] =>
    showPaymentScreens().filter((line) => line.startsWith('#') || !usualLines.includes(line));
  const isIos = vi.spyOn(PlatformUtils, 'isIOSDouyin').mockReturnValue(true);
  const iosLines = listDifferences();
  isIos.mockReturnValue(false);
  const canPay = vi.spyOn(PlatformUtils, 'curCanPay').mockReturnValue(false);
  const lines = ['With the payments of iOS', ...iosLines, '', 'Without payments', ...listDifferences(), ''];
  canPay.mockReturnValue(true);
  await expect(lines.join('\n')).toMatchFileSnapshot(fileOf('payments'));
});

/** Returns the open screens, the last opened one first. */
const findOpenScreens = (): [FeatureId, UIComponent][] =>
  modules
    .getModuleList()
    .flatMap((id): [FeatureId, UIComponent][] => {
      const ui = modules.getModule<any>(id)?.cntlr?.ui;
      return ui ? [[id, ui]] : [];
    })
    .reverse();
const describeOpenScreens = (): Map<FeatureId, string[]> =>
  new Map(findOpenScreens().map(([id, ui]) => [id, describeScreen(ui)]));
/** Lists new animations in one line, in alphabetical order because many start at the same time. */
function printAnimations(): string[] {
  const names = [...new Set(animations.splice(0))].sort();
  return names.length > 0 ? [`animates ${names.join(', ')}`] : [];
}
/** Yields the effects of a click: requests, messages, and lines that the screens haven't displayed before. */
function* findEffects(press: () => void): Generator<string> {
  const before = describeOpenScreens();
  for (const [id, lines] of before) lastLines.set(id, lines);
  for (const list of [calls, animations, client.toasts, confirmedTexts]) list.length = 0;
  const debugFlags = { ...battleDebug };
  press();
  settle();
  const after = describeOpenScreens();
  yield* calls;
  for (const [name, value] of Object.entries(battleDebug))
    if (value !== debugFlags[name as keyof typeof debugFlags])
      yield `sets ${name} to ${JSON.stringify(value)}`;
  for (const question of confirmedTexts) yield `asks ${question}`;
  for (const toast of client.toasts) yield `says ${toast}`;
  yield* printAnimations();
  const sounds = vi.mocked(MusicConst.playSound).mock.calls.splice(0);
  if (sounds.length > 0) yield `plays ${sounds.map(([file]) => nameOfPicture(file)).join(' ')}`;
  const closed = [...before.keys()].filter((id) => !after.has(id));
  if (closed.length > 0) yield `closes ${closed.map(nameOf).join(', ')}`;
  for (const [id, lines] of after) {
    const newLines = lines.filter((line) => !lastLines.get(id)?.includes(line));
    if (!before.has(id)) yield `opens ${nameOf(id)}`;
    else if (newLines.length > 0) yield `${nameOf(id)} now shows`;
    for (const line of newLines) yield `  ${line}`;
  }
}

/** Marks steps whose responses arrive after the player has closed all screens. */
const LATE = 'late ';
const WAIT_MS = 10 * SECOND_MS;
const TOWER_TEAM = [0, 2, 3, 5, 6, 7].map((row) => `list_hero/${row}`);
/**
 * Sequences of steps that depend on each other. They start with a screen and, optionally, its variant, or with a special
 * state. "name=text" enters a text, by default in the first field, "a>b" drags a to b, "wait" lets 10 seconds pass, and
 * other steps name the object to click.
 */
const SEQUENCES: [screenVariant: string, ...steps: string[]][] = [
  ['BuyGoods', 'btn_add', 'btn_reduce', 'btn_reduce', '=50000', 'btn_add', '=0', '=3', 'btn_buy'],
  ['ChallengeAbyss', ...TOWER_TEAM, 'btn_ok', 'list_card/1', 'btn_ok', 'list_card/0', 'btn_ok'],
  ['ChallengeAbyss', 'btn_quite'],
  ['Chat', '=早安', 'btn_send', 'gp_channel/2', 'gp_friendList/0', '=晚安', 'btn_send'],
  ['FriendApply', 'list_apply/1/btn_add', 'list_apply/1/btn_remove'],
  ['Friend', 'list_friend/0/comp_head', 'list_hero/0'],
  ['Friend', 'btn_page1', '=松果', 'btn_find', 'btn_add', 'btn_addMe', 'btn_page2', 'btn_page0', 'btn_give'],
  ['Setting', '=VIP666', 'btn_affirm'],
  ['Player', 'btn_rename', '=新名字', 'btn_confirm'],
  ['PlayerChic', 'list_head/2', 'btn_affirm', 'list_frame/1', 'btn_affirm', 'list_frame/2', 'btn_affirm'],
  [
    'Chat',
    'sp_expression',
    'gp_list/0',
    'btn_send',
    'wait',
    'btn_send',
    'gp_channel/0',
    'sp_expression',
    'gp_list/5',
    'btn_send',
    'gp_channel/2',
    'btn_delMsg',
  ],
  ['CastleUpgrade', 'btn_r', 'btn_r', 'btn_l', 'btn_lv_up'],
  ['CastleUpgrade house', 'list_eff2/2/btn_up', 'btn_unlock', 'btn_r', 'btn_unlock', 'btn_l', 'btn_battle'],
  ['ChapterReward', 'btn_l', 'btn_l', 'btn_r', 'btn_reward', 'btn_onekey', 'btn_jumplast'],
  ['FirstPay', 'btn_rightNew', 'btn_see', 'btn_leftNew'],
  ['BattleResult', 'btn_hurt', 'btn_skill', 'btn_skill', 'btn_doub'],
  ['HeroTactics', 'list_skill/0', 'btn_up', 'sp_skill0', 'list_skill/1', 'btn_up', 'btn_upgrade', 'btn_down'],
];
const DRAGS: typeof SEQUENCES = [
  // Opens a popup, which would cover the next screen otherwise.
  ['Lobby'],
  ['Hero', 'list_hero/3>comp_hero7', 'list_hero/0>comp_hero1', 'list_hero/1>btn_help'],
  [
    'MineCave',
    'tool1>space/0/45',
    'tool2>space/0/45',
    'tool3>space/0/45',
    'tool1>space/0/45',
    'tool3>btn_help',
  ],
  ['MineCave', 'late tool2>space/0/44'],
];
/** Returns the actions of a step, of which a drag has three. Returns null if its object isn't visible. */
function createStepActions(step: string): (() => void)[] | null {
  if (step === 'wait') return [() => Clock.move(WAIT_MS)];
  const objects = findOpenScreens().flatMap(([, ui]) => visibleObjectsIn(ui));
  const findStepObject = (name: string): UIObject | undefined =>
    objects.find((object) => (name ? pathOf(object).endsWith(`/${name}`) : object instanceof UIInput));
  const [names, text] = step.split('=');
  const [object, target] = names.split('>').map(findStepObject);
  if (!object) return null;
  if (text !== undefined) {
    const enterText = (): void => {
      object.text = text;
      object.fire(InputNodeEvent.CHANGE, text);
    };
    return [enterText];
  }
  return target ? createDragActions(object, target) : [() => click(object)];
}
/** Lets the responses to an action arrive after all screens were closed. */
const delayResponses = (act: () => void) => (): void => {
  const actAndWait = (): void => {
    act();
    settle();
  };
  client.late(actAndWait, () => modules.closeModuleAll());
};
function runStep(step: string): string[] {
  const isLate = step.startsWith(LATE);
  const actions = createStepActions(isLate ? step.slice(LATE.length) : step);
  if (!actions) return [`${step} isn't visible`];
  if (isLate) actions.push(delayResponses(actions.pop()!));
  return [step, ...actions.flatMap((act) => [...findEffects(act)].map((line) => `  ${line}`))];
}
function runSequences(sequences: typeof SEQUENCES): string {
  const log: string[] = [];
  for (const [start, ...steps] of sequences) {
    modules.closeModuleAll();
    const [screen, variantName] = start.split(' ');
    const openStart = specialStates[start] ?? (() => openScreenVariant(screen, variantName));
    log.push(start, ...findEffects(() => void openStart()));
    for (const step of steps) log.push(...runStep(step));
  }
  modules.closeModuleAll();
  return `${log.join('\n')}\n`;
}
it('sequences of steps have the expected effects', async () => {
  await expect(runSequences(SEQUENCES)).toMatchFileSnapshot(fileOf('walks'));
});

it('heroes and mining tools can be dragged', async () => {
  game.change(setUpCollector);
  settle();
  Object.assign(LayerManager.instance.stage, { width: 640, height: 1136 });
  await expect(runSequences(DRAGS)).toMatchFileSnapshot(fileOf('drags'));
});

const STORED_BATTLE = JSON.stringify({
  battleId: 7,
  startParam: '{"modeType":1,"modeData":{"chapterId":3}}',
  ctrlInfo: '{"userCtlData":{}}',
});
const DEVELOPER_STEPS: typeof SEQUENCES = [
  [
    'Gm',
    ...['list_itemType/5', 'list_item/3', 'input=5', 'btn', 'btn_allHero', 'input_find=203', 'btn_battleId'],
    ...['list_serviceType/1', 'input_find=47', 'btn', 'list_serviceType/3', 'btn', 'list_itemType/1', 'btn'],
    ...['btn_battles', 'input_find=王', 'optionFight/1', 'optionFight/0', 'optionFight/1', 'btn_cancel'],
    ...['ai/btn', 'autoCard/btn', 'frameData/btn', 'showId/btn', 'skillData/btn', 'speedFight'],
    ...[
      'btn_battleData',
      'txt_battleId=5',
      'btn_getBattleData',
      'btn_useData',
      `txt_battle=${STORED_BATTLE}`,
    ],
    ...['btn_useData', 'btn_battleData', 'btn_copyData', 'comp_mask', 'btn_commands', 'input_find='],
    ...[
      'list_serviceType/4',
      'btn_battles',
      'btn_autoBattle',
      'cb_randHero/btn',
      'cb_autoBattle/btn',
      'comp_mask',
    ],
  ],
];

/** Taps all buttons of the screens that no button leads to. */
function pressOthers(visited: ReadonlyMap<FeatureId, unknown>): string[] {
  return screenTable
    .filter(({ id }) => !visited.has(id))
    .flatMap(({ id, name }) => {
      const log: string[] = [];
      clickScreen(
        id,
        () => openScreenVariant(name),
        (button, press) =>
          log.push(`${name}: ${button}`, ...[...findEffects(press)].map((line) => `  ${line}`)),
      );
      return log;
    });
}
function pressAll(): string {
  const log: string[] = [];
  const visited = clickEverything(FeatureId.Lobby, settle, (name, _button, press) => {
    log.push(name.replace('/', ': '), ...[...findEffects(press)].map((line) => `  ${line}`));
  });
  log.push(...pressOthers(visited));
  return `${log.join('\n')}\n${showRemainingActivity()}`;
}
it('all buttons have the expected effects', async () => {
  await expect(pressAll()).toMatchFileSnapshot(fileOf('presses'));
});
it('all buttons have the expected effects for a player with few materials', async () => {
  game.change((context) => {
    const { player } = context;
    for (const { id } of rowsOf('basicItems')) player.set(Items.byId(id), 3);
    player.set(Money.byId(Currency.gold), 900);
    player.set(Money.byId(Currency.diamonds), 2500);
    // The previous test has claimed the rewards of all other mails.
    sendGifts(context);
  });
  settle();
  await expect(pressAll()).toMatchFileSnapshot(fileOf('poorPresses'));
});

it('countdowns continue while a screen is open', () => {
  const listTimes = (id: FeatureId): string[] => {
    client.frames(CHECK_FRAMES);
    const { ui } = modules.getModule<any>(id)!.cntlr!;
    return (ui ? describeScreen(ui).join() : '').match(/\d+:\d\d(:\d\d)?|\d+秒/g) ?? [];
  };
  const stoppedScreens: string[] = [];
  for (const { name, id } of screenTable) {
    // The soldier store only gets new goods when it is opened.
    if (name === 'SoldierStore' || !openScreenVariant(name) || listTimes(id).length === 0) continue;
    // Twice, because some countdowns restart at their end.
    for (const _ of [1, 2]) {
      Clock.move(10 * MINUTE_MS);
      client.frames(CHECK_FRAMES);
    }
    const times = listTimes(id);
    // A newly opened screen shows the correct times.
    if (openScreenVariant(name) && `${times}` !== `${listTimes(id)}`) stoppedScreens.push(name);
  }
  expect(stoppedScreens).toEqual([]);
});

it('the developer panel sends cheats and changes battles', async () => {
  const switches = { ...battleDebug };
  RegisterModule.me.registerDebug();
  for (const { id } of debugScreens) modules.getModule(id)!.startup(id, null);
  RegisterModule.me.addScreens(moduleClasses);
  const log = runSequences(DEVELOPER_STEPS);
  Object.assign(battleDebug, switches);
  await expect(log).toMatchFileSnapshot(fileOf('developer'));
});

const SAMPLE_MS = 250;
/** Describes all open screens, and what is in front of them. */
function describeStage(): string[] {
  const components = [
    ...findOpenScreens().map(([, ui]) => ui),
    ...findComponents(LayerManager.instance.stage),
  ];
  return [...new Set(components.flatMap(describeScreen))];
}
/** Yields what appears and disappears after an event, and when. */
function* findTimeline(act: () => void, seconds: number): Generator<string> {
  for (const list of [calls, animations, client.toasts]) list.length = 0;
  let lines = describeStage();
  act();
  for (let ms = 0; ms <= seconds * SECOND_MS; ms += SAMPLE_MS) {
    const newLines = describeStage();
    const changes = [
      ...calls.splice(0),
      ...printAnimations(),
      ...client.toasts.splice(0).map((toast) => `says ${toast}`),
      ...newLines.filter((line) => !lines.includes(line)),
      ...lines
        .filter((line) => !newLines.includes(line) && !line.startsWith(' '))
        .map((line) => `no more ${line}`),
    ];
    if (changes.length > 0) yield `  after ${ms} ms`;
    for (const change of changes) yield `    ${change}`;
    lines = newLines;
    Clock.move(SAMPLE_MS);
    vi.advanceTimersByTime(SAMPLE_MS);
    client.frames(SAMPLE_MS / FRAME_MS);
  }
}
function findVisible(name: string): UIObject | undefined {
  const objects = findOpenScreens().flatMap(([, ui]) => visibleObjectsIn(ui));
  return objects.find((object) => pathOf(object).endsWith(`/${name}`));
}
const clickVisible = (name: string) => (): void => {
  const button = findVisible(name);
  if (button) click(button);
};
/** Opens the lobby, and closes offers that open automatically. */
function showLobby(): void {
  modules.openModule(FeatureId.Challenge);
  settle();
  repeatWhile(
    () => PopupModuleMgr.me.isShowingOffer,
    () => {
      modules.closeModule(PopupModuleMgr.me.headTask!.moduleId!);
      settle();
    },
  );
}
const setCampLevel = (campLevel: number) => (): void =>
  game.change(({ player }) => player.set(Camps.byId(1), { ...player.get(Camps.byId(1)), campLevel }));
/** Locks the features again that later levels unlock. */
function restartFeatures(passedLevels: number): void {
  game.change(({ player }) => {
    player.set(Level.lastWonLevel, passedLevels);
    player.set(TaskProgress.byId(TaskType.reachLevel), passedLevels);
  });
  const service = serviceOf('ModuleOpenService') as unknown as { initOKEnd(): void };
  service.initOKEnd();
}
const open = (screen: keyof typeof FeatureId, data?: () => unknown) => (): void =>
  void modules.openUntyped(FeatureId[screen], data?.());
/** Returns the highest level of the first hero. */
const getLevelLimit = (): number => serviceOf('HeroService').allHeroList[0].getCurMaxLevel();
const setOffers = (...ids: number[]): void =>
  game.change(({ player, now }) => {
    for (const id of ids) player.set(PopupOffers.byId(id), { packageId: id, packageEndTime: now + HOUR_MS });
  });
/** Presses a button without releasing it. */
const hold = (name: string) => (): void => {
  const button = findVisible(name);
  if (button) LayerManager.instance.stage.pointer.dispatchTo(button.node, PointerType.DOWN);
};
const PASSED_LEVELS = 30;
const PLAIN_TEXT = { chatType: 0, chatExt: '' };
const sendPrivateMessage = (msg: string) => (): void =>
  void friend.ask('GenChatSendPrivate', { friendUID: game.uid, msg, ...PLAIN_TEXT });
/** Prepared state, and actions with the number of seconds to watch afterwards. */
const EVENTS: [label: string, prepare: () => void, ...actions: [act: () => void, seconds: number][]][] = [
  ['the power increases and decreases', showLobby, [setCampLevel(60), 4], [setCampLevel(9), 4]],
  [
    'two notices arrive',
    showLobby,
    [
      () =>
        game.change((context) => {
          broadcastNotice(context, Notice.TOWER, 7);
          broadcastNotice(context, Notice.TREASURE);
        }),
      32,
    ],
  ],
  [
    'a new feature gets its button in the lobby',
    showLobby,
    [open('ModuleOpen', () => FeatureId.WeeklyTarget), 1],
    [clickVisible('btn_module'), 2],
  ],
  [
    'the button for gifts is held',
    () => {
      game.change(({ player }) => player.set(Guests.byId(3), { level: 1, exp: 0 }));
      open('BartenderUpgrade', () => 1)();
    },
    [hold('btn_send'), 1],
  ],
  [
    'a hero reaches the highest level of its stars',
    () => {
      setCampLevel(getLevelLimit() - 1)();
      openScreenVariant('HeroInfo');
    },
    [() => setCampLevel(getLevelLimit())(), 0],
  ],
  [
    'two features are unlocked at once',
    () => {
      showLobby();
      restartFeatures(7);
      client.showAnnouncements();
    },
    [
      () => {
        for (const level of [8, 9]) game.change(({ player }) => player.set(Level.lastWonLevel, level));
      },
      1,
    ],
    [clickVisible('btn_module'), 3],
    [clickVisible('btn_module'), 3],
  ],
  [
    'an offer ends',
    () => {
      game.change(({ player, now }) => {
        player.set(Level.lastWonLevel, 107);
        player.set(PopupOffers.byId(1), { packageId: 1, packageEndTime: now + 15 * SECOND_MS });
      });
      open('PushGift')();
    },
    [() => Clock.move(12 * SECOND_MS), 5],
  ],
  ['the outposts produce', open('Adventure'), [() => {}, 6], [open('Challenge'), 0]],
  ['a guest talks', open('Bartender'), [() => {}, 21]],
  [
    'stamina is restored',
    () => {
      game.change(({ player, now }) => {
        player.set(Items.byId(Item.stamina), 5);
        player.set(Stamina.recoverTime, now);
      });
      open('BuyStamina')();
    },
    [() => Clock.move(358 * SECOND_MS), 4],
  ],
  ['a research is complete', open('FurnaceBattle'), [() => Clock.move(3 * HOUR_MS), 3]],
  [
    'messages arrive in the chat',
    () => {
      // Others can only write to everybody after the first levels.
      game.game.runForPlayer(friend.uid, 'test', ({ player }) =>
        player.set(Level.lastWonLevel, PASSED_LEVELS),
      );
      // Earlier tests may have removed or blocked the friend.
      game.ask('FriendOperate', { userId: friend.uid, opType: FriendOp.remove });
      friend.ask('FriendOperate', { userId: game.uid, opType: FriendOp.apply });
      game.ask('HandleFriendApply', { batchFlag: 0, opFlag: 1, userId: friend.uid });
      open('Chat')();
    },
    [clickVisible('gp_channel/0'), 0],
    [() => void friend.ask('GenChatSendPublic', { channelType: 1, msg: '大家好', ...PLAIN_TEXT }), 1],
    [sendPrivateMessage('来吗？'), 1],
    [clickVisible('gp_channel/2'), 1],
    [sendPrivateMessage('走吧'), 1],
  ],
  ['a payment is complete', open('GiftRecharge'), [() => serviceOf('BillService').pay(10008), 1]],
  [
    'a gem gets another effect',
    open(
      'GemWash',
      () =>
        serviceOf('GemService').packageGems.find(({ quality, rerollError }) => quality > 5 && !rerollError)!
          .gId,
    ),
    [clickVisible('btn_wash'), 5],
  ],
  ['ten heroes are recruited', open('Lottery'), [clickVisible('btn_10'), 12]],
  ['ten treasures are drawn', open('LotteryTreasure'), [clickVisible('btn_10'), 8]],
  [
    'a costume is on sale at the weekend',
    () => {
      Clock.move(4 * DAY_MS);
      game.change(({ player }) => {
        for (const id of player.ids(Fashions)) player.set(Fashions.byId(id), null);
      });
    },
    [open('FashionBuy'), 2],
    [clickVisible('btn_buy'), 2],
  ],
  [
    'another offer begins',
    () => {
      setOffers(1, 2);
      open('PushGift', () => 2)();
    },
    [clickVisible('btn_left'), 0],
    [() => setOffers(3), 0],
  ],
];
it('events have the expected effects at the expected time', async () => {
  game.change((context) => {
    setUpCollector(context);
    for (const id of context.player.ids(PopupOffers)) context.player.set(PopupOffers.byId(id), null);
  });
  const log = EVENTS.flatMap(([label, prepare, ...actions]) => {
    modules.closeModuleAll();
    prepare();
    settle();
    // Otherwise additional steps in earlier tests would change the times.
    while ((EnterFrameDispatcher.instance.frameCount - firstFrame) % FRAMES_PER_SECOND > 0) client.frames(1);
    return [label, ...actions.flatMap(([act, seconds]) => [...findTimeline(act, seconds)])];
  });
  modules.closeModuleAll();
  await expect(`${log.join('\n')}\n`).toMatchFileSnapshot(fileOf('events'));
});

/** Returns the gems in the inventory, the worst ones first. */
const sortGems = () => [...serviceOf('GemService').packageGems].sort((a, b) => a.quality - b.quality);
/** Finds the worst gem whose comparison with the equipment has this result. */
const findGem = (result: number) => sortGems().find(({ compare }) => compare === result);
const openGem = (result: number): void => open('GemTips', () => ({ gem: findGem(result), type: 0 }))();
/** Inlays gems until all equipment is full. */
function fillSockets(): void {
  for (const gem of sortGems())
    if (gem.compare === GemComparison.EMPTY_SLOT) {
      game.ask('GemEquip', { gemId: gem.gId, opFlag: GemOperation.insert, exchangeGemId: 0 });
      client.frames(2);
    }
}
const MAX_ANNOUNCEMENTS = 10;
/** Closes all screens except the lobby, also those that open afterwards. */
function closeAnnouncements(): void {
  for (let i = 0; i < MAX_ANNOUNCEMENTS; i++) {
    modules.closeModuleAll();
    settle();
  }
}
/** Sets values of the player, and opens a screen variant. */
const openWith = (change: (context: TransactionContext) => void, screen: string) => (): void => {
  game.change(change);
  closeAnnouncements();
  openScreenVariant(screen);
};
const setAllTasks =
  (progress: number) =>
  ({ player }: TransactionContext): void => {
    for (const { id } of rowsOf('taskType')) player.set(TaskProgress.byId(id), progress);
  };
const WON_BATTLE = 7;
const REWARD_OF_BATTLE = '1:1:500';
/** States in which further steps are possible, by their label. */
const specialStates: Record<string, () => unknown> = {
  'a gem for an empty socket': () => openGem(GemComparison.EMPTY_SLOT),
  'a gem with another effect': () => {
    fillSockets();
    openGem(GemComparison.SLOTS_FULL);
  },
  'a better gem': () => openGem(GemComparison.BETTER),
  'an empty equipment slot': openWith(({ player }) => {
    const slot = player.get(EquipmentSlots.byId(1));
    player.set(Equipment.byId(slot.equipmentId), {
      ...player.get(Equipment.byId(slot.equipmentId))!,
      wearState: 0,
    });
    player.set(EquipmentSlots.byId(1), { ...slot, equipmentId: 0 });
  }, 'RoleEquip'),
  'the reward of a battle is doubled': openWith(({ player }) => {
    storeResult({ battleId: WON_BATTLE, modeType: ModeType.chapter, end: {} as BattleReport });
    player.state.battle = { id: WON_BATTLE, mode: 1, outcome: { rewards: REWARD_OF_BATTLE, winCamp: 1 } };
  }, 'BattleResult'),
  'all tactics are learnt': openWith(({ player }) => {
    for (const { id } of rowsOf('fightSkillBasicSetting'))
      player.set(Tactics.byId(id), { ...player.get(Tactics.byId(id)), level: 3, exp: 10_000 });
  }, 'HeroTactics'),
  'the tasks have just begun': openWith(setAllTasks(0), 'Task'),
  'all achievements are claimed': openWith(({ player }) => {
    const ids = rowsOf('achiveTaskSetting').map(({ id }) => id);
    player.set(ClaimedTasks.achievements(player.get(ClaimedTasks.lastAchievementListId)), ids);
  }, 'Task'),
  'the pass is complete': openWith(setAllTasks(1_000_000), 'PhysicalPermits'),
  'two packs for levels': openWith(({ player, now }) => {
    for (const id of [1, 2])
      player.set(LevelGifts.byId(id), { packageId: id, endTime: now + id * HOUR_MS, buyFlag: 0 });
  }, 'LevelGift'),
  'no ads and diamonds for research': openWith(({ player, now }) => {
    const { id } = rowsOf('forgeSetting').find(({ talentType }) => talentType === ResearchBranch.battle)!;
    player.set(Research.running(ResearchBranch.battle), id);
    player.set(Research.finishTime(ResearchBranch.battle), now + HOUR_MS);
    player.set(Research.watchedAdCount, FurnaceData.basicConfig.freeAdTimes);
    player.set(Money.byId(Currency.diamonds), 0);
  }, 'FurnaceBattle'),
  'a friend has removed the player': () => {
    openScreenVariant('Chat');
    friend.ask('FriendOperate', { userId: game.uid, opType: FriendOp.remove });
  },
  'no stamina': openWith(({ player }) => player.set(Items.byId(Item.stamina), 0), 'LevelSweep'),
};
const SPECIAL_SEQUENCES: typeof SEQUENCES = [
  ['Lobby'],
  ['ChapterReward', 'list_chapter/1/btn_goto'],
  ['a gem for an empty socket', 'btn_use'],
  ['a gem with another effect', 'btn_use', 'list_wear/0'],
  ['a better gem', 'btn_use'],
  ['an empty equipment slot', 'list_equip/0', 'list_tip/0/btn_use', 'btn_use'],
  ['the reward of a battle is doubled', 'btn_skill', 'list_skill/0/list/1', 'btn_doub'],
  ['the reward of a battle is doubled', 'late btn_doub'],
  ['all tactics are learnt', 'list_skill/0', 'btn_up', 'list_skill/0', 'btn_up', 'sp_skill0'],
  ['TacticsUpgrade', 'btn_up', 'sp_skill0'],
  ['the tasks have just begun', 'list_task/0/btn_go'],
  ['all achievements are claimed', 'btn_achievement', 'btn_daily'],
  ['the pass is complete', 'btn_onekey', 'btn_reset'],
  ['two packs for levels', 'btn_last', 'btn_next'],
  ['no stamina', 'btn_sweep'],
  ['BuyGoods', 'btn_close'],
  ['no ads and diamonds for research', 'btn_watchAd', 'btn_speedUp'],
  ['EquipRecycle', 'list_equip/0', 'list_equip/0', 'list_equip/8', 'btn_recycle'],
  ['RoleGem', 'btn_expand', 'list_type/2', 'btn_expand', 'gp_mask', 'btn_merge', 'btn_merge'],
  ['GemGoblet', 'btn_pay'],
  ['a friend has removed the player', 'gp_channel/2', 'gp_friendList/0', '=在吗', 'btn_send', 'btn_delMsg'],
];
it('special states allow further steps', async () => {
  Clock.move(START + 28 * DAY_MS - Clock.now());
  settle();
  game.change(setUpCollector);
  settle();
  await expect(runSequences(SPECIAL_SEQUENCES)).toMatchFileSnapshot(fileOf('special'));
});

it('shows all screens for a player who has reached all limits', async () => {
  game.change(setUpVeteran);
  settle();
  await expect(showAll()).toMatchFileSnapshot(fileOf('veteran'));
});

/** Taps at the limits of the last player. Most are refused. */
const LIMIT_SEQUENCES: typeof SEQUENCES = [
  ['Lobby'],
  ['BuyStamina', 'comp_ad', 'comp_price'],
  ['CastleUpgrade', 'btn_r'],
  ['FriendPhysical', 'btn_get'],
  ['GiftDaily', 'list/0/btn_ad'],
  ['AdventureBuildings', 'btn_oneKey', 'btn_upgrade'],
  ['MonthCard', 'comp_normal/btn_buy', 'comp_normal/btn_buy', 'comp_privilege/btn_buy'],
  ['PrivilegeCard', 'btn_buy'],
  ['BartenderUpgrade', 'btn_r', 'btn_l'],
  ['Handbook', 'btn_get', 'btn_get1'],
];
/** Taps of a player who has unlocked few features. */
const BEGINNER_SEQUENCES: typeof SEQUENCES = [
  ['Lobby'],
  ['Bartender', 'gp_list/3', 'btn_favorability', 'btn_send'],
  ['Adventure', 'comp_fmc/btn_entry', 'comp_zz/btn_entry'],
  ['AdventureBuildings', 'listHero/2'],
  ['Chat', 'gp_channel/1'],
  ['ChapterReward', 'btn_r'],
  ['Fashion', 'btn_used'],
];
it('limits and locked features refuse taps', async () => {
  const refused = runSequences(LIMIT_SEQUENCES);
  game.change(({ player }) => player.set(Level.lastWonLevel, 3));
  settle();
  await expect(`${refused}\n${runSequences(BEGINNER_SEQUENCES)}`).toMatchFileSnapshot(fileOf('refused'));
});

it('a question does what its buttons say', () => {
  loadPackages('res/login/uipkg.bin');
  const answers = (['btn_confirm', 'btn_cancel'] as const).map((name) => {
    const heard: string[] = [];
    const panel = new EuiSystemPanels().getCommonPanel(
      SystemPanels.CONFIRM_PANEL,
      () => heard.push('yes'),
      () => heard.push('no'),
      null,
      null,
    ) as SystemCommonPanel;
    panel.show('真的吗？');
    const button = panel[name]!;
    click(button);
    return [button.text, panel.txt_pmt!.text, ...heard];
  });
  expect(answers).toEqual([
    ['确定', '真的吗？', 'yes'],
    ['取消', '真的吗？', 'no'],
  ]);
});
