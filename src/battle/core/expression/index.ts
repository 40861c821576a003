import { type CompiledExpression, compileNode } from './compile';
import { parseStatement } from './parse';
import { tokenize } from './tokens';
import type { Variables } from './variables';

export { findEqualityFilter } from './eventFilter';
export { slotOf, type Variables } from './variables';

/** A text ready to run; an empty one throws when it runs. */
export type Expression = CompiledExpression;

/** The language of battle scripts: values, members, calls, operators and assignments, statements by ";". */
export const ExpressionCalculator = {
  parse(text: string): Expression {
    const statements = tokenize(text).map((tokens) => compileNode(parseStatement(tokens)));
    if (statements.length === 0)
      return () => {
        throw new Error('return required!');
      };
    if (statements.length === 1) return statements[0];
    return (variables) => {
      let value: unknown;
      for (const run of statements) value = run(variables);
      return value;
    };
  },

  // Unused so far: for whoever wants a word for running an expression. It can be called by itself.
  execute(expression: Expression, variables: Variables): any {
    return expression(variables);
  },
};

const cache = new Map<string, Expression>();

/** Every text is compiled once. */
export const ExpressionParseCache = {
  parse(text: string): Expression {
    let expression = cache.get(text);
    if (!expression) cache.set(text, (expression = ExpressionCalculator.parse(text)));
    return expression;
  },
  clear(): void {
    cache.clear();
  },
};
