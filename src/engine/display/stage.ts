// The root of the display tree: a portrait picture of 640 logical pixels in width, as high as the screen allows
// within its bounds, in the middle of the page.

import { extensions, type RenderGroup, type Texture, WebGLRenderer } from 'pixi.js';
import 'pixi.js/filters';
import { dropGlyphs } from '../text/glyphs';
import { displaySettings } from './displaySettings';
import { FrameLoop } from './frameLoop';
import { Node, updateCachedTextures } from './node';
import { PointerManager } from './pointer';
import { QuadBatcher } from './quadBatcher';
import { QuadPipe } from './quadView';
import { flushRedraws } from './redraw';

interface StageOptions {
  /** Element that the stage fills. */
  holder: HTMLElement;
  width: number;
  height: number;
  /** Bounds of height to width. */
  minRatio: number;
  maxRatio: number;
  background: string;
}

const STAGE_RESIZE = 'resize';
const MAX_DENSITY = 3;
/**
 * Pictures in one drawing command. The shader looks through them at every pixel: with the usual 16 a frame takes weak
 * devices half as long again, and the few more commands cost nothing.
 */
const MAX_BATCH_TEXTURES = 4;
extensions.add(QuadBatcher, QuadPipe);

/** Something in the group has changed since the last picture. */
function hasChanged(group: RenderGroup): boolean {
  return (
    group.structureDidChange ||
    group.childrenRenderablesToUpdate.index > 0 ||
    Object.values(group.childrenToUpdate).some(({ index }) => index > 0) ||
    group.renderGroupChildren.some(hasChanged)
  );
}

/** Pixels of the screen for a CSS pixel. */
const getPixelRatio = (): number => window.devicePixelRatio || 1;

export class Stage extends Node {
  readonly pointer = new PointerManager(this);
  /** 60 or 30 calls of `onFrame` a second. */
  frameRate = 60;
  /** Everything that moves is driven from here. */
  onFrame: (now: number) => void = () => {};
  canvas!: HTMLCanvasElement;
  readonly renderer = new WebGLRenderer();
  /** Holds what the page itself must draw: the field that is being written in. */
  overlay!: HTMLElement;
  /** CSS pixels for a logical pixel. */
  cssScale = 1;
  private _options!: StageOptions;
  private _drawn = false;
  /** The page shows through until a layer holds something. */
  private _blank = true;
  /** Pixels of the screen for a CSS pixel when the stage was laid out. */
  private _devicePixels = 1;
  private readonly _loop = new FrameLoop((now) => this.onFrame(now));

  constructor() {
    super();
    this.stage = this;
    this.touchEnabled = true;
  }

  /** Where the pointer was last. */
  get mouseX(): number {
    return this.pointer.mouseX;
  }
  get mouseY(): number {
    return this.pointer.mouseY;
  }

  async start(options: StageOptions): Promise<void> {
    this._options = options;
    const { height, density } = this.measurePage();
    await this.renderer.init({
      preferWebGLVersion: 1,
      // The library would fetch parts that the game doesn't use, one after the other.
      skipExtensionImports: true,
      width: options.width,
      height,
      resolution: density,
      backgroundColor: options.background,
      // Where pixels are small, drawn forms need no smoothing.
      antialias: getPixelRatio() < 2,
    });
    this.canvas = this.renderer.canvas;
    const limit = (): void =>
      void Object.assign(this.renderer.limits, { maxBatchableTextures: MAX_BATCH_TEXTURES });
    limit();
    // The renderer begins anew then.
    this.canvas.addEventListener('webglcontextrestored', limit);
    const { gl } = this.renderer;
    displaySettings.longestSide = gl.getParameter(gl.MAX_TEXTURE_SIZE);
    const frame = document.createElement('div');
    frame.className = 'stage blank';
    frame.style.position = 'relative';
    this.canvas.style.display = 'block';
    this.overlay = document.createElement('div');
    Object.assign(this.overlay.style, {
      position: 'absolute',
      inset: '0',
      overflow: 'hidden',
      pointerEvents: 'none',
    });
    frame.append(this.canvas, this.overlay);
    options.holder.appendChild(frame);
    this.pointer.attach(this.canvas);
    this.layout();
    /** The size of the page's part for which the stage is laid out. */
    let room = { width: 0, height: 0 };
    new ResizeObserver(() => {
      const { holder } = options;
      const field = document.activeElement;
      const isWriting = navigator.maxTouchPoints > 0 && this.overlay.contains(field);
      // In some hosts the keyboard takes its room from the page: the stage keeps its size and moves up.
      if (isWriting && holder.clientWidth === room.width && holder.clientHeight < room.height)
        this.positionCanvas(field);
      else {
        this.layout();
        room = { width: holder.clientWidth, height: holder.clientHeight };
      }
    }).observe(options.holder);
    // Some browsers forget the picture of a page that nobody sees.
    document.addEventListener('visibilitychange', () => {
      this._drawn = false;
    });
    const refresh = (now: number) => {
      requestAnimationFrame(refresh);
      // The browser has taken the graphics away: nothing goes on that nobody sees.
      if (this.renderer.context.isLost) {
        this._drawn = false;
        return;
      }
      // The window may have moved to another screen.
      if (this._devicePixels !== getPixelRatio()) this.layout();
      if (!this._loop.refresh(now, this.frameRate)) return;
      this.pointer.checkTapTarget();
      if (this.needsRender()) this.render();
    };
    requestAnimationFrame(refresh);
  }

