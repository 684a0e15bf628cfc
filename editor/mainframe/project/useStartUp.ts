import { storagePreferences } from '@editor/storage/preferences';
import { t } from '@foundation/i18n';
import { useEffect, useRef } from 'react';
import type { Frame } from '../state/Frame';
import { framePreferences } from '../state/preferences';
import { openFromFileMetadataWithStorageProvider, openWithStorageProvider } from './openProject';
import { openTemplate } from './openTemplate';
import { trustEarlierProjects } from './trustedProjects';

/** Declares the built-in extensions. Never rejects: a failure is shown to the user. */
async function loadJsExtensions({ store, getServices }: Frame): Promise<void> {
  const { extensionsLoader } = getServices().variant;
  try {
    if (!extensionsLoader) {
      console.info('No extensions loader specified, skipping extensions loading.');
      throw new Error('No extension loader specified.');
    }
    const { results, expectedNumberOfJSExtensionModulesLoaded } = await extensionsLoader.loadAllExtensions(
      (text) => t(text),
    );
    const loaded = results.filter(({ result }) => !result.error);
    console.info(`Loaded ${loaded.length}/${expectedNumberOfJSExtensionModulesLoaded} JS extensions.`);
    store.update({ extensionModules: { results } });
  } catch (error) {
    console.error('Unable to load the extensions of the editor:', error);
    store.update({ extensionModules: { results: [], genericError: error as Error } });
  }
}

/** Opens the project from the startup arguments, else the last one. */
async function openFirstProject(frame: Frame): Promise<void> {
  const { variant, preferences } = frame.getServices();
  const { initialFileMetadataToOpen, initialExampleSlugToOpen, startsEmpty } = variant;
  if (initialFileMetadataToOpen) {
    await openWithStorageProvider(frame, variant.getStorageProvider(), initialFileMetadataToOpen);
    return;
  }
  if (initialExampleSlugToOpen) return openTemplate(frame, initialExampleSlugToOpen);
  if (startsEmpty) return;
  const [mostRecent] = preferences.get(storagePreferences.recentProjectFiles);
  if (
    !mostRecent ||
    !preferences.get(framePreferences.autoOpenMostRecentProject) ||
    !preferences.get(framePreferences.hasProjectOpened)
  )
    return;
  // If its disk doesn't answer, or it was moved, the next start must not try that again.
  preferences.set(framePreferences.hasProjectOpened, false);
  await openFromFileMetadataWithStorageProvider(frame, mostRecent);
}

export function useStartUp(frame: Frame): void {
  const hasStarted = useRef(false);
  useEffect(() => {
    // StrictMode mounts everything twice in development.
    if (hasStarted.current) return;
    hasStarted.current = true;
    trustEarlierProjects(frame.getServices().preferences);
    loadJsExtensions(frame)
      .then(() => openFirstProject(frame))
      .catch((error) => console.error('Unable to open the first project:', error))
      .finally(() => frame.store.update({ hasStartedUp: true }));
  }, [frame]);
}

/** Resolves when the built-in extensions are loaded and the first project, if any, was opened or failed to open. */
export const whenStartedUp = ({ store }: Frame): Promise<void> =>
  store.waitFor((state) => state.hasStartedUp);
