/*
 * Renames project items and extensions, and brings everything that refers to them by name along.
 * For ordinary items, a small description per kind feeds one shared routine, which picks a free
 * name, changes the project, then updates tabs, the preview start and the in-game editor, and
 * marks the project as changed. Extensions follow a longer path of their own, because their code
 * has to be unloaded and loaded again under the new name. Requests that would change nothing
 * return early.
 */
import type { Project } from '@core/library';
import { getGameplayTestProjectItemName, getGameplayTestsContainer } from '@editor/preview/gameplayTests';
import type { HotReloadRequest } from '@editor/preview/HotReloadRequest';
import { isExtensionNameTaken } from '@editor/project/extensions';
import type { GameplayTestScope } from '@editor/project/projectItemChanges';
import { renameExternalLayoutInProject, renameScene } from '@editor/project/sceneEdits';
import type { EditorKind } from '@editor/workbench/EditorKind';
import { generateUniqueName } from '@foundation/generateUniqueName';
import { msg, t } from '@foundation/i18n';
import { whileUsingProject } from '../project/projectUses';
import type { Frame } from '../state/Frame';
import { type PreviewStart, renamePreviewStart } from '../state/PreviewState';
import { markProjectChanged, notifyInGameEditor } from './afterChange';
import type { ProjectItemKindName } from './projectItemKinds';
import { renameExtensionTabs, renameItemTabs } from './renameItemTabs';

/** The kinds of the tabs in which each is edited. */
export const sceneTabKinds: EditorKind[] = ['layout', 'layout events'];

/**
 * What renameItem needs to know about a kind. The optional parts are steps that it skips when they
 * are left out.
 */
interface Renaming {
  has(project: Project, name: string): boolean;
  /** Renames the item and every reference to it. */
  rename(project: Project, oldName: string, newName: string): void;
  /**
   * Tabs of other kinds are left alone even when they have the same name, as a scene and an
   * external layout may.
   */
  tabKinds: EditorKind[];
  /** How tabs name it, when that isn't simply its name. */
  getTabName?(name: string): string;
  hotReload?: Partial<HotReloadRequest>;
  /** Given for what previews can start with. */
  previewStart?: PreviewStart;
}

/** An item without a name is called "Unnamed". A name that is taken gets a number. */
function renameItem(frame: Frame, oldName: string, wantedName: string, renaming: Renaming): void {
  const { currentProject: project } = frame.store.getState();
  // An unchanged name has to stop here: the item still holds it, so the search below would find it
  // taken and add a number.
  if (!project || wantedName === oldName || !renaming.has(project, oldName)) return;
  // Uses the same check that found the item, so a name is only compared with those of its own
  // kind.
  const newName = generateUniqueName(wantedName || t('Unnamed'), (name) => renaming.has(project, name));
  renaming.rename(project, oldName, newName);
  // Without getTabName, the tab is looked up by the plain name.
  const { tabKinds, getTabName = (name) => name } = renaming;
  frame.store.update(({ editorTabs }) => ({
    editorTabs: renameItemTabs(editorTabs, tabKinds, getTabName(oldName), getTabName(newName)),
  }));
  // From here on the project already has the new name, so the steps pass both names to whatever
  // still remembers the old one.
  if (renaming.previewStart) renamePreviewStart(frame, renaming.previewStart, oldName, newName);
  if (renaming.hotReload) notifyInGameEditor(frame, renaming.hotReload);
  markProjectChanged(project, { refactors: true });
}

/**
 * The new name is a wish: the scene may end up with a number added, so callers shouldn't count on
 * getting exactly this name.
 */
export const renameLayout = (frame: Frame, oldName: string, newName: string): void =>
  renameItem(frame, oldName, newName, {
    has: (project, name) => project.hasLayoutNamed(name),
    rename: renameScene,
    tabKinds: sceneTabKinds,
    hotReload: { shouldReloadProjectData: true, reasons: ['renamed-scene'] },
    previewStart: 'scene',
  });

