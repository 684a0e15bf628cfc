/*
 * Assembles the browser edition of the editor and returns its React tree. Set-up that works
 * outside React runs first: the context menu, the keyboard handling of dialogs, and reading the
 * arguments. The storage providers and the extensions loader are then built once per call, outside
 * the render callbacks, so a new render gets the same objects. Inside the tree, the providers hand
 * `i18n` down, the storage host hands down its storage props, and the main frame receives both
 * with the browser's ways to preview, share and fetch resources.
 */
import type { Authentication } from '@editor/account/Authentication';
import { AppProviders } from '@editor/mainframe/AppProviders';
import { MainFrame } from '@editor/mainframe/MainFrame';
import { ObjectsEditorService } from '@editor/objects/editors/ObjectsEditorService';
import { ObjectsRenderingService } from '@editor/rendering/ObjectsRenderingService';
import { CloudStorageProvider } from '@editor/storage/cloud/CloudStorageProvider';
import { StorageProvidersHost } from '@editor/storage/StorageProvidersHost';
import { UrlStorageProvider } from '@editor/storage/UrlStorageProvider';
import { loadLater } from '@foundation/loadLater';
import { ProductConfig } from '@foundation/ProductConfig';
import { hasService } from '@foundation/services/serviceUrls';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { keepKeyboardInDialogs } from '@ui/dialogs/keepKeyboardInDialogs';
import type { ReactElement } from 'react';
import { makeBrowserExtensionsLoader } from './makeBrowserExtensionsLoader';
import { BrowserSWPreviewLauncher } from './previews/BrowserSWPreviewLauncher';
import { makeBrowserSWEventsFunctionCodeWriter } from './previews/makeBrowserSWEventsFunctionCodeWriter';
import { browserResourceExternalEditors } from './resources/browserResourceExternalEditors';
import { browserResourceSources } from './resources/browserResourceSources';
import { BrowserResourceFetcher, BrowserResourceMover } from './resources/resourceTransfers';
import { BrowserIndexedDBStorageProvider } from './storage/BrowserIndexedDBStorageProvider';
import {
  BrowserEventsFunctionsExtensionOpener,
  BrowserEventsFunctionsExtensionWriter,
} from './storage/browserExtensionFiles';
import { DownloadFileStorageProvider } from './storage/DownloadFileStorageProvider';
import { LostProjects } from './storage/LostProjects';

/**
 * The dynamic import leaves the dialog's code out of the modules that must load before the editor
 * can start.
 */
const WebShareDialog = loadLater(async () => (await import('./WebShareDialog')).WebShareDialog);

/** The editor in a browser: projects in IndexedDB, previews from a service worker, exports as downloads. */
export function create(authentication: Authentication): ReactElement {
  EditorWindow.setUpContextMenu();
  keepKeyboardInDialogs();
  // Read once: the storage host gets these arguments, and the main frame gets the example slug
  // from them. A missing or empty `create-from-example` ends as null, because `String(undefined ??
  // '')` is an empty string and `|| null` replaces that.
  const appArguments = EditorWindow.getArguments();
  // Cloud storage is offered only where the project service exists. The same check below decides
  // whether external resource editors are available, so keep the two in step.
  const storageProviders = [
    UrlStorageProvider,
    ...(hasService('project') ? [CloudStorageProvider] : []),
    BrowserIndexedDBStorageProvider,
    DownloadFileStorageProvider,
  ];
  // Examples are filtered out except in a development window. The configured exclusions apply only
  // without the play service; with it, the list is empty and excludes nothing.
  const extensionsLoader = makeBrowserExtensionsLoader({
    vn,
    objectsEditorService: ObjectsEditorService,
    objectsRenderingService: ObjectsRenderingService,
    filterExamples: !EditorWindow.isDev(),
    excludedExtensionNames: hasService('play') ? [] : ProductConfig.excludedExtensionNames,
  });

  return (
    <AppProviders
      authentication={authentication}
      makeEventsFunctionCodeWriter={makeBrowserSWEventsFunctionCodeWriter}
      eventsFunctionsExtensionWriter={BrowserEventsFunctionsExtensionWriter}
      eventsFunctionsExtensionOpener={BrowserEventsFunctionsExtensionOpener}
    >
      {({ i18n }) => (
        <StorageProvidersHost
          appArguments={appArguments}
          storageProviders={storageProviders}
          defaultStorageProvider={UrlStorageProvider}
        >
          {(storage) => (
            <>
              <LostProjects />
              <MainFrame
                {...storage}
                i18n={i18n}
                renderPreviewLauncher={(props, ref) => <BrowserSWPreviewLauncher {...props} ref={ref} />}
                renderShareDialog={(props) => <WebShareDialog {...props} />}
                resourceMover={BrowserResourceMover}
                resourceFetcher={BrowserResourceFetcher}
                resourceSources={browserResourceSources}
                resourceExternalEditors={hasService('project') ? browserResourceExternalEditors : []}
                extensionsLoader={extensionsLoader}
                initialExampleSlugToOpen={String(appArguments['create-from-example'] ?? '') || null}
              />
            </>
          )}
        </StorageProvidersHost>
      )}
    </AppProviders>
  );
}
