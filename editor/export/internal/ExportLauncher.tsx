import type { Project } from '@core/library';
import { AuthenticatedUserContext, useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { firstWebExportAchievementId, giveBadge } from '@editor/account/badges';
import { EventsFunctionsExtensionsContext } from '@editor/extensions/EventsFunctionsExtensionsContext';
import { displayProjectErrorsBox, getProjectPropertiesErrors } from '@editor/project/gamePropertiesChecks';
import { i18n, type MessageDescriptor, msg } from '@foundation/i18n';
import { showErrorBox } from '@foundation/messageBoxes';
import { usageAnalytics } from '@foundation/services/usageAnalytics';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { DismissableNoticeMessage } from '@ui/status/DismissableNoticeMessage';
import { useContext, useEffect, useState } from 'react';
import { type ExportPipeline, type ExportStep, runExportSteps } from '../ExportPipeline';

const packageNameWarnings = {
  mobile: msg(
    'The package name begins with com.example, make sure you replace it with an unique one to be able to publish your game on app stores.',
  ),
  desktop: msg(
    'The package name begins with com.example, make sure you replace it with an unique one, else installing your game might overwrite other games.',
  ),
};

const stepErrorMessages: Partial<Record<ExportStep, MessageDescriptor>> = {
  export: msg('The game could not be exported.'),
  'resources-download': msg('The files of the game could not be downloaded.'),
  compress: msg('The game could not be compressed.'),
};

interface ExportRun {
  exportStep: ExportStep;
  errored: boolean;
  stepCurrentProgress: number;
  stepMaxProgress: number;
  compressionOutput?: unknown;
}

const startOf = (exportStep: ExportStep): ExportRun => ({
  exportStep,
  errored: false,
  stepCurrentProgress: 0,
  stepMaxProgress: 0,
});

interface ExportLauncherProps {
  project: Project;
  exportPipeline: ExportPipeline;
  setIsNavigationDisabled(isDisabled: boolean): void;
}

/** Runs one pipeline, and shows its screens. */
export function ExportLauncher({ project, exportPipeline, setIsNavigationDisabled }: ExportLauncherProps) {
  const user = useContext(AuthenticatedUserContext);
  const profile = useAuthenticatedUser((state) => state.profile);
  const { ensureLoadSucceeded } = useContext(EventsFunctionsExtensionsContext);
  const { showConfirmation } = useAlertDialogs();
  const [exportState, updateExportState] = useState(() => exportPipeline.getInitialExportState(project));
  const [run, setRun] = useState(startOf(''));
  const { exportStep, errored, compressionOutput } = run;
  const isExporting = exportStep !== '' && exportStep !== 'done' && !errored;

  const isNavigationDisabled = exportPipeline.isNavigationDisabled(exportStep, errored);
  useEffect(
    () => setIsNavigationDisabled(isNavigationDisabled),
    [isNavigationDisabled, setIsNavigationDisabled],
  );

  const launchWholeExport = async () => {
    usageAnalytics.reportUsage('export_launched', { platform: exportPipeline.name });
    if (!displayProjectErrorsBox(i18n, getProjectPropertiesErrors(i18n, project))) return;
    let currentStep: ExportStep = '';
    try {
      const compressionOutput = await runExportSteps(
        exportPipeline,
        {
          project,
          exportState,
          i18n,
          showConfirmation,
          updateStepProgress: (stepCurrentProgress, stepMaxProgress) =>
            setRun((run) => ({ ...run, stepCurrentProgress, stepMaxProgress })),
        },
        {
          fallbackAuthor: profile && { id: profile.id, username: profile.username ?? '' },
          ensureLoadSucceeded,
          onStep(step) {
            currentStep = step;
            setRun(startOf(step));
          },
        },
      );
      setRun({ ...startOf('done'), compressionOutput });
      if (exportPipeline.name.includes('web')) giveBadge(user, firstWebExportAchievementId);
    } catch (rawError) {
      console.error('An error happened during export:', rawError);
      setRun((run) => ({ ...run, errored: true }));
      const texts = [i18n._(stepErrorMessages[currentStep]!), (rawError as Error | null)?.message];
      showErrorBox({
        message: texts.filter(Boolean).join('\n\n'),
        rawError: { exportStep: currentStep, rawError },
        errorId: 'export-error',
      });
    }
  };

  const { packageNameWarningType } = exportPipeline;
  return (
    <ColumnStack noMargin>
      {packageNameWarningType && project.getPackageName().includes('com.example') && (
        <DismissableNoticeMessage identifier="project-should-have-unique-package-name" kind="warning">
          {i18n._(packageNameWarnings[packageNameWarningType])}
        </DismissableNoticeMessage>
      )}
      {exportPipeline.renderTutorial?.()}
      {exportPipeline.renderHeader({ project, exportState, updateExportState, isExporting, exportStep })}
      {exportPipeline.renderExportFlow({
        ...run,
        isExporting,
        disabled: !exportPipeline.canLaunchBuild(exportState, errored, exportStep),
        launchExport: () => void launchWholeExport(),
      })}
      {exportStep === 'done' && exportPipeline.renderDoneFooter?.({ compressionOutput, exportState })}
    </ColumnStack>
  );
}
