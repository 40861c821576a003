import { beforeEach, expect, it, vi } from 'vitest';
import { BattleDispatcher } from '../../battle/core/scene/battleDispatcher';
import { ENEMY_CAMP, PLAYER_CAMP } from '../../battle/define/camps';
import { FeatureId } from '../../data/features';
import type { TutorialStepRow, TutorialStepType } from '../../data/rows';
import { TaskProgress } from '../../data/storedValues';
import { TaskType } from '../../data/taskTypes';
import { Node } from '../../engine/display/node';
import { PointerType } from '../../engine/display/pointer';
import { UIFactory } from '../../engine/ui/uiFactory';
import { UIList } from '../../engine/ui/uiList';
import { UIObject } from '../../engine/ui/uiObject';
import { UIPackage } from '../../engine/ui/uiPackage';
import { NetManager } from '../../framework/net/netManager';
import { LayerManager } from '../../framework/panels/layerManager';
import { SystemCommonPanel } from '../../login/panels/systemPanels';
import { GameModuleMgr } from '../registry/gameModuleMgr';
import { serviceOf } from '../registry/serviceMgr';
import type { BattleStage } from '../services/battle/battleEventService';
import { RewardState } from '../services/battle/levelService';
import { GuideService } from '../services/player/guideService';
import { ServiceKit } from '../services/testing/serviceKit';
import { GuideMgr } from './guideMgr';
import type { OverlayContent } from './overlay';
import { BattleStep } from './steps';

let shown: OverlayContent | null = null;
vi.mock('./overlay', () => ({
  TutorialOverlay: class {
    show(presentation: OverlayContent): void {
      shown = presentation;
    }
    hide(): void {
      shown = null;
    }
    layout(): void {}
    handleTap = () => true;
  },
}));

const heroes: (object | null)[] = [];
/** Creates a role that is drawn in a square on the stage. */
const createRole = (x: number, y: number, size: number, isHouse = false) => ({
  getInfo: () => ({ isHouse }),
  getAvatarProxy: () => ({ stageBox: { x, y, width: size, height: size } }),
});
/** Living roles by camp. The house is the first one. */
const roles: Record<number, ReturnType<typeof createRole>[]> = {};
const visibleObject = { isDisposed: false, displayObject: { stage: {}, visible: true } };
const ui = {
  ...visibleObject,
  comp_roguelike: visibleObject,
  comp_titleCopy: { height: 50, localToGlobal: (x: number, y: number) => ({ x, y }) },
  cntlr: { aimedSkillIndex: 0 },
  cntlr_showCard: { selectedState: 'heroes' },
  list_skill: visibleObject,
};
const battle = () => {
  const models: Record<string, object> = {
    uiModel: { getBattleUI: () => ui },
    clockModel: { guidePause() {}, guideResume() {}, isPausedBy: (name: string) => name === pausingPanel },
    heroModel: { getAwakeCampHeros: () => heroes },
    roleModel: {
      getHouse: (camp: number) => roles[camp][0],
      aliveRolesOfCamp: (camp: number) => roles[camp],
    },
  };
  return { battleModel: { getModel: (name: string) => models[name] }, dispatcher: new BattleDispatcher() };
};
let scene: ReturnType<typeof battle> | null = null;
let pausingPanel = '';
let stage: BattleStage = 'none';
const startBattle = vi.fn(() => {
  stage = 'requested';
});
const battles = {
  getBattleScene: () => scene,
  get stage() {
    return stage;
  },
};
let hasLogin = true;
vi.spyOn(NetManager.instance, 'hasLogin', 'get').mockImplementation(() => hasLogin);

/** Rows of the tables: a group, and a step in a battle. */
const GROUP = { id: 101, type: 1, restartID: 101, completeID: 10199, nextGroup: 0, isJump: 0 };
const STEP = { group: 101, scene: 1, param: '', paramtarget: '', type: 0, startEvent: '', endEvent: '' };

/** Starts the tutorial with one group of these steps. */
function startTutorial(...steps: Partial<TutorialStepRow>[]): void {
  const kit = new ServiceKit({
    guidegroupSetting: [GROUP],
    guideSetting: steps.map((row, step) => ({ ...STEP, id: 10100 + step, step, ...row }) as TutorialStepRow),
  });
  kit.fakeService(FeatureId.BattleEvent, battles);
  kit.fakeService(FeatureId.Challenge, { startBattle });
  kit.start(new GuideService());
  GuideMgr.me.startup();
  GuideMgr.me.guideGroup(101);
  updateTutorial();
}
/** Runs the tutorial for a moment, and returns the text that it shows. */
const updateTutorial = (): string => {
  for (let i = 0; i < 3; i++) GuideMgr.me.onEnterFrame();
  return shown?.row.dialogue ?? '';
};
const tap = () => LayerManager.instance.stage.dispatchEventWith(PointerType.DOWN, { stageX: 1, stageY: 1 });

