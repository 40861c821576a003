// Trees to closures. A variable that is an operand is read when its operator runs, after all operations in the
// operands: "a + (a = 5)" is 10. Both sides of "&&" and "||" always run.

import { CALL, type ExprNode, INDEX } from './parse';
import { readMember, writeMember } from './scriptAccess';
import { Kind, Op } from './tokens';

/** Variables as a script sees them. */
export interface Variables {
  getValue(name: string): any;
  setValue(name: string, value: unknown): void;
}
export type Run = (variables: Variables) => any;

const isAbsent = (value: unknown): boolean => value === null || value === undefined;

function looseEqual(a: any, b: any): boolean {
  if (isAbsent(a) || isAbsent(b)) return isAbsent(a) && isAbsent(b);
  if (typeof a === 'object' || typeof b === 'object' || typeof a === 'function' || typeof b === 'function')
    return a === b;
  // biome-ignore lint/suspicious/noDoubleEquals: texts equal their numbers, true equals 1
  return a == b;
}

const BINARY: Record<number, (a: any, b: any) => unknown> = {
  [Op.ADD]: (a, b) => a + b,
  [Op.SUB]: (a, b) => a - b,
  [Op.MUL]: (a, b) => a * b,
  [Op.DIV]: (a, b) => a / b,
  [Op.MOD]: (a, b) => a % b,
  [Op.EQ]: looseEqual,
  [Op.NE]: (a, b) => !looseEqual(a, b),
  [Op.GE]: (a, b) => a >= b,
  [Op.LE]: (a, b) => a <= b,
  [Op.GT]: (a, b) => a > b,
  [Op.LT]: (a, b) => a < b,
  [Op.AND]: (a, b) => a && b,
  [Op.OR]: (a, b) => a || b,
};
const COMPOUND: Record<number, number> = {
  [Op.SET_ADD]: Op.ADD,
  [Op.SET_SUB]: Op.SUB,
  [Op.SET_MUL]: Op.MUL,
  [Op.SET_DIV]: Op.DIV,
  [Op.SET_MOD]: Op.MOD,
};

/** Objects in numeric operations would run code of their own to become numbers. */
function plain(value: any): any {
  if (typeof value === 'object' && value !== null) throw new Error('an object is no number');
  return value;
}

const isOperation = ({ type }: ExprNode): boolean => type >= 100;

function memberName({ right }: ExprNode, sign: string): string {
  if (right!.type !== Kind.VARIABLE) return fail(`a${sign}b b is not var!`);
  return right!.value as string;
}
/** Raised when the script runs, not when it is compiled. */
function fail(message: string): never {
  throw new Error(message);
}

const noMember = (key: unknown): never => fail(`"${String(key)}" of nothing`);

function memberOf(object: any, key: unknown): unknown {
  return isAbsent(object) ? noMember(key) : readMember(object, key);
}

function compileMember(node: ExprNode): Run {
  const safe = node.type === Op.SAFE_MEMBER;
  if (node.right!.type !== Kind.VARIABLE) return () => memberName(node, safe ? '?.' : '.');
  const key = node.right!.value as string;
  const object = compileNode(node.left!);
  if (!safe) return (variables) => memberOf(object(variables), key);
  return (variables) => {
    const value = object(variables);
    return isAbsent(value) ? null : readMember(value, key);
  };
}

/** Where an assignment goes: operations on the left side run before the value's. */
function compileTarget(
  node: ExprNode,
): (variables: Variables) => [object: any, key: unknown, value: unknown] {
  if (node.type === Op.MEMBER || node.type === Op.SAFE_MEMBER) {
    const object = compileNode(node.left!);
    return (variables) => {
      const key = memberName(node, '.');
      const holder = object(variables);
      return [holder, key, memberOf(holder, key)];
    };
  }
  if (node.type === INDEX) {
    const parts = compileOperands([node.left!, node.right!]);
    return (variables) => {
      const [holder, key] = parts(variables);
      return [holder, key, memberOf(holder, key)];
    };
  }
  const run = compileNode(node);
  return (variables) => {
    run(variables);
    return fail('a.b/a[b]=c missing a or b');
  };
}

function compileAssign({ type, left, right }: ExprNode): Run {
  const value = compileNode(right!);
  const combine = COMPOUND[type] === undefined ? null : BINARY[COMPOUND[type]];
  if (left!.type === Kind.VARIABLE) {
    const name = left!.value as string;
    if (!combine)
      return (variables) => {
        const next = value(variables);
        variables.setValue(name, next);
        return next;
      };
    const late = !isOperation(right!);
    return (variables) => {
      const operand = late ? undefined : value(variables);
      const before = variables.getValue(name);
      const next = combine(plain(before), plain(late ? value(variables) : operand));
      variables.setValue(name, next);
      return next;
    };
  }
  const target = compileTarget(left!);
  return (variables) => {
    const [object, key, before] = target(variables);
    const operand = value(variables);
    const next = combine ? combine(plain(before), plain(operand)) : operand;
    writeMember(object, key, next);
    return next;
  };
}

