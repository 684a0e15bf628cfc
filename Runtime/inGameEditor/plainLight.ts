import type { EffectData } from '@core/tables/savedFormat';
import { HemisphereLight } from 'three';
import { registerEffect3D } from '../three';

/** Stands in for the effects of a layer while they are hidden: without any light, most 3D objects are black. */
export const plainLight: EffectData = { name: 'Editor light', effectType: 'Scene3D::EditorLight' };

registerEffect3D(plainLight.effectType, ({ scene }) => {
  const light = new HemisphereLight(0xffffff, 0x606060, Math.PI);
  // At a slant, so that each side of a box has a shade of its own.
  light.position.set(0.3, -0.5, 1);
  scene.add(light);
  return { apply() {}, remove: () => light.removeFromParent() };
});
