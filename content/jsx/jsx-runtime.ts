// JSX runtime for screens. Each element is a function that returns plain objects, so no DOM is needed.

import { flatten, type JsxNode, type ScreenElement } from './elements';

export function jsx<P>(type: (props: P) => JsxNode, props: P): JsxNode {
  return type(props);
}
export const jsxs = jsx;
export function Fragment(props: { children?: JsxNode }): ScreenElement[] {
  return flatten(props.children);
}

export namespace JSX {
  export type Element = JsxNode;
  export type ElementType = (props: never) => JsxNode;
  export interface ElementChildrenAttribute {
    children: unknown;
  }
  export type IntrinsicElements = Record<never, never>;
}
