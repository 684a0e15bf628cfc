/** The files that are overwritten from inside a dialog: Cancel puts them back. */
import { useLazyValue } from '@foundation/hooks/useLazyValue';
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { PortalContainerContext } from '@ui/window/PortalContainerContext';
import { useContext, useEffect } from 'react';

type Restore = () => Promise<void>;

export class CancelableFiles {
  private restores: Restore[] = [];

  constructor(
    /** Where the dialog is: those of a window lie on top of each other. */
    readonly container: HTMLElement | null,
    /** Makes Cancel ask first. */
    readonly notifyOfChange: () => void,
  ) {}

  /** Whether Cancel would take back what may have been a lot of work. */
  get areOverwritten(): boolean {
    return this.restores.length > 0;
  }

  restoreOnCancel(restore: Restore): void {
    this.restores.push(restore);
  }

  /** To call on Apply. */
  keep(): void {
    this.restores = [];
  }

  async restore(): Promise<void> {
    for (const restore of this.restores.splice(0).toReversed())
      await restore().catch((error) => console.error('Unable to put back a file:', error));
  }
}

/** In the order in which the dialogs were opened. */
const openDialogs = new Set<CancelableFiles>();

export const areFilesOverwritten = (): boolean => [...openDialogs].some((files) => files.areOverwritten);

/** For a dialog: unless its files are kept, they are put back when it goes away. */
export function useCancelableFiles(notifyOfChange: () => void): CancelableFiles {
  const container = useContext(PortalContainerContext);
  const notify = useStableCallback(notifyOfChange);
  const files = useLazyValue(() => new CancelableFiles(container, notify));
  useEffect(() => {
    openDialogs.add(files);
    return () => {
      openDialogs.delete(files);
      void files.restore();
    };
  }, [files]);
  return files;
}

/** For what is shown in a dialog, or isn't. */
export function useFindDialogFiles(): () => CancelableFiles | undefined {
  const container = useContext(PortalContainerContext);
  return () => [...openDialogs].findLast((files) => files.container === container);
}
