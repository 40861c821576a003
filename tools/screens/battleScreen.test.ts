// Compares battles with reviewed files. snapshots/NAME.txt shows the screens and effects of each step, and
// snapshots/NAMEField.txt summarises what was drawn on the battlefield. Uses the frozen battle rules of
// tools/battle/battleSummaries.test.ts with the current animations. After an intended change: npx vitest run
// tools/screens/battleScreen.test.ts -u, and review the difference.

import fs from 'node:fs';
import path from 'node:path';
import { ImageSource, Texture } from 'pixi.js';
import { expect, it, vi } from 'vitest';
import { Clock } from '../../server/clock';
import { protocol } from '../../server/net/requestHandler';
import { startClient } from '../../server/testing/client';
import { createTestGame } from '../../server/testing/game';
import {
  click,
  createDragActions,
  nameOf,
  openScreens,
  pathOf,
  visibleObjectsIn,
} from '../../server/testing/screens';
import { EnterFrameDispatcher } from '../../src/base/enterFrameDispatcher';
import { gunzipText } from '../../src/base/gzipUtils';
import { PointUtils } from '../../src/base/pointUtils';
import { createSeededRandom } from '../../src/base/randomUtil';
import type { BattleConfig } from '../../src/battle/define/battleConfig';
import { ENEMY_CAMP, PLAYER_CAMP } from '../../src/battle/define/camps';
import type { XY } from '../../src/battle/define/geometry/mathUtil';
import { SceneObjectType } from '../../src/battle/define/info/sceneObjectInfo';
import type { BattleSceneRole } from '../../src/battle/define/object/battleSceneRole';
import type { BattleSceneBullet } from '../../src/battle/define/object/sceneObjects';
import { createHouseRole, getBuildingStrength } from '../../src/battle/mode/playerRoles';
import { HOUSE } from '../../src/data/careers';
import type { Tables } from '../../src/data/rows';
import { Node } from '../../src/engine/display/node';
import { UIComponent } from '../../src/engine/ui/uiComponent';
import type { UIObject } from '../../src/engine/ui/uiObject';
import { decoders } from '../../src/framework/assets/readAsset';
import { NetManager } from '../../src/framework/net/netManager';
import { LayerManager } from '../../src/framework/panels/layerManager';
import { PanelManager } from '../../src/framework/panels/panelManager';
import { UIGridManager } from '../../src/framework/panels/uiGridManager';
import { MusicConst } from '../../src/framework/sounds/musicConst';
import { type AnimAvatar, AssetFactory } from '../../src/game/avatar/avatars';
import type { RoleAvatar } from '../../src/game/avatar/roleAvatar';
import { TextureText } from '../../src/game/battle/hud/textureText';
import { registerModeFactory } from '../../src/game/battle/modes';
import type { UIModel } from '../../src/game/battle/uiModel';
import { findNode } from '../../src/game/battle/viewPlugin';
import { closeTopmost } from '../../src/game/boot/backKey';
import { GameModuleMgr } from '../../src/game/registry/gameModuleMgr';
import { serviceOf } from '../../src/game/registry/serviceMgr';
import { BootTaskUtils } from '../../src/projectCore/config/bootTaskUtils';
import { ModuleEvent } from '../../src/projectCore/modules/baseModuleMgr';
import { ProtoCfgNetUtils } from '../../src/projectCore/net/protoCfgNetUtils';
import { type BattleContent, installBuiltContent } from '../battle/content';
import { installContent } from '../battle/install';
import { createLevelParam } from '../battle/simulatedPlayer';
import { smallLevels } from '../battle/testing/smallLevel';
import { createTowerParam } from '../battle/tower';
import { playerSetups } from './players';
import { DisplayRecorder } from './testing/displayRecorder';
import { characters, charactersIn, describeScreen, nameOfPicture } from './testing/screenText';

const CONTENT_FILE = path.resolve(import.meta.dirname, '../battle/testing/battleSummaries.data');
const FRAME_MS = 16;
const STEP_FRAMES = 10;
const MAX_CHARACTERS = 24;
/** Clip of new roles. */
const ARRIVAL = 'in';
const HEIGHT = 1136;
const TALL_HEIGHT = 1386;
/** Characters and effects that were created since the current battle began. */
const newAvatars: AnimAvatar[] = [];
/** Requests and changes of the music since the last log entry. */
const effects: string[] = [];
/** Functions that name the characters and numbers on the battlefield, by node. */
const names = new WeakMap<Node, () => string>();

