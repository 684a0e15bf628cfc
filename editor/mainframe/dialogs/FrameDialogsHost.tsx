/*
 * Mounts the frame's dialogs on demand, and only in one window. Their code is loaded when the
 * first dialog is shown here. The store holds the opened dialog for all windows, so each host
 * compares its own window with the active one to decide whether to show it.
 */
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { loadLater } from '@foundation/loadLater';
import { getActiveWindow, getWindowOf } from '@foundation/window/activeWindow';
import { PortalContainerContext } from '@ui/window/PortalContainerContext';
import { Suspense, useContext, useEffect, useMemo } from 'react';
import { useMainFrame, useMainFrameState } from '../state/MainFrameContext';

const FrameDialogs = loadLater(async () => (await import('./FrameDialogs')).FrameDialogs);

/** Shows the frame's dialog in the window from which it was opened. None is needed at startup. */
export function FrameDialogsHost() {
  const { frame } = useMainFrame();
  const dialog = useMainFrameState(({ openedDialog }) => openedDialog);
  const container = useContext(PortalContainerContext);
  // The active window is read only when the dialog or the container changes. If it were read at
  // each render, an open dialog could jump to another window as soon as that one became active.
  const isShownHere = useMemo(
    () => !!dialog && getActiveWindow() === getWindowOf(container),
    [dialog, container],
  );
  // Called when the host unmounts. A dialog shown here would otherwise stay open in the store with
  // no window showing it; one that belongs to another window is left alone.
  const closeWithWindow = useStableCallback(() => {
    if (isShownHere) frame.store.update({ openedDialog: null });
  });
  // The effect does nothing but return its cleanup. With no dependencies it runs at unmount only,
  // and the stable callback still sees the latest isShownHere.
  useEffect(() => closeWithWindow, []);

  return (
    isShownHere && (
      <Suspense>
        <FrameDialogs />
      </Suspense>
    )
  );
}
