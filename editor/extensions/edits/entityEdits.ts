/** Adds, renames, moves and removes custom behaviors and objects, and keeps the project that uses them working. */

import type { EventsBasedEntitiesList } from '@core/events/extensions/EventsBasedEntitiesList';
import type { EventsBasedBehavior, EventsBasedObject, EventsFunctionsExtension } from '@core/library';
import { type EditOptions, edit, refactorWithSteps } from '@editor/project/edits/edit';
import { distrustPastedJavaScript } from '@editor/project/extensions';
import { serializeToJSObject, unserializeFromJSObject } from '@editor/project/serialization/serialization';
import { generateUniqueName } from '@foundation/generateUniqueName';
import {
  type CopiedPart,
  type EventsBasedEntity,
  type ExtensionScope,
  editExtension,
  getEntity,
} from './ExtensionScope';

/**
 * Selects the extension's list, the scope field and the refactorer method in the functions below,
 * and becomes part of the reference kind, as in `custom-behavior`, so the strings themselves
 * matter.
 */
export type EntityKind = 'behavior' | 'object';

export const getEntities = (
  extension: EventsFunctionsExtension,
  kind: EntityKind,
): EventsBasedEntitiesList<EventsBasedEntity> =>
  kind === 'behavior' ? extension.getEventsBasedBehaviors() : extension.getEventsBasedObjects();

/**
 * Builds the scope anew instead of spreading the given one, so a behavior or object that the given
 * scope already had is dropped and the result has exactly one of the two. The casts check nothing:
 * the entity must come from the list of the same kind.
 */
export const makeEntityScope = (
  { project, eventsFunctionsExtension }: ExtensionScope,
  kind: EntityKind,
  entity: EventsBasedEntity,
): ExtensionScope =>
  kind === 'behavior'
    ? { project, eventsFunctionsExtension, eventsBasedBehavior: entity as EventsBasedBehavior }
    : { project, eventsFunctionsExtension, eventsBasedObject: entity as EventsBasedObject };

/**
 * Works out the kind from which field of the scope is set, so callers pass only a scope. One that
 * stands for the extension alone is an error here.
 */
function describe(scope: ExtensionScope) {
  const entity = getEntity(scope);
  if (!entity) throw new Error('The scope has no behavior and no object.');
  const kind: EntityKind = scope.eventsBasedBehavior ? 'behavior' : 'object';
  return { kind, entity, entities: getEntities(scope.eventsFunctionsExtension, kind) };
}

/** How edits name the behavior or object. */
const refer = (kind: EntityKind, { name: extensionName }: EventsFunctionsExtension, name: string) =>
  ({ kind: `custom-${kind}`, name, extensionName }) as const;

/** Behaviors and objects don't share names: functions of the same name would have the same type, too. */
export const hasEntity = (extension: EventsFunctionsExtension, name: string): boolean =>
  extension.getEventsBasedBehaviors().has(name) || extension.getEventsBasedObjects().has(name);

/**
 * Looks at both lists whatever the kind: a new behavior can't be called "Door" while an object of
 * the extension is.
 */
const getFreeName = (extension: EventsFunctionsExtension, name: string): string =>
  generateUniqueName(name, (candidate) => hasEntity(extension, candidate));

/** At the end by default. */
function insertEmptyEntity(scope: ExtensionScope, kind: EntityKind, name: string, position?: number) {
  const entities = getEntities(scope.eventsFunctionsExtension, kind);
  // `??` keeps a position of 0, which inserts at the front; only a missing position falls back to
  // the count, which is the end.
  return entities.insertNew(
    getFreeName(scope.eventsFunctionsExtension, name),
    position ?? entities.getCount(),
  );
}

export const addBehavior = (scope: ExtensionScope, name = 'MyBehavior'): ExtensionScope =>
  editExtension(scope, () => makeEntityScope(scope, 'behavior', insertEmptyEntity(scope, 'behavior', name)));

export const addObject = (
  scope: ExtensionScope,
  isRenderedIn3D: boolean,
  name = 'MyObject',
): ExtensionScope =>
  editExtension(scope, () => {
    const added = makeEntityScope(scope, 'object', insertEmptyEntity(scope, 'object', name));
    // The scope was just made with the kind "object", so the field is set and `?.` only satisfies
    // the type.
    added.eventsBasedObject?.markAsRenderedIn3D(isRenderedIn3D);
    return added;
  });

/** Throws, and inserts nothing, when the record is damaged. */
function insertSerializedEntity(
  scope: ExtensionScope,
  kind: EntityKind,
  { name, record }: Pick<CopiedPart, 'name' | 'record'>,
  position?: number,
): ExtensionScope {
  // The record is read into an entity that is already in the list, which is why a failure has to
  // take it out again.
  const copy = insertEmptyEntity(scope, kind, name, position);
  // Kept because reading the record can overwrite the name of the copy.
  const freeName = copy.getName();
  try {
    unserializeFromJSObject(copy, record, 'unserializeFrom', scope.project);
  } catch (error) {
    // A record that fails halfway may already have renamed the copy. Removal goes by name, so the
    // free name has to be back first.
    copy.setName(freeName);
    getEntities(scope.eventsFunctionsExtension, kind).remove(freeName);
    throw error;
  }
  // Pasting "Door" beside "Door" gives the copy a free name, the record sets it back to "Door",
  // and this restores the free one. Otherwise two entities would share a name.
  copy.setName(freeName);
  return makeEntityScope(scope, kind, copy);
}

