/*
 * Plays the guide through from rows of its tables to the words on display, with the overlay, the
 * battle and the login replaced by fakes. The tests set variables of this module (`scene`,
 * `stage`, `hasLogin`, `heroes`, `panel`), which the fakes read at each call; then frames are run
 * and `shown` tells what the overlay would present. State has to be set before `lead`, since that
 * runs the first frames itself. The last test leaves all this aside and checks the arithmetic of
 * the mask's hole.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { BattleDispatcher } from '../../battle/core/scene/battleDispatcher';
import { TaskProgress } from '../../data/cells';
import { ModuleId } from '../../data/features';
import type { GuideCode, GuideSettingRow } from '../../data/rows';
import { TaskType } from '../../data/taskTypes';
import { Node } from '../../engine/display/node';
import { PointerType } from '../../engine/display/pointer';
import { UIFactory } from '../../engine/ui/uiFactory';
import { UIPackage } from '../../engine/ui/uiPackage';
import { NetManager } from '../../framework/net/netManager';
import { LayerManager } from '../../framework/panels/layerManager';
import { SystemCommonPanel } from '../../login/panels/systemPanels';
import { GameModuleMgr } from '../framework/gameModuleMgr';
import { serviceOf } from '../framework/serviceMgr';
import type { BattleStage } from '../services/battle/battleEventService';
import { RewardState } from '../services/battle/levelService';
import { GuideService } from '../services/player/guideService';
import { ServiceKit } from '../services/testing/serviceKit';
import { GuideMgr } from './guideMgr';
import { NewbieMaskView } from './newbieMaskView';
import type { Presentation } from './overlay';
import { BattleStep } from './steps';

let shown: Presentation | null = null;
// Vitest moves this call above the imports, so the factory may run before `shown` has its value.
// That works because only the methods touch `shown`, and they are called later.
vi.mock('./overlay', () => ({
  GuideOverlay: class {
    show(presentation: Presentation): void {
      shown = presentation;
    }
    hide(): void {
      shown = null;
    }
    layout(): void {}
    /**
     * Steps of type 0 without an end event ask this at any press, so here a press anywhere ends
     * them.
     */
    isAnswer = () => true;
  },
}));

const heroes: (object | null)[] = [];
/**
 * Has just what `isOnScreen` looks at: not disposed, on a stage, visible, and without a parent,
 * which ends the walk upwards.
 */
const seen = { isDisposed: false, displayObject: { stage: {}, visible: true } };
/**
 * `comp_roguelike` counts as on screen from the start, so the first battle's step ends as soon as
 * there is a scene and nothing is loading.
 */
const ui = { ...seen, comp_roguelike: seen };
/**
 * Each call makes a new object. Steps compare battles by identity, so a second call stands for
 * another battle, and a running `BattleStep` then ends with 'left'.
 */
const battle = () => {
  const models: Record<string, object> = {
    uiModel: { getBattleUI: () => ui },
    clockModel: { guidePause() {}, guideResume() {}, isPausedBy: (name: string) => name === panel },
    heroModel: { getAwakeCampHeros: () => heroes },
  };
  return { battleModel: { getModel: (name: string) => models[name] }, dispatcher: new BattleDispatcher() };
};
let scene: ReturnType<typeof battle> | null = null;
let panel = '';
let stage: BattleStage = 'none';
/**
 * Leaving 'none' matters: a step that has asked for its battle and still finds 'none' at its next
 * tick takes it as refused.
 */
const startBattle = vi.fn(() => {
  stage = 'requested';
});
const battles = {
  getBattleScene: () => scene,
  // A getter, so that a step sees changes made after the kit was given this object.
  get stage() {
    return stage;
  },
};
let hasLogin = true;
vi.spyOn(NetManager.instance, 'hasLogin', 'get').mockImplementation(() => hasLogin);

