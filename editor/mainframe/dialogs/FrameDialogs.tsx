import { type ReactNode, Suspense } from 'react';
import { useMainFrame, useMainFrameState } from '../state/MainFrameContext';
import type { OpenedDialog } from '../state/MainFrameState';
import { type FrameDialogProps, frameDialogRegistry } from './frameDialogRegistry';

/** The dialog that is open. */
export function FrameDialogs() {
  const { frame } = useMainFrame();
  const dialog = useMainFrameState(({ openedDialog }) => openedDialog);
  const project = useMainFrameState(({ currentProject }) => currentProject);
  if (!dialog) return null;
  // Each entry takes the dialogs of its own name.
  const render = frameDialogRegistry[dialog.name] as (
    props: FrameDialogProps<OpenedDialog['name']>,
  ) => ReactNode;
  // Another dialog may have taken its place by the time that something has ended for which it waited.
  const onClose = () =>
    frame.store.update(({ openedDialog }) => ({
      openedDialog: openedDialog === dialog ? null : openedDialog,
    }));
  return <Suspense>{render({ dialog, project, onClose })}</Suspense>;
}
