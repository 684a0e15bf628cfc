import { Filter, GlProgram, type TextureSource, UniformGroup } from 'pixi.js';

type UniformValues = Record<string, number | number[]>;

/** 0xRRGGBB as a shader takes it. */
export const toRgb = (color: number): number[] => [16, 8, 0].map((shift) => ((color >> shift) & 0xff) / 255);

/** Derives the types of uniforms, and their declarations in a shader, from their first values. */
export function makeUniforms<Values extends UniformValues>(values: Values) {
  const entries = Object.entries(values).map(([name, value]) => {
    const length = typeof value === 'number' ? 1 : value.length;
    // Longer lists are arrays of vec4.
    const size = length > 4 ? length / 4 : 1;
    const vector = `vec${Math.min(4, length)}`;
    const type = length === 1 ? ('f32' as const) : (`${vector}<f32>` as 'vec4<f32>');
    const declaration = `uniform ${length === 1 ? 'float' : vector} ${name}${size > 1 ? `[${size}]` : ''};`;
    return { name, declaration, data: { value, type, size } };
  });
  const group = new UniformGroup(Object.fromEntries(entries.map(({ name, data }) => [name, data])));
  return {
    group,
    uniforms: group.uniforms as Values,
    declarations: entries.map(({ declaration }) => declaration).join('\n'),
  };
}

const vertex = `
  in vec2 aPosition;
  out vec2 vTextureCoord;
  out vec2 vArea;
  uniform vec4 uInputSize;
  uniform vec4 uOutputFrame;
  uniform vec4 uOutputTexture;

  void main() {
    vec2 position = (aPosition * uOutputFrame.zw + uOutputFrame.xy) * 2.0 / uOutputTexture.xy;
    gl_Position = vec4(position.x - 1.0, (position.y - 1.0) * uOutputTexture.z, 0.0, 1.0);
    vTextureCoord = aPosition * uOutputFrame.zw * uInputSize.zw;
    vArea = aPosition;
  }
`;

/**
 * A filter whose shader defines `vec3 shade(vec3 color, float alpha)`, for colors that aren't premultiplied. It can read
 * the uniforms, the textures, `uTexture` at `vTextureCoord`, and `vArea`: 0 to 1 across the filtered area. To move
 * pixels, it defines `SAMPLE_POSITION`.
 */
export function makeShaderFilter<Values extends UniformValues>(
  values: Values,
  code: string,
  textures: Record<string, TextureSource> = {},
): { filter: Filter; uniforms: Values } {
  const { group, uniforms, declarations } = makeUniforms(values);
  const fragment = `precision highp float;
    in vec2 vTextureCoord;
    in vec2 vArea;
    out vec4 finalColor;
    uniform sampler2D ${['uTexture', ...Object.keys(textures)].join(', ')};
    ${declarations}
    // Added to the pixel, also where it is transparent. Premultiplied: without alpha, it is light.
    vec4 veil = vec4(0.0);
    float getLuma(vec3 color) { return dot(color, vec3(0.299, 0.587, 0.114)); }
    ${code}
    #ifndef SAMPLE_POSITION
    #define SAMPLE_POSITION vTextureCoord
    #endif
    void main() {
      vec4 pixel = texture(uTexture, SAMPLE_POSITION);
      vec3 color = clamp(shade(pixel.rgb / max(pixel.a, 0.0001), pixel.a), 0.0, 1.0);
      finalColor = vec4(color, 1.0) * pixel.a + veil;
    }`;
  const filter = new Filter({
    glProgram: GlProgram.from({ vertex, fragment }),
    resources: { group, ...textures },
  });
  return { filter, uniforms };
}
