/*
 * Builds maps from old type names to new ones and runs them over a project, an extension, or one
 * behavior or object. Renamings of a changed or moved item go through renameTypes to the whole
 * project, while the update functions touch only the copy they are given. Type names are joined
 * with two colons, so Farm::Nest is an item and Farm::Nest::Grow a function of it. A copy that got
 * both a new extension and a new name needs its extension step first, because the name step
 * searches for types that already start with the current extension name.
 */
import { EventsBasedBehavior } from '../events/extensions/EventsBasedBehavior';
import type { EventsBasedEntity } from '../events/extensions/EventsBasedEntity';
import type { EventsBasedObject } from '../events/extensions/EventsBasedObject';
import type { EventsFunctionsExtension } from '../events/extensions/EventsFunctionsExtension';
import { walkExtension, walkFunctions } from '../events/walkEvents';
import type { Project } from '../project/Project';
import {
  renameInEntity,
  renameTypes,
  renameTypesInExtension,
  type TypeRenaming,
  typesVisitor,
} from './types';

/* Extensions, and the behaviors and objects in them. They still have their old name when these are called. */

export const renameEventsFunctionsExtension = (
  project: Project,
  _extension: EventsFunctionsExtension,
  oldName: string,
  newName: string,
): void => renameTypes(project, renamingOfExtension(oldName, newName));

export const renameEventsBasedBehavior = (
  project: Project,
  extension: EventsFunctionsExtension,
  oldName: string,
  newName: string,
): void => moveEventsBasedBehavior(project, extension, extension.name, extension.name, oldName, newName);

export const renameEventsBasedObject = (
  project: Project,
  extension: EventsFunctionsExtension,
  oldName: string,
  newName: string,
): void => moveEventsBasedObject(project, extension, extension.name, extension.name, oldName, newName);

/** Redirects every use to the copy that is already in another extension. */
export const moveEventsBasedBehavior = (
  project: Project,
  source: EventsFunctionsExtension,
  sourceName: string,
  targetName: string,
  oldName: string,
  newName: string,
): void => {
  // Looks the functions up in the source extension under the old name, which is why the behavior
  // must not be renamed before this runs.
  const isOwn = isMethodOf(oldName, source.behaviors.entities, source.objects.entities);
  const types = [`${sourceName}::${oldName}`, `${targetName}::${newName}`] as const;
  renameTypes(project, renamingOfEntity('behavior', types, isOwn));
};

export const moveEventsBasedObject = (
  project: Project,
  source: EventsFunctionsExtension,
  sourceName: string,
  targetName: string,
  oldName: string,
  newName: string,
): void => {
  const isOwn = isMethodOf(oldName, source.objects.entities, source.behaviors.entities);
  const types = [`${sourceName}::${oldName}`, `${targetName}::${newName}`] as const;
  renameTypes(project, renamingOfEntity('object', types, isOwn));
};

function renamingOfExtension(oldName: string, newName: string): TypeRenaming {
  // Requires the separator after the name: with Farm becoming Barn, Farm::Nest turns into
  // Barn::Nest, but Farmland::Nest stays. The slice keeps all from the separator on, so functions
  // of behaviors and objects follow as well.
  const rename = (type: string) =>
    type.startsWith(`${oldName}::`) ? newName + type.slice(oldName.length) : type;
  return { object: rename, behavior: rename, function: rename };
}

function renamingOfEntity(
  kind: 'behavior' | 'object',
  [oldType, newType]: readonly [string, string],
  isOwn: (functionName: string) => boolean,
): TypeRenaming {
  // Functions carry their owner's type as a prefix. When Farm::Nest becomes Farm::Roost,
  // Farm::Nest::Grow is cut to Grow, isOwn decides on that name, and the result is
  // Farm::Roost::Grow.
  const prefix = `${oldType}::`;
  return {
    // Only one of these two can match, because a behavior and an object may have the same type
    // name.
    object: (type) => (kind === 'object' && type === oldType ? newType : type),
    behavior: (type) => (kind === 'behavior' && type === oldType ? newType : type),
    function: (type) =>
      type.startsWith(prefix) && isOwn(type.slice(prefix.length))
        ? newType + type.slice(oldType.length)
        : type,
  };
}

