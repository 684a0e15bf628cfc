import type { Project, Resource } from '@core/library';
import {
  getResourceFilePathStatuses,
  type ResourceFilePathStatus,
} from '@editor/resources/localResourceFiles';
import { useEffect, useState } from 'react';

/** In milliseconds. Debounced: a folder that is copied into the project changes hundreds of files. */
const checkDelay = 150;

/** Which files are missing, or outside of the project's folder, by resource name. Checked again for each new list. */
export function useResourceFileStatuses(project: Project, resources: Resource[]) {
  const [statuses, setStatuses] = useState<ReadonlyMap<string, ResourceFilePathStatus>>(new Map());
  useEffect(() => {
    let isCurrent = true;
    const timer = setTimeout(async () => {
      try {
        const found = await getResourceFilePathStatuses(project);
        if (isCurrent) setStatuses(found);
      } catch (error) {
        console.error('Unable to check the files of the resources:', error);
      }
    }, checkDelay);
    return () => {
      isCurrent = false;
      clearTimeout(timer);
    };
  }, [project, resources]);
  return statuses;
}
