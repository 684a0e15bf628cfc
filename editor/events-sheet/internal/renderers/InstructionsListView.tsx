/*
 * Renders a list of conditions or actions with its rows and the button to add to it.
 * InstructionsListView draws an InstructionRow per instruction, and a row whose instruction can
 * hold sub-instructions draws another InstructionsListView, so nesting follows the data. Clicks,
 * keys and long touches on a row change the selection of the sheet, open its dialog or ask for a
 * menu; the row keeps no selection of its own. Handlers wrapped in alone stop the event there, so
 * that the surrounding event row doesn't react as well.
 */
import type { InstructionMetadata, InstructionsList } from '@core/library';
import { getInstructionMetadata } from '@editor/project/events/getInstructionMetadata';
import type { EventsScope } from '@editor/project/scope/EventsScope';
import { useLongTouch } from '@foundation/hooks/useLongTouch';
import { t } from '@foundation/i18n';
import { longTouchMenuDelay, touchDragStartAttribute } from '@ui/dragAndDrop/touchDrag';
import { isActivateKey, isValidateKey } from '@ui/keyboard/keys';
import { HoldForMenuProgress } from '@ui/menus/HoldForMenuProgress';
import clsx from 'clsx';
import { Ban, Hourglass, type LucideIcon, type LucideProps, TriangleAlert } from 'lucide-react';
import { type SyntheticEvent, useContext, useState } from 'react';
import type { InstructionContext, InstructionsListContext } from '../model/eventContexts';
import { isInstructionInSelection, selectInstruction } from '../model/selection';
import { useSheet, useSheetState } from '../model/useSheet';
import { hasInstructionsInClipboard, pasteInstructionsInInstructionsList } from '../operations/clipboard';
import { closeInlineEditor } from '../operations/inlineEditing';
import { listsByElement, PressItemContext } from '../tree/dragSources';
import { longTouchContext, useRowView, useTreeView } from '../tree/viewContexts';
import { ImageIcon } from './ImageIcon';
import { InstructionSentence } from './InstructionSentence';

interface InstructionsListViewProps {
  instrsList: InstructionsList;
  isCondition: boolean;
  className: string;
  idPrefix: string;
  disabled: boolean;
  /**
   * Changes only the id and the text of the add button.
   */
  isSubList?: boolean;
}

export function InstructionsListView(props: InstructionsListViewProps) {
  const { instrsList, isCondition, idPrefix } = props;
  const { event } = useRowView();
  // This context is shared by the rows, the add button and the drag code. The ids nest through
  // idPrefix: with "event-0", the second condition is "event-0-condition-1", and the first of its
  // sub-conditions is "event-0-condition-1-condition-0".
  const list = { event, instrsList, isCondition };
  const kind = isCondition ? 'condition' : 'action';
  // The ref callback is a new function at each render, so React calls it again and listsByElement
  // gets the current list for the element. React also calls it with null, which is skipped, and
  // void keeps it from returning the map.
  return (
    <div
      ref={(element) => void (element && listsByElement.set(element, list))}
      id={`${idPrefix}-${kind}s`}
      className={`instructions-list ${props.className}`}
    >
      {instrsList.instructions.map((instruction, index) => (
        <InstructionRow
          key={instruction.ptr}
          id={`${idPrefix}-${kind}-${index}`}
          context={{ ...list, instruction }}
          disabled={props.disabled}
        />
      ))}
      <AddInstructionButtons list={list} isSubList={props.isSubList} />
    </div>
  );
}

/** Keeps an event from the row around, which would select the whole event. */
const alone =
  <Event extends SyntheticEvent>(handle: (event: Event) => void) =>
  (event: Event) => {
    // Also cancels what the browser would do by itself, such as its own context menu.
    event.preventDefault();
    event.stopPropagation();
    handle(event);
  };

