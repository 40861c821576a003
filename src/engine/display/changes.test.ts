import {
  type Container,
  type Graphics,
  type RenderGroup,
  Texture,
  updateRenderGroupTransforms,
} from 'pixi.js';
import { afterAll, expect, it, vi } from 'vitest';
import { flushRedraws } from '../render/redraw';
import { ImageNode } from './imageNode';
import type { ImageAsset } from './imageQuads';
import { Node } from './node';
import { ShapeNode } from './shapeNode';
import { Stage } from './stage';

// The grey filter asks a canvas for the precision of its shaders.
vi.stubGlobal('document', { createElement: () => ({ getContext: () => null }) });
afterAll(() => vi.unstubAllGlobals());

const createImage = (width: number) => ({ texture: Texture.WHITE, width, height: 1 }) as ImageAsset;
const WHITE = { color: '#ffffff' };
/** Each change follows the previous ones. */
const CHANGES: [name: string, change: (node: ImageNode) => unknown][] = [
  ...Object.entries({
    x: 5,
    y: 5,
    scaleX: 2,
    scaleY: 2,
    rotation: 30,
    anchorOffsetX: 3,
    anchorOffsetY: 3,
    alpha: 0.5,
    zIndex: 3,
    blendMode: 'add',
    color: '#ff0000',
    image: createImage(1),
  }).map(([name, value]): (typeof CHANGES)[number] => [
    name,
    (node) => Object.assign(node, { [name]: value }),
  ]),
  ...[false, true].flatMap((value): typeof CHANGES => [
    [`visible: ${value}`, (node) => (node.visible = value)],
    [`grayed: ${!value}`, (node) => (node.grayed = !value)],
  ]),
  ...[10, 20].flatMap((width): typeof CHANGES => [
    [`clipped to ${width}`, (node) => (node.scrollRect = { x: 0, y: 0, width, height: 5 })],
    [
      `filled ${width} %`,
      (node) => (node.fill = { method: 'radial', amount: width / 100 } as typeof node.fill),
    ],
    [`an image with a width of ${width}`, (node) => (node.image = createImage(width))],
  ]),
  ['not clipped', (node) => (node.scrollRect = null)],
  ['mixed colour', (node) => node.setMixedColor(0xff00ff00)],
  ['size', (node) => node.setSize(40, 50)],
  ['mirrored', (node) => node.setFlip(true, false)],
  ['new child', (node) => node.addChild(new Node())],
  ['new shape', (node) => node.addChild(new ShapeNode()).drawRect(0, 0, 5, 5, WHITE)],
  ['changed shape', (node) => (node.children[1] as ShapeNode).clear().drawRect(0, 0, 9, 5, WHITE)],
  ['order of children', (node) => node.setChildIndex(node.children[0], 1)],
  ['mask', (node) => (node.maskNode = node.children[0])],
  ['no mask', (node) => (node.maskNode = null)],
  ['moved child', (node) => (node.children[0].x = 9)],
  ['removed child', (node) => node.children[0].removeFromParent()],
  ['removed', (node) => node.removeFromParent()],
];

/** Resets what the renderer resets when it draws a frame. */
function renderFrame(stage: Stage): void {
  flushRedraws();
  const skipDrawing = (group: RenderGroup): void => {
    const pipes = new Proxy({}, { get: () => ({ updateRenderable() {} }) });
    Object.assign(group.instructionSet, { renderPipes: pipes });
    group.renderGroupChildren.forEach(skipDrawing);
  };
  const reset = (view: Container): void => {
    view.didViewUpdate = false;
    const { context } = view as Graphics;
    if (context) context.dirty = false;
    if (view.renderGroup) {
      view.renderGroup.structureDidChange = false;
      view.renderGroup.childrenRenderablesToUpdate.index = 0;
    }
    view.children.forEach(reset);
  };
  skipDrawing(stage.view.renderGroup);
  updateRenderGroupTransforms(stage.view.renderGroup, true);
  reset(stage.view);
}

it.each([{ isolated: [] }, { isolated: ['inner'] }, { isolated: ['outer', 'inner'] }] as {
  isolated: string[];
}[])('renders after each change, if $isolated are render groups', ({ isolated }) => {
  const stage = new Stage();
  stage.view.enableRenderGroup();
  Object.assign(stage, { _isOutdated: false });
  let parent: Node = stage;
  for (const name of ['layer', 'outer', 'inner']) {
    parent = parent.addChild(new Node());
    if (isolated.includes(name)) parent.isolateRendering();
  }
  const node = parent.addChild(new ImageNode());
  const faults = CHANGES.flatMap(([name, change]) => {
    renderFrame(stage);
    const wasIdle = !stage['needsRender']();
    change(node);
    return wasIdle && stage['needsRender']() ? [] : [name];
  });
  expect(faults).toEqual([]);
});

it.each([false, true])(
  'ignores hidden nodes until they are shown, in a separate render group: %s',
  (isolated) => {
    const stage = new Stage();
    stage.view.enableRenderGroup();
    Object.assign(stage, { _isOutdated: false });
    const layer = stage.addChild(new Node());
    if (isolated) layer.isolateRendering();
    const node = layer.addChild(new ImageNode());
    layer.visible = false;
    renderFrame(stage);
    Object.assign(node, { x: 5, image: createImage(1) });
    expect(stage['needsRender']()).toBe(false);
    layer.visible = true;
    expect(stage['needsRender']()).toBe(true);
  },
);
