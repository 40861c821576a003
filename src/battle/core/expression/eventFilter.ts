// Most script listeners filter events by their own role: "_eventData_.sourceRole==_sourceRole_&&…". Hundreds of
// them listen to each hit. The dispatcher checks this first condition itself, and skips the filters of all other
// roles.

import { hasSideEffect } from './compile';
import { type ExprNode, parseStatement } from './parse';
import { Op, OperandKind, tokenize } from './tokens';

/** Finds the condition `variable.member == other` without which the whole expression is false. */
export function findEqualityFilter(text: string, variable: string): { member: string; other: string } | null {
  const statements = tokenize(text);
  if (statements.length !== 1) return null;
  let node: ExprNode = parseStatement(statements[0]);
  if (hasSideEffect(node)) return null;
  while (node.type === Op.AND) node = node.left!;
  if (node.type !== Op.EQ) return null;
  const isMember = ({ type, left, right }: ExprNode): boolean =>
    type === Op.MEMBER && left!.value === variable && right!.type === OperandKind.VARIABLE;
  const [member, other] = isMember(node.left!) ? [node.left!, node.right!] : [node.right!, node.left!];
  if (!isMember(member) || other.type !== OperandKind.VARIABLE) return null;
  return { member: member.right!.value as string, other: other.value as string };
}
