import { useIsGameplayTestRunning } from '@editor/preview/gameplayTests/runner';
import { useWorkbench } from '@editor/workbench/Workbench';
import { useMainFrame, useMainFrameState } from '../state/MainFrameContext';
import type { PreviewReports } from '../state/previewReports';
import { InGameEditorCrashDialog } from './InGameEditorCrashDialog';
import { launchPreviewWithOptions } from './launchPreview';

/** Reports failed hot reloads and crashes of the in-game editor. */
export function PreviewNotices() {
  const { frame } = useMainFrame();
  const workbench = useWorkbench();
  const isTestRunning = useIsGameplayTestRunning();
  const { gameHotReloadLogs, editorHotReloadLogs, editorUncaughtError } = useMainFrameState(
    (state) => state.previewReports,
  );
  const forget = (changes: Partial<PreviewReports>) =>
    frame.store.update(({ previewReports }) => ({ previewReports: { ...previewReports, ...changes } }));
  const forgetCrash = () => forget({ editorHotReloadLogs: [], editorUncaughtError: null });

  return (
    <>
      <InGameEditorCrashDialog
        isForEditor={false}
        logs={gameHotReloadLogs}
        // It would end the test, and no preview can start before that.
        canLaunch={!isTestRunning}
        onClose={() => forget({ gameHotReloadLogs: [] })}
        onLaunchNewPreview={() => {
          forget({ gameHotReloadLogs: [] });
          frame.store.getState().previewLauncher?.closeAllPreviews?.({ ofThisWindow: true });
          void launchPreviewWithOptions(frame);
        }}
      />
      <InGameEditorCrashDialog
        isForEditor
        logs={[
          ...editorHotReloadLogs,
          ...(editorUncaughtError ? [{ kind: 'error', message: editorUncaughtError.message }] : []),
        ]}
        onClose={() => {
          forgetCrash();
          frame.store.update({ showRestartInGameEditorAfterErrorButton: true });
        }}
        onLaunchNewPreview={() => {
          forgetCrash();
          workbench.previews.onRestartInGameEditor('relaunched-after-uncaught-error-or-hot-reload-error');
        }}
      />
    </>
  );
}
