import { Texture } from 'pixi.js';
import { afterEach, beforeAll, expect, it, vi } from 'vitest';
import { EnterFrameDispatcher } from '../../base/enterFrameDispatcher';
import { getTimer } from '../../base/getTimer';
import { setErrorSink } from '../../base/report';
import { Node } from '../../engine/display/node';
import { PointerType } from '../../engine/display/pointer';
import { AssetManager } from '../../framework/assets/assetManager';
import { AtlasSheet } from '../../framework/assets/atlasSheet';
import { LayerManager } from '../../framework/panels/layerManager';
import { PanelManager } from '../../framework/panels/panelManager';
import { UIResHelper } from '../../projectCore/starter/uiResHelper';
import { AppButton } from './appButton';
import { AppMovieClip } from './appMovieClip';
import { CustomSpriteSheet } from './customSpriteSheet';
import { ImageContainer } from './imageContainer';
import { SystemLoadingPanel } from './systemLoadingPanel';
import { type UIMenu, UIMenuManager } from './uiMenuManager';

const { stage } = LayerManager.instance;
const createTexture = (): Texture => new Texture({ source: Texture.WHITE.source });

beforeAll(() => {
  stage.width = 640;
  stage.height = 1136;
  LayerManager.instance.initLayerManager(['popup'], 1.775, 2.3);
});
afterEach(() => {
  vi.useRealTimers();
  setErrorSink(null);
});

it('keeps a menu within the screen, and closes it at the next click that it accepts', () => {
  vi.useFakeTimers();
  const log: string[] = [];
  const createMenu = (name: string, width: number, options: Partial<UIMenu> = {}): UIMenu =>
    Object.assign(new Node(), {
      name,
      width,
      height: 100,
      onAdd: () => log.push(`${name} added`),
      onRemove: () => log.push(`${name} removed`),
      ...options,
    });
  const menus = UIMenuManager.instance;
  const click = (): void => void stage.dispatchEventWith(PointerType.CLICK);
  const first = createMenu('first', 300, { checkClose: () => log.length > 2 });
  menus.showMenu(first, 500, 1100);
  expect([first.x, first.y]).toEqual([340, 1036]);
  const wide = createMenu('wide', 700);
  menus.showMenu(wide, 10, 10);
  expect(wide.x).toBe(0);
  expect(log).toEqual(['first added', 'first removed', 'wide added']);
  click();
  expect(menus.checkIsShowing()).toBe(true);
  vi.runAllTimers();
  click();
  expect(menus.checkIsShowing()).toBe(false);

  log.length = 0;
  menus.showMenu(first, 0, 0);
  vi.runAllTimers();
  click();
  expect(menus.checkIsShowing()).toBe(true);
  menus.clearMenu();
  expect(log).toEqual(['first added', 'first removed']);
});

it('shows an image by path or name while it is on stage, and ignores images that load too late', () => {
  const assets = AssetManager.instance;
  const [tree, star] = [createTexture(), createTexture()];
  assets.cacheAsset('res/tree.png', 'image', tree);
  assets.cacheAsset('resource/common.json', 'atlas', new AtlasSheet(new Map([['star.png', star]])));
  UIResHelper.instance.parseResourceInfo({ resources: [{ name: 'common_json', url: 'common.json' }] });
  setErrorSink(() => {});
  const image = new ImageContainer().setSource('res/tree.png');
  const loaded = vi.fn();
  image.waitImageLoaded(loaded);
  expect(image.image).toBeNull();
  stage.addChild(image);
  expect(image.image?.texture).toBe(tree);
  image.source = 'common_json.star.png';
  expect(image.image?.texture).toBe(star);
  image.source = 'nothing_json.star.png';
  expect(image.image).toBeNull();
  expect(loaded).toHaveBeenCalledOnce();

  const callbacks: (() => void)[] = [];
  vi.spyOn(assets, 'loadAsset').mockImplementation(
    (path, callback) => void callbacks.push(() => callback(path)),
  );
  image.source = 'resource/common.json';
  image.source = 'res/tree.png';
  for (const callback of callbacks.reverse()) callback();
  expect(image.image?.texture).toBe(tree);
  vi.restoreAllMocks();
  image.removeFromParent();
  expect(image.image).toBeNull();
});

it('shows whether a button is pressed, selected or disabled', () => {
  const errors: string[] = [];
  setErrorSink((title) => errors.push(title));
  const button = new AppButton([{ texture: createTexture() }, { texture: createTexture() }]);
  const changed = vi.fn();
  button.setStateChangeCallback(changed);
  button.dispatchEventWith(PointerType.DOWN);
  expect(button.frame).toBe(1);
  button.dispatchEventWith(PointerType.OUT);
  expect(button.frame).toBe(0);
  button.selected = true;
  button.dispatchEventWith(PointerType.OUT);
  expect(button.frame).toBe(1);
  button.selected = false;
  button.enabled = false;
  button.dispatchEventWith(PointerType.DOWN);
  expect(button.frame).toBe(0);
  expect(changed).toHaveBeenCalledTimes(2);
  new AppButton([{ texture: null }]);
  expect(errors).toEqual(['button need 2 frames!']);
});

it('rotates a custom loading indicator while it is visible', () => {
  const content = Object.assign(new Node(), { x: 5 });
  const rotatingNode = content.addChild(Object.assign(new Node(), { name: 'sp_rotate' }));
  const clip = content.addChild(new AppMovieClip([]));
  const dispatcher = EnterFrameDispatcher.instance;
  const runFrames = (count: number): void => {
    for (let i = 0; i < count; i++) dispatcher.tick((now += 16));
  };
  let now = getTimer();
  runFrames(1);
  const indicator = new SystemLoadingPanel(content);
  content.x = 9;
  indicator.show();
  runFrames(94);
  expect([content.x, Math.round(rotatingNode.rotation / 10), clip.playing]).toEqual([5, 18, true]);
  expect(PanelManager.instance.panels).toHaveLength(1);
  indicator.close();
  runFrames(94);
  expect([Math.round(rotatingNode.rotation / 10), clip.playing, PanelManager.instance.panels.length]).toEqual(
    [18, false, 0],
  );
});

it('loads the image of an atlas with a prefix in its name', () => {
  const assets = AssetManager.instance;
  assets.cacheAsset('res/box.json', 'json', { frames: { lid: { x: 0, y: 0, w: 1, h: 1 } } });
  assets.cacheAsset('res/hd_box.png', 'image', createTexture());
  const ready = vi.fn();
  const sheet = CustomSpriteSheet.buildFromAtlasPath('res/box.json', ready, 'hd_');
  expect([ready.mock.calls.length, sheet.textureKeys]).toEqual([1, ['lid']]);
  sheet.dispose();
  expect(sheet.getTexture('lid')).toBeNull();
});
