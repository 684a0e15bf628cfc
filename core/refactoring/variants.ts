import { objectsOf } from '../analysis/objectsOf';
import type { EventsBasedObject } from '../events/extensions/EventsBasedObject';
import type { EventsFunctionsExtension } from '../events/extensions/EventsFunctionsExtension';
import { CustomObjectConfiguration } from '../model/objects/CustomObjectConfiguration';
import type { Project } from '../model/project/Project';

/** Of all objects in the project that are of this custom object. */
export function* configurationsOf(
  project: Project,
  object: EventsBasedObject,
): Generator<CustomObjectConfiguration> {
  for (const { configuration } of objectsOf(project))
    if (
      configuration instanceof CustomObjectConfiguration &&
      project.findEventsBasedObject(configuration.type) === object
    )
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
