// Splits expressions into tokens.

/** Token codes of values, all below `FIRST_OPERATOR`. */
export const OperandKind = { BOOL: 0, NUMBER: 1, TEXT: 2, VARIABLE: 3, NULL: 4, RESULT: 5 } as const;

/** Lowest token code of an operator. */
export const FIRST_OPERATOR = 100;
/** Token codes of operators. Related ones are next to each other, because the functions below check ranges. */
export const Op = {
  ADD: 100,
  SUB: 110,
  MUL: 120,
  DIV: 130,
  MOD: 140,
  ASSIGN: 150,
  ASSIGN_ADD: 151,
  ASSIGN_SUB: 152,
  ASSIGN_DIV: 153,
  ASSIGN_MUL: 154,
  ASSIGN_MOD: 155,
  EQ: 200,
  GE: 210,
  LE: 220,
  NE: 230,
  GT: 240,
  LT: 250,
  AND: 300,
  OR: 310,
  NOT: 320,
  PLUS: 330,
  MINUS: 340,
  PRE_INC: 350,
  PRE_DEC: 351,
  POST_INC: 360,
  POST_DEC: 361,
  MEMBER: 430,
  COMMA: 440,
  SEMICOLON: 450,
  SAFE_MEMBER: 460,
  OPEN_INDEX: 500,
  CLOSE_INDEX: 510,
  OPEN_PAREN: 520,
  CLOSE_PAREN: 530,
} as const;

export const isAssignment = (type: number): boolean => type >= Op.ASSIGN && type <= Op.ASSIGN_MOD;
/** True for "++" and "--", on either side of their operand. */
export const isIncrement = (type: number): boolean => type >= Op.PRE_INC && type <= Op.POST_DEC;
/** True for operators in front of their only operand. */
export const isPrefix = (type: number): boolean => type >= Op.NOT && type <= Op.PRE_DEC;

/**
 * Operators with a higher number are evaluated first. Unlike in JavaScript, "==" binds more strongly than "!=", and "!"
 * more strongly than "++" after a variable.
 */
export const PRECEDENCE: Record<number, number> = {
  [Op.COMMA]: 0,
  [Op.ASSIGN]: 5,
  [Op.ASSIGN_ADD]: 5,
  [Op.ASSIGN_SUB]: 5,
  [Op.ASSIGN_DIV]: 5,
  [Op.ASSIGN_MUL]: 5,
  [Op.ASSIGN_MOD]: 5,
  [Op.OR]: 10,
  [Op.AND]: 20,
  [Op.NE]: 50,
  [Op.EQ]: 60,
  [Op.GE]: 70,
  [Op.GT]: 70,
  [Op.LE]: 70,
  [Op.LT]: 70,
  [Op.ADD]: 90,
  [Op.SUB]: 90,
  [Op.MUL]: 100,
  [Op.DIV]: 100,
  [Op.MOD]: 100,
  [Op.POST_INC]: 110,
  [Op.POST_DEC]: 110,
  [Op.NOT]: 120,
  [Op.PLUS]: 120,
  [Op.MINUS]: 120,
  [Op.PRE_INC]: 120,
  [Op.PRE_DEC]: 120,
  [Op.OPEN_INDEX]: 130,
  [Op.OPEN_PAREN]: 130,
  [Op.MEMBER]: 130,
  [Op.SAFE_MEMBER]: 130,
  [Op.CLOSE_INDEX]: 1000,
  [Op.CLOSE_PAREN]: 1000,
};

/** The first match counts, so "==" must be before "=". */
const OPERATORS: [symbol: string, type: number][] = [
  ['==', Op.EQ],
  ['>=', Op.GE],
  ['<=', Op.LE],
  ['!=', Op.NE],
  ['&&', Op.AND],
  ['||', Op.OR],
  ['++', Op.POST_INC],
  ['--', Op.POST_DEC],
  ['+=', Op.ASSIGN_ADD],
  ['-=', Op.ASSIGN_SUB],
  ['*=', Op.ASSIGN_MUL],
  ['/=', Op.ASSIGN_DIV],
  ['%=', Op.ASSIGN_MOD],
  ['?.', Op.SAFE_MEMBER],
  ['+', Op.ADD],
  ['-', Op.SUB],
  ['*', Op.MUL],
  ['/', Op.DIV],
  ['%', Op.MOD],
  ['>', Op.GT],
  ['<', Op.LT],
  ['!', Op.NOT],
  ['.', Op.MEMBER],
  [',', Op.COMMA],
  ['[', Op.OPEN_INDEX],
  [']', Op.CLOSE_INDEX],
  ['(', Op.OPEN_PAREN],
  [')', Op.CLOSE_PAREN],
  ['=', Op.ASSIGN],
  [';', Op.SEMICOLON],
];

