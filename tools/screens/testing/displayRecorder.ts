import type { SkeletonNode } from '../../../src/engine/anim/skeletonNode';
import { ImageNode } from '../../../src/engine/display/imageNode';
import type { Node } from '../../../src/engine/display/node';
import { UIComponent } from '../../../src/engine/ui/uiComponent';
import { UIImage } from '../../../src/engine/ui/uiImage';
import { UIObject } from '../../../src/engine/ui/uiObject';
import { BattleSceneUI } from '../../../src/game/battle/uiModel';

/** Samples every second frame of the battle's clock, which is enough for the shortest effects. */
const SAMPLE_TICKS = 2;
const TICK_MS = 1000 / 60;
/** Layers of the battle, from bottom to top. */
const LAYERS = ['ground', 'field', 'above the field', 'screen'];
/** Layers of the field. The middle one has no name, because it contains nearly everything. */
const FIELD_LAYERS = ['below the roles', '', 'above the roles'];

/** Position on the stage, and values that a node inherits from its ancestors. */
type Placement = Record<'x' | 'y' | 'scaleX' | 'scaleY' | 'rotation' | 'alpha', number>;
const STAGE: Placement = { x: 0, y: 0, scaleX: 1, scaleY: 1, rotation: 0, alpha: 1 };
/** Values that aren't printed. */
const DEFAULTS: Record<string, number> = { ...STAGE, x: Number.NaN, y: Number.NaN, white: 0, filled: 1 };
/** Step to which lengths and angles are rounded. The others are rounded to tenths. */
const ROUNDING: Record<string, number> = { x: 10, y: 10, rotation: 15, left: 1, top: 1, height: 1 };

/** All appearances of a kind of object. */
class Summary {
  /** Index of the last sample by node. A node that was missing in between has appeared again. */
  private readonly _lastSamples = new Map<Node, number>();
  private _appearances = 0;
  private _samples = 0;
  private readonly _ranges = new Map<string, [min: number, max: number]>();

  add(node: Node, sample: number, values: Record<string, number>): void {
    if (this._lastSamples.get(node) !== sample - 1) this._appearances++;
    this._lastSamples.set(node, sample);
    this._samples++;
    for (const [name, value] of Object.entries(values)) {
      const step = ROUNDING[name] ?? 0.1;
      // Adding 0 turns -0 into 0.
      const rounded = Number((Math.round(value / step) * step).toFixed(1)) + 0;
      const [min, max] = this._ranges.get(name) ?? [rounded, rounded];
      this._ranges.set(name, [Math.min(min, rounded), Math.max(max, rounded)]);
    }
  }
  toString(): string {
    const ranges = [...this._ranges]
      .filter(([name, range]) => range.some((value) => value !== DEFAULTS[name]))
      .map(([name, [min, max]]) => `${name} ${min}${max === min ? '' : `…${max}`}`);
    const ms = Math.round((this._samples * SAMPLE_TICKS * TICK_MS) / this._appearances / 10) * 10;
    return [`${this._appearances}× for ${ms} ms`, ...ranges].join(', ');
  }
}

/**
 * Summarises what a battle draws, one line per kind of character, effect, number or bar: how often it appears, for how
 * long on average, and the ranges of its positions and other values.
 */
export class DisplayRecorder {
  private readonly _summaries = new Map<string, Summary>();
  private _ticks = 0;

  /** `nameOf` names characters and numbers, and returns undefined for other nodes. */
  constructor(
    private readonly _root: Node,
    private readonly _nameOf: (node: Node) => string | undefined,
  ) {}

  /** Must be called for each frame of the battle's clock. */
  onViewTick(): void {
    if (this._root.destroyed) return;
    const isSampled = this._ticks % SAMPLE_TICKS === 0;
    this._ticks++;
    if (!isSampled) return;
    const root = combine(this._root, STAGE);
    for (const [i, layer] of this._root.children.entries()) {
      const placement = combine(layer, root);
      this.add(`layer "${LAYERS[i]}"`, layer, placement);
      this.visit(layer, placement, LAYERS[i] === 'field' ? '' : LAYERS[i]);
    }
  }