const game = createTestGame();
game.change(playerSetups.endgame);
const client = startClient(game);
openScreens(game, { loadsFiles: true });
resizeStage(HEIGHT);
decoders.image = async () => new Texture({ source: new ImageSource({ width: 8, height: 8 }) });
vi.stubGlobal('fetch', async (file: string) => readFileResponse(file));
// Don't send requests, because the server knows nothing of this battle.
const requestNames = new Map(Object.entries(protocol).map(([name, { id }]) => [id, name]));
vi.spyOn(ProtoCfgNetUtils, 'send').mockImplementation((id) => {
  effects.push(`sends ${requestNames.get(id)}`);
});
vi.spyOn(MusicConst, 'playMusic').mockImplementation((name) => void effects.push(`music ${name}`));
vi.spyOn(MusicConst, 'fadeMusic').mockImplementation((volume) => void effects.push(`music at ${volume}`));
GameModuleMgr.me.on(ModuleEvent.OPEN, ({ data }) => void effects.push(`opens ${nameOf(data)}`));
const { tables } = installBuiltContent();
const frozen = JSON.parse(gunzipText(fs.readFileSync(CONTENT_FILE)));
const content: BattleContent = { tables: { ...tables, ...frozen.tables }, scripts: frozen.scripts };
installContent(content);
for (const kind of ['buildSpineBoneAvatarFromPath', 'buildMovieClipAvatarFromPath'] as const) {
  const buildAvatar = AssetFactory[kind] as (file: string, ...args: any[]) => any;
  vi.spyOn(AssetFactory, kind).mockImplementation((file: string, ...args: any[]) => {
    const avatar = buildAvatar(file, ...args);
    newAvatars.push(avatar);
    const node: Node = avatar.getContainer();
    names.set(node, () => {
      const { animName, loop } = avatar.getAnimator();
      return `${nameOfPicture(file)} ${animName}${loop ? '' : ' once'}`;
    });
    characters.set(node, () => {
      const { x, y } = node.localToGlobalEx(0, 0);
      const unit = node.localToGlobalEx(1, 0);
      const scale = Math.round(100 * Math.hypot(unit.x - x, unit.y - y));
      const size = scale === 100 ? '' : ` ${scale}%`;
      const { animName, time: clipTime, totalTime } = avatar.getAnimator() ?? {};
      // Arrivals continue while the battle is paused.
      const progress = animName === ARRIVAL ? ` ${Math.round((100 * clipTime) / totalTime)}% played` : '';
      return `${nameOfPicture(file)} ${animName}${progress} @${Math.round(x)},${Math.round(y)}${size}`;
    });
    return avatar;
  });
}
const updateText = TextureText.prototype.updateText;
vi.spyOn(TextureText.prototype, 'updateText').mockImplementation(function (this: TextureText, ...args) {
  names.set(this, () => `number ${args[1].prefix}`);
  updateText.apply(this, args);
});
registerModeFactory();
// Adds the listener that it keeps, so that all battles end with the same number.
UIGridManager.instance.addGridObject(new Node(), 1);
await new Promise<unknown>((resolve) =>
  BootTaskUtils.loadCachedData('res/battle/avatars.data', resolve, true),
);

/** A response without streams, whose timing would depend on the load of the machine. */
function readFileResponse(file: string) {
  const parts = [new Uint8Array(fs.readFileSync(file))];
  const read = async () => ({ done: parts.length === 0, value: parts.shift() });
  return { ok: true, status: 200, body: { getReader: () => ({ read }) } };
}

/** Advances the time, and lets files load. */
async function pass(ms: number): Promise<void> {
  for (let elapsed = 0; elapsed < ms; elapsed += STEP_FRAMES * FRAME_MS) {
    await new Promise(setImmediate);
    Clock.move(STEP_FRAMES * FRAME_MS);
    vi.advanceTimersByTime(STEP_FRAMES * FRAME_MS);
    client.frames(STEP_FRAMES);
  }
}

function resizeStage(height: number): void {
  const { stage } = LayerManager.instance;
  Object.assign(stage, { width: 640, height });
  stage.fire('resize');
}

