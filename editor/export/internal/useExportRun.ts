/*
 * Drives an export from the click to its result, as React state that a dialog can show. `launch`
 * checks the project, hands a reporter to the given work, and turns what it reports into `run`.
 * The work's outcome then becomes either the step 'done' with a result, or an error box with a
 * message for the step that failed.
 */
import type { Project } from '@core/library';
import { displayProjectErrorsBox, getProjectPropertiesErrors } from '@editor/project/gamePropertiesChecks';
import { whileUsingProject } from '@editor/project/projectUses';
import { i18n, type MessageDescriptor, msg } from '@foundation/i18n';
import { showErrorBox } from '@foundation/messageBoxes';
import { usageAnalytics } from '@foundation/services/usageAnalytics';
import { getFailureText } from '@foundation/services/WebApiError';
import { useRef, useState } from 'react';
import type { ExportStep } from '../ExportPipeline';

const exportErrorMessage = msg('The game could not be exported.');
/**
 * Steps that aren't listed, such as '' before the first report, fall back to `exportErrorMessage`.
 */
const stepErrorMessages: Partial<Record<ExportStep, MessageDescriptor>> = {
  'resources-download': msg('The files of the game could not be downloaded.'),
  compress: msg('The game could not be compressed.'),
  upload: msg('The game could not be uploaded.'),
  'waiting-for-build': msg('The build could not be started.'),
};

export interface ExportRun<Result> {
  /** A failure leaves the step where it happened. */
  exportStep: ExportStep;
  errored: boolean;
  stepCurrentProgress: number;
  stepMaxProgress: number;
  /** What the last step returned. */
  result?: Result;
}

const startOf = (exportStep: ExportStep): ExportRun<never> => ({
  exportStep,
  errored: false,
  stepCurrentProgress: 0,
  stepMaxProgress: 0,
});

export interface ExportReporter {
  onStep(step: ExportStep): void;
  updateStepProgress(current: number, max: number): void;
}

/** The state of one export after the other. A launch during another one does nothing. */
export function useExportRun<Result>(exportPipelineName: string) {
  const [run, setRun] = useState<ExportRun<Result>>(startOf(''));
  // A ref changes at once, while state waits for the next render: two quick clicks would both see
  // the old state.
  const isRunning = useRef(false);

  const launch = async (
    project: Project,
    work: (reporter: ExportReporter) => Promise<Result>,
  ): Promise<void> => {
    if (isRunning.current) return;
    usageAnalytics.reportUsage('export_launched', { platform: exportPipelineName });
    // Returning here needs no cleanup, because `isRunning` is only set afterwards.
    if (!displayProjectErrorsBox(i18n, getProjectPropertiesErrors(i18n, project))) return;
    isRunning.current = true;
    // Kept beside the state for the `catch` below: the `run` that this closure sees is that of an
    // earlier render.
    let exportStep: ExportStep = '';
    try {
      const running = work({
        onStep(step) {
          exportStep = step;
          // Starting afresh also drops the error and the result of the previous run, and sets the
          // progress back to 0 of 0.
          setRun(startOf(step));
        },
        updateStepProgress: (stepCurrentProgress, stepMaxProgress) =>
          setRun((run) => ({ ...run, stepCurrentProgress, stepMaxProgress })),
      });
      const result = await whileUsingProject(project, running);
      setRun({ ...startOf('done'), result });
    } catch (rawError) {
      console.error('An error happened during export:', rawError);
      // Only the flag changes, so the step and its progress stay visible where the export stopped.
      setRun((run) => ({ ...run, errored: true }));
      const texts = [i18n._(stepErrorMessages[exportStep] ?? exportErrorMessage), getFailureText(rawError)];
      showErrorBox({
        message: texts.filter(Boolean).join('\n\n'),
        rawError: { exportStep, rawError },
        errorId: 'export-error',
      });
    } finally {
      isRunning.current = false;
    }
  };

  /** For what was deleted. */
  const forgetResult = (result: Result) => setRun((run) => (run.result === result ? startOf('') : run));

  // After a failure during 'upload' the step is still 'upload', so `errored` has to be checked
  // too.
  const { exportStep, errored } = run;
  return { run, launch, forgetResult, isExporting: exportStep !== '' && exportStep !== 'done' && !errored };
}
