// Compares all services with reviewed files in testing/: values.txt has what they return for different players,
// events.txt what they fire and show after changes, and requests.txt how they handle responses. After an intended
// change: npx vitest run src/game/services/services.test.ts -u, and review the difference. Run the whole file, because
// each test continues with the player of the previous one.

import path from 'node:path';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { Clock } from '../../../server/clock';
import { protocol } from '../../../server/net/requestHandler';
import { sendMail } from '../../../server/rules/common/mail';
import { BADGE_ACTIONS, getBadgeLeaves, isDue } from '../../../server/testing/badges';
import { startClient } from '../../../server/testing/client';
import { createTestGame } from '../../../server/testing/game';
import { nameOf, openScreens } from '../../../server/testing/screens';
import { addAcquaintances, setUpCollector } from '../../../tools/screens/testing/collector';
import { createSwitches, getStoredValues } from '../../../tools/screens/testing/storedValues';
import { BonusItem, BonusWrapper } from '../../base/bonus';
import { DAY_MS } from '../../base/dateUtil';
import { AppEventDispatcher } from '../../base/events';
import type { FeatureId } from '../../base/ids';
import { setErrorSink } from '../../base/report';
import { MaterialType } from '../../data/materialType';
import type { TableName } from '../../data/rows';
import { ChatChannel, FriendOp, GiftOp } from '../../data/social';
import { CARDS_PER_LIST, CardCollection } from '../../data/storedValues';
import { DataService, rowsOf } from '../../data/tables';
import { ServiceBase } from '../../framework/services/serviceBase';
import { ProtoCfgNetUtils } from '../../projectCore/net/protoCfgNetUtils';
import { GameModuleMgr } from '../framework/gameModuleMgr';
import { serviceOf } from '../framework/serviceMgr';
import type { ServiceName } from '../framework/serviceNames';
import { PopupModuleMgr } from '../popup/popupModuleMgr';
import { MatNotEnoughUtil } from '../utils/costs';
import * as counts from '../utils/counts';
import { FormulaRoleUtils } from '../utils/formulaRoleUtils';
import * as htmlTextUtils from '../utils/htmlTextUtils';
import * as materials from '../utils/materials';
import * as price from '../utils/price';
import { StringUtils } from '../utils/stringUtils';
import * as tableText from '../utils/tableText';
import { serviceClasses } from './serviceClasses';
import { UserPhotoView } from './userDataService';

const START = Date.parse('2026-12-23T02:00Z');
/** Value of `performance.now()`. */
const FIXED_TIME = 1000;
const serviceNames = Object.keys(serviceClasses) as ServiceName[];

let game: ReturnType<typeof createTestGame>;
let client: ReturnType<typeof startClient>;
beforeAll(() => {
  Object.defineProperty(performance, 'now', { configurable: true, writable: true, value: () => FIXED_TIME });
  vi.spyOn(Date, 'now').mockReturnValue(START);
  Clock.move(START - Clock.now());
  game = createTestGame();
  addAcquaintances(game);
  client = startClient(game);
  openScreens(game);
  const { _patches: tables } = DataService.instance['_parser'] as any;
  for (const table of Object.keys(tables))
    for (const [i, row] of rowsOf(table as TableName).entries())
      rowNames.set(row, `${table} ${(row as { id?: number }).id ?? `row ${i + 1}`}`);
});
afterAll(() => {
  client.stop();
  delete (performance as { now?: unknown }).now;
});

/** Name and ID of each table row. */
const rowNames = new Map<unknown, string>();
/** Objects that services return, by class. Their members are listed, too. */
const examples = new Map<string, Set<object>>();
const MAX_EXAMPLES = 6;
const MAX_LENGTH = 300;
const MAX_DEPTH = 3;
/** Of longer arrays, only the first and last item are listed. */
const MAX_ITEMS = 8;

