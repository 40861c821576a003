// Sends the parts of all quad views to the graphics card. Flashes and light are worked out there: a figure that is hit
// or a spark that glows stays in the same drawing command as everything around it.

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
  roundPixelsBitGl,
  Shader,
} from 'pixi.js';
import type { QuadPart } from './quadView';

/** Words of a corner: x, y, u, v, colour, picture and kind, colour that is mixed in. */
const WORDS_PER_VERTEX = 7;
/** Kinds of pictures, beside their number: SHARP lies on whole pixels, GLOW adds its light to what is below. */
const PIXEL_ALIGNED = 1;
const ADDITIVE = 2;

/** The shader's part for mixed colours, which keep the picture's form, and for light, which covers nothing. */
const mixBit = {
  name: 'mix-bit',
  vertex: {
    header: 'in vec4 aMix; out vec4 vMix; out float vCover;',
    main: `vMix = aMix; vCover = aTextureIdAndRound.x < ${ADDITIVE}. ? 1. : 0.;`,
  },
  fragment: {
    header: 'in vec4 vMix; in float vCover;',
    end: `
      finalColor.rgb = mix(finalColor.rgb, vMix.rgb * finalColor.a, vMix.a);
      finalColor.a *= vCover;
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

let sharedShader: QuadShader | null = null;

export class QuadBatcher extends Batcher {
  static readonly extension = { type: [ExtensionType.Batcher], name: 'quads' } as const;
  name = QuadBatcher.extension.name;
  geometry = new QuadGeometry();
  shader: Shader;
  protected override vertexSize = WORDS_PER_VERTEX;

  constructor(options: BatcherOptions) {
    super(options);
    if (sharedShader?.maxTextures !== this.maxTextures) sharedShader = new QuadShader(this.maxTextures);
    this.shader = sharedShader!;
  }

  override packAttributes(
    part: QuadPart,
    floats: Float32Array,
    words: Uint32Array,
    at: number,
    textureId: number,
  ): void {
    const { a, b, c, d, tx, ty } = part.transform;
    const { positions, uvs, color, mix, attributeOffset: from } = part;
    const kind = (textureId << 16) | (part.isAdditive ? ADDITIVE : part.roundPixels ? PIXEL_ALIGNED : 0);
    const end = from + part.attributeSize;
    const mixed = from + part.unmixed;
    for (let corner = from; corner < end; corner++) {
      const x = positions[corner * 2];
      const y = positions[corner * 2 + 1];
      floats[at++] = a * x + c * y + tx;
      floats[at++] = b * x + d * y + ty;
      floats[at++] = uvs[corner * 2];
      floats[at++] = uvs[corner * 2 + 1];
      words[at++] = color;
      words[at++] = kind;
      words[at++] = corner < mixed ? 0 : mix;
    }
  }

  /** Quad views send corners only. */
  override packQuadAttributes(_element: DefaultBatchableQuadElement): void {}

  override destroy(): void {
    this.shader = null!;
    super.destroy();
  }
}
