/*
 * Holds, in one table, what differs between scenes, external events, external layouts and gameplay
 * tests, so that shared code can list, add, remove, copy and paste them without knowing which it
 * has. Each entry joins the texts and ids of a section with functions that forward to the matching
 * calls on the project. Two optional hooks finish an item after it is inserted: one for items that
 * start empty, the other for items that bring their own content. A section's header id leads back
 * to its entry.
 */
import type { Layout, Project, Test } from '@core/library';
import { defaultGameplayTestSource } from '@editor/preview/gameplayTests';
import { addDefaultLightsToAllLayers } from '@editor/project/effects/defaultLights';
import { type MessageDescriptor, msg } from '@foundation/i18n';
import type { ProjectItem, ProjectItemNode } from './ProjectItemNode';

/**
 * These names are the keys of the tables by kind, such as projectItemKinds. A new name here makes
 * the compiler ask for an entry in each Record that uses this type.
 */
export type ProjectItemKindName = 'scene' | 'external-events' | 'external-layout' | 'gameplay-test';

/** Describes a kind of project item (scenes, external events...) for the shared code. */
export interface ProjectItemKind {
  /** Used in the ids and data attributes of rows: tutorials find them by these. */
  readonly name: ProjectItemKindName;
  /** Of the row that heads the section. */
  getRootId(): string;
  /**
   * Descriptors and not finished texts: the table is built once, when the module loads, so
   * translating is left to the code that shows them.
   */
  readonly rootLabel: MessageDescriptor;
  readonly addItemLabel: MessageDescriptor;
  readonly addItemButtonId: string;
  readonly placeholder: { id: string; text: MessageDescriptor };
  readonly newItemName: MessageDescriptor;
  /**
   * Null for a kind that has no picture, as with gameplay tests.
   */
  readonly thumbnail: string | null;

  getRootFolder(project: Project): ProjectItemNode;
  /**
   * Items are found by name within their kind, so a name must be checked here before it is given
   * to a new item.
   */
  hasItemNamed(project: Project, name: string): boolean;
  /** At the end of the list. */
  insertItem(project: Project, name: string): ProjectItem;
  /**
   * Removes at once, without a question: asking the user is up to the caller.
   */
  removeItem(project: Project, name: string): void;
  /** Fills an item that starts empty. */
  initializeNewItem?(project: Project, item: ProjectItem): void;
  /** Completes an item that came with content of its own. */
  completeLoadedItem?(project: Project, item: ProjectItem): void;

  /**
   * Must differ from the kind of singleItemClipboard. Pasting looks for this one first and expects
   * a list under it, so a single item stored under the same name would be read as a list without
   * entries.
   */
  readonly clipboardKind: string;
  /** How a single item is copied elsewhere, and was copied here in former versions. */
  readonly singleItemClipboard: { kind: string; itemProperty: string };
}

/**
 * The cast holds because only the scene entry uses this function, and that entry inserts layouts.
 */
const updateSharedData = (project: Project, scene: ProjectItem): void =>
  (scene as Layout).updateBehaviorsSharedData(project);

/**
 * Each entry's name repeats its key, so code that holds only the entry can still look things up in
 * other tables by kind.
 */
