import { useEffect } from 'react';
import { getResource3DPreviewUpdatesCount, subscribeToResource3DPreviewUpdates } from './previewCache';

/** For components that show thumbnails of objects: those of 3D models arrive later. */
export function useResource3DPreviewUpdates(callback: () => void): void {
  const renderedCount = getResource3DPreviewUpdatesCount();
  useEffect(() => subscribeToResource3DPreviewUpdates(callback), [callback]);
  useEffect(() => {
    // Some may have arrived since they were read.
    if (getResource3DPreviewUpdatesCount() !== renderedCount) callback();
  });
}