export const renameExternalLayout = (frame: Frame, oldName: string, newName: string): void =>
  renameItem(frame, oldName, newName, {
    has: (project, name) => project.hasExternalLayoutNamed(name),
    rename: renameExternalLayoutInProject,
    tabKinds: ['external layout'],
    hotReload: { shouldReloadProjectData: true, reasons: ['renamed-external-layout'] },
    previewStart: 'external-layout',
  });

export const renameExternalEvents = (frame: Frame, oldName: string, newName: string): void =>
  renameItem(frame, oldName, newName, {
    has: (project, name) => project.hasExternalEventsNamed(name),
    rename(project, from, to) {
      // The lookup needs the old name, so it comes before anything that changes it. The refactorer
      // then updates the references.
      project.getExternalEvents(from).setName(to);
      vn.WholeProjectRefactorer.renameExternalEvents(project, from, to);
    },
    tabKinds: ['external events'],
  });

export const renameGameplayTest = (
  frame: Frame,
  scope: GameplayTestScope,
  oldName: string,
  newName: string,
): void =>
  renameItem(frame, oldName, newName, {
    // A scope without a container counts as not having the test, so renameItem returns before it
    // gets to the rename.
    has: (project, name) => !!getGameplayTestsContainer(project, scope)?.hasTestNamed(name),
    rename: (project, from, to) => getGameplayTestsContainer(project, scope)?.getTest(from).setName(to),
    tabKinds: ['gameplay-test'],
    // The tab's name is built from the scope too, so a test of the same name in another scope
    // keeps its tab.
    getTabName: (name) => getGameplayTestProjectItemName(scope, name),
  });

/** The same for code that doesn't know of what kind the item is. */
export const renameItemOfKind: Record<
  ProjectItemKindName,
  (frame: Frame, oldName: string, newName: string) => void
> = {
  scene: renameLayout,
  'external-layout': renameExternalLayout,
  'external-events': renameExternalEvents,
  'gameplay-test': (frame, oldName, newName) =>
    renameGameplayTest(frame, { type: 'project' }, oldName, newName),
};

/** The name must be one that code can use, and that no other extension has. */
export async function renameEventsFunctionsExtension(
  frame: Frame,
  oldName: string,
  wantedName: string,
): Promise<void> {
  const { currentProject: project } = frame.store.getState();
  const safeName = vn.Project.getSafeName(wantedName);
  // Also stops when only the safe form equals the old name: if "My Ext" becomes "My_Ext" and the
  // extension is already called that, nothing happens and no message appears.
  if (!project?.hasEventsFunctionsExtensionNamed(oldName) || [wantedName, safeName].includes(oldName)) return;
  const { extensions } = frame.getServices();
  // Made unique after it is made safe, since two different wishes can have the same safe form.
  const newName = generateUniqueName(safeName, (name) => isExtensionNameTaken(name, project));
  // Shown only when characters had to change. A number that was added just to make the name unique
  // brings no message.
  if (safeName !== wantedName) {
    const message = msg(
      'The extension is called "{newName}": names can only contain letters, digits and underscores.',
      { newName },
    );
    frame.store.update({ snackMessage: { message } });
  }
  // Fetched while the old name is still valid. The same object is then used for setName, after the
  // references have been changed.
  const extension = project.getEventsFunctionsExtension(oldName);
  vn.WholeProjectRefactorer.renameEventsFunctionsExtension(project, extension, oldName, newName);
  extension.setName(newName);
  // The generated code was loaded under the old name, so it's unloaded by that name. The reload
  // below finds the extension under the new one.
  extensions.unloadProjectEventsFunctionsExtension(project, oldName);
  // Done before the wait below, so that tabs don't keep the old name while the extensions reload.
  frame.store.update(({ editorTabs }) => ({ editorTabs: renameExtensionTabs(editorTabs, oldName, newName) }));
  // The project counts as in use until the reload ends. The in-game editor is told afterwards,
  // because it is asked to reload the libraries that this step produces.
  await whileUsingProject(project, extensions.reloadProjectEventsFunctionsExtensions(project));
  notifyInGameEditor(frame, { shouldReloadLibraries: true, reasons: ['renamed-extension'] });
  markProjectChanged(project, { refactors: true });
}
