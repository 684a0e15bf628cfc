/*
 * Gives the editors their access to the main frame, as five groups of functions bound to one
 * frame. A call from an editor either updates the frame's store right here or goes on, with the
 * frame as first argument, to the function that does the work. Nothing is copied from the state
 * when the groups are made: the current project and file are looked up at each call, so the
 * functions stay valid when another project is opened. Functions that need a project do nothing
 * while none is open.
 */
import type { HotReloadRequest } from '@editor/preview/HotReloadRequest';
import { getGameplayTestReference } from '@editor/project/items/gameplayTests';
import { editItems, renameItem } from '@editor/project/items/itemEdits';
import { makeObjectTypeWithVariant } from '@editor/project/objects/objectTypeWithVariant';
import type { Extensions } from '@editor/workbench/useExtensions';
import type { Navigation } from '@editor/workbench/useNavigation';
import type { Previews } from '@editor/workbench/usePreviews';
import type { ProjectFiles } from '@editor/workbench/useProjectFiles';
import type { ProjectItems } from '@editor/workbench/useProjectItems';
import type { Workbench } from '@editor/workbench/Workbench';
import { clearGlobalSearchHighlights, navigateToEvent } from '../navigation/navigateToEvent';
import { openAndRunGameplayTest, openGameplayTest } from '../navigation/openGameplayTest';
import { openProfile } from '../navigation/openProfile';
import {
  openEventsFunctionsExtension,
  openExtensionPart,
  openInstructionOrExpression,
  openLayout,
  openTab,
} from '../navigation/openProjectItems';
import { askToCloseProject, closeProject, noteOpenWork } from '../project/closeProject';
import { chooseProject, openFromFileMetadataWithStorageProvider } from '../project/openProject';
import { saveProject } from '../project/saveProject';
import { isExtensionTrusted } from '../project/trustedProjects';
import { deleteProjectItems } from '../projectItems/deleteProjectItems';
import { createEventsFunction } from '../projectItems/extensionChanges';
import {
  createExtensionWithBehavior,
  onExtensionInstalled,
  onWillInstallExtension,
} from '../projectItems/installedExtensions';
import { notifyInGameEditor } from '../projectItems/notifyInGameEditor';
import type { Frame } from '../state/Frame';
import { openDialog } from '../state/openDialog';
import { setPreviewedLayout } from '../state/PreviewState';
import { closeItemTabs } from '../tabs/closeEditorTabs';

/**
 * Each call makes new functions, so a caller that relies on their identity, for example in the
 * dependencies of a hook, has to keep the result.
 */
export const makeWorkbench = (frame: Frame): Workbench => ({
  navigation: makeNavigation(frame),
  projectFiles: makeProjectFiles(frame),
  projectItems: makeProjectItems(frame),
  previews: makePreviews(frame),
  extensions: makeExtensions(frame),
});

/**
 * Opening by names, opening from an event-based object and extracting one all end here, so their
 * tabs are described in the same way: the extension, object and variant are joined into the single
 * `projectItemName`.
 */
const openVariant = (frame: Frame, extensionName: string, objectName: string, variantName = '') =>
  openTab(frame, {
    kind: 'custom object',
    projectItemName: makeObjectTypeWithVariant({ extensionName, objectName, variantName }),
  });

