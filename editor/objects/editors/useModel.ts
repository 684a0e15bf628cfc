import type { Project } from '@core/library';
import { CanvasResourcesLoader } from '@editor/rendering/CanvasResourcesLoader';
import type { Model } from '@runtime/drawing/models/readModel';
import { useEffect, useState } from 'react';

/** Null while it loads, and when it can't be loaded. */
export function useModel(project: Project, resourceName: string): Model | null {
  const [loaded, setLoaded] = useState<{ resourceName: string; model: Model } | null>(null);
  useEffect(() => {
    let isCancelled = false;
    CanvasResourcesLoader.get3DModel(project, resourceName).then(
      (model) => {
        if (!isCancelled) setLoaded({ resourceName, model });
      },
      (error) => console.error(`Unable to load the 3D model "${resourceName}":`, error),
    );
    return () => {
      isCancelled = true;
    };
  }, [project, resourceName]);
  return loaded?.resourceName === resourceName ? loaded.model : null;
}
