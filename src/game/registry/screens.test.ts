// Opens and closes screens while their textures are loading. `finishLoading` completes the loading.

import { beforeAll, beforeEach, expect, it, vi } from 'vitest';
import type { FeatureId } from '../../base/ids';
import { Node } from '../../engine/display/node';
import { setTextureLoader } from '../../engine/display/textures';
import type { UIComponent } from '../../engine/ui/uiComponent';
import { UIConfig } from '../../engine/ui/uiConfig';
import { UIFactory } from '../../engine/ui/uiFactory';
import { UIPackage } from '../../engine/ui/uiPackage';
import { LayerManager } from '../../framework/panels/layerManager';
import { PanelManager } from '../../framework/panels/panelManager';
import { GameCntlr } from './gameCntlr';
import { GameModule } from './gameModule';
import { GameModuleMgr } from './gameModuleMgr';

const modules = GameModuleMgr.me;
const [HOST, A, B, SELF_CLOSING, WITH_BACKGROUND, FIRST, SECOND, THIRD] = [
  1, 11, 12, 13, 14, 21, 22, 23,
] as FeatureId[];

const pendingTextures: Record<string, () => void> = {};
let log: string[] = [];
let nextId = 31;

function register(
  id: FeatureId,
  parent: FeatureId | null,
  onShow = (_screen: GameCntlr): void => {},
): FeatureId {
  const pkgName = `Late${id}`;
  UIPackage.addPackage({
    id: pkgName,
    name: pkgName,
    atlases: [{ file: pkgName, scale: 1 }],
    items: [{ type: 'component', id: 'main', name: 'main', size: [100, 50], children: [] }],
  });
  const createInstance = (): UIComponent => UIFactory.createObject(pkgName, 'main')!;
  class Screen extends GameCntlr {
    constructor() {
      super({ pkgName, resName: 'main', createInstance });
    }
    protected override externNeedClose(): boolean {
      return id !== SECOND;
    }
    protected override get backgrounds(): string[] {
      return id === WITH_BACKGROUND ? ['Background'] : [];
    }
    protected override onShow(): void {
      log.push(`show ${id}${this._data ?? ''}`);
      onShow(this);
    }
    protected override onHide(): void {
      log.push(`hide ${id}`);
    }
    override addChildUI(page: FeatureId): void {
      log.push(`page ${page}`);
    }
  }
  class Module extends GameModule {
    constructor() {
      super(Screen);
    }
  }
  const module = new Module();
  module.$setParentModuleID(parent);
  modules.$cntlr.register(id, module);
  return id;
}
const finishLoading = (...ids: FeatureId[]): void => {
  for (const id of ids) pendingTextures[`Late${id}`]?.();
};

beforeAll(() => {
  Object.assign(LayerManager.instance.stage, { width: 640, height: 1136 });
  LayerManager.instance.initLayerManager(['lobby', 'popup', 'tips'], 1.775, 2.3);
  setTextureLoader((url, done) => {
    pendingTextures[url] = () => done(null);
  });
  register(HOST, null);
  register(A, HOST);
  register(B, HOST);
  register(SELF_CLOSING, null, (screen) => screen.closeMe());
  for (const id of [WITH_BACKGROUND, FIRST, SECOND, THIRD]) register(id, null);
  modules.$cntlr.startup();
});
beforeEach(() => {
  modules.closeModuleAll();
  log = [];
});

it('shows the page that was selected last, whichever finishes loading last', () => {
  modules.openUntyped(HOST);
  finishLoading(HOST);
  for (const id of [A, B]) modules.openUntyped(id);
  finishLoading(B, A);
  expect(log).toEqual(['show 1', 'show 12', 'page 12']);

  // The player selects A, which is still loading, then returns to B, which has loaded.
  for (const id of [A, B]) modules.openUntyped(id);
  finishLoading(A);
  expect([log.length, modules.isOpen(A), modules.isOpen(B)]).toEqual([3, false, true]);
});

it('a loading screen opens the page that was selected last', () => {
  for (const id of [A, B]) modules.openUntyped(id);
  finishLoading(HOST, A, B);
  expect(log).toEqual(['show 1', 'show 12', 'page 12']);
});

