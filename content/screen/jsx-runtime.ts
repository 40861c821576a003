// JSX runtime for screens. Each element is a function that returns plain objects, so no DOM is needed.

import { flatten, type ScreenElement } from './elements';

/** Return value of JSX components: any number of elements, or none. */
export type JsxNode = ScreenElement | JsxNode[] | boolean | null | undefined;

export function jsx(type: (props: any) => JsxNode, props: any): JsxNode {
  return type(props);
}
export const jsxs = jsx;
export function Fragment(props: { children?: any }): ScreenElement[] {
  return flatten(props.children);
}

export namespace JSX {
  export type Element = JsxNode;
  export type ElementType = (props: any) => JsxNode;
  export interface ElementChildrenAttribute {
    children: unknown;
  }
  export type IntrinsicElements = Record<never, never>;
}
