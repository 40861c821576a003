import { type Container, extensions, type RenderGroup, type Texture, WebGLRenderer } from 'pixi.js';
import 'pixi.js/filters';
import { QuadBatcher } from '../render/quadBatcher';
import { QuadPipe } from '../render/quadView';
import { flushRedraws } from '../render/redraw';
import { evictGlyphs } from '../text/glyphs';
import { displaySettings } from './displaySettings';
import { FrameLoop } from './frameLoop';
import { Node, updateCachedTextures } from './node';
import { PointerManager } from './pointer';

interface StageOptions {
  /** Parent element. The stage gets as large as it allows. */
  parentElement: HTMLElement;
  width: number;
  height: number;
  /** Limits of height divided by width. */
  minAspectRatio: number;
  maxAspectRatio: number;
  background: string;
}

const STAGE_RESIZE = 'resize';
/** Maximum number of canvas pixels per logical pixel. */
const MAX_RESOLUTION = 3;
/**
 * Textures per draw call. The shader tests them one by one for every pixel: with the default of 16, frames take 50 %
 * longer on weak devices, and a few more draw calls cost nothing.
 */
const MAX_BATCH_TEXTURES = 4;
extensions.add(QuadBatcher, QuadPipe);

/** Bit of `globalDisplayStatus`. The others are also unset for views that are drawn, such as masks. */
const VISIBLE = 0b010;
/** True if the view and its ancestors were visible in the last rendered frame. */
const wasVisible = (view: Container): boolean => (view.globalDisplayStatus & VISIBLE) > 0;

/** True if the list of changed views contains a visible one. */
function hasVisible({ list, index }: { list: Container[]; index: number }): boolean {
  for (let i = 0; i < index; i++) if (wasVisible(list[i])) return true;
  return false;
}
/**
 * True if anything visible in the group has changed since the last rendered frame. Showing or hiding a view changes the
 * structure. Reads the lists in which the renderer collects its own changes, because it has no public API for this.
 */
function hasChanged(group: RenderGroup): boolean {
  return (
    group.structureDidChange ||
    hasVisible(group.childrenRenderablesToUpdate) ||
    Object.values(group.childrenToUpdate).some(hasVisible) ||
    group.renderGroupChildren.some((child) => wasVisible(child.root) && hasChanged(child))
  );
}

/** Returns the number of screen pixels per CSS pixel. */
const getPixelRatio = (): number => window.devicePixelRatio || 1;

/**
 * Root of the display tree: a portrait canvas, 640 logical pixels wide, and as tall as the page and the limits allow.
 */
export class Stage extends Node {
  readonly pointer = new PointerManager(this);
  /** Calls of `onFrame` per second, 60 or 30. */
  frameRate = 60;
  /** Called once per frame. Drives all animations. */
  onFrame: (now: number) => void = () => {};
  readonly renderer = new WebGLRenderer();
  // `start` sets the next three.
  canvas!: HTMLCanvasElement;
  /** Layer for HTML elements above the canvas, such as the focused text field. */
  overlay!: HTMLElement;
  private _options!: StageOptions;
  /** CSS pixels per logical pixel. */
  cssScale = 1;
  /** True if the next frame must be rendered, even if nothing on the stage has changed. */
  private _isOutdated = true;
  /** True until a layer has content. The stage is transparent until then. */
  private _isBlank = true;
  /** Screen pixels per CSS pixel at the last layout. */
  private _pixelRatio = 1;
  private readonly _loop = new FrameLoop((now) => this.onFrame(now));

  constructor() {
    super();
    this.stage = this;
    this.touchEnabled = true;
  }

  /** Last known position of the pointer. */
  get mouseX(): number {
    return this.pointer.mouseX;
  }
  get mouseY(): number {
    return this.pointer.mouseY;
  }

  async start(options: StageOptions): Promise<void> {
    this._options = options;
    await this.startRenderer();
    this.createElements();
    this.pointer.attach(this.canvas, options.parentElement);
    this.layout();
    this.watchPageSize();
    // Some browsers discard the canvas content of hidden pages.
    document.addEventListener('visibilitychange', () => {
      this._isOutdated = true;
    });
    requestAnimationFrame(this._refresh);
  }

  private async startRenderer(): Promise<void> {
    const { width, background } = this._options;
    const { height, resolution } = this.measurePage();
    await this.renderer.init({
      preferWebGLVersion: 1,
      // The library would load modules that the game doesn't use, one after the other.
      skipExtensionImports: true,
      width,
      height,
      resolution,
      backgroundColor: background,
      // Shapes need no antialiasing on high-density displays.
      antialias: getPixelRatio() < 2,
    });
    this.canvas = this.renderer.canvas;
    const limitTextures = (): void =>
      void Object.assign(this.renderer.limits, { maxBatchableTextures: MAX_BATCH_TEXTURES });
    limitTextures();
    // The renderer resets its limits when the WebGL context is restored.
    this.canvas.addEventListener('webglcontextrestored', limitTextures);
    const { gl } = this.renderer;
    displaySettings.maxTextureSize = gl.getParameter(gl.MAX_TEXTURE_SIZE);
  }

  /** Adds the canvas to the page, with the overlay above it. */
  private createElements(): void {
    const wrapper = document.createElement('div');
    wrapper.className = 'stage blank';
    wrapper.style.position = 'relative';
    this.canvas.style.display = 'block';
    this.overlay = document.createElement('div');
    Object.assign(this.overlay.style, {
      position: 'absolute',
      inset: '0',
      overflow: 'hidden',
      pointerEvents: 'none',
    });
    wrapper.append(this.canvas, this.overlay);
    this._options.parentElement.appendChild(wrapper);
  }

