// The layers of the screen, from the battle at the bottom to the guide at the top, and the logical size of all.

import { Node } from '../../engine/display/node';
import { Stage } from '../../engine/display/stage';

/** Tall phones have round corners. */
const TALL_RATIO = 1.78;
const TALL_SPACE = 12;

export class LayerManager {
  static readonly instance = new LayerManager();
  /** The design size. */
  originWidth = 640;
  originHeight = 1136;
  stage: Stage = new Stage();
  private readonly _layers = new Map<string, Node>();

  /** Height to width stays between the two bounds; the stage was started with the same. */
  initLayerManager(names: string[], _minRatio: number, _maxRatio: number): void {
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
  /** Kept free above the screens; notches lie outside of the stage. */
  get topSpace(): number {
    return this.logicHeight / this.logicWidth >= TALL_RATIO ? TALL_SPACE : 0;
  }

  // Unused so far: for screens that ask what lies beside them.
  /** The stage shows exactly the logical area: nothing lies beside it. */
  get stageLogicWidth(): number {
    return this.logicWidth;
  }
  get stageLeftBoder(): number {
    return 0;
  }
}
