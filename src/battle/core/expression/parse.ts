// Shunting-yard parser: builds an expression tree with a stack of values and a stack of operators.

import {
  isAssignment,
  isIncrement,
  isOperandEnd,
  isPrefix,
  isValue,
  Op,
  OperandKind,
  PRECEDENCE,
  type Token,
} from './tokens';

/** Expression tree. `operator` is a value of `Op`. */
export type ExprNode =
  | { kind: 'literal'; value: unknown }
  | { kind: 'variable'; name: string }
  /** "a.b" or "a?.b". Valid scripts only have a variable as `member`, which is the name. */
  | { kind: 'member'; object: ExprNode; member: ExprNode; isOptional: boolean }
  /** "a[b]" */
  | { kind: 'index'; object: ExprNode; key: ExprNode }
  /** "a(b, c)" */
  | { kind: 'call'; callee: ExprNode; args: ExprNode[] }
  /** "a = b", "a += b" */
  | { kind: 'assignment'; operator: number; target: ExprNode; value: ExprNode }
  /** "a++", "--a" */
  | { kind: 'increment'; operator: number; target: ExprNode }
  /** "!a", "-a" */
  | { kind: 'unary'; operator: number; operand: ExprNode }
  /** "a * b", "a && b" */
  | { kind: 'binary'; operator: number; left: ExprNode; right: ExprNode };

/** Node of a certain kind. */
export type NodeOf<Kind extends ExprNode['kind']> = Extract<ExprNode, { kind: Kind }>;

/**
 * `index` is the position among the tokens. It shows on which side of an operator a value is, so that "a b +" is an error.
 */
interface PositionedNode {
  node: ExprNode;
  index: number;
}
interface Operator {
  type: number;
  index: number;
  /** Arguments. Only set for the parenthesis of a call. */
  args?: PositionedNode[];
}
/** Values and operators that aren't part of an operation yet. */
interface Stacks {
  values: PositionedNode[];
  operators: Operator[];
}

const isOpening = (type: number): boolean => type === Op.OPEN_PAREN || type === Op.OPEN_INDEX;

/** Parses one statement. Returns its expression tree. */
export function parseStatement(tokens: Token[]): ExprNode {
  const stacks: Stacks = { values: [], operators: [] };
  const { values, operators } = stacks;
  for (const [index, token] of tokens.entries()) {
    const { type } = token;
    if (isValue(token)) {
      values.push({ node: createValueNode(token), index });
    } else if (type === Op.CLOSE_INDEX) {
      closeIndex(stacks);
    } else if (type === Op.CLOSE_PAREN) {
      closeParenthesis(stacks);
    } else {
      const followsValue = isOperandEnd(tokens[index - 1]);
      if (type === Op.OPEN_INDEX && !followsValue) throw new Error('a[] missing a!');
      reduceBefore(type, stacks);
      // After a value, the parenthesis starts the arguments of a call.
      const isCall = type === Op.OPEN_PAREN && followsValue;
      operators.push(isCall ? { type, index, args: [] } : { type, index });
    }
  }
  while (operators.length > 0) reduce(stacks);
  if (values.length !== 1) throw new Error('value stack not balance!');
  return values[0].node;
}

function createValueNode({ type, value }: Token): ExprNode {
  return type === OperandKind.VARIABLE
    ? { kind: 'variable', name: value as string }
    : { kind: 'literal', value };
}

/** Reduces the operators that bind at least as strongly as the incoming one. */
function reduceBefore(incomingOperator: number, stacks: Stacks): void {
  const { operators } = stacks;
  while (operators.length > 0) {
    const { type } = operators.at(-1)!;
    if (isOpening(type)) return;
    // Assignments and "!" wait for an equal operator on their right: "a = b = 3", "!!a". The other prefix operators
    // don't, so "- -a" is an error.
    const rightToLeft = isAssignment(type) || type === Op.NOT;
    const bindsStronger = rightToLeft
      ? PRECEDENCE[type] > PRECEDENCE[incomingOperator]
      : PRECEDENCE[type] >= PRECEDENCE[incomingOperator];
    if (!bindsStronger) return;
    reduce(stacks);
  }
}

