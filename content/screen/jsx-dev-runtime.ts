// As jsx-runtime, but every element remembers the file and line that wrote it, for the build's messages.

import { type Element, flatten } from './elements';
import { Fragment, type JsxNode, jsx } from './jsx-runtime';

export type { JSX } from './jsx-runtime';
export { Fragment };

export function jsxDEV(
  type: (props: any) => JsxNode,
  props: any,
  _key: unknown,
  _static: boolean,
  source?: Element['source'],
): JsxNode {
  const made = jsx(type, props);
  if (source) for (const element of flatten(made)) element.source ??= source;
  return made;
}
