import { cloudStorageProviderName } from '@editor/storage/storageProviderNames';
import { msg } from '@foundation/i18n';
import type { Frame } from '../state/Frame';
import { saveProject, waitForSave } from './saveProject';

/** For a project that has got a new name: the cloud lists it by the name that it was last saved with. */
export async function reportProjectName(frame: Frame, name: string): Promise<void> {
  const { store, getServices } = frame;
  const { currentProject } = store.getState();
  // A running save may have the old name, and would keep another one from starting.
  await waitForSave(frame);
  const { currentFileMetadata } = store.getState();
  if (!currentFileMetadata || store.getState().currentProject !== currentProject) return;
  store.update({ currentFileMetadata: { ...currentFileMetadata, name } });
  const { internalName } = getServices().variant.getStorageProvider();
  if (internalName === cloudStorageProviderName) await saveProject(frame);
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
