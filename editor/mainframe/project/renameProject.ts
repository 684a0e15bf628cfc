import { cloudStorageProviderName } from '@editor/storage/storageProviderNames';
import { msg } from '@foundation/i18n';
import type { Frame } from '../state/Frame';
import { whileSaving } from './saveProject';

/** Notifies the storage provider of the project's new name. */
export async function reportProjectName(frame: Frame, name: string): Promise<void> {
  const { store, getServices } = frame;
  const { currentProject, currentFileMetadata } = store.getState();
  if (!currentProject || !currentFileMetadata) return;
  const { variant, unsavedChanges, dialogs } = getServices();
  const { onChangeProjectProperty } = variant.getStorageProviderOperations();
  const changesCount = unsavedChanges.getChangesCount();
  const changes =
    onChangeProjectProperty &&
    (await whileSaving(frame, currentProject, () =>
      onChangeProjectProperty(currentProject, currentFileMetadata, { name }, dialogs),
    ));
  if (store.getState().currentProject !== currentProject) return;
  if (changes && unsavedChanges.getChangesCount() === changesCount) unsavedChanges.sealUnsavedChanges();
  // A save that ran meanwhile has changed it.
  store.update(({ currentFileMetadata: latest }) => ({
    currentFileMetadata: latest && { ...latest, ...changes, name },
  }));
}

/** Whether new properties may be applied: a new name saves a project in the cloud. */
export async function confirmProjectProperties(
  { getServices }: Frame,
  { newName }: { newName?: string },
): Promise<boolean> {
  const { variant, dialogs } = getServices();
  if (!newName || variant.getStorageProvider().internalName !== cloudStorageProviderName) return true;
  return dialogs.showConfirmation({
    title: msg('Project name changed'),
    message: msg('Your project name has changed, this will also save the whole project, continue?'),
    confirmButtonLabel: msg('Save and continue'),
  });
}
