import { notifyResourceExternallyChanged } from '@editor/resources/resourcesWatcher';
import { localFileStorageProviderName } from '@editor/storage/storageProviderNames';
import { PreferencesContext } from '@foundation/preferences/PreferencesContext';
import { useStoreValue } from '@foundation/Store';
import { useContext, useEffect } from 'react';
import type { Frame } from '../state/Frame';

/** Subscribes to the storage provider for external changes to the project's resources. */
export function useResourcesWatcher({ store, getServices }: Frame): void {
  const fileIdentifier = useStoreValue(
    store,
    ({ currentFileMetadata }) => currentFileMetadata?.fileIdentifier,
  );
  const isProjectSplitInMultipleFiles = useStoreValue(
    store,
    ({ currentProject }) => !!currentProject?.isFolderProject(),
  );
  const { watchProjectFolderFilesForLocalProjects } = useContext(PreferencesContext).values;

  useEffect(() => {
    if (!fileIdentifier) return;
    const { internalName, setupResourcesWatcher } = getServices().variant.getStorageProvider();
    if (internalName === localFileStorageProviderName && !watchProjectFolderFilesForLocalProjects) return;
    return setupResourcesWatcher?.({
      fileIdentifier,
      callback: notifyResourceExternallyChanged,
      options: { isProjectSplitInMultipleFiles },
    });
  }, [fileIdentifier, isProjectSplitInMultipleFiles, watchProjectFolderFilesForLocalProjects, getServices]);
}
