import { toRadians } from '@runtime/engine';
import { registerEffect3D, ShaderPass } from '@runtime/three';

/** The hue rotates around the grey axis. A saturation of -1 leaves only greys. */
const change = `
  vec3 seen = toDisplay(color.rgb);
  vec3 greys = vec3(0.57735);
  seen = seen * cos(hue) + cross(greys, seen) * sin(hue) + greys * dot(greys, seen) * (1.0 - cos(hue));
  float grey = dot(seen, vec3(0.2126, 0.7152, 0.0722));
  color.rgb = toLight(mix(vec3(grey), seen, 1.0 + saturation));`;

registerEffect3D('Scene3D::HueAndSaturation', () => {
  const uniforms = { hue: 0, saturation: 0 };
  const pass = new ShaderPass(uniforms, change, 'uniform float hue; uniform float saturation;');
  return {
    pass,
    apply({ numbers }) {
      pass.set('hue', toRadians(numbers['hue'] ?? 0));
      pass.set('saturation', numbers['saturation'] ?? 0);
    },
    remove: () => pass.dispose(),
  };
});
