import type { AppEvent, EventArguments } from '../../base/events';
import type { BlendMode, Rect, XYLike } from '../display/node';
import type { NodeEvents } from '../display/nodeEvents';
import { PointerType } from '../display/pointer';
import { ConstraintSet } from './constraints';
import { Drag } from './drag';
import type { ChildData, StateBinding } from './format';
import { StateBindings } from './stateBindings';
import type { StateController } from './stateController';
import { UIBox } from './uiBox';
import type { UIComponent } from './uiComponent';
import type { UIGroup } from './uiGroup';

type NodeEventHandler<K extends keyof NodeEvents> = (event: AppEvent<NodeEvents[K]>) => void;

export const XY_CHANGED = 'handleXYChanged';
export const SIZE_CHANGED = 'handleSizeChanged';

/**
 * Base class of all UI objects. Handles appearance and touch, and notifies state bindings, constraints, group and parent
 * of changes.
 */
export class UIObject extends UIBox {
  name = '';
  parent: UIComponent | null = null;
  /** Free for use by the application. */
  data: unknown = null;
  /** "ui://" URL of the component from which the object was built. Empty for all other objects. */
  resourceURL = '';
  group: UIGroup | null = null;
  isDisposed = false;
  /** Set by code. */
  private _visible = true;
  /** Set by the controllers of the parent. */
  private _visibleInState = true;
  private _touchable = true;
  private _grayed = false;
  /** Change the properties with the state of a controller. Properties that code sets are stored there, too. */
  private _stateBindings: StateBindings | null = null;
  private _constraints: ConstraintSet | null = null;
  private _drag: Drag | null = null;

  protected onMoved(dx: number, dy: number): void {
    this._stateBindings?.storeValue('xy');
    if (this.node.has(XY_CHANGED)) this.node.fire(XY_CHANGED, { dx, dy });
    this.group?.onMemberMoved();
    this.parent?.onChildBoundsChanged(this);
  }

  protected onResized(dWidth: number, dHeight: number): void {
    this._stateBindings?.storeValue('size');
    this.fireSizeChanged(dWidth, dHeight);
    this.group?.onMemberChanged();
    this.parent?.onChildBoundsChanged(this);
  }

  private fireSizeChanged(dWidth: number, dHeight: number): void {
    this._constraints?.onOwnerResized(dWidth, dHeight);
    if (this.node.has(SIZE_CHANGED)) this.node.fire(SIZE_CHANGED, { dWidth, dHeight });
  }

  /** Notifies constraints of the real size of an auto-sized text, because the size in the package is an estimate. */
  applyMeasuredSize(packageSize: [number, number]): void {
    const [dWidth, dHeight] = [this.width - packageSize[0], this.height - packageSize[1]];
    if (dWidth !== 0 || dHeight !== 0) this.fireSizeChanged(dWidth, dHeight);
  }

  get scaleX(): number {
    return this.node.scaleX;
  }
  set scaleX(value: number) {
    this.setScale(value, this.scaleY);
  }
  get scaleY(): number {
    return this.node.scaleY;
  }
  set scaleY(value: number) {
    this.setScale(this.scaleX, value);
  }
  setScale(x: number, y: number): void {
    this.node.scaleX = x;
    this.node.scaleY = y;
    this._stateBindings?.storeValue('appearance');
  }

  get rotation(): number {
    return this.node.rotation;
  }
  set rotation(value: number) {
    this.node.rotation = value;
    this._stateBindings?.storeValue('appearance');
  }

  get alpha(): number {
    return this.node.alpha;
  }
  set alpha(value: number) {
    this.node.alpha = value;
    this._stateBindings?.storeValue('appearance');
  }

  get visible(): boolean {
    return this._visible;
  }
  set visible(value: boolean) {
    if (value === this._visible) return;
    this._visible = value;
    this.updateVisible();
  }
  /** False while the selected state of a controller hides the object. `visible` is set by code. */
  get visibleInState(): boolean {
    return this._visibleInState;
  }
  set visibleInState(value: boolean) {
    if (value === this._visibleInState) return;
    this._visibleInState = value;
    this.updateVisible();
  }
  /** True if neither code, a controller nor a group hides the object. */
  get isEffectivelyVisible(): boolean {
    return this._visible && this._visibleInState && (!this.group || this.group.isEffectivelyVisible);
  }
  updateVisible(): void {
    this.node.visible = this.isEffectivelyVisible;
    this.group?.onMemberChanged();
    this.parent?.onChildBoundsChanged(this);
  }

  get touchable(): boolean {
    return this._touchable;
  }
  set touchable(value: boolean) {
    if (value === this._touchable) return;
    this._touchable = value;
    this._stateBindings?.storeValue('touchable');
    this.applyTouchable(value);
  }
  /** Overridden by images, clips and plain texts, which never receive touches. */
  protected applyTouchable(value: boolean): void {
    this.node.touchEnabled = value;
    this.node.touchChildren = value;
  }

  get grayed(): boolean {
    return this._grayed;
  }
  set grayed(value: boolean) {
    if (value === this._grayed) return;
    this._grayed = value;
    this.handleGrayedChanged();
    this._stateBindings?.storeValue('appearance');
  }
  protected handleGrayedChanged(): void {
    this.node.grayed = this._grayed;
  }

