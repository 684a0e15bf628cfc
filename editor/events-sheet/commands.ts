/** What users can do in an events sheet: its toolbar, menus and keys, and the command palette, read these records. */
import { eventTypes } from '@core/tables/eventTypes';
import { defineCommands, type EditorAction } from '@editor/commands/Command';
import { canRedoEdit, canUndoEdit } from '@editor/project/edits/edit';
import { sharedCommands } from '@editor/workbench/sharedCommands';
import { msg } from '@foundation/i18n';
import { DeleteIcon, RedoIcon, SearchIcon, SettingsIcon, UndoIcon } from '@ui/icons/icons';
import {
  AddCommentIcon,
  AddEventIcon,
  AddSubEventIcon,
  ChooseEventIcon,
  LocalVariableIcon,
} from './internal/icons';
import { listAllEventTypes } from './internal/model/listAllEventTypes';
import type { Sheet } from './internal/model/Sheet';
import {
  selectionHasAnything,
  selectionHasExecutableEvent,
  selectionLastEventWithSubEvents,
  selectionLastEventWithVariables,
} from './internal/model/selection';
import { copySelection, cutSelection, pasteEventsOrInstructions } from './internal/operations/clipboard';
import {
  addLocalVariable,
  addNewEvent,
  addSubEvent,
  deleteSelection,
  moveEventsIntoNewGroup,
  toggleDisabled,
} from './internal/operations/events';
import { redo, undo } from './internal/operations/history';
import { invertSelectedConditions } from './internal/operations/instructions';
import { toggleSearchPanel } from './internal/operations/search';
import { deselectAll, selectAllEvents } from './internal/operations/select';

export const sheetCommands = {
  ...defineCommands<Sheet>('EVENTS')({
    ADD_STANDARD_EVENT: {
      displayText: msg('Add a new empty event'),
      menuLabel: msg('New Event Below'),
      Icon: AddEventIcon,
      shortcut: 'Shift+KeyA',
      handler: (sheet) => addNewEvent(sheet, eventTypes.standard),
    },
    ADD_SUBEVENT: {
      displayText: msg('Add a sub-event to the selected event'),
      menuLabel: msg('Sub Event'),
      Icon: AddSubEventIcon,
      shortcut: 'Shift+KeyD',
      isEnabled: ({ selection }) => !!selectionLastEventWithSubEvents(selection),
      handler: addSubEvent,
    },
    ADD_LOCAL_VARIABLE: {
      displayText: msg('Add a local variable to the selected event'),
      menuLabel: msg('Local Variable'),
      tooltip: msg('Add a local variable'),
      Icon: LocalVariableIcon,
      shortcut: 'Shift+KeyL',
      isEnabled: ({ selection }) => !!selectionLastEventWithVariables(selection),
      handler: addLocalVariable,
    },
    ADD_COMMENT_EVENT: {
      displayText: msg('Add a comment'),
      menuLabel: msg('Comment'),
      Icon: AddCommentIcon,
      shortcut: 'Shift+KeyC',
      handler: (sheet) => addNewEvent(sheet, eventTypes.comment),
    },
    TOGGLE_EVENT_DISABLED: {
      displayText: msg('Toggle disabled event'),
      menuLabel: msg('Toggle Disabled'),
      shortcut: 'KeyD',
      isEnabled: ({ selection }) => selectionHasExecutableEvent(selection),
      handler: toggleDisabled,
    },
    TOGGLE_CONDITION_INVERTED: {
      displayText: msg('Toggle inverted condition'),
      menuLabel: msg('Invert Condition'),
      shortcut: 'KeyJ',
      isEnabled: ({ selection }) => selection.selectedInstructions.length > 0,
      handler: invertSelectedConditions,
    },
    CHOOSE_AND_ADD_EVENT: {
      displayText: msg('Choose and add an event...'),
      tooltip: msg('Choose and add an event'),
      Icon: ChooseEventIcon,
      shortcut: 'Shift+KeyW',
      generateOptions: (sheet) =>
        listAllEventTypes().map(({ type, fullName }) => ({
          text: fullName,
          handler: () => addNewEvent(sheet, type),
        })),
    },
    MOVE_EVENTS_IN_NEW_GROUP: {
      displayText: msg('Move events into a new group'),
      menuLabel: msg('Move Events into a Group'),
      shortcut: 'CmdOrCtrl+KeyG',
      isEnabled: ({ selection }) => selectionHasAnything(selection),
      handler: moveEventsIntoNewGroup,
    },
    EVENTS_EDITOR_UNDO: {
      displayText: msg('Undo the last changes'),
      Icon: UndoIcon,
      editorKey: 'onUndo',
      isEnabled: ({ editTarget }) => canUndoEdit(editTarget),
      handler: undo,
    },
    EVENTS_EDITOR_REDO: {
      displayText: msg('Redo the last changes'),
      Icon: RedoIcon,
      editorKey: 'onRedo',
      isEnabled: ({ editTarget }) => canRedoEdit(editTarget),
      handler: redo,
    },
    DELETE_SELECTION: {
      displayText: msg('Delete the selected event(s)'),
      menuLabel: msg('Delete'),
      Icon: DeleteIcon,
      editorKey: 'onDelete',
      isEnabled: ({ selection }) => selectionHasAnything(selection),
      handler: deleteSelection,
    },
    SEARCH_EVENTS: {
      displayText: msg('Search in events'),
      Icon: SearchIcon,
      editorKey: 'onSearch',
      handler: toggleSearchPanel,
    },
    OPEN_EXTENSION_SETTINGS: {
      displayText: msg('Open extension settings'),
      tooltip: msg('Open settings'),
      Icon: SettingsIcon,
      isEnabled: ({ props }) => !!props.onOpenSettings,
      handler: ({ props }) => props.onOpenSettings?.(),
    },
  }),
  ...defineCommands<Sheet>('SCENE')({
    OPEN_SCENE_VARIABLES: {
      ...sharedCommands.OPEN_SCENE_VARIABLES,
      handler: (sheet) => sheet.openDialog({ kind: 'sceneVariables' }),
    },
  }),
};

/** The actions that the palette doesn't list. */
export const sheetActions = {
  copy: { displayText: msg('Copy'), editorKey: 'onCopy', handler: copySelection },
  cut: { displayText: msg('Cut'), editorKey: 'onCut', handler: cutSelection },
  paste: { displayText: msg('Paste'), editorKey: 'onPaste', handler: pasteEventsOrInstructions },
  selectAll: { displayText: msg('Select All'), editorKey: 'onSelectAll', handler: selectAllEvents },
  deselectAll: { displayText: msg('Deselect All'), editorKey: 'onDeselectAll', handler: deselectAll },
} satisfies Record<string, EditorAction<Sheet>>;