function AddInstructionButtons({ list, isSubList }: { list: InstructionsListContext; isSubList?: boolean }) {
  const sheet = useSheet();
  const { screenType } = useTreeView();
  // The clipboard is looked at when the pointer enters the add button, not while rendering. The
  // paste button hides again when the pointer leaves the container around both buttons, so it can
  // be reached.
  const [canPaste, setCanPaste] = useState(false);
  // A plain click opens the dialog without an anchor. A right click or a long touch passes the
  // button as the anchor, which is the quick menu its title speaks of.
  const open = (anchorEl?: HTMLElement) => sheet.openDialog({ kind: 'instruction', ...list, anchorEl });
  const { contextMenuProps } = useLongTouch(({ currentTarget }) => open(currentTarget as HTMLElement), {
    context: longTouchContext,
  });
  const { isCondition } = list;
  // An empty list has an id of its own: "add-condition-button-empty" instead of
  // "add-condition-button". A sub-list doesn't use this id, whether it is empty or not.
  const id = `add-${isCondition ? 'condition' : 'action'}-button${list.instrsList.size() === 0 ? '-empty' : ''}`;
  const label = isCondition ? t('Add condition') : t('Add action');
  return (
    <div onPointerLeave={() => setCanPaste(false)}>
      <button
        type="button"
        id={isSubList ? 'add-sub-condition-button' : id}
        className="add-link"
        onPointerEnter={() => setCanPaste(hasInstructionsInClipboard(isCondition))}
        title={screenType === 'touch' ? t('Long press for quick menu') : t('Right-click for quick menu')}
        onClick={alone(() => open())}
        onContextMenu={alone(({ currentTarget }) => open(currentTarget))}
        {...contextMenuProps}
      >
        {`+ ${isSubList ? t('Add a sub-condition') : label}`}
      </button>
      {canPaste && (
        <button
          type="button"
          className="add-link"
          onClick={alone(() => pasteInstructionsInInstructionsList(sheet, list))}
        >
          {isCondition ? t('(or paste conditions)') : t('(or paste actions)')}
        </button>
      )}
    </div>
  );
}

/**
 * One matching kind of scope is enough. An instruction meant only for asynchronous functions is
 * relevant in a function that is async, but not in a layout or in an ordinary function. A mismatch
 * only adds the warning style to the row.
 */
const isInstructionRelevantForScope = (scope: EventsScope, metadata: InstructionMetadata): boolean =>
  (metadata.isRelevantForLayoutEvents() && !!(scope.layout ?? scope.externalEvents)) ||
  (metadata.isRelevantForFunctionEvents() && !!scope.eventsFunction) ||
  (metadata.isRelevantForAsynchronousFunctionEvents() && !!scope.eventsFunction?.isAsync()) ||
  (metadata.isRelevantForCustomObjectEvents() && !!scope.eventsBasedObject);

/** A mark is made of plain elements: the kit's icons and tooltips are too costly while the sheet scrolls. */
const Mark = ({ title, Icon, ...iconProps }: LucideProps & { title: string; Icon: LucideIcon }) => (
  <span role="img" title={title} className="instruction-mark">
    <Icon className="icon" strokeWidth={1.75} {...iconProps} />
  </span>
);

interface InstructionIconsProps {
  context: InstructionContext;
  metadata: InstructionMetadata;
  isDeprecated: boolean;
}

function InstructionIcons({
  context: { instruction, isCondition },
  metadata,
  isDeprecated,
}: InstructionIconsProps) {
  // May be empty, and then no icon is drawn.
  const src = metadata.getSmallIconFilename();
  // Guesses from the source whether the icon has a single colour: embedded SVG images and files
  // with "_black" in their name get the monochrome class.
  const isMonochrome = src.startsWith('data:image/svg+xml') || src.includes('_black');
  // A function, so that the texts are only looked up for deprecated instructions. Without a
  // message the filter leaves the first part alone, with no colon after it.
  const describeDeprecation = () =>
    [isCondition ? t('Deprecated condition') : t('Deprecated action'), metadata.getDeprecationMessage()]
      .filter(Boolean)
      .join(': ');
  // The hourglass tells that later actions wait. An action that is asynchronous only by choice
  // shows it when it is awaited, while one that has no choice shows it at all times.
  return (
    <>
      {isDeprecated && (
        <Mark
          title={describeDeprecation()}
          Icon={TriangleAlert}
          color="var(--event-sheet-instruction-parameter-warning-color)"
        />
      )}
      {instruction.isInverted() && (
        <Mark
          title={t('Condition is negated')}
          Icon={Ban}
          color="var(--event-sheet-instruction-parameter-error-color)"
          strokeWidth={2.5}
        />
      )}
      {metadata.isAsync() && (!metadata.isOptionallyAsync() || instruction.isAwaited()) && (
        <Mark
          title={t('Next actions (and sub-events) will wait for this action to be finished before running.')}
          Icon={Hourglass}
        />
      )}
      {src && <ImageIcon src={src} className={isMonochrome && 'monochrome'} />}
    </>
  );
}

