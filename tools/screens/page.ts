// Browser side of the screenshots: opens scenes in the running game, controls its clock, and detects layout errors.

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

/** Opening animations are over after this time without loading, and this many frames, because slow hosts render few. */
const MOTION_MS = 900;
const MOTION_FRAMES = 6;
const TIMEOUT_MS = 8000;
/** Tolerance for text overflow, because glyphs are smaller than their line height. */
const MAX_OVERFLOW_PX = 6;

// The page's clock. While it is paused, animation frames only run in `step`.
const realNow = performance.now.bind(performance);
const realFrame = window.requestAnimationFrame.bind(window);
let pausedClock: { now: number; frames: FrameRequestCallback[] } | null = null;
/** Total time for which the clock was paused. */
let pausedMs = 0;
performance.now = () => pausedClock?.now ?? realNow() - pausedMs;
window.requestAnimationFrame = (callback) =>
  pausedClock
    ? pausedClock.frames.push(callback)
    : realFrame(() => (pausedClock ? pausedClock.frames.push(callback) : callback(performance.now())));
const STEP_MS = 25;
/** Real time that each step waits for server responses and images. */
const STEP_WAIT_MS = 12;

const game: Game = {
  service: serviceOf,
  open: (id, data) => GameModuleMgr.me.openUntyped(id, data),
};
const nextFrame = (): Promise<number> => new Promise((resolve) => requestAnimationFrame(resolve));

/** Waits until everything has loaded and opening animations are over, at most 8 s. */
async function waitUntilIdle(): Promise<void> {
  const start = getTimer();
  let idleSince = start;
  let frames = 0;
  while (getTimer() - start < TIMEOUT_MS && (frames < MOTION_FRAMES || getTimer() - idleSince < MOTION_MS)) {
    await nextFrame();
    frames++;
    if (!AssetManager.instance.isLoading && !areFontsLoading()) continue;
    idleSince = getTimer();
    frames = 0;
  }
}

/** Waits until no asset is loading. */
async function waitUntilLoaded(): Promise<void> {
  do await nextFrame();
  while (AssetManager.instance.isLoading);
}

/** A scrollable list looks broken if less than this is visible or hidden of the last visible cell. */
const MIN_VISIBLE_PX = 14;
/** Reports a list whose last visible cell is clipped badly. */
function findClippedCell({ name, children, scrollPane: pane }: UIList): string[] {
  if (!pane) return [];
  const ends: [end: number, from: (cell: UIObject) => number, length: (cell: UIObject) => number][] = [
    [pane.posX + pane.viewWidth, (cell) => cell.x, (cell) => cell.width],
    [pane.posY + pane.viewHeight, (cell) => cell.y, (cell) => cell.height],
  ];
  return ends.flatMap(([end, from, length]) => {
    const last = children.find((cell) => from(cell) < end && from(cell) + length(cell) > end);
    const visible = last ? Math.round(end - from(last)) : 0;
    const isCut = last && visible > 0 && Math.min(visible, length(last) - visible) < MIN_VISIBLE_PX;
    return isCut ? [`${name} ends with ${visible} of ${length(last)}`] : [];
  });
}

/** Height of plates: small backgrounds behind a single text. Higher images are cards or panels. */
const PLATE_HEIGHT = { least: 24, most: 140 };
/** Minimum ratio between the smaller and the larger margin of a text on its plate. */
const MIN_MARGIN_RATIO = 0.3;
const VERTICAL_ALIGN = { top: 0, middle: 0.5, bottom: 1 };
function isPlate({ width, height, displayObject: node }: UIObject): boolean {
  const stretches = [node, ...node.children].some(
    (candidate) => candidate instanceof ImageNode && candidate.picture?.nineSlice,
  );
  return stretches && width > 2 * height && height >= PLATE_HEIGHT.least && height <= PLATE_HEIGHT.most;
}
/** Reports texts that aren't centred vertically on their plate. Ignores plates with several texts. */
function findOffCenterTexts({ children }: UIComponent): string[] {
  const shown = children.filter(({ finalVisible }) => finalVisible);
  return shown.filter(isPlate).flatMap((plate) => {
    const texts = shown.flatMap((candidate) => {
      const text = candidate instanceof UIText ? candidate : null;
      if (!text && !(candidate instanceof UIComponent)) return [];
      const textHeight = text?.textHeight ?? candidate.height;
      const top =
        candidate.y + (text ? (candidate.height - textHeight) * VERTICAL_ALIGN[text.node.format.valign] : 0);
      const middle = candidate.x + candidate.width / 2;
      const isOn = middle > plate.x && middle < plate.x + plate.width;
      return textHeight > 0 && isOn && top + textHeight > plate.y && top < plate.y + plate.height
        ? [{ text: text?.text, above: top - plate.y, below: plate.y + plate.height - top - textHeight }]
        : [];
    });
    const [{ text = '', above: marginTop = 0, below: marginBottom = 0 } = {}] = texts;
    return text &&
      texts.length === 1 &&
      Math.min(marginTop, marginBottom) < MIN_MARGIN_RATIO * Math.max(marginTop, marginBottom)
      ? [
          `"${text}" has ${Math.round(marginTop)} above it and ${Math.round(marginBottom)} below it on its plate`,
        ]
      : [];
  });
}

