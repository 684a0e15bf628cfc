import { cloudStorageProviderName } from '@editor/storage/storageProviderNames';
import { msg } from '@foundation/i18n';
import type { Frame } from '../state/Frame';

/** Notifies the storage provider of the project's new name. */
export async function reportProjectName({ store, getServices }: Frame, name: string): Promise<void> {
  const { currentProject, currentFileMetadata } = store.getState();
  if (!currentProject || !currentFileMetadata) return;
  const { variant, unsavedChanges } = getServices();
  const { onChangeProjectProperty } = variant.getStorageProviderOperations();
  const changes = await onChangeProjectProperty?.(currentProject, currentFileMetadata, { name });
  if (changes) unsavedChanges.sealUnsavedChanges();
  if (store.getState().currentProject === currentProject)
    store.update({ currentFileMetadata: { ...currentFileMetadata, ...changes, name } });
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
