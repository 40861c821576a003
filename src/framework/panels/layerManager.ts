import { Node } from '../../engine/display/node';
import type { ShapeNode } from '../../engine/display/shapeNode';
import { Stage } from '../../engine/display/stage';

/** Minimum aspect ratio of phones that have round corners. */
const TALL_RATIO = 1.78;
const ROUND_CORNER_PX = 12;
/** Distance by which backdrops extend beyond the stage, because layers and panels may be offset. */
const BACKDROP_MARGIN = { x: 100, y: 400 };

/** Layers of the screen, from the battle at the back to the tutorial at the front, and their logical size. */
export class LayerManager {
  static readonly instance = new LayerManager();
  /** Design size. */
  originWidth = 640;
  originHeight = 1136;
  stage: Stage = new Stage();
  private readonly _layers = new Map<string, Node>();

  /** Creates the layers. The ratios are unused, because the stage already limits its aspect ratio. */
  initLayerManager(names: string[], _minAspectRatio: number, _maxAspectRatio: number): void {
    for (const name of names) {
      if (this._layers.has(name)) continue;
      const layer = this.stage.addChild(new Node());
      layer.name = name;
      this._layers.set(name, layer);
    }
  }

  get2dLayerByType(name: string): Node {
    const layer = this._layers.get(name);
    if (!layer) throw new Error(`there is no layer "${name}"`);
    return layer;
  }

  get logicWidth(): number {
    return this.stage.width || this.originWidth;
  }
  get logicHeight(): number {
    return this.stage.height || this.originHeight;
  }
  /** Free space above the screens for round corners. Notches are outside the stage. */
  get topInset(): number {
    return this.logicHeight / this.logicWidth >= TALL_RATIO ? ROUND_CORNER_PX : 0;
  }
  /** Draws a rectangle that covers the whole stage from any layer. */
  drawBackdrop(shape: ShapeNode, color: string): void {
    const { x, y } = BACKDROP_MARGIN;
    shape.clear().drawRect(-x, -y, this.logicWidth + 2 * x, this.logicHeight + 2 * y, { color });
  }

  // All below is unused so far, meant for screens that draw outside the logical area.
  /** The stage shows exactly the logical area, without borders. */
  get stageLogicWidth(): number {
    return this.logicWidth;
  }
  /** Width of the border at the left. */
  get stageLeftBoder(): number {
    return 0;
  }
}
