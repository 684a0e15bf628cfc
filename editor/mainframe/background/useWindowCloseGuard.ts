import { useEffect } from 'react';
import type { Frame } from '../state/Frame';

/** Makes the browser ask before closing a window with unsaved changes. */
export function useWindowCloseGuard({ store, getServices }: Frame): void {
  useEffect(() => {
    const askAboutChanges = (event: BeforeUnloadEvent) => {
      if (store.getState().currentProject && getServices().unsavedChanges.getChangesCount() > 0)
        event.preventDefault();
    };
    window.addEventListener('beforeunload', askAboutChanges);
    return () => window.removeEventListener('beforeunload', askAboutChanges);
  }, [store, getServices]);
}
