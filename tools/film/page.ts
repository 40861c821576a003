// What the film asks of the running game: one scene after the other, each over the empty lobby.

import { getTimer } from '../../src/base/getTimer';
import { ModuleId } from '../../src/data/features';
import { SkeletonNode } from '../../src/engine/anim/skeletonNode';
import { displaySettings } from '../../src/engine/display/displaySettings';
import { ImageNode } from '../../src/engine/display/imageNode';
import type { Node } from '../../src/engine/display/node';
import { TextNode } from '../../src/engine/display/textNode';
import { areFontsLoading } from '../../src/engine/text/fonts';
import { UIComponent } from '../../src/engine/ui/uiComponent';
import { UIList } from '../../src/engine/ui/uiList';
import type { UIObject } from '../../src/engine/ui/uiObject';
import { UIText } from '../../src/engine/ui/uiText';
import { AssetManager } from '../../src/framework/assets/assetManager';
import { LayerManager } from '../../src/framework/panels/layerManager';
import { GameModuleMgr } from '../../src/game/framework/gameModuleMgr';
import { serviceOf } from '../../src/game/framework/serviceMgr';
import { PopupModuleMgr } from '../../src/game/popup/popupModuleMgr';
import { BootTaskUtils } from '../../src/projectCore/config/bootTaskUtils';
import { type Game, idOf, scenesOf } from './scenes';
import { addUnopened } from './unopened';

/** After so long and so many frames without loading, opening motions are over: a busy machine draws few frames. */
const MOTION_MS = 900;
const MOTION_FRAMES = 6;
const TIMEOUT_MS = 8000;
/** How much larger than its box a text may be: letters need a little less than their lines. */
const MAX_OVERFLOW_PX = 6;

// The page's own time. While it is halted, frames wait for `step`.
const realNow = performance.now.bind(performance);
const realFrame = window.requestAnimationFrame.bind(window);
let pausedClock: { now: number; frames: FrameRequestCallback[] } | null = null;
/** For how many ms the page's time has been halted in all. */
let pausedMs = 0;
performance.now = () => pausedClock?.now ?? realNow() - pausedMs;
window.requestAnimationFrame = (draw) =>
  pausedClock
    ? pausedClock.frames.push(draw)
    : realFrame(() => (pausedClock ? pausedClock.frames.push(draw) : draw(performance.now())));
const STEP_MS = 25;
/** How long a step waits in real time, for answers of the server and pictures. */
const STEP_WAIT_MS = 12;

const game: Game = {
  service: serviceOf,
  open: (id, data) => GameModuleMgr.me.openUntyped(id, data),
};
const nextFrame = (): Promise<number> => new Promise((done) => requestAnimationFrame(done));

/** Everything that was asked for is there, and has come to rest. */
async function waitUntilIdle(): Promise<void> {
  const start = getTimer();
  let since = start;
  let frames = 0;
  while (getTimer() - start < TIMEOUT_MS && (frames < MOTION_FRAMES || getTimer() - since < MOTION_MS)) {
    await nextFrame();
    frames++;
    if (!AssetManager.instance.isLoading && !areFontsLoading()) continue;
    since = getTimer();
    frames = 0;
  }
}

/** Nothing is on its way any more. */
async function waitUntilLoaded(): Promise<void> {
  do await nextFrame();
  while (AssetManager.instance.isLoading);
}

/**
 * A list that shows less than this of the entry at its end, or all of it but this, gives no hint that it goes on: it
 * looks cut off.
 */
const SLIVER = 14;
/** What is seen of the entry at the end of a list that can be scrolled. */
function sliverOf({ name, children, scrollPane: pane }: UIList): string[] {
  if (!pane) return [];
  const ends: [end: number, from: (cell: UIObject) => number, length: (cell: UIObject) => number][] = [
    [pane.posX + pane.viewWidth, (cell) => cell.x, (cell) => cell.width],
    [pane.posY + pane.viewHeight, (cell) => cell.y, (cell) => cell.height],
  ];
  return ends.flatMap(([end, from, length]) => {
    const last = children.find((cell) => from(cell) < end && from(cell) + length(cell) > end);
    const seen = last ? Math.round(end - from(last)) : 0;
    const isCut = last && seen > 0 && Math.min(seen, length(last) - seen) < SLIVER;
    return isCut ? [`${name} ends with ${seen} of ${length(last)}`] : [];
  });
}

