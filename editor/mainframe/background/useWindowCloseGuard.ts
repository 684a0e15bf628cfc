import { useEffect } from 'react';
import type { Frame } from '../state/Frame';

/** Lets the browser ask before a window with unsaved changes goes. */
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
