// Makes closures of parsed trees. A variable that is an operand is read when its operator runs, after all operations in
// the operands: "a + (a = 5)" is 10. Both sides of "&&" and "||" run, unless the right one could change nothing.

import { CALL_NODE, type ExprNode, INDEX_NODE } from './parse';
import { createMemberReader, readMember, writeMember } from './scriptAccess';
import { Kind, Op } from './tokens';
import { slotOf, type Variables } from './variables';

export type CompiledExpression = (variables: Variables) => any;

const isNullish = (value: unknown): boolean => value === null || value === undefined;

/** Raised when the script runs, not when it is compiled. */
function fail(message: string): never {
  throw new Error(message);
}

/** Refuses objects in numeric operations: to become numbers they would run code of their own. */
function requirePrimitive(value: any): any {
  if (typeof value === 'object' ? value !== null : typeof value === 'function')
    fail('an object is no number');
  return value;
}

function looseEqual(a: any, b: any): boolean {
  if (a === b) return true;
  if (isNullish(a) || isNullish(b)) return isNullish(a) && isNullish(b);
  if (typeof a === 'object' || typeof b === 'object' || typeof a === 'function' || typeof b === 'function')
    return false;
  // biome-ignore lint/suspicious/noDoubleEquals: texts equal their numbers, true equals 1
  return a == b;
}

const BINARY_OPERATORS: Record<number, (a: any, b: any) => any> = {
  [Op.ADD]: (a, b) => a + b,
  [Op.SUB]: (a, b) => a - b,
  [Op.MUL]: (a, b) => a * b,
  [Op.DIV]: (a, b) => a / b,
  [Op.MOD]: (a, b) => a % b,
  [Op.GE]: (a, b) => a >= b,
  [Op.LE]: (a, b) => a <= b,
  [Op.GT]: (a, b) => a > b,
  [Op.LT]: (a, b) => a < b,
};
const COMPOUND_OPERATORS: Record<number, number> = {
  [Op.SET_ADD]: Op.ADD,
  [Op.SET_SUB]: Op.SUB,
  [Op.SET_MUL]: Op.MUL,
  [Op.SET_DIV]: Op.DIV,
  [Op.SET_MOD]: Op.MOD,
};

const isOperation = ({ type }: ExprNode): boolean => type >= 100;
const isAssign = ({ type }: ExprNode): boolean => type >= Op.SET && type <= Op.SET_MOD;
const isIncrement = ({ type }: ExprNode): boolean => type >= Op.PRE_INC && type <= Op.POST_DEC;

/** Whether running the node changes anything, besides giving its value. */
export function hasSideEffect(node: ExprNode | undefined): boolean {
  if (!node || !isOperation(node)) return false;
  return (
    node.type === CALL_NODE ||
    isAssign(node) ||
    isIncrement(node) ||
    hasSideEffect(node.left) ||
    hasSideEffect(node.right)
  );
}

type Operands = (variables: Variables) => any[];

/** Values of several operands: operations run first, in their order, then variables are read. */
function compileOperands(nodes: ExprNode[]): Operands {
  const runs = nodes.map(compileNode);
  const late = nodes.map((node) => !isOperation(node));
  if (!nodes.some(hasSideEffect) || !late.includes(true))
    return (variables) => runs.map((run) => run(variables));
  return (variables) => {
    const values = new Array(runs.length);
    for (let i = 0; i < runs.length; i++) if (!late[i]) values[i] = runs[i](variables);
    for (let i = 0; i < runs.length; i++) if (late[i]) values[i] = runs[i](variables);
    return values;
  };
}

/** Two operands and what is made of them. */
function compileBinary(
  left: ExprNode,
  right: ExprNode,
  combine: (a: any, b: any) => any,
): CompiledExpression {
  const first = compileNode(left);
  const second = compileNode(right);
  if (!isOperation(left) && hasSideEffect(right))
    return (variables) => {
      const b = second(variables);
      return combine(first(variables), b);
    };
  return (variables) => combine(first(variables), second(variables));
}

const isMember = ({ type }: ExprNode): boolean => type === Op.MEMBER || type === Op.SAFE_MEMBER;

/** Reads the member that is named behind "."; if no name stands there, the script fails when it runs. */
function compileReader({ type, right }: ExprNode): (object: any) => unknown {
  const safe = type === Op.SAFE_MEMBER;
  if (right!.type !== Kind.VARIABLE) return () => fail(`a${safe ? '?.' : '.'}b b is not var!`);
  const read = createMemberReader(right!.value as string);
  return safe ? (object) => (isNullish(object) ? null : read(object)) : read;
}

function compileMember(node: ExprNode): CompiledExpression {
  const read = compileReader(node);
  if (node.left!.type === Kind.VARIABLE) {
    const slot = slotOf(node.left!.value as string);
    return (variables) => read(variables.read(slot));
  }
  const object = compileNode(node.left!);
  return (variables) => read(object(variables));
}

