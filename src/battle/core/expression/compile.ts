// Compiles expression trees to closures. Operands that are plain variables are read after the operations in the other
// operands: "a + (a = 5)" is 10. "&&" and "||" always run both sides. Existing scripts may rely on both rules.

import type { ExprNode, NodeOf } from './parse';
import { createMemberReader, readMember, writeMember } from './scriptAccess';
import { Op } from './tokens';
import { slotOf, type Variables } from './variables';

export type CompiledExpression = (variables: Variables) => unknown;

const isNullish = (value: unknown): boolean => value === null || value === undefined;
const isObject = (value: unknown): boolean =>
  typeof value === 'function' || (typeof value === 'object' && value !== null);

/** Throws when the script runs, not when it is compiled. */
function fail(message: string): never {
  throw new Error(message);
}

/**
 * Rejects objects in numeric operations, because converting them could run their own code. Other values are treated as
 * numbers, as JavaScript does.
 */
function requirePrimitive(value: unknown): number {
  if (isObject(value)) fail('an object is not a number');
  return value as number;
}

/** Compares like `==`, but objects are only equal to themselves, so that none is converted to a string. */
function looseEqual(a: unknown, b: unknown): boolean {
  if (a === b) return true;
  if (isNullish(a) || isNullish(b)) return isNullish(a) && isNullish(b);
  if (isObject(a) || isObject(b)) return false;
  // biome-ignore lint/suspicious/noDoubleEquals: strings equal their numbers, true equals 1
  return a == b;
}

