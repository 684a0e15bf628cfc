import { readColor } from '@runtime/engine';
import { registerEffect3D } from '@runtime/three';
import { getLightIntensity } from '@runtime/three/lights/sunDirection';
import { AmbientLight } from 'three';

registerEffect3D('Scene3D::AmbientLight', ({ scene }) => {
  const light = new AmbientLight();
  scene.add(light);
  return {
    apply(effect) {
      light.color.setHex(readColor(effect.texts['color'] ?? '255;255;255'));
      light.intensity = getLightIntensity(effect);
    },
    remove: () => light.removeFromParent(),
  };
});
