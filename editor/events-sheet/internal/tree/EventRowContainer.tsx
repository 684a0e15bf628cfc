/*
 * Draws one row of the events tree: the lines from its parents, the fold button, the move handle
 * and the content from the renderer registered for the event. The container is memoized, so a row
 * renders again when a prop, its selected flag or a context changes; edits to the event reach it
 * through the revision prop. Clicks, keys, the context menu and long touches all go through the
 * same select helper. Renderers below read the event and its scope from RowViewContext.
 */
import type { BaseEvent } from '@core/library';
import { useLongTouch } from '@foundation/hooks/useLongTouch';
import { t } from '@foundation/i18n';
import { touchDragStartAttribute } from '@ui/dragAndDrop/touchDrag';
import { isActivateKey, isValidateKey } from '@ui/keyboard/keys';
import clsx from 'clsx';
import { type CSSProperties, type KeyboardEvent, type MouseEvent, memo, useContext, useMemo } from 'react';
import { useDragDropManager } from 'react-dnd';
import { isTextEvent } from '../model/eventContexts';
import { isEventInSelection, selectEvent } from '../model/selection';
import { useSheet, useSheetState } from '../model/useSheet';
import { setFolded } from '../operations/select';
import { type EventRendererProps, getEventComponent } from '../renderers/EventRenderersRegistry';
import { getBackgroundColor } from '../renderers/textEvents';
import { PressItemContext } from './dragSources';
import { longTouchContext, type RowView, RowViewContext } from './viewContexts';

/** Only values that stay equal while the row looks the same. */
interface EventRowContainerProps extends RowView, EventRendererProps {
  rowIndex: number;
  /** For each level down to the row, "1" if its line goes on below. */
  lines: string;
  hasSubEvents: boolean;
  isFolded: boolean;
  isDragged: boolean;
  isSearchMatch: boolean;
  isSearchFocus: boolean;
}

/** The lines that lead from the parents to a row, and its fold button. */
function Scaffold({ event, lines, hasSubEvents, isFolded, isValidElseEvent }: EventRowContainerProps) {
  const sheet = useSheet();
  // The string has one character per level, so "10" is a row at depth 1: its parent has a sibling
  // below, and the row is the last of its own siblings. Level 0 then draws a line through, and
  // level 1 a line from above that turns right.
  const depth = lines.length - 1;
  const hasConnector = !isValidElseEvent && !event.disabled && event.isExecutable();
  return (
    <>
      {Array.from(lines, (line, level) => (
        <div
          // biome-ignore lint/suspicious/noArrayIndexKey: a block is nothing but its level
          key={level}
          className={clsx('line-block', {
            'line-above': line === '1' || level === depth,
            'line-below': line === '1',
            // The last row ends the line, whatever it is.
            'line-right': level === depth && (hasConnector || line !== '1'),
          })}
        />
      ))}
      {hasSubEvents && (
        <button
          type="button"
          className={isFolded ? 'expand-button' : 'collapse-button'}
          // For the pointer: the row itself says whether it is folded.
          aria-hidden
          title={isFolded ? t('Expand') : t('Collapse')}
          tabIndex={-1}
          onClick={() => setFolded(sheet, event, !isFolded)}
        />
      )}
    </>
  );
}

function MoveHandle({ event }: { event: BaseEvent }) {
  // Supplied by the tree's drag and drop. The parent element passed on press is the whole event
  // row, which serves as the preview.
  const pressItem = useContext(PressItemContext);
  const isAiGenerated = useSheetState((state) =>
    state.highlightedAiGeneratedEventIds.has(event.aiGeneratedEventId),
  );
  // The AI mark wins over the color of a text event, because an inline background would override
  // the one from the class.
  const isColored = isTextEvent(event) && !isAiGenerated;
  return (
    <div
      className={clsx('move-handle', isAiGenerated && 'ai-generated-event-move-handle')}
      style={
        isColored ? { backgroundColor: getBackgroundColor(event), filter: 'brightness(0.8)' } : undefined
      }
      {...{ [touchDragStartAttribute]: 'immediate' }}
      onPointerDown={({ currentTarget }) => pressItem({ event, preview: currentTarget.parentElement! })}
    />
  );
}

