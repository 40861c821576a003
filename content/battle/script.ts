// Builds skill scripts from chains of steps. Each step becomes a node, and the following steps become its
// children.

import type { TimelineNode } from '../../src/battle/core/timeline/actionBase';
import type { ScriptActions, ScriptEvent } from '../../src/battle/define/actions';

/** State of a script while it is built: its procedures, and the names in use. */
export class ScriptDraft {
  readonly roots: TimelineNode[] = [];
  /** For each loop variable of `each`: its list, and the variable with the current index. */
  readonly loopVariables = new Map<string, { list: string; index: string }>();
  /** Lists that were selected with `prefer`. They may not contain the role's own target. */
  readonly preferred = new Set<string>();
  private _names = 0;
  private _buffs = 0;

  /** Returns a name for a variable or a tag that is unique within the script. */
  name(prefix: string): string {
    return `${prefix}${++this._names}`;
  }
  /** Returns the next buff number of this skill. */
  nextBuff(): number {
    return ++this._buffs;
  }
  /** Adds steps that other nodes run by the tag. Returns the tag. */
  procedure(tag: string, ...steps: Step[]): string {
    this.roots.push({ actionType: 'procedure', tag, actionData: {}, nextActions: chain(...steps)([], this) });
    return tag;
  }
}

export type Step = (nextNodes: TimelineNode[], draft: ScriptDraft) => TimelineNode[];

export const chain =
  (...steps: Step[]): Step =>
  (nextNodes, draft) =>
    steps.reduceRight((following, step) => step(following, draft), nextNodes);

/** The stack of each error shows where the node was written. The build reports this line. */
const callSites = new WeakMap<TimelineNode, Error>();
const LIBRARY_FILES = /content[\\/]battle[\\/](script|actions|skill)\.ts/;
export function findCallSite(node: TimelineNode): { fileName: string; lineNumber: number } | undefined {
  const lines = callSites.get(node)?.stack?.split('\n') ?? [];
  const line = lines.find((stackLine) => /content[\\/]/.test(stackLine) && !LIBRARY_FILES.test(stackLine));
  const match = line && /([^\s(]*content[\\/][^\s:]+):(\d+)/.exec(line);
  return match ? { fileName: match[1], lineNumber: Number(match[2]) } : undefined;
}

type ChildBuilder = (nextNodes: TimelineNode[], draft: ScriptDraft) => TimelineNode[];
function node<T extends keyof ScriptActions>(
  actionType: T,
  data: ScriptActions[T] | ((draft: ScriptDraft) => ScriptActions[T]),
  createChildren: ChildBuilder,
  tag?: string,
): Step {
  // The steps run later, so this keeps the place in the design for error messages.
  const callSite = new Error(actionType);
  return (nextNodes, draft) => {
    const actionData = typeof data === 'function' ? data(draft) : data;
    const created: TimelineNode = {
      actionType,
      ...(tag && { tag }),
      actionData,
      nextActions: createChildren(nextNodes, draft),
    };
    callSites.set(created, callSite);
    return [created];
  };
}

/**
 * Creates a step with a single node. `data` can be a function if it needs names or procedures of the script.
 */
export const act = <T extends keyof ScriptActions>(
  actionType: T,
  data: ScriptActions[T] | ((draft: ScriptDraft) => ScriptActions[T]),
  tag?: string,
): Step => node(actionType, data, (nextNodes) => nextNodes, tag);

/** Conditions and loops have two child nodes: one contains the body, the other one the following steps. */
const withBranches =
  (body: Step): ChildBuilder =>
  (nextNodes, draft) =>
    Object.entries({ conditionTrue: body([], draft), conditionEnd: nextNodes })
      .filter(([, nodes]) => nodes.length > 0)
      .map(([actionType, nextActions]) => ({ actionType, actionData: {}, nextActions }));

export const noop: Step = (nextNodes) => nextNodes;

/** Runs statements of the script language: "a=1;b+=2". */
export const run = (expression: string): Step => act('evalExpression', { expression });

/** Waits for `ms`, regardless of the attack speed. */
export const pause = (ms: number | string): Step => act('delayFixTime', { expression: String(ms) });

/** Waits for a part of an animation. A higher attack speed shortens it. */
export const waitAnimTime = (ms: number): Step =>
  act('battle_waitAnimTime', { expression: String(ms), varName: '_sourceRole_' });

export const when = (expression: string, body: Step): Step =>
  node('conditionIf', { expression }, withBranches(body));

/** Repeats the body. All rounds run at the same time, unless the body ends with a pause. */
export const times = (count: number | string, body: Step): Step =>
  node(
    'conditionFor',
    (draft) => ({ loopCount: String(count), forEachIndex: draft.name('round') }),
    withBranches(body),
  );

/**
 * Runs the body for each list item. All items are handled at the same time, unless the body ends with a
 * pause.
 */
export const each =
  (list: string, body: (itemVar: string) => Step): Step =>
  (nextNodes, draft) => {
    const itemVar = draft.name('one');
    const indexVar = draft.name('at');
    draft.loopVariables.set(itemVar, { list, index: indexVar });
    return node(
      'conditionForeach',
      { varName: list, forEachItem: itemVar, forEachIndex: indexVar },
      withBranches(body(itemVar)),
    )(nextNodes, draft);
  };

/**
 * Runs the steps for each later event that matches the filter. Must be at the end of a chain, because the
 * listener includes everything after it.
 */
export const onScriptEvent = (eventName: ScriptEvent, filter: string, ...steps: Step[]): Step =>
  chain(act('addListener', { eventName, expression: filter }), ...steps);
