/*
 * Renders the one dialog named by the editor's state, or nothing. The state entry also carries
 * what its dialog needs, such as a callback, an owner or a kind. Most answers and cancellations go
 * through closeDialog, and some branches add work around it, such as committing edits or clearing
 * the selection. Two accessors are in use: one for the whole extension and one for the current
 * selection.
 */
import { ProjectScopedContainersAccessor } from '@editor/project/scope/ProjectScopedContainersAccessor';
import { GlobalAndSceneVariablesDialog } from '@editor/variables/dialogs/GlobalAndSceneVariablesDialog';
import { i18n, msg } from '@foundation/i18n';
import { useMemo } from 'react';
import { EventsBasedEntityPropertiesDialog } from '../configuration/EventsBasedEntityPropertiesDialog';
import { clearSelection } from '../model/selection';
import {
  useExtensionEditor,
  useExtensionEditorState,
  useSelectionAccessor,
} from '../model/useExtensionEditor';
import { ExtensionOptionsDialog } from '../options/ExtensionOptionsDialog';
import { EventsBasedObjectSelectorDialog } from './EventsBasedObjectSelectorDialog';
import { MoveToExtensionDialog } from './MoveToExtensionDialog';
import { NewFunctionDialog } from './NewFunctionDialog';

/**
 * Keyed by the kind of a 'move' dialog, so a new kind needs an entry here and in the lookup of
 * that case. The descriptors are turned into text at render.
 */
const moveMessages = {
  function: msg('Choose the extension where the function should be moved.'),
  behavior: msg('Choose the extension where the custom behavior should be moved.'),
  object: msg('Choose the extension where the custom object should be moved.'),
};

/** The dialog that the editor has open, if any. */
export function ExtensionEditorDialogs() {
  const editor = useExtensionEditor();
  const { project, extension, scope, closeDialog } = editor;
  const dialog = useExtensionEditorState((state) => state.dialog);
  const accessor = useSelectionAccessor();
  // Built again only when the scope changes, so the variables dialog keeps the same accessor
  // across renders.
  const extensionAccessor = useMemo(() => new ProjectScopedContainersAccessor(scope), [scope]);
  // Wraps a callback so that the dialog is closed before the answer is handed over. In the
  // opposite order, a dialog opened by the callback would be closed again at once. The comma in
  // the type parameter keeps the TSX parser from reading it as a tag.
  const closeThen =
    <Choice,>(onChoose: (choice: Choice) => void) =>
    (choice: Choice) => {
      closeDialog();
      onChoose(choice);
    };

  switch (dialog?.name) {
    case undefined:
      return null;
    case 'options':
      return <ExtensionOptionsDialog scope={scope} onClose={closeDialog} />;
    case 'variables':
      return (
        <GlobalAndSceneVariablesDialog
          projectScopedContainersAccessor={extensionAccessor}
          isGlobalTabInitiallyOpen={dialog.isGlobalTabInitiallyOpen}
          onApply={closeDialog}
          onCancel={closeDialog}
        />
      );
    case 'properties': {
      // Edits made in the dialog are committed on each way out of it, including the one that leads
      // to the object's editor.
      const close = () => {
        editor.reloader.commitEdits();
        closeDialog();
      };
      return (
        <EventsBasedEntityPropertiesDialog
          projectScopedContainersAccessor={accessor}
          initiallySelectedProperty={dialog.request}
          onOpenCustomObjectEditor={() => {
            // Commits and closes first, so that the object's editor opens after the edits are in.
            close();
            editor.openSelectedObjectEditor();
          }}
          onClose={close}
        />
      );
    }
    case 'newFunction':
      return (
        <NewFunctionDialog
          owner={dialog.owner}
          onChoose={closeThen(dialog.onChoose)}
          onCancel={closeDialog}
        />
      );
    case 'newObject':
      return <EventsBasedObjectSelectorDialog onChoose={closeThen(dialog.onChoose)} onCancel={closeDialog} />;
    case 'move': {
      const close = () => {
        closeDialog();
        // Read when the dialog closes, not when it was rendered, so it is the selection of that
        // moment.
        const { eventsFunction, eventsBasedBehavior, eventsBasedObject } = editor.selection;
        const selected = {
          function: eventsFunction,
          behavior: eventsBasedBehavior,
          object: eventsBasedObject,
        };
        if (selected[dialog.kind]) clearSelection(editor);
      };
      return (
        <MoveToExtensionDialog
          project={project}
          message={i18n._(moveMessages[dialog.kind])}
          excludedExtensionName={extension.getName()}
          onChoose={(extensionName) => {
            // The selection is dropped before the callback runs, so the editor no longer has the
            // entity selected while it is being moved.
            close();
            dialog.onChoose(extensionName);
          }}
          onCancel={close}
        />
      );
    }
  }
}
