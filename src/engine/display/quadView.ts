// Draws many small pictures as one thing: the pieces of a figure, the letters of a text. They go through the renderer's
// own batch, where a part is one element whatever the number of its pictures, so figures, bars and texts that lie
// between each other still reach the screen together.

import {
  type Batch,
  type BatchableMeshElement,
  type Batcher,
  type BLEND_MODES,
  ExtensionType,
  type InstructionSet,
  type Matrix,
  type Renderer,
  type Texture,
  ViewContainer,
} from 'pixi.js';

const VERTICES_PER_QUAD = 4;
const INDICES_PER_QUAD = 6;
/** Two triangles for each picture; grows with the longest part. */
let sharedIndices = new Uint32Array(0);

function quadIndices(count: number): Uint32Array {
  if (sharedIndices.length < count * INDICES_PER_QUAD) {
    sharedIndices = new Uint32Array(Math.max(32, count * 2) * INDICES_PER_QUAD);
    for (let i = 0, from = 0; i < sharedIndices.length; i += INDICES_PER_QUAD, from += VERTICES_PER_QUAD)
      sharedIndices.set([from, from + 1, from + 2, from, from + 2, from + 3], i);
  }
  return sharedIndices;
}

export class QuadPart implements BatchableMeshElement {
  readonly batcherName = 'quads';
  readonly packAsQuad = false;
  readonly topology = 'triangle-list';
  readonly attributeOffset: number;
  readonly attributeSize: number;
  readonly indexOffset: number;
  readonly indexSize: number;
  readonly indices: Uint32Array;
  readonly transform: Matrix;
  positions!: Float32Array;
  uvs!: Float32Array;
  alpha = 1;
  /** 0xBBGGRR, in place of the view's own. */
  tint: number | null = null;
  /** 0xAABBGGRR, mixed into the pictures as far as its opacity says. */
  mix = 0;
  _textureId = 0;
  _attributeStart = 0;
  _indexStart = 0;
  _batcher: Batcher = null!;
  _batch: Batch = null!;

  constructor(
    private readonly _view: QuadView,
    public texture: Texture,
    from: number,
    count: number,
    /** Adds its light to what lies below. */
    private readonly _glow = false,
    /** The first corners that nothing is mixed into. */
    readonly unmixed = 0,
  ) {
    this.transform = _view.groupTransform;
    this.attributeOffset = from * VERTICES_PER_QUAD;
    this.attributeSize = count * VERTICES_PER_QUAD;
    this.indexOffset = from * INDICES_PER_QUAD;
    this.indexSize = count * INDICES_PER_QUAD;
    this.indices = quadIndices(from + count);
  }

  get isAdditive(): boolean {
    return this._glow || this._view.groupBlendMode === 'add';
  }
  /** Light needs no mode of its own, which would cost a drawing command. */
  get blendMode(): BLEND_MODES {
    return this.isAdditive ? 'normal' : this._view.groupBlendMode;
  }

  /** Letters that are not scaled stand exactly on the pixels of the screen. */
  get roundPixels(): 0 | 1 {
    const { a, b, d } = this.transform;
    return this._view.pixelAligned && a === 1 && d === 1 && b === 0 ? 1 : 0;
  }

  get color(): number {
    const { groupColor, groupAlpha } = this._view;
    return (this.tint ?? groupColor) + (((groupAlpha * this.alpha * 255) | 0) << 24);
  }
}

/** Pictures of one texture and colour, four corners each. */
export interface Quads {
  texture: Texture;
  /** 0xBBGGRR */
  tint: number;
  alpha: number;
  /** 0xAABBGGRR */
  mix?: number;
  positions: number[];
  uvs: number[];
}

export class QuadView extends ViewContainer {
  override readonly renderPipeId = 'quads';
  readonly batched = true;
  /** The parts have changed since the batch was made. */
  restructured = false;
  pixelAligned = false;
  private _parts: QuadPart[] = [];

  constructor() {
    super({});
    this.allowChildren = true;
  }

  get parts(): readonly QuadPart[] {
    return this._parts;
  }
  set parts(parts: QuadPart[]) {
    this._parts = parts;
    this.restructured = true;
    this.changed();
  }

  /** Shows these pictures and no others. The batch is made anew only when their number or files change. */
  setQuads(list: Quads[]): void {
    // A file may arrive after its picture has gone.
    if (this.destroyed) return;
    const old = this._parts;
    const count = (quads: Quads): number => quads.positions.length / 2;
    const same =
      list.length === old.length &&
      list.every(
        (quads, i) => quads.texture.source === old[i].texture.source && count(quads) === old[i].attributeSize,
      );
    if (!same)
      this._parts = list.map(
        (quads) => new QuadPart(this, quads.texture, 0, count(quads) / VERTICES_PER_QUAD),
      );
    list.forEach(({ texture, positions, uvs, tint, alpha, mix = 0 }, i) => {
      const part = this._parts[i];
      part.texture = texture;
      if (same) {
        part.positions.set(positions);
        part.uvs.set(uvs);
      } else {
        part.positions = new Float32Array(positions);
        part.uvs = new Float32Array(uvs);
      }
      part.tint = tint;
      part.alpha = alpha;
      part.mix = mix;
    });
    if (!same) this.restructured = true;
    this.changed();
  }

  /** To be called when corners, opacities or colours of the parts have changed. */
  changed(): void {
    if (!this.destroyed) this.onViewUpdate();
  }

  protected override updateBounds(): void {
    const bounds = this._bounds;
    bounds.clear();
    for (const { positions, attributeOffset, attributeSize } of this._parts)
      bounds.addVertexData(positions, attributeOffset * 2, (attributeOffset + attributeSize) * 2);
    if (!bounds.isValid) bounds.set(0, 0, 0, 0);
  }
}

/** Must be known to the renderer before it starts. */
export class QuadPipe {
  static readonly extension = {
    type: [ExtensionType.WebGLPipes],
    name: 'quads',
  };

  constructor(private readonly _renderer: Renderer) {}

  validateRenderable(view: QuadView): boolean {
    const changed = view.restructured;
    view.restructured = false;
    return changed;
  }

  addRenderable(view: QuadView, instructions: InstructionSet): void {
    view.restructured = false;
    for (const part of view.parts) this._renderer.renderPipes.batch.addToBatch(part, instructions);
  }

  updateRenderable(view: QuadView): void {
    for (const part of view.parts) part._batcher?.updateElement(part);
  }

  destroy(): void {}
}
