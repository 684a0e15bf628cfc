import type { CustomObjectConfiguration, EventsBasedObject, EventsFunctionsExtension } from '@core/library';

/** What came from a store is never edited in place: an update would overwrite the changes. */
export function isVariantEditable(
  configuration: CustomObjectConfiguration | null,
  eventsBasedObject: EventsBasedObject | null,
  extension: EventsFunctionsExtension | null,
): boolean {
  if (!configuration || !eventsBasedObject || !extension) return false;
  const variants = eventsBasedObject.getVariants();
  const name = configuration.getVariantName();
  if (variants.hasVariantNamed(name)) return variants.getVariant(name).getAssetStoreAssetId() === '';
  return (
    eventsBasedObject.getDefaultVariant().getAssetStoreAssetId() === '' &&
    extension.getOriginName() !== 'varnoth-extension-store'
  );
}
