// As jsx-runtime, but every element remembers the file and line that wrote it, for the build's messages.

import type { Element } from './elements';
import { Fragment, jsx } from './jsx-runtime';

export type { JSX } from './jsx-runtime';
export { Fragment };

export function jsxDEV(
  type: (props: any) => Element | Element[],
  props: any,
  _key: unknown,
  _static: boolean,
  source?: Element['source'],
): Element | Element[] {
  const made = jsx(type, props);
  if (source) for (const element of Array.isArray(made) ? made : [made]) element.source ??= source;
  return made;
}
