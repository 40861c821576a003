// What the renderer gets for images, texts, shapes and clips, compared with a reviewed file: testing/drawing.txt.
// After an intended change: npx vitest run src/engine/drawing.test.ts -u, and read the difference.

import path from 'node:path';
import {
  type Container,
  Graphics,
  ImageSource,
  Rectangle,
  Texture,
  updateRenderGroupTransforms,
} from 'pixi.js';
import { beforeAll, expect, it, vi } from 'vitest';
import { FrameClipNode } from './anim/frameClipNode';
import { Skeleton } from './anim/skeleton';
import { SkeletonAnimator } from './anim/skeletonAnimator';
import type { SkeletonFile } from './anim/skeletonFormat';
import { displaySettings } from './display/displaySettings';
import type { Node } from './display/node';
import { setTextureLoader } from './display/textures';
import { QuadBatcher } from './render/quadBatcher';
import { QuadView } from './render/quadView';
import { flushRedraws } from './render/redraw';
import { setStartupFonts } from './text/fonts';
import { evictGlyphs } from './text/glyphs';
import type { ChildData, ItemData } from './ui/format';
import { addToStage, advanceTime, buildMain, createComponentItem, itemUrl } from './ui/testing/uiKit';
import type { UIObject } from './ui/uiObject';

const LETTERS = '攻击提升Abg18%,';
/** Index of the atlas with two texture pixels per logical pixel. */
const DENSE_ATLAS = 1;
/** Side of the atlas, in texture pixels. */
const ATLAS_SIZE = 200;
const WORDS_PER_VERTEX = 7;

const atlas = new Texture({ source: new ImageSource({ width: ATLAS_SIZE, height: ATLAS_SIZE }) });
const loadedFonts = new Set<object>();
/** What was drawn into the glyph atlas. */
const strokes: string[] = [];
/** A canvas on which Chinese characters are square, others half as wide, and those of bold fonts wider. */
function createCanvas(): object {
  const sizeOf = (): number => Number(/([\d.]+)px/.exec(context.font)?.[1]);
  const record =
    (name: string) =>
    (...values: unknown[]): void => {
      const { font, lineWidth, globalCompositeOperation: blend } = context;
      const style = name === 'strokeText' ? ` ${lineWidth} wide` : blend === 'source-over' ? '' : ` ${blend}`;
      strokes.push(
        `${name} ${values.join(' ')}${/Text/.test(name) ? ` ${font.split(' ', 2).join(' ')}${style}` : ''}`,
      );
    };
  const context: Record<string, any> = {
    font: '',
    lineWidth: 1,
    globalCompositeOperation: 'source-over',
    measureText(text: string) {
      const size = sizeOf() * (context.font.startsWith('700') ? 1.1 : 1);
      const kerning = text === 'Ab' ? size / 10 : 0;
      const width = [...text].reduce((sum, char) => sum + (char > 'ÿ' ? size : size / 2), -kerning);
      const descent = text === 'g' || text === ',' ? 0.2 * size : 0;
      return {
        width,
        actualBoundingBoxLeft: 0,
        actualBoundingBoxRight: width,
        actualBoundingBoxAscent: 0.8 * size,
        actualBoundingBoxDescent: descent,
      };
    },
    createLinearGradient: (...line: number[]) => {
      strokes.push(`gradient ${line}`);
      return { addColorStop: record('stop') };
    },
    ...Object.fromEntries(
      ['save', 'restore', 'beginPath', 'clip', 'fillRect'].map((name) => [name, () => {}]),
    ),
    ...Object.fromEntries(
      ['rect', 'translate', 'fillText', 'strokeText'].map((name) => [name, record(name)]),
    ),
  };
  return { width: 0, height: 0, getContext: () => context };
}

/** True if images arrive only after the component was built and drawn. */
let loadsLate = false;
const lateLoads: (() => void)[] = [];

