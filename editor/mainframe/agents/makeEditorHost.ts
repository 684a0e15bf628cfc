import type { EditorHost } from '@editor/editor-functions/EditorHost';
import { createNewEmptyProject, type NewProjectSetup } from '@editor/storage/newProjectSources';
import { cloudStorageProviderName } from '@editor/storage/storageProviderNames';
import type { ExampleShortHeader } from '@foundation/bundledTemplates';
import { getNewProjectPath } from '@foundation/preferences/projectsFolder';
import { createProject, createProjectFromExample } from '../project/createProject';
import { isHiddenWindow } from '../project/loadProject';
import { whileUsingProject } from '../project/projectUses';
import { saveProject, waitForSave } from '../project/saveProject';
import { makeWorkbench } from '../providers/makeWorkbench';
import { fetchNewlyAddedResources } from '../providers/ResourceManagementProvider';
import type { Frame } from '../state/Frame';

export function makeEditorHost(frame: Frame): EditorHost {
  const { store, getServices } = frame;
  const { projectItems, extensions, navigation } = makeWorkbench(frame);
  const { onWillInstallExtension, onExtensionInstalled } = extensions;
  return {
    callbacks: { ...projectItems, onWillInstallExtension, onExtensionInstalled },
    editorOpeners: isHiddenWindow()
      ? {
          onOpenLayout: navigation.onOpenLayout,
          onOpenExternalLayout: navigation.onOpenExternalLayout,
          onOpenCustomObjectEditor: navigation.onOpenEventBasedObjectVariantEditor,
        }
      : undefined,
    getProject: () => store.getState().currentProject,
    getOpenedProject() {
      const { currentProject, currentFileMetadata } = store.getState();
      return (
        currentProject && {
          name: currentProject.getName(),
          location: currentFileMetadata?.fileIdentifier ?? null,
          isCloudProject:
            getServices().variant.getStorageProvider().internalName === cloudStorageProviderName,
        }
      );
    },
    getExtensions: () => getServices().extensions,
    whileUsingProject,
    async storeNewResources() {
      await fetchNewlyAddedResources(frame);
      return !!store.getState().currentFileMetadata;
    },
    async saveProject() {
      // A save that is already running may miss the latest changes.
      await waitForSave(frame);
      return !!(await saveProject(frame, { skipNewVersionWarning: true }));
    },
    createProject: (name, template) => createProjectForAgent(frame, name, template),
  };
}

/** Saves it where the "Create a new game" dialog would by default. */
async function createProjectForAgent(
  frame: Frame,
  projectName: string,
  template: ExampleShortHeader | null,
): Promise<boolean> {
  const { variant, preferences } = frame.getServices();
  const storageProvider = variant.storageProviders.find((provider) => provider.getProjectLocation);
  const saveAsLocation = storageProvider?.getProjectLocation?.({
    projectName,
    saveAsLocation: null,
    newProjectsDefaultFolder: getNewProjectPath(preferences.values.newProjectsDefaultFolder),
  });
  if (!storageProvider || !saveAsLocation) return false;
  const setup: NewProjectSetup = { projectName, storageProvider, saveAsLocation, creationSource: 'mcp' };
  const withOneScene = () => {
    const source = createNewEmptyProject(setup);
    source.project?.insertNewLayout('Scene', 0);
    return source;
  };
  const { createdProject } = await (template
    ? createProjectFromExample(frame, { exampleShortHeader: template, newProjectSetup: setup })
    : createProject(frame, withOneScene, setup));
  return !!createdProject;
}
