import { afterFrame } from '@foundation/afterFrame';
import { t } from '@foundation/i18n';
import { styled } from '@mui/material/styles';
import { ColumnDropIndicator } from '@ui/dragAndDrop/ColumnDropIndicator';
import { createDragSourceAndDropTarget } from '@ui/dragAndDrop/createDragSourceAndDropTarget';
import { HoldForMenuProgress } from '@ui/menus/HoldForMenuProgress';
import { useWindowSize } from '@ui/window/useWindowSize';
import { type CSSProperties, type KeyboardEvent, useEffect, useRef } from 'react';
import type { EditorPane, EditorTab } from '../EditorTabsState';
import { useMainFrameState } from '../state/MainFrameContext';
import { ClosableTab, getEditorTabElementId } from './ClosableTab';

const DraggableClosableTab = createDragSourceAndDropTarget<EditorTab>('draggable-closable-tab', {
  touchDragStart: 'afterHold',
});

const homePageTabWidth = 35;

const Strip = styled('div')({
  display: 'flex',
  flex: 1,
  alignItems: 'center',
  minWidth: 0,
  height: '100%',
  overflowX: 'auto',
  overflowY: 'hidden',
  scrollbarWidth: 'none',
  '& > .slot': {
    display: 'flex',
    position: 'relative',
    boxSizing: 'border-box',
    flexShrink: 0,
    paddingInline: 1,
    height: 'var(--tab-height)',
    maxWidth: 'var(--tab-max-width)',
    borderRadius: 6,
    transition: 'transform 0.1s, box-shadow 0.1s',
    '&.readyToDrag': { transform: 'scale(1.03)', boxShadow: '0 4px 12px rgb(0 0 0 / 30%)' },
  },
});

interface DraggableEditorTabsProps {
  pane: EditorPane;
  onClickTab: (index: number) => void;
  onCloseTab: (tab: EditorTab) => void;
  onCloseOtherTabs: (tab: EditorTab) => void;
  onCloseAll: () => void;
  onPopOutTab: (tab: EditorTab) => void;
  onDropTab: (fromIndex: number, toIndex: number) => void;
}

/** The tabs of a pane. They share its width, and scroll once they can't get any smaller. */
export function DraggableEditorTabs({ pane, onDropTab, ...callbacks }: DraggableEditorTabsProps) {
  const { editors, currentTab } = pane;
  const project = useMainFrameState((state) => state.currentProject);
  const { isMobile } = useWindowSize();
  /** Belongs to one drag of this strip: tabs stay in their pane. */
  const draggedIndex = useRef<number | null>(null);
  const selectedTab = editors[currentTab];
  const selectedElementId = selectedTab && getEditorTabElementId(selectedTab);

  useEffect(() => {
    if (!selectedElementId) return;
    // Before the frame is drawn, it would lay out the whole page once more.
    return afterFrame(() =>
      document
        .getElementById(selectedElementId)
        ?.scrollIntoView({ behavior: 'smooth', block: 'nearest', inline: isMobile ? 'end' : 'nearest' }),
    );
  }, [selectedTab?.id, selectedElementId, isMobile]);

  const startsWithHomePage = editors[0]?.kind === 'start page';
  const share = startsWithHomePage
    ? `(100% - ${homePageTabWidth}px) / ${Math.max(1, editors.length - 1)}`
    : `100% / ${editors.length}`;
  const style = { '--tab-max-width': `max(${isMobile ? 100 : 80}px, ${share})` } as CSSProperties;

  const moveFocus = (event: KeyboardEvent<HTMLElement>) => {
    const step = { ArrowLeft: -1, ArrowRight: 1 }[event.key];
    if (!step) return;
    const next = (currentTab + step + editors.length) % editors.length;
    callbacks.onClickTab(next);
    event.currentTarget.querySelectorAll<HTMLElement>('[role="tab"]')[next]?.focus();
  };

  return (
    <Strip
      role="tablist"
      aria-label={t('Open editors')}
      style={style}
      onWheel={({ deltaY, currentTarget }) => {
        currentTarget.scrollLeft += deltaY;
      }}
      onKeyDown={moveFocus}
    >
      {editors.map((tab, index) => (
        <DraggableClosableTab
          key={tab.id}
          beginDrag={() => {
            draggedIndex.current = index;
            return tab;
          }}
          canDrag={() => index > 0}
          endDrag={() => {
            draggedIndex.current = null;
          }}
          canDrop={() => draggedIndex.current !== null}
          drop={() => {
            if (draggedIndex.current !== null) onDropTab(draggedIndex.current, index);
          }}
        >
          {({ connectDragSource, connectDropTarget, isOver, isReadyToDrag }) =>
            connectDragSource(
              connectDropTarget(
                <div
                  role="presentation"
                  className={`slot title-bar-non-draggable-part${isReadyToDrag ? ' readyToDrag' : ''}`}
                >
                  <ClosableTab
                    tab={tab}
                    project={project}
                    isSelected={index === currentTab}
                    onClick={() => callbacks.onClickTab(index)}
                    onClose={() => callbacks.onCloseTab(tab)}
                    onCloseOthers={() => callbacks.onCloseOtherTabs(tab)}
                    onCloseAll={callbacks.onCloseAll}
                    onPopOut={() => callbacks.onPopOutTab(tab)}
                  />
                  {isReadyToDrag && <HoldForMenuProgress />}
                  {isOver && <ColumnDropIndicator />}
                </div>,
              ),
            )
          }
        </DraggableClosableTab>
      ))}
    </Strip>
  );
}
