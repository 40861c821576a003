import type { GroupChild } from './format';
import { UIObject } from './uiObject';

/** Children that are shown, moved and lined up together. It draws nothing itself. */
export class UIGroup extends UIObject {
  readonly members: UIObject[] = [];
  private _layout: GroupChild['layout'] = 'none';
  private _gap = 0;
  private _skipHidden = true;
  private _working = false;
  /** A member has moved by itself since the group was measured. */
  private _stale = false;
  private _placed = false;

  override setup(data: GroupChild): void {
    this._placed = data.at !== undefined;
    this._layout = data.layout ?? 'none';
    this._gap = data.gap ?? 0;
    this._skipHidden = data.skipHidden ?? true;
    // It lies among its members and must not take their touches.
    this.node.touchThrough = true;
    super.setup(data);
  }

  /** Called when all members are known: from then on they follow. */
  gather(members: UIObject[]): void {
    this.members.push(...members);
    for (const member of members) member.group = this;
    if (this._layout === 'none' || !this._placed) this.measure();
    this.arrange();
    this.updateVisible();
  }

  override get x(): number {
    this.refresh();
    return super.x;
  }
  override set x(value: number) {
    super.x = value;
  }
  override get y(): number {
    this.refresh();
    return super.y;
  }
  override set y(value: number) {
    super.y = value;
  }
  override setXY(x: number, y: number): void {
    this.refresh();
    super.setXY(x, y);
  }

  protected override onMoved(dx: number, dy: number): void {
    super.onMoved(dx, dy);
    if (this._working) return;
    this._working = true;
    for (const member of this.members) member.setXY(member.x + dx, member.y + dy);
    this._working = false;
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
    for (const member of this.members ?? []) member.updateVisible();
  }

  /** A member was resized, shown or hidden. */
  memberChanged(): void {
    this._stale = true;
    if (this._layout !== 'none') this.arrange();
  }
  memberMoved(): void {
    this._stale = true;
  }

  /** Without a layout the members say where the group is. */
  private refresh(): void {
    if (this._stale && !this._working && this._layout === 'none') this.measure();
  }

  arrange(): void {
    if (this._layout === 'none' || this._working) return;
    this._working = true;
    const row = this._layout === 'row';
    let at = row ? this.x : this.y;
    for (const member of this.members) {
      if (this._skipHidden && !isShown(member)) continue;
      if (row) member.xMin = at;
      else member.yMin = at;
      at += (row ? member.width : member.height) + this._gap;
    }
    this._working = false;
    this.measure();
  }

  private measure(): void {
    const shown = this._layout === 'none' ? this.members : this.members.filter(isShown);
    if (shown.length === 0) return;
    this._working = true;
    const left = Math.min(...shown.map((member) => member.xMin));
    const top = Math.min(...shown.map((member) => member.yMin));
    this.setXY(left, top);
    this.setSize(
      Math.max(...shown.map((member) => member.xMin + member.width)) - left,
      Math.max(...shown.map((member) => member.yMin + member.height)) - top,
    );
    this._stale = false;
    this._working = false;
  }
}

const isShown = (member: UIObject): boolean => member.visible && member.pageVisible;
