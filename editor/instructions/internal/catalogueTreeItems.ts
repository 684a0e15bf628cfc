/** Turns catalogue entries into the rows of a `SelectorTreeView`. */
import type { SelectorTreeItem } from '@ui/tree/SelectorTreeItem';
import { Folder } from 'lucide-react';
import { type CatalogueEntry, getEntryKey } from '../catalogue/CatalogueEntry';
import { findInstructionPathInTree, type InstructionsTree, isGroup } from '../catalogue/instructionsTree';
import { findMatchRanges } from '../catalogue/searchCatalogue';

const toHtmlName = (type: string) => type.replaceAll(':', '-');

const getGroupItemId = (groupName: string, parentId?: string) =>
  `${parentId ? `${parentId}-` : ''}instruction-group-${groupName}`;

const getGroupIcon = (groupName: string) =>
  vn.JsPlatform.get().getInstructionOrExpressionGroupMetadata(groupName).getIcon();

function getEntryItem<Entry extends CatalogueEntry>(entry: Entry): SelectorTreeItem<Entry> {
  const objectType = entry.scope.objectMetadata?.name;
  return {
    id: getEntryKey(entry),
    name: entry.displayedName,
    thumbnail: entry.iconFilename,
    // In-app tutorials point at rows through these.
    htmlId: `instruction-item-${toHtmlName(entry.type)}`,
    dataset: {
      instructionType: toHtmlName(entry.type),
      ...(objectType && { object: `${toHtmlName(objectType)}-` }),
    },
    choice: entry,
    ignoresSearch: true,
  };
}

export const getSearchResultItem = <Entry extends CatalogueEntry>(
  entry: Entry,
  searchText: string,
): SelectorTreeItem<Entry> => ({
  ...getEntryItem(entry),
  nameMatches: findMatchRanges(entry.displayedName, searchText),
  description: entry.fullGroupName,
  descriptionMatches: findMatchRanges(entry.fullGroupName, searchText),
});

/** In-app tutorials tell the results of an object's list from those of the first search by this id. */
export const getInstructionOrExpressionListItemId = ({ type, scope }: CatalogueEntry): string =>
  `instruction-or-expression-${toHtmlName([scope.objectMetadata?.name, type].filter(Boolean).join('-'))}`;

/** First-level groups become headings. Deeper groups without an icon take that of the group above them. */
export function getTreeItems<Entry extends CatalogueEntry>(
  tree: InstructionsTree<Entry>,
  parent?: { id: string; icon: string },
): SelectorTreeItem<Entry>[] {
  return tree.flatMap((node) => {
    if (!isGroup(node)) return getEntryItem(node);
    const { groupName } = node;
    const id = getGroupItemId(groupName, parent?.id);
    const icon = getGroupIcon(groupName) || parent?.icon || '';
    const children = getTreeItems(node.children, { id, icon });
    if (!groupName) return children;
    const look = parent ? { thumbnail: icon, icon: Folder } : { isRoot: true };
    return { id, name: groupName, dataset: { group: groupName }, children, ...look };
  });
}

/** The first-level groups, and those that lead to the selected type. */
export function getInitiallyOpenedIds(
  tree: InstructionsTree<CatalogueEntry>,
  selectedType: string,
): string[] {
  const pathIds: string[] = [];
  for (const groupName of findInstructionPathInTree(tree, selectedType) ?? [])
    pathIds.push(getGroupItemId(groupName, pathIds.at(-1)));
  return [...tree.filter(isGroup).map(({ groupName }) => getGroupItemId(groupName)), ...pathIds];
}
