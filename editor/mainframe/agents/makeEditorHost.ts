/*
 * Builds the host through which agents read, change, save and create projects in this window. Its
 * getters look into the store and the services when they are called, so they follow the project
 * that is open at that time. Saving runs the editor's usual save, gathers what the user would be
 * told and returns it as text, or null on success. Creating picks a storage provider that can name
 * a location by itself, then starts from a template or an empty project.
 */
import type { Project } from '@core/library';
import type { EditorHost } from '@editor/editor-functions/EditorHost';
import { getErrorMessage } from '@editor/editor-functions/model/results';
import { projectItemKinds } from '@editor/project/items/projectItemKinds';
import { whileUsingProject } from '@editor/project/projectUses';
import type { ExampleShortHeader } from '@editor/services/asset';
import { checkIfHasTooManyCloudProjects } from '@editor/storage/cloud/cloudProjectLimit';
import { createNewEmptyProject, type NewProjectSetup } from '@editor/storage/newProjectSources';
import { storagePreferences } from '@editor/storage/preferences';
import { getNewProjectPath } from '@editor/storage/projectsFolder';
import type { StorageProvider } from '@editor/storage/StorageProvider';
import { cloudStorageProviderName, localFileStorageProviderName } from '@editor/storage/storageProviderNames';
import { i18n, msg } from '@foundation/i18n';
import { EditorWindow } from '@foundation/window/EditorWindow';
import type { AlertOptions } from '@ui/dialogs/AlertDialogContext';
import { createProject, createProjectFromExample } from '../project/createProject';
import { autoSaveProject, saveProject, waitForSave } from '../project/saveProject';
import { requireTrust } from '../project/trustedProjects';
import { makeWorkbench } from '../providers/makeWorkbench';
import { fetchNewlyAddedResources } from '../providers/ResourceManagementProvider';
import type { Frame } from '../state/Frame';

export function makeEditorHost(frame: Frame): EditorHost {
  const { store, getServices } = frame;
  const { projectItems, extensions, navigation } = makeWorkbench(frame);
  const { onWillInstallExtension, onExtensionInstalled } = extensions;
  return {
    callbacks: {
      ...projectItems,
      requireTrust: () => requireTrust(frame),
      onWillInstallExtension,
      onExtensionInstalled,
    },
    editorOpeners: EditorWindow.isHidden()
      ? {
          onOpenLayout: navigation.onOpenLayout,
          onOpenExternalLayout: navigation.onOpenExternalLayout,
          onOpenCustomObjectEditor: navigation.onOpenEventBasedObjectVariantEditor,
        }
      : undefined,
    getProject: () => store.getState().currentProject,
    // Gives a falsy value when no project is open. The location is null as long as the project has
    // no file metadata, as before its first save.
    getOpenedProject() {
      const { currentProject, currentFileMetadata } = store.getState();
      return (
        currentProject && {
          pointer: currentProject.ptr,
          name: currentProject.getName(),
          location: currentFileMetadata?.fileIdentifier ?? null,
          isCloudProject:
            getServices().variant.getStorageProvider().internalName === cloudStorageProviderName,
        }
      );
    },
    // The callback runs at each store update during which another project, or none, is current, so
    // it can be called more than once. The caller gets the unsubscribe function and has to use it
    // to stop that.
    onProjectClosed: (project, callback) =>
      store.subscribe(() => {
        if (store.getState().currentProject !== project) callback();
      }),
    getExtensions: () => getServices().extensions,
    getSession: () => getServices().authenticatedUser.store.getState().session,
    getOwnAssets: () => getServices().authenticatedUser.store.getState().receivedAssetShortHeaders ?? [],
    whileUsingProject,
    // Fetches first, then answers whether the files now have a lasting place. That takes a project
    // with file metadata and either cloud or local file storage: a saved project in
    // BrowserIndexedDB gives false, and so does an unsaved one with LocalFile.
    async storeNewResources() {
      await fetchNewlyAddedResources(frame);
      const { internalName } = getServices().variant.getStorageProvider();
      return (
        !!store.getState().currentFileMetadata &&
        [cloudStorageProviderName, localFileStorageProviderName].includes(internalName)
      );
    },
    saveProject: (options) => saveProjectForAgent(frame, options),
    // The caller learns whether a project was created, not which one.
    createProject: async (name, template) => !!(await createProjectForAgent(frame, name, template, 'mcp')),
  };
}