function makeNavigation(frame: Frame): Navigation {
  const { store } = frame;
  return {
    onOpenProjectManager: () => store.update({ isProjectManagerOpen: true }),
    onOpenPreferences: () => openDialog(frame, { name: 'preferences' }),
    onOpenAbout: () => openDialog(frame, { name: 'about' }),
    onOpenProfile: () => void openProfile(frame),
    onOpenSceneProperties: (scene, onOpenMoreSettings) =>
      openDialog(frame, { name: 'scene properties', scene, onOpenMoreSettings }),
    onOpenSceneVariables: (scene) => openDialog(frame, { name: 'scene variables', scene }),
    // The pane falls back to the right one only when it is left out or undefined. The options are
    // copied into a new object, and without options the tab gets no extra props at all.
    onOpenAskAi: (options, paneIdentifier = 'right') =>
      openTab(frame, {
        kind: 'ask-ai',
        paneIdentifier,
        extraEditorProps: options && { ...options },
      }),
    // Passes a function, so that the tab is removed from the tabs as they are at the update and no
    // other change to them is overwritten.
    onCloseAskAi: () =>
      store.update(({ editorTabs }) => ({ editorTabs: closeItemTabs(editorTabs, ['ask-ai'], '') })),

    onOpenLayout: (name, options) => openLayout(frame, name, options),
    // Both flags are needed to get the events alone: one asks for the events editor, the other
    // turns the scene editor off.
    onOpenEvents: (sceneName) =>
      openLayout(frame, sceneName, {
        openEventsEditor: true,
        openSceneEditor: false,
        focusWhenOpened: 'events',
      }),
    onOpenExternalLayout: (projectItemName) => openTab(frame, { kind: 'external layout', projectItemName }),
    onOpenExternalEvents: (projectItemName) => openTab(frame, { kind: 'external events', projectItemName }),
    // The order here is function, behavior, object. As all of them are names, a mix-up wouldn't be
    // noticed by the compiler; from here on they travel as named fields.
    onOpenEventsFunctionsExtension: (name, functionName, behaviorName, objectName) =>
      openEventsFunctionsExtension(frame, name, { functionName, behaviorName, objectName }),
    // Reads the names out at once, so the tab is described by strings and doesn't hold on to the
    // project's objects.
    onOpenCustomObjectEditor: (extension, eventsBasedObject, variantName) =>
      openVariant(frame, extension.getName(), eventsBasedObject.getName(), variantName),
    // Takes the extension, the object and, if wanted, the variant. Called with two names, it opens
    // the object with the default of `openVariant`.
    onOpenEventBasedObjectEditor: (...names) => openVariant(frame, ...names),
    onOpenEventBasedObjectVariantEditor: (...names) => openVariant(frame, ...names),
    openInstructionOrExpression: (type) => openInstructionOrExpression(frame, type),
    onNavigateToEvent: (...target) => void navigateToEvent(frame, ...target),
    clearGlobalSearchHighlights: () => clearGlobalSearchHighlights(frame),
    // This and the next function differ only in the key they fill, which tells `openExtensionPart`
    // whether the name belongs to an object or a behavior.
    openObjectEvents: (extensionName, objectName) => openExtensionPart(frame, extensionName, { objectName }),
    openBehaviorEvents: (extensionName, behaviorName) =>
      openExtensionPart(frame, extensionName, { behaviorName }),
  };
}

function makeProjectFiles(frame: Frame): ProjectFiles {
  const { store } = frame;
  return {
    onChooseProject: () => void chooseProject(frame),
    onOpenRecentFile: (file) => void openFromFileMetadataWithStorageProvider(frame, file),
    onOpenNewProjectSetupDialog: () => openDialog(frame, { name: 'new project' }),
    // The same dialog as for an empty start, but with the example handed to it.
    onSelectExampleShortHeader: (example) => openDialog(frame, { name: 'new project', example }),
    onSelectInAppTutorial: (tutorialId) => openDialog(frame, { name: 'start in-app tutorial', tutorialId }),
    // The tutorial module is loaded only when a lesson needs it. The promise is returned, so a
    // failure to load it reaches the caller.
    onOpenTemplateOfLesson: async (template) =>
      (await import('../project/startInAppTutorial')).openTemplateOfLesson(frame, template),
    // Returns the result of saving instead of dropping it, so an editor can wait for the save
    // before it goes on.
    onSave: () => saveProject(frame),
    onOpenVersionHistory: () => store.update({ isVersionHistoryOpen: true }),
    askToCloseProject: (project) => askToCloseProject(frame, project),
    async closeDeletedProject(fileIdentifier) {
      // Only the project that is open right now gets closed. With `/a.json` open, deleting
      // `/b.json` changes nothing here. The open work is noted before closing starts, because
      // `noteOpenWork` is evaluated as an argument of `closeProject`.
      if (store.getState().currentFileMetadata?.fileIdentifier === fileIdentifier)
        await closeProject(frame, noteOpenWork(frame));
    },
  };
}

