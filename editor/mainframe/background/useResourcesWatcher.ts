import { resourcePreferences } from '@editor/resources/preferences';
import { notifyResourceExternallyChanged } from '@editor/resources/resourcesWatcher';
import { localFileStorageProviderName } from '@editor/storage/storageProviderNames';
import { usePreference } from '@foundation/preferences/usePreference';
import { useStoreValue } from '@foundation/Store';
import { useEffect } from 'react';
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
  const isFolderWatched = usePreference(resourcePreferences.watchProjectFolderFilesForLocalProjects);

  useEffect(() => {
    if (!fileIdentifier) return;
    const { internalName, setupResourcesWatcher } = getServices().variant.getStorageProvider();
    if (internalName === localFileStorageProviderName && !isFolderWatched) return;
    return setupResourcesWatcher?.({
      fileIdentifier,
      callback: notifyResourceExternallyChanged,
      options: { isProjectSplitInMultipleFiles },
    });
  }, [fileIdentifier, isProjectSplitInMultipleFiles, isFolderWatched, getServices]);
}
