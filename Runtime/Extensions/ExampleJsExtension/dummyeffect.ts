/*
 * Registers the filter that draws the effect. The factory makes new uniforms and a new filter at
 * each call, so filters don't share an opacity.
 */
import { registerFilter } from '@runtime/pixi';
import { defaultFilterVert, Filter, GlProgram } from 'pixi.js';

const fragment = `
  in vec2 vTextureCoord;
  out vec4 finalColor;
  uniform sampler2D uTexture;
  uniform float uOpacity;

  void main() {
    finalColor = texture(uTexture, vTextureCoord) * uOpacity;
  }
`;

/** Makes a layer or an object transparent. */
registerFilter('MyDummyExtension::DummyEffect', () => {
  const uniforms = { uOpacity: { value: 1, type: 'f32' as const } };
  const filter = new Filter({
    glProgram: GlProgram.from({ name: 'dummy-effect', vertex: defaultFilterVert, fragment }),
    resources: { dummyUniforms: uniforms },
  });
  return {
    filter,
    // Writes the opacity into the uniform that the shader multiplies colour and alpha by. A
    // missing parameter counts as 1, which changes nothing.
    apply: ({ numbers }) => {
      filter.resources['dummyUniforms'].uniforms.uOpacity = numbers['opacity'] ?? 1;
    },
  };
});
