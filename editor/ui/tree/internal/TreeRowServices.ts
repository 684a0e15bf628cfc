import type { ReactNode } from 'react';
import type { createDragSourceAndDropTarget } from '../../dragAndDrop/createDragSourceAndDropTarget';
import type { TreeDropPosition, TreeViewItem, TreeViewItemButton } from '../TreeViewItem';
import type { TreeNode } from './flattenTree';

/** Shared by all rows of a tree. When it changes, all rows re-render. */
export interface TreeRowServices<Item extends TreeViewItem> {
  treeId: string;
  indentation: number;
  /** Drag items carry no data for a custom drag layer. */
  forceDefaultDraggingPreview: boolean;
  isMobile: boolean;
  DragSourceAndDropTarget: ReturnType<typeof createDragSourceAndDropTarget<DraggedTreeItem>>;

  getItemHtmlId?: (item: Item, index: number) => string | null | undefined;
  getItemThumbnail?: (item: Item) => string | null | undefined;
  getItemDataset?: (item: Item) => Record<string, string> | null | undefined;
  getItemRightButton?: (item: Item) => TreeViewItemButton | TreeViewItemButton[] | null | undefined;
  renderRightComponent?: (item: Item) => ReactNode;
  shouldHideMenuIcon?: (item: Item) => boolean;

  onToggle: (node: TreeNode<Item>) => void;
  onClick: (node: TreeNode<Item>, event: Pick<MouseEvent, 'shiftKey' | 'ctrlKey' | 'metaKey'>) => void;
  onDoubleClick: (node: TreeNode<Item>) => void;
  onOpenMenu: (node: TreeNode<Item>, index: number, position: { clientX: number; clientY: number }) => void;
  onBeginDrag: (node: TreeNode<Item>) => DraggedTreeItem;
  canDrop: (item: Item, position: TreeDropPosition) => boolean;
  onDrop: (item: Item, position: TreeDropPosition) => void;
  /** Null when the user cancelled. */
  onEndRenaming: (node: TreeNode<Item>, name: string) => void;
  onRenamingInputGone: () => void;
}

/** The drag item of a row: empty except for leaves. */
export interface DraggedTreeItem {
  name?: string;
  thumbnail?: string;
  is3D?: boolean;
}

export const getRowElementId = <Item extends TreeViewItem>(
  { treeId, getItemHtmlId }: Pick<TreeRowServices<Item>, 'treeId' | 'getItemHtmlId'>,
  { item }: TreeNode<Item>,
  index: number,
): string => getItemHtmlId?.(item, index) ?? `${treeId}-${index}`;

/** Whether the drag item describes the row, so that the editor's drag layer can render it. */
export const hasDragPayload = <Item extends TreeViewItem>(
  { canHaveChildren, name }: TreeNode<Item>,
  { forceDefaultDraggingPreview }: Pick<TreeRowServices<Item>, 'forceDefaultDraggingPreview'>,
): boolean => !forceDefaultDraggingPreview && !canHaveChildren && typeof name === 'string';