export const projectItemKinds: Record<ProjectItemKindName, ProjectItemKind> = {
  scene: {
    name: 'scene',
    // The header id is a plural here while the name is "scene". Neither can be worked out from the
    // other by a common rule, because external events use the same string for both.
    getRootId: () => 'scenes',
    rootLabel: msg('Scenes'),
    addItemLabel: msg('Add a scene'),
    addItemButtonId: 'add-new-scene-button',
    placeholder: { id: 'scenes-placeholder', text: msg('Start by adding a new scene.') },
    newItemName: msg('Untitled scene'),
    thumbnail: 'res/icons_default/scene_black.svg',
    getRootFolder: (project) => project.getLayoutsRootFolder(),
    hasItemNamed: (project, name) => project.hasLayoutNamed(name),
    // The count is the index just after the last one: with 3 scenes at 0 to 2, the new one goes to
    // 3.
    insertItem: (project, name) => project.insertNewLayout(name, project.getLayoutsCount()),
    removeItem: (project, name) => project.removeLayout(name),
    // A new scene gets shared data and default lights. A loaded one gets only the shared data,
    // through completeLoadedItem, because its layers come with their own content.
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
    // Also the name of this kind. Changing either string affects what findKindOfSection matches or
    // what rows are marked with, so treat them as two separate values.
    getRootId: () => 'external-events',
    rootLabel: msg('External events'),
    addItemLabel: msg('Add external events'),
    addItemButtonId: 'add-new-external-events-button',
    placeholder: { id: 'external-events-placeholder', text: msg('Start by adding new external events.') },
    newItemName: msg('Untitled external events'),
    thumbnail: 'res/icons_default/external_events_black.svg',
    getRootFolder: (project) => project.getExternalEventsRootFolder(),
    hasItemNamed: (project, name) => project.hasExternalEventsNamed(name),
    insertItem: (project, name) => project.insertNewExternalEvents(name, project.getExternalEventsCount()),
    // There are no hooks for this kind: external events need nothing more after they are inserted.
    // Its list format has "list" in its name to keep it apart from the single format, which is
    // already called "External events".
    removeItem: (project, name) => project.removeExternalEvents(name),
    clipboardKind: 'External events list',
    singleItemClipboard: { kind: 'External events', itemProperty: 'externalEvents' },
  },
  'external-layout': {
    name: 'external-layout',
    getRootId: () => 'external-layouts',
    rootLabel: msg('External layouts'),
    addItemLabel: msg('Add an external layout'),
    addItemButtonId: 'add-new-external-layout-button',
    placeholder: { id: 'external-layout-placeholder', text: msg('Start by adding a new external layout.') },
    newItemName: msg('Untitled external layout'),
    thumbnail: 'res/icons_default/external_layout_black.svg',
    // External layouts have no hooks either, so a new one stays as the project creates it.
    getRootFolder: (project) => project.getExternalLayoutsRootFolder(),
    hasItemNamed: (project, name) => project.hasExternalLayoutNamed(name),
    insertItem: (project, name) => project.insertNewExternalLayout(name, project.getExternalLayoutsCount()),
    removeItem: (project, name) => project.removeExternalLayout(name),
    clipboardKind: 'External layouts',
    singleItemClipboard: { kind: 'External layout', itemProperty: 'externalLayout' },
  },
  'gameplay-test': {
    name: 'gameplay-test',
    getRootId: () => 'gameplay-tests',
    rootLabel: msg('Gameplay tests'),
    addItemLabel: msg('Add a gameplay test'),
    addItemButtonId: 'add-new-gameplay-test-button',
    placeholder: { id: 'gameplay-tests-placeholder', text: msg('Start by adding a new gameplay test.') },
    newItemName: msg('Untitled test'),
    thumbnail: null,
    // Tests are reached through a container of their own, not straight from the project as the
    // other kinds are.
    getRootFolder: (project) => project.getTests().getRootFolder(),
    hasItemNamed: (project, name) => project.getTests().hasTestNamed(name),
    insertItem: (project, name) => project.getTests().insertNewTest(name, project.getTests().getTestsCount()),
    removeItem: (project, name) => project.getTests().removeTest(name),
    // Only new tests get the default source. With no completeLoadedItem here, a test that comes
    // with content keeps its own.
    initializeNewItem: (_project, test) => (test as Test).setSource(defaultGameplayTestSource),
    clipboardKind: 'Gameplay tests',
    // Extensions copy their tests in this way.
    singleItemClipboard: { kind: 'Gameplay test', itemProperty: 'test' },
  },
};

/** The kind of a section, by the id of its header. The settings and the extensions have none. */
export const findKindOfSection = (rootId: string): ProjectItemKind | null =>
  Object.values(projectItemKinds).find((kind) => kind.getRootId() === rootId) ?? null;
