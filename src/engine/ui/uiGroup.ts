import type { UIGroupData } from './format';
import { UIObject } from './uiObject';

/** Siblings that are shown, moved and aligned together. The group itself draws nothing. */
export class UIGroup extends UIObject {
  readonly members: UIObject[] = [];
  private _layout: UIGroupData['layout'] = 'none';
  private _gap = 0;
  private _skipsHidden = true;
  /** True while the group itself moves its members, or is measured. */
  private _isUpdating = false;
  /** True if members were moved or resized since the group was measured. */
  private _needsMeasuring = false;
  /** False if the members alone determine the position. */
  private _hasPosition = false;

  override setup(data: UIGroupData): void {
    this._hasPosition = data.position !== undefined;
    this._layout = data.layout ?? 'none';
    this._gap = data.gap ?? 0;
    this._skipsHidden = data.skipHidden ?? true;
    // The group overlaps its members, and must not receive their touches.
    this.node.touchThrough = true;
    super.setup(data);
  }

  /** Adds the members. Called once, after all of them were created. */
  setMembers(members: UIObject[]): void {
    this.members.push(...members);
    for (const member of members) member.group = this;
    if (this._layout === 'none' || !this._hasPosition) this.measure();
    this.arrange();
    this.updateVisible();
  }

  override get x(): number {
    this.measureIfNeeded();
    return super.x;
  }
  override set x(value: number) {
    super.x = value;
  }
  override get y(): number {
    this.measureIfNeeded();
    return super.y;
  }
  override set y(value: number) {
    super.y = value;
  }
  override setXY(x: number, y: number): void {
    this.measureIfNeeded();
    super.setXY(x, y);
  }

  protected override onMoved(dx: number, dy: number): void {
    super.onMoved(dx, dy);
    if (this._isUpdating) return;
    this._isUpdating = true;
    for (const member of this.members) member.setXY(member.x + dx, member.y + dy);
    this._isUpdating = false;
  }

  override get alpha(): number {
    return super.alpha;
  }
  override set alpha(value: number) {
    super.alpha = value;
    for (const member of this.members) member.alpha = value;
  }

  override updateVisible(): void {
    super.updateVisible();
    for (const member of this.members) member.updateVisible();
  }

  /** Called when a member was resized, shown or hidden. */
  onMemberChanged(): void {
    this._needsMeasuring = true;
    if (this._layout !== 'none') this.arrange();
  }
  onMemberMoved(): void {
    this._needsMeasuring = true;
  }

  /** Without a layout, the members determine the position of the group. */
  private measureIfNeeded(): void {
    if (this._needsMeasuring && !this._isUpdating && this._layout === 'none') this.measure();
  }

  /** Moves the members of a row or column next to each other. */
  private arrange(): void {
    if (this._layout === 'none' || this._isUpdating) return;
    this._isUpdating = true;
    const isRow = this._layout === 'row';
    let offset = isRow ? this.x : this.y;
    for (const member of this.members) {
      if (this._skipsHidden && !isShown(member)) continue;
      if (isRow) member.xMin = offset;
      else member.yMin = offset;
      offset += (isRow ? member.width : member.height) + this._gap;
    }
    this._isUpdating = false;
    this.measure();
  }

  /** Sets position and size of the group to those of its members. */
  private measure(): void {
    const visibleMembers = this._layout === 'none' ? this.members : this.members.filter(isShown);
    if (visibleMembers.length === 0) return;
    this._isUpdating = true;
    const left = Math.min(...visibleMembers.map((member) => member.xMin));
    const top = Math.min(...visibleMembers.map((member) => member.yMin));
    this.setXY(left, top);
    this.setSize(
      Math.max(...visibleMembers.map((member) => member.xMin + member.width)) - left,
      Math.max(...visibleMembers.map((member) => member.yMin + member.height)) - top,
    );
    this._needsMeasuring = false;
    this._isUpdating = false;
  }
}

const isShown = (member: UIObject): boolean => member.visible && member.visibleInState;
