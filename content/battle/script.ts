// Ground of the builders: a script is a chain of steps. Each step becomes a node that holds the rest of the chain.

import type { TimelineNode } from '../../src/btcore/timeline/actionBase';

/** What a script collects while it is put together: procedures that others call by tag, and names already given. */
export class ScriptDraft {
  readonly roots: TimelineNode[] = [];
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

/** One node. What it needs of the script may be made while it is built. */
export const act =
  (actionType: string, data: object | ((draft: ScriptDraft) => object), tag?: string): Step =>
  (nextActions, draft) => [
    {
      actionType,
      ...(tag && { tag }),
      actionData: typeof data === 'function' ? data(draft) : data,
      nextActions,
    },
  ];

const marker = (actionType: string, nextActions: TimelineNode[]): TimelineNode => ({
  actionType,
  actionData: {},
  nextActions,
});
const block = (actionType: string, actionData: object, parts: [string, TimelineNode[]][]): TimelineNode[] => [
  {
    actionType,
    actionData,
    nextActions: parts.filter(([, nodes]) => nodes.length > 0).map(([type, nodes]) => marker(type, nodes)),
  },
];

export const nothing: Step = (rest) => rest;

/** Statements: "a=1;b+=2". */
export const run = (expression: string): Step => act('evalExpression', { expression });

/** A pause that doesn't care for attack speed. */
export const pause = (ms: number | string): Step => act('delayFixTime', { expression: String(ms) });

/** The time of a movement: quick fighters move quicker. */
export const windUp = (ms: number): Step =>
  act('battle_waitAnimTime', { expression: String(ms), varName: '_sourceRole_' });

export const when =
  (expression: string, then: Step, otherwise: Step = nothing): Step =>
  (rest, draft) =>
    block('conditionIf', { expression }, [
      ['conditionTrue', then([], draft)],
      ['conditionFalse', otherwise([], draft)],
      ['conditionEnd', rest],
    ]);

/** A number of rounds; give the body a pause when they are to come one after the other. */
export const times =
  (count: number | string, body: Step): Step =>
  (rest, draft) =>
    block('conditionFor', { loopCount: String(count), forEachIndex: draft.name('round') }, [
      ['conditionTrue', body([], draft)],
      ['conditionEnd', rest],
    ]);

/** For each of a list, at once: the body must not pause. */
export const each =
  (list: string, body: (one: string) => Step): Step =>
  (rest, draft) => {
    const one = draft.name('one');
    return block('conditionForeach', { varName: list, forEachItem: one, forEachIndex: draft.name('at') }, [
      ['conditionTrue', body(one)([], draft)],
      ['conditionEnd', rest],
    ]);
  };

/** From now on, whenever the event comes and the filter holds. Stands at the end of a chain. */
export const whenever = (eventName: string, filter: string, ...steps: Step[]): Step =>
  chain(act('addListener', { eventName, expression: filter }), ...steps);
