import { i18n, type MessageDescriptor, msg, t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { IconButton } from '@ui/buttons/IconButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { CompactSearchBar } from '@ui/compactFields/CompactSearchBar';
import { AddIcon, CopyIcon, DeleteIcon, PasteIcon } from '@ui/icons/icons';
import type { IconProps } from '@ui/icons/outlineIcon';
import { SearchBar } from '@ui/search/SearchBar';
import { type ComponentType, memo } from 'react';
import { RedoIcon, UndoIcon } from './icons';
import type { VariablesEditing } from './useVariablesEditing';

const labels = {
  copy: msg('Copy'),
  paste: msg('Paste'),
  delete: msg('Delete'),
  undo: msg('Undo'),
  redo: msg('Redo'),
  add: msg('Add variable'),
  search: msg('Search variables'),
};

interface ToolProps {
  icon: ComponentType<IconProps>;
  label: MessageDescriptor;
  isEnabled: boolean;
  isNarrow: boolean;
  onClick(): void;
}

const Tool = memo(({ icon: Icon, label, isEnabled, isNarrow, onClick }: ToolProps) =>
  isNarrow ? (
    <IconButton size="small" tooltip={label} disabled={!isEnabled} onClick={onClick}>
      <Icon style={{ fontSize: 18 }} />
    </IconButton>
  ) : (
    <FlatButton
      leftIcon={<Icon fontSize="small" />}
      label={i18n._(label)}
      disabled={!isEnabled}
      onClick={onClick}
    />
  ),
);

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
  const { actions } = editing;
  const tool = (
    label: MessageDescriptor,
    icon: ToolProps['icon'],
    isEnabled: boolean,
    onClick: () => void,
  ) => <Tool label={label} icon={icon} isEnabled={isEnabled} isNarrow={isNarrow} onClick={onClick} />;
  const search = { value: searchText, onChange: onSearch, placeholder: labels.search };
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
      {tool(labels.copy, CopyIcon, editing.selection.length > 0, actions.copy)}
      {tool(labels.paste, PasteIcon, editing.canPaste, actions.paste)}
      {tool(labels.delete, DeleteIcon, editing.canDelete, actions.deleteSelection)}
      {editing.hasOwnHistory && tool(labels.undo, UndoIcon, editing.canUndo, actions.undo)}
      {editing.hasOwnHistory && tool(labels.redo, RedoIcon, editing.canRedo, actions.redo)}
      <div style={{ flex: 1, minWidth: 0 }}>
        {isCompact ? <CompactSearchBar {...search} /> : <SearchBar {...search} onRequestSearch={onSearch} />}
      </div>
      {canAdd && isNarrow && tool(labels.add, AddIcon, true, actions.addVariable)}
      {canAdd && !isNarrow && (
        <RaisedButton
          primary
          icon={<AddIcon fontSize="small" />}
          label={t('Add variable')}
          onClick={actions.addVariable}
        />
      )}
    </div>
  );
}
