import type { Layout, Project, Test, TestsContainer } from '@core/library';
import { addDefaultLightsToAllLayers } from '../effects/defaultLights';
import { defaultGameplayTestSource, getGameplayTestsContainer } from './gameplayTests';
import type { ProjectItemReference } from './ProjectItemChange';
import type { ProjectItem, ProjectItemNode } from './ProjectItemNode';

export type ProjectItemKindName = 'scene' | 'external-events' | 'external-layout' | 'gameplay-test';

/** Describes a kind of project item (scenes, external events...) for the shared code. */
export interface ProjectItemKind {
  readonly name: ProjectItemKindName;
  getRootFolder(project: Project): ProjectItemNode;
  hasItemNamed(project: Project, name: string): boolean;
  /** At the end of the list. */
  insertItem(project: Project, name: string): ProjectItem;
  /** Renames the item and every reference to it. */
  renameItem(project: Project, oldName: string, newName: string): void;
  removeItem(project: Project, name: string): void;
  /** Fills an item that starts empty. */
  initializeNewItem?(project: Project, item: ProjectItem): void;
  /** Completes an item that came with content of its own. */
  completeLoadedItem?(project: Project, item: ProjectItem): void;

  readonly clipboardKind: string;
  /** How a single item is copied elsewhere, and was copied here in former versions. */
  readonly singleItemClipboard: { kind: string; itemProperty: string };
}

const updateSharedData = (project: Project, scene: ProjectItem): void =>
  (scene as Layout).updateBehaviorsSharedData(project);

export const projectItemKinds: Record<ProjectItemKindName, ProjectItemKind> = {
  scene: {
    name: 'scene',
    getRootFolder: (project) => project.getLayoutsRootFolder(),
    hasItemNamed: (project, name) => project.hasLayoutNamed(name),
    insertItem: (project, name) => project.insertNewLayout(name, project.getLayoutsCount()),
    renameItem(project, oldName, newName) {
      const isFirst = project.getFirstLayout() === oldName;
      project.getLayout(oldName).setName(newName);
      vn.WholeProjectRefactorer.renameLayout(project, oldName, newName);
      if (isFirst) project.setFirstLayout(newName);
    },
    removeItem(project, name) {
      if (project.getFirstLayout() === name) project.setFirstLayout('');
      project.removeLayout(name);
    },
    initializeNewItem(project, scene) {
      updateSharedData(project, scene);
      addDefaultLightsToAllLayers(scene as Layout);
    },
    completeLoadedItem: updateSharedData,
    clipboardKind: 'Scenes',
    singleItemClipboard: { kind: 'Layout', itemProperty: 'layout' },
  },
  'external-events': {
    name: 'external-events',
    getRootFolder: (project) => project.getExternalEventsRootFolder(),
    hasItemNamed: (project, name) => project.hasExternalEventsNamed(name),
    insertItem: (project, name) => project.insertNewExternalEvents(name, project.getExternalEventsCount()),
    renameItem(project, oldName, newName) {
      project.getExternalEvents(oldName).setName(newName);
      vn.WholeProjectRefactorer.renameExternalEvents(project, oldName, newName);
    },
    removeItem: (project, name) => project.removeExternalEvents(name),
    clipboardKind: 'External events list',
    singleItemClipboard: { kind: 'External events', itemProperty: 'externalEvents' },
  },
  'external-layout': {
    name: 'external-layout',
    getRootFolder: (project) => project.getExternalLayoutsRootFolder(),
    hasItemNamed: (project, name) => project.hasExternalLayoutNamed(name),
    insertItem: (project, name) => project.insertNewExternalLayout(name, project.getExternalLayoutsCount()),
    renameItem(project, oldName, newName) {
      project.getExternalLayout(oldName).setName(newName);
      vn.WholeProjectRefactorer.renameExternalLayout(project, oldName, newName);
    },
    removeItem: (project, name) => project.removeExternalLayout(name),
    clipboardKind: 'External layouts',
    singleItemClipboard: { kind: 'External layout', itemProperty: 'externalLayout' },
  },
  'gameplay-test': {
    name: 'gameplay-test',
    getRootFolder: (project) => project.getTests().getRootFolder(),
    hasItemNamed: (project, name) => project.getTests().hasTestNamed(name),
    insertItem: (project, name) => project.getTests().insertNewTest(name, project.getTests().getTestsCount()),
    renameItem: (project, oldName, newName) => project.getTests().getTest(oldName).setName(newName),
    removeItem: (project, name) => project.getTests().removeTest(name),
    initializeNewItem: (_project, test) => (test as Test).setSource(defaultGameplayTestSource),
    clipboardKind: 'Gameplay tests',
    // Extensions copy their tests in this way.
    singleItemClipboard: { kind: 'Gameplay test', itemProperty: 'test' },
  },
};

/** The list that holds an item, by the names of its items. */
interface ItemList {
  has(name: string): boolean;
  rename(oldName: string, newName: string): void;
  remove(name: string): void;
}

const listTests = (tests: TestsContainer): ItemList => ({
  has: (name) => tests.hasTestNamed(name),
  rename: (oldName, newName) => tests.getTest(oldName).setName(newName),
  remove: (name) => tests.removeTest(name),
});

/** Null when the extension that held the item is gone, and for what extensions declare. */
export function getItemList(
  project: Project,
  { kind, extensionName }: ProjectItemReference,
): ItemList | null {
  if (extensionName) {
    const tests = getGameplayTestsContainer(project, { type: 'extension', extensionName });
    return tests && kind === 'gameplay-test' ? listTests(tests) : null;
  }
  if (!(kind in projectItemKinds)) return null;
  const { hasItemNamed, renameItem, removeItem } = projectItemKinds[kind as ProjectItemKindName];
  return {
    has: (name) => hasItemNamed(project, name),
    rename: (oldName, newName) => renameItem(project, oldName, newName),
    remove: (name) => removeItem(project, name),
  };
}
