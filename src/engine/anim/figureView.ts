// Draws figures through the renderer's own batch: a part of a figure is one element in it, whatever the number of its
// pieces, so figures, bars and numbers that lie between each other still go to the screen together.

import {
  type Batch,
  type Batcher,
  type BLEND_MODES,
  type DefaultBatchableMeshElement,
  ExtensionType,
  type InstructionSet,
  type Matrix,
  type Renderer,
  type Texture,
  ViewContainer,
} from 'pixi.js';

const VERTICES = 4;
const INDICES = 6;
/** Two triangles for each piece; grows with the largest figure. */
let quads = new Uint32Array(0);

function quadIndices(pieces: number): Uint32Array {
  if (quads.length < pieces * INDICES) {
    quads = new Uint32Array(Math.max(32, pieces * 2) * INDICES);
    for (let i = 0, from = 0; i < quads.length; i += INDICES, from += VERTICES)
      quads.set([from, from + 1, from + 2, from, from + 2, from + 3], i);
  }
  return quads;
}

export class FigurePart implements DefaultBatchableMeshElement {
  readonly batcherName = 'default';
  readonly packAsQuad = false;
  readonly topology = 'triangle-list';
  readonly roundPixels = 0;
  readonly attributeOffset: number;
  readonly attributeSize: number;
  readonly indexOffset: number;
  readonly indexSize: number;
  readonly indices: Uint32Array;
  readonly transform: Matrix;
  positions!: Float32Array;
  uvs!: Float32Array;
  alpha = 1;
  /** Blue, green, red from the highest byte: in place of the figure's own tint. */
  tint: number | null = null;
  _textureId = 0;
  _attributeStart = 0;
  _indexStart = 0;
  _batcher: Batcher = null!;
  _batch: Batch = null!;

  constructor(
    private readonly _view: FigureView,
    readonly texture: Texture,
    readonly glow: boolean,
    /** Number of the part of the figure that it belongs to. */
    readonly group: number,
    from: number,
    count: number,
  ) {
    this.transform = _view.groupTransform;
    this.attributeOffset = from * VERTICES;
    this.attributeSize = count * VERTICES;
    this.indexOffset = from * INDICES;
    this.indexSize = count * INDICES;
    this.indices = quadIndices(from + count);
  }

  get blendMode(): BLEND_MODES {
    return this.glow ? 'add' : this._view.groupBlendMode;
  }

  get color(): number {
    const { groupColor, groupAlpha } = this._view;
    return (this.tint ?? groupColor) + (((groupAlpha * this.alpha * 255) | 0) << 24);
  }
}

export class FigureView extends ViewContainer {
  override readonly renderPipeId = 'figure';
  readonly batched = true;
  /** The parts are others than those in the batch. */
  restructured = false;
  private _parts: FigurePart[] = [];

  constructor() {
    super({});
    this.allowChildren = true;
  }

  get parts(): readonly FigurePart[] {
    return this._parts;
  }
  set parts(parts: FigurePart[]) {
    this._parts = parts;
    this.restructured = true;
    this.changed();
  }

  /** Corners, opacities or colours of the parts are others now. */
  changed(): void {
    this.onViewUpdate();
  }

  protected override updateBounds(): void {
    const bounds = this._bounds;
    bounds.clear();
    for (const { positions, attributeOffset, attributeSize } of this._parts)
      bounds.addVertexData(positions, attributeOffset * 2, (attributeOffset + attributeSize) * 2);
    if (!bounds.isValid) bounds.set(0, 0, 0, 0);
  }
}

/** Part of the renderer from its start, see the stage. */
export class FigurePipe {
  static readonly extension = {
    type: [ExtensionType.WebGLPipes, ExtensionType.WebGPUPipes],
    name: 'figure',
  };

  constructor(private readonly _renderer: Renderer) {}

  validateRenderable(view: FigureView): boolean {
    const changed = view.restructured;
    view.restructured = false;
    return changed;
  }

  addRenderable(view: FigureView, instructions: InstructionSet): void {
    view.restructured = false;
    for (const part of view.parts) this._renderer.renderPipes.batch.addToBatch(part, instructions);
  }

  updateRenderable(view: FigureView): void {
    for (const part of view.parts) part._batcher?.updateElement(part);
  }

  destroy(): void {}
}