/** Of a member that is to be changed: its holder, its key, and its old value, read before the new one is computed. */
function compileReference(node: ExprNode): Operands {
  if (isMember(node)) {
    const object = compileNode(node.left!);
    const read = compileReader(node);
    const key = node.right!.value;
    return (variables) => {
      const holder = object(variables);
      return [holder, key, read(holder)];
    };
  }
  if (node.type === INDEX_NODE) {
    const parts = compileOperands([node.left!, node.right!]);
    return (variables) => {
      const [holder, key] = parts(variables);
      return [holder, key, readMember(holder, key)];
    };
  }
  const run = compileNode(node);
  return (variables) => {
    run(variables);
    return fail('a.b/a[b]=c missing a or b');
  };
}

function compileAssign({ type, left, right }: ExprNode): CompiledExpression {
  const value = compileNode(right!);
  const combine = BINARY_OPERATORS[COMPOUND_OPERATORS[type]];
  if (left!.type !== Kind.VARIABLE) {
    const place = compileReference(left!);
    return (variables) => {
      const [holder, key, before] = place(variables);
      const operand = value(variables);
      const next = combine ? combine(requirePrimitive(before), requirePrimitive(operand)) : operand;
      writeMember(holder, key, next);
      return next;
    };
  }
  const slot = slotOf(left!.value as string);
  const compute = combine
    ? compileBinary(left!, right!, (before, operand) =>
        combine(requirePrimitive(before), requirePrimitive(operand)),
      )
    : value;
  return (variables) => {
    const next = compute(variables);
    variables.write(slot, next);
    return next;
  };
}

function compileIncrement({ type, left }: ExprNode): CompiledExpression {
  const up = type === Op.PRE_INC || type === Op.POST_INC;
  const prefix = type === Op.PRE_INC || type === Op.PRE_DEC;
  if (left!.type === Kind.VARIABLE) {
    const slot = slotOf(left!.value as string);
    return (variables) => {
      const before = requirePrimitive(variables.read(slot));
      const next = up ? before + 1 : before - 1;
      variables.write(slot, next);
      return prefix ? next : before;
    };
  }
  if (!isOperation(left!)) return () => fail('a literal can not be counted');
  const place = compileReference(left!);
  return (variables) => {
    const [holder, key, value] = place(variables);
    const before = requirePrimitive(value);
    const next = up ? before + 1 : before - 1;
    writeMember(holder, key, next);
    return prefix ? next : before;
  };
}

function compileCall({ left, args }: ExprNode): CompiledExpression {
  const noFunction = (): never => fail(`"${left!.right?.value ?? left!.value ?? ''}" is no function`);
  if (isMember(left!)) {
    const object = compileNode(left!.left!);
    const read = compileReader(left!);
    if (args!.length < 2) {
      const argument = args!.length === 1 ? compileNode(args![0]) : null;
      return (variables) => {
        const holder = object(variables);
        const callee: any = read(holder);
        if (typeof callee !== 'function') return noFunction();
        return argument === null ? callee.call(holder) : callee.call(holder, argument(variables));
      };
    }
    const values = compileOperands(args!);
    return (variables) => {
      const holder = object(variables);
      const callee: any = read(holder);
      const parameters = values(variables);
      return typeof callee === 'function' ? callee.apply(holder, parameters) : noFunction();
    };
  }
  if (left!.type === INDEX_NODE) {
    const place = compileReference(left!);
    const values = compileOperands(args!);
    return (variables) => {
      const [holder, , callee] = place(variables);
      const parameters = values(variables);
      return typeof callee === 'function' ? callee.apply(holder, parameters) : noFunction();
    };
  }
  const parts = compileOperands([left!, ...args!]);
  return (variables) => {
    const [callee, ...parameters] = parts(variables);
    return typeof callee === 'function' ? callee(...parameters) : noFunction();
  };
}

function compileLogic({ type, left, right }: ExprNode): CompiledExpression {
  const and = type === Op.AND;
  if (hasSideEffect(right)) return compileBinary(left!, right!, and ? (a, b) => a && b : (a, b) => a || b);
  const first = compileNode(left!);
  const second = compileNode(right!);
  if (and) return (variables) => first(variables) && second(variables);
  return (variables) => first(variables) || second(variables);
}

export function compileNode(node: ExprNode): CompiledExpression {
  const { type, value, left, right } = node;
  if (type === Kind.VARIABLE) {
    const slot = slotOf(value as string);
    return (variables) => variables.read(slot);
  }
  if (!isOperation(node)) return () => value;
  if (isMember(node)) return compileMember(node);
  if (type === INDEX_NODE) return compileBinary(left!, right!, readMember);
  if (type === CALL_NODE) return compileCall(node);
  if (isAssign(node)) return compileAssign(node);
  if (isIncrement(node)) return compileIncrement(node);
  if (type === Op.AND || type === Op.OR) return compileLogic(node);
  if (type === Op.EQ) return compileBinary(left!, right!, looseEqual);
  if (type === Op.NE) return compileBinary(left!, right!, (a, b) => !looseEqual(a, b));
  if (type === Op.NOT || type === Op.PLUS || type === Op.MINUS) {
    const operand = compileNode(left!);
    if (type === Op.NOT) return (variables) => !operand(variables);
    if (type === Op.PLUS) return (variables) => +requirePrimitive(operand(variables));
    return (variables) => -requirePrimitive(operand(variables));
  }
  const combine = BINARY_OPERATORS[type];
  return compileBinary(left!, right!, (a, b) => combine(requirePrimitive(a), requirePrimitive(b)));
}
