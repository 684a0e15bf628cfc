/*
 * Runs external editors under a lock that all users of the hook share, and supplies the dialog to
 * show meanwhile. editWith takes the lock in externalEditorStore, keeps the page from closing,
 * calls the editor and releases everything once the edit settles. The AbortController in the state
 * links the two halves: while it is set the dialog is there, and a confirmed cancellation aborts
 * through it.
 */
import type { Project } from '@core/library';
import { useFindDialogFiles } from '@editor/project/edits/cancelableFiles';
import { i18n, msg, t } from '@foundation/i18n';
import { showErrorBox } from '@foundation/messageBoxes';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import { useState } from 'react';
import { useResourceManagementProps } from '../ResourceManagementContext';
import type {
  ExternalEditorEditResult,
  ExternalEditorOptions,
  ResourceExternalEditor,
} from '../ResourceManagementProps';
import { ResourcesLoader } from '../ResourcesLoader';
import { ExternalEditorOpenedDialog } from './ExternalEditorOpenedDialog';
import { externalEditorStore } from './externalEditorStore';

/**
 * Defined once outside the hook, because removeEventListener needs the same function that was
 * added.
 */
const preventUnload = (event: BeforeUnloadEvent): void => event.preventDefault();

/** Opens resources in external editors, one at a time. The caller renders `externalEditorDialog`, which blocks the page meanwhile. */
export function useExternalEditor(project: Project) {
  const resourceManagement = useResourceManagementProps();
  const { showConfirmation } = useAlertDialogs();
  const findDialog = useFindDialogFiles();
  const [editing, setEditing] = useState<AbortController | null>(null);

  /** Null when nothing was saved. A failure is shown to the user. */
  const editWith = async (
    editor: ResourceExternalEditor,
    options: Pick<ExternalEditorOptions, 'resourceNames' | 'extraOptions'>,
  ): Promise<ExternalEditorEditResult | null> => {
    // No await comes between reading and setting the store, so the second click of a double click
    // already finds it open. React state would change only with the next render, and only in this
    // component.
    if (externalEditorStore.getState().isOpen) return null;
    externalEditorStore.update({ isOpen: true });
    const controller = new AbortController();
    const dialog = findDialog();
    setEditing(controller);
    // The external editor closes with the page, and its changes would be lost.
    window.addEventListener('beforeunload', preventUnload);
    try {
      const result = await editor.edit({
        ...options,
        project,
        i18n,
        getStorageProvider: resourceManagement.getStorageProvider,
        resourceManagementProps: resourceManagement,
        signal: controller.signal,
        dialog,
      });
      if (!result?.resources.length) return null;
      dialog?.notifyOfChange();
      // A saved file can keep its URL, and a cached one would go on showing the former content.
      ResourcesLoader.burstUrlsCacheForResources(
        project,
        result.resources.map(({ name }) => name),
      );
      return result;
    } catch (error) {
      // After a cancellation a rejection is expected, so it shows no error.
      if (!controller.signal.aborted)
        showErrorBox({
          message: t(
            'There was an error while using the external editor. Try with another resource and if this persists, please report this as a bug.',
          ),
          rawError: error,
          errorId: 'external-editor-error',
        });
      return null;
    } finally {
      // Runs after success, failure and cancellation alike. A lock left behind would make each
      // later editWith return null.
      window.removeEventListener('beforeunload', preventUnload);
      externalEditorStore.update({ isOpen: false });
      setEditing(null);
    }
  };

  const askToCancel = async () => {
    const isConfirmed = await showConfirmation({
      title: msg('Cancel editing'),
      message: msg('You will lose any progress made with the external editor. Do you wish to cancel?'),
      confirmButtonLabel: msg('Cancel edition'),
      dismissButtonLabel: msg('Continue editing'),
    });
    if (isConfirmed) editing?.abort();
  };

  return { editWith, externalEditorDialog: editing && <ExternalEditorOpenedDialog onClose={askToCancel} /> };
}
