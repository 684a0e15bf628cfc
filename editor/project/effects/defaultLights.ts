import type { Layer, Layout } from '@core/library';

/** From the first effect to the last. */
const lights = [
  {
    name: '3D Ambient Hemisphere Light',
    type: 'Scene3D::HemisphereLight',
    parameters: {
      skyColor: '255;255;255',
      groundColor: '127;127;127',
      intensity: 0.33,
      top: 'Z+',
      elevation: 40,
      rotation: 300,
    },
  },
  {
    name: '3D Sun Light',
    type: 'Scene3D::DirectionalLight',
    parameters: {
      color: '255;255;255',
      intensity: 0.75,
      top: 'Z+',
      elevation: 40,
      rotation: 300,
      isCastingShadow: true,
      shadowQuality: 'medium',
      minimumShadowBias: 0,
      shadowNormalBias: 1,
      distanceFromCamera: 1500,
      frustumSize: 4000,
      shadowRenderingMode: 'fittedToCameraView',
      shadowDistance: 2000,
    },
  },
];

/** Without light, 3D objects would be black. */
export function addDefaultLightsToLayer(layer: Layer): void {
  lights.forEach(({ name, type, parameters }, position) => {
    const effect = layer.getEffects().insertNewEffect(name, position);
    effect.setEffectType(type);
    for (const [key, value] of Object.entries(parameters)) {
      if (typeof value === 'number') effect.setDoubleParameter(key, value);
      else if (typeof value === 'boolean') effect.setBooleanParameter(key, value);
      else effect.setStringParameter(key, value);
    }
  });
}

export function addDefaultLightsToAllLayers(scene: Layout): void {
  for (let index = 0; index < scene.getLayersCount(); index++)
    addDefaultLightsToLayer(scene.getLayerAt(index));
}
