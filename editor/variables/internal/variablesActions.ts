/*
 * A table that ties each command of a variables list to its text, icon and key, and to the editing
 * state that carries it out. Handlers do no work themselves: they call the matching function in
 * `actions`, while `isEnabled` reads flags from the same state. `satisfies` checks the entries but
 * keeps their exact keys for users of the table.
 */
import type { EditorAction } from '@editor/commands/Command';
import { msg } from '@foundation/i18n';
import { AddIcon, CopyIcon, DeleteIcon, PasteIcon, RedoIcon, UndoIcon } from '@ui/icons/icons';
import type { VariablesEditing } from './useVariablesEditing';

/** What a variables list offers in its toolbar, and by keys. */
export const variablesActions = {
  copy: {
    displayText: msg('Copy'),
    Icon: CopyIcon,
    editorKey: 'onCopy',
    // Copying leaves the list as it is, so any selection will do, while deleting asks `canDelete`.
    isEnabled: ({ selection }) => selection.length > 0,
    handler: ({ actions }) => actions.copy(),
  },
  cut: { displayText: msg('Cut'), editorKey: 'onCut', handler: ({ actions }) => actions.cut() },
  paste: {
    displayText: msg('Paste'),
    Icon: PasteIcon,
    editorKey: 'onPaste',
    isEnabled: ({ canPaste }) => canPaste,
    handler: ({ actions }) => actions.paste(),
  },
  delete: {
    displayText: msg('Delete'),
    Icon: DeleteIcon,
    editorKey: 'onDelete',
    isEnabled: ({ canDelete }) => canDelete,
    handler: ({ actions }) => actions.deleteSelection(),
  },
  undo: {
    displayText: msg('Undo'),
    Icon: UndoIcon,
    editorKey: 'onUndo',
    isEnabled: ({ canUndo }) => canUndo,
    handler: ({ actions }) => actions.undo(),
  },
  redo: {
    displayText: msg('Redo'),
    Icon: RedoIcon,
    editorKey: 'onRedo',
    isEnabled: ({ canRedo }) => canRedo,
    handler: ({ actions }) => actions.redo(),
  },
  add: { displayText: msg('Add variable'), Icon: AddIcon, handler: ({ actions }) => actions.addVariable() },
} satisfies Record<string, EditorAction<VariablesEditing>>;
