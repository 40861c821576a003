// Builds skill scripts from sequences of steps.

import type { ScriptNode } from '../../src/battle/core/timeline/actionBase';
import type { ScriptActions, ScriptEvent } from '../../src/battle/define/actions';

/**
 * Creates the nodes of a step. `nextNodes` are those of the following steps, which become its children: the steps a, b, c
 * become the node a, which contains b, which contains c.
 */
export type Step = (nextNodes: ScriptNode[], builder: ScriptBuilder) => ScriptNode[];

/** State of a script while it is built: its procedures, and the names in use. */
export class ScriptBuilder {
  readonly roots: ScriptNode[] = [];
  /** For each loop variable of `forEachIn`: its list, and the variable with the current index. */
  readonly loopVariables = new Map<string, { list: string; index: string }>();
  /** Lists that were selected with `prefer`. They may not contain the role's own target. */
  readonly sortedTargetLists = new Set<string>();
  private _nameCount = 0;
  private _buffCount = 0;

  /** Returns a name for a variable or a tag that is unique within the script. */
  uniqueName(prefix: string): string {
    return `${prefix}${++this._nameCount}`;
  }
  /** Returns the next buff number of this skill. */
  createBuffNumber(): number {
    return ++this._buffCount;
  }
  /** Creates the nodes of a complete sequence of steps. */
  createNodes(...steps: Step[]): ScriptNode[] {
    const createSequence = sequence(...steps);
    return createSequence([], this);
  }
  /** Adds steps that other nodes run by the tag. Returns the tag. */
  addProcedure(tag: string, ...steps: Step[]): string {
    const nextActions = this.createNodes(...steps);
    this.roots.push({ actionType: 'procedure', tag, actionData: {}, nextActions });
    return tag;
  }
}

/**
 * Joins steps that run one after the other. Starts with the last one, because each node contains the following ones.
 */
export const sequence =
  (...steps: Step[]): Step =>
  (nextNodes, builder) =>
    steps.reduceRight((following, step) => step(following, builder), nextNodes);

/** The stack of each error shows where the node was written. */
const callSites = new WeakMap<ScriptNode, Error>();
/** Files that are never reported, because their functions create the nodes for other files. */
const LIBRARY_FILES = /content[\\/]battle[\\/](script|actions|defineSkill)\.ts/;
/** Returns the line of the content that a node comes from, for error messages. */
export function findCallSite(node: ScriptNode): { fileName: string; lineNumber: number } | undefined {
  const stackLines = callSites.get(node)?.stack?.split('\n') ?? [];
  const callerLine = stackLines.find((line) => /content[\\/]/.test(line) && !LIBRARY_FILES.test(line));
  if (!callerLine) return undefined;
  // Matches path and line number in "    at createSkill (/game/content/battle/heroes.ts:12:5)".
  const match = /([^\s(]*content[\\/][^\s:]+):(\d+)/.exec(callerLine);
  return match ? { fileName: match[1], lineNumber: Number(match[2]) } : undefined;
}

/** Data of an action, or a function that creates it from names or procedures of the script. */
type ActionData<T extends keyof ScriptActions> =
  ScriptActions[T] | ((builder: ScriptBuilder) => ScriptActions[T]);

/** Returns a step with a single node. `createChildren` turns the nodes of the following steps into its children. */
function node<T extends keyof ScriptActions>(
  actionType: T,
  data: ActionData<T>,
  createChildren: Step,
  tag?: string,
): Step {
  // The steps run later, so this keeps the caller for error messages.
  const callSite = new Error(actionType);
  return (nextNodes, builder) => {
    const actionData = typeof data === 'function' ? data(builder) : data;
    const newNode: ScriptNode = {
      actionType,
      ...(tag && { tag }),
      actionData,
      nextActions: createChildren(nextNodes, builder),
    };
    callSites.set(newNode, callSite);
    return [newNode];
  };
}

/** Creates a step that runs an action. The following steps become the children of its node. */
export const createAction = <T extends keyof ScriptActions>(
  actionType: T,
  data: ActionData<T>,
  tag?: string,
): Step => node(actionType, data, (nextNodes) => nextNodes, tag);

/** Conditions and loops have two child nodes: one contains the body, the other one the following steps. */
const withBranches =
  (body: Step): Step =>
  (nextNodes, builder) => {
    const branches: ScriptNode[] = [
      { actionType: 'conditionTrue', actionData: {}, nextActions: builder.createNodes(body) },
      { actionType: 'conditionEnd', actionData: {}, nextActions: nextNodes },
    ];
    return branches.filter(({ nextActions }) => nextActions!.length > 0);
  };

/** Step without a node. */
export const noop: Step = (nextNodes) => nextNodes;

/** Runs statements of the script language: "a=1;b+=2". */
export const evaluate = (expression: string): Step => createAction('evalExpression', { expression });

/** Waits for `ms`, regardless of the attack speed. */
export const pause = (ms: number | string): Step => createAction('delayFixTime', { expression: String(ms) });

/** Waits for a part of an animation. A higher attack speed shortens it. */
export const waitAnimTime = (ms: number): Step =>
  createAction('battle_waitAnimTime', { expression: String(ms), varName: '_sourceRole_' });

/** Runs the body if the expression is true. The following steps run in any case. */
export const ifTrue = (expression: string, body: Step): Step =>
  node('conditionIf', { expression }, withBranches(body));

/** Repeats the body. All rounds run at the same time, unless the body ends with a pause. */
export const repeat = (count: number | string, body: Step): Step =>
  node(
    'conditionFor',
    (builder) => ({ loopCount: String(count), forEachIndex: builder.uniqueName('round') }),
    withBranches(body),
  );

/**
 * Runs the body for each list item. All items are handled at the same time, unless the body ends with a
 * pause.
 */
export const forEachIn =
  (list: string, body: (itemVar: string) => Step): Step =>
  (nextNodes, builder) => {
    // Variables of the script for the current item and its index.
    const itemVar = builder.uniqueName('item');
    const indexVar = builder.uniqueName('index');
    builder.loopVariables.set(itemVar, { list, index: indexVar });
    const createLoop = node(
      'conditionForeach',
      { varName: list, forEachItem: itemVar, forEachIndex: indexVar },
      withBranches(body(itemVar)),
    );
    return createLoop(nextNodes, builder);
  };

/**
 * Runs the steps for each later event that matches the filter. Must be at the end of a sequence, because the
 * listener includes everything after it.
 */
export const onScriptEvent = (eventName: ScriptEvent, filter: string, ...steps: Step[]): Step =>
  sequence(createAction('addListener', { eventName, expression: filter }), ...steps);