/** Listeners that remain after a battle. The first battle adds some that stay. */
let expectedListenerCount: number | null = null;
/** Counts the listeners on objects that outlive battles. */
function countListeners(): number {
  const dispatchers = [
    LayerManager.instance.stage,
    NetManager.instance,
    PanelManager.instance,
    serviceOf('BattleEventService'),
  ];
  const listenerLists = dispatchers.flatMap((each) => [...(each['_handlers']?.values() ?? [])]);
  const frameListenerCount = EnterFrameDispatcher.instance['_registrations'].size;
  return listenerLists.reduce((sum, { count }) => sum + count, frameListenerCount);
}

/** Presses the back button of the device, on a page without HTML dialogs. */
function pressBack(): void {
  Object.assign(globalThis, { document: { querySelector: () => null, querySelectorAll: () => [] } });
  closeTopmost();
  delete (globalThis as { document?: unknown }).document;
}

/** Yields the battle screen and the panels above it. */
function* screensIn(node: Node): Generator<UIComponent> {
  for (const child of node.children) {
    if (child.owner instanceof UIComponent) yield child.owner;
    else if (!child.owner) yield* screensIn(child);
  }
}

/** Describes a component of the battle screen. Adds the positions of notices, which depend on the window's size. */
function describeView(view: UIComponent, ui: UIModel): string[] {
  const [screenTitle, ...lines] = describeScreen(view);
  const title = screenTitle?.replace('screen', nameOfPicture(view.resourceURL));
  const isNotice = ['aboveScene', 'sceneUI'].some((layer) => ui.getLayer(layer) === view.node.parent);
  const { x, y } = view.node.localToGlobalEx(0, 0);
  const position = isNotice && (x || y) ? `@${Math.round(x)},${Math.round(y)} ` : '';
  return title ? [`${position}${title}`, ...lines] : [];
}

/** Names of cards and buttons in an offer start with this. */
const OFFER = 'comp_roguelike/';
const CARD = `${OFFER}list_card/1`;
/**
 * Actions of the player, one every two seconds. "a>b" drags a to b, "back" is the back button of the device, "resize"
 * makes the window taller, "verdict" is the server's, and other names are clicked. If cards are offered, one of them is
 * clicked first, unless the next action belongs to the offer.
 */
const ACTIONS = [
  ...['', '', 'btn_pause', 'btn_goOn', 'btn_helper', 'btn_tab1', 'btn_tab2', 'btn_tab0', 'btn_close'],
  ...['btn_speed', 'btn_helper', 'back', 'back', 'back'],
  ...['', '', 'list_skill/0>btn_speed', 'list_skill/0>bar_rogueTime', 'list_card/2>list_card/0', '', ''],
  ...['btn_pause', 'btn_quit', ''],
];
function describeAction(action: string): string {
  if (action === 'resize') return 'window resize';
  return action.includes('>') ? `drags ${action}` : `presses ${action}`;
}

/** Result of the last battle, with the inputs of the player. */
let lastEnd: object | null = null;

/**
 * Plays a battle with `actions`, and compares what it shows with `snapshots/NAME.txt` and `snapshots/NAMEField.txt`. With
 * `replayedEnd`, it is a replay of this result.
 */
