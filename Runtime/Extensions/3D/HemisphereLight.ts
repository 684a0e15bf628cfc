import { readColor } from '@runtime/engine';
import { registerEffect3D } from '@runtime/three';
import { getLightIntensity, getSunDirection } from '@runtime/three/lights/sunDirection';
import { HemisphereLight } from 'three';

registerEffect3D('Scene3D::HemisphereLight', ({ scene }) => {
  const light = new HemisphereLight();
  scene.add(light);
  return {
    apply(effect) {
      light.color.setHex(readColor(effect.texts['skyColor'] ?? '255;255;255'));
      light.groundColor.setHex(readColor(effect.texts['groundColor'] ?? '127;127;127'));
      light.intensity = getLightIntensity(effect);
      light.position.copy(getSunDirection(effect));
    },
    remove: () => light.removeFromParent(),
  };
});
