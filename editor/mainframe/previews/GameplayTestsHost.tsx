/*
 * Connects the gameplay test runner to the main window. While mounted, it registers a host from
 * which the runner gets a launcher and to which it reports finished runs. It also renders the test
 * frame, and a report dialog when the shared user runs store holds a report. Changing project or
 * unmounting stops the tests, closes the frame and drops the report, so none of them carries over
 * to the next project.
 */
import { closeGameplayTestFrame } from '@editor/preview/gameplayTests/frameState';
import { GameplayTestFrame } from '@editor/preview/gameplayTests/GameplayTestFrame';
import { setGameplayTestsRunnerHost, stopGameplayTests } from '@editor/preview/gameplayTests/runner';
import { userRunsStore } from '@editor/preview/gameplayTests/userRuns';
import type { PreviewLauncher, PreviewLaunchOptions } from '@editor/preview/PreviewLauncher';
import { whileUsingProject } from '@editor/project/projectUses';
import { useProjectItems } from '@editor/workbench/useProjectItems';
import { loadLater } from '@foundation/loadLater';
import { useStoreValue } from '@foundation/Store';
import { Suspense, useEffect } from 'react';
import { requireTrust } from '../project/trustedProjects';
import type { Frame } from '../state/Frame';
import { useMainFrame, useMainFrameState } from '../state/MainFrameContext';
import { notifyPreviewOrExportWillStart } from './prepareToRunGame';

/**
 * Imported on demand. The Suspense around it has no fallback, so nothing is shown in its place
 * while it loads.
 */
const GameplayTestsReportDialog = loadLater(
  async () =>
    (await import('@editor/preview/gameplayTests/GameplayTestsReportDialog')).GameplayTestsReportDialog,
);

/** Like any preview, that of a test needs a project that outlives the export. */
function getLauncherForTests(frame: Frame): PreviewLauncher | null {
  // Read from the store at each request, so a launcher that is set or replaced later is found
  // without registering the host again.
  const { previewLauncher } = frame.store.getState();
  if (!previewLauncher) return null;
  const launch = async (options: PreviewLaunchOptions) => {
    // Trust comes first: if this rejects, the start isn't announced and nothing is launched.
    await requireTrust(frame);
    notifyPreviewOrExportWillStart(frame);
    return previewLauncher.launchPreview(options);
  };
  return {
    ...previewLauncher,
    // The promise passed on covers the trust check as well as the launch, so the use of the
    // project extends over both.
    launchPreview: (options) => whileUsingProject(options.project, launch(options)),
  };
}

const closeReport = () => userRunsStore.update({ report: null });

/** Lets gameplay tests run in this window, and ends them with their project. */
export function GameplayTestsHost() {
  const { frame } = useMainFrame();
  const { onOpenGameplayTest } = useProjectItems().gameplayTestsCallbacks;
  const project = useMainFrameState(({ currentProject }) => currentProject);
  const server = useMainFrameState(
    ({ previewLauncher }) => previewLauncher?.getPreviewDebuggerServer() ?? null,
  );
  const report = useStoreValue(userRunsStore, (state) => state.report);

  useEffect(() => {
    setGameplayTestsRunnerHost({
      getPreviewLauncher: () => getLauncherForTests(frame),
      // Tests now have another last run.
      onTestsRunFinished: () =>
        frame.store.update(({ projectRevision }) => ({ projectRevision: projectRevision + 1 })),
    });
    // Unregisters the host, so that the runner doesn't keep a frame whose window part is gone.
    return () => setGameplayTestsRunnerHost(null);
  }, [frame]);
  // The cleanup does the work: it runs when the project changes or the component unmounts, and it
  // isn't set up while no project is open.
  useEffect(() => {
    if (!project) return;
    return () => {
      stopGameplayTests();
      closeGameplayTestFrame();
      closeReport();
    };
  }, [project]);

  return (
    <>
      <GameplayTestFrame previewDebuggerServer={server} onStopRequested={stopGameplayTests} />
      {report && (
        <Suspense>
          <GameplayTestsReportDialog
            report={report}
            onClose={closeReport}
            onOpenTest={({ scope, testName }) => {
              // The report closes first, so that the dialog doesn't stay over the test that is
              // opened.
              closeReport();
              onOpenGameplayTest(scope, testName);
            }}
          />
        </Suspense>
      )}
    </>
  );
}