/** Starts the guide with one group of these steps. */
function lead(...steps: Partial<GuideSettingRow>[]): void {
  const common = { group: 101, scene: 1, param: '', paramtarget: '', type: 0, startEvent: '', endEvent: '' };
  const kit = new ServiceKit({
    guidegroupSetting: [{ id: 101, type: 1, restartID: 101, completeID: 10199, nextGroup: 0, isJump: 0 }],
    guideSetting: steps.map(
      (row, step) => ({ ...common, id: 10100 + step, step, ...row }) as GuideSettingRow,
    ),
  });
  kit.fake(ModuleId.BattleEvent, battles);
  kit.fake(ModuleId.Challenge, { startBattle });
  kit.start(new GuideService());
  GuideMgr.me.startup();
  GuideMgr.me.guideGroup(101);
  looks();
}
/**
 * Runs three frames, then returns the words on display, or '' when the guide shows nothing.
 * Reading `shown` directly instead tells what holds without further frames.
 */
const looks = (): string => {
  for (let i = 0; i < 3; i++) GuideMgr.me.onEnterFrame();
  return shown?.row.dialogue ?? '';
};
const press = () => LayerManager.instance.stage.fire(PointerType.DOWN, { stageX: 1, stageY: 1 });

// `panel` and the calls counted by `startBattle` are not reset here: a test that changes `panel`
// puts it back, and one that counts calls later on clears them first.
beforeEach(() => {
  LayerManager.instance.initLayerManager(['popup', 'popupcustom', 'newbie'], 1.775, 2.3);
  shown = scene = null;
  hasLogin = true;
  stage = 'none';
  heroes.length = 0;
});

it('whoever leaves the first battle is led through the next one, and begins that himself', () => {
  lead({ code: 'firstBattle', scene: 0 }, { dialogue: '选英雄' }, { dialogue: '守住家园' });
  scene = battle();
  expect(looks()).toBe('选英雄');
  press();
  expect(looks()).toBe('守住家园');
  // The running step remembers its battle, finds null instead, and ends with 'left', which hides
  // its words. The count stays at 1: the guide doesn't start the next battle.
  scene = null;
  expect([looks(), startBattle.mock.calls.length]).toEqual(['', 1]);
  scene = battle();
  expect(looks()).toBe('选英雄');
});

it('the first battle waits for the connection', () => {
  hasLogin = false;
  startBattle.mockClear();
  lead({ code: 'firstBattle', scene: 0 }, { dialogue: '选英雄' });
  expect(startBattle).not.toBeCalled();
  // Without a login the step returns before it notes that it has asked, so the same step can still
  // ask now.
  hasLogin = true;
  looks();
  expect(startBattle).toBeCalledTimes(1);
});

it('what quick fingers have done, or what was done while the guide was hidden, isn’t asked for any more', () => {
  // With a battle already standing, the first step ends within the frames of `lead`, and the next
  // one is on display at once.
  scene = battle();
  lead(
    { code: 'firstBattle', scene: 0 },
    { code: 'choose', dialogue: '选英雄' },
    { code: 'swap', dialogue: '换一条路' },
    { dialogue: '守住家园' },
  );
  expect(shown?.row.dialogue).toBe('选英雄');
  // Makes the list [null, {}]. Some hero is there, so the choosing step ends unasked; the swapping
  // step finds him at index 1 and would have him dragged to index 0.
  heroes.splice(0, 9, null, {});
  expect(looks()).toBe('换一条路');
  hasLogin = false;
  expect(looks()).toBe('');
  // The swapping step listens to the battle's dispatcher from its constructor until it is
  // disposed. Being hidden only takes its words away, so it hears this and ends.
  scene.dispatcher.fire('BattleHeroEvent_refresh_hero');
  hasLogin = true;
  expect(looks()).toBe('守住家园');
});

it('new players see the title until their battle stands, or is refused', () => {
  const reveal = vi.fn();
  GuideMgr.me.whenBegun(reveal);
  lead({ code: 'firstBattle', scene: 0 }, { dialogue: '选英雄' });
  expect(reveal).not.toBeCalled();
  // The first `lead` has left 'requested' behind. Without this reset the new step wouldn't call
  // `startBattle` and would go on waiting.
  stage = 'none';
  // Does nothing for one call, so the stage stays 'none' after the request, which the step reads
  // as a refusal.
  startBattle.mockImplementationOnce(() => {});
  lead({ code: 'firstBattle', scene: 0 }, { dialogue: '选英雄' });
  expect(reveal).toBeCalledTimes(1);
});