  private watchPageSize(): void {
    const { parentElement } = this._options;
    /** Size of the parent element at the last layout. */
    let lastWidth = 0;
    let lastHeight = 0;
    new ResizeObserver(() => {
      const { clientWidth, clientHeight } = parentElement;
      const focused = document.activeElement;
      const isTyping = navigator.maxTouchPoints > 0 && this.overlay.contains(focused);
      // On some hosts the on-screen keyboard shrinks the page. The stage then keeps its size and moves up.
      if (isTyping && clientWidth === lastWidth && clientHeight < lastHeight) {
        this.positionCanvas(focused);
        return;
      }
      this.layout();
      lastWidth = parentElement.clientWidth;
      lastHeight = parentElement.clientHeight;
    }).observe(parentElement);
  }

  /** Called on every display refresh. Runs the frames that are due, and renders if anything has changed. */
  private readonly _refresh = (now: number): void => {
    requestAnimationFrame(this._refresh);
    // No frames run until a lost WebGL context is restored, or if a message has replaced the canvas. Frames that can't be
    // displayed would pile up on the GPU, and delay a reload of the page.
    if (this.renderer.context.isLost || !this.canvas.isConnected) {
      this._isOutdated = true;
      return;
    }
    // The browser may have been moved to a screen with another pixel ratio.
    if (this._pixelRatio !== getPixelRatio()) this.layout();
    if (!this._loop.refresh(now, this.frameRate)) return;
    this.pointer.checkTapTarget();
    if (this.needsRender()) this.render();
  };

  /** Uploads a texture to the GPU now, instead of when it is first drawn. */
  upload(texture: Texture): void {
    this.renderer.texture.initSource(texture.source);
  }

  /** Returns false if nothing has changed. Skipping such frames saves battery. */
  private needsRender(): boolean {
    flushRedraws();
    return this._isOutdated || hasChanged(this.view.renderGroup);
  }
  render(): void {
    this._isOutdated = false;
    flushRedraws();
    updateCachedTextures();
    this.renderer.render(this.view);
    if (this._isBlank && this.children.some((layer) => layer.numChildren > 0)) {
      this._isBlank = false;
      this.canvas.parentElement!.classList.remove('blank');
    }
  }

  /** Returns the logical height, the width in screen pixels and the canvas resolution that fit the page. */
  private measurePage(): { height: number; widthPx: number; resolution: number } {
    const { parentElement, width, minAspectRatio, maxAspectRatio } = this._options;
    const availableSize = {
      width: parentElement.clientWidth || width,
      height: parentElement.clientHeight || width * minAspectRatio,
    };
    const ratio = Math.min(
      maxAspectRatio,
      Math.max(minAspectRatio, availableSize.height / availableSize.width),
    );
    // Whole screen pixels, because the browser would blur the canvas otherwise.
    const widthPx = Math.floor(Math.min(availableSize.width, availableSize.height / ratio) * getPixelRatio());
    return { height: Math.round(width * ratio), widthPx, resolution: getCanvasResolution(widthPx / width) };
  }

  private layout(): void {
    const { width } = this._options;
    const { height, widthPx, resolution } = this.measurePage();
    const pixelRatio = getPixelRatio();
    this._pixelRatio = pixelRatio;
    this.cssScale = widthPx / pixelRatio / width;
    const resolutionChanged = resolution !== displaySettings.resolution;
    if (height !== this.height || width !== this.width || resolutionChanged) {
      this.width = width;
      this.height = height;
      displaySettings.resolution = resolution;
      this.renderer.resize(width, height, resolution);
      if (resolutionChanged) evictGlyphs();
      this.fire(STAGE_RESIZE);
    }
    const cssPerCanvasPixel = widthPx / this.canvas.width / pixelRatio;
    this.canvas.style.width = `${this.canvas.width * cssPerCanvasPixel}px`;
    this.canvas.style.height = `${this.canvas.height * cssPerCanvasPixel}px`;
    this.positionCanvas();
    this.render();
  }

  /**
   * Aligns the stage to whole screen pixels, because the page may centre it between two. If a text field is given,
   * moves the stage so that the field is in the centre of the page, as far as possible.
   */
  private positionCanvas(focusedField: Element | null = null): void {
    const wrapper = this.canvas.parentElement!;
    wrapper.style.translate = '';
    const { left, top, bottom } = wrapper.getBoundingClientRect();
    let scrollUp = 0;
    if (focusedField) {
      const pageRect = this._options.parentElement.getBoundingClientRect();
      const fieldRect = focusedField.getBoundingClientRect();
      const distanceToCenter = (fieldRect.top + fieldRect.bottom - pageRect.top - pageRect.bottom) / 2;
      scrollUp = Math.max(top - pageRect.top, Math.min(bottom - pageRect.bottom, distanceToCenter));
    }
    const pixelRatio = this._pixelRatio;
    const roundToPixel = (position: number): number => Math.round(position * pixelRatio) / pixelRatio;
    wrapper.style.translate = `${roundToPixel(left) - left}px ${roundToPixel(top - scrollUp) - top}px`;
  }
}

/**
 * Returns the canvas resolution for a number of screen pixels per logical pixel. Multiplies values below 1 by an integer,
 * because the browser then scales the canvas down without artefacts.
 */
function getCanvasResolution(pixelsPerUnit: number): number {
  return pixelsPerUnit < 1
    ? pixelsPerUnit * Math.ceil(1 / pixelsPerUnit)
    : Math.min(MAX_RESOLUTION, pixelsPerUnit);
}
