import { beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { EnterFrameDispatcher } from '../../base/enterFrameDispatcher';
import { setErrorSink } from '../../base/report';
import { Node } from '../../engine/display/node';
import { PointerType } from '../../engine/display/pointer';
import { TextNode } from '../../engine/display/textNode';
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
import { SystemPanels } from './systemPanels';
import { UIGridManager } from './uiGridManager';

// Assertions compare numbers and booleans instead of panels and nodes, whose differences fill thousands of lines.
const layers = LayerManager.instance;
const panels = PanelManager.instance;
const { stage } = layers;
const click = (x: number, y: number): void => {
  stage.pointer.press(x, y);
  stage.pointer.release(x, y);
};

let now = 1e6;
function advanceTime(ms: number): void {
  for (const end = now + ms; now < end; ) EnterFrameDispatcher.instance.tick((now += 20));
}

function createNode(x: number, y: number, width: number, height: number): Node {
  const node = new Node();
  Object.assign(node, { x, y, width, height, touchEnabled: true });
  return node;
}

/** Creates a panel that closes at a click outside it. Call `addPanelFinished` of the decorator when it is open. */
function createPanel(options: Partial<IPanel>) {
  const content = createNode(100, 100, 200, 200);
  const decorator = new ClickOutPanelCloseDecorator();
  const panel: IPanel = {
    getContent: () => content,
    dispose: () => {
      decorator.dispose();
      panels.removePanel(panel);
    },
    ...options,
  };
  decorator.bindPanel({ getContent: () => content, close: () => panel.dispose() });
  return { panel, decorator };
}

/** Finishes loading when the test calls `finish`. */
class TestPanel extends AsyncLoadPanel {
  finish = (): void => {};
  protected override load(done: () => void): void {
    this.finish = done;
  }
  protected override onCreated(): void {
    this._content.addChild(createNode(100, 100, 200, 200));
  }
}

beforeAll(() => {
  stage.width = 640;
  stage.height = 1136;
  layers.initLayerManager(['lobby', 'popup', 'popupcustom', 'tips'], 1.775, 2.3);
  EnterFrameDispatcher.instance.tick(now);
});
beforeEach(() => panels.removeAll());

it('opens a panel when it has loaded, and closes it once by a click outside', () => {
  const log: string[] = [];
  class FailingDecorator extends PanelDecoratorBase {
    override onShow(): void {
      throw new Error('no');
    }
  }
  setErrorSink((title) => log.push(title));
  const panel = new TestPanel();
  panel.closesOnOutsideClick = false;
  panel.addDecorator(new FailingDecorator());
  panel.addDecorator(new ClickOutPanelCloseDecorator());
  panel.showWithCallback(null, () => log.push('closed'));
  expect(panels.getPanel(TestPanel)).toBeNull();
  panel.finish();
  expect(panels.getPanel(TestPanel) === panel).toBe(true);
  click(150, 150);
  expect(panel.hasDisposed()).toBe(false);
  click(20, 20);
  panel.closeMe();
  expect(log).toEqual(['FailingDecorator of TestPanel: onShow', 'closed']);
  expect(layers.get2dLayerByType('popupcustom').children).toHaveLength(0);
  setErrorSink(null);
});

it('keeps a panel open during the click that opens it, also when it is reopened', () => {
  const button = createNode(400, 0, 50, 50);
  layers.get2dLayerByType('popup').addChild(button);
  const { panel, decorator } = createPanel({ _externCheckNeedClose: () => true });
  button.on(PointerType.CLICK, () => {
    panels.addPanel(panel, null, true);
    decorator.addPanelFinished();
  });
  for (let i = 0; i < 2; i++) {
    click(420, 20);
    expect(panels.panels).toHaveLength(1);
    click(20, 20);
    expect(panels.panels).toHaveLength(0);
  }
  button.destroy();
});

it('closes a panel by a click beside the stage, which presses nothing at the edge', () => {
  const edgeButton = createNode(0, 500, 50, 50);
  layers.get2dLayerByType('popup').addChild(edgeButton);
  const onClick = vi.fn();
  edgeButton.on(PointerType.CLICK, onClick);
  const { panel, decorator } = createPanel({ _externCheckNeedClose: () => true });
  panels.addPanel(panel);
  decorator.addPanelFinished();
  click(-300, 520);
  expect(panels.panels).toHaveLength(1);
  panels.removePanel(panel);
  panels.addPanel(panel, null, /* hasBackdrop */ true);
  // In front of the backdrop, like the background of rewards, which is as wide as the stage.
  layers.get2dLayerByType('popup').addChild(edgeButton);
  click(-300, 520);
  expect(panels.panels).toHaveLength(0);
  expect(onClick).not.toHaveBeenCalled();
  edgeButton.destroy();
});

it('closes a panel only if the click starts and ends outside', () => {
  const { panel, decorator } = createPanel({});
  panels.addPanel(panel, null, /* hasBackdrop */ true);
  decorator.addPanelFinished();
  // Earlier clicks are ignored.
  const clock = vi.spyOn(performance, 'now').mockReturnValue(performance.now() + 1000);
  const [inside, outside] = [150, 20];
  for (const [start, end] of [
    [outside, inside],
    [inside, outside],
  ]) {
    stage.pointer.press(start, start);
    stage.pointer.release(end, end);
    expect(panels.panels).toHaveLength(1);
  }
  click(outside, outside);
  expect(panels.panels).toHaveLength(0);
  clock.mockRestore();
});

it('closes only the front panel by a click outside', () => {
  const open = (options: Partial<IPanel> = {}): void => {
    const { panel, decorator } = createPanel(options);
    panels.addPanel(panel);
    if (!options.isIndicator) decorator.addPanelFinished();
  };
  const now = performance.now();
  const clock = vi.spyOn(performance, 'now').mockReturnValue(now);
  open();
  open();
  open({ isIndicator: true });
  // The first click comes too early, because the player hasn't seen the panels yet.
  const openCounts = [0, 500, 1000, 1500].map((ms) => {
    clock.mockReturnValue(now + ms);
    click(20, 20);
    return panels.panels.length;
  });
  clock.mockRestore();
  expect(openCounts).toEqual([3, 2, 1, 1]);
});

it('keeps a panel open while an invisible indicator blocks clicks', () => {
  const panel = new TestPanel();
  panel.closesOnOutsideClick = false;
  panel.addDecorator(new ClickOutPanelCloseDecorator());
  panel.showWithLoadingSprite('popup');
  panel.finish();
  const content = new Node();
  const indicator: IPanel = {
    isIndicator: true,
    backdropAlpha: 0,
    getContent: () => content,
    dispose: () => {},
  };
  panels.addPanel(indicator, null, true);
  // The panel ignores clicks right after opening.
  const clock = vi.spyOn(performance, 'now').mockReturnValue(performance.now() + 1000);
  click(20, 500);
  expect(panel.hasDisposed()).toBe(false);
  panels.removePanel(indicator);
  click(20, 20);
  expect(panel.hasDisposed()).toBe(true);
  clock.mockRestore();
});

it('closes a panel by the back button, unless another one is loading', () => {
  const panel = new TestPanel().showWithLoadingSprite('popup');
  panel.finish();
  const content = new Node();
  const indicator: IPanel = { isIndicator: true, getContent: () => content, dispose: () => {} };
  panels.addPanel(indicator);
  expect([panels.handleBackButton(), panel.hasDisposed()]).toEqual([true, false]);
  panels.removePanel(indicator);
  expect([panels.handleBackButton(), panel.hasDisposed(), panels.handleBackButton()]).toEqual([
    true,
    true,
    false,
  ]);
});

it('hides what an opaque panel covers, in whichever order panels open and close', () => {
  const contents: Node[] = [];
  const open = (openOrder: number, isOpaque = false): IPanel => {
    const { panel } = createPanel({ openOrder });
    panels.addPanel(panel, null, /* hasBackdrop */ !isOpaque);
    if (isOpaque) panels.coverOthers(panel);
    contents[openOrder] = panel.getContent()!;
    return panel;
  };
  const visibleOrders = (): number[] =>
    Object.keys(contents)
      .map(Number)
      .filter((order) => contents[order].parent && contents[order].visible);
  const backdrops = (): number =>
    layers.get2dLayerByType('popup').children.filter((node) => node.visible && !contents.includes(node))
      .length;
  open(1);
  const [firstMenu, , secondMenu] = [open(3, true), open(4), open(5, true)];
  // Opens behind the others, because it has loaded late.
  open(2);
  expect([visibleOrders(), backdrops()]).toEqual([[5], 0]);
  panels.removePanel(firstMenu);
  expect(visibleOrders()).toEqual([5]);
  panels.removePanel(secondMenu);
  expect([visibleOrders(), backdrops()]).toEqual([[1, 2, 4], 3]);
  // Screens reuse their content.
  panels.addPanel(firstMenu);
  expect(visibleOrders()).toEqual([1, 2, 3, 4]);
});

it('restores position and scale of a panel that is closed during its opening animation', () => {
  const content = createNode(100, 100, 400, 300);
  const effect = new DefaultPanelOpenEffectDecorator();
  effect.bindPanel({ getContent: () => content });
  for (let i = 0; i < 4; i++) {
    effect.addPanelFinished();
    advanceTime(60);
    // It grows from its centre.
    const { x, y, scaleX } = content;
    expect([x + 200 * scaleX, y + 150 * scaleX].map(Math.round)).toEqual([300, 250]);
    expect(scaleX).not.toBe(1);
    effect.onDispose();
  }
  advanceTime(400);
  expect(content).toMatchObject({ x: 100, y: 100, scaleX: 1, scaleY: 1, alpha: 1 });
});

it('reports a missing package once, and treats its panel as closed', () => {
  const log: string[] = [];
  setErrorSink((title) => log.push(title));
  class Main extends UIComponent {
    static readonly URL = 'ui://nowhere01main';
    static readonly pkgName = 'Nowhere';
    static readonly resName = 'Main';
    static createInstance = () => UIFactory.createObject(Main.pkgName, Main.resName) as Main | null;
  }
  for (const name of ['first', 'second'])
    new AsyncFguiPanel(Main).showWithCallback(null, () => log.push(`${name} closed`));
  expect(log).toEqual(['no package loaded for "ui://Nowhere/Main"', 'first closed', 'second closed']);
  expect(panels.panels).toHaveLength(0);
  setErrorSink(null);
});

it("doesn't open a panel that was closed while it was loading", () => {
  const loadingPanels = [0, 1].map(() => new TestPanel().showWithLoadingSprite('popup'));
  loadingPanels[0].closeMe();
  panels.removeAll(0);
  for (const panel of loadingPanels) panel.finish();
  expect(panels.panels).toHaveLength(0);
});

it('closes all panels except announcements and screens that refuse', () => {
  const screen = (canClose: boolean, isAnnouncement = false): IPanel => {
    const content = new Node();
    const dispose = (): void => void (canClose && panels.removePanel(panel));
    const panel: IPanel = { getContent: () => content, dispose, isAnnouncement };
    panels.addPanel(panel);
    return panel;
  };
  const remaining = [screen(false), screen(true, true)];
  screen(true);
  panels.removeAll(0);
  expect(panels.panels.map(({ panel }) => remaining.indexOf(panel))).toEqual([0, 1]);
  for (const panel of remaining) panels.removePanel(panel);
});

it('shows the loading indicator until all keys are closed', () => {
  vi.useFakeTimers();
  const log: string[] = [];
  const indicator = {
    getContent: () => null,
    dispose() {},
    show: () => log.push('on'),
    close: () => log.push('off'),
  };
  SystemPanels.registerSystemPanel({
    getLoadingPanel: () => indicator as never,
    getCommonPanel: () => null!,
  });
  SystemPanels.showLoading('a');
  SystemPanels.showLoading('b', SystemPanels.NO_TIMEOUT);
  vi.advanceTimersByTime(60_000);
  expect(log).toEqual(['on']);
  SystemPanels.closeLoading('b');
  SystemPanels.closeLoading('b');
  expect(log).toEqual(['on', 'off']);
  vi.useRealTimers();
});

it('moves toasts up for newer ones, removes the oldest, and removes all after their time', () => {
  class TestToast extends FloatTipsContainer {
    reset(text: string): void {
      this.name = text;
      this.height = 40;
    }
  }
  const toasts = FloatTipsManager.instance;
  const layer = layers.get2dLayerByType('tips');
  toasts.setTipsCount(2);
  toasts.setCustomTipsCfg(0, 0, 0, 0, '0', null, () => new TestToast());
  for (const text of ['one', 'two', '', 'three']) toasts.addCustomTips(text);
  advanceTime(400);
  expect(layer.children.map((place) => [place.children[0].name, place.y])).toEqual([
    ['two', -48],
    ['three', 0],
  ]);
  advanceTime(3000);
  expect(layer.children).toHaveLength(0);
});

it('shows a toast in the requested style and for the requested time', () => {
  const toasts = FloatTipsManager.instance;
  const layer = layers.get2dLayerByType('tips');
  toasts.addFloatTips('late', 0x0a294, 500, 22, 3, '#123456');
  const [toast] = layer.children[0].children;
  const label = toast.children.find((child) => child instanceof TextNode)!;
  expect(label.format).toMatchObject({
    color: '#00a294',
    fontSize: 22,
    outline: { width: 3, color: '#123456' },
  });
  // The label is in the centre of its background.
  expect([label.x, label.y]).toEqual([-label.textWidth / 2, -label.textHeight / 2]);
  expect(toast.width).toBeGreaterThan(label.textWidth);
  const states = [80, 400, 400, 300].map((ms) => {
    advanceTime(ms);
    return (
      layer.children.length > 0 &&
      [toast.y, toast.alpha, toast.scaleX].map((value) => value.toFixed(1)).join(' ')
    );
  });
  expect(states).toEqual(['340.8 1.1 1.0', '340.8 1.0 1.0', '324.7 0.5 1.0', false]);
});

it('keeps nodes at a fixed distance from their edge of the screen', () => {
  const [top, corner] = [createNode(100, 50, 10, 10), createNode(600, 1100, 10, 10)];
  UIGridManager.instance.addGridObject(top, 2);
  UIGridManager.instance.addGridObject(corner, 9);
  stage.height = 1300;
  stage.fire('resize');
  expect([top.y, corner.x, corner.y]).toEqual([50, 600, 1264]);
  // Nodes that are added now have positions for the design size, too.
  const centre = createNode(320, 568, 10, 10);
  UIGridManager.instance.addGridObject(centre, 5);
  expect([centre.x, centre.y]).toEqual([320, 650]);
  stage.height = 1136;
  stage.fire('resize');
  expect(corner.y).toBe(1100);
});
