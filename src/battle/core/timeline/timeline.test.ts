import { describe, expect, it } from 'vitest';
import { AppEventDispatcher } from '../../../base/events';
import type { ScriptNode } from './actionBase';
import './controlActions';
import { type AddEventAction, ProcedureAction } from './procedureAction';
import { TimelinePlayer } from './timelinePlayer';

const node = (actionType: string, actionData: object = {}, ...nextActions: ScriptNode[]): ScriptNode => ({
  actionType,
  actionData,
  nextActions,
});
const withTag = (tag: string, target: ScriptNode): ScriptNode => ({ ...target, tag });
const evaluate = (expression: string, ...next: ScriptNode[]) =>
  node('evalExpression', { expression }, ...next);
const wait = (ms: number | string, ...next: ScriptNode[]) =>
  node('delayFixTime', { expression: String(ms) }, ...next);
const whenTrue = (...next: ScriptNode[]) => node('conditionTrue', {}, ...next);
const afterCondition = (...next: ScriptNode[]) => node('conditionEnd', {}, ...next);

function startScript(actionData: ScriptNode[], values = {}): TimelinePlayer {
  const player = TimelinePlayer.fromScript({ fileType: 'timelineConfig', data: { actionData } }, values);
  player.play();
  return player;
}
const tick = (player: TimelinePlayer, ...steps: number[]) => {
  for (const dt of steps) player.tick(dt);
};

