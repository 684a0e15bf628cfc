/*
 * Draws one parameter of an events function as a block whose name, type and texts can be edited,
 * and which can be moved, copied or deleted from a menu or by dragging. Two checks decide what is
 * allowed: the lock on the whole list, and whether a position lies among the leading fixed
 * parameters. Changes to the parameter list go through the parameter edit functions, while
 * descriptions go through the text edits of the scope. Blocks of one list cooperate through the
 * shared list object, which carries the dragged index and the request to reveal a parameter.
 */
import type { ParameterMetadata } from '@core/library';
import {
  addParameter,
  changeParameterType,
  copyParameter,
  countParameterValues,
  duplicateParameter,
  getFixedParametersCount,
  getFunction,
  getParameterIndexOffset,
  moveParameter,
  parametersClipboard,
  removeParameter,
  renameParameter,
} from '@editor/extensions/edits/parameters';
import type { EventsScope } from '@editor/project/scope/EventsScope';
import type { ProjectScopedContainersAccessor } from '@editor/project/scope/ProjectScopedContainersAccessor';
import { msg, t } from '@foundation/i18n';
import { IconButton } from '@ui/buttons/IconButton';
import { CompactSemiControlledTextField } from '@ui/compactFields/CompactSemiControlledTextField';
import { CompactTextAreaField } from '@ui/compactFields/CompactTextAreaField';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import { createDragSourceAndDropTarget } from '@ui/dragAndDrop/createDragSourceAndDropTarget';
import { DragHandle } from '@ui/dragAndDrop/DragHandle';
import { DropIndicator } from '@ui/dragAndDrop/DropIndicator';
import { MoreIcon } from '@ui/icons/icons';
import { ElementWithContextMenu } from '@ui/menus/ElementWithContextMenu';
import type { MenuItemTemplate } from '@ui/menus/MenuItemTemplate';
import { Text } from '@ui/text/Text';
import { type RefObject, useState } from 'react';
import { Block, Fields, NameLine, type RevealRequest, TextRow, useReveal } from './fields';
import { useBreakageWarning, useTextEdits } from './useDeclarationEdits';
import { ValueTypeEditor } from './ValueTypeEditor';

/**
 * Created once at module level because it is a component: building it during a render would give
 * React a new component type each time and mount the block again, losing focus and drag state.
 */
const Draggable = createDragSourceAndDropTarget('events-function-parameter-list', {
  touchDragStart: 'immediate',
});

/** What the blocks of one function share. */
export interface ParameterList {
  accessor: ProjectScopedContainersAccessor;
  scope: EventsScope;
  count: number;
  /** Nothing can be added, removed, moved, renamed or retyped. */
  isLocked: boolean;
  /**
   * Written by the block whose drag begins and read by the block that receives the drop. As a ref
   * it can change in the middle of a drag without rendering the list again.
   */
  draggedIndex: RefObject<number>;
  revealed: RevealRequest<ParameterMetadata> | null;
  /**
   * Receives the parameter that an add or a duplication has just created.
   */
  reveal(parameter: ParameterMetadata): void;
  paste(position: number): void;
  onCopied(): void;
}

interface ParameterBlockProps {
  list: ParameterList;
  parameter: ParameterMetadata;
  index: number;
  /** The type of the object parameter that it refers to. */
  objectType: string;
}

