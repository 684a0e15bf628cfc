import type { Project } from '@core/library';
import { CanvasResourcesLoader } from '@editor/rendering/CanvasResourcesLoader';
import { useLoaded } from '@foundation/hooks/useLoaded';
import type { Model } from '@runtime/drawing/models/readModel';

/** Null while it loads, and when it can't be loaded. */
export function useModel(project: Project, resourceName: string): Model | null {
  const { value } = useLoaded(
    () => CanvasResourcesLoader.get3DModel(project, resourceName),
    [project, resourceName],
  );
  return value ?? null;
}
