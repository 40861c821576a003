import type { NodeEvents } from '../display/nodeEvents';
import type { ConstraintKind } from './format';
import { withoutStateBindings } from './stateBindings';
import { SIZE_CHANGED, type UIObject, XY_CHANGED } from './uiObject';

/** How an edge or length of the owner follows its target. */
interface Rule {
  vertical: boolean;
  /**
   * Followed position within the target: 0 is its start, 0.5 its centre, 1 its end. Null if the rule follows the
   * target's length.
   */
  targetFraction: number | null;
  /** 1 if the owner moves with the followed position. */
  move: number;
  /** 1 if the owner's length grows with the followed value, -1 if it shrinks. */
  stretch: number;
}

const ANCHORS: Record<string, number> = { left: 0, top: 0, center: 0.5, middle: 0.5, right: 1, bottom: 1 };
const VERTICAL = /^(top|middle|bottom|height)/;

function parseRule(kind: ConstraintKind): Rule {
  const [ownEdge, targetEdge] = kind.split('-');
  const vertical = VERTICAL.test(ownEdge);
  if (!targetEdge) return { vertical, targetFraction: null, move: 0, stretch: 1 };
  const targetFraction = ANCHORS[targetEdge];
  // "Edge" moves only this edge, so that the object is extended. At the left and top, its position changes, too.
  if (ownEdge === 'leftEdge' || ownEdge === 'topEdge')
    return { vertical, targetFraction, move: 1, stretch: -1 };
  if (ownEdge.endsWith('Edge')) return { vertical, targetFraction, move: 0, stretch: 1 };
  return { vertical, targetFraction, move: 1, stretch: 0 };
}

const rules = new Map<ConstraintKind, Rule>();
function getRule(kind: ConstraintKind): Rule {
  let rule = rules.get(kind);
  if (!rule) rules.set(kind, (rule = parseRule(kind)));
  return rule;
}

/** Keeps the owner aligned with one target when the target moves or is resized. */
class Constraint {
  constructor(
    private readonly _constraintSet: ConstraintSet,
    readonly target: UIObject,
    readonly kinds: ConstraintKind[],
  ) {}

  onSizeChanged({ data: { dWidth, dHeight } }: { data: NodeEvents['handleSizeChanged'] }): void {
    const { target } = this;
    // Siblings with an anchor grow around it.
    const hasAnchor = target.pivotAsAnchor && target !== this._constraintSet.owner.parent;
    const [pivotX, pivotY] = hasAnchor ? [target.pivotX, target.pivotY] : [0, 0];
    this._constraintSet.applyOffset(this, ({ targetFraction, vertical }) => {
      if (targetFraction === null) return vertical ? dHeight : dWidth;
      return vertical ? (targetFraction - pivotY) * dHeight : (targetFraction - pivotX) * dWidth;
    });
  }

  onMoved({ data: { dx, dy } }: { data: NodeEvents['handleXYChanged'] }): void {
    this._constraintSet.applyOffset(this, ({ targetFraction, vertical }) => {
      if (targetFraction === null) return 0;
      return vertical ? dy : dx;
    });
  }
}

/**
 * Constraints: edges and lengths of an object that follow another object, usually the parent, when it moves or is
 * resized.
 */
export class ConstraintSet {
  private _constraints: Constraint[] = [];
  /** The target whose change the owner is following at the moment. */
  private _followedTarget: UIObject | null = null;

  constructor(readonly owner: UIObject) {}

  add(target: UIObject, kinds: ConstraintKind[]): void {
    const constraint = new Constraint(this, target, kinds);
    this._constraints.push(constraint);
    target.on(SIZE_CHANGED, constraint.onSizeChanged, constraint);
    if (target !== this.owner.parent) target.on(XY_CHANGED, constraint.onMoved, constraint);
  }

  /** Keeps the right edge, bottom edge or centre in place when the owner is resized, if they follow a target. */
  onOwnerResized(dWidth: number, dHeight: number): void {
    if (this._followedTarget) return;
    const { owner } = this;
    const hasKind = (pattern: RegExp) =>
      this._constraints.some((constraint) => constraint.kinds.some((kind) => pattern.test(kind)));
    const growthFraction = (farEdge: RegExp, center: RegExp, pivot: number): number => {
      const anchor = owner.pivotAsAnchor ? pivot : 0;
      if (hasKind(farEdge)) return 1 - anchor;
      return hasKind(center) ? 0.5 - anchor : 0;
    };
    const dx = -dWidth * growthFraction(/^right-/, /^center-/, owner.pivotX);
    const dy = -dHeight * growthFraction(/^bottom-/, /^middle-/, owner.pivotY);
    if (dx !== 0 || dy !== 0) owner.setXY(owner.x + dx, owner.y + dy);
  }

  applyOffset(constraint: Constraint, getOffset: (rule: Rule) => number): void {
    const { owner } = this;
    // If two objects follow each other, the one that code has moved doesn't follow back.
    if (this._followedTarget || constraint.target.isFollowing(owner)) return;
    let { xMin: left, yMin: top, width, height } = owner;
    for (const kind of constraint.kinds) {
      const rule = getRule(kind);
      const offset = getOffset(rule);
      if (rule.vertical) {
        top += offset * rule.move;
        height += offset * rule.stretch;
      } else {
        left += offset * rule.move;
        width += offset * rule.stretch;
      }
    }
    const { x, y, width: oldWidth, height: oldHeight } = owner;
    this._followedTarget = constraint.target;
    withoutStateBindings(owner, () => {
      owner.setSize(width, height);
      owner.setTopLeft(left, top);
    });
    this._followedTarget = null;
    const [dx, dy] = [owner.x - x, owner.y - y];
    if (owner.hasStateBindings) {
      owner.stateBindings.offsetValues('xy', dx, dy);
      owner.stateBindings.offsetValues('size', owner.width - oldWidth, owner.height - oldHeight);
    }
    for (const transition of owner.parent?.transitions ?? []) transition.offsetValues(owner, dx, dy);
  }

  isFollowing(object: UIObject): boolean {
    return this._followedTarget === object;
  }

  dispose(): void {
    for (const constraint of this._constraints) {
      constraint.target.off(SIZE_CHANGED, constraint.onSizeChanged, constraint);
      constraint.target.off(XY_CHANGED, constraint.onMoved, constraint);
    }
    this._constraints = [];
  }
}
