/**
 * The main frame with projects that live in memory, and previews that don't play: `?project=Lighthouse` opens one,
 * `&items=10000` gives it so many more external events, `&theme=Nord` chooses the theme. Development and tests load
 * this page; it is no part of the editor.
 */
import { createCoreLibrary } from '@core/initialize';
import { buildRichProject } from '@core/testing/richProject';
import { Authentication } from '@editor/account/Authentication';
import type { PreviewLauncher } from '@editor/preview/PreviewLauncher';
import { serializeToJSObject } from '@editor/project/serialization/serialization';
import { StorageProvidersHost } from '@editor/storage/StorageProvidersHost';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { type Ref, StrictMode, useImperativeHandle } from 'react';
import { createRoot } from 'react-dom/client';
import { AppProviders } from '../AppProviders';
import { MainFrame } from '../MainFrame';
import { makeMemoryStorageProvider } from './MemoryStorageProvider';

// Code that reads the library through the global `vn` finds it only from here on, so this stays
// ahead of building the project.
globalThis.vn = createCoreLibrary();
const project = buildRichProject();
const query = new URLSearchParams(window.location.search);
// Replaces the whole stored entry, not just the theme in it, and does so before the first render.
// Without the parameter, the entry of an earlier visit stays in force.
if (query.has('theme'))
  localStorage.setItem('vn-preferences', JSON.stringify({ themeName: query.get('theme') }));
/**
 * A missing parameter counts as 0. Text that is no number becomes NaN, and since no comparison
 * with NaN holds, the loop then adds nothing.
 */
const itemCount = Number(query.get('items') ?? 0);
// With `items=3`, this appends "Events 1" to "Events 3", each at the current count and so at the
// end of the list.
for (let number = 1; number <= itemCount; number++)
  project.insertNewExternalEvents(`Events ${number}`, project.getExternalEventsCount());
/**
 * Serializing has to come after the loop, or the added events would be missing from what is
 * opened. The key is the identifier under which `onOpen` looks the project up.
 */
const storageProvider = makeMemoryStorageProvider(
  new Map([['Lighthouse', serializeToJSObject(project) as object]]),
);

function SilentPreviewLauncher({ ref }: { ref: Ref<PreviewLauncher> }) {
  // Without a dependency list the handle is made anew with each render, which loses nothing
  // because it holds no state.
  useImperativeHandle(ref, () => ({
    launchPreview: async (options) => {
      console.info('Preview of', options.sceneName);
      return true;
    },
    // This keeps the network entry in the menu of `PreviewButtons` disabled.
    canDoNetworkPreview: () => false,
    getPreviewDebuggerServer: () => null,
  }));
  return null;
}

createRoot(document.getElementById('root')!).render(
  <StrictMode>
    <AppProviders
      authentication={new Authentication()}
      makeEventsFunctionCodeWriter={() => ({
        getIncludeFileFor: (name) => `${name}.js`,
        // The writers resolve without writing, so the names from `getIncludeFileFor` refer to
        // files that these writers never create.
        writeFunctionCode: async () => {},
        writeBehaviorCode: async () => {},
        writeObjectCode: async () => {},
      })}
      eventsFunctionsExtensionWriter={null}
      eventsFunctionsExtensionOpener={null}
    >
      {({ i18n }) => (
        <StorageProvidersHost
          storageProviders={[storageProvider]}
          defaultStorageProvider={storageProvider}
          appArguments={EditorWindow.getArguments()}
        >
          {(storage) => (
            <MainFrame
              {...storage}
              i18n={i18n}
              renderPreviewLauncher={(_props, ref) => <SilentPreviewLauncher ref={ref} />}
              renderShareDialog={() => null}
              resourceMover={{ moveAllProjectResources: async () => ({ erroredResources: [] }) }}
              resourceFetcher={{ fetchAllProjectResources: async () => ({ erroredResources: [] }) }}
              resourceSources={[]}
              resourceExternalEditors={[]}
              extensionsLoader={{
                // No results and an expected number of 0 agree with each other.
                loadAllExtensions: async () => ({
                  results: [],
                  expectedNumberOfJSExtensionModulesLoaded: 0,
                }),
              }}
              initialExampleSlugToOpen={null}
            />
          )}
        </StorageProvidersHost>
      )}
    </AppProviders>
  </StrictMode>,
);
