// Most listeners of scripts want the events of one role: "_eventData_.sourceRole==_sourceRole_&&…". Hundreds of them
// listen to each blow. The dispatcher knows this first condition and skips those of other roles without running theirs.

import { hasSideEffect } from './compile';
import { type ExprNode, parseStatement } from './parse';
import { Kind, Op, tokenize } from './tokens';

/** The text is false unless this member of the given variable equals that other variable. */
export function findEqualityFilter(text: string, variable: string): { member: string; other: string } | null {
  const statements = tokenize(text);
  if (statements.length !== 1) return null;
  let node: ExprNode = parseStatement(statements[0]);
  if (hasSideEffect(node)) return null;
  while (node.type === Op.AND) node = node.left!;
  if (node.type !== Op.EQ) return null;
  const isMember = ({ type, left, right }: ExprNode): boolean =>
    type === Op.MEMBER && left!.value === variable && right!.type === Kind.VARIABLE;
  const [member, other] = isMember(node.left!) ? [node.left!, node.right!] : [node.right!, node.left!];
  if (!isMember(member) || other.type !== Kind.VARIABLE) return null;
  return { member: member.right!.value as string, other: other.value as string };
}
