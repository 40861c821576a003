// What skills are built of: a script is a chain of steps. Each step becomes a node that holds the rest of the chain.

import type { TimelineNode } from '../../src/battle/core/timeline/actionBase';
import type { ScriptActions, ScriptEvent } from '../../src/battle/define/actions';

/** What a script collects while it is put together: procedures that others call by tag, and names already given. */
export class ScriptDraft {
  readonly roots: TimelineNode[] = [];
  /** For each variable of `each`: the list that it goes through, and the variable that holds its index. */
  readonly loopVariables = new Map<string, { list: string; at: string }>();
  /** Lists that `prefer` has chosen: the fighter's own target may not be among them. */
  readonly preferred = new Set<string>();
  private _names = 0;
  private _buffs = 0;

  /** A variable or a tag that nobody else in this script has. */
  name(prefix: string): string {
    return `${prefix}${++this._names}`;
  }
  /** Number of the next buff of this skill. */
  nextBuff(): number {
    return ++this._buffs;
  }
  /** Steps that run when somebody calls the tag. */
  procedure(tag: string, ...steps: Step[]): string {
    this.roots.push({ actionType: 'procedure', tag, actionData: {}, nextActions: chain(...steps)([], this) });
    return tag;
  }
}

export type Step = (rest: TimelineNode[], draft: ScriptDraft) => TimelineNode[];

export const chain =
  (...steps: Step[]): Step =>
  (rest, draft) =>
    steps.reduceRight((after, step) => step(after, draft), rest);

/** For each node an error, whose stack tells the build where the author wrote the node. */
const callSites = new WeakMap<TimelineNode, Error>();
const LIBRARY_FILES = /content[\\/]battle[\\/](script|actions|skill)\.ts/;
export function findCallSite(node: TimelineNode): { fileName: string; lineNumber: number } | undefined {
  const lines = callSites.get(node)?.stack?.split('\n') ?? [];
  const line = lines.find((one) => /content[\\/]/.test(one) && !LIBRARY_FILES.test(one));
  const place = line && /([^\s(]*content[\\/][^\s:]+):(\d+)/.exec(line);
  return place ? { fileName: place[1], lineNumber: Number(place[2]) } : undefined;
}

type ChildBuilder = (rest: TimelineNode[], draft: ScriptDraft) => TimelineNode[];
function node<T extends keyof ScriptActions>(
  actionType: T,
  data: ScriptActions[T] | ((draft: ScriptDraft) => ScriptActions[T]),
  below: ChildBuilder,
  tag?: string,
): Step {
  const place = new Error(actionType);
  return (rest, draft) => {
    const actionData = typeof data === 'function' ? data(draft) : data;
    const made: TimelineNode = {
      actionType,
      ...(tag && { tag }),
      actionData,
      nextActions: below(rest, draft),
    };
    callSites.set(made, place);
    return [made];
  };
}

/** A step of one node. `data` can be a function, if the node needs names or procedures of the script. */
export const act = <T extends keyof ScriptActions>(
  actionType: T,
  data: ScriptActions[T] | ((draft: ScriptDraft) => ScriptActions[T]),
  tag?: string,
): Step => node(actionType, data, (rest) => rest, tag);

/** Below a condition or a loop hang two markers: one holds its body, the other one what follows. */
const withBranches =
  (body: Step): ChildBuilder =>
  (rest, draft) =>
    Object.entries({ conditionTrue: body([], draft), conditionEnd: rest })
      .filter(([, nodes]) => nodes.length > 0)
      .map(([actionType, nextActions]) => ({ actionType, actionData: {}, nextActions }));

export const noop: Step = (rest) => rest;

/** Statements: "a=1;b+=2". */
export const run = (expression: string): Step => act('evalExpression', { expression });

/** A pause that doesn't care for attack speed. */
export const pause = (ms: number | string): Step => act('delayFixTime', { expression: String(ms) });

/** The time of a movement: quick fighters move quicker. */
export const windUp = (ms: number): Step =>
  act('battle_waitAnimTime', { expression: String(ms), varName: '_sourceRole_' });

export const when = (expression: string, body: Step): Step =>
  node('conditionIf', { expression }, withBranches(body));

/** A number of rounds; give the body a pause when they are to come one after the other. */
export const times = (count: number | string, body: Step): Step =>
  node(
    'conditionFor',
    (draft) => ({ loopCount: String(count), forEachIndex: draft.name('round') }),
    withBranches(body),
  );

/** For each of a list; at once, or one after the other when the body ends with a pause. */
export const each =
  (list: string, body: (one: string) => Step): Step =>
  (rest, draft) => {
    const one = draft.name('one');
    const at = draft.name('at');
    draft.loopVariables.set(one, { list, at });
    return node(
      'conditionForeach',
      { varName: list, forEachItem: one, forEachIndex: at },
      withBranches(body(one)),
    )(rest, draft);
  };

/** From now on, whenever the event comes and the filter holds. Stands at the end of a chain. */
export const onScriptEvent = (eventName: ScriptEvent, filter: string, ...steps: Step[]): Step =>
  chain(act('addListener', { eventName, expression: filter }), ...steps);
