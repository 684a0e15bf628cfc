/*
 * Renders the events of a sheet as a scrolling tree in which just the rows near the viewport
 * exist. EventsTree sets the sizes and theme, and EventsScroller flattens the events into rows,
 * asks useVirtualRows for the range to show, and hands each row plain values so that its memo can
 * hold. Highlights, dragging and the scroll target come from the sheet's state, while the search
 * text and display preferences travel to the renderers through TreeViewContext. Arrow keys are
 * handled on the scroller, so they work even when no row has the focus.
 */
import type { BaseEvent } from '@core/library';
import { eventTypes } from '@core/tables/eventTypes';
import { codeEditorPreferences } from '@editor/code-editor/preferences';
import { instructionPreferences } from '@editor/instructions/preferences';
import { isValidElseEvent } from '@editor/project/events/elseEvents';
import type { ProjectScopedContainersAccessor } from '@editor/project/scope/ProjectScopedContainersAccessor';
import { ObjectsRenderingService } from '@editor/rendering/ObjectsRenderingService';
import { t } from '@foundation/i18n';
import { usePreference } from '@foundation/preferences/usePreference';
import { UiThemeContext } from '@ui/themes/UiThemeContext';
import { useScreenType } from '@ui/window/useScreenType';
import { useWindowSize } from '@ui/window/useWindowSize';
import { type CSSProperties, type KeyboardEvent, useContext, useEffect, useMemo } from 'react';
import { type EventContext, getEventPath } from '../model/eventContexts';
import { enterEvent } from '../model/Sheet';
import { useSheet, useSheetState } from '../model/useSheet';
import { type Direction, moveCursor, nudgeSelection } from '../operations/arrowKeys';
import { closeInlineEditor } from '../operations/inlineEditing';
import { ImageIcon } from '../renderers/ImageIcon';
import { PressItemContext } from './dragSources';
import { EventRowContainer } from './EventRowContainer';
import { EventsTreeBottomButtons } from './EventsTreeBottomButtons';
import { type EventsTreeNode, flattenEventsTree, isAtOrUnder, isLastSibling } from './rows';
import { TreeRoot } from './styles';
import { useTreeDragAndDrop } from './useTreeDragAndDrop';
import { useVirtualRows } from './useVirtualRows';
import { type TreeView, TreeViewContext } from './viewContexts';

interface EventsTreeProps {
  projectScopedContainersAccessor: ProjectScopedContainersAccessor;
}

/**
 * Gathers what all rows share in one memoized object. Each value used in it has to be listed as a
 * dependency: a missing one would leave rows with stale settings, and a new object at each scroll
 * step would render every reader of the context.
 */
function useNewTreeView(accessor: ProjectScopedContainersAccessor): TreeView {
  const eventsSheetShowObjectThumbnails = usePreference(
    instructionPreferences.eventsSheetShowObjectThumbnails,
  );
  const showDeprecatedInstructionWarning = usePreference(
    instructionPreferences.showDeprecatedInstructionWarning,
  );
  const useAssignmentOperators = usePreference(instructionPreferences.eventsSheetUseAssignmentOperators);
  const screenType = useScreenType();
  const highlightedSearchText = useSheetState(({ searchHighlight }) => searchHighlight?.text ?? '');
  const highlightedSearchMatchCase = useSheetState(({ searchHighlight }) => !!searchHighlight?.matchCase);
  return useMemo(
    () => ({
      screenType,
      useAssignmentOperators,
      showDeprecatedInstructionWarning,
      highlightedSearchText,
      highlightedSearchMatchCase,
      // Gives null when thumbnails are switched off or when the name matches no object in scope,
      // for example after the object was deleted, so callers must cope with no image.
      renderObjectThumbnail(name) {
        if (!eventsSheetShowObjectThumbnails) return null;
        const object = accessor.get().getObjectsContainersList().findObject(name);
        if (!object) return null;
        const src = ObjectsRenderingService.getThumbnail(
          accessor.getScope().project,
          object.getConfiguration(),
        );
        return <ImageIcon src={src} />;
      },
    }),
    [
      accessor,
      screenType,
      useAssignmentOperators,
      showDeprecatedInstructionWarning,
      highlightedSearchText,
      highlightedSearchMatchCase,
      eventsSheetShowObjectThumbnails,
    ],
  );
}