it('a first battle whose result is on its way isn’t fought again, and nobody waits for it before the title', () => {
  startBattle.mockClear();
  // Any stage but 'none' keeps the first step from calling `startBattle`.
  stage = 'over';
  lead({ code: 'firstBattle', scene: 0 }, { dialogue: '选英雄' });
  expect([GuideMgr.me.beginsInBattle, startBattle.mock.calls.length]).toEqual([false, 0]);
});

it('a story goes on without a gap', () => {
  scene = battle();
  lead(
    { code: 'firstBattle', scene: 0 },
    { dialogue: '很久以前', guideType: 5 },
    { dialogue: '暗影来了', guideType: 5 },
  );
  // No frames are run after the press: the next part of the story has to be there before the press
  // returns.
  press();
  expect(shown?.row.dialogue).toBe('暗影来了');
});

it('another step takes the place of that of the table, and anybody can go to any step', () => {
  scene = battle();
  lead({ code: 'firstBattle', scene: 0 }, { dialogue: '选英雄' }, { dialogue: '守住家园' });
  const { me } = GuideMgr;
  const Hint = class extends BattleStep {};
  me.registerStep(101, 2, Hint);
  // The rows make steps 0 to 2, so there is nothing at 3.
  expect([me.getStep(101, 2) instanceof Hint, me.getStep(101, 3), me.isGuideIng()]).toEqual([
    true,
    null,
    true,
  ]);
  serviceOf('GuideService').fire('GUIDE_GOTO_STEP', { group: 101, step: 2 });
  // `Hint` changes nothing in `BattleStep`, so the words of the row still appear.
  expect(looks()).toBe('守住家园');
});

it('a window over the battle is closed first', () => {
  scene = battle();
  const window = new Node();
  // The fake battle screen has no parent and so lies in none of the popup layers; any visible
  // child of these layers counts as covering it.
  LayerManager.instance.get2dLayerByType('popup').addChild(window);
  lead({ code: 'firstBattle', scene: 0 }, { dialogue: '选英雄' });
  expect(looks()).toBe('');
  window.removeFromParent();
  // Now the clock names a pausing panel as the reason why it stands still, which holds the step
  // back even with the layers empty.
  panel = 'pause';
  expect(looks()).toBe('');
  panel = '';
  expect(looks()).toBe('选英雄');
});

it('the button of a question is a target', () => {
  const items = ['ConfirmMain', 'button'].map((name) => ({
    type: 'component',
    id: name,
    name,
    size: [9, 9],
    children: [],
  }));
  UIPackage.addPackage({ id: 'Confirm', name: 'Confirm', atlases: [], items } as never);
  const [ui, button] = items.map(({ name }) => UIFactory.createObject('Confirm', name)!);
  // The question's step looks for its target by this name.
  ui.addChild(Object.assign(button, { name: 'btn_confirm' }));
  const confirm = vi.fn();
  // Other steps on a screen wait while there is a battle; the one for questions looks only for the
  // panel and whether that is covered.
  scene = battle();
  lead({ code: 'firstBattle', scene: 0 }, { dialogue: '确定吧', scene: 0, funcId: 9999 as never });
  expect(shown).toBe(null);
  new SystemCommonPanel(ui, confirm, null, null).show('');
  // A step on a screen must find nothing in its way for 500 ms, counted as 250 per tick, so it
  // takes two good ticks in a row.
  expect([looks(), shown?.target]).toEqual(['确定吧', button]);
  // Clicks the button in the player's place, which calls `confirm`, and ends the step.
  shown!.onPress({ x: 1, y: 1 });
  expect(confirm).toHaveBeenCalledOnce();
});

