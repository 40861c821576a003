import { EDGE_FRACTION, type EdgeName } from '../display/edges';
import type { NodeEvents } from '../display/nodeEvents';
import type { ConstraintKind } from './format';
import { withoutStateBindings } from './stateBindings';
import { SIZE_CHANGED, type UIObject, XY_CHANGED } from './uiObject';

/** A parsed `ConstraintKind`. Edges are fractions of a length: 0 is the start, 0.5 the centre, 1 the end. */
interface Rule {
  vertical: boolean;
  /** True for "width" and "height", which follow the target's length instead of an edge. */
  followsLength: boolean;
  /** Followed edge of the target. */
  targetEdge: number;
  /** Edge of the owner that stays in place when code resizes it. */
  fixedEdge: number;
  /** 1 if the owner moves with the followed edge. */
  move: number;
  /** 1 if the owner's length grows with the followed value, -1 if it shrinks. */
  stretch: number;
}

const VERTICAL = /^(top|middle|bottom|height)/;

function parseRule(kind: ConstraintKind): Rule {
  const [ownEdge, targetEdge] = kind.split('-');
  const rule = {
    vertical: VERTICAL.test(ownEdge),
    followsLength: !targetEdge,
    targetEdge: EDGE_FRACTION[targetEdge as EdgeName] ?? 0,
    fixedEdge: 0,
  };
  // "width" and "rightEdge-right" resize the owner at its end.
  if (rule.followsLength || ownEdge === 'rightEdge' || ownEdge === 'bottomEdge')
    return { ...rule, move: 0, stretch: 1 };
  // "leftEdge-right" moves only the left edge: if it moves to the right, the owner shrinks.
  if (ownEdge === 'leftEdge' || ownEdge === 'topEdge') return { ...rule, move: 1, stretch: -1 };
  // "right-center" moves the whole owner.
  return { ...rule, fixedEdge: EDGE_FRACTION[ownEdge as EdgeName], move: 1, stretch: 0 };
}

const rules = new Map<ConstraintKind, Rule>();
function getRule(kind: ConstraintKind): Rule {
  let rule = rules.get(kind);
  if (!rule) {
    rule = parseRule(kind);
    rules.set(kind, rule);
  }
  return rule;
}

/** Returns the bounds that an object gets when its rules are applied. `getOffset` is explained at `applyOffset`. */
function computeBounds(owner: UIObject, kinds: ConstraintKind[], getOffset: (rule: Rule) => number) {
  let { xMin: left, yMin: top, width, height } = owner;
  for (const kind of kinds) {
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
  return { left, top, width, height };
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
    const [anchorX, anchorY] = hasAnchor ? [target.pivotX, target.pivotY] : [0, 0];
    this._constraintSet.applyOffset(this, ({ vertical, followsLength, targetEdge }) => {
      const growth = vertical ? dHeight : dWidth;
      return followsLength ? growth : (targetEdge - (vertical ? anchorY : anchorX)) * growth;
    });
  }

  onMoved({ data: { dx, dy } }: { data: NodeEvents['handleXYChanged'] }): void {
    this._constraintSet.applyOffset(this, ({ vertical, followsLength }) => {
      if (followsLength) return 0;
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
  /** The target whose change is being applied to the owner. Null at all other times. */
  private _changingTarget: UIObject | null = null;

  constructor(readonly owner: UIObject) {}

  add(target: UIObject, kinds: ConstraintKind[]): void {
    const constraint = new Constraint(this, target, kinds);
    this._constraints.push(constraint);
    target.on(SIZE_CHANGED, constraint.onSizeChanged, constraint);
    if (target !== this.owner.parent) target.on(XY_CHANGED, constraint.onMoved, constraint);
  }

  /** Keeps the right edge, bottom edge or centre in place when the owner is resized, if they follow a target. */
  onOwnerResized(dWidth: number, dHeight: number): void {
    // The new size comes from a target, together with the new position.
    if (this._changingTarget) return;
    const { owner } = this;
    const [anchorX, anchorY] = owner.pivotAsAnchor ? [owner.pivotX, owner.pivotY] : [0, 0];
    const fixedX = this.getFixedEdge(/* vertical */ false);
    const fixedY = this.getFixedEdge(/* vertical */ true);
    const dx = fixedX > 0 ? (anchorX - fixedX) * dWidth : 0;
    const dy = fixedY > 0 ? (anchorY - fixedY) * dHeight : 0;
    if (dx !== 0 || dy !== 0) owner.setXY(owner.x + dx, owner.y + dy);
  }

  /** Returns the `fixedEdge` of the owner's rules on one axis. The end (1) takes precedence over the centre (0.5). */
  private getFixedEdge(vertical: boolean): number {
    let fixedEdge = 0;
    for (const { kinds } of this._constraints) {
      for (const kind of kinds) {
        const rule = getRule(kind);
        if (rule.vertical === vertical) fixedEdge = Math.max(fixedEdge, rule.fixedEdge);
      }
    }
    return fixedEdge;
  }

  /** Moves and resizes the owner. `getOffset` returns by how much the edge or length that a rule follows has changed. */
  applyOffset({ target, kinds }: Constraint, getOffset: (rule: Rule) => number): void {
    const { owner } = this;
    // The owner is being changed already, and objects that follow it have changed the target.
    if (this._changingTarget) return;
    // Owner and target follow each other. Code has changed the owner, which doesn't follow back.
    if (target.isApplyingChangeOf(owner)) return;
    const { x, y, width, height } = owner;
    const newBounds = computeBounds(owner, kinds, getOffset);
    this._changingTarget = target;
    withoutStateBindings(owner, () => {
      owner.setSize(newBounds.width, newBounds.height);
      owner.setTopLeft(newBounds.left, newBounds.top);
    });
    this._changingTarget = null;
    // Also applies the change to what other states and transitions will set.
    const [dx, dy] = [owner.x - x, owner.y - y];
    if (owner.hasStateBindings) {
      owner.stateBindings.offsetValues('xy', dx, dy);
      owner.stateBindings.offsetValues('size', owner.width - width, owner.height - height);
    }
    for (const transition of owner.parent?.transitions ?? []) transition.offsetValues(owner, dx, dy);
  }

  isApplyingChangeOf(object: UIObject): boolean {
    return this._changingTarget === object;
  }

  dispose(): void {
    for (const constraint of this._constraints) {
      constraint.target.off(SIZE_CHANGED, constraint.onSizeChanged, constraint);
      constraint.target.off(XY_CHANGED, constraint.onMoved, constraint);
    }
    this._constraints = [];
  }
}
