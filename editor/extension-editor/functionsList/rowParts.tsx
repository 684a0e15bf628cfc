/** What several kinds of rows have in common. */
import type { CopiedPart } from '@editor/extensions/edits/ExtensionScope';
import { Clipboard } from '@foundation/Clipboard';
import { type MessageDescriptor, msg } from '@foundation/i18n';
import { SafeExtractor } from '@foundation/SafeExtractor';
import Tooltip from '@mui/material/Tooltip';
import { AddIcon } from '@ui/icons/icons';
import type { IconProps } from '@ui/icons/outlineIcon';
import type { MenuItemTemplate } from '@ui/menus/MenuItemTemplate';
import { makeRowMenuItem } from '@ui/tree/rowMenuItems';
import type { TreeViewItemButton } from '@ui/tree/TreeViewItem';
import type { ComponentType } from 'react';
import type { FunctionsListContext, FunctionsListItem } from './FunctionsListItem';

export const separator: MenuItemTemplate = { type: 'separator' };

export const makeAddButton = (label: MessageDescriptor, click: () => void): TreeViewItemButton => ({
  icon: <AddIcon fontSize="small" />,
  label,
  click,
});

/**
 * An empty section still shows one row, which tells the user how to start.
 */
export const orPlaceholder = (items: FunctionsListItem[], id: string, name: string): FunctionsListItem[] =>
  items.length > 0 ? items : [{ id, name, isPlaceholder: true }];

export const Marker = ({ Icon, tooltip }: { Icon: ComponentType<IconProps>; tooltip: string }) => (
  <Tooltip title={tooltip}>
    <span style={{ display: 'flex', padding: 2, color: 'var(--theme-text-disabled-color)' }}>
      <Icon style={{ fontSize: 16 }} />
    </span>
  </Tooltip>
);

/**
 * The entry stays in the menu but is disabled for items without `rename`, such as the functions
 * that the game calls by name.
 */
export const makeRenameEntry = (list: FunctionsListContext, item: FunctionsListItem): MenuItemTemplate =>
  makeRowMenuItem('rename', () => list.editName(item.id), { enabled: !!item.rename });

export const makeDeleteEntry = (item: FunctionsListItem): MenuItemTemplate =>
  makeRowMenuItem('delete', item.delete);

/**
 * Pasting needs both a `paste` on the item and content of the right kind, so a copied test doesn't
 * enable it on a function.
 */
export const makeClipboardEntries = (
  item: FunctionsListItem,
  clipboard: ItemClipboard,
): MenuItemTemplate[] => [
  makeRowMenuItem('copy', item.copy),
  makeRowMenuItem('cut', item.cut),
  makeRowMenuItem('paste', item.paste, { enabled: clipboard.hasContent() }),
];

/** The clipboard for one function, behavior, object or test. */
export class ItemClipboard {
  constructor(
    private readonly kind: string,
    /** The field that holds the serialized item. */
    private readonly recordKey: string,
  ) {}

  /**
   * `kind` keeps the sorts of items apart: content written under another kind doesn't count.
   */
  hasContent = (): boolean => Clipboard.has(this.kind);

  /**
   * Whether the source is trusted is settled at the time of copying, as the paste may happen in
   * another project.
   */
  write({ editor: { extension, workbench } }: FunctionsListContext, name: string, record: unknown): void {
    Clipboard.set(this.kind, {
      [this.recordKey]: record,
      name,
      extensionName: extension.getName(),
      isTrusted: workbench.extensions.isExtensionTrusted(extension),
    });
  }

  /**
   * Gives `null` unless there is a name and a record. A missing `extensionName` doesn't stop the
   * paste, and a missing `isTrusted` counts as `false`.
   */
  read(): CopiedPart | null {
    const content = Clipboard.get(this.kind);
    const name = SafeExtractor.extractStringProperty(content, 'name');
    const record = SafeExtractor.extractObjectProperty(content, this.recordKey);
    const extensionName = SafeExtractor.extractStringProperty(content, 'extensionName');
    // The flag is plain data that another program could write too, so it counts only when the
    // content is the editor's own.
    const isTrusted = Clipboard.isOwn() && !!SafeExtractor.extractBooleanProperty(content, 'isTrusted');
    // The name is made safe here, but it may still be taken, so `insert` has to find a free one.
    return name && record ? { name: vn.Project.getSafeName(name), record, extensionName, isTrusted } : null;
  }

  /** Users can change the clipboard: when `insert` throws, they are told that its content is damaged. */
  paste<Result>(list: FunctionsListContext, insert: (copied: CopiedPart) => Result): Result | null {
    const copied = this.read();
    try {
      // With nothing to paste, `insert` isn't called and the result is a silent `null`. Only an
      // error leads to the alert.
      return copied && insert(copied);
    } catch (error) {
      console.warn("[FunctionsList] The content of the clipboard can't be read.", error);
      void list.dialogs.showAlert({
        title: msg('Unable to paste'),
        message: msg('The content of the clipboard is damaged. Copy it again.'),
      });
      // The caller gets the same `null` as for an empty clipboard, but `insert` must undo its own
      // partial work before it throws.
      return null;
    }
  }
}