beforeAll(async () => {
  vi.stubGlobal('document', { fonts: loadedFonts, createElement: createCanvas });
  class FontFace {
    load = async (): Promise<this> => this;
  }
  vi.stubGlobal('FontFace', FontFace);
  const fonts = ['Noto Sans SC 500', 'Noto Sans SC 700', 'Lilita One 400'].map((name) => ({
    family: name.slice(0, -4),
    weight: Number(name.slice(-3)),
    chars: LETTERS,
    data: '',
  }));
  await setStartupFonts(
    { fonts, families: [] },
    async () => Promise.reject(new Error('no fonts to load')),
    () => {},
  );
  setTextureLoader((_file, done) => {
    if (loadsLate) lateLoads.push(() => done(atlas));
    else done(atlas);
  });
});

const round = (value: number): number => Math.round(value * 10) / 10 + 0;
const hex = (value: number, digits = 8): string => value.toString(16).padStart(digits, '0');

/** Describes each quad by its corners on the stage and in its texture; both by two corners if it is upright. */
function* describeQuads(view: QuadView): Generator<string> {
  for (const part of view.meshes) {
    const floats = new Float32Array(part.attributeSize * WORDS_PER_VERTEX);
    const words = new Uint32Array(floats.buffer);
    QuadBatcher.prototype.packAttributes.call(null as never, part, floats, words, 0, 3);
    const { pixelWidth, pixelHeight } = part.texture.source;
    const corners = Array.from({ length: part.attributeSize }, (_, vertex) => {
      const [x, y, u, v] = floats.subarray(vertex * WORDS_PER_VERTEX);
      return { x: round(x), y: round(y), u: round(u * pixelWidth), v: round(v * pixelHeight) };
    });
    const [color, flags, mix] = words.subarray(4, WORDS_PER_VERTEX);
    yield `quads ${hex(color)}${mix ? ` mixed with ${hex(mix)}` : ''}, texture ${hex(flags, 1)}, ${part.blendMode}`;
    for (let i = 0; i < corners.length; i += 4) {
      const [a, b, c, d] = corners.slice(i, i + 4);
      const isUpright = a.y === b.y && b.x === c.x && c.y === d.y && d.x === a.x;
      const shown = isUpright ? [a, c] : [a, b, c, d];
      yield `  ${shown.map(({ x, y }) => `${x},${y}`).join(' ')} from ${shown.map(({ u, v }) => `${u},${v}`).join(' ')}`;
    }
    const used = part.indices.subarray(part.indexOffset, part.indexOffset + part.indexSize);
    expect(Math.max(...used)).toBe(part.attributeOffset + part.attributeSize - 1);
  }
}

function* describeGraphics(shape: Graphics): Generator<string> {
  const { x, y } = shape.getGlobalPosition();
  for (const { action, data } of shape.context.instructions) {
    const { color, alpha, width } = data.style as { color: number; alpha: number; width?: number };
    const path = 'path' in data ? data.path.instructions : [];
    const outline = path.map(({ action, data }) => `${action} ${data.flat().filter(Number.isFinite)}`);
    yield `${action} ${hex(color, 6)} ${round(alpha)}${width ? ` ${width} wide` : ''} at ${x},${y}: ${outline}`;
  }
}

function* describeView(view: Container): Generator<string> {
  if (!view.visible || !view.renderable) return;
  if (view.effects?.length) yield `with ${view.effects.map((effect) => effect.constructor.name)}`;
  if (view instanceof QuadView) yield* describeQuads(view);
  if (view instanceof Graphics) yield* describeGraphics(view);
  for (const child of view.children) yield* describeView(child);
}

const image = (id: string, more: Partial<ItemData> = {}): ItemData =>
  ({
    type: 'image',
    id,
    name: id,
    atlas: DENSE_ATLAS,
    rect: [20, 40, 60, 40],
    size: [30, 20],
    ...more,
  }) as ItemData;