/** Where the copy referred to the original, it now refers to itself. Throws when the record is damaged. */
export function pasteEntity(
  scope: ExtensionScope,
  kind: EntityKind,
  source: CopiedPart,
  position: number,
  { name: wantedName = source.name, ...options }: EditOptions & { name?: string } = {},
): ExtensionScope {
  const { project, eventsFunctionsExtension: extension } = scope;
  const refactorer = vn.WholeProjectRefactorer;
  const change = () => {
    // Only the inserted copy takes the wanted name; `source.name` stays the original's, which the
    // refactoring below needs as the old name.
    const pasted = insertSerializedEntity(scope, kind, { ...source, name: wantedName }, position);
    const { eventsBasedBehavior: behavior, eventsBasedObject: object } = pasted;
    const { extensionName, name, isTrusted } = source;
    // Comes before the early return, so that it also covers a copy whose source names no
    // extension.
    if (!isTrusted) distrustPastedJavaScript(extension, getEntity(pasted)!);
    // Without the name of the original's extension, the old references can't be told apart, so
    // they stay as they are.
    if (!extensionName) return pasted;
    if (extensionName !== extension.getName()) {
      if (behavior)
        refactorer.updateExtensionNameInEventsBasedBehavior(project, extension, behavior, extensionName);
      if (object)
        refactorer.updateExtensionNameInEventsBasedObject(project, extension, object, extensionName);
    }
    // Compares with the original's name, not the wanted one. A "Door" pasted into its own
    // extension as "Door2" skips the step for extensions and has only its references to "Door"
    // rewritten.
    if (behavior && behavior.getName() !== name)
      refactorer.updateBehaviorNameInEventsBasedBehavior(project, extension, behavior, name);
    if (object && object.getName() !== name)
      refactorer.updateObjectNameInEventsBasedObject(project, extension, object, name);
    return pasted;
  };
  return editExtension(scope, change, { ...options, refactors: true });
}

/** Returns the new name: the wanted one, made safe and unique. */
export function renameEntity(scope: ExtensionScope, wantedName: string, options?: EditOptions): string {
  const { eventsFunctionsExtension: extension } = scope;
  const { kind, entity } = describe(scope);
  const oldName = entity.getName();
  // Its own current name doesn't count as taken. Otherwise, renaming "Door" to "Door" would find
  // it in use and produce another name.
  const newName = generateUniqueName(
    vn.Project.getSafeName(wantedName),
    (name) => name !== oldName && hasEntity(extension, name),
  );
  if (newName === oldName) return oldName;
  const rename = kind === 'behavior' ? 'renameEventsBasedBehavior' : 'renameEventsBasedObject';
  const change = () => {
    vn.WholeProjectRefactorer[rename](scope.project, extension, oldName, newName);
    entity.setName(newName);
  };
  // `refactors` and `items` come after the caller's options, so those can't replace them.
  editExtension(scope, () => refactorWithSteps([oldName], change), {
    ...options,
    refactors: true,
    items: [{ from: refer(kind, extension, oldName), to: refer(kind, extension, newName) }],
  });
  return newName;
}

/** The objects and events that use it are left as they are. */
export function removeEntity(scope: ExtensionScope, options?: EditOptions): void {
  const { project, eventsFunctionsExtension } = scope;
  const { kind, entity, entities } = describe(scope);
  // Read before the edit, as the entity is no longer there to ask once it is removed.
  const name = entity.getName();
  // Leaves out the behavior or object of the scope, which won't exist after the edit.
  const place = { project, eventsFunctionsExtension };
  edit(
    { kind: 'extensions', place, extensionNames: [eventsFunctionsExtension.getName()], deleted: true },
    () => entities.remove(name),
    { ...options, refactors: true, items: [{ from: refer(kind, eventsFunctionsExtension, name), to: null }] },
  );
}

/** Returns its name there. */
export function moveEntityToExtension(scope: ExtensionScope, destination: EventsFunctionsExtension): string {
  const { project, eventsFunctionsExtension: extension } = scope;
  const { kind, entity, entities } = describe(scope);
  const extensionNames = [extension.getName(), destination.getName()] as const;
  const move = kind === 'behavior' ? 'moveEventsBasedBehavior' : 'moveEventsBasedObject';
  const name = entity.getName();
  // Has to be found before the copy is inserted, which would itself take the name. The insertion
  // below makes the same search from the same name, so it arrives at the same result.
  const newName = getFreeName(destination, name);
  const change = () => {
    const target = { project, eventsFunctionsExtension: destination };
    // The original is serialized while it still exists and stays in its list until the calls are
    // redirected, so both exist during the refactoring.
    insertSerializedEntity(target, kind, { name, record: serializeToJSObject(entity) });
    refactorWithSteps([name], () =>
      vn.WholeProjectRefactorer[move](project, extension, ...extensionNames, name, newName),
    );
    entities.remove(name);
    // The mark moves along with the code: the destination becomes untrusted if either extension
    // was, and a trusted source never clears it.
    destination.isUntrusted ||= extension.isUntrusted;
    return newName;
  };
  const place = { project, eventsFunctionsExtension: extension };
  return edit({ kind: 'extensions', place, extensionNames }, change, {
    refactors: true,
    items: [{ from: refer(kind, extension, name), to: refer(kind, destination, newName) }],
  });
}
