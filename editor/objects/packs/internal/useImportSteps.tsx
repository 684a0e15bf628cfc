/*
 * Runs an import step while showing its progress, and lets the user stop it. The step receives
 * `report`, whose calls update the dialog and are also the points where a cancel takes effect. A
 * cancel ends the run silently, while another error is logged and shown in an alert. Runs share
 * one state and one cancel flag, so a run has to end before the next starts.
 */
import { ResourcesImportDialog } from '@editor/storage/ResourcesImportDialog';
import { msg, t } from '@foundation/i18n';
import { failureAlert } from '@ui/dialogs/failureAlert';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import { useRef, useState } from 'react';
import type { AssetImportProgress, ReportProgress } from './readPack';

/**
 * A class of its own lets `runStep` tell a cancel from a failure, so a step that catches errors
 * has to let this one through.
 */
class AssetImportCancelledError extends Error {}

/**
 * The placeholders are filled from the fields of the progress, so their names have to match.
 * `satisfies` makes a step without a message a type error.
 */
const stepMessages = {
  'opening-pack': msg('Opening the pack...'),
  'reading-pack-objects': msg('Reading the objects of the pack ({loadedCount}/{totalCount})'),
  'reading-selected-objects': msg('Reading the selected objects ({loadedCount}/{totalCount})'),
  'importing-resources': msg('Importing the files used by the objects ({loadedCount}/{totalCount})'),
  'installing-extensions': msg('Installing extensions ({loadedCount}/{totalCount})'),
  'adding-objects': msg('Adding objects ({loadedCount}/{totalCount})'),
} satisfies Record<AssetImportProgress['step'], unknown>;

const start: AssetImportProgress = {
  step: 'opening-pack',
  loadedCount: 0,
  totalCount: 0,
  progress: 0,
  isCancelable: false,
};

/** Runs one step at a time behind a progress dialog, and reports its failure. */
export function useImportSteps() {
  const { showAlert } = useAlertDialogs();
  const [state, setState] = useState<AssetImportProgress | null>(null);
  // A ref, since the running step keeps the `report` of an earlier render and still has to see the
  // change at once.
  const isCancelRequested = useRef(false);

  const report: ReportProgress = (progress) => {
    // The button is gone by the time that the project changes.
    if (isCancelRequested.current) throw new AssetImportCancelledError();
    setState(progress);
  };

  async function runStep(step: (report: ReportProgress) => Promise<void>): Promise<void> {
    isCancelRequested.current = false;
    setState(start);
    try {
      await step(report);
    } catch (error) {
      // The `finally` still closes the dialog. The promise resolves here as after a success, so
      // the caller can't tell the two apart by it.
      if (error instanceof AssetImportCancelledError) return;
      console.error('Error while importing assets:', error);
      // Not awaited, so the progress dialog goes away without waiting for the alert to be
      // answered.
      void showAlert(
        failureAlert(
          msg('Could not import assets'),
          error,
          msg('An error happened while importing the assets:'),
        ),
      );
    } finally {
      setState(null);
    }
  }

  const cancel = () => {
    isCancelRequested.current = true;
  };
  const progressDialog = state && (
    <ResourcesImportDialog
      title={t('Importing assets')}
      message={t(stepMessages[state.step].id, { ...state })}
      progress={state.progress}
      result={null}
      genericError={null}
      onCancel={state.isCancelable ? cancel : undefined}
    />
  );
  return { runStep, progressDialog };
}
