/*
 * Lays out the tools of a variables list in one line, with the search field between the editing
 * tools and the way to add a variable. The entries of variablesActions supply the look of a tool,
 * whether it is enabled and what a click runs, the latter two judged against the current editing
 * state. The toolbar may render often, while a tool gets only props that compare equal until
 * something about it changes.
 */
import { ActionButton } from '@editor/commands/ActionButton';
import { type EditorAction, isEnabled } from '@editor/commands/Command';
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { i18n, msg, t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { CompactSearchBar } from '@ui/compactFields/CompactSearchBar';
import { AddIcon } from '@ui/icons/icons';
import { SearchBar } from '@ui/search/SearchBar';
import { memo } from 'react';
import type { VariablesEditing } from './useVariablesEditing';
import { variablesActions } from './variablesActions';

type Action = EditorAction<VariablesEditing>;

interface ToolProps {
  action: Action;
  disabled: boolean;
  isNarrow: boolean;
  onRun(action: Action): void;
}

/** Lists in a properties panel render with each step of a drag, their tools only when they change. */
const Tool = memo(function Tool({ action, disabled, isNarrow, onRun }: ToolProps) {
  const { Icon, displayText } = action;
  const props = { disabled, onClick: () => onRun(action) };
  if (isNarrow)
    return (
      <ActionButton action={action} {...props}>
        {Icon && <Icon style={{ fontSize: 18 }} />}
      </ActionButton>
    );
  return <FlatButton leftIcon={Icon && <Icon fontSize="small" />} label={i18n._(displayText)} {...props} />;
});

interface VariablesListToolbarProps {
  editing: VariablesEditing;
  isCompact: boolean;
  isNarrow: boolean;
  searchText: string;
  onSearch(text: string): void;
}

export function VariablesListToolbar({
  editing,
  isCompact,
  isNarrow,
  searchText,
  onSearch,
}: VariablesListToolbarProps) {
  // All tools share this callback. It must keep its identity for memo to work, and still pass on
  // the latest editing state. An action without a handler does nothing.
  const run = useStableCallback((action: Action) => void action.handler?.(editing));
  // The enabled state is reduced to a boolean here. Handing down editing itself would defeat memo,
  // since useVariablesEditing returns a new object on each render.
  const tool = (action: Action) => (
    <Tool action={action} disabled={!isEnabled(action, editing)} isNarrow={isNarrow} onRun={run} />
  );
  const search = { value: searchText, onChange: onSearch, placeholder: msg('Search variables') };
  // Applies to both forms of the button below: the narrow one runs the action, the wide one calls
  // addVariable directly.
  const canAdd = !isCompact && !editing.variables.isListLocked;
  // Undo and redo appear only where the list has its own history, not where its edits are steps of
  // the history of instances or events.
  return (
    <div
      style={{
        display: 'flex',
        alignItems: 'center',
        gap: isNarrow ? 2 : 6,
        padding: isCompact ? '4px 0' : '8px 0',
      }}
    >
      {tool(variablesActions.copy)}
      {tool(variablesActions.paste)}
      {tool(variablesActions.delete)}
      {editing.hasOwnHistory && tool(variablesActions.undo)}
      {editing.hasOwnHistory && tool(variablesActions.redo)}
      <div style={{ flex: 1, minWidth: 0 }}>
        {isCompact ? <CompactSearchBar {...search} /> : <SearchBar {...search} onRequestSearch={onSearch} />}
      </div>
      {canAdd && isNarrow && tool(variablesActions.add)}
      {canAdd && !isNarrow && (
        <RaisedButton
          primary
          icon={<AddIcon fontSize="small" />}
          label={t('Add variable')}
          onClick={editing.actions.addVariable}
        />
      )}
    </div>
  );
}
