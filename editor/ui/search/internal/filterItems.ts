/** What is left of a catalogue after its categories and filters. */

export interface TagsTreeNode {
  name: string;
  children: TagsTreeNode[];
  /** Every tag below the node. */
  allChildrenTags: string[];
  /** Only groups other tags, and is no tag of items. */
  isTagContainerOnly?: boolean;
}

export interface ChosenCategory {
  node: TagsTreeNode;
  parentNodes: TagsTreeNode[];
}

/** What the searches read of an item. */
export interface CatalogueItem {
  name?: string;
  fullName?: string;
  shortDescription?: string;
  tags?: string[];
  category?: string;
  categories?: unknown[];
  tier?: string;
  isInstalled?: boolean;
  /** Marks the header of a category. */
  categoryId?: unknown;
}

export function isInCategory({ tags = [] }: CatalogueItem, { node, parentNodes }: ChosenCategory): boolean {
  if (!node.isTagContainerOnly && !tags.includes(node.name)) return false;
  const containerIndex = parentNodes.findIndex((parent) => parent.isTagContainerOnly);
  const parentsThatCount = containerIndex < 0 ? parentNodes : parentNodes.slice(0, containerIndex);
  return parentsThatCount.every(({ name }) => tags.includes(name));
}

export const hasFilteredTag = (
  { tags = [], categories = [] }: CatalogueItem,
  filters: ReadonlySet<string>,
  read = (tag: string) => tag,
): boolean => [...tags, ...categories].some((tag) => typeof tag === 'string' && filters.has(read(tag)));
