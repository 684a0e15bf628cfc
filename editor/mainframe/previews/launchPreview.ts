import type { Project } from '@core/library';
import { isGameplayTestRunning, runnerStore } from '@editor/preview/gameplayTests/runner';
import type { InGameEditionLaunch } from '@editor/preview/inGameEdition/InGameEdition';
import type { PreviewLauncher, PreviewLaunchOptions } from '@editor/preview/PreviewLauncher';
import { previewPreferences } from '@editor/preview/preferences';
import { logInvalidRequiredBehaviorProperties } from '@editor/project/gamePropertiesChecks';
import { whileUsingProject } from '@editor/project/projectUses';
import { confirmOutsideFiles } from '@editor/resources/outsideFiles';
import { inAppTutorialsStore } from '@editor/tutorials/inAppTutorials';
import { msg } from '@foundation/i18n';
import { usageAnalytics } from '@foundation/services/usageAnalytics';
import { failureAlert } from '@ui/dialogs/failureAlert';
import { openTab } from '../navigation/openProjectItems';
import { getFirstSceneName } from '../project/getFirstSceneName';
import { autoSaveProject } from '../project/saveProject';
import { askToTrustProject, isProjectTrusted, mayActForUser } from '../project/trustedProjects';
import type { Frame } from '../state/Frame';
import { markAsOutdated, type PreviewPart } from '../state/outdatedPreviews';
import { getPreviewedLayout } from '../state/PreviewState';
import { getNonEditionPreviewsCount } from '../state/previewReports';
import {
  isBlockedByDiagnosticErrors,
  notifyPreviewOrExportWillStart,
  openDiagnosticReport,
} from './prepareToRunGame';
import { finishCapture, requestCapture } from './previewCaptures';
import { signInPlayer } from './signInPlayer';

export interface LaunchOptions
  extends Partial<
    Pick<PreviewLaunchOptions, 'networkPreview' | 'numberOfWindows' | 'hotReload' | 'fullLoadingScreen'>
  > {
  /** Shows the report, if there are issues, whatever the preference says. */
  forceDiagnosticReport?: boolean;
  /** The game starts after this. */
  startsAfter?: Promise<unknown>;
}

/** Returns the launcher, unless the project can't be played now. */
function getFreeLauncher({ store }: Frame, project: Project): PreviewLauncher | null {
  const { currentProject, previewLauncher, loadingPreview } = store.getState();
  // Nobody has asked to play another project, or said that it can be trusted.
  if (project !== currentProject || project.getLayoutsCount() === 0) return null;
  if (isGameplayTestRunning()) {
    console.info('Preview not launched: a gameplay test is running.');
    return null;
  }
  if (loadingPreview) {
    console.error(
      'Preview already loading. Ignoring but it should not be even possible to launch a preview while another one is loading, as this could break the game of the first preview when it is loading or reading files.',
    );
    return null;
  }
  if (!previewLauncher) console.error('Preview launcher not found.');
  return previewLauncher;
}

interface PlayedGame extends Omit<PreviewLaunchOptions, 'project' | 'sceneName' | 'fallbackAuthor'> {
  /** Null for the first one. */
  sceneName: string | null;
}

