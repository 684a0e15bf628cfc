import { isGameplayTestRunning, runnerStore } from '@editor/preview/gameplayTests/runner';
import { EmbeddedGameFrame } from '@editor/preview/inGameEdition/EmbeddedGameFrame';
import type { InGameEditionLaunch } from '@editor/preview/inGameEdition/InGameEdition';
import { askToTrustProject, isProjectTrusted } from '../project/trustedProjects';
import type { Frame } from '../state/Frame';
import { useMainFrame, useMainFrameState } from '../state/MainFrameContext';
import { InGameEditorNotices } from './InGameEditorNotices';
import { launchPreviewWithOptions } from './launchPreview';

/** The launcher refuses to work while another preview loads or a gameplay test runs. */
const whenLauncherIsFree = ({ store }: Frame): Promise<void> =>
  new Promise((resolve) => {
    const check = () => {
      if (store.getState().loadingPreview || isGameplayTestRunning()) return;
      for (const unsubscribe of subscriptions) unsubscribe();
      resolve();
    };
    const subscriptions = [store.subscribe(check), runnerStore.subscribe(check)];
    check();
  });

async function launchInGameEdition(frame: Frame, request: InGameEditionLaunch): Promise<boolean> {
  const { currentProject } = frame.store.getState();
  if (!isProjectTrusted(frame) && !(await askToTrustProject(frame, { startsByItself: true }))) {
    // Scenes can still be edited in 2D, which runs nothing.
    if (frame.store.getState().currentProject === currentProject)
      frame.store.update({ gameEditorMode: 'instances-editor' });
    return false;
  }
  // The next batch of tests may start before this function resumes.
  do await whenLauncherIsFree(frame);
  while (isGameplayTestRunning());
  if (frame.store.getState().currentProject !== currentProject) return false;
  const { shouldReloadLibraries, shouldReloadResources, shouldHardReload } = request;
  if (shouldHardReload) frame.store.update({ showRestartInGameEditorAfterErrorButton: false });
  return launchPreviewWithOptions(frame, {
    hotReload: true,
    numberOfWindows: 0,
    shouldReloadLibraries: shouldReloadLibraries || shouldHardReload,
    shouldGenerateScenesEventsCode: shouldHardReload,
    shouldReloadResources,
    shouldHardReload,
    isForInGameEdition: {
      editorId: request.editorId,
      forcedSceneName: request.sceneName ?? '',
      forcedExternalLayoutName: request.externalLayoutName,
      eventsBasedObjectType: request.eventsBasedObjectType,
      eventsBasedObjectVariantName: request.eventsBasedObjectVariantName,
      editorCameraState3D: request.editorCameraState3D,
    },
  });
}

/** Each open project has an in-game editor of its own, which stays empty until a scene is edited in 3D. */
export function EmbeddedGameFrameHost() {
  const { frame } = useMainFrame();
  const project = useMainFrameState(({ currentProject }) => currentProject);
  const server = useMainFrameState(({ previewLauncher }) => previewLauncher?.getPreviewDebuggerServer());
  if (!project || !server) return null;
  return (
    <EmbeddedGameFrame
      key={project.ptr}
      server={server}
      isEnabled={() => frame.store.getState().gameEditorMode === 'embedded-game'}
      onEnable={() => frame.store.update({ gameEditorMode: 'embedded-game' })}
      launch={(request) => launchInGameEdition(frame, request)}
    >
      <InGameEditorNotices />
    </EmbeddedGameFrame>
  );
}
