import { ActionButton } from '@editor/commands/ActionButton';
import { type EditorAction, isEnabled } from '@editor/commands/Command';
import { i18n, msg, t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { CompactSearchBar } from '@ui/compactFields/CompactSearchBar';
import { AddIcon } from '@ui/icons/icons';
import { SearchBar } from '@ui/search/SearchBar';
import type { VariablesEditing } from './useVariablesEditing';
import { variablesActions } from './variablesActions';

interface ToolProps {
  action: EditorAction<VariablesEditing>;
  editing: VariablesEditing;
  isNarrow: boolean;
}

function Tool({ action, editing, isNarrow }: ToolProps) {
  const { Icon, displayText, handler } = action;
  const props = { disabled: !isEnabled(action, editing), onClick: () => handler?.(editing) };
  if (isNarrow)
    return (
      <ActionButton action={action} {...props}>
        {Icon && <Icon style={{ fontSize: 18 }} />}
      </ActionButton>
    );
  return <FlatButton leftIcon={Icon && <Icon fontSize="small" />} label={i18n._(displayText)} {...props} />;
}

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
  const tool = (action: ToolProps['action']) => (
    <Tool action={action} editing={editing} isNarrow={isNarrow} />
  );
  const search = { value: searchText, onChange: onSearch, placeholder: msg('Search variables') };
  const canAdd = !isCompact && !editing.variables.isListLocked;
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
