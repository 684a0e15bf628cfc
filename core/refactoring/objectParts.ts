/*
 * Carries a new name of an animation, point or effect into events, behavior properties and sibling
 * variants. Two factories turn a part type into the exported functions, one for scenes and one for
 * custom objects, and both rely on renamePart. For custom objects, renameInOtherVariants then
 * changes the matching child objects themselves. It copies names by position for parts without an
 * old name, so the given object must already carry the new name by then.
 */
import { variantsOf } from '../analysis/objectsOf';
import type { EventsBasedObject } from '../events/extensions/EventsBasedObject';
import type { EventsFunctionsExtension } from '../events/extensions/EventsFunctionsExtension';
import type { InitialInstancesContainer } from '../model/instances/InitialInstancesContainer';
import { ClipsConfiguration } from '../model/objects/ClipsConfiguration';
import { CustomObjectConfiguration } from '../model/objects/CustomObjectConfiguration';
import { SpriteObject } from '../model/objects/sprites/SpriteObject';
import type { vnObject } from '../model/objects/vnObject';
import type { Layout } from '../project/Layout';
import type { Project } from '../project/Project';
import { instancesOf } from './objectPlaces';
import { renameInBehaviors } from './propertyValues';
import { type Renaming, renameInEvents } from './renameInEvents';

type PartType = 'objectAnimationName' | 'objectPointName' | 'objectEffectName';

/**
 * For the named parts of an object. Only events that mean this very object follow: others of its groups may still have
 * something of the old name.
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
  ): void => {
    const renaming = { oldName, newName };
    renamePart(project, owner, [owner.defaultVariant.instances], type, object, renaming);
    renameInOtherVariants(owner, type, object, renaming);
  };

/** Events are written for all variants, and only know the new name. A part without a name is found by its position. */
function renameInOtherVariants(
  owner: EventsBasedObject,
  type: PartType,
  object: vnObject,
  { oldName, newName }: Renaming,
): void {
  const lists = partsOf[type](object);
  for (const { objects } of variantsOf(owner)) {
    const child = objects.findObject(object.name);
    // Leaves out the edited object itself, and children whose type differs and whose parts are
    // thus not comparable.
    if (!child || child === object || child.type !== object.type) continue;
    for (const [list, parts] of partsOf[type](child).entries())
      for (const [index, part] of parts.entries()) {
        // With an old name, position does not matter: Fly becomes Glide wherever it is in the
        // list. Without one, the name comes from the same place in the edited object, and is
        // undefined if that has fewer parts.
        const name = oldName ? newName : lists[list]?.[index]?.name;
        // Names stay unique among siblings: if the list already has Glide, Fly is kept. The same
        // check stops an unnamed part whose counterpart has no name either, as it finds itself.
        if (part.name === oldName && name !== undefined && parts.every((other) => other.name !== name))
          part.name = name;
      }
  }
}

/** Lists of named parts: each list holds siblings. */
const partsOf: Record<PartType, (object: vnObject) => readonly (readonly { name: string }[])[]> = {
  objectEffectName: ({ effects }) => [effects.effects],
  objectAnimationName: ({ configuration }) => {
    if (configuration instanceof ClipsConfiguration) return [configuration.animations];
    // Other configurations give no lists here, so the loops over them do nothing.
    const hasSprites =
      configuration instanceof SpriteObject || configuration instanceof CustomObjectConfiguration;
    return hasSprites ? [configuration.animations.animations] : [];
  },
  // One list per sprite, in order of animation, direction and sprite. With two animations of one
  // direction and three sprites each, the list at index 4 belongs to the second sprite of the
  // second animation.
  objectPointName: ({ configuration }) =>
    configuration instanceof SpriteObject
      ? configuration.animations.animations.flatMap(({ directions }) =>
          directions.flatMap(({ sprites }) => sprites.map(({ points }) => points)),
        )
      : [],
};

function renamePart(
  project: Project,
  owner: Layout | EventsBasedObject,
  containers: readonly InitialInstancesContainer[],
  type: PartType,
  object: vnObject,
  renaming: Renaming,
): void {
  renameInEvents(
    project,
    renaming,
    ({ place }) => place.layout === owner || place.object === owner,
    (use) => use.kind === 'value' && use.place.type === type && use.place.objectName === object.name,
  );
  // Instances can override behavior properties, so those of the object are gathered from all given
  // containers.
  const instances = containers.flatMap(({ instances }) =>
    instances.filter(({ objectName }) => objectName === object.name),
  );
  // The property type is passed in lower case, for example as objectanimationname.
  renameInBehaviors(object.behaviors, instances, type.toLowerCase(), renaming);
}

export const renameObjectAnimationInScene = renameInScene('objectAnimationName');
export const renameObjectAnimationInEventsBasedObject = renameInEventsBasedObject('objectAnimationName');
export const renameObjectPointInScene = renameInScene('objectPointName');
export const renameObjectPointInEventsBasedObject = renameInEventsBasedObject('objectPointName');
export const renameObjectEffectInScene = renameInScene('objectEffectName');
export const renameObjectEffectInEventsBasedObject = renameInEventsBasedObject('objectEffectName');
