import type { InitialInstance } from '@core/library';
import {
  getBehaviorMetadata,
  isUsableByChildren,
} from '@editor/objects/behaviors/enumerateBehaviorsMetadata';
import { findObject, getObjectMetadata, type SceneTarget } from '../model/SceneTarget';

/** What stands in the way of making a custom object of these instances, and whether their objects can go with them. */
export function checkCustomObjectExtraction(target: SceneTarget, instances: readonly InitialInstance[]) {
  const counts = new Map<string, number>();
  for (const { objectName } of instances) counts.set(objectName, (counts.get(objectName) ?? 0) + 1);
  const objects = [...counts.keys()].flatMap((name) => findObject(target, name) ?? []);
  const dimensions = new Set(objects.map((object) => getObjectMetadata(target, object).isRenderedIn3D()));

  const behaviorTypes = new Set(
    objects.flatMap((object) =>
      object
        .getAllBehaviorNames()
        .toJSArray()
        .map((name) => object.getBehavior(name).getTypeName()),
    ),
  );

  return {
    hasMixedDimensions: dimensions.size > 1,
    /** Their full names. */
    unusableBehaviors: [...behaviorTypes]
      .filter((type) => !isUsableByChildren(type))
      .map((type) => getBehaviorMetadata(type).getFullName()),
    areWholeObjectsSelected: [...counts].every(
      ([name, count]) => !target.initialInstances.isInstancesCountOfObjectGreaterThan(name, count),
    ),
  };
}
