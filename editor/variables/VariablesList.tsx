/*
 * Shows a container's variables, together with those it inherits, as a searchable tree, and
 * changes the container directly. An outer component first makes sure that the containers still
 * exist. The inner one takes its actions, selection and containers from a single editing hook and
 * hands them to the toolbar and the rows. The rows are flattened from the containers again in each
 * render, so these are the source of truth and not React state. Below the rows, a notice lists
 * names that events use but neither container declares.
 */
import { getEditorKeyCallbacks } from '@editor/commands/actions';
import { useEditRevision } from '@editor/project/edits/useProjectEdits';
import { hasNestedVariables } from '@editor/project/variables';
import { useLazyValue } from '@foundation/hooks/useLazyValue';
import { useLoaded } from '@foundation/hooks/useLoaded';
import { t } from '@foundation/i18n';
import ClickAwayListener from '@mui/material/ClickAwayListener';
import { ErrorBoundary } from '@ui/errors/ErrorBoundary';
import { EditorKeyboardHandler } from '@ui/keyboard/EditorKeyboardHandler';
import { Column } from '@ui/layout/Column';
import { ScrollView } from '@ui/layout/ScrollView';
import { useElementSize } from '@ui/layout/useElementSize';
import { ContextMenu, type ContextMenuHandle } from '@ui/menus/ContextMenu';
import { EmptyStatePlaceholder } from '@ui/status/EmptyStatePlaceholder';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { MarkdownText } from '@ui/text/MarkdownText';
import { Text } from '@ui/text/Text';
import { useImperativeHandle, useMemo, useRef, useState } from 'react';
import { MultilineVariableEditorDialog } from './internal/MultilineVariableEditorDialog';
import { useVariablesEditing } from './internal/useVariablesEditing';
import type { RowSettings } from './internal/VariableRow';
import { VariableRows } from './internal/VariableRows';
import type { VariablesListProps } from './internal/VariablesListProps';
import { VariablesListToolbar } from './internal/VariablesListToolbar';
import { resolve } from './internal/variableOperations';
import { variablesActions } from './internal/variablesActions';
import { getFlattenedVariables, searchVariables } from './tree/flattenVariables';
import type { VariableNodeId } from './tree/nodeIds';

export type {
  VariablesListContent,
  VariablesListHandle,
  VariablesListProps,
} from './internal/VariablesListProps';

/** Edits a container of variables in place, as a tree. */
export function VariablesList(props: VariablesListProps) {
  // A container of the core library can be deleted while React still holds it, and must not be
  // read after that. The comparison with false lets a list without an inherited container pass.
  if (!props.variablesContainer.isAlive || props.inheritedVariablesContainer?.isAlive === false) return null;
  return (
    <ErrorBoundary componentTitle={t('Variables list')} scope="variables-list">
      <LiveVariablesList {...props} />
    </ErrorBoundary>
  );
}