function compileStep({ type, left }: ExprNode): Run {
  const by = type === Op.PRE_INC || type === Op.POST_INC ? 1 : -1;
  const prefix = type === Op.PRE_INC || type === Op.PRE_DEC;
  if (left!.type === Kind.VARIABLE) {
    const name = left!.value as string;
    return (variables) => {
      const before = plain(variables.getValue(name));
      const next = by > 0 ? before + 1 : before - 1;
      variables.setValue(name, next);
      return prefix ? next : before;
    };
  }
  if (!isOperation(left!)) return () => fail('a literal can not be counted');
  const target = compileTarget(left!);
  return (variables) => {
    const [object, key, value] = target(variables);
    const before = plain(value);
    const next = by > 0 ? before + 1 : before - 1;
    writeMember(object, key, next);
    return prefix ? next : before;
  };
}

/** Values of several operands: operations first, in order, then what is merely read. */
function compileOperands(nodes: ExprNode[]): (variables: Variables) => any[] {
  const runs = nodes.map(compileNode);
  const operations = nodes.map(isOperation);
  if (!operations.includes(true) || !operations.includes(false))
    return (variables) => runs.map((run) => run(variables));
  return (variables) => {
    const values = new Array(runs.length);
    for (let i = 0; i < runs.length; i++) if (operations[i]) values[i] = runs[i](variables);
    for (let i = 0; i < runs.length; i++) if (!operations[i]) values[i] = runs[i](variables);
    return values;
  };
}

function compileCall({ left, args }: ExprNode): Run {
  const values = compileOperands(args!);
  const call = (callee: unknown, receiver: unknown, parameters: unknown[]): unknown =>
    typeof callee === 'function'
      ? callee.apply(receiver, parameters)
      : fail(`"${String(left!.right?.value ?? left!.value ?? '')}" is no function`);
  if (left!.type === Op.MEMBER || left!.type === Op.SAFE_MEMBER || left!.type === INDEX) {
    const target =
      left!.type === Op.SAFE_MEMBER
        ? (variables: Variables): [any, unknown, unknown] => {
            const object = safeObject(variables);
            const key = memberName(left!, '?.');
            return [object, key, isAbsent(object) ? null : readMember(object, key)];
          }
        : compileTarget(left!);
    const safeObject = left!.type === Op.SAFE_MEMBER ? compileNode(left!.left!) : () => null;
    if (args!.length === 0)
      return (variables) => {
        const [object, , callee] = target(variables);
        return call(callee, object, []);
      };
    return (variables) => {
      const [object, , callee] = target(variables);
      return call(callee, object, values(variables));
    };
  }
  const callee = compileNode(left!);
  const early = isOperation(left!);
  return (variables) => {
    const first = early ? callee(variables) : undefined;
    const parameters = values(variables);
    return call(early ? first : callee(variables), undefined, parameters);
  };
}

export function compileNode(node: ExprNode): Run {
  const { type, value, left, right } = node;
  if (type === Kind.VARIABLE) {
    const name = value as string;
    return (variables) => variables.getValue(name);
  }
  if (type < 100) return () => value;
  if (type === Op.MEMBER || type === Op.SAFE_MEMBER) return compileMember(node);
  if (type === INDEX) {
    const parts = compileOperands([left!, right!]);
    return (variables) => {
      const [object, key] = parts(variables);
      return memberOf(object, key);
    };
  }
  if (type === CALL) return compileCall(node);
  if (type >= Op.SET && type <= Op.SET_MOD) return compileAssign(node);
  if (type >= Op.PRE_INC && type <= Op.POST_DEC) return compileStep(node);
  const first = compileNode(left!);
  if (type === Op.NOT) return (variables) => !first(variables);
  if (type === Op.PLUS) return (variables) => +plain(first(variables));
  if (type === Op.MINUS) return (variables) => -plain(first(variables));
  const combine = BINARY[type];
  const second = compileNode(right!);
  const numeric = type < Op.SET || (type >= Op.GE && type <= Op.LT && type !== Op.NE);
  const finish = numeric ? (a: any, b: any) => combine(plain(a), plain(b)) : combine;
  // The usual cases need no intermediate list.
  if (isOperation(right!) && !isOperation(left!))
    return (variables) => {
      const b = second(variables);
      return finish(first(variables), b);
    };
  return (variables) => {
    const a = first(variables);
    return finish(a, second(variables));
  };
}