/** Which events to mark as found, and the one among them that the user is at. */
function useHighlightedEvents(): { matches: ReadonlySet<BaseEvent>; focused: BaseEvent | null | undefined } {
  const highlight = useSheetState((state) => state.searchHighlight);
  const navigated = useSheetState((state) => state.navigationHighlightEvent);
  // A set makes the lookup per row cheap. Without a highlight it is built from undefined, which
  // gives an empty set.
  const matches = useMemo(() => new Set(highlight?.results), [highlight?.results]);
  // An event navigated to takes precedence over the search. Otherwise a null offset falls back to
  // the first result, so one match stands out before the user steps through them; with no results
  // this is undefined and equals no row.
  return { matches, focused: navigated ?? highlight?.results[highlight.focusOffset ?? 0] };
}

/** For each level from the root to the row, whether its line goes on below: "1" or "0". */
const getLines = (row: EventContext | null): string =>
  row ? getLines(row.parent) + (isLastSibling(row) ? '0' : '1') : '';

const directions: Record<string, Direction | undefined> = {
  ArrowUp: 'up',
  ArrowDown: 'down',
  ArrowLeft: 'left',
  ArrowRight: 'right',
};

export function EventsTree(props: EventsTreeProps) {
  const fontSize = usePreference(codeEditorPreferences.eventsSheetZoomLevel);
  const eventsSheetIndentScale = usePreference(instructionPreferences.eventsSheetIndentScale);
  const { isMobile } = useWindowSize();
  const { palette } = useContext(UiThemeContext);
  // Used twice, as a CSS variable for drawing and as a number for drag and drop, so both must come
  // from this one value. At a scale of 0.5, a level is 11px wide on a desktop and 5.5px on mobile.
  const indentWidth = (isMobile ? 11 : 22) * eventsSheetIndentScale;
  // Sizes follow the zoom: a font size of 14 gives icons of Math.round(15.96) = 16px and a minimum
  // width of 42px for missing parameters.
  const style = {
    fontSize,
    '--indent-width': `${indentWidth}px`,
    '--icon-size': `${Math.round(1.14 * fontSize)}px`,
    '--instruction-missing-parameter-min-width': `${Math.round(3 * fontSize)}px`,
  } as CSSProperties;

  return (
    <TreeRoot className={`events-tree ${palette.type}-theme${isMobile ? ' small-width' : ''}`} style={style}>
      <EventsScroller {...props} indentWidth={indentWidth} />
    </TreeRoot>
  );
}

