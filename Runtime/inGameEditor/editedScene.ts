import type { Area3D, InstanceData, LayerData, SceneData, VariantData } from '@core/tables/savedFormat';
import type { RuntimeGame } from '../engine';
import type { EditedLocation } from './messages';
import { plainLight } from './plainLight';

/** Instances that start hidden must be seen to be edited, as on the 2D canvas. */
export const makeEditedInstances = (instances: readonly InstanceData[] = []): InstanceData[] =>
  instances.map((instance) => (instance.hidden ? { ...instance, hidden: false } : instance));

/** Layers as they are edited: everything is rendered in 3D, whatever the game does later. */
export const makeEditedLayers = (layers: readonly LayerData[] = [], areEffectsHidden = false): LayerData[] =>
  layers.map((layer) => ({
    ...layer,
    renderingType: '2d+3d',
    followBaseLayerCamera: false,
    // Its darkness would hide the layers below.
    visibility: layer.visibility !== false && !layer.isLightingLayer,
    effects: areEffectsHidden ? [plainLight] : layer.effects,
  }));

/** A custom object is lit by the scene that it is in, and has none while it is edited. */
export const lightVariantLayers = (layers: readonly LayerData[] = []): LayerData[] =>
  layers.map((layer) => (layer.effects?.length ? layer : { ...layer, effects: [plainLight] }));

export interface EditedScene {
  scene: SceneData;
  /** The inner area of a custom object. */
  area: Area3D | null;
}

/** The scene that shows what is edited. Null when it is gone. */
export function makeEditedScene(game: RuntimeGame, location: EditedLocation): EditedScene | null {
  const { sceneName, externalLayoutName, eventsBasedObjectType: type } = location;
  if (type) {
    const variant = findVariant(game, type, location.eventsBasedObjectVariantName);
    if (!variant) return null;
    const { objects, instances, layers, usedResources, area = null } = variant;
    const background = { r: 90, v: 90, b: 96 };
    return {
      scene: {
        name: type,
        ...background,
        objects,
        instances: makeEditedInstances(instances),
        layers: makeEditedLayers(lightVariantLayers(layers)),
        usedResources,
      },
      area,
    };
  }
  const { layouts, externalLayouts } = game.data;
  const scene = layouts?.find(({ name }) => name === sceneName);
  const layout = externalLayouts?.find(({ name }) => name === externalLayoutName);
  if (!scene || (externalLayoutName && !layout)) return null;
  const instances = makeEditedInstances((layout ?? scene).instances);
  return { scene: { ...scene, instances, layers: makeEditedLayers(scene.layers) }, area: null };
}

function findVariant(game: RuntimeGame, type: string, variantName: string | null): VariantData | undefined {
  const object = game.findCustomObjectType(type);
  return variantName ? object?.variants?.find(({ name }) => name === variantName) : object?.defaultVariant;
}
