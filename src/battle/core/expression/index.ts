import { type CompiledExpression, compileNode } from './compile';
import { parseStatement } from './parse';
import { tokenize } from './tokens';
import type { Variables } from './variables';

export { slotOf, type Variables } from './variables';

/** A compiled expression. An empty one throws when it runs. */
export type Expression = CompiledExpression;

/**
 * Compiler for the expressions of battle scripts: values, members, calls, operators and assignments. Statements are
 * separated by ";".
 */
export const ExpressionCalculator = {
  /** Returns a function that runs the statements, and returns the value of the last one. */
  parse(text: string): Expression {
    const statements = tokenize(text).map((tokens) => compileNode(parseStatement(tokens)));
    if (statements.length === 0)
      return () => {
        // The expression is empty, so it returns no value.
        throw new Error('return required!');
      };
    if (statements.length === 1) return statements[0];
    return (variables) => {
      let value: unknown;
      for (const run of statements) value = run(variables);
      return value;
    };
  },

  // All below is unused so far, meant for callers that prefer a method to calling `expression(variables)`.
  execute(expression: Expression, variables: Variables): unknown {
    return expression(variables);
  },
};

const cache = new Map<string, Expression>();

/** Compiles every text once. */
export const ExpressionParseCache = {
  parse(text: string): Expression {
    let expression = cache.get(text);
    if (!expression) {
      expression = ExpressionCalculator.parse(text);
      cache.set(text, expression);
    }
    return expression;
  },
  clear(): void {
    cache.clear();
  },
};
