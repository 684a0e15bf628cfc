/*
 * The header row of a section, with an optional button that adds an item. The same button
 * definition also supplies the first entry of the row's menu.
 */
import { i18n, type MessageDescriptor } from '@foundation/i18n';
import { AddIcon } from '@ui/icons/icons';
import type { MenuItemTemplate } from '@ui/menus/MenuItemTemplate';
import type { TreeViewItemButton } from '@ui/tree/TreeViewItem';
import { ProjectTreeItemContent } from './ProjectTreeItem';

interface AddButton {
  id: string;
  label: MessageDescriptor;
  click: () => void;
}

/** Heads a section. */
export class ProjectLabelTreeViewItemContent extends ProjectTreeItemContent {
  constructor(
    private readonly id: string,
    private readonly label: MessageDescriptor,
    private readonly addButton?: AddButton,
    private readonly otherMenuItems: MenuItemTemplate[] = [],
  ) {
    super();
  }

  getId(): string {
    return this.id;
  }
  getName(): string {
    return i18n._(this.label);
  }
  /**
   * The label stays a descriptor here, whereas the menu below needs it translated.
   */
  override getRightButton(): TreeViewItemButton | null {
    return this.addButton ? { ...this.addButton, icon: <AddIcon fontSize="small" /> } : null;
  }
  override buildMenuTemplate(): MenuItemTemplate[] {
    // Without an add button there is no menu at all, even if other entries were passed.
    if (!this.addButton) return [];
    const { label, click } = this.addButton;
    return [{ label: i18n._(label), click }, ...this.otherMenuItems];
  }
}
