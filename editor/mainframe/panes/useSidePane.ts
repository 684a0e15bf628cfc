import { useEffect, useRef, useState } from 'react';
import { useMainFrameState } from '../state/MainFrameContext';
import { usePaneClosing } from './usePaneClosing';

export type SidePaneIdentifier = 'left' | 'right';

/** A pane beside the centre: it is there while it has tabs. On small windows it is a drawer over the centre. */
export function useSidePane(side: SidePaneIdentifier, isDrawer: boolean) {
  const paneRef = useRef<HTMLDivElement>(null);
  const editorsCount = useMainFrameState(({ editorTabs }) => editorTabs.panes[side].editors.length);
  const isRightPaneEmpty = useMainFrameState(({ editorTabs }) => editorTabs.panes.right.editors.length === 0);
  const { phase, requestPaneClose } = usePaneClosing({ paneRef, editorsCount, isDrawer });
  const hasEditors = editorsCount > 0;

  // When both have tabs as the window gets small, only the right one covers the centre.
  const [isDrawerOpen, setIsDrawerOpen] = useState(true);
  useEffect(() => {
    setIsDrawerOpen(!isDrawer || (hasEditors && (side === 'right' || isRightPaneEmpty)));
  }, [isDrawer]);
  useEffect(() => {
    if (hasEditors) setIsDrawerOpen(true);
  }, [hasEditors]);

  return {
    side,
    paneRef,
    phase,
    isDrawer,
    isDrawerOpen,
    closeDrawer: () => setIsDrawerOpen(false),
    requestPaneClose,
    /** It takes a part of the window's width. */
    isBesideCenter: !isDrawer && phase !== 'hidden',
  };
}

export type SidePane = ReturnType<typeof useSidePane>;
