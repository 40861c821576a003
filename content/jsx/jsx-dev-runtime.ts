// Like jsx-runtime, but stores the source file and line in every element, for error messages of the build.

import { flatten, type JsxNode, type ScreenElement } from './elements';
import { Fragment, jsx } from './jsx-runtime';

export type { JSX } from './jsx-runtime';
export { Fragment };

export function jsxDEV<P>(
  type: (props: P) => JsxNode,
  props: P,
  _key: unknown,
  _static: boolean,
  source?: ScreenElement['source'],
): JsxNode {
  const node = jsx(type, props);
  if (source) for (const element of flatten(node)) element.source ??= source;
  return node;
}
