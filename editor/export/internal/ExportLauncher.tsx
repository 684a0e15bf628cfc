/*
 * Connects a pipeline with React: it keeps the pipeline's export state, runs its steps through
 * useExportRun and lets it draw its own header, flow and footer. A launch first asks for
 * confirmation where the pipeline has a package name warning, then starts the registration of the
 * game and the steps side by side. The step, progress and result of the run come back as state,
 * which decides what is shown and whether the user may navigate away.
 */
import type { Project } from '@core/library';
import { AuthenticatedUserContext, useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { firstWebExportAchievementId, giveBadge } from '@editor/account/badges';
import { EventsFunctionsExtensionsContext } from '@editor/extensions/EventsFunctionsExtensionsContext';
import type { GameRegistrationState } from '@editor/games/useGameRegistration';
import { i18n } from '@foundation/i18n';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { useContext, useEffect, useState } from 'react';
import { type ExportPipeline, runExportSteps } from '../ExportPipeline';
import { PackageNameWarning } from './PackageNameWarning';
import { registerGame } from './registerGame';
import { useExportRun } from './useExportRun';

interface ExportLauncherProps {
  project: Project;
  exportPipeline: ExportPipeline;
  /**
   * False cancels the launch before anything has started.
   */
  confirmPackaging(): Promise<boolean>;
  registration: GameRegistrationState;
  setIsNavigationDisabled(isDisabled: boolean): void;
}

/** Runs one pipeline, and shows its screens. */
export function ExportLauncher({
  project,
  exportPipeline,
  confirmPackaging,
  registration,
  setIsNavigationDisabled,
}: ExportLauncherProps) {
  const user = useContext(AuthenticatedUserContext);
  const profile = useAuthenticatedUser((state) => state.profile);
  const { ensureLoadSucceeded } = useContext(EventsFunctionsExtensionsContext);
  const { showConfirmation } = useAlertDialogs();
  // The initial state is computed on the first render only. Another pipeline or project passed
  // later keeps the old state, unless the component is mounted anew, for instance with a different
  // key.
  const [exportState, updateExportState] = useState(() => exportPipeline.getInitialExportState(project));
  const { run, launch, isExporting } = useExportRun(exportPipeline.name);
  const { exportStep, errored, result } = run;

  const isNavigationDisabled = exportPipeline.isNavigationDisabled(exportStep, errored);
  // The parent is told in an effect because setting its state during this render is not allowed.
  useEffect(
    () => setIsNavigationDisabled(isNavigationDisabled),
    [isNavigationDisabled, setIsNavigationDisabled],
  );

  const launchWholeExport = async () => {
    if (exportPipeline.packageNameWarningType && !(await confirmPackaging())) return;
    await launch(project, async ({ onStep, updateStepProgress }) => {
      // Nothing in the files depends on it, so they don't wait for the service.
      void registerGame(registration);
      const compressionOutput = await runExportSteps(
        exportPipeline,
        { project, exportState, i18n, showConfirmation, updateStepProgress },
        {
          fallbackAuthor: profile && { id: profile.id, username: profile.username ?? '' },
          ensureLoadSucceeded,
          onStep,
        },
      );
      // Reached only when all steps have succeeded, so a failed export earns no badge. It goes by
      // the pipeline's name, so renaming a pipeline can change who gets it.
      if (exportPipeline.name.includes('web')) giveBadge(user, firstWebExportAchievementId);
      return compressionOutput;
    });
  };

  return (
    <ColumnStack noMargin>
      <PackageNameWarning project={project} type={exportPipeline.packageNameWarningType} />
      {exportPipeline.renderTutorial?.()}
      {exportPipeline.renderHeader({ project, exportState, updateExportState, isExporting, exportStep })}
      {exportPipeline.renderExportFlow({
        ...run,
        isExporting,
        disabled: !exportPipeline.canLaunchBuild(exportState, errored, exportStep),
        // Drops the promise, as the click handler has no use for it.
        launchExport: () => void launchWholeExport(),
      })}
      {/* There from the start: screen readers only read what is new in it. */}
      <div role="status">
        {exportStep === 'done' &&
          exportPipeline.renderDoneFooter?.({ compressionOutput: result, exportState })}
      </div>
    </ColumnStack>
  );
}
