import { type ReactNode, useLayoutEffect } from 'react';
import { PreviewQueue } from './PreviewQueue';
import { setResource3DPreviewRequester } from './previewCache';

/** Renders the thumbnails of 3D models that anything in the editor asks for. Mounted once. */
export function Resource3DPreviewProvider({ children }: { children: ReactNode }) {
  useLayoutEffect(() => {
    const queue = new PreviewQueue();
    setResource3DPreviewRequester(queue.getResourcePreview);
    return () => {
      queue.stop();
      setResource3DPreviewRequester(null);
    };
  }, []);
  return children;
}
