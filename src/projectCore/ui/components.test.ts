import { afterEach, beforeEach, expect, it } from 'vitest';
import { setErrorSink } from '../../base/report';
import { PanelDecoratorBase } from '../../framework/panels/panelDecorators';
import { RedPointManager } from '../../framework/services/redPointManager';
import { DecoratorMgr } from './decoratorMgr';
import { GameComponent } from './gameComponent';
import { GameComponentCntlr, GComponentEvent } from './gComponentCntlr';
import { RedPointNode } from './redPointNode';

const log: unknown[] = [];
beforeEach(() => {
  log.length = 0;
  setErrorSink((title) => log.push(title));
});
afterEach(() => setErrorSink(null));

class TestCntlr extends GameComponentCntlr<GameComponent, number> {
  protected onInited(): void {
    log.push('inited');
  }
  protected onRefresh(): void {
    log.push(this.data);
  }
  protected onDispose(): void {
    log.push('disposed');
  }
  protected setListeners(_flag: boolean, method: string): void {
    log.push(method);
  }
}

it('refreshes a component with the latest data, immediately or when it awakes', () => {
  const component = new GameComponent();
  for (const event of [GComponentEvent.COMPLETE, GComponentEvent.AWAKE])
    component.displayObject.on(event, () => log.push(event.split('_')[1]));
  const cntlr = new TestCntlr(component);
  component.registerCntlr(cntlr);
  cntlr.refresh(1);
  cntlr.refresh(2);
  component.onConstruct();
  cntlr.$init();
  component.awake();
  expect(log.splice(0)).toEqual(['inited', 'on', 'awake', 2, 'complete']);
  component.sleep();
  component.sleep();
  cntlr.refresh(3);
  component.awake();
  component.sleep();
  component.awake();
  expect(log.splice(0)).toEqual(['off', 'on', 'awake', 3, 'off', 'on', 'awake']);
  component.dispose();
  expect(log).toEqual(['off', 'disposed']);
});

it('updates parent badges only if they change, and shows or hides their views', () => {
  const manager = RedPointManager.instance;
  const [root, left, right, leaf] = Array.from({ length: 4 }, () => new RedPointNode());
  manager.registerRedNode(9001, root, -1);
  manager.registerRedNode(9002, left, 9001);
  manager.registerRedNode(9003, right, 9001);
  const badge = { visible: true };
  root.addRedViewItem(badge, (needsBadge) => log.push(needsBadge));
  leaf.setSelfRedStatus(true);
  manager.registerRedNode(9004, leaf, 9002);
  right.setSelfRedStatus(true);
  leaf.setSelfRedStatus(false);
  expect(log).toEqual([false, true]);
  right.setSelfRedStatus(false);
  expect([badge.visible, log]).toEqual([false, [false, true, false]]);
  left.addRedViewItem(badge);
  root.setSelfRedStatus(true);
  expect([badge.visible, log.length]).toEqual([false, 3]);
  leaf.setSelfRedStatus(true);
  left.removeChild(leaf);
  expect([left.needShowRed, badge.visible]).toEqual([false, false]);
});

it('calls the hooks of all decorators, also if one throws', () => {
  class FailingDecorator extends PanelDecoratorBase {
    override onShow(): void {
      throw new Error('no');
    }
  }
  class TestDecorator extends PanelDecoratorBase {
    override onShow(): void {
      log.push('onShow');
    }
    override onDispose(): void {
      log.push('onDispose');
    }
  }
  const decorators = new DecoratorMgr({ getContent: () => null } as never, 'Shop.Main');
  decorators.addDecorator(new FailingDecorator());
  decorators.addDecorator(new TestDecorator());
  decorators.onShow();
  decorators.removeDecorator(TestDecorator);
  decorators.onShow();
  expect(log).toEqual(['panel decorator onShow call fail!  Shop.Main| + 0', 'onShow', 'onDispose', log[0]]);
});
