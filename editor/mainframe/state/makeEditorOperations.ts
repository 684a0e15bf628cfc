/*
 * Builds the one object through which editors act on the main frame: they open tabs and dialogs,
 * save or close the project and tell the in-game editor what to load again. The object holds no
 * project of its own. Operations that need the project or a service look it up at the moment of
 * the call, so the object stays valid while projects are opened and closed. After an edit, an
 * operation describes what the running game lacks as flags and reasons, and one shared helper
 * sends that request on.
 */
import { getGameplayTestProjectItemName } from '@editor/preview/gameplayTests';
import type { HotReloadRequest } from '@editor/preview/HotReloadRequest';
import { makeObjectTypeWithVariant } from '@editor/project/objects/objectTypeWithVariant';
import type { GameplayTestScope } from '@editor/project/projectItemChanges';
import { renameResourcesInProject } from '@editor/resources/renameResourcesInProject';
import type { EditorOperations } from '@editor/workbench/EditorContainerProps';
import { setPreviewedLayout } from '../previews/PreviewState';
import { askToCloseProject, closeProject } from '../project/closeProject';
import { chooseProject, openFromFileMetadataWithStorageProvider } from '../project/openProject';
import { saveProject } from '../project/saveProject';
import { markProjectChanged, notifyInGameEditor } from '../projectItems/afterChange';
import {
  makeGameplayTestItemOperations,
  makeProjectItemOperations,
} from '../projectItems/makeProjectItemOperations';
import { closeItemTabs } from '../tabs/closeEditorTabs';
import {
  openEventsFunctionsExtension,
  openExtensionPart,
  openInstructionOrExpression,
  openLayout,
  openTab,
} from '../tabs/openProjectItems';
import type { Frame } from './Frame';
import { makeChangeNotifications } from './relayChanges';

