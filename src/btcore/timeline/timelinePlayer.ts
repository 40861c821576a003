// Runs one script: a tree of actions with its variables. Whoever owns it ticks it.

import { reportError } from '../../framework/base/report';
import './controlActions';
import { TimelineActionBase, type TimelineNode } from './actionBase';
import { TimelineActionFactory } from './factory';
import type { ActionRunStack } from './runStack';
import { TimelineUtilFunc } from './utilFunc';
import { TimelineVarScope, type Values } from './varScope';

/** A script file. */
export interface TimelineConfig {
  fileType: 'timelineConfig';
  gameType?: number;
  data: { actionData?: TimelineNode[] };
}

const MATH = ['abs', 'floor', 'ceil', 'round', 'min', 'max', 'sqrt', 'sign', 'trunc'] as const;

export class TimelinePlayer {
  private _actions: TimelineActionBase[] = [];
  private readonly _byTag = new Map<string, TimelineActionBase>();
  private _running: ActionRunStack[] = [];
  private _time = 0;
  private _disposed = false;
  private _broken = false;
  private readonly _variables = new TimelineVarScope();

  constructor(values: Values | null = null) {
    for (const [name, value] of Object.entries(values ?? {})) this._variables.setValue(name, value);
    this.initEnvMap();
  }
  protected initEnvMap(): void {
    this.setEnv('Math', Object.fromEntries(MATH.map((name) => [name, Math[name]])));
    this.setEnv('JSON', {
      parse: (text: string) => JSON.parse(text),
      stringify: (v: unknown) => JSON.stringify(v),
    });
    this.setEnv('util', TimelineUtilFunc.createUtil(this));
  }

  /** Ready to play; throws when the file holds something that can't be built. */
  static fromConfig(config: TimelineConfig, values: Values | null = null): TimelinePlayer {
    const player = new TimelinePlayer(values);
    player.setupActions(buildActions(config.data?.actionData ?? []));
    return player;
  }

  setupActions(roots: TimelineActionBase[]): void {
    this._actions = roots;
    const bind = (action: TimelineActionBase): void => {
      action.bindPlayer(this);
      if (action.tag && !this._byTag.has(action.tag)) this._byTag.set(action.tag, action);
      for (const child of action.getNextActions()) bind(child);
    };
    for (const root of roots) bind(root);
  }

  get time(): number {
    return this._time;
  }
  hasDisposed(): boolean {
    return this._disposed;
  }
  /** An action has failed; nothing of the script runs any more. */
  get isBroken(): boolean {
    return this._broken;
  }
  getActions(): TimelineActionBase[] {
    return this._actions;
  }
  getActionByTag<T extends TimelineActionBase = TimelineActionBase>(tag: string): T | null {
    return (this._byTag.get(tag) as T) ?? null;
  }

  getEnv(name: string): any {
    return this._variables.getValue(name);
  }
  setEnv(name: string, value: unknown): void {
    this._variables.setValue(name, value);
  }
  removeEnv(name: string): void {
    this._variables.removeValue(name);
  }
  getEnvMap(): TimelineVarScope {
    return this._variables;
  }

  /** A fault of the script ends the script, not the battle. */
  guard(work: () => void): void {
    if (this._broken || this._disposed) return;
    try {
      work();
    } catch (error) {
      this.fail(error);
    }
  }
  fail(error: unknown): void {
    if (this._broken) return;
    this._broken = true;
    reportError(`script failed${TimelineActionBase.describeOwner(this)}`, error);
    for (const stack of [...this._running]) stack.stopRunStack();
    this._running = [];
  }

  play(): void {
    for (const action of this._actions) this.guard(() => action.newRunStackCall());
  }

  markRunStackActive(stack: ActionRunStack, active: boolean): void {
    const at = this._running.indexOf(stack);
    if (active) {
      if (at >= 0) reportError('run stack added!');
      else this._running.push(stack);
    } else if (at >= 0) this._running.splice(at, 1);
  }

  tick(dt: number): void {
    this._time += dt;
    if (this._running.length === 0 || this._broken) return;
    const stacks = [...this._running];
    try {
      for (const stack of stacks) {
        if (this._disposed || this._broken) return;
        if (stack.player === this && this._running.includes(stack)) stack.tick(dt);
      }
    } catch (error) {
      this.fail(error);
    }
  }

  dispose(): void {
    if (this._disposed) return;
    this._disposed = true;
    for (const action of this._actions) action.dispose();
    for (const stack of [...this._running]) stack.stopRunStack();
    this._actions = [];
    this._running = [];
    this._byTag.clear();
  }
}

export function buildActions(nodes: TimelineNode[]): TimelineActionBase[] {
  return nodes.map((node) => {
    const action = TimelineActionFactory.buildAction(node.actionType, node);
    action.addNextActions(buildActions(node.nextActions ?? []));
    return action;
  });
}