/** Renders at every step of scrolling, which the styled root around it is too costly for. */
function EventsScroller({
  projectScopedContainersAccessor,
  indentWidth,
}: EventsTreeProps & { indentWidth: number }) {
  const sheet = useSheet();
  const revision = useSheetState((state) => state.revision);
  const draggedEvent = useSheetState((state) => state.draggedEvent);
  const { matches, focused } = useHighlightedEvents();
  const treeView = useNewTreeView(projectScopedContainersAccessor);

  // The revision is not read inside, but it is what signals an edit or a fold: sheet.events alone
  // would not tell React that the rows are out of date.
  const rows = useMemo(() => flattenEventsTree(sheet.events), [sheet, revision]);
  const revealRequest = useSheetState((state) => state.revealRequest);
  const { scroller, initialStyle, spacer, list, layout, start, end, onScroll } = useVirtualRows(
    rows,
    revealRequest,
  );
  const drag = useTreeDragAndDrop({ scroller, spacer, layout, indentWidth });

  // Rows that leave the viewport take the focus and the anchor of a popover with them.
  useEffect(() => {
    // isConnected is false once the anchor's row was removed, and an editor without its anchor
    // would have no place to show. With no editor open the comparison is with undefined, so
    // nothing closes.
    if (sheet.state.inlineEditing?.anchorEl.isConnected === false) closeInlineEditor(sheet);
    sheet.takeLostFocus();
  }, [sheet, start, end]);

  // React events also bubble out of portals, such as dialogs opened from a row, so a target
  // outside the scroller's DOM is ignored. Arrows in text fields and code areas keep moving the
  // caret.
  const onKeyDown = (event: KeyboardEvent<HTMLElement>) => {
    const direction = directions[event.key];
    const target = event.target as HTMLElement;
    if (
      !direction ||
      !event.currentTarget.contains(target) ||
      target.closest('input, textarea, select, .code-area')
    )
      return;
    // Keeps the browser from scrolling by itself while the cursor or the events move.
    event.preventDefault();
    // Alt moves the selected events instead of the cursor, and Shift is not passed on in that
    // case.
    if (event.altKey) return nudgeSelection(sheet, direction);
    // The index is read as text, so row "0" still counts as found in the test below.
    const focusedRow = target.closest<HTMLElement>('[data-row-index]')?.dataset['rowIndex'];
    // Where the cursor can start: the row with the focus, or else the one at the top of the
    // viewport. It is undefined in an empty sheet, hence the optional access.
    const fallback = rows[focusedRow ? Number(focusedRow) : layout.getIndexAt(layout.top)];
    moveCursor(sheet, direction, event.shiftKey, fallback?.event);
  };

  // Walks up to the root, then enters each ancestor on the way back and finally the row's own
  // event, so inner scopes are added after outer ones. The result is a prop of a memoized row, so
  // a different accessor renders that row again.
  const getAccessor = (row: EventsTreeNode | null): ProjectScopedContainersAccessor =>
    row ? enterEvent(getAccessor(row.parent), row.event) : projectScopedContainersAccessor;

  // Rows are keyed by the event's pointer, not by position, so a row keeps its DOM and focus when
  // events above it come or go. The slice starts at start, so the fourth rendered row with start
  // 40 gets rowIndex 43, the index that the key handler looks up in rows.
  return drag.connectDropTarget(
    // biome-ignore lint/a11y/noStaticElementInteractions: it holds the focus while no row does
    <div
      ref={scroller}
      className="events-scroller"
      style={initialStyle}
      tabIndex={-1}
      onScroll={onScroll}
      onKeyDown={onKeyDown}
      {...drag.dragProps}
    >
      <div ref={spacer} className="events-spacer">
        <TreeViewContext value={treeView}>
          <PressItemContext value={drag.pressItem}>
            <div ref={list} role="tree" aria-label={t('Events')} aria-multiselectable>
              {rows.slice(start, end).map((row, index) => (
                <EventRowContainer
                  key={row.event.ptr}
                  event={row.event}
                  revision={sheet.getRevision(row.event)}
                  projectScopedContainersAccessor={getAccessor(row)}
                  rowIndex={start + index}
                  idPrefix={`event-${getEventPath(row).join('-')}`}
                  lines={getLines(row)}
                  disabled={row.disabled}
                  hasSubEvents={row.event.subEvents.events.length > 0}
                  isFolded={row.event.folded}
                  isValidElseEvent={
                    row.event.type === eventTypes.else && isValidElseEvent(row.eventsList, row.indexInList)
                  }
                  isDragged={isAtOrUnder(row, draggedEvent)}
                  isSearchMatch={matches.has(row.event)}
                  isSearchFocus={row.event === focused}
                />
              ))}
            </div>
          </PressItemContext>
        </TreeViewContext>
        {drag.dropLine && (
          <div
            className={drag.dropLine.canDrop ? 'drop-indicator' : 'cant-drop-indicator'}
            style={{ top: drag.dropLine.top, left: drag.dropLine.left, width: drag.dropLine.width }}
          />
        )}
      </div>
      <EventsTreeBottomButtons isEmpty={rows.length === 0} />
    </div>,
  );
}