beforeEach(() => {
  LayerManager.instance.initLayerManager(['popup', 'popupcustom', 'newbie'], 1.775, 2.3);
  shown = scene = null;
  hasLogin = true;
  stage = 'none';
  heroes.length = 0;
});

it('a player who leaves the first battle starts the next one himself, and is guided through it again', () => {
  startTutorial({ stepType: 'firstBattle', scene: 0 }, { dialogue: '选英雄' }, { dialogue: '守住家园' });
  scene = battle();
  expect(updateTutorial()).toBe('选英雄');
  tap();
  expect(updateTutorial()).toBe('守住家园');
  scene = null;
  expect([updateTutorial(), startBattle.mock.calls.length]).toEqual(['', 1]);
  scene = battle();
  expect(updateTutorial()).toBe('选英雄');
});

it('the first battle waits for the connection', () => {
  hasLogin = false;
  startBattle.mockClear();
  startTutorial({ stepType: 'firstBattle', scene: 0 }, { dialogue: '选英雄' });
  expect(startBattle).not.toBeCalled();
  hasLogin = true;
  updateTutorial();
  expect(startBattle).toBeCalledTimes(1);
});

it('steps that the player has already done are skipped, even if he did them while the tutorial was hidden', () => {
  scene = battle();
  startTutorial(
    { stepType: 'firstBattle', scene: 0 },
    { stepType: 'pickCard', dialogue: '选英雄' },
    { stepType: 'swapHeroes', dialogue: '换一条路' },
    { dialogue: '守住家园' },
  );
  expect(shown?.row.dialogue).toBe('选英雄');
  heroes.splice(0, 9, null, {});
  expect(updateTutorial()).toBe('换一条路');
  hasLogin = false;
  expect(updateTutorial()).toBe('');
  scene.dispatcher.fire('BattleHeroEvent_refresh_hero');
  hasLogin = true;
  expect(updateTutorial()).toBe('守住家园');
});

it('a first battle that was resumed and then cancelled is replaced by another one', () => {
  startBattle.mockClear();
  stage = 'requested';
  startTutorial({ stepType: 'firstBattle', scene: 0 }, { dialogue: '选英雄' });
  expect(startBattle).not.toBeCalled();
  stage = 'none';
  updateTutorial();
  expect(startBattle).toBeCalledTimes(1);
});

it('new players see the title until their first battle is shown or refused', () => {
  const reveal = vi.fn();
  GuideMgr.me.onFirstBattleShown(reveal);
  startTutorial({ stepType: 'firstBattle', scene: 0 }, { dialogue: '选英雄' });
  expect(reveal).not.toBeCalled();
  stage = 'none';
  startBattle.mockImplementationOnce(() => {});
  startTutorial({ stepType: 'firstBattle', scene: 0 }, { dialogue: '选英雄' });
  expect(reveal).toBeCalledTimes(1);
});

it('a first battle with a pending result is not repeated, and does not delay the title', () => {
  startBattle.mockClear();
  stage = 'over';
  startTutorial({ stepType: 'firstBattle', scene: 0 }, { dialogue: '选英雄' });
  expect([GuideMgr.me.startsInBattle, startBattle.mock.calls.length]).toEqual([false, 0]);
});

it('the pages of a story follow each other without a gap', () => {
  scene = battle();
  startTutorial(
    { stepType: 'firstBattle', scene: 0 },
    { dialogue: '很久以前', guideType: 5 },
    { dialogue: '暗影来了', guideType: 5 },
  );
  tap();
  expect(shown?.row.dialogue).toBe('暗影来了');
});

it('a registered class replaces that of the table, and an event can start any step', () => {
  scene = battle();
  startTutorial({ stepType: 'firstBattle', scene: 0 }, { dialogue: '选英雄' }, { dialogue: '守住家园' });
  const { me } = GuideMgr;
  const Hint = class extends BattleStep {};
  me.registerStep(101, 2, Hint);
  expect([me.getStep(101, 2) instanceof Hint, me.getStep(101, 3), me.isGuideIng()]).toEqual([
    true,
    null,
    true,
  ]);
  serviceOf('GuideService').fire('GUIDE_GOTO_STEP', { group: 101, step: 2 });
  expect(updateTutorial()).toBe('守住家园');
});

it('steps of a battle wait until dialogs above it are closed', () => {
  scene = battle();
  const dialog = new Node();
  LayerManager.instance.get2dLayerByType('popup').addChild(dialog);
  startTutorial({ stepType: 'firstBattle', scene: 0 }, { dialogue: '选英雄' });
  expect(updateTutorial()).toBe('');
  dialog.removeFromParent();
  pausingPanel = 'pause';
  expect(updateTutorial()).toBe('');
  pausingPanel = '';
  expect(updateTutorial()).toBe('选英雄');
});

