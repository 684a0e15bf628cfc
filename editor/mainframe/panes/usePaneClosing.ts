import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { type RefObject, useEffect, useRef, useState } from 'react';

export const closingDuration = 250;

interface PaneClosingOptions {
  paneRef: RefObject<HTMLElement | null>;
  editorsCount: number;
  /** Drawers have an animation of their own. */
  isDrawer: boolean;
}

/**
 * A side pane shrinks away when it loses its last tab. A pane that closes its last tab itself shrinks first, so that
 * the tab can be seen until the end.
 */
export function usePaneClosing({ paneRef, editorsCount, isDrawer }: PaneClosingOptions) {
  const [phase, setPhase] = useState<'shown' | 'closing' | 'hidden'>(editorsCount > 0 ? 'shown' : 'hidden');
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const isOwnClosing = useRef(false);

  const startClosing = (onEnd?: () => void) => {
    // What is inside keeps its width, and slides out of sight.
    paneRef.current?.style.setProperty('--pane-close-width', `${paneRef.current.offsetWidth}px`);
    setPhase('closing');
    clearTimeout(timer.current);
    timer.current = setTimeout(() => {
      onEnd?.();
      setPhase('hidden');
    }, closingDuration);
  };

  const onEditorsCountChanged = useStableCallback(() => {
    if (editorsCount > 0) {
      clearTimeout(timer.current);
      isOwnClosing.current = false;
      setPhase('shown');
    } else if (isOwnClosing.current) isOwnClosing.current = false;
    else if (phase !== 'hidden') startClosing();
  });
  useEffect(() => onEditorsCountChanged(), [editorsCount]);
  useEffect(() => () => clearTimeout(timer.current), []);

  /** The callback removes the last tab. It isn't called when the pane gets another tab meanwhile. */
  const requestPaneClose = (callback: () => void) => {
    if (isDrawer) return callback();
    isOwnClosing.current = true;
    startClosing(callback);
  };

  return { phase, requestPaneClose };
}
