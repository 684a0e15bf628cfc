/*
 * Registers the sheet's commands and renders nothing. Each useCommand call pairs a command name
 * with a flag that says whether it can run now and with a handler that passes the current sheet to
 * an operation. The flags come from useAvailableActions, so a change of selection or history
 * renders this component again and updates them. It has to be mounted below the provider that
 * useSheet reads from.
 */
import { eventTypes } from '@core/tables/eventTypes';
import { useCommand, useCommandWithOptions } from '@editor/commands/useCommand';
import { listAllEventTypes } from '../model/listAllEventTypes';
import type { Sheet } from '../model/Sheet';
import { useSheet } from '../model/useSheet';
import {
  addLocalVariable,
  addNewEvent,
  addSubEvent,
  deleteSelection,
  moveEventsIntoNewGroup,
  toggleDisabled,
} from '../operations/events';
import { redo, undo } from '../operations/history';
import { invertSelectedConditions } from '../operations/instructions';
import { toggleSearchPanel } from '../operations/search';
import { useAvailableActions } from './useAvailableActions';

/** What the command palette and the user's shortcuts can do in the sheet. */
export function EventsSheetCommands() {
  const sheet = useSheet();
  const available = useAvailableActions();
  // Wraps an operation as a command handler. void drops whatever the operation returns, so a
  // result or promise does not reach the caller.
  const run = (operation: (sheet: Sheet) => unknown) => ({ handler: () => void operation(sheet) });
  const add = (type: string) => run(() => addNewEvent(sheet, type));

  // Hooks must run in the same order at each render, so an unavailable command is still
  // registered, with false as its flag, instead of being skipped by a condition.
  useCommand('ADD_STANDARD_EVENT', true, add(eventTypes.standard));
  useCommand('ADD_COMMENT_EVENT', true, add(eventTypes.comment));
  useCommand('ADD_SUBEVENT', available.canAddSubEvent, run(addSubEvent));
  useCommand('ADD_LOCAL_VARIABLE', available.canAddLocalVariable, run(addLocalVariable));
  useCommandWithOptions('CHOOSE_AND_ADD_EVENT', true, {
    generateOptions: () =>
      listAllEventTypes().map(({ type, fullName }) => ({ text: fullName, ...add(type) })),
  });
  useCommand('TOGGLE_EVENT_DISABLED', available.canToggleEventDisabled, run(toggleDisabled));
  useCommand(
    'TOGGLE_CONDITION_INVERTED',
    available.canToggleInstructionInverted,
    run(invertSelectedConditions),
  );
  useCommand('MOVE_EVENTS_IN_NEW_GROUP', available.hasSelection, run(moveEventsIntoNewGroup));
  useCommand('DELETE_SELECTION', available.hasSelection, run(deleteSelection));
  useCommand('EVENTS_EDITOR_UNDO', available.canUndo, run(undo));
  useCommand('EVENTS_EDITOR_REDO', available.canRedo, run(redo));
  useCommand('SEARCH_EVENTS', true, run(toggleSearchPanel));
  useCommand('OPEN_EXTENSION_SETTINGS', !!sheet.props.onOpenSettings, {
    handler: () => sheet.props.onOpenSettings?.(),
  });
  useCommand('OPEN_SCENE_VARIABLES', true, { handler: () => sheet.openDialog({ kind: 'sceneVariables' }) });
  return null;
}