function LiveVariablesList(props: VariablesListProps) {
  const area = useRef<HTMLDivElement>(null);
  const editing = useVariablesEditing(props, area);
  const { actions, selection } = editing;
  const { container, inheritedContainer, isListLocked } = editing.variables;
  const [searchText, setSearchText] = useState('');
  const [enlargedId, setEnlargedId] = useState<VariableNodeId | null>(null);
  const [measure, size] = useElementSize();
  const loopCounterMenu = useRef<ContextMenuHandle<VariableNodeId>>(null);
  // A ref rather than state: a drag that starts or ends causes no render and leaves the settings
  // below unchanged.
  const draggedId = useRef<VariableNodeId | null>(null);
  useImperativeHandle(props.ref, () => ({ addVariable: actions.addVariable }), [actions]);

  const keyboard = useLazyValue(() => {
    // The focused button may belong to a row that the shortcut removes.
    const keepingFocus = (action: () => void) => () => {
      // The area outlives its rows, so the next shortcut still arrives here. If a focused button
      // were removed, the focus would fall back to the page. `preventScroll` keeps the list from
      // jumping.
      area.current?.focus({ preventScroll: true });
      action();
    };
    return new EditorKeyboardHandler({
      shortcutCallbacks: {
        ...getEditorKeyCallbacks(variablesActions, editing),
        onUndo: keepingFocus(actions.undo),
        onRedo: keepingFocus(actions.redo),
      },
    });
  });

  const isCompact = props.size === 'compact';
  // A width of 0 counts as not measured yet, like a missing size. Otherwise the right side of the
  // rows would be 0 pixels wide.
  const width = size?.width || null;
  const hasFoldColumn =
    hasNestedVariables(container) || (!!inheritedContainer && hasNestedVariables(inheritedContainer));
  const commitsEveryKey = !!props.directlyStoreValueChangesWhileEditing;
  // Keeps the same object until one of the listed values changes, so rows can tell whether their
  // settings are new. A width of 400 is narrow and gives the right side 200 pixels, a width of 800
  // gives it 480. Before the first measurement it gets 400, and `isCompact` decides what is
  // narrow.
  const settings = useMemo((): RowSettings => {
    const isNarrow = width === null ? isCompact : width < 450;
    return {
      actions,
      draggedId,
      isNarrow,
      rightSideWidth: width === null ? 400 : Math.round(width * (isNarrow ? 0.5 : 0.6)),
      hasFoldColumn,
      isListLocked,
      commitsEveryKey,
      openLargerEditor: setEnlargedId,
      openLoopCounterMenu(event, nodeId) {
        // Keeps the browser's own context menu from opening as well.
        event.preventDefault();
        loopCounterMenu.current?.open(event.clientX, event.clientY, nodeId);
      },
    };
  }, [actions, width, isCompact, hasFoldColumn, isListLocked, commitsEveryKey]);

  // The selection stays in view: a variable that was just added or renamed may not match.
  const matchingIds = searchText
    ? [...searchVariables(container, inheritedContainer, searchText), ...selection]
    : null;
  // Looked up again in each render, because the variable can disappear while the larger editor is
  // open. The editor is then given an empty text.
  const enlarged = enlargedId === null ? null : resolve(editing.variables, enlargedId).variable;
  // Inherited variables alone are enough to show rows, since they can be overridden there.
  const isEmpty = container.count() === 0 && !inheritedContainer?.count();
  const content = (
    <>
      {isEmpty ? (
        <EmptyState {...props} onAdd={actions.addVariable} />
      ) : (
        <VariableRows
          rows={getFlattenedVariables(container, inheritedContainer, matchingIds)}
          editing={editing}
          settings={settings}
        />
      )}
      <UndeclaredVariablesNotice {...props} />
    </>
  );

  return (
    <ClickAwayListener onClickAway={actions.clearSelection}>
      <div
        ref={area}
        role="group"
        aria-label={t('Variables list')}
        // biome-ignore lint/a11y/noNoninteractiveTabindex: it takes the shortcuts for the selected rows
        tabIndex={0}
        style={{
          display: 'flex',
          flexDirection: 'column',
          flex: isCompact ? undefined : 1,
          minHeight: 0,
          minWidth: 0,
          outline: 'none',
        }}
        onKeyDown={(event) => {
          // Dialogs and menus of the list are portals: their keys bubble up to here too.
          if (event.currentTarget.contains(event.target as Node)) keyboard.onKeyDown(event);
          // Delete must not also delete the instances whose variables these are.
          if (event.defaultPrevented) event.stopPropagation();
        }}
        onPointerEnter={actions.checkClipboard}
        onFocus={actions.checkClipboard}
      >
        <div ref={measure}>
          <VariablesListToolbar
            editing={editing}
            isCompact={isCompact}
            isNarrow={isCompact || (width !== null && width < 780)}
            searchText={searchText}
            onSearch={(text) => {
              // Selected rows are shown even if they don't match. Without this, those selected
              // under the former text would stay among the new results. A call with the same text
              // keeps the selection.
              if (text !== searchText) actions.clearSelection();
              setSearchText(text);
            }}
          />
        </div>
        {isCompact ? (
          content
        ) : (
          <ScrollView style={{ display: 'flex', flexDirection: 'column' }}>{content}</ScrollView>
        )}
        <ContextMenu<VariableNodeId>
          ref={loopCounterMenu}
          buildMenuTemplate={(_i18n, nodeId) => [
            { label: t('Remove this counter of the loop'), click: () => actions.remove(nodeId) },
          ]}
        />
        {enlargedId !== null && (
          <MultilineVariableEditorDialog
            initialValue={!enlarged || enlarged.hasMixedValues() ? '' : enlarged.getString()}
            onClose={(text) => {
              // The state changes only with the next render, so `enlargedId` below is still the
              // variable that the editor was opened for.
              setEnlargedId(null);
              actions.setValue(enlargedId, text);
            }}
          />
        )}
      </div>
    </ClickAwayListener>
  );
}

function EmptyState({ onAdd, ...props }: VariablesListProps & { onAdd(): void }) {
  const { emptyPlaceholderTitle: title, emptyPlaceholderDescription: description, isListLocked } = props;
  // The large placeholder needs both a title and a description. If either is missing, a single
  // line of text takes its place. A locked list offers no button in either form.
  if (!title || !description)
    return (
      <Text size="body2" color="secondary" align="center">
        {isListLocked ? t('There is no variable to set up.') : props.compactEmptyPlaceholderText}
      </Text>
    );
  return (
    <Column noMargin expand justifyContent="center" alignItems="center">
      {isListLocked ? (
        <>
          <Text size="block-title">{t('No variable')}</Text>
          <Text noMargin>{t('There is no variable to set up.')}</Text>
        </>
      ) : (
        <EmptyStatePlaceholder
          title={title}
          description={description}
          actionLabel={t('Add a variable')}
          actionButtonId="add-variable"
          helpPagePath={props.helpPagePath}
          tutorialId="intermediate-advanced-variables"
          onAction={onAdd}
        />
      )}
    </Column>
  );
}

function UndeclaredVariablesNotice(props: VariablesListProps) {
  const { onComputeAllVariableNames, variablesContainer, inheritedVariablesContainer } = props;
  // Events follow a rename after the variable has its new name.
  const revision = useEditRevision((edit) => !!edit.refactors);
  // The names are computed again after an edit marked as a refactoring, or when the function
  // itself changes. The signal lets a computation that is out of date be abandoned.
  const { value: usedNames = [] } = useLoaded(
    async (signal) => onComputeAllVariableNames?.(signal) ?? null,
    [onComputeAllVariableNames, revision],
  );
  // Filtered in each render and not while loading, so a name leaves the notice as soon as a
  // variable is declared for it, even before the names are computed again.
  const names = usedNames.filter(
    (name) => !variablesContainer.has(name) && !inheritedVariablesContainer?.has(name),
  );
  if (names.length === 0) return null;
  return (
    <div style={{ margin: '8px 0' }}>
      <NoticeMessage kind="info">
        <MarkdownText
          source={t('There are variables used in events but not declared in this list: {0}.', {
            0: names.map((name) => `\`${name}\``).join(', '),
          })}
        />
      </NoticeMessage>
    </div>
  );
}
