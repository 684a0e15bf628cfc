import { isGameplayTestRunning } from '@editor/preview/gameplayTests/runner';
import type { EditorCameraState3D, PreviewLaunchOptions } from '@editor/preview/PreviewLauncher';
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
    Pick<
      PreviewLaunchOptions,
      | 'networkPreview'
      | 'numberOfWindows'
      | 'hotReload'
      | 'shouldReloadProjectData'
      | 'shouldReloadLibraries'
      | 'shouldGenerateScenesEventsCode'
      | 'shouldReloadResources'
      | 'shouldHardReload'
      | 'fullLoadingScreen'
    >
  > {
  /** Shows the report, if there are issues, whatever the preference says. */
  forceDiagnosticReport?: boolean;
  /** Runs the game as the in-game editor. */
  isForInGameEdition?: {
    forcedSceneName: string;
    forcedExternalLayoutName: string | null;
    eventsBasedObjectType: string | null;
    eventsBasedObjectVariantName: string | null;
    editorId: string;
    editorCameraState3D: EditorCameraState3D | null;
  };
}

/** Launches a preview, or hot-reloads running games. Never rejects: returns whether that was done. */
export async function launchPreviewWithOptions(frame: Frame, options: LaunchOptions = {}): Promise<boolean> {
  const edition = options.isForInGameEdition;
  if (!isProjectTrusted(frame) && !(await askToTrustProject(frame, { startsByItself: !!edition })))
    return false;
  const { store, getServices } = frame;
  const { currentProject: project } = store.getState();
  // The 3D view updates itself after each change: a preview that the user wants just then comes next.
  if (!edition && store.getState().loadingPreview === 'hot-reload-for-in-game-edition')
    await store.waitFor(({ loadingPreview }) => !loadingPreview);
  const { currentProject, previewLauncher, previewState, loadingPreview } = store.getState();
  // Nobody has asked to play another project, or said that it can be trusted.
  if (!project || project !== currentProject || project.getLayoutsCount() === 0) return false;
  if (isGameplayTestRunning()) {
    console.info('Preview not launched: a gameplay test is running.');
    return false;
  }
  console.info(`Launching a new ${edition ? 'in-game edition preview' : 'preview'} with options:`, options);
  if (!previewLauncher) {
    console.error('Preview launcher not found.');
    return false;
  }
  if (loadingPreview) {
    console.error(
      'Preview already loading. Ignoring but it should not be even possible to launch a preview while another one is loading, as this could break the game of the first preview when it is loading or reading files.',
    );
    return false;
  }

  const { preferences, authenticatedUser, dialogs } = getServices();
  const { profile } = authenticatedUser.store.getState();
  const blockedMessage = msg('The preview is blocked until the errors in the events are fixed.');
  if (!edition && isBlockedByDiagnosticErrors(frame, project, blockedMessage)) return false;

  // Before any await: browsers only open popups right after a click.
  const previewWindows =
    previewLauncher.immediatelyPreparePreviewWindows?.({
      project,
      hotReload: !!options.hotReload,
      numberOfWindows: options.numberOfWindows || 1,
      isForInGameEdition: !!edition,
    }) ?? null;
  store.update({
    loadingPreview: edition && options.hotReload ? 'hot-reload-for-in-game-edition' : 'preview',
  });
  notifyPreviewOrExportWillStart(frame);

  const { layoutName, externalLayoutName } = edition
    ? { layoutName: edition.forcedSceneName, externalLayoutName: edition.forcedExternalLayoutName }
    : getPreviewedLayout(previewState);
  if (!edition && preferences.get(previewPreferences.autosaveOnPreview))
    autoSaveProject(frame).catch((error) =>
      console.error('Error while auto-saving the project. Ignoring.', error),
    );

  logInvalidRequiredBehaviorProperties(project);

  const gameId = project.getProjectUuid();
  const hasRunningPreviews = () => getNonEditionPreviewsCount(store.getState().previewReports) > 0;
  const isUpdatingGame = !!options.hotReload && hasRunningPreviews();
  const isTrusted = mayActForUser(frame);
  // Everybody in the network can read what a network preview holds.
  const actsForUser = !edition && !options.networkPreview && isTrusted;
  const capture = actsForUser && !isUpdatingGame ? requestCapture(frame, gameId) : null;

  let outdatedParts: ReadonlySet<PreviewPart> = new Set();
  let isDone = false;
  /** What is open then has nothing to do with this game. */
  const isProjectClosed = () => store.getState().currentProject !== project;
  const launch = async (): Promise<boolean> => {
    // The editor's own game starts by itself, so it asks nothing and does without these files.
    if (!edition)
      await confirmOutsideFiles(project, async (question) => {
        if (isProjectClosed()) return false;
        store.update({ loadingPreview: null });
        return dialogs.showConfirmation(question).finally(() => store.update({ loadingPreview: 'preview' }));
      });
    const startTime = performance.now();
    // A new window leaves those that are open as they are.
    if (!edition && (options.hotReload || !hasRunningPreviews())) {
      outdatedParts = store.getState().outdatedPreviewParts;
      // Before the launch: what changes meanwhile may be read too early.
      store.update({ outdatedPreviewParts: new Set() });
    }
    const signsIn =
      actsForUser && preferences.get(previewPreferences.fetchPlayerTokenForPreviewAutomatically);
    const tutorialMessage = edition ? null : inAppTutorialsStore.getState().player?.getPreviewMessage();
    const isLaunched = await previewLauncher.launchPreview({
      project,
      // They may have been deleted since they were shown.
      sceneName: layoutName && project.hasLayoutNamed(layoutName) ? layoutName : getFirstSceneName(project),
      externalLayoutName:
        externalLayoutName && project.hasExternalLayoutNamed(externalLayoutName) ? externalLayoutName : null,
      eventsBasedObjectType: edition?.eventsBasedObjectType ?? null,
      eventsBasedObjectVariantName: edition?.eventsBasedObjectVariantName ?? null,
      networkPreview: !!options.networkPreview,
      hotReload: !!options.hotReload,
      shouldReloadProjectData: options.shouldReloadProjectData ?? true,
      shouldReloadLibraries: options.shouldReloadLibraries ?? true,
      shouldGenerateScenesEventsCode: options.shouldGenerateScenesEventsCode ?? true,
      shouldReloadResources:
        options.shouldReloadResources ?? (!!options.hotReload && outdatedParts.has('files')),
      isRestartNeeded: outdatedParts.has('sourceFiles'),
      shouldHardReload: !!options.shouldHardReload,
      fullLoadingScreen: !!options.fullLoadingScreen,
      // A link can lead to anyone's game, which must not learn who has opened it.
      fallbackAuthor: profile && isTrusted ? { id: profile.id, username: profile.username ?? '' } : null,
      authenticatedPlayer: signsIn ? await signInPlayer(project, authenticatedUser.store.getState()) : null,
      numberOfWindows: options.numberOfWindows ?? 1,
      getIsMenuBarHiddenInPreview: () => preferences.get(previewPreferences.isMenuBarHiddenInPreview),
      getIsAlwaysOnTopInPreview: () => preferences.get(previewPreferences.isAlwaysOnTopInPreview),
      previewWindows,
      isForInGameEdition: !!edition,
      isForGameplayTest: false,
      editorId: edition?.editorId ?? '',
      editorCameraState3D: edition?.editorCameraState3D ?? null,
      inGameEditorSettings: null,
      inAppTutorialMessageInPreview: tutorialMessage?.message ?? '',
      inAppTutorialMessagePositionInPreview: tutorialMessage?.position ?? '',
      captureOptions: await capture,
      onCaptureFinished: (captureOptions) => finishCapture(frame, gameId, captureOptions),
    });
    if (isProjectClosed()) {
      previewLauncher.closeAllPreviews?.({ ofThisWindow: true });
      return false;
    }
    if (!isLaunched || edition) return isLaunched;
    const { running, player } = inAppTutorialsStore.getState();
    player?.onPreviewLaunch();
    const wantsReport =
      options.forceDiagnosticReport || preferences.get(previewPreferences.openDiagnosticReportAutomatically);
    if (wantsReport && !running && project.getWholeProjectDiagnosticReport().hasAnyIssue())
      openDiagnosticReport(frame);
    usageAnalytics.reportUsage('preview-launched', {
      projectUuid: project.getProjectUuid(),
      networkPreview: !!options.networkPreview,
      hotReload: !!options.hotReload,
      projectDataOnlyExport: options.shouldGenerateScenesEventsCode === false,
      fullLoadingScreen: !!options.fullLoadingScreen,
      numberOfWindows: options.numberOfWindows ?? 1,
      previewLaunchDuration: performance.now() - startTime,
    });
    return true;
  };
  try {
    isDone = await whileUsingProject(project, launch());
    return isDone;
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
    return false;
  } finally {
    if (!isDone) markAsOutdated(frame, ...outdatedParts);
    store.update({ loadingPreview: null });
  }
}

export function launchDebuggerAndPreview(frame: Frame): void {
  openTab(frame, { kind: 'debugger' });
  void launchPreviewWithOptions(frame);
}
