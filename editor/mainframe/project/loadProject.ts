import type { Project, SerializerElement } from '@core/library';
import { upgradeLegacySkyboxEffects } from '@editor/project/effects/skyboxEffects';
import { getExtensions } from '@editor/project/extensions';
import type { FileMetadata, StorageProvider } from '@editor/storage/StorageProvider';
import { urlStorageProviderName } from '@editor/storage/storageProviderNames';
import { getEditorStateForProject } from '@editor/workbench/projectEditorState';
import { optionalRequire } from '@foundation/optionalRequire';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { openLayout } from '../navigation/openProjectItems';
import { restoreEditorTabs } from '../navigation/persistedEditorTabs';
import type { Frame } from '../state/Frame';
import { readPreviewState } from '../state/PreviewState';
import { hasProjectTabs } from '../tabs/closeEditorTabs';
import { closeProject, type OpenWork } from './closeProject';
import { fetchProjectResources } from './fetchProjectResources';
import { getFirstSceneName } from './getFirstSceneName';

/** Where a project is stored. */
export interface ProjectPlace {
  storageProvider: StorageProvider;
  /** Null for a project that was never saved. */
  fileMetadata: FileMetadata | null;
}

/**
 * Makes it the open project, in place of what the user has agreed to leave. False when another one stays open, which they
 * have been told: this one is freed then.
 */
export async function loadFromProject(
  frame: Frame,
  project: Project,
  { storageProvider, fileMetadata }: ProjectPlace,
  work: OpenWork,
): Promise<boolean> {
  const { extensions, unsavedChanges, variant } = frame.getServices();
  if (!(await closeProject(frame, work))) {
    project.delete();
    return false;
  }
  upgradeLegacySkyboxEffects(project);
  // Editors need the extensions' metadata as soon as they mount. The generated code, which only games need, is written
  // in the background.
  for (const extension of getExtensions(project))
    extensions.reloadProjectEventsFunctionsExtensionMetadata(project, extension);
  void extensions.loadProjectEventsFunctionsExtensions(project);
  variant.setStorageProvider(storageProvider);
  frame.store.update({
    currentProject: project,
    currentFileMetadata: fileMetadata,
    previewState: readPreviewState(project),
  });
  unsavedChanges.sealUnsavedChanges();
  // Editors would only slow a command down.
  if (!EditorWindow.isHidden()) showFirstView(frame, project);
  return true;
}

/** The element can be freed afterwards. */
export function unserializeProject(element: SerializerElement): Project {
  const project = vn.ProjectHelper.createNewVNRTProject();
  try {
    project.unserializeFrom(element);
    return project;
  } catch (error) {
    project.delete();
    throw error;
  }
}

/**
 * On the desktop, all files beside the project's file count as its own. The id of a project that is stored elsewhere isn't
 * a path: taken for one, it would be in the working folder, which is often the user's home.
 */
function isProjectFile(fileIdentifier: string): boolean {
  const path = optionalRequire('path');
  return !path || path.isAbsolute(fileIdentifier);
}

/** Null when another project stays open. */
export async function loadFromSerializedProject(
  frame: Frame,
  element: SerializerElement,
  place: ProjectPlace & { fileMetadata: FileMetadata },
  work: OpenWork,
): Promise<Project | null> {
  const project = unserializeProject(element);
  const { storageProvider, fileMetadata } = place;
  if (isProjectFile(fileMetadata.fileIdentifier)) project.setProjectFile(fileMetadata.fileIdentifier);
  // Its files are beside it, where the page wouldn't look for them.
  if (storageProvider.internalName === urlStorageProviderName)
    await fetchProjectResources(frame, project, place);
  return (await loadFromProject(frame, project, place, work)) ? project : null;
}

/**
 * Restores the previous tabs. Agents, other computers and version control change projects, too: when nothing of these tabs is
 * left, the project opens as it did the first time.
 */
function showFirstView(frame: Frame, project: Project): void {
  const { store, getServices } = frame;
  const remembered = getEditorStateForProject(
    getServices().preferences,
    project.getProjectUuid(),
  )?.editorTabs;
  if (remembered)
    store.update(({ editorTabs }) => ({ editorTabs: restoreEditorTabs(editorTabs, remembered, project) }));
  if (hasProjectTabs(store.getState().editorTabs)) return;
  if (project.getLayoutsCount() > 0) openLayout(frame, getFirstSceneName(project));
  else store.update({ isProjectManagerOpen: true });
}
