/*
 * Turns a project into the rows of the project manager. A row is a content object, which knows its
 * name, menu and actions, together with its children. Folders are followed recursively from the
 * root folder of each kind, while extensions and settings are flat lists. Nothing is kept between
 * calls: the rows are made anew from the project, and their actions go back to the ProjectTree
 * they were given.
 */
import { getExtensions } from '@editor/project/extensions';
import type { ProjectItemNode } from '@editor/project/items/ProjectItemNode';
import type { ProjectItemKindName } from '@editor/project/items/projectItemKinds';
import { type MessageDescriptor, msg, t } from '@foundation/i18n';
import { hasService } from '@foundation/services/serviceUrls';
import { openTab } from '../navigation/openProjectItems';
import { extensionsRootId, type ProjectTree } from './ProjectTree';
import { findSection, type ProjectSection, projectSections } from './projectSections';
import { ExtensionTreeViewItemContent } from './rows/ExtensionTreeViewItemContent';
import { ExternalEventsTreeViewItemContent } from './rows/ExternalEventsTreeViewItemContent';
import { ExternalLayoutTreeViewItemContent } from './rows/ExternalLayoutTreeViewItemContent';
import { ProjectActionTreeViewItemContent } from './rows/ProjectActionTreeViewItemContent';
import { ProjectFolderTreeViewItemContent } from './rows/ProjectFolderTreeViewItemContent';
import { ProjectGameplayTestTreeViewItemContent } from './rows/ProjectGameplayTestTreeViewItemContent';
import type { ProjectItemInFolder } from './rows/ProjectItemInFolder';
import { ProjectLabelTreeViewItemContent } from './rows/ProjectLabelTreeViewItemContent';
import { ProjectPlaceholderTreeViewItemContent } from './rows/ProjectPlaceholderTreeViewItemContent';
import type { ProjectTreeItem, ProjectTreeItemContent } from './rows/ProjectTreeItem';
import { SceneTreeViewItemContent } from './rows/SceneTreeViewItemContent';

/**
 * The type asks for a class for each kind of item, so a new kind does not compile until its row is
 * named here.
 */
const contents: Record<
  ProjectItemKindName,
  new (
    tree: ProjectTree,
    kind: ProjectSection,
    node: ProjectItemNode,
  ) => ProjectItemInFolder
> = {
  scene: SceneTreeViewItemContent,
  'external-events': ExternalEventsTreeViewItemContent,
  'external-layout': ExternalLayoutTreeViewItemContent,
  'gameplay-test': ProjectGameplayTestTreeViewItemContent,
};

/** The row of a folder, with all that is in it, or of an item. */
function makeNodeItem(tree: ProjectTree, kind: ProjectSection, node: ProjectItemNode): ProjectTreeItem {
  // Null children mark an item that cannot hold anything. An empty folder has an empty list
  // instead.
  if (!node.isFolder()) return { content: new contents[kind.name](tree, kind, node), children: null };
  return {
    content: new ProjectFolderTreeViewItemContent(tree, kind, node),
    children: makeNodeItems(tree, kind, node),
  };
}

/**
 * Keeps the order of the folder and leaves the folder itself out, so it serves for a root folder
 * too, which has no row of its own.
 */
const makeNodeItems = (tree: ProjectTree, kind: ProjectSection, folder: ProjectItemNode): ProjectTreeItem[] =>
  folder.children.map((node) => makeNodeItem(tree, kind, node));

/** The folder around a row. Null where only the section is. */
export function makeParentItem(tree: ProjectTree, { content }: ProjectTreeItem): ProjectTreeItem | null {
  // Without a section or a node there is no folder to go to, and the answer is null.
  const kind = findSection(content.getRootId());
  const folder = content.getFolderOrItem()?.getParent();
  // In "A Caves(B Deep(C))", C gives the row of Deep with all its children, B gives Caves, and A
  // gives null, since its parent is the root folder.
  return kind && folder && !folder.isRootFolder() ? makeNodeItem(tree, kind, folder) : null;
}

const makeLeaf = (content: ProjectTreeItemContent): ProjectTreeItem => ({ content, children: null });

