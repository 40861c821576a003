// Conditions of tables, such as "has_job==3&&hero_lv>=7#2": groups joined by "&&" must all hold, of the terms joined by
// "||" within a group one must.

import { reportError } from '../../../base/report';

interface ConditionTerm {
  type: string;
  mathType: string;
  /** Before the "#". */
  param?: string;
  value: number;
}
/** Tells the present value of a quantity. */
export interface ConditionData {
  getCondData(type: string, value: number, param?: string): number;
}

const COMPARE: readonly [sign: string, test: (actual: number, expected: number) => boolean][] = [
  ['>=', (a, b) => a >= b],
  ['<=', (a, b) => a <= b],
  ['==', (a, b) => a === b],
  ['!=', (a, b) => a !== b],
  ['>', (a, b) => a > b],
  ['<', (a, b) => a < b],
];

export class ConditionParser {
  private readonly _parsed = new Map<string, (ConditionTerm | null)[][]>();

  /** An empty condition holds. */
  getResult(text: string | null | undefined, data: ConditionData | null): boolean {
    return this.parseExp(text).every((group) => group.some((term) => this.holds(term, data)));
  }
  parseExp(text: string | null | undefined): (ConditionTerm | null)[][] {
    if (!text) return [];
    let groups = this._parsed.get(text);
    if (!groups) {
      groups = text
        .replaceAll(' ', '')
        .split('&&')
        .map((group) => group.split('||').map(parseTerm));
      this._parsed.set(text, groups);
    }
    return groups;
  }
  private holds(term: ConditionTerm | null, data: ConditionData | null): boolean {
    if (!term || !data) return false;
    const actual = Number(data.getCondData(term.type, term.value, term.param));
    return COMPARE.find(([sign]) => sign === term.mathType)![1](actual, term.value);
  }
}

/** A term that can't be read never holds. */
function parseTerm(text: string): ConditionTerm | null {
  for (const [mathType] of COMPARE) {
    const parts = text.split(mathType);
    if (parts.length !== 2) continue;
    const [type, right] = parts;
    const [param, value] = right.split('#');
    return value === undefined
      ? { type, mathType, value: Number(right) }
      : { type, mathType, param, value: Number(value) };
  }
  reportError(`condition "${text}" can't be read`);
  return null;
}
