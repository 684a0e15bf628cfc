/** The variants of custom objects, as the objects that use them see them. */
import type {
  CustomObjectConfiguration,
  EventsBasedObject,
  EventsBasedObjectVariant,
  EventsFunctionsExtension,
  Project,
} from '@core/library';
import { generateUniqueName } from '@foundation/generateUniqueName';
import { t } from '@foundation/i18n';
import { type EditOptions, edit, isDrafted } from '../edits/edit';
import { serializeToJSObject, unserializeFromJSObject } from '../serialization/serialization';

export interface CustomObjectType {
  extension: EventsFunctionsExtension;
  eventsBasedObject: EventsBasedObject;
}

/** Null when no extension of the project declares the type. */
export const findCustomObjectType = (project: Project, type: string): CustomObjectType | null =>
  project.hasEventsBasedObject(type)
    ? {
        extension: project.getEventsFunctionsExtension(
          vn.PlatformExtension.getExtensionFromFullObjectType(type),
        ),
        eventsBasedObject: project.getEventsBasedObject(type),
      }
    : null;

/** Empty for the default variant, which also stands in for one that no longer exists. */
export function getVariantName(
  eventsBasedObject: EventsBasedObject | null,
  configuration: CustomObjectConfiguration,
): string {
  const name = configuration.getVariantName();
  return eventsBasedObject?.getVariants().hasVariantNamed(name) ? name : '';
}

export function getUsedVariant(
  eventsBasedObject: EventsBasedObject,
  configuration: CustomObjectConfiguration,
): EventsBasedObjectVariant {
  const name = getVariantName(eventsBasedObject, configuration);
  return name ? eventsBasedObject.getVariants().getVariant(name) : eventsBasedObject.getDefaultVariant();
}

/** Gives all variants the children of the default one. What a dialog may still take back follows when it is closed. */
export const followDefaultVariant = (project: Project, eventsBasedObject: EventsBasedObject): void =>
  vn.EventsBasedObjectVariantHelper.complyVariantsToEventsBasedObject(project, eventsBasedObject, isDrafted);

/** The copy keeps its name, and is no asset of the store. */
export function copyVariant(
  project: Project,
  source: EventsBasedObjectVariant,
  copy: EventsBasedObjectVariant,
): void {
  const name = copy.getName();
  unserializeFromJSObject(copy, serializeToJSObject(source), 'unserializeFrom', project);
  copy.setName(name);
  copy.setAssetStoreAssetId('');
  copy.setAssetStoreOriginalName('');
}

/** Adds a variant, and returns its name: the wanted one, or the closest that is valid and free. */
export function addVariant(
  project: Project,
  { extension, eventsBasedObject }: CustomObjectType,
  wantedName: string,
  fill: (variant: EventsBasedObjectVariant) => void,
): string {
  const variants = eventsBasedObject.getVariants();
  // Tabs are named by the type and the variant, with "::" between them.
  const safeName = wantedName.replace(/:{2,}/g, ':').trim() || t('New variant');
  const name = generateUniqueName(safeName, (each) => variants.hasVariantNamed(each));
  const place = { project, eventsFunctionsExtension: extension, eventsBasedObject };
  edit({ kind: 'extensions', place, extensionNames: [extension.getName()] }, () =>
    fill(variants.insertNewVariant(name, 0)),
  );
  return name;
}

/** Copies the variant that the configuration uses, and makes it use the copy. The caller reports the object's edit. */
export function duplicateAndSelectVariant(
  project: Project,
  type: CustomObjectType,
  configuration: CustomObjectConfiguration,
  wantedName: string,
): void {
  const source = getUsedVariant(type.eventsBasedObject, configuration);
  const name = addVariant(project, type, wantedName, (copy) => copyVariant(project, source, copy));
  configuration.setVariantName(name);
}

/** The objects that use it get the default variant. */
export function removeVariant(
  project: Project,
  { extension, eventsBasedObject }: CustomObjectType,
  name: string,
  options?: EditOptions,
): void {
  const [extensionName, objectName] = [extension.getName(), eventsBasedObject.getName()];
  const place = { project, eventsFunctionsExtension: extension, eventsBasedObject };
  edit(
    { kind: 'extensions', place, extensionNames: [extensionName], deleted: true },
    () =>
      vn.WholeProjectRefactorer.removeEventsBasedObjectVariant(project, extension, eventsBasedObject, name),
    {
      ...options,
      items: [{ from: { kind: 'custom-object-variant', name, extensionName, objectName }, to: null }],
    },
  );
}

/** Objects from before variants configure each child themselves. */
export const overridesChildren = (
  eventsBasedObject: EventsBasedObject,
  configuration: CustomObjectConfiguration,
): boolean =>
  configuration.isForcedToOverrideEventsBasedObjectChildrenConfiguration() ||
  (!getVariantName(eventsBasedObject, configuration) &&
    configuration.isMarkedAsOverridingEventsBasedObjectChildrenConfiguration());
