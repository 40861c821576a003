// Like jsx-runtime, but stores the source file and line in every element, for error messages of the build.

import { flatten, type ScreenElement } from './elements';
import { Fragment, type JsxNode, jsx } from './jsx-runtime';

export type { JSX } from './jsx-runtime';
export { Fragment };

export function jsxDEV(
  type: (props: any) => JsxNode,
  props: any,
  _key: unknown,
  _static: boolean,
  source?: ScreenElement['source'],
): JsxNode {
  const node = jsx(type, props);
  if (source) for (const element of flatten(node)) element.source ??= source;
  return node;
}