  /**
   * Records a node and its descendants. `place` is added to their names: the layer, or the side of the role's character. It
   * is empty in the middle of the field.
   */
  private visit(node: Node, placement: Placement, place: string): void {
    if (!node.visible || placement.alpha === 0) return;
    const { owner, children } = node;
    const name = this.getName(node);
    if (name) {
      const fullName = place ? `${name} ${place}` : name;
      this.add(fullName, node, { ...placement, white: getWhiteness(node), ...getDetails(node) });
    }
    // Bars on the field have parts. Screens are described elsewhere.
    if (owner instanceof UIComponent && place === 'screen') return;
    const childPlaces = this.getChildPlaces(node, name);
    for (const [i, child] of children.entries())
      this.visit(child, combine(child, placement), childPlaces[i] ?? place);
  }
  /** Returns the places of a node's children. Those without one are at the place of the node. */
  private getChildPlaces(node: Node, name: string | undefined): (string | undefined)[] {
    if (node instanceof BattleSceneUI) return FIELD_LAYERS;
    const characters = node.children.filter((child) => this._nameOf(child));
    if (name || characters.length !== 1) return [];
    // A role has one character, between layers with effects and bars.
    const characterIndex = node.children.indexOf(characters[0]);
    return node.children.map((_child, i) => {
      if (i === characterIndex) return undefined;
      return i < characterIndex ? 'behind the character' : 'in front of the character';
    });
  }
  private getName(node: Node): string | undefined {
    const { owner } = node;
    if (owner instanceof UIComponent) return owner.constructor.name.replace(/^B_/, '');
    return owner instanceof UIObject ? `${owner.parent?.constructor.name}.${owner.name}` : this._nameOf(node);
  }
  private add(name: string, node: Node, values: Record<string, number>): void {
    let summary = this._summaries.get(name);
    if (!summary) {
      summary = new Summary();
      this._summaries.set(name, summary);
    }
    summary.add(node, Math.floor(this._ticks / SAMPLE_TICKS), values);
  }

  toString(): string {
    return [...this._summaries]
      .map(([name, summary]) => `${name}: ${summary}`)
      .sort()
      .join('\n');
  }
}

/** Returns how white a character flashes, from 0 to 1: the alpha of the colour that is mixed into its parts. */
function getWhiteness({ children }: Node): number {
  const [part] = (children[0] as SkeletonNode | undefined)?.view.meshes ?? [];
  const mixedColor = part?.mixedColor ?? 0; // 0xAARRGGBB
  return (mixedColor >>> 24) / 255;
}

/** Returns values that only some kinds have. */
function getDetails({ owner, children }: Node): Record<string, number> {
  if (owner instanceof UIImage) return { filled: owner.fillAmount };
  if (owner instanceof UIComponent) return { height: owner.height };
  const glyphs = children.filter((child) => child instanceof ImageNode);
  if (glyphs.length === 0) return {};
  return { left: Math.min(...glyphs.map(({ x }) => x)), top: Math.min(...glyphs.map(({ y }) => y)) };
}

/** Returns the placement of a node whose parent has the placement `parent`. Ignores shearing. */
function combine(node: Node, parent: Placement): Placement {
  const angle = (parent.rotation * Math.PI) / 180;
  const [x, y] = [node.x * parent.scaleX, node.y * parent.scaleY];
  return {
    x: parent.x + x * Math.cos(angle) - y * Math.sin(angle),
    y: parent.y + x * Math.sin(angle) + y * Math.cos(angle),
    scaleX: parent.scaleX * node.scaleX,
    scaleY: parent.scaleY * node.scaleY,
    rotation: parent.rotation + node.rotation,
    alpha: parent.alpha * node.alpha,
  };
}
