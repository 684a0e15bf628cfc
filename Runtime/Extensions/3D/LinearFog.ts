import { readColor } from '@runtime/engine';
import { registerEffect3D } from '@runtime/three';
import { Fog } from 'three';

registerEffect3D('Scene3D::LinearFog', ({ scene }) => {
  const fog = new Fog(0xffffff);
  scene.fog = fog;
  return {
    apply({ texts, numbers }) {
      // Another fog that had taken its place may be gone.
      scene.fog ??= fog;
      fog.color.setHex(readColor(texts['color'] ?? '255;255;255'));
      fog.near = numbers['near'] ?? 200;
      fog.far = numbers['far'] ?? 2000;
    },
    remove() {
      if (scene.fog === fog) scene.fog = null;
    },
  };
});