  get enabled(): boolean {
    return !this._grayed && this._touchable;
  }
  set enabled(value: boolean) {
    this.grayed = !value;
    this.touchable = value;
    // Also for images and texts, on which `touchable` has no effect.
    this.node.touchEnabled = value;
    this.node.touchChildren = value;
  }

  get blendMode(): BlendMode {
    return this.node.blendMode;
  }
  set blendMode(value: BlendMode) {
    this.node.blendMode = value;
  }

  get isOnStage(): boolean {
    return this.node.stage !== null;
  }

  /** All objects have text, icon and colour, so that code and state bindings needn't check the type. */
  get text(): string | null {
    return null;
  }
  set text(_value: string | null) {}
  get icon(): string | null {
    return null;
  }
  set icon(_value: string | null) {}
  get color(): string {
    return '#ffffff';
  }
  set color(_value: string) {}

  get stateBindings(): StateBindings {
    this._stateBindings ??= new StateBindings(this);
    return this._stateBindings;
  }
  get hasStateBindings(): boolean {
    return this._stateBindings !== null;
  }
  /** Called when code has changed a property, because controllers of the parent may change it, too. */
  protected storeInState(prop: StateBinding['prop']): void {
    this._stateBindings?.storeValue(prop);
  }
  get constraints(): ConstraintSet {
    this._constraints ??= new ConstraintSet(this);
    return this._constraints;
  }
  /** True while the object is being changed because it follows `object`. */
  isApplyingChangeOf(object: UIObject): boolean {
    return this._constraints?.isApplyingChangeOf(object) ?? false;
  }

  /** Moves the object with the pointer until the release or `stopDrag`. */
  startDrag(bounds: Rect | null = null): void {
    this.stopDrag();
    const { stage } = this.node;
    if (stage) this._drag = new Drag(this, stage, bounds);
  }
  stopDrag(): void {
    this._drag?.end();
    this._drag = null;
  }

  localToGlobal(x = 0, y = 0): XYLike {
    return this.node.localToGlobalEx(x, y);
  }
  globalToLocal(x: number, y: number): XYLike {
    return this.node.globalToLocalEx(x, y);
  }

  removeFromParent(): void {
    this.parent?.removeChild(this);
  }

  on<K extends keyof NodeEvents>(type: K, handler: NodeEventHandler<K>, thisArg: unknown = null): void {
    this.node.on(type, handler, thisArg);
  }
  once<K extends keyof NodeEvents>(type: K, handler: NodeEventHandler<K>, thisArg: unknown = null): void {
    this.node.once(type, handler, thisArg);
  }
  off<K extends keyof NodeEvents>(type: K, handler: NodeEventHandler<K>, thisArg: unknown = null): void {
    this.node.off(type, handler, thisArg);
  }
  has(type: keyof NodeEvents): boolean {
    return this.node.has(type);
  }
  fire<K extends keyof NodeEvents>(type: K, ...data: EventArguments<NodeEvents[K]>): void {
    this.node.fire(type, ...data);
  }
  onClick(handler: NodeEventHandler<'click'>, thisArg: unknown = null): void {
    this.node.on(PointerType.CLICK, handler, thisArg);
  }
  offClick(handler: NodeEventHandler<'click'>, thisArg: unknown = null): void {
    this.node.off(PointerType.CLICK, handler, thisArg);
  }

  dispose(): void {
    if (this.isDisposed) return;
    this.isDisposed = true;
    this.stopDrag();
    this.removeFromParent();
    this._constraints?.dispose();
    this._stateBindings?.dispose();
    this.node.destroy();
  }

  /** Applies the package data. Siblings may not exist yet. */
  setup(data: ChildData): void {
    this.name = data.name;
    if (data.pivot) this.setPivot(data.pivot[0], data.pivot[1], data.anchor ?? false);
    if (data.size) this.setSize(data.size[0], data.size[1]);
    if (data.position) this.setXY(data.position[0], data.position[1]);
    if (data.scale) this.setScale(data.scale[0], data.scale[1]);
    if (data.rotation) this.rotation = data.rotation;
    if (data.alpha !== undefined) this.alpha = data.alpha;
    if (data.visible === false) this.visible = false;
    if (data.touchable === false) this.touchable = false;
    if (data.grayed) this.grayed = true;
    if (data.blend) this.blendMode = data.blend;
    if (data.data !== undefined) this.data = data.data;
  }

  /** Applies package data that needs siblings or controllers. */
  setupAfterSiblings(_data: ChildData): void {}

  /** Called when a controller of the parent has changed its state, after the state bindings were applied. */
  onParentStateChanged(_controller: StateController): void {}

  // All below is unused so far, meant for screens that order their children by number, or check for drags.
  /** Hint to draw the children in few batches. Has no effect, because the renderer batches automatically. */
  enableFlatRender = false;

  get sortingOrder(): number {
    return this.node.zIndex;
  }
  set sortingOrder(value: number) {
    this.node.zIndex = value;
  }
  get isDragged(): boolean {
    return this._drag !== null;
  }
}