/** What is higher is no plate, but a card or a panel with room for more. */
const PLATE = { least: 24, most: 140 };
/** A text sits on the edge of its plate if one side has less than this share of the other one's room. */
const AT_EDGE = 0.3;
const SHARES = { top: 0, middle: 0.5, bottom: 1 };
function isPlate({ width, height, displayObject: node }: UIObject): boolean {
  const stretches = [node, ...node.children].some((each) => each instanceof ImageNode && each.picture?.nine);
  return stretches && width > 2 * height && height >= PLATE.least && height <= PLATE.most;
}
/** Texts that are alone on a plate, and sit on its edge. */
function findOffCenterTexts({ children }: UIComponent): string[] {
  const shown = children.filter(({ finalVisible }) => finalVisible);
  return shown.filter(isPlate).flatMap((plate) => {
    const on = shown.flatMap((each) => {
      const text = each instanceof UIText ? each : null;
      if (!text && !(each instanceof UIComponent)) return [];
      const high = text?.textHeight ?? each.height;
      const top = each.y + (text ? (each.height - high) * SHARES[text.node.format.valign] : 0);
      const middle = each.x + each.width / 2;
      const isOn = middle > plate.x && middle < plate.x + plate.width;
      return high > 0 && isOn && top + high > plate.y && top < plate.y + plate.height
        ? [{ text: text?.text, above: top - plate.y, below: plate.y + plate.height - top - high }]
        : [];
    });
    const [{ text = '', above = 0, below = 0 } = {}] = on;
    return text && on.length === 1 && Math.min(above, below) < AT_EDGE * Math.max(above, below)
      ? [`"${text}" has ${Math.round(above)} above it and ${Math.round(below)} below it on its plate`]
      : [];
  });
}

/** How much larger than its own pixels a figure is drawn when it begins to look blurred. */
const MAX_ENLARGEMENT = 1.6;
function enlargementOf({ view }: SkeletonNode): number {
  const { a, b } = view.worldTransform;
  const scale = Math.hypot(a, b) * displaySettings.density;
  const enlarged = view.parts.flatMap(({ positions: at, uvs, texture, attributeOffset, attributeSize }) => {
    const { pixelWidth, pixelHeight } = texture.source;
    return Array.from({ length: attributeSize / 4 }, (_, quad) => {
      const i = 2 * (attributeOffset + 4 * quad);
      const own = Math.hypot((uvs[i + 2] - uvs[i]) * pixelWidth, (uvs[i + 3] - uvs[i + 1]) * pixelHeight);
      return own && (scale * Math.hypot(at[i + 2] - at[i], at[i + 3] - at[i + 1])) / own;
    });
  });
  return Math.max(...enlarged);
}

/** What looks wrong: texts too large for their box or at the edge of their plate, blurred figures, lists cut off. */
function findFaults(): string[] {
  const found: string[] = [];
  const look = (node: Node): void => {
    if (!node.visible || node.alpha === 0) return;
    if (node instanceof TextNode && node.width > 0 && node.height > 0) {
      const needed = [node.textWidth, node.textHeight].map(Math.round);
      const box = [node.width, node.height].map(Math.round);
      if (needed.some((length, i) => length > box[i] + MAX_OVERFLOW_PX))
        found.push(`"${node.text}" needs ${needed.join(' × ')} and has ${box.join(' × ')}`);
    }
    // Lights are soft at any size.
    if (node instanceof SkeletonNode && /^res\/battle\/role\/(?!effect)/.test(node.skeleton.name)) {
      const by = enlargementOf(node);
      if (by > MAX_ENLARGEMENT)
        found.push(`${node.skeleton.name} is drawn at ${by.toFixed(1)} times its pixels`);
    }
    if (node.owner instanceof UIList) found.push(...sliverOf(node.owner));
    if (node.owner instanceof UIComponent) found.push(...findOffCenterTexts(node.owner));
    for (const child of node.children) look(child);
  };
  look(LayerManager.instance.stage);
  return found;
}

const film = {
  game,
  rest: waitUntilIdle,
  loaded: waitUntilLoaded,
  /** What the pictures of figures and effects take. */
  figureBytes: (): number =>
    AssetManager.instance
      .usingAssets()
      .reduce((sum, { url, size }) => (url.startsWith('res/battle/avatar/') ? sum + size : sum), 0),
  /** Closes all that lies over the lobby, and keeps offers from coming. */
  async clear(): Promise<void> {
    PopupModuleMgr.me.startPopup = () => {};
    GameModuleMgr.me.closeModuleAll();
    // Windows of the platform: their first button takes nothing and pays nothing.
    for (const cover of document.querySelectorAll('.host-cover')) cover.querySelector('button')?.click();
    game.open(ModuleId.Challenge);
    await nextFrame();
  },
  async open(module: string, index: number): Promise<void> {
    const { data, play } = scenesOf(module)[index];
    if (play) await play(game);
    else game.open(idOf(module), data?.(game));
  },
  /** Opens a scene, and answers what looks wrong on its screen. */
  async show(module: string, index: number): Promise<string[]> {
    await film.clear();
    await film.open(module, index);
    await waitUntilIdle();
    return findFaults();
  },
  pauseClock(): void {
    pausedClock = { now: performance.now(), frames: [] };
  },
  async step(ms: number): Promise<void> {
    for (let left = ms; pausedClock && left > 0; left -= STEP_MS) {
      pausedClock.now += Math.min(left, STEP_MS);
      for (const draw of pausedClock.frames.splice(0)) draw(pausedClock.now);
      await new Promise((done) => setTimeout(done, STEP_WAIT_MS));
    }
  },
  resumeClock(): void {
    if (!pausedClock) return;
    const { now, frames } = pausedClock;
    pausedMs = realNow() - now;
    pausedClock = null;
    for (const draw of frames) requestAnimationFrame(draw);
  },
};
declare global {
  interface Window {
    film: typeof film;
  }
}
BootTaskUtils.loadFGuiPkg(() => {
  addUnopened();
  window.film = film;
}, '.cache/unopened/screens.bin');
