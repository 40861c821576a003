import { Texture } from 'pixi.js';
import { afterEach, beforeAll, expect, it, vi } from 'vitest';
import { setErrorSink } from '../../base/report';
import { Node } from '../../engine/display/node';
import { PointerType } from '../../engine/display/pointer';
import { AssetManager } from '../../framework/assets/assetManager';
import { AtlasSheet } from '../../framework/assets/atlasSheet';
import { LayerManager } from '../../framework/panels/layerManager';
import { UIResHelper } from '../starter/uiResHelper';
import { AppButton } from './appButton';
import { ImageContainer } from './imageContainer';
import { type UIMenu, UIMenuManager } from './uiMenuManager';

const { stage } = LayerManager.instance;
const picture = (): Texture => new Texture({ source: Texture.WHITE.source });

beforeAll(() => {
  stage.width = 640;
  stage.height = 1136;
  LayerManager.instance.initLayerManager(['popup'], 1.775, 2.3);
});
afterEach(() => {
  vi.useRealTimers();
  setErrorSink(null);
});

it('a menu lies inside of the screen and goes with the next click that it accepts', () => {
  vi.useFakeTimers();
  const log: string[] = [];
  const menu = (name: string, width: number, more: Partial<UIMenu> = {}): UIMenu =>
    Object.assign(new Node(), {
      name,
      width,
      height: 100,
      onAdd: () => log.push(`${name} came`),
      onRemove: () => log.push(`${name} went`),
      ...more,
    });
  const menus = UIMenuManager.instance;
  const click = (): void => void stage.fire(PointerType.CLICK);
  const first = menu('first', 300, { checkClose: () => log.length > 2 });
  menus.showMenu(first, 500, 1100);
  expect([first.x, first.y]).toEqual([340, 1036]);
  const wide = menu('wide', 700);
  menus.showMenu(wide, 10, 10);
  expect(wide.x).toBe(0);
  expect(log).toEqual(['first came', 'first went', 'wide came']);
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
  expect(log).toEqual(['first came', 'first went']);
});

it('a picture is shown by its path or its name while it is on stage; a late one gives way to a newer', () => {
  const assets = AssetManager.instance;
  const [tree, star] = [picture(), picture()];
  assets.put('res/tree.png', 'image', tree);
  assets.put('resource/common.json', 'atlas', new AtlasSheet(new Map([['star.png', star]])));
  UIResHelper.instance.parseResourceInfo({ resources: [{ name: 'common_json', url: 'common.json' }] });
  setErrorSink(() => {});
  const image = new ImageContainer().setSource('res/tree.png');
  const loaded = vi.fn();
  image.waitImageLoaded(loaded);
  expect(image.picture).toBeNull();
  stage.addChild(image);
  expect(image.picture?.texture).toBe(tree);
  image.source = 'common_json.star.png';
  expect(image.picture?.texture).toBe(star);
  image.source = 'nothing_json.star.png';
  expect(image.picture).toBeNull();
  expect(loaded).toHaveBeenCalledOnce();

  const late: (() => void)[] = [];
  vi.spyOn(assets, 'loadAsset').mockImplementation((path, callback) => void late.push(() => callback(path)));
  image.source = 'resource/common.json';
  image.source = 'res/tree.png';
  for (const arrive of late.reverse()) arrive();
  expect(image.picture?.texture).toBe(tree);
  vi.restoreAllMocks();
  image.removeFromParent();
  expect(image.picture).toBeNull();
});

it('a button shows that it is pressed, chosen or off', () => {
  const errors: string[] = [];
  setErrorSink((title) => errors.push(title));
  const button = new AppButton([{ texture: picture() }, { texture: picture() }]);
  const changed = vi.fn();
  button.setStateChangeCallback(changed);
  button.fire(PointerType.DOWN);
  expect(button.frame).toBe(1);
  button.fire(PointerType.OUT);
  expect(button.frame).toBe(0);
  button.selected = true;
  button.fire(PointerType.OUT);
  expect(button.frame).toBe(1);
  button.selected = false;
  button.enabled = false;
  button.fire(PointerType.DOWN);
  expect(button.frame).toBe(0);
  expect(changed).toHaveBeenCalledTimes(2);
  new AppButton([{ texture: null }]);
  expect(errors).toEqual(['button need 2 frames!']);
});
