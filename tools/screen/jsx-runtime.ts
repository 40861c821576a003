// JSX for screens: elements are records made by functions, there is no page behind them.

import { type Element, flatten } from './elements';

export function jsx(type: (props: any) => Element | Element[], props: any): Element | Element[] {
  return type(props);
}
export const jsxs = jsx;
export function Fragment(props: { children?: any }): Element[] {
  return flatten(props.children);
}

export namespace JSX {
  export type Element = import('./elements').Element | import('./elements').Element[];
  export type ElementType = (props: any) => Element;
  export interface ElementChildrenAttribute {
    children: unknown;
  }
  export type IntrinsicElements = Record<never, never>;
}