describe('timeline', () => {
  it('waits for whole ticks, and continues in the tick that completes the wait', () => {
    const player = startScript([wait(100, evaluate('done=1'))]);
    tick(player, 67);
    expect(player.getEnv('done')).toBeUndefined();
    tick(player, 66);
    expect(player.getEnv('done')).toBe(1);
  });

  it('continues after a branch when all of its parallel actions have ended', () => {
    const body = whenTrue(evaluate('a=1'), wait(100, evaluate('b=1')));
    const player = startScript([
      node('conditionIf', { expression: '1' }, body, afterCondition(evaluate('c=1'))),
    ]);
    expect([player.getEnv('a'), player.getEnv('c')]).toEqual([1, undefined]);
    tick(player, 100);
    expect([player.getEnv('b'), player.getEnv('c')]).toEqual([1, 1]);
  });

  it('iterates over lists and counters across ticks', () => {
    const add = evaluate('sum+=item');
    const list = node(
      'conditionForeach',
      { varName: 'list', forEachItem: 'item', forEachIndex: 'i' },
      whenTrue(
        node('conditionIf', { expression: 'i==1' }, whenTrue(wait(50, add)), node('conditionFalse', {}, add)),
      ),
      afterCondition(evaluate('ended=i')),
    );
    const count = node('conditionFor', { loopCount: '3', forEachIndex: 'n' }, whenTrue(evaluate('turns+=1')));
    const player = startScript([evaluate('sum=0;turns=0'), list, count], { list: [1, 2, 4] });
    expect([player.getEnv('sum'), player.getEnv('turns')]).toEqual([1, 3]);
    tick(player, 50);
    expect([player.getEnv('sum'), player.getEnv('ended')]).toEqual([7, 2]);
  });

  it('separates the variables of a call from the global ones', () => {
    const player = startScript([
      evaluate('flag=0'),
      withTag('f', node('procedure', {}, evaluate('flag+=a;own=a', wait(10, evaluate('flag+=own'))))),
    ]);
    player.getActionByTag<ProcedureAction>('f')!.startProcedure({ a: 5 });
    expect([player.getEnv('flag'), player.getEnv('a'), player.getEnv('own')]).toEqual([
      5,
      undefined,
      undefined,
    ]);
    tick(player, 10);
    expect([player.getEnv('flag'), player.getEnv('own')]).toEqual([10, undefined]);
  });

  it('receives filtered events until the listener is removed', () => {
    const _dispatcher_ = new AppEventDispatcher();
    const listener = withTag(
      'l',
      node(
        'addListener',
        { eventName: 'hit', expression: '_eventData_.n>1' },
        evaluate('sum+=_eventData_.n'),
      ),
    );
    const player = startScript(
      [
        evaluate('sum=0'),
        listener,
        withTag('off', node('procedure', {}, node('removeListener', { targetTag: 'l' }))),
      ],
      { _dispatcher_ },
    );
    for (const n of [1, 2, 3]) _dispatcher_.dispatchEventWith('hit', { n });
    expect(player.getEnv('sum')).toBe(5);
    player.getActionByTag<AddEventAction>('off')!.startProcedure();
    _dispatcher_.dispatchEventWith('hit', { n: 9 });
    expect(player.getEnv('sum')).toBe(5);
  });

  it('receives matching events, even if other listeners change the event', () => {
    const _dispatcher_ = new AppEventDispatcher();
    const listen = (expression: string, action: string) =>
      node('addListener', { eventName: 'hit', expression }, evaluate(action));
    const roles = Array.from({ length: 20 }, (_, id) => ({ id }));
    const players = roles.map((_sourceRole_) =>
      startScript(
        [
          evaluate('n=0'),
          listen('_eventData_.from==_sourceRole_&&_eventData_.ok', 'n+=1;_eventData_.to=_eventData_.next'),
          listen('_sourceRole_==_eventData_.to', 'n+=10'),
          listen('_eventData_.to==_sourceRole_||_eventData_.all', 'n+=100'),
        ],
        { _dispatcher_, _sourceRole_ },
      ),
    );
    const heard = (data: object | null): string => {
      for (const player of players) player.setEnv('n', 0);
      _dispatcher_.dispatchEventWith('hit', data);
      return players
        .flatMap((player, i) => (player.getEnv('n') ? [`${i}:${player.getEnv('n')}`] : []))
        .join(' ');
    };
    const [a, b, c] = [roles[2], roles[5], roles[9]];
    expect(heard({ from: b, to: a, next: c, ok: true })).toBe('2:110 5:1 9:110');
    expect(heard({ from: b, to: a, next: c, ok: false })).toBe('2:110');
    for (const player of players.splice(0, 15)) player.dispose();
    expect(heard({ from: roles[16], to: a, next: roles[17], ok: true })).toBe('1:1 2:110');
  });

  it('restores its variables after events that its own actions fire', () => {
    const _dispatcher_ = new AppEventDispatcher();
    const fire = (n: number) => _dispatcher_.dispatchEventWith('hit', { n });
    const body = whenTrue(evaluate('fire(item);told+=item'));
    const player = startScript(
      [
        evaluate('heard=0;told=0'),
        node('addListener', { eventName: 'hit' }, evaluate('item=_eventData_.n;heard+=item')),
        withTag(
          'p',
          node('procedure', {}, node('conditionForeach', { varName: 'list', forEachItem: 'item' }, body)),
        ),
      ],
      { _dispatcher_, fire },
    );
    player.getActionByTag<ProcedureAction>('p')!.startProcedure({ list: [1, 2, 4] });
    expect([player.getEnv('heard'), player.getEnv('told')]).toEqual([7, 7]);
  });

  it('ends listeners that trigger each other', () => {
    const _dispatcher_ = new AppEventDispatcher();
    const startListener = (eventName: string, next: string) =>
      startScript([evaluate('n=0'), node('addListener', { eventName }, evaluate(`n+=1;fire("${next}")`))], {
        _dispatcher_,
        fire: (type: string) => _dispatcher_.dispatchEventWith(type),
      });
    const [first, second] = [startListener('a', 'b'), startListener('b', 'a')];
    _dispatcher_.dispatchEventWith('a');
    expect([first.isAborted, second.isAborted]).toEqual([false, false]);
    expect(first.getEnv('n')).toBeGreaterThan(20);
  });

  it('aborts endless scripts, but only the failed run of other scripts', () => {
    const forever = (...body: ScriptNode[]) =>
      node('conditionWhile', { expression: 'true' }, whenTrue(...body));
    const thousand = (...body: ScriptNode[]) => node('conditionFor', { loopCount: 1000 }, whenTrue(...body));
    expect(startScript([forever(evaluate('n=1'))]).isAborted).toBe(true);
    expect(startScript([thousand(thousand(thousand(evaluate('n=1'))))]).isAborted).toBe(true);
    const _dispatcher_ = new AppEventDispatcher();
    const loop = node('conditionWhile', { expression: '1' }, whenTrue(wait(5, evaluate('n+=1'))));
    const player = startScript(
      [
        evaluate('n=0;told=0'),
        node('addListener', { eventName: 'hit', expression: '_eventData_.n.m' }, evaluate('told+=1')),
        withTag('p', node('procedure', {}, loop, wait(10, evaluate('a.b', evaluate('n=100'))))),
        wait(10, evaluate('other=1')),
      ],
      { _dispatcher_ },
    );
    const start = () => player.getActionByTag<ProcedureAction>('p')!.startProcedure();
    start();
    tick(player, 10, 10);
    expect([player.isAborted, player.failedRuns, player.getEnv('n'), player.getEnv('other')]).toEqual([
      ...[false, 1, 1, 1],
    ]);
    start();
    tick(player, 5);
    expect(player.getEnv('n')).toBe(2);
    _dispatcher_.dispatchEventWith('hit', {});
    _dispatcher_.dispatchEventWith('hit', { n: { m: 1 } });
    expect(player.getEnv('told')).toBe(1);
  });

  it('leaves the variables of an empty loop at its last iteration', () => {
    const player = startScript(
      [
        node('conditionFor', { loopCount: '3', forEachIndex: 'n' }),
        node('conditionForeach', { varName: 'list', forEachItem: 'item', forEachIndex: 'i' }),
        node('conditionWhile', { expression: 'true' }),
      ],
      { list: [5, 6] },
    );
    expect(['n', 'item', 'i'].map((name) => player.getEnv(name))).toEqual([2, 6, 1]);
  });

  it('hides the script engine from scripts', () => {
    for (const text of [
      'util.timelinePlayer',
      'JSON.stringify(util)',
      'Math.abs=1',
      'util.constructor',
      'util=1',
    ])
      expect(startScript([evaluate(text)]).failedRuns, text).toBe(1);
  });

  it('continues nothing in a run that has stopped itself', () => {
    const stop = (): void => player.getActionByTag('p')!.stopAllRunningStack();
    const body = whenTrue(evaluate('n+=1;stop()', evaluate('n+=100')));
    const loop = node('conditionWhile', { expression: 'true' }, body, afterCondition(evaluate('n+=1000')));
    const player: TimelinePlayer = startScript(
      [evaluate('n=0'), withTag('p', node('procedure', {}, loop, evaluate('n+=10000')))],
      { stop: () => stop() },
    );
    player.getActionByTag<ProcedureAction>('p')!.startProcedure();
    tick(player, 10);
    expect([player.getEnv('n'), player.isAborted]).toEqual([1, false]);
  });

  it('stops a procedure and everything that it started', () => {
    const body = node('conditionWhile', { expression: 'true' }, whenTrue(wait(10, evaluate('n+=1'))));
    const player = startScript([evaluate('n=0'), withTag('p', node('procedure', {}, body))]);
    const procedure = player.getActionByTag<ProcedureAction>('p')!;
    expect(procedure).toBeInstanceOf(ProcedureAction);
    procedure.startProcedure();
    tick(player, 10, 10);
    procedure.stopAllRunningStack();
    tick(player, 10, 10);
    expect(player.getEnv('n')).toBe(2);
  });
});
