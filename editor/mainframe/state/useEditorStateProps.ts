/*
 * Gathers what editors need to know about the main frame into one memoized record. Values come
 * from the store through narrow selectors, from a context and from the props of the frame; two
 * helper hooks add the records for previews and for resources, memoized as well. A nested record
 * that was new on each render would make the outer one new, too, and with it the props of the
 * editors. Callbacks read the store when they run, so they needn't be made again when the project
 * changes.
 */
import { UnsavedChangesContext } from '@editor/project/UnsavedChangesContext';
import type { ResourceManagementProps } from '@editor/resources/ResourceManagementProps';
import { useNewResourceDialog } from '@editor/resources/useNewResourceDialog';
import type { EditorStateProps, HotReloadPreviewButtonProps } from '@editor/workbench/EditorContainerProps';
import { useContext, useMemo } from 'react';
import { getAllEditorTabs } from '../EditorTabsState';
import type { MainFrameProps } from '../MainFrameProps';
import { launchPreviewWithOptions } from '../previews/launchPreview';
import { getNonEditionPreviewsCount } from '../previews/previewReports';
import type { Frame } from './Frame';
import { useMainFrame, useMainFrameState } from './MainFrameContext';

/** What the main frame tells every editor. The record only changes with what it holds. */
export function useEditorStateProps(variant: MainFrameProps): EditorStateProps {
  const { frame } = useMainFrame();
  const project = useMainFrameState((state) => state.currentProject);
  const fileMetadata = useMainFrameState((state) => state.currentFileMetadata);
  // Selecting the boolean hides unrelated changes: it turns false when a save starts and true
  // again when the save ends with a project open.
  const canSave = useMainFrameState(
    ({ currentProject, isSavingProject }) => !!currentProject && !isSavingProject,
  );
  const gameEditorMode = useMainFrameState((state) => state.gameEditorMode);
  const previewDebuggerServer = useMainFrameState(
    ({ previewLauncher }) => previewLauncher?.getPreviewDebuggerServer() ?? null,
  );
  const showRestartInGameEditorAfterErrorButton = useMainFrameState(
    (state) => state.showRestartInGameEditorAfterErrorButton,
  );
  const unsavedChanges = useContext(UnsavedChangesContext);
  const hotReloadPreviewButtonProps = useHotReloadPreviewButtonProps(frame);
  const resourceManagementProps = useResourceManagementProps(frame, variant);
  const { storageProviders } = variant;
  // Asked on each render. The result is a dependency of the record below, so a provider has to be
  // the same object from one call to the next.
  const storageProvider = variant.getStorageProvider();

  // A value added to the record must be added to the dependencies as well, or editors would keep
  // the old one. The flag canOpen needs no entry, being derived from storageProviders.
  return useMemo(
    () => ({
      project,
      fileMetadata,
      storageProvider,
      storageProviders,
      canOpen: storageProviders.some(({ hiddenInOpenDialog }) => !hiddenInOpenDialog),
      canSave,
      unsavedChanges,
      gameEditorMode,
      previewDebuggerServer,
      hotReloadPreviewButtonProps,
      showRestartInGameEditorAfterErrorButton,
      resourceManagementProps,
    }),
    [
      project,
      fileMetadata,
      storageProvider,
      storageProviders,
      canSave,
      unsavedChanges,
      gameEditorMode,
      previewDebuggerServer,
      hotReloadPreviewButtonProps,
      showRestartInGameEditorAfterErrorButton,
      resourceManagementProps,
    ],
  );
}

function useHotReloadPreviewButtonProps(frame: Frame): HotReloadPreviewButtonProps {
  // The comparison is part of the selector, so a second preview, which takes the count from 1 to
  // 2, leaves the value and the record as they are.
  const hasPreviewsRunning = useMainFrameState(
    ({ previewReports }) => getNonEditionPreviewsCount(previewReports) > 0,
  );
  return useMemo(
    () => ({
      hasPreviewsRunning,
      // Turns off both the reload of libraries and the generation of events code, so a change to
      // events needs the next launcher, which leaves these two options out.
      launchProjectDataOnlyPreview: () =>
        void launchPreviewWithOptions(frame, {
          hotReload: true,
          shouldReloadLibraries: false,
          shouldGenerateScenesEventsCode: false,
        }),
      launchProjectCodeAndDataPreview: () => void launchPreviewWithOptions(frame, { hotReload: true }),
      launchProjectWithLoadingScreenPreview: () =>
        void launchPreviewWithOptions(frame, { fullLoadingScreen: true }),
    }),
    [frame, hasPreviewsRunning],
  );
}

function useResourceManagementProps(
  frame: Frame,
  { getStorageProvider, resourceSources, resourceExternalEditors }: MainFrameProps,
): ResourceManagementProps {
  const { onChooseResource } = useNewResourceDialog();
  return useMemo(
    () => ({
      getStorageProvider,
      resourceSources,
      resourceExternalEditors,
      onChooseResource,
      // Works on the project that is open at the time of the call. Without a project or its file
      // metadata there is nothing to fetch for, and the promise resolves at once.
      async onFetchNewlyAddedResources() {
        const { currentProject: project, currentFileMetadata: fileMetadata } = frame.store.getState();
        const { variant, authenticatedUser, ensureResourcesAreFetched } = frame.getServices();
        if (!project || !fileMetadata) return;
        await ensureResourcesAreFetched({
          project,
          fileMetadata,
          authenticatedUser,
          storageProvider: variant.getStorageProvider(),
          storageProviderOperations: variant.getStorageProviderOperations(),
        });
      },
      onNewResourcesAdded() {
        // Asks mounted editors to draw themselves again; those without forceUpdateEditor are
        // skipped.
        for (const { editorRef } of getAllEditorTabs(frame.store.getState().editorTabs))
          editorRef.current?.forceUpdateEditor?.();
      },
    }),
    [frame, getStorageProvider, resourceSources, resourceExternalEditors, onChooseResource],
  );
}
