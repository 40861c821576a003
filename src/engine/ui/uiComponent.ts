// An object with children, controllers and transitions, built from a component of a package.

import { Node } from '../display/node';
import { PointerType } from '../display/pointer';
import type { ChildData, ComponentItem, ScrollData, XY } from './format';
import { ScrollPane } from './scrollPane';
import type { Transition } from './transition';
import type { UIController } from './uiController';
import { UIObject } from './uiObject';

export class UIComponent extends UIObject {
  /** Holds the children; a scroll pane moves it. */
  readonly container: Node;
  controllers: UIController[] = [];
  transitions: Transition[] = [];
  scrollPane: ScrollPane | null = null;
  /** True until the component has been built from its package. */
  underConstruct = false;
  /** The component is being disposed, and needn't follow its children any more. */
  protected closing = false;
  private readonly _children: UIObject[] = [];

  constructor() {
    super();
    this.container = this.node.addChild(new Node());
    this.node.touchEnabled = true;
  }

  get numChildren(): number {
    return this._children.length;
  }
  get children(): readonly UIObject[] {
    return this._children;
  }

  /** Where no child is, touches reach the component itself; else they fall through to what lies below. */
  get opaque(): boolean {
    return !this.node.touchThrough;
  }
  set opaque(value: boolean) {
    this.node.touchThrough = !value;
  }

  addChild<T extends UIObject>(child: T): T {
    return this.addChildAt(child, this._children.length);
  }

  addChildAt<T extends UIObject>(child: T, index: number): T {
    child.parent?.detach(child);
    const at = Math.max(0, Math.min(index, this._children.length));
    this._children.splice(at, 0, child);
    child.parent = this;
    this.container.addChildAt(child.node, at);
    this.childMoved(child);
    return child;
  }

  removeChild<T extends UIObject>(child: T, dispose = false): T {
    this.detach(child);
    if (dispose) child.dispose();
    return child;
  }

  removeChildAt(index: number, dispose = false): UIObject | null {
    const child = this._children[index];
    return child ? this.removeChild(child, dispose) : null;
  }

  removeChildren(from = 0, to = -1, dispose = false): void {
    const end = to < 0 ? this._children.length : to + 1;
    for (const child of this._children.slice(from, end)) this.removeChild(child, dispose);
  }

  getChild(name: string): UIObject | null {
    return this._children.find((child) => child.name === name) ?? null;
  }
  /** "title" or, for a child of a child, "head.title". */
  getChildByPath(path: string): UIObject | null {
    return path
      .split('.')
      .reduce<UIObject | null>((at, name) => (at instanceof UIComponent ? at.getChild(name) : null), this);
  }
  getChildAt(index: number): UIObject | null {
    return this._children[index] ?? null;
  }
  getChildIndex(child: UIObject): number {
    return this._children.indexOf(child);
  }
  setChildIndex(child: UIObject, index: number): void {
    const from = this._children.indexOf(child);
    if (from < 0) return;
    const to = Math.max(0, Math.min(index, this._children.length - 1));
    this._children.splice(from, 1);
    this._children.splice(to, 0, child);
    this.container.setChildIndex(child.node, to);
    this.childMoved(child);
  }

  getController(name: string): UIController | null {
    return this.controllers.find((controller) => controller.name === name) ?? null;
  }
  getTransition(name: string): Transition | null {
    return this.transitions.find((transition) => transition.name === name) ?? null;
  }

  /** Words and picture of a component are those of its children "title" and "icon". */
  override get text(): string | null {
    return this.getChild('title')?.text ?? null;
  }
  override set text(value: string | null) {
    const child = this.getChild('title');
    if (child) child.text = value;
    if (this.hasGears) this.gears.storeValue('text');
  }
  override get icon(): string | null {
    return this.getChild('icon')?.icon ?? null;
  }
  override set icon(value: string | null) {
    const child = this.getChild('icon');
    if (child) child.icon = value;
    if (this.hasGears) this.gears.storeValue('icon');
  }