/** What all launches have in common. Never rejects: returns whether the game was started or reloaded. */
async function launch(
  frame: Frame,
  previewLauncher: PreviewLauncher,
  project: Project,
  loadingPreview: 'preview' | 'hot-reload-for-in-game-edition',
  getOptions: () => Promise<PlayedGame>,
): Promise<boolean> {
  const { store, getServices } = frame;
  const { authenticatedUser, dialogs } = getServices();
  const { profile } = authenticatedUser.store.getState();
  // A link can lead to anyone's game, which must not learn who has opened it.
  const fallbackAuthor =
    profile && mayActForUser(frame) ? { id: profile.id, username: profile.username ?? '' } : null;
  const run = async () => {
    notifyPreviewOrExportWillStart(frame);
    logInvalidRequiredBehaviorProperties(project);
    const { sceneName, externalLayoutName, ...options } = await getOptions();
    return previewLauncher.launchPreview({
      ...options,
      project,
      // They may have been deleted since they were shown.
      sceneName: sceneName && project.hasLayoutNamed(sceneName) ? sceneName : getFirstSceneName(project),
      externalLayoutName:
        externalLayoutName && project.hasExternalLayoutNamed(externalLayoutName) ? externalLayoutName : null,
      fallbackAuthor,
    });
  };
  /** What is open then has nothing to do with this game. */
  const isProjectClosed = () => store.getState().currentProject !== project;
  store.update({ loadingPreview });
  try {
    const isLaunched = await whileUsingProject(project, run());
    if (!isProjectClosed()) return isLaunched;
    previewLauncher.closeAllPreviews?.({ ofThisWindow: true });
  } catch (error) {
    console.error('Error caught while launching preview, this should never happen.', error);
    if (!isProjectClosed())
      void dialogs.showAlert(
        failureAlert(
          msg('Unable to start the preview'),
          error,
          msg('Something went wrong while the game was made ready:'),
        ),
      );
  } finally {
    store.update({ loadingPreview: null });
  }
  return false;
}

/** Launches a preview, or hot-reloads running games. Never rejects: returns whether that was done. */
export async function launchPreviewWithOptions(frame: Frame, options: LaunchOptions = {}): Promise<boolean> {
  if (!isProjectTrusted(frame) && !(await askToTrustProject(frame))) return false;
  const { store, getServices } = frame;
  const { currentProject: project, loadingPreview } = store.getState();
  // The 3D view updates itself after each change: a preview that the user wants just then comes next.
  if (loadingPreview === 'hot-reload-for-in-game-edition')
    await store.waitFor((state) => !state.loadingPreview);
  const previewLauncher = project && getFreeLauncher(frame, project);
  const blockedMessage = msg('The preview is blocked until the errors in the events are fixed.');
  if (!previewLauncher || isBlockedByDiagnosticErrors(frame, project, blockedMessage)) return false;
  console.info('Launching a new preview with options:', options);

  const { preferences, authenticatedUser, dialogs } = getServices();
  const { hotReload = false, networkPreview = false, fullLoadingScreen = false } = options;
  const numberOfWindows = options.numberOfWindows ?? 1;
  // Before any await: browsers only open popups right after a click.
  const previewWindows =
    previewLauncher.immediatelyPreparePreviewWindows?.({ project, hotReload, numberOfWindows }) ?? null;
  const { layoutName, externalLayoutName } = getPreviewedLayout(store.getState().previewState);
  const gameId = project.getProjectUuid();
  const hasRunningPreviews = () => getNonEditionPreviewsCount(store.getState().previewReports) > 0;
  let startTime = 0;
  let outdatedParts: ReadonlySet<PreviewPart> = new Set();

  const isLaunched = await launch(frame, previewLauncher, project, 'preview', async () => {
    await options.startsAfter;
    if (preferences.get(previewPreferences.autosaveOnPreview))
      autoSaveProject(frame).catch((error) =>
        console.error('Error while auto-saving the project. Ignoring.', error),
      );
    // Everybody in the network can read what a network preview holds.
    const actsForUser = !networkPreview && mayActForUser(frame);
    const capture =
      actsForUser && !(hotReload && hasRunningPreviews()) ? requestCapture(frame, gameId) : null;
    await confirmOutsideFiles(project, async (question) => {
      if (store.getState().currentProject !== project) return false;
      store.update({ loadingPreview: null });
      try {
        return await dialogs.showConfirmation(question);
      } finally {
        // The 3D view may have begun to update itself meanwhile.
        await store.waitFor(({ loadingPreview }) => !loadingPreview);
        store.update({ loadingPreview: 'preview' });
      }
    });
    startTime = performance.now();
    // A new window leaves those that are open as they are.
    if (hotReload || !hasRunningPreviews()) {
      outdatedParts = store.getState().outdatedPreviewParts;
      // Before the launch: what changes meanwhile may be read too early.
      store.update({ outdatedPreviewParts: new Set() });
    }
    const signsIn =
      actsForUser && preferences.get(previewPreferences.fetchPlayerTokenForPreviewAutomatically);
    const tutorialMessage = inAppTutorialsStore.getState().player?.getPreviewMessage();
    return {
      sceneName: layoutName,
      externalLayoutName,
      networkPreview,
      hotReload,
      shouldReloadResources: hotReload && outdatedParts.has('files'),
      isRestartNeeded: outdatedParts.has('sourceFiles'),
      fullLoadingScreen,
      authenticatedPlayer: signsIn ? await signInPlayer(project, authenticatedUser.store.getState()) : null,
      numberOfWindows,
      getIsMenuBarHiddenInPreview: () => preferences.get(previewPreferences.isMenuBarHiddenInPreview),
      getIsAlwaysOnTopInPreview: () => preferences.get(previewPreferences.isAlwaysOnTopInPreview),
      previewWindows,
      inAppTutorialMessageInPreview: tutorialMessage?.message,
      inAppTutorialMessagePositionInPreview: tutorialMessage?.position,
      captureOptions: await capture,
      onCaptureFinished: (captureOptions) => finishCapture(frame, gameId, captureOptions),
    };
  });
  if (!isLaunched) {
    markAsOutdated(frame, ...outdatedParts);
    return false;
  }

  const { running, player } = inAppTutorialsStore.getState();
  player?.onPreviewLaunch();
  const wantsReport =
    options.forceDiagnosticReport || preferences.get(previewPreferences.openDiagnosticReportAutomatically);
  if (wantsReport && !running && project.getWholeProjectDiagnosticReport().hasAnyIssue())
    openDiagnosticReport(frame);
  usageAnalytics.reportUsage('preview-launched', {
    projectUuid: gameId,
    networkPreview,
    hotReload,
    fullLoadingScreen,
    numberOfWindows,
    previewLaunchDuration: performance.now() - startTime,
  });
  return true;
}

