import { objectsOf } from '../analysis/objectsOf';
import type { EventsBasedObject } from '../events/extensions/EventsBasedObject';
import type { EventsFunctionsExtension } from '../events/extensions/EventsFunctionsExtension';
import { CustomObjectConfiguration } from '../model/objects/CustomObjectConfiguration';
import type { Project } from '../model/project/Project';

/** Objects that use the variant get the default one. */
export function removeEventsBasedObjectVariant(
  project: Project,
  extension: EventsFunctionsExtension,
  { name, variants }: EventsBasedObject,
  variantName: string,
): void {
  const type = `${extension.name}::${name}`;
  for (const { configuration } of objectsOf(project))
    if (
      configuration instanceof CustomObjectConfiguration &&
      configuration.type === type &&
      configuration.variantName === variantName
    )
      configuration.variantName = '';
  variants.removeVariant(variantName);
}
