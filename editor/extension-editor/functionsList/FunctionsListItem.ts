import type { FunctionFolderOrFunction } from '@core/library';
import type { ExtensionScope } from '@editor/extensions/edits/ExtensionScope';
import type { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import type { MenuItemTemplate } from '@ui/menus/MenuItemTemplate';
import type { TreeDropPosition, TreeViewItem, TreeViewItemButton } from '@ui/tree/TreeViewItem';
import type { ReactNode } from 'react';
import type { ExtensionEditor } from '../model/ExtensionEditor';

/** A row of the functions list: what it showed when it was made, and what can be done with it. */
export interface FunctionsListItem extends TreeViewItem {
  id: string;
  name: string;
  children?: FunctionsListItem[];
  thumbnail?: string;
  getHtmlId?(index: number): string;
  dataset?: Record<string, string>;
  rightButton?: TreeViewItemButton;
  rightComponent?: ReactNode;
  /** Only functions and folders have one. */
  node?: FunctionFolderOrFunction;
  /** The place of a behavior, an object or a test in its list. */
  index?: number;
  /** Rows are only dropped among those of the same container. */
  container?: object;

  buildMenuTemplate?(): MenuItemTemplate[];
  onClick?(): void;
  rename?(newName: string): void;
  delete?(): void;
  copy?(): void;
  cut?(): void;
  paste?(): void;
  moveAt?(target: FunctionsListItem, where: TreeDropPosition): void;
}

/** What rows may ask of the list that shows them. */
export interface FunctionsListContext {
  editor: ExtensionEditor;
  dialogs: ReturnType<typeof useAlertDialogs>;
  getSelectedItem(): FunctionsListItem | undefined;
  /** Selects the row, without changing what the editor shows. */
  selectRow(id: string | null): void;
  /** Opens the rows around it, scrolls to it, and starts renaming it if it can be renamed. */
  editName(id: string): void;
  openItems(ids: string[]): void;
  animateItem(id: string): void;
}

export const getNodeId = (node: FunctionFolderOrFunction): string =>
  node.isFolder() ? `function-folder-${node.ptr}` : `function-${node.getFunction().ptr}`;

/** Null for the extension itself. */
export function getScopeId({ eventsFunction, eventsBasedBehavior, eventsBasedObject }: ExtensionScope) {
  if (eventsFunction) return `function-${eventsFunction.ptr}`;
  if (eventsBasedBehavior) return `behavior-${eventsBasedBehavior.ptr}`;
  return eventsBasedObject ? `object-${eventsBasedObject.ptr}` : null;
}

/** The rows from a root down to the one with this id; empty when there is none. */
export function findPath(items: readonly FunctionsListItem[], id: string | null): FunctionsListItem[] {
  for (const item of items) {
    if (item.id === id) return [item];
    const path = findPath(item.children ?? [], id);
    if (path.length > 0) return [item, ...path];
  }
  return [];
}

export const getParentIds = (items: readonly FunctionsListItem[]): string[] =>
  items.flatMap(({ id, children }) => (children ? [id, ...getParentIds(children)] : []));

export function canDrop(
  dragged: FunctionsListItem,
  target: FunctionsListItem,
  where: TreeDropPosition,
): boolean {
  if (!dragged.container || dragged.container !== target.container || dragged.id === target.id) return false;
  return dragged.node && target.node ? !target.node.isADescendantOf(dragged.node) : where !== 'inside';
}

/** The index that a row of a flat list has after it was dropped. */
export function getIndexAfterDrop(from: number, target: FunctionsListItem, where: TreeDropPosition): number {
  const to = (target.index ?? from) + (where === 'after' ? 1 : 0);
  return to > from ? to - 1 : to;
}