async function checkBattle(
  name: string,
  param: BattleConfig,
  allActions: string[],
  replayedEnd?: object | null,
): Promise<void> {
  const actions = [...allActions];
  const log: string[] = [];
  const random = createSeededRandom(1);
  vi.spyOn(Math, 'random').mockImplementation(() => random.nextFloat());
  const events = serviceOf('BattleEventService');
  newAvatars.length = effects.length = client.toasts.length = 0;
  if (replayedEnd) events.localReplay(JSON.stringify(param), JSON.stringify(replayedEnd));
  else events.enterBattle(JSON.stringify(param));
  await pass(500);
  const scene = events.getCurBattleScene()!;
  const ui = scene.battleModel.getModel('uiModel') as UIModel;
  const recorder = new DisplayRecorder(ui.getRootUI(), (node) => names.get(node)?.());
  ui.dispatcher.on('CE_viewTickEvent', recorder.onViewTick, recorder);
  let lastLines: string[] = [];
  /** Returns the lines that the battle screen didn't show at the last call. */
  const takeNewLines = (): string[] => {
    const knownLines = lastLines;
    lastLines = [...screensIn(ui.getRootUI())].flatMap((view) => describeView(view, ui));
    return lastLines.filter((line) => !knownLines.includes(line));
  };
  const act = (action: string, find: (name: string) => UIObject): void => {
    if (action === 'back') {
      pressBack();
    } else if (action === 'resize') {
      resizeStage(TALL_HEIGHT);
    } else if (action === 'verdict') {
      const { battleId } = param;
      events['_battleEndMap'].get(battleId)!({ battleId, result: 0, winCamp: PLAYER_CAMP, rewards: '' });
    } else if (action.includes('>')) {
      const [source, target] = action.split('>').map(find);
      const [down, move, release] = createDragActions(source, target);
      down();
      log.push(...takeNewLines());
      move();
      log.push(...takeNewLines());
      release();
    } else {
      click(find(action));
    }
  };
  for (let second = 2; actions.length > 0; second += 2) {
    const panels = PanelManager.instance.panels.map(({ container }) => container);
    const objects = [ui.getRootUI(), ...panels]
      .flatMap((root) => [...screensIn(root)])
      .reverse()
      .flatMap((each) => visibleObjectsIn(each));
    const find = (name: string) => objects.find((each) => pathOf(each).endsWith(`/${name}`));
    const mustPickCard = find(CARD) && !actions[0].startsWith(OFFER);
    const action = mustPickCard ? CARD : actions.shift()!;
    if (action) {
      log.push(describeAction(action));
      act(action, (name) => find(name)!);
    }
    await pass(2000);
    log.push(`# ${second} s`, ...takeNewLines());
    const fieldCharacters = [...charactersIn(ui.getRootUI())];
    if (second % 10 === 0) log.push(...fieldCharacters.slice(0, MAX_CHARACTERS));
    else log.push(...fieldCharacters.filter((character) => character.includes(` ${ARRIVAL} `)));
    const sounds = vi
      .mocked(MusicConst.playSound)
      .mock.calls.splice(0)
      .map(([file]) => nameOfPicture(file));
    if (sounds.length > 0) log.push(`sounds ${[...new Set(sounds)].join(' ')}`);
    log.push(...new Set(effects.splice(0)), ...client.toasts.splice(0).map((toast) => `says ${toast}`));
  }
  lastEnd = scene.battleEndParam;
  scene.leaveBattle();
  resizeStage(HEIGHT);
  // The characters of the lobby are on the stage again.
  const undisposed = newAvatars.filter((avatar) => !avatar.hasDisposed() && !avatar.getContainer().stage);
  expect(undisposed.map((avatar) => names.get(avatar.getContainer())!())).toEqual([]);
  const fileOf = (suffix: string): string => path.join(import.meta.dirname, `snapshots/${name}${suffix}.txt`);
  await expect(`${recorder}\n`).toMatchFileSnapshot(fileOf('Field'));
  await expect(`${log.join('\n')}\n`).toMatchFileSnapshot(fileOf(''));
  // The lobby may have opened panels after the battle.
  PanelManager.instance.removeAll();
  const listenerCount = countListeners();
  expectedListenerCount ??= listenerCount;
  expect(listenerCount).toBe(expectedListenerCount);
}
const TEAM = { heroes: [101, 202, 303, 404, 505], level: 14, star: 16 };

// The order of the battles matters, because the first one has to load the files.
it('a battle shows the expected screens and characters, and plays the expected sounds', () =>
  checkBattle('battle', createLevelParam(TEAM, { level: 4, seed: 1 }), ACTIONS));

it('a tower battle offers the card for higher speeds, and waits for the answer', () => {
  const param = createTowerParam(
    { heroes: [103, 204, 301, 405, 502], level: 20, star: 16 },
    { floor: 7, clearedFloors: 3, seed: 3 },
  );
  param.modeData!.maxSpeedRatio = 1;
  const actions = [
    '',
    'btn_speed',
    'back',
    'btn_pause',
    'btn_goOn',
    'btn_helper',
    'btn_tab2',
    'btn_help',
    'back',
    'btn_close',
  ];
  return checkBattle('tower', param, actions);
});

it('the first level explains its rules, announces the boss, rewards his defeat and ends in victory', async () => {
  const { chapterSetting } = content.tables;
  // The boss appears after 16 s. The enemy's house survives him.
  const shortLevel = {
    ...smallLevels,
    chapterSetting,
    battlePtSetting: [0, 8, 16, 24].map((needBattlePt, i) => ({ id: i + 1, needBattlePt })),
    monsterBornTypeSetting: ['0:4:4:0', '0:2:2:1', '0:2:2:0', '0'].map((monsterType, i) => ({
      id: i + 1,
      monsterType,
    })),
    chapterDungeonSetting: smallLevels.chapterDungeonSetting.map((row) =>
      'bornType' in row && row.bornType === 1 ? { ...row, hpParm: 5 } : row,
    ),
  };
  installContent({ tables: { ...content.tables, ...shortLevel } as Tables, scripts: content.scripts });
  const refreshes = [`${OFFER}btn_refresh`, `${OFFER}btn_ad`];
  const actions = [...refreshes, '', '', 'list_skill/0', 'resize', '', '', '', 'verdict', 'btn_yes'];
  const param = createLevelParam(TEAM, { level: 1, seed: 1, tactics: [9002] });
  await checkBattle('victory', param, actions);
  // A replay repeats the inputs of the player, and ends without a verdict.
  await checkBattle('replay', param, Array(8).fill(''), lastEnd);
});

