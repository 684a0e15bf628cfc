/*
 * Renders the sheet's toolbar from the shared sheetCommands, so a button takes its action and
 * enabled state from the same definition. Tool watches one action and calls its handler with the
 * sheet, while the toolbar itself is memoized and takes no props, so a change of selection does
 * not render it as a whole. Choosing an event type goes through a menu instead, which calls
 * addNewEvent directly.
 */
import { ActionButton, type ActionButtonProps } from '@editor/commands/ActionButton';
import { isEnabled } from '@editor/commands/Command';
import { ToolbarGroup, ToolbarSeparator } from '@ui/layout/Toolbar';
import { ElementWithContextMenu } from '@ui/menus/ElementWithContextMenu';
import { memo } from 'react';
import { sheetCommands } from '../../commands';
import { listAllEventTypes } from '../model/listAllEventTypes';
import type { Sheet } from '../model/Sheet';
import { useSheet, useSheetState } from '../model/useSheet';
import { addNewEvent } from '../operations/events';

/** Follows whether its action is enabled, and renders for nothing else: selections change often. */
const Tool = memo(function Tool({ action, ...props }: ActionButtonProps<Sheet>) {
  const sheet = useSheet();
  // The selector ignores the state it is given and asks the action about the sheet. It yields a
  // boolean, so a new selection that leaves the answer unchanged causes no render.
  const disabled = !useSheetState(() => isEnabled(action, sheet));
  return (
    <ActionButton action={action} disabled={disabled} onClick={() => action.handler?.(sheet)} {...props} />
  );
});

export const EventsSheetToolbar = memo(function EventsSheetToolbar() {
  const sheet = useSheet();
  return (
    <ToolbarGroup lastChild>
      <Tool id="toolbar-add-event-button" action={sheetCommands.ADD_STANDARD_EVENT} />
      <Tool id="toolbar-add-sub-event-button" action={sheetCommands.ADD_SUBEVENT} />
      <Tool id="toolbar-add-local-variable-button" action={sheetCommands.ADD_LOCAL_VARIABLE} />
      <Tool id="toolbar-add-comment-button" action={sheetCommands.ADD_COMMENT_EVENT} />
      <ElementWithContextMenu
        element={<ActionButton action={sheetCommands.CHOOSE_AND_ADD_EVENT} />}
        buildMenuTemplate={() =>
          listAllEventTypes().map(({ type, fullName }) => ({
            label: fullName,
            // The type is bound when the menu is built, but the place of the new event is left to
            // addNewEvent, which works from the sheet at the time of the click.
            click: () => addNewEvent(sheet, type),
          }))
        }
      />
      <ToolbarSeparator />
      <Tool action={sheetCommands.DELETE_SELECTION} />
      <Tool action={sheetCommands.EVENTS_EDITOR_UNDO} />
      <Tool action={sheetCommands.EVENTS_EDITOR_REDO} />
      <ToolbarSeparator />
      <Tool action={sheetCommands.SEARCH_EVENTS} />
      {sheet.props.onOpenSettings && (
        <>
          <ToolbarSeparator />
          <Tool action={sheetCommands.OPEN_EXTENSION_SETTINGS}>{sheet.props.settingsIcon}</Tool>
        </>
      )}
    </ToolbarGroup>
  );
});
