import { registerEffect3D, ShaderPass } from '@runtime/three';

registerEffect3D('Scene3D::Exposure', () => {
  const pass = new ShaderPass({ exposure: 1 }, 'color.rgb *= exposure;', 'uniform float exposure;');
  return {
    pass,
    apply: ({ numbers }) => pass.set('exposure', Math.max(0, numbers['exposure'] ?? 1)),
    remove: () => pass.dispose(),
  };
});