/** An empty section says how it is filled. */
function makeSection(
  content: ProjectLabelTreeViewItemContent,
  children: ProjectTreeItem[],
  placeholder?: { id: string; text: MessageDescriptor },
): ProjectTreeItem {
  // A section without a placeholder stays empty when it has no children.
  if (children.length > 0 || !placeholder) return { isRoot: true, content, children };
  const { id, text } = placeholder;
  // The message is a row like the others, but marked, so that it can be told from an item.
  const message = { ...makeLeaf(new ProjectPlaceholderTreeViewItemContent(id, text)), isPlaceholder: true };
  return { isRoot: true, content, children: [message] };
}

/**
 * The header stands for the root folder, and what is in that folder becomes its children.
 */
function makeSectionOfKind(tree: ProjectTree, kind: ProjectSection): ProjectTreeItem {
  const rootFolder = kind.getRootFolder(tree.project);
  // No folder is passed, so addItem falls back on the root folder of the kind.
  const addButton = { id: kind.addItemButtonId, label: kind.addItemLabel, click: () => tree.addItem(kind) };
  const addFolder = {
    label: t('Add a folder'),
    // Position 0 puts the new folder above everything else in the section.
    click: () => tree.addFolder({ folder: rootFolder, position: 0 }),
  };
  return makeSection(
    new ProjectLabelTreeViewItemContent(kind.getRootId(), kind.rootLabel, addButton, [addFolder]),
    makeNodeItems(tree, kind, rootFolder),
    kind.placeholder,
  );
}

function makeExtensionsSection(tree: ProjectTree): ProjectTreeItem {
  const addButton = {
    id: 'project-manager-extension-search-or-create',
    label: msg('Create or search for new extensions'),
    // Opens the search, whose dialog can also create an extension. Nothing is added to the project
    // by the click itself.
    click: () => tree.searchExtensions(),
  };
  return makeSection(
    new ProjectLabelTreeViewItemContent(extensionsRootId, msg('Extensions'), addButton),
    getExtensions(tree.project).map((extension) =>
      makeLeaf(new ExtensionTreeViewItemContent(tree, extension)),
    ),
    { id: 'extensions-placeholder', text: msg('Start by adding a new extension.') },
  );
}

function makeSettingsSection(tree: ProjectTree): ProjectTreeItem {
  // The last argument is for an action that opens a tab, which the project manager would cover.
  // The actions that open a dialog leave it out, and the dashboard closes the project manager by
  // itself.
  const makeAction = (
    id: string,
    label: MessageDescriptor,
    iconName: string,
    run: () => void,
    goToOpenedTab?: () => void,
  ) =>
    makeLeaf(
      new ProjectActionTreeViewItemContent(
        id,
        label,
        `res/icons_default/${iconName}_black.svg`,
        run,
        goToOpenedTab,
      ),
    );
  // The order here is the order on the screen. The dashboard is left out, not disabled, where its
  // service does not exist.
  const settings = [
    makeAction('game-properties', msg('Properties & Icons'), 'properties', () =>
      tree.openDialog({ name: 'project properties', initialTab: 'properties' }),
    ),
    makeAction('global-variables', msg('Global variables'), 'global_variable24', () =>
      tree.openDialog({ name: 'global variables' }),
    ),
    makeAction(
      'resources',
      msg('Resources'),
      'project_resources',
      () => openTab(tree.frame, { kind: 'resources' }),
      () => tree.goToOpenedTab(),
    ),
    ...(hasService('game')
      ? [makeAction('manage', msg('Game Dashboard'), 'graphs', () => tree.screen.openGameDashboard())]
      : []),
  ];
  // The settings are never empty, so they need no placeholder.
  return makeSection(new ProjectLabelTreeViewItemContent('game-settings', msg('Game settings')), settings);
}

/**
 * Scenes are taken out because they come before the extensions. The remaining kinds follow the
 * extensions in the order of projectSections, so a kind added there gets its section without a
 * change here.
 */
const { scene, ...otherKinds } = projectSections;

/** The sections of the project manager, with everything in them. */
export const makeProjectTreeItems = (tree: ProjectTree): ProjectTreeItem[] => [
  makeSettingsSection(tree),
  makeSectionOfKind(tree, scene),
  makeExtensionsSection(tree),
  ...Object.values(otherKinds).map((kind) => makeSectionOfKind(tree, kind)),
];