function describe(value: any, depth = 0): string {
  if (typeof value === 'function') return 'function';
  if (typeof value === 'number') return Number.isInteger(value) ? `${value}` : value.toPrecision(6);
  if (typeof value !== 'object' || value === null) return JSON.stringify(value) ?? 'nothing';
  if (rowNames.has(value)) return rowNames.get(value)!;
  if (value instanceof Map || value instanceof Set)
    return `${value.constructor.name} ${describe([...value], depth)}`;
  if (value instanceof BonusItem) return value.bonusToString();
  if (value instanceof BonusWrapper) return describe(value.getAllBonuses(), depth);
  if (Array.isArray(value)) {
    const isLong = value.length > MAX_ITEMS;
    const items = (isLong ? [value[0], value.at(-1)] : value).map((item) => describe(item, depth + 1));
    return `${isLong ? `${value.length} × ` : ''}[${items.join(', ')}]`;
  }
  const className = value.constructor.name.replace(/^_|\d+$/g, '');
  if (className !== 'Object') {
    const id = value.gId ?? value.id ?? '';
    if (!(value instanceof ServiceBase)) {
      const objects = examples.get(className) ?? new Set();
      examples.set(className, objects);
      if (objects.size < MAX_EXAMPLES) objects.add(value);
    }
    return `${className} ${id}`.trimEnd();
  }
  if (depth >= MAX_DEPTH) return '{…}';
  return `{${Object.entries(value)
    .map(([key, item]) => `${key}: ${describe(item, depth + 1)}`)
    .join(', ')}}`;
}
/** Requests that the last call would have sent. */
const requests: string[] = [];
function call(callback: () => unknown): string {
  requests.length = 0;
  const text = describe(callback());
  if (requests.length > 0) return requests.join();
  return text.length > MAX_LENGTH ? `${text.slice(0, MAX_LENGTH)}…` : text;
}

const requestNames = new Map(Object.entries(protocol).map(([name, { id }]) => [id, name]));
const recordRequests = () =>
  vi.spyOn(ProtoCfgNetUtils, 'send').mockImplementation((id, request) => {
    requests.push(`sends ${requestNames.get(id)} ${JSON.stringify(request)}`);
  });
/** Methods that change nothing, except by requests. */
const READING_METHOD = /^(get|is|has|have|can|find|check)[A-Z]/;
const IGNORED =
  /^(get(OutMsg|Module\w*Type)|hasInitSuccess|checkModuleOpenInited|serviceName|version|ge\w+Helper)$/;
const MAX_RESULTS = 3;
/** Possible first arguments: IDs, conditions, and objects. */
const getArguments = (): unknown[] => {
  const heroes = serviceOf('HeroService').allHeroList;
  return [
    ...[0, 1, 2, 3, 5, 7, 11, 101, 102, 203, 1001, 2101, 9002, 10008, 40101],
    '1:5',
    '2:60',
    heroes[0],
    heroes,
  ];
};
function* findResults(
  callback: (argument: unknown) => unknown,
  possibleArguments = getArguments(),
): Generator<string> {
  const results = new Set<string>();
  for (const argument of possibleArguments) {
    if (results.size === MAX_RESULTS) return;
    let result: string;
    try {
      result = call(() => callback(argument));
    } catch {
      continue;
    }
    if (results.has(result)) continue;
    results.add(result);
    yield `(${describe(argument)}): ${result}`;
  }
}
function* describeMembers(object: any): Generator<string> {
  const known = new Set(['constructor']);
  for (
    let source = object;
    source && ![ServiceBase.prototype, AppEventDispatcher.prototype, Object.prototype].includes(source);
    source = Object.getPrototypeOf(source)
  )
    for (const [name, { get, value }] of Object.entries(Object.getOwnPropertyDescriptors(source))) {
      if (name.startsWith('_') || IGNORED.test(name) || known.has(name)) continue;
      known.add(name);
      if (get || typeof value !== 'function') yield `${name}: ${call(() => object[name])}`;
      else if (!READING_METHOD.test(name)) continue;
      else if (value.length === 0) yield `${name}(): ${call(() => object[name]())}`;
      else for (const result of findResults((argument) => object[name](argument, 1, 1))) yield name + result;
    }
}
const getHelperArguments = (): unknown[] => {
  const heroes = serviceOf('HeroService').upHeroList;
  const price = new BonusItem(MaterialType.ITEM, 3, 302);
  return [...[7_654_321, 12_300, 7], '1:2:60#2:3:302', 'res/狮王.png', price, heroes, heroes[0]];
};
/** Functions that screens use to format what services return. */
const HELPERS = {
  StringUtils,
  FormulaRoleUtils,
  UserPhotoView,
  MatNotEnoughUtil,
  counts,
  htmlTextUtils,
  materials,
  price,
  tableText,
};
function describeServices(): string[] {
  examples.clear();
  const sending = recordRequests();
  const lines = serviceNames.flatMap((name) =>
    [...describeMembers(serviceOf(name))].map((line) => `${name}.${line}`),
  );
  for (const [name, objects] of examples)
    lines.push(
      ...new Set([...objects].flatMap((each) => [...describeMembers(each)].map((line) => `${name}.${line}`))),
    );
  for (const [name, helpers] of Object.entries(HELPERS))
    for (const [key, helper] of Object.entries<any>(helpers)) {
      if (typeof helper !== 'function') continue;
      for (const result of findResults((argument) => helper(argument, 2, 3), getHelperArguments()))
        lines.push(`${name}.${key}${result}`);
    }
  for (const badge of getBadgeLeaves())
    lines.push(`badge ${badge.name}${badge.item === undefined ? '' : ` ${badge.item}`}: ${isDue(badge)}`);
  sending.mockRestore();
  return lines;
}

