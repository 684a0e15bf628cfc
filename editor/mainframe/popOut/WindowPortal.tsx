/*
 * Opens a browser window on mount, renders the content into its root element through a React
 * portal, and closes the window on unmount. The opened window is kept in state, which drives the
 * effects that measure its root and set its title. Content appears only once the window exists and
 * has been measured.
 */
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { msg } from '@foundation/i18n';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import { type ElementSize, useElementSize } from '@ui/layout/useElementSize';
import { PortalContainerContext } from '@ui/window/PortalContainerContext';
import { type ReactNode, useEffect, useState } from 'react';
import { createPortal } from 'react-dom';
import { openPopOutWindow, type PopOutWindow } from './openPopOutWindow';

interface WindowPortalProps {
  title: string;
  initialWidth: number;
  initialHeight: number;
  renderContent(content: { popOut: Window; windowSize: ElementSize }): ReactNode;
  /** The window was closed from outside, or couldn't be opened. */
  onClose(): void;
  /** The window stays open, because it shows a dialog. */
  onCloseRefused(): void;
}

/** Renders into a window of its own, which is open for as long as this is mounted. */
export function WindowPortal(props: WindowPortalProps) {
  const { title, renderContent } = props;
  const { showAlert } = useAlertDialogs();
  const [popOut, setPopOut] = useState<PopOutWindow | null>(null);
  const [observeSize, windowSize] = useElementSize();

  // The window keeps these two callbacks for its whole life, while the props can change with each
  // render.
  const onClosed = useStableCallback(() => props.onClose());
  const onCloseRefused = useStableCallback(() => props.onCloseRefused());
  const open = useStableCallback(() => {
    const opened = openPopOutWindow({
      width: props.initialWidth,
      height: props.initialHeight,
      onClosed,
      onCloseRefused,
    });
    setPopOut(opened);
    if (opened) return opened.close;
    void showAlert({
      title: msg('Unable to open this window'),
      message: msg('Please check if popups are blocked in your browser settings.'),
    });
    // A blocked popup reaches the parent like a closed window, without waiting for the alert to be
    // dismissed.
    onClosed();
    return undefined;
  });
  // No dependencies: a later change of the initial size must not open a second window. The
  // returned `close` runs as the cleanup.
  useEffect(() => open(), []);
  useEffect(() => observeSize(popOut?.root ?? null), [popOut, observeSize]);
  useEffect(() => {
    // A window that was closed from outside stays in the state until the parent unmounts this.
    if (popOut && !popOut.window.closed) popOut.root.ownerDocument.title = title;
  }, [popOut, title]);

  if (!popOut || !windowSize) return null;
  return createPortal(
    <PortalContainerContext value={popOut.root.ownerDocument.body}>
      {renderContent({ popOut: popOut.window, windowSize })}
    </PortalContainerContext>,
    popOut.root,
  );
}
