// Browser side of the screenshots: opens screen variants in the running game, controls its clock, and detects layout errors.

import { getTimer } from '../../src/base/getTimer';
import { FeatureId } from '../../src/data/features';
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
import { PopupModuleMgr } from '../../src/game/popup/popupModuleMgr';
import { GameModuleMgr } from '../../src/game/registry/gameModuleMgr';
import { serviceOf } from '../../src/game/registry/serviceMgr';
import { BootTaskUtils } from '../../src/projectCore/config/bootTaskUtils';
import { type Game, idOf, screenVariantsOf } from './screenVariants';
import { addUnshippedScreens } from './unshipped';

/**
 * Opening animations have ended after this time and this number of frames without loading. Slow hosts render few frames
 * in that time, so that both are needed.
 */
const ANIMATION_MS = 900;
const ANIMATION_FRAMES = 6;
const IDLE_TIMEOUT_MS = 8000;
/** Tolerance for text overflow, because glyphs are smaller than their line height. */
const MAX_OVERFLOW_PX = 6;

// Replaces the page's clock, so that animations can be captured frame by frame. While the clock is paused, animation
// frames only run in `step`.
const realNow = performance.now.bind(performance);
const realFrame = window.requestAnimationFrame.bind(window);
let pausedClock: { now: number; frameCallbacks: FrameRequestCallback[] } | null = null;
/** Total time for which the clock was paused. */
let pausedMs = 0;
performance.now = () => pausedClock?.now ?? realNow() - pausedMs;
window.requestAnimationFrame = (callback) => {
  if (pausedClock) return pausedClock.frameCallbacks.push(callback);
  return realFrame(() => {
    // The clock may have been paused after the request.
    if (pausedClock) pausedClock.frameCallbacks.push(callback);
    else callback(performance.now());
  });
};
/** Duration of the animation frames that `step` runs. */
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
  let idleFrames = 0;
  while (getTimer() - start < IDLE_TIMEOUT_MS) {
    if (idleFrames >= ANIMATION_FRAMES && getTimer() - idleSince >= ANIMATION_MS) return;
    await nextFrame();
    idleFrames++;
    if (AssetManager.instance.isLoading || areFontsLoading()) {
      idleSince = getTimer();
      idleFrames = 0;
    }
  }
}

/** Waits until no asset is loading. */
async function waitUntilLoaded(): Promise<void> {
  do await nextFrame();
  while (AssetManager.instance.isLoading);
}

/** Minimum length of the visible part and of the hidden part of a clipped cell. Shorter parts look like errors. */
const MIN_CELL_PART_PX = 14;
/** Returns a message for each axis on which the last visible cell of a list is clipped badly. */
function describeClippedCells({ name, children, scrollPane }: UIList): string[] {
  if (!scrollPane) return [];
  const { posX, posY, viewWidth, viewHeight } = scrollPane;
  // Both axes: end of the visible area, and the cells with their start and length.
  const axes = [
    { end: posX + viewWidth, cells: children.map(({ x, width }) => ({ start: x, length: width })) },
    { end: posY + viewHeight, cells: children.map(({ y, height }) => ({ start: y, length: height })) },
  ];
  return axes.flatMap(({ end, cells }) => {
    const clippedCell = cells.find(({ start, length }) => start < end && start + length > end);
    if (!clippedCell) return [];
    const { start, length } = clippedCell;
    const visibleLength = Math.round(end - start);
    const isClippedBadly =
      visibleLength > 0 && Math.min(visibleLength, length - visibleLength) < MIN_CELL_PART_PX;
    return isClippedBadly ? [`${name} ends with ${visibleLength} of ${length}`] : [];
  });
}

