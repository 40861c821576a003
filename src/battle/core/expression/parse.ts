// Makes a tree of the tokens, by the priorities of the operators.

import { isValue, Kind, Op, PRECEDENCE, type Token } from './tokens';

/** A literal, a variable, or an operation with its parts. */
export interface ExprNode {
  type: number;
  value?: unknown;
  left?: ExprNode;
  right?: ExprNode;
  args?: ExprNode[];
}
export const INDEX_NODE = 1000;
export const CALL_NODE = 1100;

/** `at` is the place among the tokens. */
interface PositionedNode {
  node: ExprNode;
  at: number;
}
interface Operator {
  type: number;
  at: number;
  /** Only if it is the parenthesis of a call. */
  args?: PositionedNode[];
}

const isAssign = (type: number): boolean => type >= Op.SET && type <= Op.SET_MOD;
const isPrefix = (type: number): boolean => type >= Op.NOT && type <= Op.PRE_DEC;
const isUnary = (type: number): boolean => type >= Op.NOT && type <= Op.POST_DEC;

export function parseStatement(tokens: Token[]): ExprNode {
  const values: PositionedNode[] = [];
  const operators: Operator[] = [];

  const addArgument = (call: Operator, value: PositionedNode): void => {
    if (!call.args!.includes(value)) call.args!.push(value);
  };

  const reduce = (): void => {
    const { type, at } = operators.pop()!;
    if (type === Op.OPEN || type === Op.OPEN_INDEX) throw new Error("[ or ( can't reduce!");
    if (isUnary(type)) {
      const operand = values.pop();
      if (!operand) throw new Error(`${type}need at least 1 param!`);
      if (isPrefix(type) !== operand.at > at) throw new Error(`${type}param pos error!`);
      values.push({ node: { type, left: operand.node }, at });
      return;
    }
    const right = values.pop();
    const left = values.pop();
    if (!right || !left) throw new Error(`${type}need at least 2 param!`);
    if (left.at > at || right.at < at) throw new Error(`${type}param pos error!`);
    if (type === Op.COMMA) {
      const call = operators.at(-1);
      if (!call?.args) throw new Error(', need function call!( required!');
      addArgument(call, left);
      addArgument(call, right);
      values.push(right);
      return;
    }
    const target = left.node.type;
    if (isAssign(type) && target !== Kind.VARIABLE && target < 100)
      throw new Error('a ?= b a need to be var!');
    values.push({ node: { type, left: left.node, right: right.node }, at: left.at });
  };

  /** Operators that bind at least as strongly as the incoming one are done. */
  const settle = (incoming: number): void => {
    while (operators.length > 0) {
      const { type } = operators.at(-1)!;
      if (type === Op.OPEN || type === Op.OPEN_INDEX) return;
      const rightToLeft = isAssign(type) || type === Op.NOT;
      const done = rightToLeft
        ? PRECEDENCE[type] > PRECEDENCE[incoming]
        : PRECEDENCE[type] >= PRECEDENCE[incoming];
      if (!done) return;
      reduce();
    }
  };

  for (const [at, token] of tokens.entries()) {
    const { type } = token;
    const previous = tokens[at - 1];
    const behindValue = isValue(previous) || previous?.type === Op.CLOSE_INDEX || previous?.type === Op.CLOSE;
    if (isValue(token)) values.push({ node: { type, value: token.value }, at });
    else if (type === Op.OPEN_INDEX) {
      if (!behindValue) throw new Error('a[] missing a!');
      settle(type);
      operators.push({ type, at });
    } else if (type === Op.CLOSE_INDEX) {
      while (operators.at(-1)?.type !== Op.OPEN_INDEX) {
        if (operators.length === 0) throw new Error('] need [ !');
        reduce();
      }
      const open = operators.pop()!;
      const key = values.pop();
      const object = values.pop();
      if (!key || !object) throw new Error('a[b] value stack empty!');
      if (object.at > open.at || key.at < open.at) throw new Error('a[b] param pos error!');
      values.push({ node: { type: INDEX_NODE, left: object.node, right: key.node }, at: object.at });
    } else if (type === Op.OPEN) {
      settle(type);
      operators.push(behindValue ? { type, at, args: [] } : { type, at });
    } else if (type === Op.CLOSE) {
      while (operators.at(-1)?.type !== Op.OPEN) {
        if (operators.length === 0) throw new Error(') need ( !');
        reduce();
      }
      const open = operators.pop()!;
      if (open.args) {
        const last = values.at(-1);
        if (last && last.at > open.at) {
          addArgument(open, last);
          values.pop();
        }
        const callee = values.pop();
        if (!callee) throw new Error('func(value) missing func!');
        const args = open.args.map(({ node }) => node);
        values.push({ node: { type: CALL_NODE, left: callee.node, args }, at: callee.at });
      } else if (values.length === 0) throw new Error('(value)|func(value?) value stack empty!');
    } else {
      settle(type);
      operators.push({ type, at });
    }
  }
  while (operators.length > 0) reduce();
  if (values.length !== 1) throw new Error('value stack not balance!');
  return values[0].node;
}