it('enemies hit the house, and its fall ends the battle in defeat', () => {
  const param = createLevelParam({ heroes: [101], level: 1, star: 1 }, { level: 1, seed: 1 });
  const camp = param.campInfo[PLAYER_CAMP];
  delete camp.rogueEventList;
  const strength = { ...getBuildingStrength(HOUSE, 1), hp: 3000 };
  camp.roleInfoList![1] = createHouseRole(strength, PLAYER_CAMP, 2);
  return checkBattle('defeat', param, ['', '', '', '', '', '', '', '', 'verdict', 'btn_yes']);
});

it('cards and dice of the last tick of a battle disappear', async () => {
  const events = serviceOf('BattleEventService');
  events.enterBattle(JSON.stringify(createLevelParam(TEAM, { level: 1, seed: 1 })));
  await pass(2000);
  const scene = events.getCurBattleScene()!;
  const ui = scene.battleModel.getModel('uiModel') as UIModel;
  const findShown = (): string[] => {
    const paths = visibleObjectsIn(ui.getBattleUI()!).map(pathOf);
    return [CARD, 'comp_dice'].filter((name) => paths.some((path) => path.endsWith(`/${name}`)));
  };
  expect(findShown()).toEqual([CARD]);
  scene.dispatcher.fire('BattleRogueEvent_play_rogue_num', 2);
  scene.dispatcher.fire('BRE_notifyBattleEnd', { endNow: true, result: 2 });
  expect(findShown()).toEqual([]);
  // The dice would appear after the death of the boss.
  await pass(1000);
  expect(findShown()).toEqual([]);
  scene.leaveBattle();
  PanelManager.instance.removeAll();
});

const BURNING_OIL = 9003;
/** Starts a battle in which most of the 45 enemies share a position at the gate. */
async function enterSiege() {
  installContent(content);
  const param = createLevelParam(
    { heroes: [101], level: 1, star: 1 },
    { level: 48, seed: 1, tactics: [BURNING_OIL] },
  );
  const camp = param.campInfo[PLAYER_CAMP];
  delete camp.rogueEventList;
  camp.roleInfoList![1] = createHouseRole({ ...getBuildingStrength(HOUSE, 1), hp: 1e9 }, PLAYER_CAMP, 2);
  const events = serviceOf('BattleEventService');
  events.enterBattle(JSON.stringify(param));
  await pass(32_000);
  const scene = events.getCurBattleScene()!;
  const ui = scene.battleModel.getModel('uiModel') as UIModel;
  const roles = scene.battleModel.getModel('roleModel')!;
  return { scene, ui, roles };
}

