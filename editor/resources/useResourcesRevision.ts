import { useEditRevision } from '@editor/project/edits/useProjectEdits';
import { useEffect, useState } from 'react';
import {
  registerOnResourceExternallyChangedCallback,
  unregisterOnResourceExternallyChangedCallback,
} from './resourcesWatcher';

/**
 * Renders the component again when resources are edited, or their files change. Returns a number that changes with them,
 * as a dependency for memos.
 */
export function useResourcesRevision(): number {
  const [fileChanges, setFileChanges] = useState(0);
  useEffect(() => {
    const id = registerOnResourceExternallyChangedCallback(() => setFileChanges((count) => count + 1));
    return () => unregisterOnResourceExternallyChangedCallback(id);
  }, []);
  return useEditRevision(['resources']) + fileChanges;
}