/**
 * Elements inside a field or code area count too, since closest walks up from the target.
 */
const isInTextField = ({ target }: MouseEvent) =>
  !!(target as Element).closest('textarea, input, .code-area');

export const EventRowContainer = memo(function EventRowContainer(props: EventRowContainerProps) {
  const { event, revision, projectScopedContainersAccessor, lines, idPrefix, disabled } = props;
  const sheet = useSheet();
  const dragDropManager = useDragDropManager();
  const isSelected = useSheetState(({ selection }) => isEventInSelection(selection, event));
  // Kept stable because a new context value renders each reader again. The revision is a
  // dependency because an edit can leave the event object the same, and the containers are then
  // fetched anew.
  const rowView = useMemo(
    () => ({
      event,
      revision,
      projectScopedContainersAccessor,
      projectScopedContainers: projectScopedContainersAccessor.get(),
    }),
    [event, revision, projectScopedContainersAccessor],
  );

  // An undefined shiftKey, as from a long touch, falls back to false and replaces the selection.
  const select = (multiSelect = false) => sheet.select(selectEvent(sheet.selection, event, multiSelect));
  const openMenu = (at: { clientX: number; clientY: number; shiftKey?: boolean }) => {
    // Selecting comes first, so the menu opens for a selection that includes this event.
    select(at.shiftKey);
    sheet.menuRequested.emit({ kind: 'event', x: at.clientX, y: at.clientY });
  };
  const { contextMenuProps } = useLongTouch(
    (touch) => {
      // A touch may already have started a drag, which must end before the menu opens. The check
      // is needed because react-dnd throws when endDrag is called with no drag under way.
      if (dragDropManager.getMonitor().isDragging()) dragDropManager.getActions().endDrag();
      openMenu(touch);
    },
    { context: longTouchContext },
  );
  const onContextMenu = (click: MouseEvent) => {
    // Leaves the browser's own menu, with its copy and paste, to text fields.
    if (isInTextField(click)) return;
    click.preventDefault();
    openMenu(click);
  };
  const onKeyDown = (press: KeyboardEvent) => {
    // Presses that bubble up from a button or field inside the row belong to that element, so the
    // row reacts just when it has the focus itself.
    if (press.target !== press.currentTarget || !isActivateKey(press)) return;
    press.preventDefault();
    select(press.shiftKey);
    // The validate key also opens a text event for typing; other activating keys just select it.
    if (isValidateKey(press) && isTextEvent(event)) sheet.store.update({ typedEvent: event });
  };

  const Renderer = getEventComponent(event);
  return (
    <div
      className={clsx('tree-row', props.isDragged && 'dragged')}
      data-row-index={props.rowIndex}
      style={{ '--depth': lines.length - 1 } as CSSProperties}
    >
      <Scaffold {...props} />
      <div
        role="treeitem"
        aria-level={lines.length}
        aria-selected={isSelected}
        aria-expanded={props.hasSubEvents ? !props.isFolded : undefined}
        tabIndex={0}
        className={clsx('event-row large-selectable', {
          'large-selected': isSelected,
          'search-match': props.isSearchMatch,
          'search-focus': props.isSearchFocus,
        })}
        onClick={(click) => select(click.shiftKey)}
        onContextMenu={onContextMenu}
        onKeyDown={onKeyDown}
        {...contextMenuProps}
      >
        <MoveHandle event={event} />
        <div className="event-content">
          <RowViewContext value={rowView}>
            <Renderer
              event={event}
              idPrefix={idPrefix}
              disabled={disabled}
              isValidElseEvent={props.isValidElseEvent}
            />
          </RowViewContext>
        </div>
      </div>
    </div>
  );
});
