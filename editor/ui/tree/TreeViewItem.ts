import type { i18n, MessageDescriptor } from '@foundation/i18n';
import type { ReactElement, ReactNode } from 'react';
import type { MenuItemTemplate } from '../menus/MenuItemTemplate';

/** What `TreeView` reads of an item itself. All else comes from the functions that its caller gives. */
export interface TreeViewItem {
  /** The header of a section: opens and closes on a click, and can't be selected or dragged. */
  isRoot?: boolean;
  /** A placeholder in an empty folder. */
  isPlaceholder?: boolean;
  content?: { is3D?: () => boolean };
}

/** A button at the right of a row. */
export interface TreeViewItemButton {
  id?: string;
  icon: ReactElement;
  label: MessageDescriptor;
  click: () => void;
  enabled?: boolean;
  /** Filled, for the primary action. */
  primary?: boolean;
  showPrimaryLabel?: boolean;
}

export type TreeDropPosition = 'before' | 'inside' | 'after';

/**
 * The content of an item, as the lists of the editor write it: the functions given to their tree forward to it.
 * `Content` is the type of their own contents.
 */
export interface TreeViewItemContent<Content = never> {
  getName(): string | ReactElement;
  getId(): string;
  getHtmlId(index: number): string | null;
  getThumbnail(): string | null;
  getDataSet(): Record<string, string> | null;
  getRightButton(translation: typeof i18n): TreeViewItemButton | TreeViewItemButton[] | null;
  renderRightComponent(translation: typeof i18n): ReactNode;
  buildMenuTemplate(translation: typeof i18n, index: number): MenuItemTemplate[];
  onClick(): void;
  rename(newName: string): void;
  edit(): void;
  delete(): void;
  copy(): void;
  cut(): void;
  paste(): void;
  getIndex(): number;
  moveAt(index: number): void;
  isDescendantOf(content: Content): boolean;
  getRootId(): string;
  is3D?(): boolean;
}
