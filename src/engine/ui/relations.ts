// Sides and lengths that follow another object, the parent above all, when it is resized or moved.

import type { RelationKind } from './format';
import { withoutGears } from './gears';
import { SIZE_CHANGED, type UIObject, XY_CHANGED } from './uiObject';

/** How a side of the owner follows a line of its target. */
interface Rule {
  vertical: boolean;
  /** How far into the target the line lies: its near edge, middle or far edge; null: the length follows the length. */
  line: number | null;
  /** The owner moves with the line … */
  move: number;
  /** … or gets longer (shorter) with it. */
  stretch: number;
}

const ANCHORS: Record<string, number> = { left: 0, top: 0, center: 0.5, middle: 0.5, right: 1, bottom: 1 };
const VERTICAL = /^(top|middle|bottom|height)/;

function parseRule(kind: RelationKind): Rule {
  const [own, other] = kind.split('-');
  const vertical = VERTICAL.test(own);
  if (!other) return { vertical, line: null, move: 0, stretch: 1 };
  const line = ANCHORS[other];
  if (own === 'leftext' || own === 'topext') return { vertical, line, move: 1, stretch: -1 };
  if (own.endsWith('ext')) return { vertical, line, move: 0, stretch: 1 };
  return { vertical, line, move: 1, stretch: 0 };
}

const rules = new Map<RelationKind, Rule>();
function getRule(kind: RelationKind): Rule {
  let found = rules.get(kind);
  if (!found) rules.set(kind, (found = parseRule(kind)));
  return found;
}

class Relation {
  constructor(
    private readonly _set: RelationSet,
    readonly target: UIObject,
    readonly kinds: RelationKind[],
  ) {}

  onSize(event: { data: { dWidth: number; dHeight: number } | null }): void {
    const { dWidth, dHeight } = event.data!;
    const { target } = this;
    // An anchored sibling grows around its anchor.
    const anchored = target.pivotAsAnchor && target !== this._set.owner.parent;
    const [px, py] = anchored ? [target.pivotX, target.pivotY] : [0, 0];
    this._set.applyOffset(this, ({ line, vertical }) => {
      if (line === null) return vertical ? dHeight : dWidth;
      return vertical ? (line - py) * dHeight : (line - px) * dWidth;
    });
  }

  onMoved(event: { data: { dx: number; dy: number } | null }): void {
    const { dx, dy } = event.data!;
    this._set.applyOffset(this, ({ line, vertical }) => (line === null ? 0 : vertical ? dy : dx));
  }
}

export class RelationSet {
  private _list: Relation[] = [];
  /** The object whose change the owner is following at this moment. */
  private _leader: UIObject | null = null;

  constructor(readonly owner: UIObject) {}

  add(target: UIObject, kinds: RelationKind[]): void {
    const relation = new Relation(this, target, kinds);
    this._list.push(relation);
    target.on(SIZE_CHANGED, relation.onSize, relation);
    if (target !== this.owner.parent) target.on(XY_CHANGED, relation.onMoved, relation);
  }

  /** Edges that are held to the far side or the middle stay there when the owner itself grows. */
  ownSizeChanged(dWidth: number, dHeight: number): void {
    if (this._leader) return;
    const { owner } = this;
    const held = (pattern: RegExp) =>
      this._list.some((each) => each.kinds.some((kind) => pattern.test(kind)));
    const back = (far: RegExp, middle: RegExp, pivot: number): number => {
      const share = held(far) ? 1 : held(middle) ? 0.5 : 0;
      return share === 0 ? 0 : share - (owner.pivotAsAnchor ? pivot : 0);
    };
    const dx = -dWidth * back(/^right-/, /^center-/, owner.pivotX);
    const dy = -dHeight * back(/^bottom-/, /^middle-/, owner.pivotY);
    if (dx !== 0 || dy !== 0) owner.setXY(owner.x + dx, owner.y + dy);
  }

  applyOffset(relation: Relation, by: (rule: Rule) => number): void {
    const { owner } = this;
    // Two objects that follow each other: the one that was moved by code leads.
    if (this._leader || relation.target.isFollowing(owner)) return;
    let { xMin: left, yMin: top, width, height } = owner;
    for (const kind of relation.kinds) {
      const each = getRule(kind);
      const way = by(each);
      if (each.vertical) {
        top += way * each.move;
        height += way * each.stretch;
      } else {
        left += way * each.move;
        width += way * each.stretch;
      }
    }
    const { x, y, width: oldWidth, height: oldHeight } = owner;
    this._leader = relation.target;
    withoutGears(owner, () => {
      owner.setSize(width, height);
      owner.setEdges(left, top);
    });
    this._leader = null;
    const [dx, dy] = [owner.x - x, owner.y - y];
    if (owner.hasGears) {
      owner.gears.shift('xy', dx, dy);
      owner.gears.shift('size', owner.width - oldWidth, owner.height - oldHeight);
    }
    for (const transition of owner.parent?.transitions ?? []) transition.shift(owner, dx, dy);
  }

  hasLeader(object: UIObject): boolean {
    return this._leader === object;
  }

  dispose(): void {
    for (const relation of this._list) {
      relation.target.off(SIZE_CHANGED, relation.onSize, relation);
      relation.target.off(XY_CHANGED, relation.onMoved, relation);
    }
    this._list = [];
  }
}
