import { loadLater } from '@foundation/loadLater';
import { Suspense } from 'react';
import { useMainFrameState } from '../state/MainFrameContext';

const FrameDialogs = loadLater(async () => (await import('./FrameDialogs')).FrameDialogs);

/** Shows the dialogs of the frame, none of which is needed at startup. */
export function FrameDialogsHost() {
  const isDialogOpen = useMainFrameState(({ openedDialog }) => openedDialog !== null);
  return (
    isDialogOpen && (
      <Suspense>
        <FrameDialogs />
      </Suspense>
    )
  );
}