it('a step can point at the button of a confirm dialog', () => {
  const items = ['ConfirmMain', 'button'].map((name) => ({
    type: 'component',
    id: name,
    name,
    size: [9, 9],
    children: [],
  }));
  UIPackage.addPackage({ id: 'Confirm', name: 'Confirm', atlases: [], items } as never);
  const [ui, button] = items.map(({ name }) => UIFactory.createObject('Confirm', name)!);
  ui.addChild(Object.assign(button, { name: 'btn_confirm' }));
  const confirm = vi.fn();
  scene = battle();
  startTutorial(
    { stepType: 'firstBattle', scene: 0 },
    { dialogue: '确定吧', scene: 0, funcId: 9999 as never },
  );
  expect(shown).toBe(null);
  new SystemCommonPanel(ui, confirm, null, null).show('');
  expect([updateTutorial(), shown?.target]).toEqual(['确定吧', button]);
  shown!.onPress({ x: 1, y: 1 });
  expect(confirm).toHaveBeenCalledOnce();
});

it('a new group interrupts a reminder', () => {
  scene = battle();
  let won = false;
  const kit = new ServiceKit({
    guidegroupSetting: [
      { ...GROUP, condition: '1:2' },
      { ...GROUP, id: 201, type: 2, condition: '', cd: -1 },
    ],
    guideSetting: [
      { ...STEP, id: 10199, step: 0, dialogue: '城堡开放了' },
      { ...STEP, group: 201, id: 20100, step: 0, dialogue: '出征吧' },
    ] as TutorialStepRow[],
  });
  kit.fakeService(FeatureId.BattleEvent, battles);
  kit.fakeService(FeatureId.ModuleOpen, { checkCondEnough: () => won });
  kit.start(new GuideService());
  GuideMgr.me.startup();
  expect(updateTutorial()).toBe('出征吧');
  won = true;
  expect(updateTutorial()).toBe('城堡开放了');
});

it('steps are skipped if the player has already done what they lead to', () => {
  scene = battle();
  const getTextFor = (stepType: TutorialStepType, recruited: number, chests: number[] = []): string => {
    const kit = new ServiceKit(
      {
        guidegroupSetting: [GROUP],
        guideSetting: [
          { ...STEP, id: 10100, stepType, step: 0, scene: 0, dialogue: '快来这里' },
          { ...STEP, id: 10101, step: 1, dialogue: '伙伴要上阵' },
        ] as TutorialStepRow[],
      },
      { [TaskProgress.type]: { [TaskType.recruit]: recruited } },
    );
    kit.fakeService(FeatureId.BattleEvent, battles);
    kit.fakeService(FeatureId.Level, { getCurrLevel: () => 1, getLevelRewardStatus: () => chests });
    kit.start(new GuideService());
    GuideMgr.me.startup();
    GuideMgr.me.guideGroup(101);
    return updateTutorial();
  };
  const { unreached, claimable, claimed } = RewardState;
  expect([getTextFor('recruit', 0), getTextFor('recruit', 1)]).toEqual(['', '伙伴要上阵']);
  expect(getTextFor('chest', 0, [claimed, claimable, unreached])).toBe('');
  expect(getTextFor('chest', 0, [claimed, unreached, unreached])).toBe('伙伴要上阵');
});

it('a player who closes the dialog of a step is led there again, but only twice', () => {
  const log = vi.spyOn(console, 'log');
  const isOpen = vi.spyOn(GameModuleMgr.me, 'isOpen').mockReturnValue(true);
  const countStarts = (): number => log.mock.calls.filter(([line]) => /执行引导,101,0/.test(line)).length;
  startTutorial({ stepType: 'recruit', scene: 0 }, { stepType: 'recruit', scene: 0 });
  const reachSecondStep = (): void => {
    serviceOf('GuideService').fire('GUIDE_GOTO_STEP', { group: 101, step: 1 });
    for (let i = 0; i < 5; i++) updateTutorial();
  };
  reachSecondStep();
  expect(countStarts()).toBe(1);
  isOpen.mockReturnValue(false);
  reachSecondStep();
  expect(countStarts()).toBe(2);
  for (const _again of [1, 2]) reachSecondStep();
  expect([countStarts(), serviceOf('GuideService').getGuideStep(101)]).toEqual([3, 999]);
  for (const spy of [log, isOpen]) spy.mockRestore();
});

