// Shunting-yard parser: builds an expression tree with a stack of values and a stack of operators.

import { FIRST_OPERATOR, isOperandEnd, isValue, Op, OperandKind, PRECEDENCE, type Token } from './tokens';

/** A literal, a variable, or an operation with its operands. */
export interface ExprNode {
  type: number;
  value?: unknown;
  left?: ExprNode;
  right?: ExprNode;
  args?: ExprNode[];
}
// Node types in addition to those of the operators.
export const INDEX_NODE = 1000;
export const CALL_NODE = 1100;

/** `index` is the position among the tokens. It shows on which side of an operator a value is. */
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

const isAssign = (type: number): boolean => type >= Op.ASSIGN && type <= Op.ASSIGN_MOD;
const isPrefix = (type: number): boolean => type >= Op.NOT && type <= Op.PRE_DEC;
const isUnary = (type: number): boolean => type >= Op.NOT && type <= Op.POST_DEC;
const isOpening = (type: number): boolean => type === Op.OPEN_PAREN || type === Op.OPEN_INDEX;

/** Parses one statement. Returns its expression tree. */
export function parseStatement(tokens: Token[]): ExprNode {
  const stacks: Stacks = { values: [], operators: [] };
  const { values, operators } = stacks;
  for (const [index, token] of tokens.entries()) {
    const { type, value } = token;
    if (isValue(token)) {
      values.push({ node: { type, value }, index });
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

/** Reduces the operators that bind at least as strongly as the incoming one. */
function reduceBefore(incomingOperator: number, stacks: Stacks): void {
  const { operators } = stacks;
  while (operators.length > 0) {
    const { type } = operators.at(-1)!;
    if (isOpening(type)) return;
    // Of the prefix operators, only "!" can precede another one: "!-a" is valid, "-!a" is an error.
    const rightToLeft = isAssign(type) || type === Op.NOT;
    const bindsStronger = rightToLeft
      ? PRECEDENCE[type] > PRECEDENCE[incomingOperator]
      : PRECEDENCE[type] >= PRECEDENCE[incomingOperator];
    if (!bindsStronger) return;
    reduce(stacks);
  }
}

/** Replaces the last operator and its operands by their node. */
function reduce({ values, operators }: Stacks): void {
  const { type, index } = operators.pop()!;
  if (isOpening(type)) throw new Error("[ or ( can't reduce!");
  if (isUnary(type)) {
    const operand = values.pop();
    if (!operand) throw new Error(`${type}need at least 1 param!`);
    // Prefix operators are in front of their operand, postfix operators behind it.
    if (isPrefix(type) !== operand.index > index) throw new Error(`${type}param pos error!`);
    values.push({ node: { type, left: operand.node }, index });
    return;
  }
  const right = values.pop();
  const left = values.pop();
  if (!right || !left) throw new Error(`${type}need at least 2 param!`);
  if (left.index > index || right.index < index) throw new Error(`${type}param pos error!`);
  if (type === Op.COMMA) {
    const args = operators.at(-1)?.args;
    if (!args) throw new Error(', need function call!( required!');
    addArgument(args, left);
    addArgument(args, right);
    // It stays on the stack as an operand of the next comma, or as the last argument.
    values.push(right);
    return;
  }
  const target = left.node.type;
  // Other invalid targets, such as `(a + b) = 3`, fail when the script runs.
  if (isAssign(type) && target !== OperandKind.VARIABLE && target < FIRST_OPERATOR)
    throw new Error('a ?= b a need to be var!');
  values.push({ node: { type, left: left.node, right: right.node }, index: left.index });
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

function closeIndex(stacks: Stacks): void {
  const { values } = stacks;
  const openBracket = closeBracket(Op.OPEN_INDEX, '] need [ !', stacks);
  const key = values.pop();
  const object = values.pop();
  if (!key || !object) throw new Error('a[b] value stack empty!');
  if (object.index > openBracket.index || key.index < openBracket.index)
    throw new Error('a[b] param pos error!');
  values.push({ node: { type: INDEX_NODE, left: object.node, right: key.node }, index: object.index });
}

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
  const node = { type: CALL_NODE, left: callee.node, args: args.map((argument) => argument.node) };
  values.push({ node, index: callee.index });
}