it('in a crowd, a tactic hits the enemy on whom it is dropped, and its effects appear there', async () => {
  const { scene, ui, roles } = await enterSiege();
  const getDistanceAbove = (role: BattleSceneRole): number =>
    ui.toDisplayY(role.getInfo().getPosition().y) - findNode(role)!.y;
  const target = roles
    .aliveRolesOfCamp(ENEMY_CAMP)
    .reduce((a, b) => (getDistanceAbove(b) > getDistanceAbove(a) ? b : a));
  expect(getDistanceAbove(target)).toBeGreaterThan(100);
  const hitRoles = new Set<BattleSceneRole>();
  scene.dispatcher.on('RE_roleDamage', ({ data }) => {
    if (data.sourceRole?.getInfo().isLeader) hitRoles.add(data.targetRole);
  });

  const button = visibleObjectsIn(ui.getBattleUI()!).find(({ name }) => name === 'btn_skill')!;
  const [press] = createDragActions(button, button);
  const { pointer } = LayerManager.instance.stage;
  let aimedPosition: XY | undefined;
  scene.dispatcher.on('BUCE_tryTriggerBtn', ({ data }) => {
    const skillModel = scene.battleModel.getModel('skillModel')!;
    aimedPosition = skillModel.readSkillUseParamData(String(data.btnParam)).param.pos;
  });
  /** Drops the tactic on a character, at a distance from his centre, and returns this position. */
  const dropOn = (role: BattleSceneRole, distance = 0): XY => {
    const box = (role.getAvatarProxy() as RoleAvatar).stageBox!;
    const point = { x: box.x + box.width / 2, y: box.y + box.height / 2 + distance };
    press();
    pointer.move(point.x, point.y);
    pointer.release(point.x, point.y);
    return point;
  };
  const enemies = roles.aliveRolesOfCamp(ENEMY_CAMP).filter((role) => !role.getInfo().isHouse);
  const isCovered = (role: BattleSceneRole, { x, y }: XY): boolean =>
    enemies.some((other) => {
      const box = (other.getAvatarProxy() as RoleAvatar).stageBox!;
      const isInBox = x > box.x && x < box.x + box.width && y > box.y && y < box.y + box.height;
      return isInBox && findNode(other)!.zIndex > findNode(role)!.zIndex;
    });
  // No time passes, so that only the last drop takes effect.
  for (const enemy of enemies) {
    for (const distance of [-20, 0, 20]) {
      if (isCovered(enemy, dropOn(enemy, distance))) continue;
      expect(PointUtils.distance(aimedPosition!, enemy.getInfo().getPosition())).toBeLessThan(2);
    }
  }
  newAvatars.length = 0;
  const { x, y } = dropOn(target);
  /** Distance between each effect and the pointer, by name. */
  const effectDistances = new Map<string, number>();
  for (let step = 0; step < 6; step++) {
    await pass(STEP_FRAMES * FRAME_MS);
    for (const avatar of newAvatars.filter((each) => !each.hasDisposed())) {
      const node: Node = avatar.getContainer();
      const position = node.localToGlobalEx(0, 0);
      effectDistances.set(names.get(node)!(), Math.hypot(position.x - x, position.y - y));
    }
  }
  expect(hitRoles).toContain(target);
  // Tactics shake the battlefield by some pixels.
  for (const effect of ['tactics oil once', 'snare fire'])
    expect(effectDistances.get(effect), effect).toBeLessThan(10);
  scene.leaveBattle();
  PanelManager.instance.removeAll();
});

it('in a crowd, bullets fly from their archers to their targets', async () => {
  const { scene, roles } = await enterSiege();
  const items = scene.battleModel.getModel('itemModel')!;
  /** Distance between each enemy bullet and its archer when it appears. */
  const startDistances = new Map<BattleSceneBullet, number>();
  /** Images of the player's bullets and of their targets. */
  const targets = new Map<Node, Node>();
  /** Distance between both when the bullet was last drawn. */
  const endDistances = new Map<Node, number>();
  /** Last positions of the player's bullets. */
  const positions = new Map<Node, XY>();
  let backwardFlights = 0;
  scene.dispatcher.on('CE_viewTickEvent', () => {
    for (const bullet of items.getItemByType<BattleSceneBullet>(SceneObjectType.bullet) ?? []) {
      const { campId, ownerId, atkTargetId } = bullet.getInfo();
      const node = findNode(bullet)!;
      const archer = findNode(roles.getAliveRoleById(ownerId));
      const target = findNode(roles.getAliveRoleById(atkTargetId));
      if (campId === PLAYER_CAMP && target) targets.set(node, target);
      if (campId === ENEMY_CAMP && archer && !startDistances.has(bullet))
        startDistances.set(bullet, PointUtils.distance(node, archer));
    }
    for (const [node, target] of targets) {
      if (node.destroyed) continue;
      if (!target.destroyed) endDistances.set(node, PointUtils.distance(node, target));
      const { x, y } = positions.get(node) ?? node;
      const direction = (node.rotation * Math.PI) / 180;
      // Positions are rounded to pixels.
      if ((node.x - x) * Math.cos(direction) + (node.y - y) * Math.sin(direction) < -2) backwardFlights++;
      positions.set(node, { x: node.x, y: node.y });
    }
  });
  await pass(3000);
  expect(startDistances.size).toBeGreaterThan(0);
  // They have already flown for one tick.
  expect(Math.max(...startDistances.values())).toBeLessThan(30);
  expect(endDistances.size).toBeGreaterThan(0);
  expect(Math.max(...endDistances.values())).toBeLessThan(50);
  expect(backwardFlights).toBe(0);
  scene.leaveBattle();
});