it('a reminder gives way to what is new', () => {
  scene = battle();
  let won = false;
  const group = { restartID: 101, completeID: 10199, nextGroup: 0, isJump: 0, cd: -1 };
  const step = { step: 0, scene: 1, param: '', paramtarget: '', type: 0, startEvent: '', endEvent: '' };
  const kit = new ServiceKit({
    guidegroupSetting: [
      { ...group, id: 101, type: 1, condition: '1:2' },
      { ...group, id: 201, type: 2, condition: '' },
    ],
    guideSetting: [
      { ...step, group: 101, id: 10199, dialogue: '城堡开放了' },
      { ...step, group: 201, id: 20100, dialogue: '出征吧' },
    ] as GuideSettingRow[],
  });
  kit.fake(ModuleId.BattleEvent, battles);
  kit.fake(ModuleId.ModuleOpen, { checkCondEnough: () => won });
  kit.start(new GuideService());
  GuideMgr.me.startup();
  expect(looks()).toBe('出征吧');
  // No group is started by hand here: frames alone must bring the change once the condition holds.
  won = true;
  expect(looks()).toBe('城堡开放了');
});

it('nobody is held up on the way to what he has done already', () => {
  // Steps that belong to a screen can't show during a battle. So '' below means that the first
  // step is still due and waits, while the second row's words mean that it was left out.
  scene = battle();
  const told = (code: GuideCode, recruited: number, chests: number[] = []): string => {
    const step = { group: 101, scene: 1, param: '', paramtarget: '', type: 1, startEvent: '', endEvent: '' };
    const kit = new ServiceKit(
      {
        guidegroupSetting: [{ id: 101, type: 1, restartID: 101, completeID: 10199, nextGroup: 0, isJump: 0 }],
        guideSetting: [
          { ...step, id: 10100, code, step: 0, scene: 0, dialogue: '快来这里' },
          { ...step, id: 10101, step: 1, dialogue: '伙伴要上阵' },
        ] as GuideSettingRow[],
      },
      { [TaskProgress.type]: { [TaskType.recruit]: recruited } },
    );
    kit.fake(ModuleId.BattleEvent, battles);
    kit.fake(ModuleId.Level, { getCurrLevel: () => 1, getLevelRewardStatus: () => chests });
    kit.start(new GuideService());
    GuideMgr.me.startup();
    GuideMgr.me.guideGroup(101);
    return looks();
  };
  const { open, claimable, claimed } = RewardState;
  expect([told('recruit', 0), told('recruit', 1)]).toEqual(['', '伙伴要上阵']);
  // The first claimable chest is at index 1, so the step is due. In the next line there is none,
  // the search gives -1, and the step is skipped.
  expect(told('chest', 0, [claimed, claimable, open])).toBe('');
  expect(told('chest', 0, [claimed, open, open])).toBe('伙伴要上阵');
});

it('whoever has lost the window to which he was led is led there anew, but not for ever', () => {
  const log = vi.spyOn(console, 'log');
  const isOpen = vi.spyOn(GameModuleMgr.me, 'isOpen').mockReturnValue(true);
  // Counts how often the log tells of step 0 of group 101 being carried out, that is, how often
  // the player was led there from the start.
  const begun = (): number => log.mock.calls.filter(([line]) => /执行引导,101,0/.test(line)).length;
  lead({ code: 'recruit', scene: 0 }, { code: 'recruit', scene: 0 });
  const goOn = (): void => {
    serviceOf('GuideService').fire('GUIDE_GOTO_STEP', { group: 101, step: 1 });
    // A missing window adds 250 ms per tick and must exceed 1500, so the step gives up at its
    // seventh tick (1750). Five looks run fifteen frames.
    for (let i = 0; i < 5; i++) looks();
  };
  goOn();
  expect(begun()).toBe(1);
  isOpen.mockReturnValue(false);
  goOn();
  expect(begun()).toBe(2);
  for (const _again of [1, 2]) goOn();
  // Of the last two rounds only one leads back to step 0. Then the group counts as completed: 999
  // is also what `guideComplete` leaves behind.
  expect([begun(), serviceOf('GuideService').getGuideStep(101)]).toEqual([3, 999]);
  for (const spy of [log, isOpen]) spy.mockRestore();
});