it('a loading screen shows the data that it was opened with last', () => {
  for (const data of [' first', ' last', undefined]) modules.openUntyped(HOST, data);
  finishLoading(HOST);
  modules.openUntyped(HOST, ' late');
  expect(log).toEqual(['show 1 last']);
});

it('a screen waits for its background', () => {
  modules.openUntyped(WITH_BACKGROUND);
  finishLoading(WITH_BACKGROUND);
  expect(log).toEqual([]);
  pendingTextures.Background();
  expect(log).toEqual([`show ${WITH_BACKGROUND}`]);
});

it('popups keep the order in which they were opened, each above its own backdrop, and close if they may', () => {
  for (const id of [FIRST, SECOND, THIRD]) modules.openUntyped(id);
  finishLoading(SECOND, THIRD, FIRST);
  const { children } = LayerManager.instance.get2dLayerByType('popup');
  const views = [FIRST, SECOND, THIRD].map((id) => modules.getModule(id)!.cntlr!.view);
  expect(PanelManager.instance.panels.map(({ panel }) => panel)).toEqual(views);
  expect(views.map(({ container }) => children.indexOf(container))).toEqual([1, 3, 5]);
  for (let i = 0; i < 2; i++) PanelManager.instance.handleBackButton();
  expect([FIRST, SECOND, THIRD].map((id) => modules.isOpen(id))).toEqual([true, true, false]);
});

it('a popup that loads late opens below dialogs, and above the popups opened before its last tap', () => {
  for (const layerType of ['popup', 'tips']) {
    const [first, second] = [0, 1].map(() => register(nextId++ as FeatureId, null));
    const page = register(nextId++ as FeatureId, first);
    modules.$cntlr.startup();
    const content = new Node();
    const dialog = { layerType, getContent: () => content, dispose() {}, onBackButton: vi.fn() };
    for (const id of [first, second]) modules.openUntyped(id);
    PanelManager.instance.addPanel(dialog);
    modules.openUntyped(layerType === 'popup' ? first : page);
    finishLoading(first, second);
    const views = [second, first].map((id) => modules.getModule(id)!.cntlr!.view);
    const order = PanelManager.instance.panels.map(({ panel }) => [...views, dialog].indexOf(panel as never));
    expect(order).toEqual([0, 1, 2]);
    PanelManager.instance.handleBackButton();
    expect(dialog.onBackButton).toHaveBeenCalled();
    PanelManager.instance.removePanel(dialog);
    modules.closeModuleAll();
  }
});

it('a screen that closes itself in onShow leaves nothing behind', () => {
  modules.openUntyped(SELF_CLOSING);
  finishLoading(SELF_CLOSING);
  expect(log).toEqual(['show 13', 'hide 13']);
  expect(PanelManager.instance.panels).toHaveLength(0);
  expect(LayerManager.instance.get2dLayerByType('popup').children).toHaveLength(0);
});

it('opening a screen plays one click sound, from a card or a button', () => {
  const playSoundSpy = vi.spyOn(UIConfig, 'playSound').mockImplementation(() => {});
  UIConfig.buttonSound = 'click';
  const component = { type: 'component', size: [100, 50], children: [] };
  const items = [
    { ...component, id: 'card', name: 'card' },
    { ...component, id: 'button', name: 'button', button: {} },
  ];
  UIPackage.addPackage({ id: 'Press', name: 'Press', atlases: [], items } as never);
  const { stage } = LayerManager.instance;
  for (const [i, { name }] of items.entries()) {
    const card = UIFactory.createObject('Press', name)!;
    stage.addChild(card.displayObject);
    card.onClick(() => modules.openUntyped(A));
    // The taps are 1 s apart, so that they don't count as a double tap.
    stage.pointer.press(10, 10, 0, performance.now() + 1000 * i);
    stage.pointer.release(10, 10);
    card.dispose();
  }
  modules.openUntyped(B);
  expect(playSoundSpy.mock.calls).toEqual([['click'], ['click']]);
});