/** What the user is told, or nobody could be asked, is passed on. */
async function saveProjectForAgent(
  frame: Frame,
  { savesAnyway = false, onNote }: Parameters<EditorHost['saveProject']>[0] = {},
): Promise<string | null> {
  const { dialogs } = frame.getServices();
  // On the command line nobody can answer a dialog, so questions are settled by savesAnyway and
  // alerts are noted without being shown.
  const isUnattended = EditorWindow.isRunningCommandFromCli();
  const problems: string[] = [];
  // Translates both parts and joins them, so that the title "A" and the message "B" are noted as
  // "A. B".
  const note = ({ title, message }: AlertOptions) =>
    problems.push([title, message].map((text) => i18n._(text)).join('. '));
  // Taken before the wait, during which the project may be closed or replaced. Without the
  // comparison below, the save could write a different project from the one the agent meant.
  const { currentProject } = frame.store.getState();
  // A save that is already running may miss the latest changes.
  await waitForSave(frame);
  if (frame.store.getState().currentProject !== currentProject)
    return 'The project was closed in the editor before it could be saved.';
  // Kept so that a message left over from earlier is not mistaken for the reason of this failure.
  const { snackMessage: formerMessage } = frame.store.getState();
  const saved = await saveProject(frame, {
    skipNewVersionWarning: true,
    // This is not a failure: the function still returns null, so onNote is the agent's way of
    // hearing about it.
    onNewerVersionReplaced() {
      const message = msg('Project saved. It replaced a newer save, which is still in the version history.');
      frame.store.update({ snackMessage: { message } });
      onNote?.('It replaced a newer save, which is still in the version history: tell the user.');
    },
    questions: {
      async showAlert(options) {
        note(options);
        // The agent learns of it at once, whenever the user reads it.
        if (!isUnattended) void dialogs.showAlert(options);
      },
      async showConfirmation(options) {
        // Unattended, a missing savesAnyway counts as a refusal. With a user present it is ignored
        // and the dialog decides.
        const isConfirmed = isUnattended ? savesAnyway : await dialogs.showConfirmation(options);
        if (isConfirmed) return true;
        // A refused question is noted, while a confirmed one leaves no trace in the reply.
        note(options);
        problems.push(
          isUnattended
            ? 'To save all the same, pass `save_anyway: true`.'
            : 'The user has chosen not to save.',
        );
        return false;
      },
    },
  });
  // Success discards whatever was noted on the way.
  if (saved) return null;
  const { snackMessage } = frame.store.getState();
  // A save can fail without an alert or a refused question. A snack message that has appeared
  // since then gives the reason; with none, the reply says that the user still has to act.
  if (problems.length === 0)
    problems.push(
      snackMessage && snackMessage !== formerMessage
        ? i18n._(snackMessage.message)
        : 'The user was asked how to save it, and has not saved it yet.',
    );
  // The window of a command closes when the command ends, so an autosave is attempted to keep the
  // changes. If it throws, the error is added to the reasons for the failed save rather than
  // replacing them.
  if (isUnattended) {
    try {
      if (await autoSaveProject(frame))
        problems.push('The changes were written to the autosave beside the project.');
    } catch (error) {
      console.error('Unable to keep the changes in an autosave:', error);
      problems.push(
        `The changes could not be kept in the autosave beside the project. ${getErrorMessage(error)}`,
      );
    }
  }
  return problems.join(' ');
}

/** The games of somebody who is logged in go to the cloud, with a version for each save, as long as there is room. */
function chooseStorageProvider({ getServices }: Frame): StorageProvider | undefined {
  const { variant, authenticatedUser } = getServices();
  const user = authenticatedUser.store.getState();
  const isCloudWanted = !!user.session && !checkIfHasTooManyCloudProjects(user);
  // A provider without getProjectLocation cannot name a place by itself, so it is left out. If the
  // cloud is not wanted or not among the rest, the first one that needs no login is taken; the
  // result is undefined if there is none.
  const providers = variant.storageProviders.filter((provider) => provider.getProjectLocation);
  return (
    (isCloudWanted && providers.find(({ internalName }) => internalName === cloudStorageProviderName)) ||
    providers.find(({ needUserAuthentication }) => !needUserAuthentication)
  );
}

/** Saves it at once, without a question. Returns null if nothing was created, or the user has opened a project meanwhile. */
export async function createProjectForAgent(
  frame: Frame,
  projectName: string,
  template: ExampleShortHeader | null,
  creationSource: 'mcp' | 'ai-agent-request',
): Promise<Project | null> {
  const { preferences } = frame.getServices();
  const storageProvider = chooseStorageProvider(frame);
  const saveAsLocation = storageProvider?.getProjectLocation?.({
    projectName,
    saveAsLocation: null,
    newProjectsDefaultFolder: getNewProjectPath(preferences.get(storagePreferences.newProjectsDefaultFolder)),
  });
  // Stops before anything has been created when no provider fits or it yields no location.
  if (!storageProvider || !saveAsLocation) return null;
  const setup: NewProjectSetup = { projectName, storageProvider, saveAsLocation, creationSource };
  // Gives an empty project one scene named "Scene". insertItem is an argument of the optional
  // call, so it runs just when initializeNewItem exists, and the scene is in the project before it
  // is initialized.
  const withOneScene = () => {
    const source = createNewEmptyProject(setup);
    const { project } = source;
    const { scene } = projectItemKinds;
    if (project) scene.initializeNewItem?.(project, scene.insertItem(project, 'Scene'));
    return source;
  };
  // Agents are asked for new games only while none is open.
  const options = { replacedProject: null };
  // withOneScene is handed over as a function, so the empty project is made when createProject
  // calls it, and not at all when a template is used.
  const { createdProject } = await (template
    ? createProjectFromExample(frame, { exampleShortHeader: template, newProjectSetup: setup }, options)
    : createProject(frame, withOneScene, setup, options));
  return createdProject;
}
