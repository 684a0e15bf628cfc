import type { Effect, LayersContainer, Project } from '@core/library';
import { getExtensions } from '../extensions';
import { mapFor } from '../mapFor';

/** Skyboxes made before the parameter "top" existed keep the orientation of their faces. */
function upgradeLegacySkyboxEffect(effect: Effect): void {
  if (effect.getEffectType() === 'Scene3D::Skybox' && !effect.hasStringParameter('top'))
    effect.setStringParameter('top', 'Legacy');
}

function upgradeLayers(layers: LayersContainer): void {
  mapFor(0, layers.getLayersCount(), (layerIndex) => {
    const effects = layers.getLayerAt(layerIndex).getEffects();
    mapFor(0, effects.getEffectsCount(), (index) => upgradeLegacySkyboxEffect(effects.getEffectAt(index)));
  });
}

export function upgradeLegacySkyboxEffects(project: Project): void {
  mapFor(0, project.getLayoutsCount(), (index) => upgradeLayers(project.getLayoutAt(index).getLayers()));
  for (const extension of getExtensions(project)) {
    const objects = extension.getEventsBasedObjects();
    mapFor(0, objects.getCount(), (index) => upgradeLayers(objects.getAt(index).getLayers()));
  }
}