  /** The graphics card gets a picture at once, instead of with the first frame that shows it. */
  upload(picture: Texture): void {
    this.renderer.texture.initSource(picture.source);
  }

  /** While nothing moves, the last picture stays: that spares the battery. */
  private needsRender(): boolean {
    flushRedraws();
    return !this._drawn || hasChanged(this.view.renderGroup);
  }
  render(): void {
    this._drawn = true;
    flushRedraws();
    updateCachedTextures();
    this.renderer.render(this.view);
    if (this._blank && this.children.some((layer) => layer.numChildren > 0)) {
      this._blank = false;
      this.canvas.parentElement!.classList.remove('blank');
    }
  }

  /** Logical height and sharpness for the room that the page gives. */
  private measurePage(): { height: number; pixels: number; density: number } {
    const { holder, width, minRatio, maxRatio } = this._options;
    const room = { width: holder.clientWidth || width, height: holder.clientHeight || width * minRatio };
    const ratio = Math.min(maxRatio, Math.max(minRatio, room.height / room.width));
    // Whole pixels of the screen, or the browser would blur the picture.
    const pixels = Math.floor(Math.min(room.width, room.height / ratio) * getPixelRatio());
    return { height: Math.round(width * ratio), pixels, density: densityFor(pixels / width) };
  }

  private layout(): void {
    const { width } = this._options;
    const { height, pixels, density } = this.measurePage();
    const devicePixels = getPixelRatio();
    this._devicePixels = devicePixels;
    this.cssScale = pixels / devicePixels / width;
    if (height !== this.height || width !== this.width || density !== displaySettings.density) {
      this.width = width;
      this.height = height;
      const sharper = density !== displaySettings.density;
      displaySettings.density = density;
      this.renderer.resize(width, height, density);
      if (sharper) dropGlyphs();
      this.fire(STAGE_RESIZE);
    }
    const shrunk = pixels / this.canvas.width / devicePixels;
    this.canvas.style.width = `${this.canvas.width * shrunk}px`;
    this.canvas.style.height = `${this.canvas.height * shrunk}px`;
    this.positionCanvas();
    this.render();
  }

  /**
   * The page centres the stage, maybe between two pixels. The field that is being written in comes to the middle of the
   * page, as far as the stage reaches.
   */
  private positionCanvas(field: Element | null = null): void {
    const frame = this.canvas.parentElement!;
    frame.style.translate = '';
    const { left, top, bottom } = frame.getBoundingClientRect();
    let up = 0;
    if (field) {
      const page = this._options.holder.getBoundingClientRect();
      const written = field.getBoundingClientRect();
      const wanted = (written.top + written.bottom - page.top - page.bottom) / 2;
      up = Math.max(top - page.top, Math.min(bottom - page.bottom, wanted));
    }
    const pixels = this._devicePixels;
    const shift = (at: number, to = at): string => `${Math.round(to * pixels) / pixels - at}px`;
    frame.style.translate = `${shift(left)} ${shift(top, top - up)}`;
  }
}

/** A picture smaller than its logical size is drawn a whole number of times larger: it then shrinks cleanly. */
function densityFor(pixels: number): number {
  return pixels < 1 ? pixels * Math.ceil(1 / pixels) : Math.min(MAX_DENSITY, pixels);
}
