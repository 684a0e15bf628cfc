/*
 * Draws one row of the variables list and turns what the user does in it into calls of the shared
 * actions, with the node id of the row. The row gets plain values and stores none of the
 * variables' data; typed text is held in its inline fields. Drags go through the shared draggedId:
 * the source row writes it, and the row below the pointer reads it to decide whether and where to
 * drop. The value part depends on the type: a toggle for booleans, an input for the rest.
 */
import { t } from '@foundation/i18n';
import { createDragSourceAndDropTarget } from '@ui/dragAndDrop/createDragSourceAndDropTarget';
import { DropIndicator } from '@ui/dragAndDrop/DropIndicator';
import {
  ArrowLeftRight,
  ChevronDown,
  ChevronRight,
  GripVertical,
  type LucideIcon,
  Maximize2,
  Pencil,
  Plus,
  RotateCcw,
} from 'lucide-react';
import { Fragment, type MouseEvent, memo, type RefObject, useRef, useState } from 'react';
import type { DropPosition } from '../tree/moveVariable';
import type { VariableNodeId } from '../tree/nodeIds';
import { VariableTypeSelector } from '../VariableTypeSelector';
import { InlineField } from './InlineField';
import type { VariablesActions } from './useVariablesEditing';

/**
 * In pixels. Rows are placed by multiplication, so a row at position 2 starts at 60, and the real
 * height has to match.
 */
export const rowHeight = 30;

/** The same for all rows of a list. */
export interface RowSettings {
  actions: VariablesActions;
  /** The row of this list that is being dragged. Rows of other lists can't be dropped here. */
  draggedId: RefObject<VariableNodeId | null>;
  /**
   * Hides the type names and indents by 10 pixels per level instead of 24: a row at depth 3 starts
   * at 30, not 72.
   */
  isNarrow: boolean;
  /**
   * One width for the whole list, so that the types and values line up whatever the depth of a
   * row.
   */
  rightSideWidth: number;
  /**
   * When set, rows without children keep an empty fold cell too, which keeps the names aligned.
   */
  hasFoldColumn: boolean;
  /**
   * Locks the name, type and dragging of rows at depth 0; their values and their children stay
   * editable.
   */
  isListLocked: boolean;
  commitsEveryKey: boolean;
  openLargerEditor(nodeId: VariableNodeId): void;
  openLoopCounterMenu(event: MouseEvent, nodeId: VariableNodeId): void;
}

/** Plain values, so that a row only renders again when what it shows has changed. */
export interface VariableRowProps {
  /**
   * Compared by identity in memo: a new object here makes every row render again, so the list
   * should keep it as long as nothing in it changes.
   */
  settings: RowSettings;
  /** Changes when the row is reused for another variable. */
  identity: string | number;
  /**
   * Counted from 0, and used for the vertical offset. Screen readers get it plus one.
   */
  position: number;
  nodeId: VariableNodeId;
  /**
   * With commitsEveryKey, an empty name isn't passed on while typing, so the field can be cleared
   * to enter a new one. On Enter or blur, it is.
   */
  name: string;
  /**
   * Goes into the element ids, as in variable-3-name for index 3.
   */
  index: number;
  depth: number;
  /**
   * One of the type constants of vn.Variable.
   */
  type: number;
  /**
   * Not shown for collections, which show their number of children, nor when the values are mixed.
   */
  value: string | number | boolean;
  childrenCount: number;
  hasMixedValues: boolean;
  isCollection: boolean;
  isExpanded: boolean;
  isSelected: boolean;
  /**
   * The name and type are read-only and the row can't be dragged. At depth 0 a plain value can
   * still be edited, and a collection offers a button to override it.
   */
  isInherited: boolean;
  /**
   * Fixes the type and adds the Reset button, which removes the variable of this row.
   */
  isOverriding: boolean;
  isArrayElement: boolean;
  /**
   * Affects nothing but the error message at the type selector.
   */
  differsFromFirstElement: boolean;
  /**
   * Shows a fixed number type and a label in place of the value, and opens its own context menu.
   */
  isLoopCounter: boolean;
}