export function ParameterBlock({ list, parameter, index, objectType }: ParameterBlockProps) {
  const { accessor, scope } = list;
  const change = useTextEdits(scope);
  const { block, nameField } = useReveal(parameter, list.revealed);
  const [isDescribed, setDescribed] = useState(false);
  const warnAboutBreakage = useBreakageWarning();
  const { showConfirmation } = useAlertDialogs();
  const fixedCount = getFixedParametersCount(scope);
  // Takes a position rather than using this block's own, because adding and moving depend on the
  // neighbouring slot. With two fixed parameters, 0 and 1 are locked and 2 is free: block 1 cannot
  // be edited, yet a parameter can be added below it.
  const isLockedAt = (position: number) => list.isLocked || position < fixedCount;
  const isLocked = isLockedAt(index);
  const isFromGetter = getFunction(scope).getFunctionType() === vn.EventsFunction.ActionWithOperator;
  // For an action with operator, the first parameter after the fixed ones has no texts either, and
  // those of the later ones are shown read-only. With two fixed parameters the texts start at
  // index 3 for such an action, and at index 2 otherwise.
  const hasTexts = index >= fixedCount + (isFromGetter ? 1 : 0);
  // The local flag keeps the field visible while its text is still empty, which the stored
  // description alone could not express.
  const hasLongDescription = hasTexts && (isDescribed || parameter.getLongDescription() !== '');

  // Null removes the description and hides its field. An empty string also clears the text but
  // leaves the field open, so deleting the last character does not make it vanish while typing.
  const setLongDescription = (text: string | null) => {
    setDescribed(text !== null);
    change(() => parameter.setLongDescription(text ?? ''));
  };

  // Asks for confirmation only when events already pass values for the parameter; with a count of
  // zero it goes straight on.
  async function remove() {
    const count = countParameterValues(accessor, parameter);
    const isSure =
      count === 0 ||
      (await showConfirmation({
        title: msg('Delete the parameter?'),
        message: msg(
          'Events pass a value for it, which they lose ({count} times). A new parameter of the same name gives it back, until you close the project.',
          { count },
        ),
        confirmButtonLabel: msg('Delete'),
      }));
    // The parameter may have been deleted while the dialog was waiting for an answer, so it is
    // checked again before being used.
    if (isSure && parameter.isAlive) warnAboutBreakage(() => removeParameter(accessor, parameter));
  }

  // Rebuilt on request, so the entries reflect the clipboard at that moment. Moving up from index
  // 0 is refused even without fixed parameters, as the target position -1 is below the fixed count
  // of 0.
  const buildMenuTemplate = (): MenuItemTemplate[] => [
    {
      label: t('Add a parameter below'),
      enabled: !isLockedAt(index + 1),
      click: () => list.reveal(addParameter(accessor, { position: index + 1 })),
    },
    {
      label: t('Delete'),
      enabled: !isLocked,
      click: () => void remove(),
    },
    {
      label: t('Copy'),
      click: () => {
        copyParameter(parameter);
        list.onCopied();
      },
    },
    {
      label: t('Paste'),
      enabled: !list.isLocked && parametersClipboard.hasContent(),
      click: () => list.paste(index),
    },
    {
      label: t('Duplicate'),
      enabled: !list.isLocked,
      // Depends on the list lock alone, so a fixed parameter can be duplicated too.
      click: () => list.reveal(duplicateParameter(accessor, parameter)),
    },
    { type: 'separator' },
    hasLongDescription
      ? { label: t('Remove the Long Description'), enabled: !isLocked, click: () => setLongDescription(null) }
      : {
          label: t('Add a Long Description'),
          enabled: !isLocked,
          click: () => setDescribed(true),
        },
    {
      label: t('Move up'),
      enabled: !isLockedAt(index - 1),
      click: () => moveParameter(accessor, index, index - 1),
    },
    {
      label: t('Move down'),
      enabled: !isLocked && index + 1 < list.count,
      click: () => moveParameter(accessor, index, index + 1),
    },
  ];

  const header = (
    <>
      <Text noMargin color="secondary" size="body-small">
        {t('Parameter #{0}', { 0: index + getParameterIndexOffset(scope) })}
      </Text>
      <CompactSemiControlledTextField
        ref={nameField}
        commitOnBlur
        placeholder={t('Enter the parameter name (mandatory)')}
        disabled={isLocked}
        value={parameter.getName()}
        onChange={(name) => renameParameter(accessor, parameter, name)}
      />
      <ElementWithContextMenu
        element={
          <IconButton size="small" aria-label={t('More actions')}>
            <MoreIcon fontSize="small" />
          </IconButton>
        }
        buildMenuTemplate={buildMenuTemplate}
      />
    </>
  );

  const body = (
    <Fields>
      <ValueTypeEditor
        scope={scope}
        valueTypeMetadata={parameter.getValueTypeMetadata()}
        disabled={isLocked}
        isTypeSelectorShown={index >= fixedCount}
        objectType={objectType}
        change={(apply) => warnAboutBreakage(() => changeParameterType(accessor, parameter, apply))}
      />
      {hasTexts && (
        <TextRow
          label={t('Label')}
          disabled={isFromGetter}
          value={parameter.getDescription()}
          onChange={(text) => change(() => parameter.setDescription(text))}
        />
      )}
      {hasLongDescription && (
        <CompactTextAreaField
          label={t('Long description')}
          labelColor="secondary"
          rows={2}
          disabled={isFromGetter}
          value={parameter.getLongDescription()}
          onChange={setLongDescription}
        />
      )}
    </Fields>
  );

  return (
    <Draggable
      beginDrag={() => {
        list.draggedIndex.current = index;
        return {};
      }}
      canDrag={() => !isLocked}
      canDrop={() => !isLocked}
      drop={() => {
        const from = list.draggedIndex.current;
        // The dragged parameter lands just before this block. Taking it out first shifts later
        // positions down by one: dragging 1 onto 4 moves it to 3, while dragging 4 onto 1 moves it
        // to 1.
        moveParameter(accessor, from, index > from ? index - 1 : index);
      }}
    >
      {({ connectDragSource, connectDropTarget, isOver, canDrop }) =>
        connectDropTarget(
          <div role="group" aria-label={parameter.getName()}>
            {isOver && <DropIndicator canDrop={canDrop} />}
            <Block ref={block}>
              <NameLine>
                {connectDragSource(
                  <span>
                    <DragHandle disabled={isLocked} />
                  </span>,
                )}
                {header}
              </NameLine>
              {body}
            </Block>
          </div>,
        )
      }
    </Draggable>
  );
}