export interface Token {
  type: number;
  value: unknown;
}

/** Formats of values, with functions that create their tokens. The first match counts. */
const VALUE_PATTERNS: [RegExp, (match: string) => Token][] = [
  [/null(?!\w)/y, () => ({ type: OperandKind.NULL, value: null })],
  [/(?:true|false)(?!\w)/y, (match) => ({ type: OperandKind.BOOL, value: match === 'true' })],
  [/\d+\.\d+(?:[eE][+-]?\d+)?/y, (match) => ({ type: OperandKind.NUMBER, value: Number(match) })],
  [/0[xX][0-9a-fA-F]+|\d+/y, (match) => ({ type: OperandKind.NUMBER, value: Number(match) })],
  [/"[^\r\n]*?"/y, (match) => ({ type: OperandKind.TEXT, value: match.slice(1, -1) })],
  [/[a-zA-Z_]\w*/y, (match) => ({ type: OperandKind.VARIABLE, value: match })],
];
const WHITESPACE = /\s+/y;

export const isValue = (token: Token | undefined): boolean =>
  token !== undefined && token.type < FIRST_OPERATOR;

/** True if an operator after this token follows a value. */
export function isOperandEnd(token: Token | undefined): boolean {
  return isValue(token) || token?.type === Op.CLOSE_INDEX || token?.type === Op.CLOSE_PAREN;
}

// These symbols have another meaning in front of a value: "a - b" and "-b", "a++" and "++a".
const UNARY_FORMS: Record<number, number> = { [Op.ADD]: Op.PLUS, [Op.SUB]: Op.MINUS };
const PREFIX_FORMS: Record<number, number> = { [Op.POST_INC]: Op.PRE_INC, [Op.POST_DEC]: Op.PRE_DEC };

/** Distinguishes unary and prefix operators from binary and postfix ones by the previous token. */
function classify(type: number, previousToken: Token | undefined): number {
  if (isOperandEnd(previousToken)) return type;
  // "a++ - b" is a subtraction.
  const followsPostfix = previousToken?.type === Op.POST_INC || previousToken?.type === Op.POST_DEC;
  if (UNARY_FORMS[type] && !followsPostfix) return UNARY_FORMS[type];
  return PREFIX_FORMS[type] ?? type;
}

/** Returns the text that a sticky pattern matches at an offset. */
function matchAt(pattern: RegExp, text: string, offset: number): string | undefined {
  pattern.lastIndex = offset;
  return pattern.exec(text)?.[0];
}

/** Returns the value that starts at an offset, and its length. Null if an operator starts there. */
function readValue(text: string, offset: number): { token: Token; length: number } | null {
  for (const [pattern, createToken] of VALUE_PATTERNS) {
    const match = matchAt(pattern, text, offset);
    if (match) return { token: createToken(match), length: match.length };
  }
  return null;
}

/** Splits a text into statements, each a list of tokens: "a = 5; b" has the tokens a, =, 5 and the token b. */
export function tokenize(text: string): Token[][] {
  const statements: Token[][] = [];
  let current: Token[] = [];
  let offset = 0;
  while (offset < text.length) {
    const whitespace = matchAt(WHITESPACE, text, offset);
    if (whitespace) {
      offset += whitespace.length;
      continue;
    }
    const value = readValue(text, offset);
    if (value) {
      if (isValue(current.at(-1))) throw new Error('value value need operator!');
      current.push(value.token);
      offset += value.length;
      continue;
    }
    const operator = OPERATORS.find(([symbol]) => text.startsWith(symbol, offset));
    if (!operator) throw new Error(`scan token fail!${text.slice(offset)}`);
    const [symbol, type] = operator;
    offset += symbol.length;
    if (type === Op.SEMICOLON) {
      statements.push(current);
      current = [];
    } else {
      current.push({ type: classify(type, current.at(-1)), value: symbol });
    }
  }
  if (current.length > 0) statements.push(current);
  return statements;
}
