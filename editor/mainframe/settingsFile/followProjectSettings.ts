import { localFileStorageProviderName } from '@editor/storage/storageProviderNames';
import type { Frame } from '../state/Frame';
import { applyProjectSettings } from './applyProjectSettings';
import { readProjectSettings } from './readProjectSettings';

/**
 * Reads and applies the settings file whenever a local project is opened, reloaded or saved to another place, and gives
 * the user's own preferences back when it is closed. Returns a function that stops following.
 */
export function followProjectSettings({ store, getServices }: Frame): () => void {
  let followed: { project: unknown; file: string | undefined } = { project: null, file: undefined };

  const load = async (file: string) => {
    const request = followed;
    store.update({ projectSettings: null });
    const settings = await readProjectSettings(file);
    const commands = settings?.shortcuts ? (await import('../commands/allCommands')).allCommands : {};
    if (request !== followed) return;
    applyProjectSettings(settings ?? {}, commands, getServices().preferences);
    store.update({ projectSettings: settings ?? {} });
  };

  return store.subscribe(() => {
    const { currentProject: project, currentFileMetadata } = store.getState();
    const file = currentFileMetadata?.fileIdentifier;
    if (project === followed.project && file === followed.file) return;
    followed = { project, file };
    const isLocal = getServices().variant.getStorageProvider().internalName === localFileStorageProviderName;
    if (file && isLocal) return void load(file);
    getServices().preferences.setProjectOverrides(null);
    store.update({ projectSettings: {} });
  });
}

/** Resolves once the preferences hold what the open project overrides. */
export const ensureProjectSettingsApplied = ({ store }: Frame): Promise<void> =>
  store.waitFor(({ projectSettings }) => projectSettings !== null);
