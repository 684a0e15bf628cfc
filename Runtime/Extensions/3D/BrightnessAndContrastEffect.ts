import { registerEffect3D, ShaderPass } from '@runtime/three';

/** A contrast of -1 leaves an even grey, one of 1 nothing but full colours. */
const change = `
  float steepness = contrast > 0.0 ? 1.0 / max(1.0 - contrast, 0.001) : 1.0 + contrast;
  color.rgb = toLight((toDisplay(color.rgb) + brightness - 0.5) * steepness + 0.5);`;

registerEffect3D('Scene3D::BrightnessAndContrast', () => {
  const uniforms = { brightness: 0, contrast: 0 };
  const pass = new ShaderPass(uniforms, change, 'uniform float brightness; uniform float contrast;');
  return {
    pass,
    apply({ numbers }) {
      pass.set('brightness', numbers['brightness'] ?? 0);
      pass.set('contrast', numbers['contrast'] ?? 0);
    },
    remove: () => pass.dispose(),
  };
});
