import { eventTypes } from '@core/tables/eventTypes';
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { type MessageDescriptor, msg } from '@foundation/i18n';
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
import type { Sheet } from '../model/Sheet';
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

type Operation = (sheet: Sheet) => void;

interface OperationToolProps {
  id?: string;
  Icon: ComponentType<IconProps>;
  tooltip: MessageDescriptor;
  acceleratorString: string;
  disabled?: boolean;
  operation: Operation;
  run(operation: Operation): void;
}

/** Memoized: the toolbar renders with every selection and for every function of an extension, mostly unchanged. */
const OperationTool = memo(function OperationTool({ operation, run, ...props }: OperationToolProps) {
  return <Tool {...props} onClick={() => run(operation)} />;
});

const addStandardEvent: Operation = (sheet) => void addNewEvent(sheet, eventTypes.standard);
const addCommentEvent: Operation = (sheet) => void addNewEvent(sheet, eventTypes.comment);

const tooltips = {
  addEvent: msg('Add a new empty event'),
  addSubEvent: msg('Add a sub-event to the selected event'),
  addLocalVariable: msg('Add a local variable'),
  addComment: msg('Add a comment'),
  delete: msg('Delete the selected event(s)'),
  undo: msg('Undo the last changes'),
  redo: msg('Redo the last changes'),
  search: msg('Search in events'),
};

export const EventsSheetToolbar = memo(function EventsSheetToolbar() {
  const sheet = useSheet();
  const available = useAvailableActions();
  const shortcutMap = useShortcutMap();
  const shortcutOf = (command: CommandName) => getShortcutDisplayName(shortcutMap[command]);
  const run = useStableCallback((operation: Operation) => operation(sheet));
  return (
    <ToolbarGroup lastChild>
      <OperationTool
        id="toolbar-add-event-button"
        Icon={AddEventIcon}
        tooltip={tooltips.addEvent}
        acceleratorString={shortcutOf('ADD_STANDARD_EVENT')}
        operation={addStandardEvent}
        run={run}
      />
      <OperationTool
        id="toolbar-add-sub-event-button"
        Icon={AddSubEventIcon}
        tooltip={tooltips.addSubEvent}
        acceleratorString={shortcutOf('ADD_SUBEVENT')}
        disabled={!available.canAddSubEvent}
        operation={addSubEvent}
        run={run}
      />
      <OperationTool
        id="toolbar-add-local-variable-button"
        Icon={LocalVariableIcon}
        tooltip={tooltips.addLocalVariable}
        acceleratorString={shortcutOf('ADD_LOCAL_VARIABLE')}
        disabled={!available.canAddLocalVariable}
        operation={addLocalVariable}
        run={run}
      />
      <OperationTool
        id="toolbar-add-comment-button"
        Icon={AddCommentIcon}
        tooltip={tooltips.addComment}
        acceleratorString={shortcutOf('ADD_COMMENT_EVENT')}
        operation={addCommentEvent}
        run={run}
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
      <OperationTool
        Icon={DeleteIcon}
        tooltip={tooltips.delete}
        acceleratorString="Delete"
        disabled={!available.hasSelection}
        operation={deleteSelection}
        run={run}
      />
      <OperationTool
        Icon={UndoIcon}
        tooltip={tooltips.undo}
        acceleratorString="CmdOrCtrl+Z"
        disabled={!available.canUndo}
        operation={undo}
        run={run}
      />
      <OperationTool
        Icon={RedoIcon}
        tooltip={tooltips.redo}
        acceleratorString="CmdOrCtrl+Shift+Z"
        disabled={!available.canRedo}
        operation={redo}
        run={run}
      />
      <ToolbarSeparator />
      <OperationTool
        Icon={SearchIcon}
        tooltip={tooltips.search}
        acceleratorString="CmdOrCtrl+F"
        operation={toggleSearchPanel}
        run={run}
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