/** Height of text backgrounds. Higher images are cards or panels with several elements. */
const TEXT_BACKGROUND_HEIGHT = { min: 24, max: 140 };
/** Minimum ratio between the smaller and the larger vertical margin of a text on its background. */
const MIN_MARGIN_RATIO = 0.3;
/** Fraction of the free height that is above the text. */
const VERTICAL_ALIGN = { top: 0, middle: 0.5, bottom: 1 };
function isTextBackground({ width, height, displayObject: node }: UIObject): boolean {
  const isNineSlice = [node, ...node.children].some(
    (candidate) => candidate instanceof ImageNode && candidate.image?.nineSlice,
  );
  const { min, max } = TEXT_BACKGROUND_HEIGHT;
  return isNineSlice && width > 2 * height && height >= min && height <= max;
}
/** Distances of a text from the upper and lower edge of its background. */
interface TextMargins {
  text?: string;
  above: number;
  below: number;
}
/** Returns the margins of a text, if it is on this background. Components count as texts, because they may contain some. */
function measureMargins(object: UIObject, background: UIObject): TextMargins[] {
  const text = object instanceof UIText ? object : null;
  if (!text && !(object instanceof UIComponent)) return [];
  const height = text?.textHeight ?? object.height;
  const top = object.y + (text ? (object.height - height) * VERTICAL_ALIGN[text.node.format.valign] : 0);
  const centerX = object.x + object.width / 2;
  const bottom = top + height;
  const backgroundBottom = background.y + background.height;
  const isOnBackground =
    centerX > background.x &&
    centerX < background.x + background.width &&
    bottom > background.y &&
    top < backgroundBottom;
  if (height <= 0 || !isOnBackground) return [];
  return [{ text: text?.text, above: top - background.y, below: backgroundBottom - bottom }];
}
/** Returns messages about texts that aren't centred vertically on a background of their own. */
function describeOffCenterTexts({ children }: UIComponent): string[] {
  const visibleChildren = children.filter(({ isEffectivelyVisible }) => isEffectivelyVisible);
  return visibleChildren.filter(isTextBackground).flatMap((background) => {
    const texts = visibleChildren.flatMap((child) => measureMargins(child, background));
    if (texts.length !== 1 || !texts[0].text) return [];
    const { text, above, below } = texts[0];
    return Math.min(above, below) < MIN_MARGIN_RATIO * Math.max(above, below)
      ? [`"${text}" has ${Math.round(above)} above it and ${Math.round(below)} below it on its background`]
      : [];
  });
}

/** Characters look blurred if their textures are enlarged more than this. */
const MAX_ENLARGEMENT = 1.6;
/** Returns the length of a part's first edge. `coordinates` contains x and y of its vertices, from index `i`. */
const getEdgeLength = (coordinates: ArrayLike<number>, i: number, scaleX = 1, scaleY = 1): number =>
  Math.hypot(
    (coordinates[i + 2] - coordinates[i]) * scaleX,
    (coordinates[i + 3] - coordinates[i + 1]) * scaleY,
  );
/** Returns the largest ratio between the size on the screen and the size in the texture, for all parts of a character. */
function enlargementOf({ view }: SkeletonNode): number {
  const { a, b } = view.worldTransform;
  const scale = Math.hypot(a, b) * displaySettings.resolution;
  const enlargements = view.meshes.flatMap(({ positions, uvs, texture, attributeOffset, attributeSize }) => {
    const { pixelWidth, pixelHeight } = texture.source;
    // Each part is a quad of four vertices.
    return Array.from({ length: attributeSize / 4 }, (_, quad) => {
      const i = 2 * (attributeOffset + 4 * quad);
      const textureLength = getEdgeLength(uvs, i, pixelWidth, pixelHeight);
      const screenLength = scale * getEdgeLength(positions, i);
      return textureLength === 0 ? 0 : screenLength / textureLength;
    });
  });
  return Math.max(...enlargements);
}

function describeOverflow(node: TextNode): string[] {
  if (node.width <= 0 || node.height <= 0) return [];
  const [width, height] = [Math.round(node.width), Math.round(node.height)];
  const [textWidth, textHeight] = [Math.round(node.textWidth), Math.round(node.textHeight)];
  const overflows = textWidth > width + MAX_OVERFLOW_PX || textHeight > height + MAX_OVERFLOW_PX;
  return overflows ? [`"${node.text}" needs ${textWidth} × ${textHeight} and has ${width} × ${height}`] : [];
}

