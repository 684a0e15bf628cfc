import type { EventsBasedObject } from '../events/extensions/EventsBasedObject';
import type { EventsFunctionsExtension } from '../events/extensions/EventsFunctionsExtension';
import type { InitialInstancesContainer } from '../model/instances/InitialInstancesContainer';
import type { Layout } from '../model/layouts/Layout';
import type { vnObject } from '../model/objects/vnObject';
import type { Project } from '../model/project/Project';
import { instancesOf } from './objectPlaces';
import { renameInBehaviors } from './propertyValues';
import { renameInEvents } from './renameInEvents';

type PartType = 'objectAnimationName' | 'objectPointName' | 'objectEffectName';

/**
 * For what an object has under a name of its own. Only events that mean this very object follow: others of its
 * groups may still have something of the old name.
 */
const renameInScene =
  (type: PartType) =>
  (project: Project, layout: Layout, object: vnObject, oldName: string, newName: string): void =>
    renamePart(project, layout, instancesOf(project, layout), type, object, { oldName, newName });

const renameInEventsBasedObject =
  (type: PartType) =>
  (
    project: Project,
    _extension: EventsFunctionsExtension,
    owner: EventsBasedObject,
    object: vnObject,
    oldName: string,
    newName: string,
  ): void =>
    renamePart(project, owner, [owner.defaultVariant.instances], type, object, { oldName, newName });

function renamePart(
  project: Project,
  owner: Layout | EventsBasedObject,
  containers: readonly InitialInstancesContainer[],
  type: PartType,
  object: vnObject,
  renaming: Parameters<typeof renameInEvents>[1],
): void {
  renameInEvents(
    project,
    renaming,
    ({ place }) => place.layout === owner || place.object === owner,
    (use) => use.kind === 'value' && use.place.type === type && use.place.objectName === object.name,
  );
  const instances = containers.flatMap(({ instances }) =>
    instances.filter(({ objectName }) => objectName === object.name),
  );
  renameInBehaviors(object.behaviors, instances, type.toLowerCase(), renaming);
}

export const renameObjectAnimationInScene = renameInScene('objectAnimationName');
export const renameObjectAnimationInEventsBasedObject = renameInEventsBasedObject('objectAnimationName');
export const renameObjectPointInScene = renameInScene('objectPointName');
export const renameObjectPointInEventsBasedObject = renameInEventsBasedObject('objectPointName');
export const renameObjectEffectInScene = renameInScene('objectEffectName');
export const renameObjectEffectInEventsBasedObject = renameInEventsBasedObject('objectEffectName');
