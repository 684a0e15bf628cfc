import { eventTypes } from '@core/tables/eventTypes';
import { msg } from '@foundation/i18n';
import type { CommandName } from '@foundation/preferences/CommandName';
import { getShortcutDisplayName } from '@foundation/preferences/shortcuts';
import { useShortcutMap } from '@foundation/preferences/useShortcutMap';
import { IconButton, type IconButtonProps } from '@ui/buttons/IconButton';
import { DeleteIcon, SearchIcon } from '@ui/icons/icons';
import type { IconProps } from '@ui/icons/outlineIcon';
import { ToolbarGroup, ToolbarSeparator } from '@ui/layout/Toolbar';
import { ElementWithContextMenu } from '@ui/menus/ElementWithContextMenu';
import { type ComponentType, memo } from 'react';
import {
  AddCommentIcon,
  AddEventIcon,
  AddSubEventIcon,
  ChooseEventIcon,
  LocalVariableIcon,
  RedoIcon,
  SettingsIcon,
  UndoIcon,
} from '../icons';
import { listAllEventTypes } from '../model/listAllEventTypes';
import { useSheet } from '../model/useSheet';
import { addLocalVariable, addNewEvent, addSubEvent, deleteSelection } from '../operations/events';
import { redo, undo } from '../operations/history';
import { toggleSearchPanel } from '../operations/search';
import { useAvailableActions } from './useAvailableActions';

const Tool = ({ Icon, children, ...props }: IconButtonProps & { Icon: ComponentType<IconProps> }) => (
  <IconButton size="small" color="default" {...props}>
    {children ?? <Icon fontSize="small" />}
  </IconButton>
);

export const EventsSheetToolbar = memo(function EventsSheetToolbar() {
  const sheet = useSheet();
  const available = useAvailableActions();
  const shortcutMap = useShortcutMap();
  const shortcutOf = (command: CommandName) => getShortcutDisplayName(shortcutMap[command]);
  return (
    <ToolbarGroup lastChild>
      <Tool
        id="toolbar-add-event-button"
        Icon={AddEventIcon}
        tooltip={msg('Add a new empty event')}
        acceleratorString={shortcutOf('ADD_STANDARD_EVENT')}
        onClick={() => addNewEvent(sheet, eventTypes.standard)}
      />
      <Tool
        id="toolbar-add-sub-event-button"
        Icon={AddSubEventIcon}
        tooltip={msg('Add a sub-event to the selected event')}
        acceleratorString={shortcutOf('ADD_SUBEVENT')}
        disabled={!available.canAddSubEvent}
        onClick={() => addSubEvent(sheet)}
      />
      <Tool
        id="toolbar-add-local-variable-button"
        Icon={LocalVariableIcon}
        tooltip={msg('Add a local variable')}
        acceleratorString={shortcutOf('ADD_LOCAL_VARIABLE')}
        disabled={!available.canAddLocalVariable}
        onClick={() => addLocalVariable(sheet)}
      />
      <Tool
        id="toolbar-add-comment-button"
        Icon={AddCommentIcon}
        tooltip={msg('Add a comment')}
        acceleratorString={shortcutOf('ADD_COMMENT_EVENT')}
        onClick={() => addNewEvent(sheet, eventTypes.comment)}
      />
      <ElementWithContextMenu
        element={
          <Tool
            Icon={ChooseEventIcon}
            tooltip={msg('Choose and add an event')}
            acceleratorString={shortcutOf('CHOOSE_AND_ADD_EVENT')}
          />
        }
        buildMenuTemplate={() =>
          listAllEventTypes().map(({ type, fullName }) => ({
            label: fullName,
            click: () => addNewEvent(sheet, type),
          }))
        }
      />
      <ToolbarSeparator />
      <Tool
        Icon={DeleteIcon}
        tooltip={msg('Delete the selected event(s)')}
        acceleratorString="Delete"
        disabled={!available.hasSelection}
        onClick={() => deleteSelection(sheet)}
      />
      <Tool
        Icon={UndoIcon}
        tooltip={msg('Undo the last changes')}
        acceleratorString="CmdOrCtrl+Z"
        disabled={!available.canUndo}
        onClick={() => undo(sheet)}
      />
      <Tool
        Icon={RedoIcon}
        tooltip={msg('Redo the last changes')}
        acceleratorString="CmdOrCtrl+Shift+Z"
        disabled={!available.canRedo}
        onClick={() => redo(sheet)}
      />
      <ToolbarSeparator />
      <Tool
        Icon={SearchIcon}
        tooltip={msg('Search in events')}
        acceleratorString="CmdOrCtrl+F"
        onClick={() => toggleSearchPanel(sheet)}
      />
      {sheet.props.onOpenSettings && (
        <>
          <ToolbarSeparator />
          <Tool
            Icon={SettingsIcon}
            tooltip={msg('Open settings')}
            onClick={() => sheet.props.onOpenSettings?.()}
          >
            {sheet.props.settingsIcon}
          </Tool>
        </>
      )}
    </ToolbarGroup>
  );
});
