import { objectsOf } from '../analysis/objectsOf';
import type { EventsBasedObject } from '../events/extensions/EventsBasedObject';
import type { EventsFunctionsExtension } from '../events/extensions/EventsFunctionsExtension';
import { CustomObjectConfiguration } from '../model/objects/CustomObjectConfiguration';
import type { ObjectConfiguration } from '../model/objects/ObjectConfiguration';
import type { Project } from '../project/Project';

/** The configurations of all objects in the project that are of this custom object. */
export function* configurationsOf(
  project: Project,
  object: EventsBasedObject,
): Generator<CustomObjectConfiguration> {
  for (const configuration of customConfigurationsOf(project))
    if (project.findEventsBasedObject(configuration.type) === object) yield configuration;
}

/** The configurations of all custom objects in the project, and of children that look different in one of them. */
export function* customConfigurationsOf(project: Project): Generator<CustomObjectConfiguration> {
  for (const { configuration } of objectsOf(project)) yield* withChangedChildren(configuration);
}

/** The children come first: whoever changes the object may give them other names. */
function* withChangedChildren(configuration: ObjectConfiguration): Generator<CustomObjectConfiguration> {
  if (!(configuration instanceof CustomObjectConfiguration)) return;
  for (const child of configuration.getChangedChildren()) yield* withChangedChildren(child);
  yield configuration;
}

/** Objects that use the variant get the default one. */
export function removeEventsBasedObjectVariant(
  project: Project,
  _extension: EventsFunctionsExtension,
  object: EventsBasedObject,
  variantName: string,
): void {
  for (const configuration of configurationsOf(project, object))
    if (configuration.variantName === variantName) configuration.variantName = '';
  object.variants.removeVariant(variantName);
}