const DragSourceAndDropTarget = createDragSourceAndDropTarget('variable-editor', {
  touchDragStart: 'immediate',
});

// Plain buttons, icons and tooltips: a row has up to three, and rows are created while scrolling.
const RowButton = (props: { icon: LucideIcon; label: string; onClick(): void; expanded?: boolean }) => (
  <button
    type="button"
    title={props.label}
    aria-label={props.label}
    aria-expanded={props.expanded}
    onClick={props.onClick}
  >
    <props.icon size={16} strokeWidth={1.75} />
  </button>
);

/**
 * Rows can be reused, so the fields are keyed by identity: for another variable they mount anew,
 * and a half-typed text doesn't carry over to it.
 */
export const VariableRow = memo((props: VariableRowProps) => {
  const { settings, nodeId, depth, isInherited, isLoopCounter, isExpanded } = props;
  const { actions, draggedId, isNarrow } = settings;
  const element = useRef<HTMLDivElement>(null);
  const [dropPosition, setDropPosition] = useState<DropPosition>('before');
  // Children of a locked list have a depth above 0 and aren't locked.
  const isLocked = settings.isListLocked && depth === 0;
  // Also decides whether the handle shows its grip.
  const canDrag = !isInherited && !isLoopCounter && !isLocked;
  const id = `variable-${props.index}`;

  // Outside of the drag component, which renders again when drags begin and end.
  const fields = (
    <Fragment key={props.identity}>
      <InlineField
        id={`${id}-name`}
        className={props.isOverriding ? 'name overriding' : 'name'}
        aria-label={t('Variable name')}
        value={props.name}
        readOnly={isInherited || props.isArrayElement || isLocked}
        commitsEveryKey={settings.commitsEveryKey}
        onCommit={(text, reason) => (text || reason === 'blur') && actions.rename(nodeId, text)}
      />
      <div className="rightSide" style={{ width: settings.rightSideWidth }}>
        <div className={isNarrow ? 'type' : 'type named'}>
          <VariableTypeSelector
            id={`${id}-type`}
            nodeId={nodeId}
            variableType={isLoopCounter ? vn.Variable.Number : props.type}
            readOnlyWithIcon={isInherited || props.isOverriding}
            disabled={isLocked || isLoopCounter}
            hideTypeName={isNarrow}
            errorMessage={
              props.differsFromFirstElement ? t('Every child of an array must be the same type.') : undefined
            }
            onChange={actions.changeType}
          />
        </div>
        {isLoopCounter ? (
          <span className="label">{t('Counter of the loop')}</span>
        ) : (
          <ValueEditor {...props} />
        )}
        {props.isCollection && !isInherited && !props.hasMixedValues && (
          <RowButton icon={Plus} label={t('Add child')} onClick={() => actions.addChild(nodeId)} />
        )}
        {props.isCollection && isInherited && depth === 0 && (
          <RowButton icon={Pencil} label={t('Edit')} onClick={() => actions.overrideCollection(nodeId)} />
        )}
        {props.isOverriding && (
          <RowButton icon={RotateCcw} label={t('Reset')} onClick={() => actions.remove(nodeId)} />
        )}
      </div>
    </Fragment>
  );

  return (
    <DragSourceAndDropTarget
      canDrag={() => canDrag}
      beginDrag={() => {
        // Set before any row is asked about a drop: canDrop and drop read this ref, not the
        // dragged item.
        draggedId.current = nodeId;
        return { nodeId };
      }}
      endDrag={() => {
        // Left set, it would let a later drag from another list pass for this row.
        draggedId.current = null;
      }}
      canDrop={() => draggedId.current !== null && actions.canMove(draggedId.current, nodeId)}
      hover={(monitor) => {
        // Measured at each hover, since scrolling moves the row within the window.
        const top = element.current?.getBoundingClientRect().top ?? 0;
        // The upper half drops before the row, the lower half after it. With the top at 200, a
        // pointer at 214 gives 'before' and one at 215 gives 'after'.
        setDropPosition((monitor.getClientOffset()?.y ?? 0) - top < rowHeight / 2 ? 'before' : 'after');
      }}
      drop={() => draggedId.current !== null && actions.move(draggedId.current, nodeId, dropPosition)}
    >
      {({ connectDragSource, connectDragPreview, connectDropTarget, isOver, canDrop }) =>
        connectDropTarget(
          <div
            role="listitem"
            aria-posinset={props.position + 1}
            className="rowSlot"
            data-node-id={nodeId}
            style={{ top: props.position * rowHeight }}
          >
            {connectDragPreview(
              <div>
                <div
                  ref={element}
                  role="none"
                  className={`row${props.isSelected ? ' selected' : ''}${isInherited ? ' inherited' : ''}`}
                  style={{ paddingLeft: depth * (isNarrow ? 10 : 24) }}
                  onPointerUp={(event) => actions.selectRow(nodeId, event.ctrlKey || event.metaKey)}
                  onKeyUp={(event) => event.key === 'Tab' && actions.selectRow(nodeId, false)}
                  onContextMenu={
                    isLoopCounter ? (event) => settings.openLoopCounterMenu(event, nodeId) : undefined
                  }
                >
                  {settings.hasFoldColumn && (
                    <span className="fold">
                      {props.isCollection && (
                        <RowButton
                          icon={isExpanded ? ChevronDown : ChevronRight}
                          label={isExpanded ? t('Fold') : t('Unfold')}
                          expanded={isExpanded}
                          onClick={() => actions.toggleFolded(nodeId)}
                        />
                      )}
                    </span>
                  )}
                  {connectDragSource(<span className="handle">{canDrag && <GripVertical size={16} />}</span>)}
                  {fields}
                </div>
              </div>,
            )}
            {isOver && (
              <div className="dropIndicator" style={{ top: dropPosition === 'before' ? 0 : rowHeight }}>
                <DropIndicator canDrop={canDrop} />
              </div>
            )}
          </div>,
        )
      }
    </DragSourceAndDropTarget>
  );
});

