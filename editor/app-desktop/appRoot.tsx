/*
 * Builds the element of the whole desktop editor, from the outside in: the providers, the host of
 * the storage providers, then the main frame, where the outer two hand down what they have through
 * render functions. Launch arguments, the development flag and the configured services are read
 * once, before the element is made, and decide on the storage, the extensions and what is open at
 * the start. The main frame gets the desktop's own parts as props, many of them as render
 * functions. Mounting the element is left to the caller.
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
import { DesktopMainMenu } from './DesktopMainMenu';
import { makeLocalExtensionsLoader } from './extensionModules/makeLocalExtensionsLoader';
import { LocalFolderPickerField } from './LocalFolderPickerField';
import { LocalVNRTDevelopmentWatcher } from './LocalVNRTDevelopmentWatcher';
import { makeLocalEventsFunctionCodeWriter } from './makeLocalEventsFunctionCodeWriter';
import { LocalPreviewLauncher } from './previews/LocalPreviewLauncher';
import { LocalFileStorageProvider } from './projectFiles/LocalFileStorageProvider';
import {
  LocalEventsFunctionsExtensionOpener,
  LocalEventsFunctionsExtensionWriter,
} from './projectFiles/localExtensionFiles';
import { localResourceExternalEditors } from './resources/localResourceExternalEditors';
import { localResourceSources } from './resources/localResourceSources';
import { LocalResourceFetcher, LocalResourceMover } from './resources/resourceTransfers';

/**
 * Imported dynamically, apart from the static imports above. The loader is given the component
 * itself, so the named export is picked from the module.
 */
const DesktopShareDialog = loadLater(async () => (await import('./DesktopShareDialog')).DesktopShareDialog);

/** The editor with what only the desktop has: files, preview windows, the application's menu. */
export function create(authentication: Authentication): ReactElement {
  // This and the next call act on the window and not on the element, so they take effect when
  // `create` is called, even before anything is rendered.
  EditorWindow.setUpContextMenu();
  keepKeyboardInDialogs();
  const appArguments = EditorWindow.getArguments();
  const isDev = EditorWindow.isDev();
  // The cloud is offered only if the project service is configured; otherwise the list holds just
  // local files and URLs. Local files are the default below in either case.
  const storageProviders = [
    LocalFileStorageProvider,
    UrlStorageProvider,
    ...(hasService('project') ? [CloudStorageProvider] : []),
  ];
  // Made outside the render functions, so that renders share one loader. `vn` is a global and not
  // an import: it has to exist before `create` is called. Examples are filtered except in
  // development, and the configured extensions are left out when there is no play service.
  const extensionsLoader = makeLocalExtensionsLoader({
    vn,
    objectsEditorService: ObjectsEditorService,
    objectsRenderingService: ObjectsRenderingService,
    filterExamples: !isDev,
    excludedExtensionNames: hasService('play') ? [] : ProductConfig.excludedExtensionNames,
  });

  // Some props below depend on how the editor was launched. A missing 'create-from-example' turns
  // into '' and then into null, while a name is passed on as it is. 'start-empty' has to be
  // exactly `true`, but any non-empty 'run-command' starts the editor empty too. The runtime
  // watcher is null outside development, so it isn't rendered there whatever its preference says.
  // In the folder picker, the props after the spread win, and its dialog starts at the current
  // value.
  return (
    <AppProviders
      authentication={authentication}
      makeEventsFunctionCodeWriter={makeLocalEventsFunctionCodeWriter}
      eventsFunctionsExtensionWriter={LocalEventsFunctionsExtensionWriter}
      eventsFunctionsExtensionOpener={LocalEventsFunctionsExtensionOpener}
    >
      {({ i18n }) => (
        <StorageProvidersHost
          appArguments={appArguments}
          storageProviders={storageProviders}
          defaultStorageProvider={LocalFileStorageProvider}
        >
          {(storage) => (
            <MainFrame
              {...storage}
              i18n={i18n}
              renderMainMenu={(props, runEvent, extraCallbacks) => (
                <DesktopMainMenu props={props} runEvent={runEvent} extraCallbacks={extraCallbacks} />
              )}
              renderPreviewLauncher={(props, ref) => <LocalPreviewLauncher {...props} ref={ref} />}
              renderShareDialog={(props) => <DesktopShareDialog {...props} />}
              renderProjectsFolderPicker={(props) => (
                <LocalFolderPickerField
                  {...props}
                  type="default-workspace"
                  defaultPath={props.value}
                  fullWidth
                />
              )}
              onExportHtml5External={async (options) =>
                (await import('@editor/export/local/exportHtml5ToFolder')).exportHtml5ToFolder(options)
              }
              renderVNRTDevelopmentWatcher={
                isDev ? (props) => <LocalVNRTDevelopmentWatcher {...props} /> : null
              }
              resourceMover={LocalResourceMover}
              resourceFetcher={LocalResourceFetcher}
              resourceSources={localResourceSources}
              resourceExternalEditors={localResourceExternalEditors}
              extensionsLoader={extensionsLoader}
              initialExampleSlugToOpen={String(appArguments['create-from-example'] ?? '') || null}
              // A command without a path must not change the project of the user.
              startsEmpty={appArguments['start-empty'] === true || !!appArguments['run-command']}
            />
          )}
        </StorageProvidersHost>
      )}
    </AppProviders>
  );
}