const ITEMS = [
  image('plain'),
  image('nine', { nineSlice: [4, 6, 3, 5] }),
  image('tile', { tile: true }),
  image('trimmed', { size: [40, 30], offset: [6, 2] }),
  {
    type: 'clip',
    id: 'clip',
    name: 'clip',
    size: [30, 20],
    frameRate: 10,
    frames: [0, 60, 120].map((x) => ({ atlas: DENSE_ATLAS, rect: [x, 0, 60, 40], size: [30, 20] })),
  },
  {
    type: 'font',
    id: 'font',
    name: 'font',
    fontSize: 20,
    lineHeight: 24,
    tint: true,
    glyphs: [...'18'].map((char, i) => ({
      char,
      sprite: { atlas: DENSE_ATLAS, rect: [i * 20, 100, 20, 40], size: [14, 24], offset: [2, 1] },
      x: 1,
      y: 3,
      advance: 15,
    })),
  },
  createComponentItem(
    'window',
    [{ type: 'image', name: 'picture', src: itemUrl('plain'), position: [20, 5] }],
    {
      overflow: 'hidden',
    },
  ),
  createComponentItem(
    'masked',
    [
      { type: 'image', name: 'picture', src: itemUrl('plain') },
      { type: 'image', name: 'shape', src: itemUrl('plain'), size: [10, 10] },
    ],
    { mask: 'shape' },
  ),
] as ItemData[];

const createImage = (src: string, more: object = {}): object => ({
  type: 'image',
  src: itemUrl(src),
  ...more,
});
const text = (content: string, more: object = {}): object => ({
  type: 'text',
  text: content,
  fontSize: 20,
  ...more,
});
const shape = (kind: string, more: object = {}): object => ({ type: 'shape', shape: kind, ...more });

const createDynamicImage = (fit: string, more: object = {}): object => ({
  type: 'dynamicImage',
  url: itemUrl('plain'),
  size: [90, 80],
  fit,
  ...more,
});

const CASES: Record<string, object> = {
  'an image': createImage('plain'),
  'a stretched, turned and transparent image': createImage('plain', {
    size: [60, 20],
    rotation: 90,
    alpha: 0.5,
    color: '#ff8000',
  }),
  'an invisible image, which paints no pixels': createImage('plain', { alpha: 0 }),
  'a mirrored image that adds light': createImage('plain', { flip: 'x', blend: 'add' }),
  'a trimmed image, upside down': createImage('trimmed', { size: [80, 60], flip: 'y' }),
  'nine slices': createImage('nine', { size: [50, 30] }),
  'nine slices in too little space': createImage('nine', { size: [5, 30] }),
  tiles: createImage('tile', { size: [70, 30] }),
  'filled from the left': createImage('nine', {
    size: [50, 20],
    fill: { method: 'horizontal', amount: 0.5 },
  }),
  'filled from below': createImage('trimmed', {
    size: [40, 30],
    fill: { method: 'vertical', amount: 0.5, from: 'end' },
  }),
  'filled around the centre': createImage('plain', { fill: { method: 'radial', amount: 0.3 } }),
  'filled around the centre, anticlockwise': createImage('plain', {
    fill: { method: 'radial', amount: 0.15, clockwise: false },
  }),
  'a text': text('攻击 18%'),
  'a text with outline and shadow, in the middle': text('提升', {
    size: [100, 60],
    align: 'center',
    valign: 'middle',
    outline: { width: 3, color: '#402010' },
    shadowOffset: 2,
    letterSpacing: 2,
  }),
  'a bold, underlined text with a gradient, at the bottom right': text('Abg', {
    size: [100, 60],
    align: 'right',
    valign: 'bottom',
    weight: 700,
    underline: true,
    gradient: ['#ffffff', '#ffcc00'],
  }),
  'a text that shrinks and wraps': text('攻击提升18%,提升', { size: [50, 40], autoSize: 'shrink' }),
  'a number that shrinks instead of breaking': text('11881', { size: [20, 60], autoSize: 'shrink' }),
  'a text with markup and an image': {
    ...text(`攻[color=#ff0000]击[/color][size=30]b[/size][img]${itemUrl('plain')}[/img]`),
    type: 'richtext',
  },
  'a text in a bitmap font': text('181', {
    font: itemUrl('font'),
    fontSize: 40,
    color: '#00ff00',
    size: [120, 60],
  }),
  'a text in a bitmap font without some of its characters': text('1x8\n81', {
    font: itemUrl('font'),
    align: 'center',
    letterSpacing: 3,
    leading: 6,
    size: [80, 70],
  }),
  'a clip': { type: 'clip', src: itemUrl('clip'), size: [60, 20] },
  'an invisible rectangle, which is not drawn': shape('rect', { size: [40, 20], alpha: 0 }),
  'a round rectangle with a line': shape('rect', {
    size: [40, 20],
    radius: 5,
    color: '#11223380',
    line: { width: 2, color: '#ffffff' },
  }),
  'an ellipse': shape('ellipse', { size: [40, 20], color: '#112233' }),
  'the outline of a triangle': shape('polygon', {
    size: [40, 20],
    points: [0, 0, 40, 0, 20, 20],
    line: { width: 1, color: '#ffffff' },
  }),
  'a dynamic image that covers its area': {
    type: 'dynamicImage',
    url: itemUrl('plain'),
    size: [60, 60],
    fit: 'cover',
    align: 'center',
    valign: 'bottom',
  },
  'a dynamic image that contains its image at the top left': createDynamicImage('contain', {
    align: 'left',
    valign: 'top',
  }),
  'a dynamic image as wide as its image, which ends at the bottom': createDynamicImage('width', {
    valign: 'bottom',
  }),
  'a dynamic image as high as its image, which ends on the right': createDynamicImage('height', {
    align: 'right',
  }),
  'a dynamic image with a stretched component': createDynamicImage('fill', { url: itemUrl('window') }),
  'a dynamic image with a centred clip': createDynamicImage('none', { url: itemUrl('clip') }),
  'a component that clips its children': { type: 'component', src: itemUrl('window'), size: [40, 20] },
  'a component in the shape of an image': {
    type: 'component',
    src: itemUrl('masked'),
    size: [40, 20],
    grayed: true,
  },
};

