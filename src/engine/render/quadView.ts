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
/**
 * Vertex indices of two triangles per quad: 0, 1, 2, 0, 2, 3, then 4, 5, 6, 4, 6, 7, and so on. All meshes share them.
 * If a mesh needs more, it gets a longer array, and the others keep theirs.
 */
let sharedIndices = new Uint32Array(0);

function getQuadIndices(quadCount: number): Uint32Array {
  if (sharedIndices.length < quadCount * INDICES_PER_QUAD) {
    sharedIndices = new Uint32Array(Math.max(32, quadCount * 2) * INDICES_PER_QUAD);
    for (let i = 0, vertex = 0; i < sharedIndices.length; i += INDICES_PER_QUAD, vertex += VERTICES_PER_QUAD)
      sharedIndices.set([vertex, vertex + 1, vertex + 2, vertex, vertex + 2, vertex + 3], i);
  }
  return sharedIndices;
}

/** Consecutive quads of a view that share a texture. */
export class QuadMesh implements BatchableMeshElement {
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
  /** 0xBBGGRR. Null: the tint of the view. */
  tint: number | null = null;
  /** 0xAABBGGRR, mixed into the texture. Alpha is the strength. */
  mixedColor = 0;
  // Set by the renderer.
  _textureId = 0;
  _attributeStart = 0;
  _indexStart = 0;
  _batcher: Batcher = null!;
  _batch: Batch = null!;

  constructor(
    private readonly _view: QuadView,
    public texture: Texture,
    firstQuad: number,
    quadCount: number,
    /** True for additive blending. */
    private readonly _additive = false,
    /** Number of leading vertices that ignore `mixedColor`. */
    readonly unmixedVertexCount = 0,
  ) {
    this.transform = _view.groupTransform;
    this.attributeOffset = firstQuad * VERTICES_PER_QUAD;
    this.attributeSize = quadCount * VERTICES_PER_QUAD;
    this.indexOffset = firstQuad * INDICES_PER_QUAD;
    this.indexSize = quadCount * INDICES_PER_QUAD;
    this.indices = getQuadIndices(firstQuad + quadCount);
  }

  get isAdditive(): boolean {
    return this._additive || this._view.groupBlendMode === 'add';
  }
  /** The shader does additive blending, because a change of the blend mode would cost a draw call. */
  get blendMode(): BLEND_MODES {
    return this.isAdditive ? 'normal' : this._view.groupBlendMode;
  }

  /** Only glyphs that are neither scaled nor rotated are aligned to whole pixels. */
  get roundPixels(): 0 | 1 {
    if (!this._view.pixelAligned) return 0;
    // Texts are never skewed, so `c` needn't be checked.
    const { a, b, d } = this.transform;
    return a === 1 && d === 1 && b === 0 ? 1 : 0;
  }

  /** 0xAABBGGRR */
  get color(): number {
    const { groupColor, groupAlpha } = this._view;
    const alphaByte = (groupAlpha * this.alpha * 255) | 0;
    return (this.tint ?? groupColor) + (alphaByte << 24);
  }
}

/** Quads with the same texture and colour. */
export interface Quads {
  texture: Texture;
  /** 0xBBGGRR */
  tint: number;
  alpha: number;
  /** 0xAABBGGRR, mixed into the texture. Alpha is the strength. */
  mixedColor?: number;
  /** x and y of four vertices per quad. */
  positions: number[];
  /** Texture coordinates of the same vertices. */
  uvs: number[];
}

/**
 * Draws many textured quads as one object: the parts of a skeleton, the glyphs of a text. They use the renderer's own
 * batch, so that skeletons, bars and texts still share a draw call when they are interleaved.
 */
export class QuadView extends ViewContainer {
  override readonly renderPipeId = 'quads';
  readonly batched = true;
  /** True if meshes were added, removed or replaced since the batch was built. */
  hasChangedMeshes = false;
  /** True for texts, because whole pixels keep their glyphs sharp. */
  pixelAligned = false;
  private _meshes: QuadMesh[] = [];

  constructor() {
    super({});
    this.allowChildren = true;
  }

  get meshes(): readonly QuadMesh[] {
    return this._meshes;
  }
  /** For skeletons, whose meshes share their vertex arrays. All others call `setQuads`. */
  set meshes(meshes: QuadMesh[]) {
    this._meshes = meshes;
    this.hasChangedMeshes = true;
    this.changed();
  }

  /** Replaces all quads. The batch is rebuilt only if their number or texture files have changed. */
  setQuads(quadGroups: Quads[]): void {
    // A texture may finish loading after its view was destroyed.
    if (this.destroyed) return;
    const canReuse = this.canReuseMeshes(quadGroups);
    if (!canReuse) {
      this._meshes = quadGroups.map(({ texture, positions }) => {
        const quadCount = positions.length / (2 * VERTICES_PER_QUAD);
        return new QuadMesh(this, texture, /* firstQuad */ 0, quadCount);
      });
      this.hasChangedMeshes = true;
    }
    quadGroups.forEach(({ texture, positions, uvs, tint, alpha, mixedColor = 0 }, i) => {
      const mesh = this._meshes[i];
      mesh.texture = texture;
      if (canReuse) {
        mesh.positions.set(positions);
        mesh.uvs.set(uvs);
      } else {
        // New meshes have no arrays yet.
        mesh.positions = new Float32Array(positions);
        mesh.uvs = new Float32Array(uvs);
      }
      mesh.tint = tint;
      mesh.alpha = alpha;
      mesh.mixedColor = mixedColor;
    });
    this.changed();
  }
  private canReuseMeshes(quadGroups: Quads[]): boolean {
    if (quadGroups.length !== this._meshes.length) return false;
    return quadGroups.every(({ texture, positions }, i) => {
      const mesh = this._meshes[i];
      return texture.source === mesh.texture.source && positions.length === mesh.attributeSize * 2;
    });
  }

  /** Must be called after changes to vertices, opacity or colours of the meshes. */
  changed(): void {
    if (!this.destroyed) this.onViewUpdate();
  }

  protected override updateBounds(): void {
    const bounds = this._bounds;
    bounds.clear();
    for (const { positions, attributeOffset, attributeSize } of this._meshes)
      bounds.addVertexData(positions, attributeOffset * 2, (attributeOffset + attributeSize) * 2);
    if (!bounds.isValid) bounds.set(0, 0, 0, 0);
  }
}

/** Adds quad views to the renderer's batches. Must be registered before the renderer starts. */
export class QuadPipe {
  static readonly extension = {
    type: [ExtensionType.WebGLPipes],
    name: 'quads',
  };

  constructor(private readonly _renderer: Renderer) {}

  validateRenderable(view: QuadView): boolean {
    const hasChanged = view.hasChangedMeshes;
    view.hasChangedMeshes = false;
    return hasChanged;
  }

  addRenderable(view: QuadView, instructions: InstructionSet): void {
    view.hasChangedMeshes = false;
    for (const mesh of view.meshes) this._renderer.renderPipes.batch.addToBatch(mesh, instructions);
  }

  updateRenderable(view: QuadView): void {
    for (const mesh of view.meshes) mesh._batcher?.updateElement(mesh);
  }

  destroy(): void {}
}
