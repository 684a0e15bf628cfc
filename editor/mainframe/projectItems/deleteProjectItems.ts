import type { ExternalEvents, ExternalLayout, Layout, Project, Test } from '@core/library';
import { getGameplayTestProjectItemName, getGameplayTestsContainer } from '@editor/preview/gameplayTests';
import type { GameplayTestScope } from '@editor/project/projectItemChanges';
import { removeScene } from '@editor/project/sceneEdits';
import { escapeMarkdown } from '@foundation/text/escapeMarkdown';
import type { EditorTabsState } from '../EditorTabsState';
import type { Frame } from '../state/Frame';
import { forgetPreviewStart } from '../state/PreviewState';
import { closeItemTabs, closeLayoutTabs } from '../tabs/closeEditorTabs';
import { markProjectChanged } from './afterChange';
import type { ProjectItem } from './ProjectItemNode';
import { type ProjectItemKindName, projectItemKinds } from './projectItemKinds';
import { removalQuestions } from './removalQuestions';

export interface DeletionOptions {
  /** Given when a folder is deleted with all that it holds. */
  folderName?: string;
}

interface Removal<Item extends ProjectItem> {
  kind: ProjectItemKindName;
  closeTabs(tabs: EditorTabsState, item: Item): EditorTabsState;
  /** Overrides the default removal from the project. */
  remove?(project: Project, item: Item): void;
}

const getQuestion = (kind: ProjectItemKindName, items: ProjectItem[], folderName?: string) => {
  const questions = removalQuestions[kind];
  const names = items.map((item) => escapeMarkdown(item.getName())).join(', ');
  const [{ title, message }, details] =
    folderName !== undefined
      ? [questions.folder, names]
      : [items.length === 1 ? questions.single : questions.several, items.length];
  return { title, message: { ...message, values: { 0: details } } };
};

/** Returns whether the user confirmed. No editor shows an item any more when it is removed. */
async function deleteItems<Item extends ProjectItem>(
  frame: Frame,
  items: Item[],
  { folderName }: DeletionOptions,
  { kind, closeTabs, remove }: Removal<Item>,
): Promise<boolean> {
  const { store, getServices } = frame;
  const { currentProject: project } = store.getState();
  if (!project || items.length === 0) return false;
  const isConfirmed = await getServices().dialogs.showDeleteConfirmation(
    getQuestion(kind, items, folderName),
  );
  if (!isConfirmed || store.getState().currentProject !== project) return false;

  // Something else may have deleted some while the question was open.
  const remaining = items.filter((item) => item.isAlive);
  store.updateAndRender(({ editorTabs }) => ({ editorTabs: remaining.reduce(closeTabs, editorTabs) }));
  for (const item of remaining) {
    if (remove) remove(project, item);
    else projectItemKinds[kind].removeItem(project, item.getName());
  }
  markProjectChanged(project);
  return true;
}

export const deleteLayouts = (frame: Frame, scenes: Layout[], options: DeletionOptions = {}) =>
  deleteItems(frame, scenes, options, {
    kind: 'scene',
    closeTabs: closeLayoutTabs,
    remove(project, scene) {
      const name = scene.getName();
      removeScene(project, name);
      forgetPreviewStart(frame, 'scene', name);
    },
  });

export const deleteExternalLayouts = (
  frame: Frame,
  layouts: ExternalLayout[],
  options: DeletionOptions = {},
) =>
  deleteItems(frame, layouts, options, {
    kind: 'external-layout',
    closeTabs: (tabs, layout) => closeItemTabs(tabs, ['external layout'], layout.getName()),
    remove(project, layout) {
      const name = layout.getName();
      project.removeExternalLayout(name);
      forgetPreviewStart(frame, 'external-layout', name);
    },
  });

export const deleteExternalEventsList = (
  frame: Frame,
  externalEvents: ExternalEvents[],
  options: DeletionOptions = {},
) =>
  deleteItems(frame, externalEvents, options, {
    kind: 'external-events',
    closeTabs: (tabs, events) => closeItemTabs(tabs, ['external events'], events.getName()),
  });

export const deleteGameplayTests = (
  frame: Frame,
  scope: GameplayTestScope,
  tests: Test[],
  options: DeletionOptions = {},
) =>
  deleteItems(frame, tests, options, {
    kind: 'gameplay-test',
    closeTabs: (tabs, test) =>
      closeItemTabs(tabs, ['gameplay-test'], getGameplayTestProjectItemName(scope, test.getName())),
    remove: (project, test) => getGameplayTestsContainer(project, scope)?.removeTest(test.getName()),
  });

/** The same for code that doesn't know of what kind the items are. */
export const deleteItemsOfKind: Record<
  ProjectItemKindName,
  (frame: Frame, items: ProjectItem[], options: DeletionOptions) => Promise<boolean>
> = {
  scene: (frame, items, options) => deleteLayouts(frame, items as Layout[], options),
  'external-layout': (frame, items, options) =>
    deleteExternalLayouts(frame, items as ExternalLayout[], options),
  'external-events': (frame, items, options) =>
    deleteExternalEventsList(frame, items as ExternalEvents[], options),
  'gameplay-test': (frame, items, options) =>
    deleteGameplayTests(frame, { type: 'project' }, items as Test[], options),
};
