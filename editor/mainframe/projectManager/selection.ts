import { getTopMostNodes } from '@editor/project/folders';
import type { ProjectItemNode } from '@editor/project/items/ProjectItemNode';
import { findSection, type ProjectSection } from './projectSections';
import type { ProjectTreeItem } from './rows/ProjectTreeItem';

/** Restricts the tree's selection to rows of one section. Null if nothing changes. */
export function limitSelection(
  newSelection: ProjectTreeItem[],
  removedItems: ProjectTreeItem[],
): ProjectTreeItem[] | null {
  const [first] = newSelection;
  if (!first) return [];
  if (first.isRoot) return null;
  return newSelection.filter(
    ({ content }) =>
      content.getRootId() === first.content.getRootId() &&
      !removedItems.some((removed) => content.isDescendantOf(removed.content)),
  );
}

/** Collapsing a row deselects its descendants. */
export const withoutItemsInside = (
  selection: ProjectTreeItem[],
  closed: ProjectTreeItem,
): ProjectTreeItem[] => selection.filter(({ content }) => !content.isDescendantOf(closed.content));

export interface SelectedNodes {
  kind: ProjectSection;
  /** Without those inside of others. */
  nodes: ProjectItemNode[];
}

/** Null when what is selected can't be in folders. */
export function getSelectedNodes(selection: ProjectTreeItem[]): SelectedNodes | null {
  const kind = selection[0] ? findSection(selection[0].content.getRootId()) : null;
  const nodes = getTopMostNodes(selection.flatMap(({ content }) => content.getFolderOrItem() ?? []));
  return kind && nodes.length > 0 ? { kind, nodes } : null;
}

/** Rows stay in their section, and can't go into themselves. Extensions move one at a time. */
export function canDropSelection(
  selection: ProjectTreeItem[],
  { content: target }: ProjectTreeItem,
): boolean {
  const rootId = target.getRootId();
  if (!rootId || selection.length === 0 || (selection.length > 1 && !findSection(rootId))) return false;
  return selection.every(
    ({ content }) =>
      content.getRootId() === rootId && content.getId() !== target.getId() && !target.isDescendantOf(content),
  );
}
