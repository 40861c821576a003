// Builds the same screen repeatedly, and as a baseline plain renderer objects.

import { Container, Sprite, Texture } from 'pixi.js';
import { Stage } from '../../../src/engine/display/stage';
import { setTextureLoader } from '../../../src/engine/display/textures';
import { startStage } from '../../../src/engine/start';
import type { ScrollPane } from '../../../src/engine/ui/scrollPane';
import { UIButton } from '../../../src/engine/ui/uiButton';
import type { UIComponent } from '../../../src/engine/ui/uiComponent';
import { UIFactory } from '../../../src/engine/ui/uiFactory';
import type { UIList } from '../../../src/engine/ui/uiList';
import { UIPackage } from '../../../src/engine/ui/uiPackage';
import { median } from '../result';
import { benchPackage, CELL_HEIGHT, CELL_URL, LIST_HEIGHT, OBJECT_COUNT, PKG } from './screen';

interface ScreenResult {
  objects: number;
  /** Sprites of the baseline, each in a container. */
  sprites: number;
  /** Median times in ms: to build the screen, and to render its first frame. */
  buildMs: number;
  firstFrameMs: number;
  /** Median time in ms to create the sprites. */
  spritesMs: number;
}

interface ListTimes {
  rows: number;
  /** Number of created cells, and of rows that are visible at a time. */
  cells: number;
  visible: number;
  /** Median time in ms for a scroll step, including rendering. */
  stepMs: number;
}
interface UIResult extends ScreenResult {
  longList: ListTimes;
  shortList: ListTimes;
}

/** Creates a stage with the benchmark package, in which all textures are the same. */
async function createStage(): Promise<[Stage, Texture]> {
  const stage = new Stage();
  await startStage(stage, document.body);
  const canvas = document.createElement('canvas');
  canvas.width = canvas.height = 64;
  canvas.getContext('2d')!.fillRect(0, 0, 64, 64);
  const texture = Texture.from(canvas);
  setTextureLoader((_url, callback) => callback(texture));
  UIPackage.addPackage(benchPackage);
  return [stage, texture];
}

/** Ten times the objects of the screen, because the timer's resolution is only 0.1 ms. */
const SPRITE_COUNT = 10 * OBJECT_COUNT;

async function measureScreens(stage: Stage, texture: Texture, rounds: number): Promise<ScreenResult> {
  const times = { build: [] as number[], firstFrame: [] as number[], sprites: [] as number[] };
  for (let round = 0; round < rounds; round++) {
    await new Promise(requestAnimationFrame);
    const start = performance.now();
    const screen = UIFactory.createObject(PKG, 'Main')!;
    const buildEnd = performance.now();
    stage.addChild(screen.node);
    stage.render();
    const renderEnd = performance.now();
    screen.dispose();
    const spritesStart = performance.now();
    const root = new Container();
    for (let i = 0; i < SPRITE_COUNT; i++) root.addChild(new Container()).addChild(new Sprite(texture));
    const spritesEnd = performance.now();
    root.destroy({ children: true });
    // Skip the first rounds, in which code is still compiled.
    if (round < rounds / 4) continue;
    times.build.push(buildEnd - start);
    times.firstFrame.push(renderEnd - buildEnd);
    times.sprites.push(spritesEnd - spritesStart);
  }
  return {
    objects: OBJECT_COUNT,
    sprites: SPRITE_COUNT,
    buildMs: median(times.build),
    firstFrameMs: median(times.firstFrame),
    spritesMs: median(times.sprites),
  };
}

const ROUNDS = 24;
/** Steps per measurement. A single one is too short for the timer's resolution. */
const STEPS_PER_ROUND = 10;
const STEP_PX = 37;
/** Length of the list that the long one is compared with. */
const SHORT_LIST_ROWS = 100;

/** Number of cells that were created since the last reset. */
let createdCells = 0;
class CountedCell extends UIButton {
  override onConstruct(): void {
    createdCells++;
  }
}

/** Creates a screen with a list of this length. */
function createListScreen(rows: number): { screen: UIComponent; pane: ScrollPane } {
  const screen = UIFactory.createObject(PKG, 'ListMain') as UIComponent;
  const list = screen.getChild('list') as UIList<UIButton>;
  list.itemRenderer = (index, cell) => {
    cell.title = `第 ${index} 名`;
  };
  list.setVirtual();
  list.numItems = rows;
  return { screen, pane: list.scrollPane! };
}

/** Scrolls a list by `STEPS_PER_ROUND` steps. Returns the time per step in ms. */
function measureSteps(stage: Stage, pane: ScrollPane, round: number): number {
  const start = performance.now();
  for (let step = 0; step < STEPS_PER_ROUND; step++) {
    pane.posY = ((round * STEPS_PER_ROUND + step) * STEP_PX) % (pane.contentHeight - LIST_HEIGHT);
    stage.render();
  }
  return (performance.now() - start) / STEPS_PER_ROUND;
}

/** Scrolls a list for each of these numbers of rows. */
async function measureLists(stage: Stage, rowCounts: number[]): Promise<ListTimes[]> {
  UIFactory.registerClass(CELL_URL, CountedCell);
  const lists = rowCounts.map((rows) => {
    createdCells = 0;
    const listScreen = createListScreen(rows);
    return { ...listScreen, rows, cells: createdCells, stepTimes: [] as number[] };
  });
  // Alternate, so that other load on the host affects both.
  for (let round = 0; round < ROUNDS; round++) {
    for (const list of lists) {
      createdCells = 0;
      stage.addChild(list.screen.node);
      await new Promise(requestAnimationFrame);
      const stepMs = measureSteps(stage, list.pane, round);
      // Skip the first rounds, in which code is still compiled.
      if (round >= ROUNDS / 4) list.stepTimes.push(stepMs);
      stage.removeChild(list.screen.node);
      list.cells += createdCells;
    }
  }
  const visible = Math.ceil(LIST_HEIGHT / CELL_HEIGHT);
  return lists.map(({ rows, cells, stepTimes }) => ({ rows, cells, visible, stepMs: median(stepTimes) }));
}

async function measureUI(rounds: number, rows: number): Promise<UIResult> {
  const [stage, texture] = await createStage();
  const screenResult = await measureScreens(stage, texture, rounds);
  const [longList, shortList] = await measureLists(stage, [rows, SHORT_LIST_ROWS]);
  return { ...screenResult, longList, shortList };
}

declare global {
  interface Window {
    measureUI: typeof measureUI;
  }
}
window.measureUI = measureUI;