function InstructionRow({
  id,
  context,
  disabled,
}: {
  id: string;
  context: InstructionContext;
  disabled: boolean;
}) {
  const { instruction, instrsList, isCondition } = context;
  const sheet = useSheet();
  // Tells the drag code around the sheet which instruction was pressed, with the row element as
  // the drag preview.
  const pressItem = useContext(PressItemContext);
  const { screenType, showDeprecatedInstructionWarning: warning } = useTreeView();
  // A function, so that handlers read the selection at the time of the click and not the one from
  // the last render.
  const isSelected = () => isInstructionInSelection(sheet.selection, instruction);
  // Returns a plain string or false, so a row whose own highlight stays the same gives the same
  // value when others are selected. Being held for a drag wins over being selected.
  const highlight = useSheetState(({ heldInstruction }) => {
    if (heldInstruction === instruction) return 'ready-to-drag';
    return isSelected() && 'selected';
  });
  const metadata = getInstructionMetadata(instruction.getType(), isCondition);
  // Hidden metadata is what marks an instruction as deprecated. The setting "no" turns off this
  // mark as well as the warning about the scope.
  const isDeprecated = warning !== 'no' && metadata.isHidden();

  // The new selection is worked out from the one in the sheet at that moment; with multiSelect,
  // the shift key, the earlier selection is taken into account. An undefined shiftKey counts as
  // false.
  const select = (multiSelect = false) =>
    sheet.select(selectInstruction(sheet.selection, context, multiSelect));
  const openEditor = () => {
    // The first click of a double click may have been on a parameter.
    closeInlineEditor(sheet);
    sheet.openDialog({ kind: 'instruction', ...context });
  };
  const openMenu = (at: { clientX: number; clientY: number; shiftKey?: boolean }) => {
    // Selects first, so that the menu opens with this instruction already in the selection.
    select(at.shiftKey);
    sheet.menuRequested.emit({ kind: 'instruction', x: at.clientX, y: at.clientY });
  };
  // A long touch calls the same openMenu as a right click. Its delay is set explicitly, because
  // holding a row also starts a drag and the two have to be told apart by time.
  const { contextMenuProps } = useLongTouch(openMenu, {
    context: longTouchContext,
    delay: longTouchMenuDelay,
  });

  // Other sheets have rows of the same `id`.
  const sentenceId = `sentence-${instruction.ptr}`;
  // On touch screens the first tap selects and a tap on an already selected row opens the editor;
  // elsewhere a double click does that. With the keyboard, a validating key opens the editor, and
  // the other activating keys select, adding to the selection with shift.
  return (
    // Holds the drag preview too, which must not count as an instruction of the list.
    <div>
      <div
        id={id}
        role="group"
        aria-labelledby={sentenceId}
        aria-description={instruction.isInverted() ? t('Condition is negated') : undefined}
        // biome-ignore lint/a11y/noNoninteractiveTabindex: keys select it and open its editor
        tabIndex={0}
        data-ptr={instruction.ptr}
        className={clsx('instruction instruction-box selectable', highlight, {
          'warning-instruction':
            isDeprecated || (warning !== 'no' && !isInstructionRelevantForScope(sheet.scope, metadata)),
        })}
        {...{ [touchDragStartAttribute]: 'afterHold' }}
        onPointerDown={({ currentTarget }) => pressItem({ ...context, preview: currentTarget })}
        onClick={alone(({ shiftKey }) =>
          screenType === 'touch' && isSelected() ? openEditor() : select(shiftKey),
        )}
        onDoubleClick={alone(openEditor)}
        onContextMenu={alone((click) => openMenu(click))}
        onKeyDown={(press) => {
          // Other keys are left alone, so that they still reach the handlers of the sheet.
          if (isActivateKey(press))
            alone(() => (isValidateKey(press) ? openEditor() : select(press.shiftKey)))(press);
        }}
        {...contextMenuProps}
      >
        {highlight === 'ready-to-drag' && <HoldForMenuProgress />}
        <InstructionIcons context={context} metadata={metadata} isDeprecated={isDeprecated} />
        <span
          id={sentenceId}
          className={clsx(disabled && 'disabled-text')}
          data-instruction={instruction.getType()}
          data-instruction-inverted={instruction.isInverted() || undefined}
        >
          {isDeprecated && warning === 'icon-and-deprecated-warning-text' && '[DEPRECATED] '}
          <InstructionSentence instruction={instruction} instrsList={instrsList} isCondition={isCondition} />
        </span>
      </div>
      {metadata.canHaveSubInstructions() && (
        <InstructionsListView
          isSubList
          instrsList={instruction.getSubInstructions()}
          isCondition={isCondition}
          className="sub-instructions-container"
          idPrefix={id}
          disabled={disabled}
        />
      )}
    </div>
  );
}