const fileOf = (name: string): string => path.join(import.meta.dirname, `testing/${name}.txt`);
let newPlayerValues: ReturnType<typeof getStoredValues>;
it('services return the expected values for each player', async () => {
  const log: string[] = [];
  let lines: string[] = [];
  const describeState = (title: string): void => {
    client.wait();
    const before = new Set(lines);
    lines = describeServices();
    log.push('', `# ${title}`, ...lines.filter((line) => !before.has(line)));
  };
  describeState('A new player');
  newPlayerValues = getStoredValues();
  game.change((context) => {
    setUpCollector(context);
    const cards = rowsOf('rogueOptionSetting').map(({ id }) => id);
    context.player.set(CardCollection.picked(0), cards.slice(0, CARDS_PER_LIST));
    context.player.set(CardCollection.picked(1), cards.slice(CARDS_PER_LIST, CARDS_PER_LIST + 7));
    context.player.set(CardCollection.rewarded(0), cards.slice(3, 8));
  });
  describeState('A player whose values are all different');
  // The player can afford more draws than are allowed on a day.
  for (const badge of getBadgeLeaves())
    if (isDue(badge) && !badge.name.startsWith('LOTTERY')) BADGE_ACTIONS[badge.name](badge.item ?? 0);
  describeState('After all claims and upgrades');
  client.wait(40 * DAY_MS);
  describeState('40 days later');
  await expect(`${log.join('\n').trim()}\n`).toMatchFileSnapshot(fileOf('values'));
});

/** Requests, events, errors and opened screens since the last action. */
const effects: string[] = [];
function recordEffects(): void {
  const fire = AppEventDispatcher.prototype.fire as (...args: unknown[]) => void;
  vi.spyOn(AppEventDispatcher.prototype, 'fire').mockImplementation(function (this: unknown, ...args: any[]) {
    const [type, data] = args;
    // Every change fires this event.
    if (this instanceof ServiceBase && type !== 'UDE_pushUserGenDataChanged')
      effects.push(`${this.constructor.name} ${type}${data === undefined ? '' : ` with ${describe(data)}`}`);
    fire.apply(this, args);
  });
  vi.spyOn(GameModuleMgr.me, 'openUntyped').mockImplementation((id, data) => {
    effects.push(`opens ${nameOf(id)} with ${describe(data)}`);
    return true as never;
  });
  vi.spyOn(PopupModuleMgr.me, 'showAnnouncement').mockImplementation((target: unknown, data?: unknown) => {
    effects.push(
      `announces ${typeof target === 'number' ? nameOf(target as FeatureId) : 'a panel'} with ${describe(data)}`,
    );
  });
  const send = ProtoCfgNetUtils.send.bind(ProtoCfgNetUtils);
  vi.spyOn(ProtoCfgNetUtils, 'send').mockImplementation((id, request, callback) => {
    effects.push(`sends ${requestNames.get(id)} ${JSON.stringify(request)}`);
    send(id, request, callback);
  });
  setErrorSink((title) => effects.push(`reports ${title}`));
}
function* findEffects(act: () => void): Generator<string> {
  effects.length = client.toasts.length = 0;
  act();
  client.wait();
  const all = [...effects, ...client.toasts.map((toast) => `says ${toast}`)];
  const getKind = (effect: string): string => effect.split(' with ')[0];
  const counts = new Map<string, number>();
  for (const effect of all) counts.set(getKind(effect), (counts.get(getKind(effect)) ?? 0) + 1);
  for (const [kind, count] of counts)
    yield `  ${count > 1 ? `${count} × ` : ''}${all.findLast((effect) => getKind(effect) === kind)}`;
}

