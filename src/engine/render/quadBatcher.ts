import {
  Batcher,
  type BatcherOptions,
  Buffer,
  BufferUsage,
  colorBitGl,
  compileHighShaderGlProgram,
  type DefaultBatchableQuadElement,
  ExtensionType,
  Geometry,
  generateTextureBatchBitGl,
  getBatchSamplersUniformGroup,
  Matrix,
  roundPixelsBitGl,
  Shader,
} from 'pixi.js';
import type { QuadMesh } from './quadView';

// A vertex consists of seven 32-bit words: x, y, u, v, colour, texture ID with flag, mixed-in colour. `QuadGeometry`
// describes them to the GPU, and `QuadBatcher.packAttributes` writes them.
const WORDS_PER_VERTEX = 7;
// Values of the flag in the lower half of the word with the texture ID. The shader reads it as `aTextureIdAndRound.x`.
/** The vertex is rounded to whole pixels. */
const PIXEL_ALIGNED = 1;
/** The colour is added to the background. These vertices aren't rounded. */
const ADDITIVE = 2;

/**
 * Shader code that mixes in `aMix` within the shape of the texture, and sets alpha to 0 for additive quads. Colours are
 * premultiplied by alpha, so the renderer adds those with alpha 0 to the background.
 */
const mixBit = {
  name: 'mix-bit',
  vertex: {
    header: 'in vec4 aMix; out vec4 vMix; out float vAlphaFactor;',
    main: `vMix = aMix; vAlphaFactor = aTextureIdAndRound.x < ${ADDITIVE}. ? 1. : 0.;`,
  },
  fragment: {
    header: 'in vec4 vMix; in float vAlphaFactor;',
    end: `
      finalColor.rgb = mix(finalColor.rgb, vMix.rgb * finalColor.a, vMix.a);
      finalColor.a *= vAlphaFactor;
    `,
  },
};

class QuadShader extends Shader {
  constructor(readonly maxTextures: number) {
    const bits = [colorBitGl, generateTextureBatchBitGl(maxTextures), roundPixelsBitGl, mixBit];
    super({
      glProgram: compileHighShaderGlProgram({ name: 'quads', bits }),
      resources: { batchSamplers: getBatchSamplersUniformGroup(maxTextures) },
    });
  }
}

class QuadGeometry extends Geometry {
  constructor() {
    const buffer = new Buffer({
      data: new Float32Array(1),
      usage: BufferUsage.VERTEX | BufferUsage.COPY_DST,
      shrinkToFit: false,
    });
    const stride = WORDS_PER_VERTEX * 4;
    super({
      // The renderer's shader code requires the names of the first four.
      attributes: {
        aPosition: { buffer, format: 'float32x2', stride, offset: 0 },
        aUV: { buffer, format: 'float32x2', stride, offset: 8 },
        aColor: { buffer, format: 'unorm8x4', stride, offset: 16 },
        aTextureIdAndRound: { buffer, format: 'uint16x2', stride, offset: 20 },
        aMix: { buffer, format: 'unorm8x4', stride, offset: 24 },
      },
      indexBuffer: new Buffer({
        data: new Uint32Array(1),
        usage: BufferUsage.INDEX | BufferUsage.COPY_DST,
        shrinkToFit: false,
      }),
    });
  }
}

/** Moves all vertices to one point, so that the GPU paints no pixels for transparent quads. */
const COLLAPSED = new Matrix(0, 0, 0, 0);

let sharedShader: QuadShader | null = null;

/**
 * Sends the meshes of all quad views to the GPU. The shader mixes in colours and does additive blending, so that a
 * flashing skeleton or a glowing spark shares the draw call of its surroundings.
 */
export class QuadBatcher extends Batcher {
  static readonly extension = { type: [ExtensionType.Batcher], name: 'quads' } as const;
  name = QuadBatcher.extension.name;
  geometry = new QuadGeometry();
  shader: Shader;
  protected override vertexSize = WORDS_PER_VERTEX;

  constructor(options: BatcherOptions) {
    super(options);
    if (sharedShader?.maxTextures !== this.maxTextures) sharedShader = new QuadShader(this.maxTextures);
    this.shader = sharedShader;
  }

  override packAttributes(
    mesh: QuadMesh,
    floats: Float32Array,
    words: Uint32Array,
    offset: number,
    textureId: number,
  ): void {
    const { positions, uvs, color, mixedColor, attributeOffset: firstVertex } = mesh;
    const isTransparent = color >>> 24 === 0;
    const { a, b, c, d, tx, ty } = isTransparent ? COLLAPSED : mesh.transform;
    let flag = mesh.roundPixels ? PIXEL_ALIGNED : 0;
    if (mesh.isAdditive) flag = ADDITIVE;
    const textureAndFlag = (textureId << 16) | flag;
    const endVertex = firstVertex + mesh.attributeSize;
    const firstMixedVertex = firstVertex + mesh.unmixedVertexCount;
    for (let vertex = firstVertex; vertex < endVertex; vertex++) {
      const x = positions[vertex * 2];
      const y = positions[vertex * 2 + 1];
      floats[offset++] = a * x + c * y + tx;
      floats[offset++] = b * x + d * y + ty;
      floats[offset++] = uvs[vertex * 2];
      floats[offset++] = uvs[vertex * 2 + 1];
      words[offset++] = color;
      words[offset++] = textureAndFlag;
      words[offset++] = vertex < firstMixedVertex ? 0 : mixedColor;
    }
  }

  /** Never called, because quad meshes set `packAsQuad` to false. */
  override packQuadAttributes(_element: DefaultBatchableQuadElement): void {}

  override destroy(): void {
    this.shader = null!;
    super.destroy();
  }
}
