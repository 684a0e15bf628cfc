/*
 * Reports the layout names of the active tab as the ones to preview, and again whenever one
 * changes.
 */
import { useLayoutEffect } from 'react';
import { type PreviewedLayout, usePreviews } from './usePreviews';

/** Previews start with what the active tab shows. */
export function usePreviewedLayout(isActive: boolean, previewed: Partial<PreviewedLayout>): void {
  const { setPreviewedLayout } = usePreviews();
  // Separate values let the effect compare them one by one, so a new `previewed` object with equal
  // names doesn't run it again.
  const { layoutName = null, externalLayoutName = null } = previewed;
  const { eventsBasedObjectType = null, eventsBasedObjectVariantName = null } = previewed;
  useLayoutEffect(() => {
    if (isActive)
      setPreviewedLayout({
        layoutName,
        externalLayoutName,
        eventsBasedObjectType,
        eventsBasedObjectVariantName,
      });
  }, [
    isActive,
    setPreviewedLayout,
    layoutName,
    externalLayoutName,
    eventsBasedObjectType,
    eventsBasedObjectVariantName,
  ]);
}
