/*
 * Wraps the main frame's content in the contexts that its components, editors and dialogs read.
 * The frame's store is the source: small hooks select single values from it and combine them into
 * memoized objects, so consumers of a context are not rendered again for unrelated changes.
 * Resource management sits inside the other providers, so it can use what they provide.
 */
import { EventsFunctionExtractorContext } from '@editor/events-sheet/EventsFunctionExtractorContext';
import {
  type HotReloadPreviewButtonProps,
  type PreviewsState,
  PreviewsStateContext,
} from '@editor/workbench/usePreviews';
import { type ProjectFileState, ProjectFileStateContext } from '@editor/workbench/useProjectFiles';
import { WorkbenchContext } from '@editor/workbench/Workbench';
import { useLazyValue } from '@foundation/hooks/useLazyValue';
import { loadLater } from '@foundation/loadLater';
import { useStoreValue } from '@foundation/Store';
import { type ReactNode, useMemo } from 'react';
import type { MainFrameProps } from '../MainFrameProps';
import { launchPreviewWithOptions } from '../previews/launchPreview';
import type { Frame } from '../state/Frame';
import { MainFrameContext } from '../state/MainFrameContext';
import { getNonEditionPreviewsCount } from '../state/previewReports';
import { makeWorkbench } from './makeWorkbench';
import { ResourceManagementProvider } from './ResourceManagementProvider';

/**
 * The dynamic import keeps the dialog's code out of the initial load. The context below hands out
 * this wrapper, not the dialog itself.
 */
const EventsFunctionExtractorDialog = loadLater(
  async () =>
    (await import('@editor/extension-editor/configuration/EventsFunctionExtractorDialog'))
      .EventsFunctionExtractorDialog,
);

interface FrameProviderProps {
  frame: Frame;
  variant: MainFrameProps;
  children: ReactNode;
}

/** Provides the frame to its own components, and the workbench to editors and dialogs. */
export function FrameProvider({ frame, variant, children }: FrameProviderProps) {
  const workbench = useLazyValue(() => makeWorkbench(frame));
  // Components get the frame inside an object. Created inline in the JSX, that object would be new
  // on every render and update all consumers.
  const access = useLazyValue(() => ({ frame }));
  // Two hooks are called within this JSX. They run on every render and in the same order, as React
  // demands, so neither may be put behind a condition.
  return (
    <MainFrameContext value={access}>
      <WorkbenchContext value={workbench}>
        <ProjectFileStateContext value={useProjectFileState(frame, variant)}>
          <PreviewsStateContext value={usePreviewsState(frame)}>
            <ResourceManagementProvider frame={frame} variant={variant}>
              <EventsFunctionExtractorContext value={EventsFunctionExtractorDialog}>
                {children}
              </EventsFunctionExtractorContext>
            </ResourceManagementProvider>
          </PreviewsStateContext>
        </ProjectFileStateContext>
      </WorkbenchContext>
    </MainFrameContext>
  );
}

function useProjectFileState({ store }: Frame, variant: MainFrameProps): ProjectFileState {
  const fileMetadata = useStoreValue(store, (state) => state.currentFileMetadata);
  // Reduced to a boolean, so it changes only when saving becomes possible or impossible. It is
  // false without a project and while one is being saved.
  const canSave = useStoreValue(store, (state) => !!state.currentProject && !state.isSavingProject);
  const { storageProviders } = variant;
  // Read anew on each render. The result is a dependency below, so another provider leads to a new
  // context value.
  const storageProvider = variant.getStorageProvider();
  // One provider that isn't hidden is enough for canOpen. An empty list gives false.
  return useMemo(
    () => ({
      fileMetadata,
      storageProvider,
      storageProviders,
      canOpen: storageProviders.some(({ hiddenInOpenDialog }) => !hiddenInOpenDialog),
      canSave,
    }),
    [fileMetadata, storageProvider, storageProviders, canSave],
  );
}

function usePreviewsState(frame: Frame): PreviewsState {
  const { store } = frame;
  const gameEditorMode = useStoreValue(store, (state) => state.gameEditorMode);
  // Null while there is no launcher, and also if the launcher has no debugger server.
  const previewDebuggerServer = useStoreValue(
    store,
    ({ previewLauncher }) => previewLauncher?.getPreviewDebuggerServer() ?? null,
  );
  const showRestartInGameEditorAfterErrorButton = useStoreValue(
    store,
    (state) => state.showRestartInGameEditorAfterErrorButton,
  );
  const hotReloadPreviewButtonProps = useHotReloadPreviewButtonProps(frame);
  // This only helps because the button props are memoized themselves. A new object there would
  // replace the context value on every render.
  return useMemo(
    () => ({
      gameEditorMode,
      previewDebuggerServer,
      hotReloadPreviewButtonProps,
      showRestartInGameEditorAfterErrorButton,
    }),
    [
      gameEditorMode,
      previewDebuggerServer,
      hotReloadPreviewButtonProps,
      showRestartInGameEditorAfterErrorButton,
    ],
  );
}

/**
 * Supplies the state and the actions of the preview button. Comparing the count with zero inside
 * the selector keeps the props stable: going from one preview to two changes nothing, while going
 * from none to one creates new props.
 */
function useHotReloadPreviewButtonProps(frame: Frame): HotReloadPreviewButtonProps {
  const hasPreviewsRunning = useStoreValue(
    frame.store,
    ({ previewReports }) => getNonEditionPreviewsCount(previewReports) > 0,
  );
  return useMemo(
    () => ({
      hasPreviewsRunning,
      // The promise is dropped, so callers can't wait for the launch to finish.
      launchHotReloadPreview: () => void launchPreviewWithOptions(frame, { hotReload: true }),
      launchProjectWithLoadingScreenPreview: () =>
        void launchPreviewWithOptions(frame, { fullLoadingScreen: true }),
    }),
    [frame, hasPreviewsRunning],
  );
}