/** Replaces the last operator and its operands by their node. */
function reduce(stacks: Stacks): void {
  const operator = stacks.operators.pop()!;
  const { type } = operator;
  if (isOpening(type)) throw new Error("[ or ( can't reduce!");
  if (isPrefix(type) || isIncrement(type)) reduceUnary(operator, stacks);
  else reduceBinary(operator, stacks);
}

function reduceUnary({ type, index }: Operator, { values }: Stacks): void {
  const operand = values.pop();
  if (!operand) throw new Error(`${type}need at least 1 param!`);
  // Prefix operators are in front of their operand, postfix operators behind it.
  if (isPrefix(type) !== operand.index > index) throw new Error(`${type}param pos error!`);
  const node: ExprNode = isIncrement(type)
    ? { kind: 'increment', operator: type, target: operand.node }
    : { kind: 'unary', operator: type, operand: operand.node };
  values.push({ node, index });
}

function reduceBinary({ type, index }: Operator, { values, operators }: Stacks): void {
  const right = values.pop();
  const left = values.pop();
  if (!right || !left) throw new Error(`${type}need at least 2 param!`);
  if (left.index > index || right.index < index) throw new Error(`${type}param pos error!`);
  if (type !== Op.COMMA) {
    values.push({ node: createBinaryNode(type, left.node, right.node), index: left.index });
    return;
  }
  const args = operators.at(-1)?.args;
  if (!args) throw new Error(', need function call!( required!');
  addArgument(args, left);
  addArgument(args, right);
  // It stays on the stack as an operand of the next comma, or as the last argument.
  values.push(right);
}

function createBinaryNode(operator: number, left: ExprNode, right: ExprNode): ExprNode {
  if (operator === Op.MEMBER || operator === Op.SAFE_MEMBER)
    return { kind: 'member', object: left, member: right, isOptional: operator === Op.SAFE_MEMBER };
  if (!isAssignment(operator)) return { kind: 'binary', operator, left, right };
  // Other invalid targets, such as `(a + b) = 3`, fail when the script runs.
  if (left.kind === 'literal') throw new Error('a ?= b a need to be var!');
  return { kind: 'assignment', operator, target: left, value: right };
}

/** Adds an argument, unless the previous comma has added it. */
function addArgument(args: PositionedNode[], value: PositionedNode): void {
  if (!args.includes(value)) args.push(value);
}

/** Reduces the operators within a pair of brackets. Removes the opening bracket, and returns it. */
function closeBracket(openingType: number, missingMessage: string, stacks: Stacks): Operator {
  const { operators } = stacks;
  while (operators.at(-1)?.type !== openingType) {
    if (operators.length === 0) throw new Error(missingMessage);
    reduce(stacks);
  }
  return operators.pop()!;
}

/** Replaces the object and the key of "a[b]" by their node. */
function closeIndex(stacks: Stacks): void {
  const { values } = stacks;
  const openBracket = closeBracket(Op.OPEN_INDEX, '] need [ !', stacks);
  const key = values.pop();
  const object = values.pop();
  if (!key || !object) throw new Error('a[b] value stack empty!');
  if (object.index > openBracket.index || key.index < openBracket.index)
    throw new Error('a[b] param pos error!');
  values.push({ node: { kind: 'index', object: object.node, key: key.node }, index: object.index });
}

/** Ends a group, "(a + b)", or replaces a function and its arguments by their node. */
function closeParenthesis(stacks: Stacks): void {
  const { values } = stacks;
  const { args, index } = closeBracket(Op.OPEN_PAREN, ') need ( !', stacks);
  if (!args) {
    if (values.length === 0) throw new Error('(value)|func(value?) value stack empty!');
    return;
  }
  const lastValue = values.at(-1);
  // A value in front of the parenthesis is the function, and the call has no arguments.
  if (lastValue && lastValue.index > index) {
    addArgument(args, lastValue);
    values.pop();
  }
  const callee = values.pop();
  if (!callee) throw new Error('func(value) missing func!');
  const node: ExprNode = {
    kind: 'call',
    callee: callee.node,
    args: args.map((argument) => argument.node),
  };
  values.push({ node, index: callee.index });
}
