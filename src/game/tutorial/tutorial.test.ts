// What the tutorial shows, compared with reviewed files: testing/tutorial.txt for a new player who does what it says,
// and testing/overlay.txt for each kind of step.
// After an intended change: npx vitest run src/game/tutorial/tutorial.test.ts -u, and read the difference.

import path from 'node:path';
import { expect, it } from 'vitest';
import { startClient } from '../../../server/testing/client';
import { createTestGame } from '../../../server/testing/game';
import { nameOf, openScreens } from '../../../server/testing/screens';
import { describeScreen } from '../../../tools/screens/testing/screenText';
import { FeatureId } from '../../data/features';
import type { TutorialStepRow } from '../../data/rows';
import { Level, TaskProgress } from '../../data/storedValues';
import { TaskType } from '../../data/taskTypes';
import { UIObject } from '../../engine/ui/uiObject';
import { LayerManager } from '../../framework/panels/layerManager';
import { GameModuleMgr } from '../registry/gameModuleMgr';
import type { GuideMain } from '../ui/Guide';
import { GuideMgr } from './guideMgr';
import { TutorialOverlay } from './overlay';
import type { Rect } from './rects';

/** Won levels after which the next part of the tutorial begins. */
const LEVELS = [1, 2, 3, 9, 10, 20];
const MAX_STEPS = 20;
/** Screens that the player doesn't close. */
const PAGES: FeatureId[] = [FeatureId.Lobby, FeatureId.Challenge];
/** Frames in which the next step appears, and its text is complete. */
const STEP_FRAMES = 400;

const modules = GameModuleMgr.me;
const game = createTestGame();
const client = startClient(game);
openScreens(game);

function winLevels(level: number): void {
  game.change(({ player }) => {
    player.set(Level.lastWonLevel, level);
    player.set(Level.stars, Array(level).fill(3));
    player.set(TaskProgress.byId(TaskType.winLevels), level);
  });
  client.wait();
}

it('leads a new player who follows it to each feature', async () => {
  const log: string[] = [];
  for (const level of LEVELS) {
    winLevels(level);
    modules.closeModuleAll();
    modules.openModule(FeatureId.Lobby);
    if (level === LEVELS[0]) GuideMgr.me.startup();
    log.push(`# ${level} levels won`);
    const ui = LayerManager.instance.get2dLayerByType('newbie').children[0].owner as GuideMain;
    for (let step = 0; step < MAX_STEPS; step++) {
      client.wait();
      client.frames(STEP_FRAMES);
      if (!ui.visible) {
        const popup = modules.getModuleList().findLast((id) => !PAGES.includes(id));
        if (popup) modules.closeModule(popup);
        else if (modules.isOpen(FeatureId.Challenge)) break;
        else modules.openModule(FeatureId.Challenge);
        log.push(popup ? `closes ${nameOf(popup)}` : 'returns to the levels');
        continue;
      }
      log.push(
        `on ${modules.getModuleList().map(nameOf).join(', ')}`,
        ...describeScreen(ui).map((line) => `  ${line}`),
      );
      const { x, y } = ui.sp_hand.localToGlobal(0, 0);
      const { pointer } = LayerManager.instance.stage;
      pointer.press(x, y);
      pointer.release(x, y);
    }
  }
  await expect(`${log.join('\n')}\n`).toMatchFileSnapshot(
    path.join(import.meta.dirname, 'testing/tutorial.txt'),
  );
});

const BUTTON: Rect = { x: 40, y: 700, width: 100, height: 60 };
const FIELD: Rect = { x: 300, y: 250, width: 200, height: 160 };
/** Values of `guideType`. */
const [TEXT, BOTH, STORY] = [1, 3, 5];
type Layout = Partial<TutorialStepRow> & { target?: Rect; dragTarget?: Rect; area?: Rect };
/** Steps in battles, and settings that no step uses so far. */
const LAYOUTS: Record<string, Layout> = {
  'drag up': { guideType: BOTH, target: BUTTON, dragTarget: FIELD, endEvent: 'TACTIC_DRAGGED' },
  'drag down': { guideType: BOTH, target: FIELD, dragTarget: BUTTON },
  'highlighted area': { guideType: TEXT, area: { ...FIELD, y: 400 } },
  'text at the top left': { guideType: TEXT, textSeat: 'left:20#top:30' },
  'text at the bottom right': { guideType: BOTH, target: BUTTON, textSeat: 'right:20#bottom:30' },
  story: { guideType: STORY, maskalpha: 100 },
};

it('places the cutout, the hand and the texts of each kind of step', async () => {
  const overlay = new TutorialOverlay();
  const ui = LayerManager.instance.get2dLayerByType('newbie').children.at(-1)!.owner as GuideMain;
  const common = { type: 1, maskalpha: 55, dialogue: '守住家园', sceneBg: '', textSeat: '', endEvent: '' };
  const log = Object.entries(LAYOUTS).flatMap(([name, { target, dragTarget, area, ...row }]) => {
    const button = target ? new UIObject() : null;
    button?.setXY(target!.x, target!.y);
    button?.setSize(target!.width, target!.height);
    overlay.show({
      row: { ...common, ...row } as TutorialStepRow,
      target: button,
      dragTarget: dragTarget ?? null,
      area: area ?? null,
      onPress() {},
    });
    const hand = [0, 30, 30].map((frames) => {
      client.frames(frames);
      return `${Math.round(ui.sp_hand.x)},${Math.round(ui.sp_hand.y)}`;
    });
    return [`# ${name}`, ...describeScreen(ui), ...(dragTarget ? [`hand ${hand.join(' → ')}`] : [])];
  });
  overlay.hide();
  await expect(`${log.join('\n')}\n`).toMatchFileSnapshot(
    path.join(import.meta.dirname, 'testing/overlay.txt'),
  );
});

it('moves a press at the edge of the cutout onto the target, where a drag can start', () => {
  const overlay = new TutorialOverlay();
  const target = new UIObject();
  target.setXY(200, 300);
  target.setSize(120, 140);
  const points: object[] = [];
  const row = { type: 1, guideType: 1, maskalpha: 55, dialogue: '', sceneBg: '', textSeat: '', endEvent: '' };
  overlay.show({
    row: row as unknown as TutorialStepRow,
    target,
    dragTarget: null,
    area: null,
    onPress: (point) => points.push(point),
  });
  const { pointer } = LayerManager.instance.stage;
  for (const [x, y] of [
    [193, 350],
    [325, 445],
    [335, 350],
  ]) {
    pointer.press(x, y);
    pointer.release(x, y);
  }
  // Clicks beside the stage press nothing at its edge.
  target.setXY(0, 300);
  pointer.press(-300, 350);
  overlay.hide();
  expect(points).toEqual([
    { x: 200, y: 350 },
    { x: 319, y: 439 },
  ]);
});