it('a player without a tactic skips its step once the tower opens', () => {
  const kit = new ServiceKit({
    guidegroupSetting: [GROUP],
    guideSetting: [
      { ...STEP, id: 10100, step: 0 },
      { ...STEP, id: 10101, stepType: 'tactic', step: 1 },
      { ...STEP, id: 10102, step: 2 },
    ] as TutorialStepRow[],
  });
  let isOpen = false;
  kit.fakeService(FeatureId.BattleEvent, battles);
  kit.fakeService(FeatureId.ModuleOpen, { tryModuleOpen: () => isOpen });
  const guide = kit.start(new GuideService());
  expect(guide.getGuideStep(101)).toBe(-1);
  GuideMgr.me.startup();
  guide.fire('GUIDE_GOTO_STEP', { group: 101, step: 1 });
  updateTutorial();
  expect(guide.getGuideStep(101)).toBe(0);
  isOpen = true;
  updateTutorial();
  expect(guide.getGuideStep(101)).toBe(1);
});

it('steps in battles highlight the houses, and the largest group of enemies for the first tactic', () => {
  roles[ENEMY_CAMP] = [createRole(100, 40, 90, /* isHouse */ true), createRole(120, 60, 20)];
  roles[PLAYER_CAMP] = [createRole(100, 900, 90, /* isHouse */ true), createRole(120, 110, 20)];
  scene = battle();
  startTutorial({ stepType: 'enemyHouse' });
  expect(shown?.area).toEqual({ x: 92, y: 50, width: 106, height: 88 });
  startTutorial({ stepType: 'ownHouse' });
  expect(shown?.area).toEqual({ x: 92, y: 892, width: 106, height: 106 });
  roles[ENEMY_CAMP].push(createRole(120, 80, 20), createRole(300, 400, 20), createRole(360, 400, 20));
  startTutorial({ stepType: 'tactic' });
  expect(shown).toBe(null);
  roles[ENEMY_CAMP].push(createRole(330, 420, 30), createRole(500, 700, 20));
  updateTutorial();
  expect(shown?.dragTarget).toEqual({ x: 235, y: 335, width: 150, height: 150 });
});

it('the first hero is dragged to the slot next to it', () => {
  const cards = [new UIObject(), new UIObject(), new UIObject()];
  const list = new UIList();
  for (const card of cards) list.addChild(card);
  LayerManager.instance.stage.addChild(list.displayObject);
  scene = battle();
  Object.assign(ui, { list_card: list });
  const path = '["list_card"]';
  const findDrag = (...slots: (object | null)[]): number[] => {
    heroes.splice(0, 3, ...slots);
    startTutorial({ stepType: 'swapHeroes', param: path, paramtarget: path });
    return [shown!.target, shown!.dragTarget].map((card) => cards.indexOf(card as UIObject));
  };
  expect([findDrag({}, null, null), findDrag(null, null, {})]).toEqual([
    [0, 1],
    [2, 1],
  ]);
  list.dispose();
});

it('the tutorial can be turned off, and marked as completed', () => {
  scene = battle();
  startTutorial({ stepType: 'firstBattle', scene: 0 }, { dialogue: '选英雄' }, { dialogue: '守住家园' });
  const { me } = GuideMgr;
  me.guideOpenOrClose();
  expect([shown, updateTutorial()]).toEqual([null, '']);
  me.guideGroup(101);
  me.guideOpenOrClose();
  expect(updateTutorial()).toBe('');
  me.guideGroup(101);
  expect(updateTutorial()).toBe('选英雄');
  me.guideComplete();
  expect([updateTutorial(), serviceOf('GuideService').getGuideStep(101)]).toEqual(['', 999]);
});

it('a missing reminder is reported only once', () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  new ServiceKit({ guidegroupSetting: [], guideSetting: [] }).start(new GuideService());
  GuideMgr.me.startup();
  for (const _twice of [1, 2]) updateTutorial();
  expect(warn.mock.calls).toEqual([[expect.stringMatching(/^【引导日志】.*没有循环引导$/)]]);
  warn.mockRestore();
});

it('unmet conditions are logged only once', () => {
  const log = vi.spyOn(console, 'log').mockImplementation(() => {});
  const group = { id: 101, type: 1, condition: '1:1', restartID: 101, isJump: 0 };
  const kit = new ServiceKit({
    guidegroupSetting: [group, { ...group, id: 201, type: 2 }],
    guideSetting: [{ group: 101 }],
  });
  kit.fakeService(FeatureId.ModuleOpen, { checkCondEnough: () => false });
  kit.start(new GuideService());
  GuideMgr.me.startup();
  GuideMgr.me['_idleSince'] = Number.NEGATIVE_INFINITY;
  for (const _twice of [1, 2]) updateTutorial();
  expect(log.mock.calls.flat().filter((line) => /未满足/.test(line))).toHaveLength(2);
  log.mockRestore();
});
