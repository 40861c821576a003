import { Node } from '../display/node';
import { PointerType } from '../display/pointer';
import type { ChildData, ComponentItem, ScrollData, Vec2 } from './format';
import { ScrollPane } from './scrollPane';
import type { StateController } from './stateController';
import type { Transition } from './transition';
import { UIObject } from './uiObject';

/** An object with children, controllers and transitions, built from a component of a package. */
export class UIComponent extends UIObject {
  /** Contains the children. A scroll pane moves it. */
  readonly container: Node;
  controllers: StateController[] = [];
  transitions: Transition[] = [];
  scrollPane: ScrollPane | null = null;
  /** True while the component is being built from package data. */
  isUnderConstruction = false;
  /** True while the component is being disposed, when changes of its children are ignored. */
  protected isDisposing = false;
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

  /** True if touches between the children hit the component. Otherwise, they reach what is below. */
  get blocksTouches(): boolean {
    return !this.node.touchThrough;
  }
  set blocksTouches(value: boolean) {
    this.node.touchThrough = !value;
  }

  addChild<T extends UIObject>(child: T): T {
    return this.addChildAt(child, this._children.length);
  }

  addChildAt<T extends UIObject>(child: T, index: number): T {
    child.parent?.detach(child);
    // After `detach`, because the child may have been in this list.
    const insertIndex = Math.max(0, Math.min(index, this._children.length));
    this._children.splice(insertIndex, 0, child);
    child.parent = this;
    this.container.addChildAt(child.node, insertIndex);
    this.onChildBoundsChanged(child);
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

  /** Removes the children with the indexes `from` to `to`, both inclusive. -1: up to the last one. */
  removeChildren(from = 0, to = -1, dispose = false): void {
    const end = to < 0 ? this._children.length : to + 1;
    for (const child of this._children.slice(from, end)) this.removeChild(child, dispose);
  }

  getChild(name: string): UIObject | null {
    return this._children.find((child) => child.name === name) ?? null;
  }
  /** Finds a child, "title", or a nested child, "head.title". */
  getChildByPath(path: string): UIObject | null {
    let object: UIObject | null = this;
    for (const name of path.split('.')) object = object instanceof UIComponent ? object.getChild(name) : null;
    return object;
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
    this.onChildBoundsChanged(child);
  }

  getController(name: string): StateController | null {
    return this.controllers.find((controller) => controller.name === name) ?? null;
  }
  getTransition(name: string): Transition | null {
    return this.transitions.find((transition) => transition.name === name) ?? null;
  }

  /** Text and icon of a component are those of its children "title" and "icon". */
  override get text(): string | null {
    return this.getChild('title')?.text ?? null;
  }
  override set text(value: string | null) {
    const child = this.getChild('title');
    if (child) child.text = value;
    this.storeInState('text');
  }
  override get icon(): string | null {
    return this.getChild('icon')?.icon ?? null;
  }
  override set icon(value: string | null) {
    const child = this.getChild('icon');
    if (child) child.icon = value;
    this.storeInState('icon');
  }

  override setupAfterSiblings(data: ChildData): void {
    if (data.type !== 'component') return;
    for (const [name, state] of Object.entries(data.states ?? {})) {
      const controller = this.getController(name);
      if (controller) controller.selectedIndex = state;
    }
    for (const [path, text] of Object.entries(data.texts ?? {})) {
      const child = this.getChildByPath(path);
      if (child) child.text = text;
    }
    if (data.title !== undefined) this.text = data.title;
    if (data.icon !== undefined) this.icon = data.icon;
  }

  applyController(controller: StateController, isInitial = false): void {
    for (const child of [...this._children]) {
      if (child.hasStateBindings) child.stateBindings.apply(controller, isInitial);
      child.onParentStateChanged(controller);
    }
  }

  /** Hook for generated classes, called with the package data. Children, controllers and transitions exist. */
  constructFromXML(_data: ComponentItem): void {}
  /** Hook for components with logic. Called last. */
  onConstruct(): void {}

  /** Hook for buttons, progress bars and similar. Reads their own part of the package data. */
  setupControl(_item: ComponentItem): void {}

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

  /** Clips the content to the area of the component. */
  clip(): void {
    this.container.scrollRect = { x: 0, y: 0, width: this.width, height: this.height };
  }

  /** Clips the content to the shape of a child. Null removes the mask. */
  setMask(child: UIObject | null): void {
    this.container.maskNode = child?.node ?? null;
  }

  /** Called when a child was moved, resized, shown or hidden. */
  onChildBoundsChanged(_child: UIObject): void {
    if (!this.isDisposing) this.scrollPane?.onContentChanged();
  }

  /** Returns the size of the scrollable content. */
  contentSize(): Vec2 {
    let width = 0;
    let height = 0;
    for (const child of this._children) {
      if (!child.isEffectivelyVisible) continue;
      width = Math.max(width, child.xMin + child.actualWidth);
      height = Math.max(height, child.yMin + child.actualHeight);
    }
    return [width, height];
  }

  /** Returns the closest scroll offset that aligns with the start of a child. */
  nearestSnapOffset(x: number, y: number, vertical: boolean): Vec2 {
    let nearestOffset: Vec2 = [x, y];
    let minDistance = Number.POSITIVE_INFINITY;
    for (const { xMin, yMin } of this._children) {
      const distance = Math.abs(vertical ? yMin - y : xMin - x);
      if (distance >= minDistance) continue;
      minDistance = distance;
      nearestOffset = vertical ? [x, yMin] : [xMin, y];
    }
    return nearestOffset;
  }

  override dispose(): void {
    if (this.isDisposed) return;
    this.isDisposing = true;
    for (const transition of this.transitions) transition.stop(/* complete */ false);
    this.scrollPane?.dispose();
    for (const child of [...this._children]) child.dispose();
    for (const controller of this.controllers) controller.dispose();
    super.dispose();
  }

  protected override handleSizeChanged(): void {
    super.handleSizeChanged();
    if (this.container.scrollRect && !this.scrollPane) this.clip();
    this.scrollPane?.updateViewport();
  }

  /** Simulates a click by the player. */
  fireClick(): void {
    this.node.stage?.pointer.dispatchTo(this.node, PointerType.CLICK);
  }

  protected detach(child: UIObject): void {
    const index = this._children.indexOf(child);
    if (index < 0) return;
    this._children.splice(index, 1);
    child.parent = null;
    this.container.removeChild(child.node);
    this.onChildBoundsChanged(child);
  }

  // All below is unused so far, meant for screens that reorder their children.
  swapChildren(first: UIObject, second: UIObject): void {
    const firstIndex = this.getChildIndex(first);
    const secondIndex = this.getChildIndex(second);
    if (firstIndex < 0 || secondIndex < 0) return;
    if (firstIndex > secondIndex) {
      this.swapChildren(second, first);
      return;
    }
    this.setChildIndex(second, firstIndex);
    this.setChildIndex(first, secondIndex);
  }
}
