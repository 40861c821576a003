import { beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { EnterFrameDispatcher } from '../../base/enterFrameDispatcher';
import { setErrorSink } from '../../base/report';
import { Node } from '../../engine/display/node';
import { PointerType } from '../../engine/display/pointer';
import { UIComponent } from '../../engine/ui/uiComponent';
import { UIFactory } from '../../engine/ui/uiFactory';
import { AsyncFguiPanel, AsyncLoadPanel } from './asyncPanels';
import { FloatTipsContainer, FloatTipsManager } from './floatTips';
import { LayerManager } from './layerManager';
import {
  ClickOutPanelCloseDecorator,
  DefaultPanelOpenEffectDecorator,
  PanelDecoratorBase,
} from './panelDecorators';
import { type IPanel, PanelManager } from './panelManager';
import { PanelGrayBackground } from './panelMasks';
import { SystemPanels } from './systemPanels';
import { UIGridManager } from './uiGridManager';

const layers = LayerManager.instance;
const panels = PanelManager.instance;
const { stage } = layers;
const tap = (x: number, y: number): void => {
  stage.pointer.press(x, y);
  stage.pointer.release(x, y);
};

let now = 1e6;
function run(ms: number): void {
  for (const end = now + ms; now < end; ) EnterFrameDispatcher.instance.tick((now += 20));
}

function box(x: number, y: number, width: number, height: number): Node {
  const node = new Node();
  Object.assign(node, { x, y, width, height, touchEnabled: true });
  return node;
}

/** Loads when the test says so. */
class TestPanel extends AsyncLoadPanel {
  finish = (): void => {};
  protected override load(done: () => void): void {
    this.finish = done;
  }
  protected override onCreated(): void {
    this._content.addChild(box(100, 100, 200, 200));
  }
}

beforeAll(() => {
  stage.width = 640;
  stage.height = 1136;
  layers.initLayerManager(['lobby', 'popup', 'popupcustom', 'tips'], 1.775, 2.3);
  EnterFrameDispatcher.instance.tick(now);
});
beforeEach(() => panels.removeAll());

it('a panel opens when it is loaded, closes by a press beside it, and tells so once', () => {
  const heard: string[] = [];
  class Failing extends PanelDecoratorBase {
    override onShow(): void {
      throw new Error('no');
    }
  }
  setErrorSink((title) => heard.push(title));
  const panel = new TestPanel();
  panel.closeOutside = false;
  panel.addDecorator(new Failing());
  panel.addDecorator(new ClickOutPanelCloseDecorator());
  panel.showWithCallback(null, () => heard.push('closed'));
  expect(panels.getPanel(TestPanel)).toBeNull();
  panel.finish();
  expect(panels.getPanel(TestPanel)).toBe(panel);
  tap(150, 150);
  expect(panel.hasDisposed()).toBe(false);
  tap(20, 20);
  panel.closeMe();
  expect(heard).toEqual(['Failing of TestPanel: onShow', 'closed']);
  expect(layers.get2dLayerByType('popupcustom').children).toEqual([]);
  setErrorSink(null);
});

it('the press that opens a panel leaves it open, also after its mask has closed it', () => {
  const button = box(400, 0, 50, 50);
  layers.get2dLayerByType('popup').addChild(button);
  const content = box(100, 100, 200, 200);
  const decorator = new ClickOutPanelCloseDecorator();
  const panel: IPanel = {
    getContent: () => content,
    dispose: () => {
      decorator.dispose();
      panels.removePanel(panel);
    },
    _externCheckNeedClose: () => true,
  };
  decorator.bindPanel({ getContent: () => content, close: () => panel.dispose() });
  button.on(PointerType.CLICK, () => {
    panels.addPanel(panel, null, true);
    decorator.addPanelFinished();
  });
  for (let i = 0; i < 2; i++) {
    tap(420, 20);
    expect(panels.panels).toHaveLength(1);
    tap(20, 20);
    expect(panels.panels).toHaveLength(0);
  }
  button.destroy();
});

it('a press beside two windows closes the upper one', () => {
  const open = (more: Partial<IPanel> = {}): void => {
    const content = box(100, 100, 200, 200);
    const decorator = new ClickOutPanelCloseDecorator();
    const panel: IPanel = {
      getContent: () => content,
      dispose: () => {
        decorator.dispose();
        panels.removePanel(panel);
      },
      ...more,
    };
    panels.addPanel(panel);
    if (more.isIndicator) return;
    decorator.bindPanel({ getContent: () => content, close: () => panel.dispose() });
    decorator.addPanelFinished();
  };
  open();
  open();
  open({ isIndicator: true });
  // The first press was on its way before the windows could be seen.
  const now = performance.now();
  const clock = vi.spyOn(performance, 'now');
  const left = [0, 500, 1000, 1500].map((ms) => {
    clock.mockReturnValue(now + ms);
    tap(20, 20);
    return panels.panels.length;
  });
  clock.mockRestore();
  expect(left).toEqual([3, 2, 1, 1]);
});

it('"back" closes a window, but none while another one is on its way', () => {
  const panel = new TestPanel().showWithLoadingSprite('popup');
  panel.finish();
  const content = new Node();
  const sign: IPanel = { isIndicator: true, getContent: () => content, dispose: () => {} };
  panels.addPanel(sign);
  expect([panels.back(), panel.hasDisposed()]).toEqual([true, false]);
  panels.removePanel(sign);
  expect([panels.back(), panel.hasDisposed(), panels.back()]).toEqual([true, true, false]);
});

it('a panel that is closed while it comes in rests at its place', () => {
  const content = box(100, 100, 400, 300);
  const effect = new DefaultPanelOpenEffectDecorator();
  effect.bindPanel({ getContent: () => content });
  for (let i = 0; i < 4; i++) {
    effect.addPanelFinished();
    run(60);
    effect.onDispose();
  }
  run(400);
  expect(content).toMatchObject({ x: 100, y: 100, scaleX: 1, scaleY: 1, alpha: 1 });
});

it('a panel whose package is missing tells it once and counts as closed', () => {
  const heard: string[] = [];
  setErrorSink((title) => heard.push(title));
  class Main extends UIComponent {
    static readonly URL = 'ui://nowhere01main';
    static readonly pkgName = 'Nowhere';
    static readonly resName = 'Main';
    static createInstance = () => UIFactory.createObject(Main.pkgName, Main.resName) as Main | null;
  }
  for (const name of ['first', 'second'])
    new AsyncFguiPanel(Main).showWithCallback(null, () => heard.push(`${name} closed`));
  expect(heard).toEqual(['no package loaded for "ui://Nowhere/Main"', 'first closed', 'second closed']);
  expect(panels.panels).toEqual([]);
  setErrorSink(null);
});

it('a panel that was closed while it was loading does not open', () => {
  const coming = [0, 1].map(() => new TestPanel().showWithLoadingSprite('popup'));
  coming[0].closeMe();
  panels.removeAll(0);
  for (const panel of coming) panel.finish();
  expect(panels.panels).toEqual([]);
});

it('closing everything leaves the screens that may not close, and news', () => {
  const screen = (closes: boolean, isNews = false): IPanel => {
    const content = new Node();
    const dispose = (): void => void (closes && panels.removePanel(self));
    const self: IPanel = { getContent: () => content, dispose, isAnnouncement: isNews };
    panels.addPanel(self);
    return self;
  };
  const kept = [screen(false), screen(true, true)];
  screen(true);
  panels.removeAll(0);
  expect(panels.panels.map(({ panel }) => panel)).toEqual(kept);
  for (const panel of kept) panels.removePanel(panel);
});

it('the busy sign stays as long as anybody needs it', () => {
  vi.useFakeTimers();
  const log: string[] = [];
  const sign = {
    getContent: () => null,
    dispose() {},
    show: () => log.push('on'),
    close: () => log.push('off'),
  };
  SystemPanels.registerSystemPanel({ getLoadingPanel: () => sign as never, getCommonPanel: () => null! });
  SystemPanels.showLoading('a');
  SystemPanels.showLoading('b', -1);
  vi.advanceTimersByTime(60_000);
  expect(log).toEqual(['on']);
  SystemPanels.closeLoading('b');
  SystemPanels.closeLoading('b');
  expect(log).toEqual(['on', 'off']);
  vi.useRealTimers();
});

it('tips move up for newer ones, the oldest make room, and all go by themselves', () => {
  class Tip extends FloatTipsContainer {
    reset(text: string): void {
      this.name = text;
      this.height = 40;
    }
  }
  const tips = FloatTipsManager.instance;
  const layer = layers.get2dLayerByType('tips');
  tips.setTipsCount(2);
  tips.setCustomTipsCfg(0, 0, 0, 0, '0', null, () => new Tip());
  for (const text of ['one', 'two', '', 'three']) tips.addCustomTips(text);
  run(400);
  expect(layer.children.map((place) => [place.children[0].name, place.y])).toEqual([
    ['two', -48],
    ['three', 0],
  ]);
  // Something else shows up where they rest.
  tips.reserveSpace(32);
  run(400);
  expect(layer.children.map(({ y }) => y)).toEqual([-88, -40]);
  tips.reserveSpace(0);
  run(3000);
  expect(layer.children).toEqual([]);
});

it('nodes keep their distance from the edge they belong to', () => {
  const [top, corner] = [box(100, 50, 10, 10), box(600, 1100, 10, 10)];
  UIGridManager.instance.addGridObject(top, 2);
  UIGridManager.instance.addGridObject(corner, 9);
  stage.height = 1300;
  stage.fire('resize');
  expect([top.y, corner.x, corner.y]).toEqual([50, 600, 1264]);
  stage.height = 1136;
  stage.fire('resize');
  expect(corner.y).toBe(1100);
});

it('a mask keeps presses from what lies behind it, also for the view after one that was destroyed with it', () => {
  for (const kind of ['grayMask', 'transparentMask'] as const)
    for (let i = 0; i < 2; i++) {
      const view = layers.get2dLayerByType('popup').addChild(new Node());
      view.addChild(PanelGrayBackground[kind]);
      expect(stage.hitTest(10, 10)).toBe(PanelGrayBackground[kind]);
      view.destroy();
    }
});
