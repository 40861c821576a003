// Opens and closes screens while their pictures are still on their way; `arrive` lets them come.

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
const [HOST, A, B, HASTY, FRAMED, FIRST, SECOND, THIRD] = [1, 11, 12, 13, 14, 21, 22, 23] as FeatureId[];

const waiting: Record<string, () => void> = {};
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
    protected override get backgrounds(): string[] {
      return id === FRAMED ? ['Background'] : [];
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
const arrive = (...ids: FeatureId[]): void => {
  for (const id of ids) waiting[`Late${id}`]?.();
};

beforeAll(() => {
  LayerManager.instance.initLayerManager(['lobby', 'popup', 'tips'], 1.775, 2.3);
  setTextureLoader((url, done) => {
    waiting[url] = () => done(null);
  });
  register(HOST, null);
  register(A, HOST);
  register(B, HOST);
  register(HASTY, null, (screen) => screen.closeMe());
  for (const id of [FRAMED, FIRST, SECOND, THIRD]) register(id, null);
  modules.$cntlr.startup();
});
beforeEach(() => {
  modules.closeModuleAll();
  log = [];
});

it('the page chosen last is shown, whichever arrives last', () => {
  modules.openUntyped(HOST);
  arrive(HOST);
  for (const id of [A, B]) modules.openUntyped(id);
  arrive(B, A);
  expect(log).toEqual(['show 1', 'show 12', 'page 12']);

  // The player chooses A, whose pictures are on their way, and goes back to B, which is there.
  for (const id of [A, B]) modules.openUntyped(id);
  arrive(A);
  expect([log.length, modules.isOpen(A), modules.isOpen(B)]).toEqual([3, false, true]);
});

it('a screen on its way opens the page that was chosen last', () => {
  for (const id of [A, B]) modules.openUntyped(id);
  arrive(HOST, A, B);
  expect(log).toEqual(['show 1', 'show 12', 'page 12']);
});

it('a screen on its way shows what it was opened for last', () => {
  for (const data of [' first', ' last', undefined]) modules.openUntyped(HOST, data);
  arrive(HOST);
  modules.openUntyped(HOST, ' late');
  expect(log).toEqual(['show 1 last']);
});

it('a screen opens with its background', () => {
  modules.openUntyped(FRAMED);
  arrive(FRAMED);
  expect(log).toEqual([]);
  waiting.Background();
  expect(log).toEqual([`show ${FRAMED}`]);
});

it('windows lie in the order in which they were asked for, each above its own shade', () => {
  for (const id of [FIRST, SECOND, THIRD]) modules.openUntyped(id);
  arrive(SECOND, THIRD, FIRST);
  const { children } = LayerManager.instance.get2dLayerByType('popup');
  const views = [FIRST, SECOND, THIRD].map((id) => modules.getModule(id)!.cntlr!.view);
  expect(PanelManager.instance.panels.map(({ panel }) => panel)).toEqual(views);
  expect(views.map(({ container }) => children.indexOf(container))).toEqual([1, 3, 5]);
});

it('a window that comes late lies below questions, and above what was asked for before its last press', () => {
  for (const layerType of ['popup', 'tips']) {
    const [first, second] = [0, 1].map(() => register(nextId++ as FeatureId, null));
    const page = register(nextId++ as FeatureId, first);
    modules.$cntlr.startup();
    const content = new Node();
    const question = { layerType, getContent: () => content, dispose() {}, back: vi.fn() };
    for (const id of [first, second]) modules.openUntyped(id);
    PanelManager.instance.addPanel(question);
    modules.openUntyped(layerType === 'popup' ? first : page);
    arrive(first, second);
    const views = [second, first].map((id) => modules.getModule(id)!.cntlr!.view);
    const order = PanelManager.instance.panels.map(({ panel }) =>
      [...views, question].indexOf(panel as never),
    );
    expect(order).toEqual([0, 1, 2]);
    PanelManager.instance.back();
    expect(question.back).toHaveBeenCalled();
    PanelManager.instance.removePanel(question);
    modules.closeModuleAll();
  }
});

it('a screen that closes itself as it is shown leaves nothing behind', () => {
  modules.openUntyped(HASTY);
  arrive(HASTY);
  expect(log).toEqual(['show 13', 'hide 13']);
  expect(PanelManager.instance.panels).toEqual([]);
  expect(LayerManager.instance.get2dLayerByType('popup').children).toEqual([]);
});

it('whatever opens a screen clicks once, a card as a button', () => {
  const heard = vi.spyOn(UIConfig, 'playSound').mockImplementation(() => {});
  UIConfig.buttonSound = 'click';
  const look = { type: 'component', size: [100, 50], children: [] };
  const items = [
    { ...look, id: 'card', name: 'card' },
    { ...look, id: 'button', name: 'button', button: {} },
  ];
  UIPackage.addPackage({ id: 'Press', name: 'Press', atlases: [], items } as never);
  const { stage } = LayerManager.instance;
  for (const [i, { name }] of items.entries()) {
    const card = UIFactory.createObject('Press', name)!;
    stage.addChild(card.displayObject);
    card.onClick(() => modules.openUntyped(A));
    // Each press comes a second after the one before, so that none counts as a double tap.
    stage.pointer.press(10, 10, 0, performance.now() + 1000 * i);
    stage.pointer.release(10, 10);
    card.dispose();
  }
  modules.openUntyped(B);
  expect(heard.mock.calls).toEqual([['click'], ['click']]);
});
