import { useEditRevision } from '@editor/project/edits/useProjectEdits';
import { useRevision } from '@foundation/hooks/useRevision';
import { useEffect } from 'react';
import {
  registerOnResourceExternallyChangedCallback,
  unregisterOnResourceExternallyChangedCallback,
} from './resourcesWatcher';

/**
 * Renders the component again when resources are edited, or their files change. Returns a number that changes with them,
 * as a dependency for memos.
 */
export function useResourcesRevision(): number {
  const [fileChanges, update] = useRevision();
  useEffect(() => {
    const id = registerOnResourceExternallyChangedCallback(update);
    return () => unregisterOnResourceExternallyChangedCallback(id);
  }, [update]);
  return useEditRevision(['resources']) + fileChanges;
}