/**
 * Opens the in-game editor, or reloads what has changed in it, after any other launch. Never rejects: returns whether
 * that was done.
 */
export async function launchInGameEdition(frame: Frame, request: InGameEditionLaunch): Promise<boolean> {
  const { store } = frame;
  const { currentProject: project } = store.getState();
  do {
    await store.waitFor(({ loadingPreview }) => !loadingPreview);
    await runnerStore.waitFor(({ stopper }) => !stopper);
    if (!project || store.getState().currentProject !== project) return false;
    if (!isProjectTrusted(frame) && !(await askToTrustProject(frame, { startsByItself: true }))) {
      // Scenes can still be edited in 2D, which runs nothing.
      if (store.getState().currentProject === project) store.update({ gameEditorMode: 'instances-editor' });
      return false;
    }
    // Another launch may have started meanwhile.
  } while (store.getState().loadingPreview || isGameplayTestRunning());
  const previewLauncher = getFreeLauncher(frame, project);
  if (!previewLauncher) return false;
  console.info('Launching a new in-game edition preview with options:', request);
  if (request.shouldHardReload) store.update({ showRestartInGameEditorAfterErrorButton: false });
  return launch(frame, previewLauncher, project, 'hot-reload-for-in-game-edition', async () => ({
    ...request,
    hotReload: true,
    numberOfWindows: 0,
    isForInGameEdition: true,
  }));
}

export function launchDebuggerAndPreview(frame: Frame): void {
  openTab(frame, { kind: 'debugger' });
  // Its console lacks what the game has logged before. If it can't be loaded, the tab says so.
  const startsAfter = import('@editor/debugger/DebuggerEditorContainer').catch(() => {});
  void launchPreviewWithOptions(frame, { startsAfter });
}
