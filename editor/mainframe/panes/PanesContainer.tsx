/*
 * Lays out the left, centre and right panes in a row, and lets the window size decide whether the
 * side panes share the width with the centre or cover it as drawers. The state of each side comes
 * from a hook, and serves the splitter, the edge flags of the centre and the classes of the side
 * area alike. The caller's render function fills the panes; it receives the place of a pane and,
 * for side panes, callbacks to close it.
 */
import { t } from '@foundation/i18n';
import { styled } from '@mui/material/styles';
import { useWindowSize } from '@ui/window/useWindowSize';
import type { ReactNode } from 'react';
import { PaneResizer } from './PaneResizer';
import { closingDuration } from './usePaneClosing';
import { type SidePane, useSidePane } from './useSidePane';
import { useSwipeToClose } from './useSwipeToClose';

/** What a pane knows of its place in the window. */
export interface PanePlace {
  paneIdentifier: 'left' | 'center' | 'right';
  /**
   * For the centre, the two flags depend on its neighbours: a hidden side pane or a drawer takes
   * no width, so the centre then touches that edge of the window.
   */
  isLeftMostPane: boolean;
  isRightMostPane: boolean;
  /** Only of drawers. */
  onCloseDrawer?: () => void;
  /** Only of side panes: they shrink before the callback removes their last tab. */
  onRequestPaneClose?: (removeLastTab: () => void) => void;
}

/**
 * The state classes are put together in SidePaneArea. Their widths need `!important` because the
 * splitter writes an inline width, which would win otherwise. A closing pane goes to width 0 while
 * its content keeps the width stored in `--pane-close-width`, so the content is cut off and not
 * squeezed.
 */
const Container = styled('div')({
  display: 'flex',
  flex: 1,
  minHeight: 0,
  position: 'relative',
  overflow: 'hidden',
  // The in-game editor is below the panes: their content receives pointer events, the panes themselves don't.
  pointerEvents: 'none',
  '& > .pane': { display: 'flex', minWidth: 0, overflow: 'hidden' },
  '& > .centerPane': { flex: 1 },
  '& > .sidePane': { width: 'clamp(300px, 30%, 420px)' },
  '& .paneContent': { display: 'flex', flex: 1, minWidth: 0 },
  '& > .closing': {
    width: '0 !important',
    transition: `width ${closingDuration}ms ease-in-out`,
    '& > .paneContent': { flex: '0 0 var(--pane-close-width)' },
  },
  '& > .drawer': {
    position: 'absolute',
    zIndex: 2,
    inset: 0,
    width: '100% !important',
    pointerEvents: 'auto',
    backgroundColor: 'var(--theme-surface-window-background-color)',
    transition: 'transform 0.2s ease-out, visibility 0.2s',
  },
  '& > .leftPane.closedDrawer': { transform: 'translateX(-100%)', visibility: 'hidden' },
  '& > .rightPane.closedDrawer': { transform: 'translateX(100%)', visibility: 'hidden' },
});

interface PanesContainerProps {
  /**
   * Not called for a side pane while that pane is hidden.
   */
  renderPane: (place: PanePlace) => ReactNode;
}

/** The editors of the main window, side by side. On small windows the side panes are drawers over the centre. */
export function PanesContainer({ renderPane }: PanesContainerProps) {
  const { isMobile } = useWindowSize();
  // Both sides are read here and not in their areas, since the splitters and the flags of the
  // centre need the same state.
  const left = useSidePane('left', isMobile);
  const right = useSidePane('right', isMobile);
  return (
    <Container role="group" aria-label={t('Resizable split pane')}>
      <SidePaneArea pane={left} renderPane={renderPane} />
      {left.isBesideCenter && <PaneResizer pane={left} />}
      <div id="pane-center" className="pane centerPane">
        {renderPane({
          paneIdentifier: 'center',
          isLeftMostPane: !left.isBesideCenter,
          isRightMostPane: !right.isBesideCenter,
        })}
      </div>
      {right.isBesideCenter && <PaneResizer pane={right} />}
      <SidePaneArea pane={right} renderPane={renderPane} />
    </Container>
  );
}

/**
 * The swipe hook comes before the early return, because React needs the same hooks in each render.
 * A closed drawer that still has tabs stays mounted, moved out of view and invisible, so its
 * editors keep their state. Drawers don't get the `closing` class: they slide by a transform and
 * keep their full width.
 */
function SidePaneArea({ pane, renderPane }: PanesContainerProps & { pane: SidePane }) {
  const { side, phase, isDrawer, isDrawerOpen, closeDrawer } = pane;
  const swipeProps = useSwipeToClose({ side, enabled: isDrawer, onClose: closeDrawer });
  if (phase === 'hidden') return null;
  const className = [
    'pane sidePane',
    `${side}Pane`,
    isDrawer && 'drawer',
    isDrawer && !isDrawerOpen && 'closedDrawer',
    phase === 'closing' && !isDrawer && 'closing',
  ];
  return (
    <div
      id={`pane-${side}`}
      ref={pane.paneRef}
      className={className.filter(Boolean).join(' ')}
      {...swipeProps}
    >
      <div className="paneContent">
        {renderPane({
          paneIdentifier: side,
          isLeftMostPane: side === 'left',
          isRightMostPane: side === 'right',
          onCloseDrawer: isDrawer ? closeDrawer : undefined,
          onRequestPaneClose: pane.requestPaneClose,
        })}
      </div>
    </div>
  );
}
