import type { ObjectConfiguration, Project } from '@core/library';
import { ObjectsRenderingService } from '@editor/rendering/ObjectsRenderingService';
import { useResource3DPreviewUpdates } from '@editor/resources/resource3DPreview/useResource3DPreviewUpdates';
import { useForceUpdate } from '@foundation/hooks/useForceUpdate';
import { useCallback } from 'react';

/** Returns a function from an object to its thumbnail's URL, and re-renders when that of a 3D model gets ready. */
export function useObjectThumbnails(project: Project): (configuration: ObjectConfiguration) => string {
  useResource3DPreviewUpdates(useForceUpdate());
  return useCallback(
    (configuration) => ObjectsRenderingService.getThumbnail(project, configuration),
    [project],
  );
}