function makeProjectItems(frame: Frame): ProjectItems {
  const { store } = frame;
  // Shared by both extractions below. The editor has already put the new item into the project;
  // this passes the project on to `editItems`, and does nothing when no project is open.
  const onItemAdded = () => {
    const { currentProject } = store.getState();
    if (currentProject) editItems(currentProject);
  };

  return {
    gameplayTestsCallbacks: {
      onRenameGameplayTest(scope, name, newName) {
        // Looked up at the time of the renaming. The reference is built from the old name, so it
        // has to be made before the new one is applied.
        const { currentProject } = store.getState();
        if (currentProject) renameItem(currentProject, getGameplayTestReference(scope, name), newName);
      },
      // Uses the common deletion of project items, which takes a list, hence the single test in
      // brackets. The extension's name is given only for a test in an extension's scope and is
      // undefined for other scopes.
      onDeleteGameplayTest: (scope, test, onConfirmed) =>
        deleteProjectItems(frame, 'gameplay-test', [test], {
          onConfirmed,
          extensionName: scope.type === 'extension' ? scope.extensionName : undefined,
        }),
      onOpenGameplayTest: (scope, testName) => openGameplayTest(frame, scope, testName),
      onRunGameplayTest: (scope, testName) => openAndRunGameplayTest(frame, scope, testName),
    },
    onExtractAsExternalLayout(name) {
      // The edit is reported first, so the tab opens on a project whose new item is already
      // accounted for.
      onItemAdded();
      openTab(frame, { kind: 'external layout', projectItemName: name });
    },
    onExtractAsEventBasedObject(extensionName, objectName) {
      // As above, the edit comes before the tab. No variant is passed, so the object itself is
      // opened.
      onItemAdded();
      openVariant(frame, extensionName, objectName);
    },
  };
}

function makePreviews(frame: Frame): Previews {
  const { store } = frame;
  // A request may be partial: each caller below states only the flags and reasons it has, and
  // `notifyInGameEditor` deals with the rest.
  const reload = (request: Partial<HotReloadRequest>) => notifyInGameEditor(frame, request);
  return {
    setGameEditorMode: (gameEditorMode) => store.update({ gameEditorMode }),
    setPreviewedLayout: (layout) => setPreviewedLayout(frame, layout),
    // Asks for a hard reload whatever has changed, and passes on the caller's reason as the only
    // one.
    onRestartInGameEditor: (reason) => reload({ shouldHardReload: true, reasons: [reason] }),
    // The empty request demands nothing, which leaves it to `notifyInGameEditor` whether there is
    // anything to reload.
    triggerHotReloadInGameEditorIfNeeded: () => reload({}),

    // Sets no hard reload, unlike a changed object type below, which asks for both kinds.
    onExternalLayoutAssociationChanged: () =>
      reload({ shouldReload: true, reasons: ['changed-external-layout-association'] }),
    onEventBasedObjectTypeChanged: () =>
      reload({
        shouldReload: true,
        shouldHardReload: true,
        reasons: ['changed-custom-object-type'],
      }),
  };
}

function makeExtensions(frame: Frame): Extensions {
  // Takes the getter and not its result: the services are fetched when a function runs, so they
  // are the ones of that moment.
  const { store, getServices } = frame;
  return {
    isExtensionTrusted: (extension) => isExtensionTrusted(frame, extension),
    onCreateEventsFunction: (extensionName, eventsFunction, editorName) =>
      createEventsFunction(frame, extensionName, eventsFunction, editorName),
    onWillInstallExtension: (names) => onWillInstallExtension(frame, names),
    onExtensionInstalled: (names) => onExtensionInstalled(frame, names),
    onCreateNewExtensionWithBehavior: (project, object) =>
      createExtensionWithBehavior(frame, project, object),
    // Without an open project there is no metadata to refresh, and the call is ignored.
    onReloadEventsFunctionsExtensionMetadata(extension) {
      const { currentProject } = store.getState();
      if (currentProject)
        getServices().extensions.reloadProjectEventsFunctionsExtensionMetadata(currentProject, extension);
    },
  };
}
