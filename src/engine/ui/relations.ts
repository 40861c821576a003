// Sides and lengths that follow another object, the parent above all, when it is resized or moved.

import type { RelationKind } from './format';
import { SIZE_CHANGED, type UIObject, XY_CHANGED } from './uiObject';

interface Relation {
  target: UIObject;
  kinds: RelationKind[];
}

/** How far into the target the followed line lies: its near edge, middle or far edge. */
const LINE: Record<string, number> = { left: 0, top: 0, center: 0.5, middle: 0.5, right: 1, bottom: 1 };
const VERTICAL = /^(top|middle|bottom|height)/;

export class RelationSet {
  private _list: Relation[] = [];
  private _working = false;

  constructor(private readonly _owner: UIObject) {}

  add(target: UIObject, kinds: RelationKind[]): void {
    this._list.push({ target, kinds });
    target.on(SIZE_CHANGED, this.onTargetSize, this);
    if (target !== this._owner.parent) target.on(XY_CHANGED, this.onTargetMoved, this);
  }

  /** Edges that are held to the far side or the middle stay there when the owner itself grows. */
  ownSizeChanged(dWidth: number, dHeight: number): void {
    if (this._working) return;
    const owner = this._owner;
    const held = (kinds: string[]) => this._list.some((r) => r.kinds.some((kind) => kinds.includes(kind)));
    let dx = 0;
    let dy = 0;
    if (held(['right-left', 'right-center', 'right-right'])) dx = -dWidth;
    else if (held(['center-center'])) dx = -dWidth / 2;
    if (held(['bottom-top', 'bottom-middle', 'bottom-bottom'])) dy = -dHeight;
    else if (held(['middle-middle'])) dy = -dHeight / 2;
    if (owner.pivotAsAnchor) {
      dx += dWidth * owner.pivotX * (dx === 0 ? 0 : 1);
      dy += dHeight * owner.pivotY * (dy === 0 ? 0 : 1);
    }
    if (dx !== 0 || dy !== 0) owner.setXY(owner.x + dx, owner.y + dy);
  }

  dispose(): void {
    for (const { target } of this._list) {
      target.off(SIZE_CHANGED, this.onTargetSize, this);
      target.off(XY_CHANGED, this.onTargetMoved, this);
    }
    this._list = [];
  }

  private onTargetSize(event: { target: unknown; data: { dWidth: number; dHeight: number } | null }): void {
    const { dWidth, dHeight } = event.data!;
    this.follow(event.target, (share, vertical) => share * (vertical ? dHeight : dWidth), dWidth, dHeight);
  }

  private onTargetMoved(event: { target: unknown; data: { dx: number; dy: number } | null }): void {
    const { dx, dy } = event.data!;
    this.follow(event.target, (_share, vertical) => (vertical ? dy : dx), 0, 0);
  }

  private follow(
    node: unknown,
    shift: (share: number, vertical: boolean) => number,
    dWidth: number,
    dHeight: number,
  ): void {
    const owner = this._owner;
    let { x, y, width, height } = owner;
    for (const { target, kinds } of this._list) {
      if (target.node !== node) continue;
      for (const kind of kinds) {
        if (kind === 'width') width += dWidth;
        else if (kind === 'height') height += dHeight;
        else {
          const [own, other] = kind.split('-');
          const vertical = VERTICAL.test(own);
          const by = shift(LINE[other], vertical);
          const near = own === 'leftext' || own === 'topext';
          const stretch = near ? -by : own.endsWith('ext') ? by : 0;
          const move = own.endsWith('ext') && !near ? 0 : by;
          if (vertical) {
            y += move;
            height += stretch;
          } else {
            x += move;
            width += stretch;
          }
        }
      }
    }
    this._working = true;
    owner.setSize(width, height);
    owner.setXY(x, y);
    this._working = false;
  }
}