/** Actions of the server and of other players. */
const NEWS: Record<string, () => void> = {
  'a friend applies, chats and sends a gift': () => {
    const friend = game.join('新朋友');
    friend.ask('FriendOperate', { userId: game.uid, opType: FriendOp.apply });
    game.ask('HandleFriendApply', { batchFlag: 0, opFlag: 1, userId: friend.uid });
    friend.ask('GenChatSendPrivate', { friendUID: game.uid, msg: '在吗？', chatType: 0, chatExt: '' });
    friend.ask('HandleFriendGift', { batchFlag: 0, opFlag: GiftOp.give, userId: game.uid });
  },
  'the player writes to everyone': () =>
    game.ask('GenChatSendPublic', { channelType: ChatChannel.WORLD, msg: '早', chatType: 0, chatExt: '' }),
  'a mail arrives': () => game.change(({ player, now }) => sendMail(player, now, '补偿', '内容', '2:3:6')),
  'the next day begins': () => client.wait(DAY_MS),
  'the client logs in again': () => {
    for (const name of serviceNames) serviceOf(name).handleReconnect();
  },
};

it('services fire events when data of the player changes', async () => {
  recordEffects();
  const log = createSwitches(game, newPlayerValues, getStoredValues()).flatMap((values) => [
    `${values.name} as for a new player`,
    ...findEffects(() => values.toggle()),
    `${values.name} as before`,
    ...findEffects(() => values.toggle()),
  ]);
  for (const [label, act] of Object.entries(NEWS)) log.push(label, ...findEffects(act));
  await expect(`${log.join('\n')}\n`).toMatchFileSnapshot(fileOf('events'));
});

const REPLY = { reward: '1:2:5', rewards: '1:2:5' };
const LIFECYCLE_METHOD = /^(constructor|on|init|handle|child|after|notify)/;
const CALLBACK = /callback|Callback|^done|^on[A-Z]/;
/** Numbers, and callbacks for the parameters that are named so. */
function createArguments(method: unknown): unknown[] {
  const parameters = String(method).split(')')[0].split('(')[1].split(',');
  const callback = (...args: unknown[]) => effects.push(`calls back ${describe(args)}`);
  return parameters.map((name, i) => (CALLBACK.test(name.trim()) ? callback : 11 + i));
}
it('services handle successful and failed requests', async () => {
  const reply = { ...REPLY, result: 0 };
  vi.spyOn(ProtoCfgNetUtils, 'send').mockImplementation((id, request, callback) => {
    effects.push(`sends ${requestNames.get(id)} ${JSON.stringify(request)}`);
    callback?.(reply as never);
  });
  const lines = serviceNames.flatMap((name) => {
    const service: any = serviceOf(name);
    const callMethod = (method: string): void => {
      try {
        service[method](...createArguments(service[method]));
      } catch (error) {
        effects.push(`throws ${(error as Error).message}`);
      }
    };
    const methods = Object.entries(Object.getOwnPropertyDescriptors(serviceClasses[name].prototype));
    return methods.flatMap(([method, { value }]) => {
      if (typeof value !== 'function' || READING_METHOD.test(method) || LIFECYCLE_METHOD.test(method))
        return [];
      reply.result = 0;
      const successEffects = [...findEffects(() => callMethod(method))];
      if (!successEffects.some((effect) => effect.startsWith('  sends'))) return [];
      reply.result = -5;
      const failureEffects = [...findEffects(() => callMethod(method))];
      const newEffects = failureEffects.filter((effect) => !successEffects.includes(effect));
      return [
        `${name}.${method}`,
        ...successEffects,
        ...newEffects.map((effect) => `  error:${effect.slice(1)}`),
      ];
    });
  });
  await expect(`${lines.join('\n')}\n`).toMatchFileSnapshot(fileOf('requests'));
});