  override setupAfterSiblings(data: ChildData): void {
    if (data.type !== 'component') return;
    for (const [name, page] of Object.entries(data.pages ?? {})) {
      const controller = this.getController(name);
      if (controller) controller.selectedIndex = page;
    }
    for (const [path, text] of Object.entries(data.texts ?? {})) {
      const child = this.getChildByPath(path);
      if (child) child.text = text;
    }
    if (data.title !== undefined) this.text = data.title;
    if (data.icon !== undefined) this.icon = data.icon;
  }

  applyController(controller: UIController, first = false): void {
    for (const child of [...this._children]) {
      if (child.hasGears) child.gears.apply(controller, first);
      child.onParentPageChanged(controller);
    }
  }

  /** Hook of component classes: children, controllers and transitions exist. */
  constructFromXML(_data: ComponentItem): void {}
  /** Hook of components with logic; runs last. */
  onConstruct(): void {}

  /** Hook of buttons, bars and the like: reads what the package says beside the children. */
  setupExtension(_item: ComponentItem): void {}

  setupScroll(data: ScrollData): void {
    const pane = new ScrollPane(this, data);
    this.scrollPane = pane;
    this.node.capturesRelease = () => pane.isDragged;
  }

  setupTransitions(transitions: Transition[]): void {
    this.transitions = transitions;
    this.container.onAddToStage = () => {
      for (const transition of transitions) transition.enterStage();
    };
    this.container.onRemoveFromStage = () => {
      for (const transition of transitions) transition.leaveStage();
    };
  }

  /** Cuts off what lies outside the component. */
  clip(): void {
    this.container.scrollRect = { x: 0, y: 0, width: this.width, height: this.height };
  }

  /** The shape of the named child cuts out the others. */
  setMask(child: UIObject | null): void {
    this.container.maskNode = child?.node ?? null;
  }

  /** A child was moved, resized, shown or hidden. */
  childMoved(_child: UIObject): void {
    if (!this.closing) this.scrollPane?.contentChanged();
  }

  /** Size of the content that can be scrolled. */
  contentSize(): XY {
    let width = 0;
    let height = 0;
    for (const child of this._children) {
      if (!child.finalVisible) continue;
      width = Math.max(width, child.xMin + child.actualWidth);
      height = Math.max(height, child.yMin + child.actualHeight);
    }
    return [width, height];
  }

  /** The place nearest to a point of the content where scrolling may come to rest. */
  snapPlace(x: number, y: number, vertical: boolean): XY {
    let best: XY = [x, y];
    let min = Number.POSITIVE_INFINITY;
    for (const { xMin, yMin } of this._children) {
      const distance = Math.abs(vertical ? yMin - y : xMin - x);
      if (distance >= min) continue;
      min = distance;
      best = vertical ? [x, yMin] : [xMin, y];
    }
    return best;
  }

  override dispose(): void {
    if (this.isDisposed) return;
    this.closing = true;
    for (const transition of this.transitions) transition.stop(false);
    this.scrollPane?.dispose();
    for (const child of [...this._children]) child.dispose();
    for (const controller of this.controllers) controller.dispose();
    super.dispose();
  }

  protected override handleSizeChanged(): void {
    super.handleSizeChanged();
    if (this.container.scrollRect && !this.scrollPane) this.clip();
    this.scrollPane?.viewResized();
  }

  /** Sends a click, as the player's finger would. */
  fireClick(): void {
    this.node.stage?.pointer.dispatchTo(this.node, PointerType.CLICK);
  }

  protected detach(child: UIObject): void {
    const at = this._children.indexOf(child);
    if (at < 0) return;
    this._children.splice(at, 1);
    child.parent = null;
    this.container.removeChild(child.node);
    this.childMoved(child);
  }

  // Unused so far: for screens whose parts change places.
  swapChildren(a: UIObject, b: UIObject): void {
    const at = this.getChildIndex(a);
    const bt = this.getChildIndex(b);
    if (at < 0 || bt < 0) return;
    this.setChildIndex(at < bt ? b : a, Math.min(at, bt));
    this.setChildIndex(at < bt ? a : b, Math.max(at, bt));
  }
}
