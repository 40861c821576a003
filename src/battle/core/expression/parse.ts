// Shunting-yard parser: builds an expression tree with a stack of values and a stack of operators.

import { FIRST_OPERATOR, isValue, Op, OperandKind, PRECEDENCE, type Token } from './tokens';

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

const isAssign = (type: number): boolean => type >= Op.ASSIGN && type <= Op.ASSIGN_MOD;
const isPrefix = (type: number): boolean => type >= Op.NOT && type <= Op.PRE_DEC;
const isUnary = (type: number): boolean => type >= Op.NOT && type <= Op.POST_DEC;

/** Parses one statement with the shunting-yard algorithm. Returns its expression tree. */
export function parseStatement(tokens: Token[]): ExprNode {
  const values: PositionedNode[] = [];
  const operators: Operator[] = [];

  const addArgument = (call: Operator, value: PositionedNode): void => {
    // The last argument of a comma stays on the value stack, and is added again.
    if (!call.args!.includes(value)) call.args!.push(value);
  };

  /** Replaces the last operator and its operands by their node. */
  const reduce = (): void => {
    const { type, index } = operators.pop()!;
    if (type === Op.OPEN_PAREN || type === Op.OPEN_INDEX) throw new Error("[ or ( can't reduce!");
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
      const call = operators.at(-1);
      if (!call?.args) throw new Error(', need function call!( required!');
      addArgument(call, left);
      addArgument(call, right);
      values.push(right);
      return;
    }
    const target = left.node.type;
    // Other invalid targets, such as `(a + b) = 3`, fail when the script runs.
    if (isAssign(type) && target !== OperandKind.VARIABLE && target < FIRST_OPERATOR)
      throw new Error('a ?= b a need to be var!');
    values.push({ node: { type, left: left.node, right: right.node }, index: left.index });
  };

  /** Reduces the operators that bind at least as strongly as the incoming one. */
  const reduceBefore = (incomingOperator: number): void => {
    while (operators.length > 0) {
      const { type } = operators.at(-1)!;
      if (type === Op.OPEN_PAREN || type === Op.OPEN_INDEX) return;
      // Of the prefix operators, only "!" can precede another one: "!-a" is valid, "-!a" is an error.
      const rightToLeft = isAssign(type) || type === Op.NOT;
      const bindsStronger = rightToLeft
        ? PRECEDENCE[type] > PRECEDENCE[incomingOperator]
        : PRECEDENCE[type] >= PRECEDENCE[incomingOperator];
      if (!bindsStronger) return;
      reduce();
    }
  };

  for (const [index, token] of tokens.entries()) {
    const { type } = token;
    const previousToken = tokens[index - 1];
    const followsValue =
      isValue(previousToken) ||
      previousToken?.type === Op.CLOSE_INDEX ||
      previousToken?.type === Op.CLOSE_PAREN;
    if (isValue(token)) values.push({ node: { type, value: token.value }, index });
    else if (type === Op.OPEN_INDEX) {
      if (!followsValue) throw new Error('a[] missing a!');
      reduceBefore(type);
      operators.push({ type, index });
    } else if (type === Op.CLOSE_INDEX) {
      while (operators.at(-1)?.type !== Op.OPEN_INDEX) {
        if (operators.length === 0) throw new Error('] need [ !');
        reduce();
      }
      const openBracket = operators.pop()!;
      const key = values.pop();
      const object = values.pop();
      if (!key || !object) throw new Error('a[b] value stack empty!');
      if (object.index > openBracket.index || key.index < openBracket.index)
        throw new Error('a[b] param pos error!');
      values.push({ node: { type: INDEX_NODE, left: object.node, right: key.node }, index: object.index });
    } else if (type === Op.OPEN_PAREN) {
      reduceBefore(type);
      // After a value, the parenthesis starts the arguments of a call.
      operators.push(followsValue ? { type, index, args: [] } : { type, index });
    } else if (type === Op.CLOSE_PAREN) {
      while (operators.at(-1)?.type !== Op.OPEN_PAREN) {
        if (operators.length === 0) throw new Error(') need ( !');
        reduce();
      }
      const openParenthesis = operators.pop()!;
      if (openParenthesis.args) {
        const lastValue = values.at(-1);
        // A value in front of the parenthesis is the function, and the call has no arguments.
        if (lastValue && lastValue.index > openParenthesis.index) {
          addArgument(openParenthesis, lastValue);
          values.pop();
        }
        const callee = values.pop();
        if (!callee) throw new Error('func(value) missing func!');
        const args = openParenthesis.args.map(({ node }) => node);
        values.push({ node: { type: CALL_NODE, left: callee.node, args }, index: callee.index });
      } else if (values.length === 0) throw new Error('(value)|func(value?) value stack empty!');
    } else {
      reduceBefore(type);
      operators.push({ type, index });
    }
  }
  while (operators.length > 0) reduce();
  if (values.length !== 1) throw new Error('value stack not balance!');
  return values[0].node;
}
