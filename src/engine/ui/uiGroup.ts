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
    // It lies among its members and must not take their touches.
    this.node.touchThrough = true;
    super.setup(data);
  }

  /** Called when all members are known: from then on they follow. */
  gather(members: UIObject[]): void {
    this.members.push(...members);
    for (const member of members) member.group = this;
    if (this.width === 0 && this.height === 0) this.measure();
    this.arrange();
    this.updateVisible();
  }

  protected override moved(dx: number, dy: number): void {
    super.moved(dx, dy);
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
    if (this._layout !== 'none') this.arrange();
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
      at += (row ? member.actualWidth : member.actualHeight) + this._gap;
    }
    this._working = false;
    this.measure();
  }

  /** Takes the size of what is shown; a row or column that changes keeps its beginning. */
  private measure(): void {
    const shown = this.members.filter(isShown);
    if (shown.length === 0) return;
    this._working = true;
    const left = Math.min(...shown.map((member) => member.xMin));
    const top = Math.min(...shown.map((member) => member.yMin));
    this.setXY(left, top);
    this.setSize(
      Math.max(...shown.map((member) => member.xMin + member.actualWidth)) - left,
      Math.max(...shown.map((member) => member.yMin + member.actualHeight)) - top,
    );
    this._working = false;
  }
}

const isShown = (member: UIObject): boolean => member.visible && member.pageVisible;