/** Figures look blurred if their textures are enlarged more than this. */
const MAX_ENLARGEMENT = 1.6;
function enlargementOf({ view }: SkeletonNode): number {
  const { a, b } = view.worldTransform;
  const scale = Math.hypot(a, b) * displaySettings.density;
  const enlarged = view.parts.flatMap(({ positions, uvs, texture, attributeOffset, attributeSize }) => {
    const { pixelWidth, pixelHeight } = texture.source;
    return Array.from({ length: attributeSize / 4 }, (_, quad) => {
      const i = 2 * (attributeOffset + 4 * quad);
      const textureLength = Math.hypot(
        (uvs[i + 2] - uvs[i]) * pixelWidth,
        (uvs[i + 3] - uvs[i + 1]) * pixelHeight,
      );
      return (
        textureLength &&
        (scale * Math.hypot(positions[i + 2] - positions[i], positions[i + 3] - positions[i + 1])) /
          textureLength
      );
    });
  });
  return Math.max(...enlarged);
}

/** Reports text overflow, off-centre texts, blurred figures and badly clipped lists. */
function findLayoutErrors(): string[] {
  const findings: string[] = [];
  const visit = (node: Node): void => {
    if (!node.visible || node.alpha === 0) return;
    if (node instanceof TextNode && node.width > 0 && node.height > 0) {
      const textSize = [node.textWidth, node.textHeight].map(Math.round);
      const boxSize = [node.width, node.height].map(Math.round);
      if (textSize.some((length, i) => length > boxSize[i] + MAX_OVERFLOW_PX))
        findings.push(`"${node.text}" needs ${textSize.join(' × ')} and has ${boxSize.join(' × ')}`);
    }
    // Effects are exempt: they are soft at any size.
    if (node instanceof SkeletonNode && /^res\/battle\/role\/(?!effect)/.test(node.skeleton.name)) {
      const enlargement = enlargementOf(node);
      if (enlargement > MAX_ENLARGEMENT)
        findings.push(`${node.skeleton.name} is drawn at ${enlargement.toFixed(1)} times its pixels`);
    }
    if (node.owner instanceof UIList) findings.push(...findClippedCell(node.owner));
    if (node.owner instanceof UIComponent) findings.push(...findOffCenterTexts(node.owner));
    for (const child of node.children) visit(child);
  };
  visit(LayerManager.instance.stage);
  return findings;
}

const screenPreview = {
  game,
  waitUntilIdle: waitUntilIdle,
  waitUntilLoaded: waitUntilLoaded,
  /** Texture memory of figures and effects. */
  skeletonTextureBytes: (): number =>
    AssetManager.instance
      .usingAssets()
      .reduce((sum, { url, size }) => (url.startsWith('res/battle/avatar/') ? sum + size : sum), 0),
  /** Closes everything above the lobby, and disables offers. */
  async clear(): Promise<void> {
    PopupModuleMgr.me.startPopup = () => {};
    GameModuleMgr.me.closeModuleAll();
    // Close dialogs of the simulated platform. Their first button is "cancel".
    for (const cover of document.querySelectorAll('.host-cover')) cover.querySelector('button')?.click();
    game.open(ModuleId.Challenge);
    await nextFrame();
  },
  async open(module: string, index: number): Promise<void> {
    const { getArgument, openScreen } = scenesOf(module)[index];
    if (openScreen) await openScreen(game);
    else game.open(idOf(module), getArgument?.(game));
  },
  /** Opens a scene, and returns its layout errors. */
  async show(module: string, index: number): Promise<string[]> {
    await screenPreview.clear();
    await screenPreview.open(module, index);
    await waitUntilIdle();
    return findLayoutErrors();
  },
  pauseClock(): void {
    pausedClock = { now: performance.now(), frames: [] };
  },
  async step(ms: number): Promise<void> {
    for (let remaining = ms; pausedClock && remaining > 0; remaining -= STEP_MS) {
      pausedClock.now += Math.min(remaining, STEP_MS);
      for (const callback of pausedClock.frames.splice(0)) callback(pausedClock.now);
      await new Promise((resolve) => setTimeout(resolve, STEP_WAIT_MS));
    }
  },
  resumeClock(): void {
    if (!pausedClock) return;
    const { now, frames } = pausedClock;
    pausedMs = realNow() - now;
    pausedClock = null;
    for (const callback of frames) requestAnimationFrame(callback);
  },
};
declare global {
  interface Window {
    screenPreview: typeof screenPreview;
  }
}
BootTaskUtils.loadFGuiPkg(() => {
  addUnopened();
  window.screenPreview = screenPreview;
}, '.cache/unopened/screens.bin');
