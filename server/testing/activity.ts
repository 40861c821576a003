// Lists everything that reacts to time or events, to find what closed screens leave behind.

import { vi } from 'vitest';
import { ClockTimeDispatcher } from '../../src/base/clockTimeDispatcher';
import { EnterFrameDispatcher } from '../../src/base/enterFrameDispatcher';
import type { AppEventDispatcher } from '../../src/base/events';
import type { Node } from '../../src/engine/display/node';
import { NetManager } from '../../src/framework/net/netManager';
import { LayerManager } from '../../src/framework/panels/layerManager';
import { PanelManager } from '../../src/framework/panels/panelManager';
import { GameModuleMgr } from '../../src/game/registry/gameModuleMgr';
import { serviceOf } from '../../src/game/registry/serviceMgr';
import type { ServiceName } from '../../src/game/registry/serviceNames';
import { serviceClasses } from '../../src/game/services/serviceClasses';

const countNodes = (node: Node): number => node.children.reduce((sum, child) => sum + countNodes(child), 1);

/** Returns a line for each kind of listener, with the number of listeners. */
export function describeActivity(): string[] {
  const { stage } = LayerManager.instance;
  const frameListeners = new Map<string, number>();
  for (const listener of (EnterFrameDispatcher.instance as any)._registrations.keys()) {
    // The bundler adds underscores and digits to some class names.
    const name = listener.constructor.name.replace(/^_|\d+$/g, '');
    frameListeners.set(name, (frameListeners.get(name) ?? 0) + 1);
  }
  const dispatchers: [name: string, dispatcher: AppEventDispatcher][] = [
    ...Object.keys(serviceClasses).map((name): [string, AppEventDispatcher] => [
      name,
      serviceOf(name as ServiceName),
    ]),
    ['clock', ClockTimeDispatcher.instance],
    ['network', NetManager.instance],
    ['panels', PanelManager.instance],
    ['screens', GameModuleMgr.me],
    ['stage', stage],
  ];
  const formatCounts = (counts: [name: string, count: number][]): string =>
    counts.map(([name, count]) => `${name} ${count}`).join(', ');
  const lines = [
    `${countNodes(stage)} nodes, ${vi.getTimerCount()} timers`,
    `frames: ${formatCounts([...frameListeners])}`,
  ];
  for (const [name, dispatcher] of dispatchers) {
    const handlers: Map<string, { count: number }> = (dispatcher as any)._handlers ?? new Map();
    const eventCounts = [...handlers].map(([event, { count }]): [string, number] => [event, count]);
    const activeEvents = eventCounts.filter(([, count]) => count > 0);
    if (activeEvents.length > 0) lines.push(`${name}: ${formatCounts(activeEvents)}`);
  }
  return lines;
}
