import { isDialogOpen } from '@ui/window/pageElements';
import { useEffect } from 'react';
import { popOuts } from '../navigation/popOuts';
import { hasChangesToLose } from '../project/closeProject';
import type { Frame } from '../state/Frame';

/** Makes the browser ask before closing a window with unsaved changes. Its pop-outs would close with it. */
export function useWindowCloseGuard(frame: Frame): void {
  useEffect(() => {
    const askAboutChanges = (event: BeforeUnloadEvent) => {
      const isAnyDialogPoppedOut = [...popOuts.values()].some(({ window }) => isDialogOpen(window.document));
      if (hasChangesToLose(frame) || isAnyDialogPoppedOut) event.preventDefault();
    };
    window.addEventListener('beforeunload', askAboutChanges);
    return () => window.removeEventListener('beforeunload', askAboutChanges);
  }, [frame]);
}
