import { useEffect } from 'react';
import { subscribeToResource3DPreviewUpdates } from './previewCache';

/** For components that show thumbnails of objects: those of 3D models arrive later. */
export function useResource3DPreviewUpdates(callback: () => void): void {
  useEffect(() => subscribeToResource3DPreviewUpdates(callback), [callback]);
}
