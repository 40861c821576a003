import { reportError } from '../../../base/report';
import { SinglonUtil } from '../../../base/singlon';

interface ConditionTerm {
  type: string;
  /** A key of `COMPARISONS`. */
  mathType: string;
  /** Text before the "#", if any. */
  param?: string;
  value: number;
}
/** Terms that are joined by "||". Those that can't be parsed are null, which is always false. */
type Group = readonly (ConditionTerm | null)[];
/** Returns the current value of a condition type. */
export interface ConditionData {
  getCondData(type: string, value: number, param?: string): number;
}

/** In search order: ">=" must come before ">". */
const COMPARISONS: ReadonlyMap<string, (actual: number, expected: number) => boolean> = new Map([
  ['>=', (a, b) => a >= b],
  ['<=', (a, b) => a <= b],
  ['==', (a, b) => a === b],
  ['!=', (a, b) => a !== b],
  ['>', (a, b) => a > b],
  ['<', (a, b) => a < b],
]);
export const ConditionCompare = {
  getResult: (operator: string, actual: number | string, expected: number | string): boolean =>
    COMPARISONS.get(operator)?.(Number(actual), Number(expected)) ?? false,
};

/**
 * Conditions of tables, such as "has_job==3&&hero_lv>=7#2". All groups joined by "&&" must be true, and at least one
 * of the terms joined by "||" in each group. With a "#", the text before it is a parameter, and the value follows: the
 * level of hero 7 must be at least 2.
 */
export class ConditionParser {
  private readonly _parsedConditions = new Map<string, Group[]>();

  getResult(text: string | null | undefined, data: ConditionData | null): boolean {
    return this.getConditionResult(this.parseExp(text), data);
  }
  /** Parses each text once, unless `useCache` is false. */
  parseExp(text: string | null | undefined, useCache = true): Group[] {
    if (!text) return [];
    if (!useCache) return this.getCondGroup(text);
    let groups = this._parsedConditions.get(text);
    if (!groups) {
      groups = this.getCondGroup(text);
      this._parsedConditions.set(text, groups);
    }
    return groups;
  }

  /** Empty conditions are true. */
  getConditionResult(groups: readonly Group[], data: ConditionData | null): boolean {
    return groups.every((group) => this.getOrResult(group, data));
  }
  getOrResult(group: Group, data: ConditionData | null): boolean {
    return group.some((term) => this.getExpResult(term, data));
  }
  getExpResult(term: ConditionTerm | null, data: ConditionData | null): boolean {
    if (!term || !data) return false;
    const { type, mathType, value, param } = term;
    return ConditionCompare.getResult(mathType, data.getCondData(type, value, param), value);
  }

  getCondGroup(text: string): Group[] {
    return text
      .replaceAll(' ', '')
      .split('&&')
      .map((group) => group.split('||').map((term) => this.getExpData(term)));
  }
  /** Parses a term such as "has_job==3" or "hero_lv>=7#2". */
  getExpData(text: string): ConditionTerm | null {
    for (const operator of COMPARISONS.keys()) {
      const parts = text.split(operator);
      if (parts.length !== 2) continue;
      const [type, right] = parts;
      if (!right.includes('#')) return { type, mathType: operator, value: Number(right) };
      const [param, value] = right.split('#');
      return { type, mathType: operator, param, value: Number(value) };
    }
    reportError(`condition "${text}" can't be parsed`);
    return null;
  }

  // All below is unused so far, meant for conditions outside of a battle, and for conditions with one term.
  static get me(): ConditionParser {
    return SinglonUtil.getSinglon(ConditionParser);
  }
  parseExpFirst(text: string | null | undefined): ConditionTerm | null {
    return this.parseExp(text)[0]?.[0] ?? null;
  }
}
