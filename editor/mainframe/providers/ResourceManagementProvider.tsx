/*
 * Offers the choice of resources to everything inside a window, and fetches files that were just
 * added to the project's storage. The provider combines the storage functions of the variant with
 * the frame's current project, and renders the dialog that onChooseResource opens. The fetch reads
 * the frame's store when it is called rather than values from a render, so it works with the
 * project and file that are current then.
 */
import { ResourceManagementContext } from '@editor/resources/ResourceManagementContext';
import type { ResourceManagementProps } from '@editor/resources/ResourceManagementProps';
import { editResources } from '@editor/resources/resourceEdits';
import { useNewResourceDialog } from '@editor/resources/sources/useNewResourceDialog';
import { useStoreValue } from '@foundation/Store';
import { type ReactNode, useMemo } from 'react';
import type { MainFrameProps } from '../MainFrameProps';
import { fetchProjectResources } from '../project/fetchProjectResources';
import { waitForSave } from '../project/saveProject';
import type { Frame } from '../state/Frame';

interface ResourceManagementProviderProps {
  frame: Frame;
  variant: MainFrameProps;
  children: ReactNode;
}

/**
 * Waits in a loop, since another save may have begun by the time one ends. Does nothing without an
 * open project or a file for it.
 */
export async function fetchNewlyAddedResources(frame: Frame): Promise<void> {
  // One to another place takes the project there.
  while (frame.store.getState().isSavingProject) await waitForSave(frame);
  // Read only after the wait, because a save can change where the project is stored.
  const { currentProject: project, currentFileMetadata: fileMetadata } = frame.store.getState();
  if (!project || !fileMetadata) return;
  const storageProvider = frame.getServices().variant.getStorageProvider();
  // The project can be closed during this download, which is why isAlive is checked before it is
  // edited.
  await fetchProjectResources(frame, project, { storageProvider, fileMetadata });
  // Their files are in other places now.
  if (project.isAlive) editResources(project);
}

/** Lets the editors and dialogs of a window choose resources, in a dialog of that window. */
export function ResourceManagementProvider({ frame, variant, children }: ResourceManagementProviderProps) {
  const {
    getStorageProvider,
    getStorageProviderResourceOperations,
    resourceSources,
    resourceExternalEditors,
  } = variant;
  const project = useStoreValue(frame.store, (state) => state.currentProject);
  const fileMetadata = useStoreValue(frame.store, (state) => state.currentFileMetadata);
  // May be undefined. The default is applied inside the memo below, since a new empty array here
  // in each render would defeat it.
  const customProperties = useStoreValue(
    frame.store,
    (state) => state.projectSettings?.resourceCustomProperties,
  );
  const { onChooseResource, renderNewResourceDialog } = useNewResourceDialog(project);

  const value = useMemo(
    (): ResourceManagementProps => ({
      getStorageProvider,
      getStorageProviderResourceOperations,
      resourceSources,
      resourceExternalEditors,
      resourceCustomPropertyConfigs: customProperties ?? [],
      onChooseResource,
      onFetchNewlyAddedResources: () => fetchNewlyAddedResources(frame),
    }),
    [
      frame,
      getStorageProvider,
      getStorageProviderResourceOperations,
      resourceSources,
      resourceExternalEditors,
      customProperties,
      onChooseResource,
    ],
  );

  // The dialog is rendered inside the context, so that it can read the same value as the children.
  return (
    <ResourceManagementContext value={value}>
      {children}
      {renderNewResourceDialog({ fileMetadata, getStorageProvider, resourceSources })}
    </ResourceManagementContext>
  );
}
