import type { Project } from '@core/library';
import { useForceUpdate } from '@foundation/hooks/useForceUpdate';
import { ResourcesLoader } from './ResourcesLoader';
import { useResourcesChangedWatcher } from './useResourcesChangedWatcher';

/** The URL of a resource, which changes with its file. Null when the project has no such resource. */
export function useResourceUrl(project: Project, resourceName: string): string | null {
  useResourcesChangedWatcher({ project, callback: useForceUpdate() });
  const exists = project.getResourcesManager().hasResource(resourceName);
  return exists ? ResourcesLoader.getResourceFullUrl(project, resourceName) : null;
}
