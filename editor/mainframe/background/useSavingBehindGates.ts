import { openProject } from '@editor/platform/openProject';
import { useHasUnsavedChanges } from '@editor/project/UnsavedChangesContext';
import { useEffect } from 'react';
import { saveProject } from '../project/saveProject';
import type { Frame } from '../state/Frame';

/** An outage of the games platform covers the editor, but must cost nobody their work. */
export function useSavingBehindGates(frame: Frame): void {
  const hasUnsavedChanges = useHasUnsavedChanges();
  useEffect(() => {
    openProject.update({ save: hasUnsavedChanges ? () => void saveProject(frame) : null });
  }, [frame, hasUnsavedChanges]);
}
