// Compiles expression trees to closures. Operands that are plain variables are read after the operations in the other
// operands: "a + (a = 5)" is 10. "&&" and "||" always run both sides. Existing scripts may rely on both rules.

import { CALL_NODE, type ExprNode, INDEX_NODE } from './parse';
import { createMemberReader, readMember, writeMember } from './scriptAccess';
import { FIRST_OPERATOR, Op, OperandKind } from './tokens';
import { slotOf, type Variables } from './variables';

export type CompiledExpression = (variables: Variables) => unknown;

const isNullish = (value: unknown): boolean => value === null || value === undefined;

/** Throws when the script runs, not when it is compiled. */
function fail(message: string): never {
  throw new Error(message);
}

/**
 * Rejects objects in numeric operations, because converting them could run their own code. Other values are treated as
 * numbers, as JavaScript does.
 */
function requirePrimitive(value: unknown): number {
  if (typeof value === 'object' ? value !== null : typeof value === 'function')
    fail('an object is not a number');
  return value as number;
}

/** Compares like `==`, but objects are only equal to themselves, so that none is converted to a string. */
function looseEqual(a: unknown, b: unknown): boolean {
  if (a === b) return true;
  if (isNullish(a) || isNullish(b)) return isNullish(a) && isNullish(b);
  if (typeof a === 'object' || typeof b === 'object' || typeof a === 'function' || typeof b === 'function')
    return false;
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

const isOperation = ({ type }: ExprNode): boolean => type >= FIRST_OPERATOR;
const isAssign = ({ type }: ExprNode): boolean => type >= Op.ASSIGN && type <= Op.ASSIGN_MOD;
const isIncrement = ({ type }: ExprNode): boolean => type >= Op.PRE_INC && type <= Op.POST_DEC;

/** Whether evaluating the node can change anything. */
function hasSideEffect(node: ExprNode | undefined): boolean {
  if (!node || !isOperation(node)) return false;
  return (
    node.type === CALL_NODE ||
    isAssign(node) ||
    isIncrement(node) ||
    hasSideEffect(node.left) ||
    hasSideEffect(node.right)
  );
}

type OperandsEvaluator = (variables: Variables) => unknown[];

/** Evaluates several operands: operations first, then variables and literals. */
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

const isMember = ({ type }: ExprNode): boolean => type === Op.MEMBER || type === Op.SAFE_MEMBER;

/** Compiles a member access. If the right side isn't a name, the script throws when it runs. */
function compileReader({ type, right }: ExprNode): (object: unknown) => unknown {
  const isOptional = type === Op.SAFE_MEMBER;
  if (right!.type !== OperandKind.VARIABLE) return () => fail(`a${isOptional ? '?.' : '.'}b b is not var!`);
  const read = createMemberReader(right!.value as string);
  return isOptional ? (object) => (isNullish(object) ? null : read(object)) : read;
}

function compileMember(node: ExprNode): CompiledExpression {
  const read = compileReader(node);
  if (node.left!.type === OperandKind.VARIABLE) {
    const slot = slotOf(node.left!.value as string);
    return (variables) => read(variables.read(slot));
  }
  const evalObject = compileNode(node.left!);
  return (variables) => read(evalObject(variables));
}

/**
 * Compiles an assignment target to [owner, key, old value]. The old value is read before the new one is computed.
 */
function compileReference(node: ExprNode): OperandsEvaluator {
  if (isMember(node)) {
    const evalObject = compileNode(node.left!);
    const read = compileReader(node);
    const key = node.right!.value;
    return (variables) => {
      const owner = evalObject(variables);
      return [owner, key, read(owner)];
    };
  }
  if (node.type === INDEX_NODE) {
    const evalOperands = compileOperands([node.left!, node.right!]);
    return (variables) => {
      const [owner, key] = evalOperands(variables);
      return [owner, key, readMember(owner, key)];
    };
  }
  const evaluate = compileNode(node);
  return (variables) => {
    evaluate(variables);
    return fail('a.b/a[b]=c missing a or b');
  };
}

/** Compiles assignments: "a = 5", "a.b += 5". */
function compileAssign({ type, left, right }: ExprNode): CompiledExpression {
  const evalValue = compileNode(right!);
  const combine = BINARY_OPERATORS[COMPOUND_OPERATORS[type]];
  if (left!.type !== OperandKind.VARIABLE) {
    const evalTarget = compileReference(left!);
    return (variables) => {
      const [owner, key, oldValue] = evalTarget(variables);
      const operand = evalValue(variables);
      const newValue = combine ? combine(requirePrimitive(oldValue), requirePrimitive(operand)) : operand;
      writeMember(owner, key, newValue);
      return newValue;
    };
  }
  const slot = slotOf(left!.value as string);
  const evaluate = combine
    ? compileBinary(left!, right!, (oldValue, operand) =>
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
function compileIncrement({ type, left }: ExprNode): CompiledExpression {
  const isIncrementing = type === Op.PRE_INC || type === Op.POST_INC;
  const isPrefix = type === Op.PRE_INC || type === Op.PRE_DEC;
  if (left!.type === OperandKind.VARIABLE) {
    const slot = slotOf(left!.value as string);
    return (variables) => {
      const oldValue = requirePrimitive(variables.read(slot));
      const newValue = isIncrementing ? oldValue + 1 : oldValue - 1;
      variables.write(slot, newValue);
      return isPrefix ? newValue : oldValue;
    };
  }
  if (!isOperation(left!)) return () => fail("a literal can't be incremented");
  const evalTarget = compileReference(left!);
  return (variables) => {
    const [owner, key, value] = evalTarget(variables);
    const oldValue = requirePrimitive(value);
    const newValue = isIncrementing ? oldValue + 1 : oldValue - 1;
    writeMember(owner, key, newValue);
    return isPrefix ? newValue : oldValue;
  };
}

/** Compiles a call. Methods get their object as `this`. Most calls have at most one argument, which needs no array. */
function compileCall({ left, args }: ExprNode): CompiledExpression {
  const failNotCallable = (): never => fail(`"${left!.right?.value ?? left!.value ?? ''}" is not a function`);
  if (isMember(left!)) {
    const evalObject = compileNode(left!.left!);
    const read = compileReader(left!);
    if (args!.length < 2) {
      const evalArgument = args!.length === 1 ? compileNode(args![0]) : null;
      return (variables) => {
        const owner = evalObject(variables);
        const callee = read(owner);
        if (typeof callee !== 'function') return failNotCallable();
        return evalArgument === null ? callee.call(owner) : callee.call(owner, evalArgument(variables));
      };
    }
    const evalArgs = compileOperands(args!);
    return (variables) => {
      const owner = evalObject(variables);
      const callee = read(owner);
      const argValues = evalArgs(variables);
      return typeof callee === 'function' ? callee.apply(owner, argValues) : failNotCallable();
    };
  }
  if (left!.type === INDEX_NODE) {
    const evalTarget = compileReference(left!);
    const evalArgs = compileOperands(args!);
    return (variables) => {
      const [owner, , callee] = evalTarget(variables);
      const argValues = evalArgs(variables);
      return typeof callee === 'function' ? callee.apply(owner, argValues) : failNotCallable();
    };
  }
  const evalOperands = compileOperands([left!, ...args!]);
  return (variables) => {
    const [callee, ...argValues] = evalOperands(variables);
    return typeof callee === 'function' ? callee(...argValues) : failNotCallable();
  };
}

/**
 * Compiles "&&" and "||". In this language, both sides always run. As an optimization, the right side is skipped if it
 * has no side effects.
 */
function compileLogic({ type, left, right }: ExprNode): CompiledExpression {
  const isAnd = type === Op.AND;
  if (hasSideEffect(right)) return compileBinary(left!, right!, isAnd ? (a, b) => a && b : (a, b) => a || b);
  const evalLeft = compileNode(left!);
  const evalRight = compileNode(right!);
  if (isAnd) return (variables) => evalLeft(variables) && evalRight(variables);
  return (variables) => evalLeft(variables) || evalRight(variables);
}

/** Compiles an expression tree to a function that evaluates it. */
export function compileNode(node: ExprNode): CompiledExpression {
  const { type, value, left, right } = node;
  if (type === OperandKind.VARIABLE) {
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
  const compileUnary = UNARY_OPERATORS[type];
  if (compileUnary) return compileUnary(compileNode(left!));
  const combine = BINARY_OPERATORS[type];
  return compileBinary(left!, right!, (a, b) => combine(requirePrimitive(a), requirePrimitive(b)));
}