/** Properties that code sets after the object was drawn, and the title of its case. */
const CHANGES: [title: string, properties: object][] = [
  ['an image', { color: '#00ff00', height: 40, fillAmount: 0.5 }],
  ['an image', { icon: itemUrl('tile'), width: 50 }],
  ['filled from below', { fillAmount: 0.2 }],
  ['filled from below', { fillAmount: 0 }],
  ['a text', { text: '提', color: '#ffffff,#ffcc00', stroke: 3, fontSize: 30 }],
  ['a text', { autoSize: 'none', width: 200, height: 50, align: 'right', verticalAlign: 'bottom' }],
  ['a text with outline and shadow, in the middle', { strokeColor: '#00ff00', leading: 9, text: '提\n升' }],
  ['a text that shrinks and wraps', { singleLine: true, font: 'Lilita One' }],
  ['a text in a bitmap font', { text: '8', fontSize: 20 }],
  ['a clip', { frame: 2, playing: false, width: 30 }],
  ['a round rectangle with a line', { color: '#445566', width: 80 }],
  ['a dynamic image that covers its area', { color: '#00ff00', width: 120 }],
  ['a dynamic image that covers its area', { url: itemUrl('clip') }],
  ['a dynamic image with a stretched component', { url: itemUrl('plain') }],
  ['a component that clips its children', { width: 60, alpha: 0.5 }],
];

