/*
 * Adds a custom behavior or object to an extension, either empty or as a copy of an existing one.
 * `getEntitySource` finds the entity to copy and refuses with the existing names if the extension
 * or entity is missing. Its result goes to `createEntity`, which serializes the source and pastes
 * it, or inserts a new entity when the source is null. Both ways give back the scope of the new
 * entity.
 */
import type { EventsBasedEntity, ExtensionScope } from '@editor/extensions/edits/ExtensionScope';
import {
  type EntityKind,
  getEntities,
  hasEntity,
  makeEntityScope,
  pasteEntity,
} from '@editor/extensions/edits/entityEdits';
import { serializeToJSObject } from '@editor/project/serialization/serialization';
import { asTool } from '../model/editorChanges';
import { refuse } from '../model/results';
import { getUniqueSafeName, listNames } from './extensionRules';

/**
 * The extension's name travels with the entity because `createEntity` looks up the trust of the
 * source extension by it.
 */
export interface EntitySource {
  extensionName: string;
  entity: EventsBasedEntity;
}

/** The behavior or object to copy, from this extension by default. Throws if there is none of that name. */
export function getEntitySource(
  { project, eventsFunctionsExtension }: ExtensionScope,
  kind: EntityKind,
  name: string,
  extensionName = eventsFunctionsExtension.getName(),
): EntitySource {
  if (!project.hasEventsFunctionsExtensionNamed(extensionName))
    refuse(
      `Extension to copy from not found: "${extensionName}". Existing extensions: ${listNames(project.extensions)}.`,
    );
  const entities = getEntities(project.getEventsFunctionsExtension(extensionName), kind);
  if (!entities.has(name))
    refuse(
      `Custom ${kind} to duplicate not found: "${name}" in extension "${extensionName}". Existing custom ${kind}s: ${listNames(entities.entities)}.`,
    );
  return { extensionName, entity: entities.get(name) };
}

/** At the end of the list, under the closest valid name. The caller reports the change. */
export function createEntity(
  scope: ExtensionScope,
  kind: EntityKind,
  wantedName: string,
  source: EntitySource | null,
): ExtensionScope {
  const entities = getEntities(scope.eventsFunctionsExtension, kind);
  // The check takes no kind, unlike the list above it.
  const name = getUniqueSafeName(wantedName, (each) => hasEntity(scope.eventsFunctionsExtension, each));
  if (!source) return makeEntityScope(scope, kind, entities.insertNew(name, entities.getCount()));
  const { extensionName, entity } = source;
  const serialized = {
    name: entity.getName(),
    record: serializeToJSObject(entity),
    extensionName,
    isTrusted: !scope.project.getEventsFunctionsExtension(extensionName).isUntrusted,
  };
  // The serialized record keeps the source's name; the name found above goes in through the
  // options.
  return pasteEntity(scope, kind, serialized, entities.getCount(), { ...asTool, name });
}
