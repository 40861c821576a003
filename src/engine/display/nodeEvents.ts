import type { PointerData, PointerEventType } from './pointer';

/**
 * Events of nodes and UI objects, with the types of their data. Code outside this folder adds its own events to this
 * interface, next to where they are fired.
 */
export interface NodeEvents extends Record<PointerEventType, PointerData> {
  resize: null;
  /** Target of the clicked link. */
  link: string;
  /** New text of an input, or new value of a slider. */
  change: string | number;
  submit: string;
  focus: null;
  blur: null;
  handleXYChanged: { dx: number; dy: number };
  handleSizeChanged: { dWidth: number; dHeight: number };
  stateChanged: null;
  pressEnded: null;
  dragMove: null;
  dragEnd: null;
  scroll: null;
  scrollEnd: null;
  pullDownRelease: null;
  pullUpRelease: null;
}
