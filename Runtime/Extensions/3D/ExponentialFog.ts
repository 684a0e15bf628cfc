import { readColor } from '@runtime/engine';
import { registerEffect3D } from '@runtime/three';
import { FogExp2 } from 'three';

registerEffect3D('Scene3D::ExponentialFog', ({ scene }) => {
  const fog = new FogExp2(0xffffff);
  scene.fog = fog;
  return {
    apply({ texts, numbers }) {
      // Another fog that had taken its place may be gone.
      scene.fog ??= fog;
      fog.color.setHex(readColor(texts['color'] ?? '255;255;255'));
      fog.density = numbers['density'] ?? 0.0012;
    },
    remove() {
      if (scene.fog === fog) scene.fog = null;
    },
  };
});