const BINARY_OPERATORS: Record<number, (a: number, b: number) => number | boolean> = {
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
/** Functions that compile an operation from its compiled operand. */
const UNARY_OPERATORS: Record<number, (evalOperand: CompiledExpression) => CompiledExpression> = {
  [Op.NOT]: (evalOperand) => (variables) => !evalOperand(variables),
  [Op.PLUS]: (evalOperand) => (variables) => +requirePrimitive(evalOperand(variables)),
  [Op.MINUS]: (evalOperand) => (variables) => -requirePrimitive(evalOperand(variables)),
};
/** Operations within assignments such as "+=". */
const COMPOUND_OPERATORS: Record<number, number> = {
  [Op.ASSIGN_ADD]: Op.ADD,
  [Op.ASSIGN_SUB]: Op.SUB,
  [Op.ASSIGN_MUL]: Op.MUL,
  [Op.ASSIGN_DIV]: Op.DIV,
  [Op.ASSIGN_MOD]: Op.MOD,
};

const isOperation = ({ kind }: ExprNode): boolean => kind !== 'literal' && kind !== 'variable';

/** Whether evaluating the node can change anything. */
function hasSideEffect(node: ExprNode): boolean {
  switch (node.kind) {
    case 'call':
    case 'assignment':
    case 'increment':
      return true;
    case 'member':
      return hasSideEffect(node.object) || hasSideEffect(node.member);
    case 'index':
      return hasSideEffect(node.object) || hasSideEffect(node.key);
    case 'unary':
      return hasSideEffect(node.operand);
    case 'binary':
      return hasSideEffect(node.left) || hasSideEffect(node.right);
    default:
      return false;
  }
}

/** Compiles an expression tree to a function that evaluates it. */
export function compileNode(node: ExprNode): CompiledExpression {
  switch (node.kind) {
    case 'literal':
      return () => node.value;
    case 'variable':
      return compileVariable(node);
    case 'member':
      return compileMember(node);
    case 'index':
      return compileBinary(node.object, node.key, readMember);
    case 'call':
      return compileCall(node);
    case 'assignment':
      return compileAssignment(node);
    case 'increment':
      return compileIncrement(node);
    case 'unary':
      return UNARY_OPERATORS[node.operator](compileNode(node.operand));
    case 'binary':
      return compileBinaryOperator(node);
  }
}

function compileVariable({ name }: NodeOf<'variable'>): CompiledExpression {
  const slot = slotOf(name);
  return (variables) => variables.read(slot);
}

function compileBinaryOperator({ operator, left, right }: NodeOf<'binary'>): CompiledExpression {
  if (operator === Op.AND || operator === Op.OR) return compileLogic(operator, left, right);
  if (operator === Op.EQ) return compileBinary(left, right, looseEqual);
  if (operator === Op.NE) return compileBinary(left, right, (a, b) => !looseEqual(a, b));
  const combine = BINARY_OPERATORS[operator];
  return compileBinary(left, right, (a, b) => combine(requirePrimitive(a), requirePrimitive(b)));
}

/** Compiles a binary operation. Reads a variable on the left after side effects on the right: see above. */
function compileBinary(
  left: ExprNode,
  right: ExprNode,
  combine: (a: unknown, b: unknown) => unknown,
): CompiledExpression {
  const evalLeft = compileNode(left);
  const evalRight = compileNode(right);
  if (!isOperation(left) && hasSideEffect(right))
    return (variables) => {
      const b = evalRight(variables);
      return combine(evalLeft(variables), b);
    };
  return (variables) => combine(evalLeft(variables), evalRight(variables));
}

/**
 * Compiles "&&" and "||". In this language, both sides always run. As an optimization, the right side is skipped if it
 * has no side effects.
 */
function compileLogic(operator: number, left: ExprNode, right: ExprNode): CompiledExpression {
  const isAnd = operator === Op.AND;
  if (hasSideEffect(right)) return compileBinary(left, right, isAnd ? (a, b) => a && b : (a, b) => a || b);
  const evalLeft = compileNode(left);
  const evalRight = compileNode(right);
  if (isAnd) return (variables) => evalLeft(variables) && evalRight(variables);
  return (variables) => evalLeft(variables) || evalRight(variables);
}

type OperandsEvaluator = (variables: Variables) => unknown[];

/** Evaluates several operands: operations first, then variables and literals. Returns the values in their order. */
function compileOperands(nodes: ExprNode[]): OperandsEvaluator {
  const operands = nodes.map((node, index) => ({
    index,
    isLeaf: !isOperation(node),
    run: compileNode(node),
  }));
  operands.sort((a, b) => Number(a.isLeaf) - Number(b.isLeaf));
  return (variables) => {
    const values = new Array(operands.length);
    for (const { index, run } of operands) values[index] = run(variables);
    return values;
  };
}

/** Returns a function that reads the member of an object. If it isn't a name, the script throws when it runs. */
function compileReader({ member, isOptional }: NodeOf<'member'>): (object: unknown) => unknown {
  if (member.kind !== 'variable') return () => fail(`a${isOptional ? '?.' : '.'}b b is not var!`);
  const read = createMemberReader(member.name);
  return isOptional ? (object) => (isNullish(object) ? null : read(object)) : read;
}

function compileMember(node: NodeOf<'member'>): CompiledExpression {
  const read = compileReader(node);
  // Shortcut for the most frequent case, a member of a variable.
  if (node.object.kind === 'variable') {
    const slot = slotOf(node.object.name);
    return (variables) => read(variables.read(slot));
  }
  const evalObject = compileNode(node.object);
  return (variables) => read(evalObject(variables));
}

/** Result of "a.b" or "a[b]", where `owner` is a and `key` is b. */
interface Reference {
  owner: unknown;
  key: unknown;
  value: unknown;
}

/** Compiles the target of an assignment, or a method in brackets. */
function compileReference(node: ExprNode): (variables: Variables) => Reference {
  if (node.kind === 'member') {
    const evalObject = compileNode(node.object);
    const read = compileReader(node);
    const key = node.member.kind === 'variable' ? node.member.name : null;
    return (variables) => {
      const owner = evalObject(variables);
      return { owner, key, value: read(owner) };
    };
  }
  if (node.kind === 'index') {
    const evalOperands = compileOperands([node.object, node.key]);
    return (variables) => {
      const [owner, key] = evalOperands(variables);
      return { owner, key, value: readMember(owner, key) };
    };
  }
  const evaluate = compileNode(node);
  return (variables) => {
    evaluate(variables);
    return fail('a.b/a[b]=c missing a or b');
  };
}

/** Compiles assignments: "a = 5", "a.b += 5". */
function compileAssignment({ operator, target, value }: NodeOf<'assignment'>): CompiledExpression {
  const evalValue = compileNode(value);
  // Undefined for "=".
  const combine = BINARY_OPERATORS[COMPOUND_OPERATORS[operator]];
  if (target.kind !== 'variable') {
    const evalTarget = compileReference(target);
    return (variables) => {
      // The old value is read before the new one is computed.
      const { owner, key, value: oldValue } = evalTarget(variables);
      const operand = evalValue(variables);
      const newValue = combine ? combine(requirePrimitive(oldValue), requirePrimitive(operand)) : operand;
      writeMember(owner, key, newValue);
      return newValue;
    };
  }
  const slot = slotOf(target.name);
  const evaluate = combine
    ? compileBinary(target, value, (oldValue, operand) =>
        combine(requirePrimitive(oldValue), requirePrimitive(operand)),
      )
    : evalValue;
  return (variables) => {
    const newValue = evaluate(variables);
    variables.write(slot, newValue);
    return newValue;
  };
}

/** Compiles "++a", "a++", "--a" and "a--". */
function compileIncrement({ operator, target }: NodeOf<'increment'>): CompiledExpression {
  const isIncrementing = operator === Op.PRE_INC || operator === Op.POST_INC;
  const returnsNewValue = operator === Op.PRE_INC || operator === Op.PRE_DEC;
  if (target.kind === 'literal') return () => fail("a literal can't be incremented");
  if (target.kind === 'variable') {
    const slot = slotOf(target.name);
    return (variables) => {
      const oldValue = requirePrimitive(variables.read(slot));
      const newValue = isIncrementing ? oldValue + 1 : oldValue - 1;
      variables.write(slot, newValue);
      return returnsNewValue ? newValue : oldValue;
    };
  }
  const evalTarget = compileReference(target);
  return (variables) => {
    const { owner, key, value } = evalTarget(variables);
    const oldValue = requirePrimitive(value);
    const newValue = isIncrementing ? oldValue + 1 : oldValue - 1;
    writeMember(owner, key, newValue);
    return returnsNewValue ? newValue : oldValue;
  };
}

function compileCall({ callee, args }: NodeOf<'call'>): CompiledExpression {
  if (callee.kind === 'member') return compileMethodCall(callee, args);
  if (callee.kind === 'index') return compileIndexedCall(callee, args);
  return compileFunctionCall(callee, args);
}

/** Compiles "a.b(c)". The method gets its object as `this`. */
function compileMethodCall(callee: NodeOf<'member'>, args: ExprNode[]): CompiledExpression {
  const evalObject = compileNode(callee.object);
  const read = compileReader(callee);
  // Most calls have at most one argument, which needs no array.
  if (args.length < 2) {
    const evalArgument = args.length === 1 ? compileNode(args[0]) : null;
    return (variables) => {
      const owner = evalObject(variables);
      const method = read(owner);
      if (typeof method !== 'function') return failNotCallable(callee.member);
      return evalArgument === null ? method.call(owner) : method.call(owner, evalArgument(variables));
    };
  }
  const evalArgs = compileOperands(args);
  return (variables) => {
    const owner = evalObject(variables);
    const method = read(owner);
    const argValues = evalArgs(variables);
    return typeof method === 'function' ? method.apply(owner, argValues) : failNotCallable(callee.member);
  };
}

/** Compiles "a[b](c)". The method gets its object as `this`. */
function compileIndexedCall(callee: NodeOf<'index'>, args: ExprNode[]): CompiledExpression {
  const evalMethod = compileReference(callee);
  const evalArgs = compileOperands(args);
  return (variables) => {
    const { owner, value: method } = evalMethod(variables);
    const argValues = evalArgs(variables);
    return typeof method === 'function' ? method.apply(owner, argValues) : failNotCallable(callee.key);
  };
}

/** Compiles "f(a, b)". */
function compileFunctionCall(callee: ExprNode, args: ExprNode[]): CompiledExpression {
  const evalOperands = compileOperands([callee, ...args]);
  return (variables) => {
    const [func, ...argValues] = evalOperands(variables);
    return typeof func === 'function' ? func(...argValues) : failNotCallable(callee);
  };
}

/** `name` is the node that names the function in the script. */
function failNotCallable(name: ExprNode): never {
  let text = '';
  if (name.kind === 'variable') text = name.name;
  else if (name.kind === 'literal') text = String(name.value ?? '');
  return fail(`"${text}" is not a function`);
}
