import type { GroupChild } from './format';
import { UIObject } from './uiObject';

/** Children that are shown, moved and lined up together. It draws nothing itself. */
export class UIGroup extends UIObject {
  readonly members: UIObject[] = [];
  private _layout: GroupChild['layout'] = 'none';
  private _gap = 0;
  private _skipHidden = true;
  private _working = false;

  override setup(data: GroupChild): void {
    this._layout = data.layout ?? 'none';
    this._gap = data.gap ?? 0;
    this._skipHidden = data.skipHidden ?? true;
    super.setup(data);
    this.node.touchEnabled = false;
  }

  /** Called when all members are known: from then on they follow. */
  gather(members: UIObject[]): void {
    this.members.push(...members);
    for (const member of members) member.group = this;
    if (this.width === 0 && this.height === 0) this.measure();
    this.arrange();
    this.updateVisible();
  }

  override setXY(x: number, y: number): void {
    const dx = x - this.x;
    const dy = y - this.y;
    super.setXY(x, y);
    if (this._working || (dx === 0 && dy === 0)) return;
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
  memberChanged(_member: UIObject): void {
    if (!this._working && this._layout !== 'none') this.arrange();
  }

  arrange(): void {
    if (this._layout === 'none' || this._working) return;
    this._working = true;
    const row = this._layout === 'row';
    let at = row ? this.x : this.y;
    for (const member of this.members) {
      if (this._skipHidden && !(member.visible && member.pageVisible)) continue;
      if (row) member.x = at;
      else member.y = at;
      at += (row ? member.width : member.height) + this._gap;
    }
    this._working = false;
    this.measure();
  }

  private measure(): void {
    const shown = this.members.filter((member) => member.visible && member.pageVisible);
    if (shown.length === 0) return;
    const left = Math.min(...shown.map((m) => m.x));
    const top = Math.min(...shown.map((m) => m.y));
    this._working = true;
    super.setXY(left, top);
    this.setSize(
      Math.max(...shown.map((m) => m.x + m.width)) - left,
      Math.max(...shown.map((m) => m.y + m.height)) - top,
    );
    this._working = false;
  }
}
