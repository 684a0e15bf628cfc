import { removeItems } from '@editor/project/items/itemEdits';
import type { ProjectItem } from '@editor/project/items/ProjectItemNode';
import type { ProjectItemKindName } from '@editor/project/items/projectItemKinds';
import { escapeMarkdown } from '@foundation/text/escapeMarkdown';
import type { Frame } from '../state/Frame';
import { removalQuestions } from './removalQuestions';

export interface DeletionOptions {
  /** Given when a folder is deleted with all that it holds. */
  folderName?: string;
  /** Given for the tests of an extension. */
  extensionName?: string;
  /** Called once the user has confirmed, while the items are still there. */
  onConfirmed?(): void;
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

/** Asks first. Returns whether the user confirmed. */
export async function deleteProjectItems(
  { store, getServices }: Frame,
  kind: ProjectItemKindName,
  items: ProjectItem[],
  { folderName, extensionName, onConfirmed }: DeletionOptions = {},
): Promise<boolean> {
  const { currentProject: project } = store.getState();
  if (!project || items.length === 0) return false;
  const isConfirmed = await getServices().dialogs.showDeleteConfirmation(
    getQuestion(kind, items, folderName),
  );
  if (!isConfirmed || store.getState().currentProject !== project) return false;
  // Something else may have deleted some while the question was open.
  const remaining = items.filter((item) => item.isAlive);
  if (remaining.length > 0) onConfirmed?.();
  removeItems(
    project,
    remaining.map((item) => ({ kind, name: item.getName(), extensionName })),
  );
  return true;
}
