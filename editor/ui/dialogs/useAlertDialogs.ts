import { useContext, useMemo } from 'react';
import {
  AlertDialogContext,
  type AlertOptions,
  type ConfirmOptions,
  type DeleteConfirmOptions,
  type YesNoCancelAnswer,
  type YesNoCancelOptions,
} from './AlertDialogContext';

/** Short questions to the user: each returns a promise of the answer. */
export function useAlertDialogs() {
  const { showAlertDialog, showConfirmDialog, showConfirmDeleteDialog, showYesNoCancelDialog } =
    useContext(AlertDialogContext);
  return useMemo(
    () => ({
      showAlert: (options: AlertOptions) =>
        new Promise<void>((callback) => showAlertDialog({ ...options, callback })),
      showConfirmation: (options: ConfirmOptions) =>
        new Promise<boolean>((callback) => showConfirmDialog({ ...options, callback })),
      showDeleteConfirmation: (options: DeleteConfirmOptions) =>
        new Promise<boolean>((callback) => showConfirmDeleteDialog({ ...options, callback })),
      showYesNoCancel: (options: YesNoCancelOptions) =>
        new Promise<YesNoCancelAnswer>((callback) => showYesNoCancelDialog({ ...options, callback })),
    }),
    [showAlertDialog, showConfirmDialog, showConfirmDeleteDialog, showYesNoCancelDialog],
  );
}