function describeBlur(node: SkeletonNode): string[] {
  const { name } = node.skeleton;
  // Only characters must be sharp, because effects are soft at any size.
  const isCharacter = /^res\/battle\/role\/(?!effect)/.test(name);
  if (!isCharacter) return [];
  const enlargement = enlargementOf(node);
  return enlargement > MAX_ENLARGEMENT
    ? [`${name} is drawn at ${enlargement.toFixed(1)} times its pixels`]
    : [];
}

/** Reports text overflow, off-centre texts, blurred characters and badly clipped lists below a node. */
function findLayoutErrors(node: Node): string[] {
  if (!node.visible || node.alpha === 0) return [];
  return [
    ...(node instanceof TextNode ? describeOverflow(node) : []),
    ...(node instanceof SkeletonNode ? describeBlur(node) : []),
    ...(node.owner instanceof UIList ? describeClippedCells(node.owner) : []),
    ...(node.owner instanceof UIComponent ? describeOffCenterTexts(node.owner) : []),
    ...node.children.flatMap(findLayoutErrors),
  ];
}

/** API for the process that controls the browser. */
const screenPreview = {
  game,
  waitUntilIdle,
  waitUntilLoaded,
  /** Texture memory of characters and effects. */
  skeletonTextureBytes: (): number =>
    AssetManager.instance
      .usingAssets()
      .reduce((sum, { url, size }) => (url.startsWith('res/battle/avatar/') ? sum + size : sum), 0),
  /** Closes everything above the lobby, and disables offers. */
  async clear(): Promise<void> {
    PopupModuleMgr.me.startPopup = () => {};
    // Close dialogs of the simulated platform. Their first button is "cancel", or opens the reward of a finished ad.
    const platformDialogs = document.querySelectorAll('.page-backdrop');
    for (const dialog of platformDialogs) dialog.querySelector('button')?.click();
    if (platformDialogs.length > 0) await waitUntilIdle();
    GameModuleMgr.me.closeModuleAll();
    game.open(FeatureId.Challenge);
    await nextFrame();
  },
  /** Opens a screen variant: with its own function, or by opening the screen with the argument of the variant. */
  async open(module: string, index: number): Promise<void> {
    const { getArgument, openScreen } = screenVariantsOf(module)[index];
    if (openScreen) await openScreen(game);
    else game.open(idOf(module), getArgument?.(game));
  },
  /** Opens a screen variant, and returns its layout errors. */
  async show(module: string, index: number): Promise<string[]> {
    await screenPreview.clear();
    await screenPreview.open(module, index);
    await waitUntilIdle();
    return findLayoutErrors(LayerManager.instance.stage);
  },
  pauseClock(): void {
    pausedClock = { now: performance.now(), frameCallbacks: [] };
  },
  /** Advances the paused clock. */
  async step(ms: number): Promise<void> {
    for (let remaining = ms; pausedClock && remaining > 0; remaining -= STEP_MS) {
      pausedClock.now += Math.min(remaining, STEP_MS);
      for (const callback of pausedClock.frameCallbacks.splice(0)) callback(pausedClock.now);
      await new Promise((resolve) => setTimeout(resolve, STEP_WAIT_MS));
    }
  },
  /** Continues at the time at which the clock was paused, with the pending animation frames. */
  resumeClock(): void {
    if (!pausedClock) return;
    const { now, frameCallbacks } = pausedClock;
    pausedMs = realNow() - now;
    pausedClock = null;
    for (const callback of frameCallbacks) requestAnimationFrame(callback);
  },
};
declare global {
  interface Window {
    screenPreview: typeof screenPreview;
  }
}
BootTaskUtils.loadFGuiPkg(() => {
  addUnshippedScreens();
  window.screenPreview = screenPreview;
}, '.cache/unshipped/screens.bin');