/** A body with a tilted arm. */
const CHARACTER: SkeletonFile = {
  bones: [
    { name: 'body', x: 10, y: 5 },
    { name: 'arm', parent: 'body', x: 5, r: 30, sx: 2 },
  ],
  slots: ['body', 'arm'].map((name) => ({ name, bone: name })),
  skins: {
    default: {
      body: { region: 'body', bounds: [0, 0, 20, 30] },
      arm: { region: 'arm', bounds: [-2, -3, 8, 6] },
    },
  },
  clips: {
    wave: { ms: 400, channels: { body: [[1, { r: 90, a: 0.5 }]], arm: [[0.5, { y: 6, sy: 3 }]] } },
    rest: { ms: 300, channels: {} },
  },
};
const regions: Record<string, Texture> = {
  body: new Texture({ source: atlas.source, frame: new Rectangle(0, 0, 20, 30) }),
  arm: new Texture({ source: atlas.source, frame: new Rectangle(20, 0, 8, 6) }),
};
const CHARACTERS: Record<string, (animator: SkeletonAnimator) => void> = {
  'a character at rest': (animator) => animator.resetAnim('rest'),
  'a character in a clip': (animator) => animator.resetAnim('wave').gotoAndStop(300),
  'a character between two clips': (animator) => {
    animator.resetAnim('wave').gotoAndStop(400).fadeTo('rest', 100);
    animator.tick(30);
  },
  'a flashing character without its arm': (animator) => {
    animator.resetAnim('rest').setSlotVisible('arm', false);
    animator.node.setMixedColor(0x80ffffff);
  },
};
const createFrameClip = (): FrameClipNode => {
  const node = new FrameClipNode();
  const frames = [{ texture: regions.arm }, { texture: regions.body, a: 2, tx: 7, ty: 9 }];
  node.clip = { frames, frameRate: 10, anchorMiddle: true, blendMode: 'add' };
  node.show(150);
  return node;
};

/** Returns what the renderer gets for the child of a new component. `change` is called after the first frames. */
function draw(title: string, data: object, change = (_child: UIObject): void => {}): string[] {
  const child = { name: 'child', position: [100, 200], ...data } as ChildData;
  const ui = buildMain(createComponentItem('main', [child]), ...ITEMS);
  const { view } = addToStage(ui);
  const node = ui.getChild('child')!.node;
  if (title.startsWith('a stretched')) node.setMixedColor(0x80aabbcc);
  // The clip has the same frame again after all three.
  advanceTime(300);
  flushRedraws();
  for (const load of lateLoads.splice(0)) load();
  advanceTime(160);
  flushRedraws();
  change(ui.getChild('child')!);
  flushRedraws();
  view.enableRenderGroup();
  updateRenderGroupTransforms(view.renderGroup, true);
  return [...describeView(node.view)];
}

it('the renderer gets the listed quads and shapes, also if images load late', async () => {
  const log = Object.entries(CASES).map(([title, data]) => {
    loadsLate = false;
    strokes.length = 0;
    const quads = draw(title, data);
    const lines = [...strokes, ...quads];
    loadsLate = true;
    expect([title, ...draw(title, data)]).toEqual([title, ...quads]);
    return [title, ...lines.map((line) => `  ${line}`)].join('\n');
  });
  loadsLate = false;
  for (const [title, changes] of CHANGES)
    log.push(
      [
        `${title}, changed: ${JSON.stringify(changes)}`,
        ...draw(title, CASES[title], (child) => Object.assign(child, changes)),
      ].join('\n  '),
    );
  const drawNode = (title: string, node: Node): void => {
    log.push([title, ...draw('', shape('none'), (child) => void child.node.addChild(node))].join('\n  '));
  };
  for (const [title, pose] of Object.entries(CHARACTERS)) {
    const animator = new SkeletonAnimator().setSkeleton(new Skeleton('', CHARACTER, (name) => regions[name]));
    pose(animator);
    drawNode(title, animator.node);
  }
  drawNode('the second frame of an animation', createFrameClip());
  const changeResolution = (): void => {
    displaySettings.resolution = 3;
    evictGlyphs();
  };
  log.push(['a text on a denser screen', ...draw('', CASES['a text'], changeResolution)].join('\n  '));
  expect(loadedFonts.size).toBe(3);
  await expect(`${log.join('\n\n')}\n`).toMatchFileSnapshot(
    path.join(import.meta.dirname, 'testing/drawing.txt'),
  );
});