/**
 * Booleans get a label with a toggle; other types share an input, which is disabled for
 * collections, for mixed types and for texts with line breaks.
 */
function ValueEditor(props: VariableRowProps) {
  const { settings, nodeId, type, value, hasMixedValues, isCollection, childrenCount } = props;
  // Values of every type are passed as text, so a toggle sends 'true' or 'false'.
  const setValue = (text: string) => settings.actions.setValue(nodeId, text);
  // Children of an inherited collection can't be changed one by one; the collection has to be
  // overridden at depth 0 first.
  const isReadOnly = props.isInherited && props.depth > 0;

  if (type === vn.Variable.Boolean)
    return (
      <>
        <span className="label">{hasMixedValues ? t('Mixed values') : value ? t('True') : t('False')}</span>
        {!isReadOnly && (
          <RowButton
            icon={ArrowLeftRight}
            label={value ? t('Set to false') : t('Set to true')}
            onClick={() => setValue(String(!value))}
          />
        )}
      </>
    );

  // A collection with 0 children shows "No children", with 1 "1 child", with 4 "4 children".
  const text = isCollection
    ? t('{0, plural, =0 {No children} one {1 child} other {# children}}', { 0: childrenCount })
    : String(value);
  // A single-line input would strip line breaks and so change the text. They are shown as ↵ in a
  // disabled field instead, and such a string is edited with the larger editor.
  return (
    <>
      <InlineField
        id={`variable-${props.index}-text-value`}
        className="value"
        aria-label={t('Variable value')}
        type={type === vn.Variable.Number ? 'number' : 'text'}
        step="any"
        value={hasMixedValues ? '' : text.replace(/\r\n?|\n/g, '↵')}
        placeholder={hasMixedValues ? t('Mixed values') : t('Value')}
        disabled={isCollection || isReadOnly || type === vn.Variable.MixedTypes || /[\r\n]/.test(text)}
        commitsEveryKey={settings.commitsEveryKey}
        onCommit={setValue}
      />
      {type === vn.Variable.String && !isReadOnly && (
        <RowButton
          icon={Maximize2}
          label={t('Open in a larger editor')}
          onClick={() => settings.openLargerEditor(nodeId)}
        />
      )}
    </>
  );
}