/** Everything that editors can ask of the main frame. Made once for each window, so that it never makes them render. */
export function makeEditorOperations(frame: Frame): EditorOperations {
  // Only the getter is kept. Services read here would stay those of the first call, because this
  // function doesn't run again.
  const { store, getServices } = frame;
  // Extension, object and variant are packed into one name, which identifies the tab's item. The
  // three operations that open custom objects all end here.
  const openVariant = (extensionName: string, objectName: string, variantName = '') =>
    openTab(frame, {
      kind: 'custom object',
      projectItemName: makeObjectTypeWithVariant({ extensionName, objectName, variantName }),
    });
  const openGameplayTest = (scope: GameplayTestScope, testName: string) =>
    openTab(frame, {
      kind: 'gameplay-test',
      projectItemName: getGameplayTestProjectItemName(scope, testName),
    });
  // The request is partial: callers name only the flags they need, and notifyInGameEditor deals
  // with the rest.
  const reload = (request: Partial<HotReloadRequest>) => notifyInGameEditor(frame, request);
  // For items that an editor has already put into the project by itself. Without a project there
  // is nothing to mark, so the call does nothing.
  const onItemAdded = () => {
    const { currentProject } = store.getState();
    if (currentProject) markProjectChanged(frame, currentProject);
  };

  // Members listed below the two spreads would replace spread members of the same name, so a new
  // name here must not collide with theirs by accident.
  return {
    ...makeChangeNotifications(frame),
    ...makeProjectItemOperations(frame),

    // The promise is dropped, so callers can't wait for the project to open, whereas onSave hands
    // back what saveProject returns.
    onChooseProject: () => void chooseProject(frame),
    onOpenRecentFile: (file) => void openFromFileMetadataWithStorageProvider(frame, file),
    onOpenNewProjectSetupDialog: () => store.update({ openedDialog: { name: 'new project' } }),
    onSelectExampleShortHeader: (example) => store.update({ openedDialog: { name: 'new project', example } }),
    onSave: () => saveProject(frame),
    askToCloseProject: () => askToCloseProject(frame),
    closeProject: () => closeProject(frame),

    onOpenProjectManager: () => store.update({ isProjectManagerOpen: true }),
    onOpenPreferences: () => store.update({ openedDialog: { name: 'preferences' } }),
    onOpenAbout: () => store.update({ openedDialog: { name: 'about' } }),
    onOpenAskAi: () => openTab(frame, { kind: 'ask-ai', paneIdentifier: 'right' }),
    // The updater form computes the remaining tabs from the state at the time of the update, not
    // from a list read earlier.
    onCloseAskAi: () =>
      store.update(({ editorTabs }) => ({ editorTabs: closeItemTabs(editorTabs, ['ask-ai'], '') })),

    onOpenLayout: (name, options) => openLayout(frame, name, options),
    // Opens the events alone: the scene editor is left out, and the focus goes to the events tab.
    onOpenEvents: (sceneName) =>
      openLayout(frame, sceneName, {
        openEventsEditor: true,
        openSceneEditor: false,
        focusWhenOpened: 'events',
      }),
    onOpenExternalLayout: (projectItemName) => openTab(frame, { kind: 'external layout', projectItemName }),
    onOpenExternalEvents: (projectItemName) => openTab(frame, { kind: 'external events', projectItemName }),
    onOpenEventsFunctionsExtension: (name, functionName, behaviorName, objectName) =>
      openEventsFunctionsExtension(frame, name, { functionName, behaviorName, objectName }),
    // This caller holds library objects, so they are reduced to their names, the form in which the
    // two operations below get them already.
    onOpenCustomObjectEditor: (extension, eventsBasedObject, variantName) =>
      openVariant(extension.getName(), eventsBasedObject.getName(), variantName),
    onOpenEventBasedObjectEditor: openVariant,
    onOpenEventBasedObjectVariantEditor: openVariant,
    openInstructionOrExpression: (type) => openInstructionOrExpression(frame, type),
    openObjectEvents: (extensionName, objectName) => openExtensionPart(frame, extensionName, { objectName }),
    openBehaviorEvents: (extensionName, behaviorName) =>
      openExtensionPart(frame, extensionName, { behaviorName }),
    gameplayTestsCallbacks: {
      ...makeGameplayTestItemOperations(frame),
      onOpenGameplayTest: openGameplayTest,
      onRunGameplayTest: openGameplayTest,
    },

    setGameEditorMode: (gameEditorMode) => store.update({ gameEditorMode }),
    setPreviewedLayout: (layout) => setPreviewedLayout(frame, layout),
    // The caller's reason is passed on as the only one, and the hard reload is asked for whatever
    // has changed.
    onRestartInGameEditor: (reason) => reload({ shouldHardReload: true, reasons: [reason] }),
    triggerHotReloadInGameEditorIfNeeded: () => reload({}),

    onEffectAdded: () =>
      reload({ shouldReloadProjectData: true, shouldReloadLibraries: true, reasons: ['added-effect'] }),
    onLayerRenamedOrRemoved: () =>
      reload({ shouldReloadProjectData: true, reasons: ['renamed-or-removed-layer'] }),
    // The data of the project is always sent again. Libraries join only if isNewObjectTypeUsed is
    // true, so another object of a type already in use costs no reload of libraries.
    onObjectListsModified: ({ isNewObjectTypeUsed }) =>
      reload({
        shouldReloadProjectData: true,
        shouldReloadLibraries: isNewObjectTypeUsed,
        reasons: ['modified-object-lists'],
      }),
    onExternalLayoutAssociationChanged: () =>
      reload({ shouldReloadProjectData: true, reasons: ['changed-external-layout-association'] }),
    // Apart from the explicit restart, this is the only request here that insists on a hard
    // reload.
    onEventBasedObjectTypeChanged: () =>
      reload({
        shouldReloadProjectData: true,
        shouldReloadLibraries: true,
        shouldHardReload: true,
        reasons: ['changed-custom-object-type'],
      }),
    // The editor has made the external layout by the time it calls this. What is left is to mark
    // the project as changed and to show the new item.
    onExtractAsExternalLayout(name) {
      onItemAdded();
      openTab(frame, { kind: 'external layout', projectItemName: name });
    },
    onExtractAsEventBasedObject(extensionName, objectName) {
      onItemAdded();
      openVariant(extensionName, objectName);
    },
    onDeleteResource: (_resource, done) => done(true),
    // The new name is applied through a map from old to new names: renaming "hero.png" to
    // "player.png" passes { "hero.png": "player.png" }. The callback gets true even if no project
    // is open, so the caller isn't left waiting.
    onRenameResource(resource, newName, done) {
      const { currentProject } = store.getState();
      if (currentProject) renameResourcesInProject(currentProject, { [resource.getName()]: newName });
      done(true);
    },

    async onLoadEventsFunctionsExtensions({ shouldHotReloadEditor }) {
      const { currentProject } = store.getState();
      // The editors of a project that was closed ask, too, as they go.
      if (!currentProject) return;
      // The reload below must wait for this, or the in-game editor would be told to fetch
      // libraries before the extensions are loaded. If loading fails, no reload is sent and the
      // caller gets the rejection.
      await getServices().extensions.loadProjectEventsFunctionsExtensions(currentProject);
      if (shouldHotReloadEditor)
        reload({
          shouldReloadProjectData: true,
          shouldReloadLibraries: true,
          reasons: ['reloaded-extensions'],
        });
    },
    // Refreshes the metadata of one extension and, unlike the operation above, sends no request to
    // the in-game editor.
    onReloadEventsFunctionsExtensionMetadata(extension) {
      const { currentProject } = store.getState();
      if (currentProject)
        getServices().extensions.reloadProjectEventsFunctionsExtensionMetadata(currentProject, extension);
    },
  };
}