it('whoever has no tactic to drag still hears of what opens later', () => {
  const step = { group: 101, scene: 1, param: '', paramtarget: '', type: 1, startEvent: '', endEvent: '' };
  const kit = new ServiceKit({
    guidegroupSetting: [{ id: 101, type: 1, restartID: 101, completeID: 10199, nextGroup: 0, isJump: 0 }],
    guideSetting: [
      { ...step, id: 10100, step: 0 },
      { ...step, id: 10101, code: 'tactic', step: 1 },
      { ...step, id: 10102, step: 2 },
    ] as GuideSettingRow[],
  });
  let isOpen = false;
  kit.fake(ModuleId.BattleEvent, battles);
  kit.fake(ModuleId.ModuleOpen, { tryModuleOpen: () => isOpen });
  const guide = kit.start(new GuideService());
  expect(guide.getGuideStep(101)).toBe(-1);
  GuideMgr.me.startup();
  // Going to step 1 makes 0 the last step done. There is no battle, so the tactic's step ends only
  // when the module is open.
  guide.fire('GUIDE_GOTO_STEP', { group: 101, step: 1 });
  looks();
  expect(guide.getGuideStep(101)).toBe(0);
  isOpen = true;
  looks();
  expect(guide.getGuideStep(101)).toBe(1);
});

it('switched off it is silent, and once completed nothing of it is left to tell', () => {
  scene = battle();
  lead({ code: 'firstBattle', scene: 0 }, { dialogue: '选英雄' }, { dialogue: '守住家园' });
  const { me } = GuideMgr;
  me.guideOpenOrClose();
  // `shown` is read before `looks` runs its frames, so switching off has to hide the words at
  // once.
  expect([shown, looks()]).toEqual([null, '']);
  me.guideGroup(101);
  me.guideOpenOrClose();
  // A group asked for while the guide was off isn't made up for when it is switched on again.
  expect(looks()).toBe('');
  me.guideGroup(101);
  expect(looks()).toBe('选英雄');
  me.guideComplete();
  expect([looks(), serviceOf('GuideService').getGuideStep(101)]).toEqual(['', 999]);
});

it('with nothing to remind of it says so, but not all the time', () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  new ServiceKit({ guidegroupSetting: [], guideSetting: [] }).start(new GuideService());
  GuideMgr.me.startup();
  for (const _twice of [1, 2]) looks();
  // `warn` itself doesn't hold back repeated lines as `logOnce` does, so a single call after six
  // frames shows that the caller does.
  expect(warn.mock.calls).toEqual([[expect.stringMatching(/^【引导日志】.*没有循环引导$/)]]);
  warn.mockRestore();
});

it('the hole lies around its target, whichever corner is named first', () => {
  const holes: number[][] = [];
  const mask = new NewbieMaskView();
  mask.setMaskArenaChangeCallback((...edges) => holes.push(edges));
  const target = Object.assign(new Node(), { x: 50, y: 60, width: 100, height: 40 });
  const box = { x: 50, y: 60, width: 100, height: 40 };
  for (const each of [target, box]) {
    // Here the first pair of distances counts from the upper left corner and the second from the
    // lower right one: 50 - 10 and 60 - 10, then 150 + 10 and 100 + 10.
    mask.bindTargetDisplayObjectMask(0, each, -10, -10, 10, 10);
    // Here both pairs count from the upper left corner: 100 and 40 lead to 150, 100, while 0 and 0
    // stay at 50, 60. The edges still come out as left, top, right, bottom.
    mask.bindTargetDisplayObjectMask(1, each, 100, 40, 0, 0);
  }
  const [around, inside] = [
    [40, 50, 160, 110],
    [50, 60, 150, 100],
  ];
  expect(holes).toEqual([around, inside, around, inside]);
  // The hole bound last counts, and its edge belongs to it: x = 50 is inside, 49 is not.
  expect([mask.checkMaskPos(50, 60), mask.checkMaskPos(49, 60)]).toEqual([true, false]);
  mask.destroy();
});
