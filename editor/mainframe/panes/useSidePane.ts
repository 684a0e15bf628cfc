import type { SidePaneIdentifier } from '@editor/workbench/EditorKind';
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { useEffect, useRef } from 'react';
import { useMainFrame, useMainFrameState } from '../state/MainFrameContext';
import { usePaneClosing } from './usePaneClosing';

/** A pane beside the centre: shown while it has tabs. On small windows it is a drawer over the centre. */
export function useSidePane(side: SidePaneIdentifier, isDrawer: boolean) {
  const { store } = useMainFrame().frame;
  const paneRef = useRef<HTMLDivElement>(null);
  const editorsCount = useMainFrameState(({ editorTabs }) => editorTabs.panes[side].editors.length);
  const isDrawerOpen = useMainFrameState(({ openDrawers }) => openDrawers[side]);
  const { phase, requestPaneClose } = usePaneClosing({ paneRef, editorsCount, isDrawer });
  const setIsDrawerOpen = useStableCallback((isOpen: boolean) =>
    store.update(({ openDrawers }) => ({ openDrawers: { ...openDrawers, [side]: isOpen } })),
  );

  useEffect(() => {
    const { panes } = store.getState().editorTabs;
    // When both have tabs as the window gets small, only the right one covers the centre.
    setIsDrawerOpen(!isDrawer || side === 'right' || panes.right.editors.length === 0);
  }, [isDrawer, side, store]);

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