/** A behavior and an object can share a name: then their functions tell them apart. */
function isMethodOf(
  name: string,
  entities: readonly EventsBasedEntity[],
  others: readonly EventsBasedEntity[],
): (functionName: string) => boolean {
  const has = (all: readonly EventsBasedEntity[], functionName: string) =>
    all.some((entity) => entity.name === name && entity.eventsFunctions.hasEventsFunctionNamed(functionName));
  // Only a function found solely in the other kind is refused. A name that both have, or that
  // neither has, counts as own.
  return (functionName) => has(entities, functionName) || !has(others, functionName);
}

/*
 * Copies still refer to themselves by the original's name. Only that changes: their other references to the former
 * extension stay valid.
 */

export function updateExtensionNameInExtension(
  project: Project,
  extension: EventsFunctionsExtension,
  sourceName: string,
): void {
  // The extension already has its new name here, so the former one has to come from the caller.
  const renaming = renamingOfExtension(sourceName, extension.name);
  walkExtension(project, extension, typesVisitor(renaming));
  renameTypesInExtension(extension, renaming);
}

export const updateExtensionNameInEventsBasedBehavior = (
  project: Project,
  extension: EventsFunctionsExtension,
  behavior: EventsBasedBehavior,
  sourceExtensionName: string,
): void => {
  // The name that the copy's references still contain goes into both types, so this step changes
  // the extension part alone.
  const name = formerNameOf(behavior, sourceExtensionName);
  updateOwnType(
    project,
    extension,
    behavior,
    `${sourceExtensionName}::${name}`,
    `${extension.name}::${name}`,
  );
};

export const updateBehaviorNameInEventsBasedBehavior = (
  project: Project,
  extension: EventsFunctionsExtension,
  behavior: EventsBasedBehavior,
  sourceName: string,
): void => {
  const { name } = extension;
  updateOwnType(project, extension, behavior, `${name}::${sourceName}`, `${name}::${behavior.name}`);
};

export const updateExtensionNameInEventsBasedObject = (
  project: Project,
  extension: EventsFunctionsExtension,
  object: EventsBasedObject,
  sourceExtensionName: string,
): void => {
  const name = formerNameOf(object, sourceExtensionName);
  updateOwnType(project, extension, object, `${sourceExtensionName}::${name}`, `${extension.name}::${name}`);
};

export const updateObjectNameInEventsBasedObject = (
  project: Project,
  extension: EventsFunctionsExtension,
  object: EventsBasedObject,
  sourceName: string,
): void => {
  const { name } = extension;
  updateOwnType(project, extension, object, `${name}::${sourceName}`, `${name}::${object.name}`);
};

function updateOwnType(
  project: Project,
  extension: EventsFunctionsExtension,
  entity: EventsBasedBehavior | EventsBasedObject,
  oldType: string,
  newType: string,
): void {
  const [kind, place] =
    entity instanceof EventsBasedBehavior
      ? (['behavior', { project, extension, behavior: entity }] as const)
      : (['object', { project, extension, object: entity }] as const);
  // Asks the copy itself: a function type under the old name that the copy has no function for is
  // left alone.
  const isOwn = (functionName: string) => entity.eventsFunctions.hasEventsFunctionNamed(functionName);
  const renaming = renamingOfEntity(kind, [oldType, newType], isOwn);
  walkFunctions(entity.eventsFunctions, place, typesVisitor(renaming));
  renameInEntity(entity, renaming);
}

/** The copy can have another name by now. Its functions start with a parameter that still says the former one. */
function formerNameOf({ name, eventsFunctions }: EventsBasedEntity, extensionName: string): string {
  // The last of the own parameters is the one read; a function without it yields undefined and is
  // passed over.
  const index = eventsFunctions.ownParametersCount - 1;
  const types = eventsFunctions.functions.map(({ parameters }) =>
    parameters.parameters[index]?.getExtraInfo(),
  );
  const prefix = `${extensionName}::`;
  // With extension name Farm, a parameter saying Farm::Nest gives Nest. If no function has such a
  // parameter, for example because there are no functions, the current name is used.
  return types.find((type) => type?.startsWith(prefix))?.slice(prefix.length) ?? name;
}
