/*
 * Narrows a resolved scope to one that is sure to have objects, instances and layers, so that code
 * placing instances needs no null checks.
 */
import type { InitialInstancesContainer, LayersContainer, ObjectsContainer } from '@core/library';
import { refuse } from '../model/results';
import { scopeArgument } from '../model/scopeArguments';
import type { ResolvedScope } from './resolveScope';

/** A scene, an external layout or a variant of a custom object. */
export interface InstancesScope extends ResolvedScope {
  objectsContainer: ObjectsContainer;
  initialInstances: InitialInstancesContainer;
  layersContainer: LayersContainer;
}

export const instancesScopeArgument = scopeArgument(['scene', 'external_layout', 'custom_object_variant']);

export function asInstancesScope(scope: ResolvedScope): InstancesScope {
  const { objectsContainer, initialInstances, layersContainer } = scope;
  // The three containers are repeated after the spread because the test narrows these local
  // constants and not the fields of the scope. External events fail here: they may have a scene,
  // but they get no instances.
  return objectsContainer && initialInstances && layersContainer
    ? { ...scope, objectsContainer, initialInstances, layersContainer }
    : refuse(`${scope.label} has no instances.`);
}

/**
 * Names come in container order, and the base layer appears as an empty string.
 */
export const getLayerNames = ({ layersContainer }: InstancesScope): string[] =>
  layersContainer.layers.map((layer) => layer.getName());
