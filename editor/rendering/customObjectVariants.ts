import type {
  CustomObjectConfiguration,
  EventsBasedObject,
  EventsBasedObjectVariant,
  ObjectConfiguration,
} from '@core/library';

/** The variant that the object names, or the default one when there is none of that name. */
export function getVariantOfConfiguration(
  eventsBasedObject: EventsBasedObject,
  configuration: CustomObjectConfiguration,
): EventsBasedObjectVariant {
  const variants = eventsBasedObject.getVariants();
  const name = configuration.getVariantName();
  return variants.hasVariantNamed(name) ? variants.getVariant(name) : eventsBasedObject.getDefaultVariant();
}

/** How a child looks in one custom object: as the variant has it, unless the object overrides its children. */
export function getChildObjectConfigurationForVariant(
  childName: string,
  eventsBasedObject: EventsBasedObject,
  configuration: CustomObjectConfiguration,
  variant: EventsBasedObjectVariant,
): ObjectConfiguration | null {
  const child = variant.getObjects().findObject(childName);
  if (!child) return null;
  const isOverridden =
    configuration.isForcedToOverrideEventsBasedObjectChildrenConfiguration() ||
    (variant === eventsBasedObject.getDefaultVariant() &&
      configuration.isMarkedAsOverridingEventsBasedObjectChildrenConfiguration());
  return isOverridden ? configuration.getChildObjectConfiguration(childName) : child.getConfiguration();
}
