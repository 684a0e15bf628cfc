import type { Project } from '@core/library';
import { useEffect } from 'react';

const callbacks = new Set<(project: Project) => void>();

export function triggerResourcesHaveChanged(project: Project): void {
  for (const callback of [...callbacks]) callback(project);
}

export function useResourcesChangedWatcher({
  project,
  callback,
}: {
  project: Project;
  callback(): void;
}): void {
  useEffect(() => {
    const listener = (changedProject: Project) => changedProject === project && callback();
    callbacks.add(listener);
    return () => void callbacks.delete(listener);
  }, [project, callback]);
}
