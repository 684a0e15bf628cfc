import { Clipboard } from '@foundation/Clipboard';
import { t } from '@foundation/i18n';
import { reportDamagedClipboard, reportLeftOut } from '@foundation/messageBoxes';
import { SafeExtractor } from '@foundation/SafeExtractor';
import { type FolderNode, type ItemOf, insertFolder, type NodePlace } from '../folders';

interface CopiedFolder<Copy> {
  kind: 'folder';
  name: string;
  children: CopiedNode<Copy>[];
}

/** A folder with all that it holds, or the copy of a single item. */
export type CopiedNode<Copy> = CopiedFolder<Copy> | Copy;

interface CopiedItem {
  /** Anything but "folder". */
  kind: string;
  name: string;
}

const isFolder = <Copy extends CopiedItem>(node: CopiedNode<Copy>): node is CopiedFolder<Copy> =>
  node.kind === 'folder';

interface FolderClipboardFormat<Node extends FolderNode, Copy> {
  clipboardKind: string;
  /** An older kind that holds one item. It is read and never written. */
  singleItem?: { kind: string; toItem?(content: unknown): unknown };
  copyItem(item: ItemOf<Node>): Copy;
  /** Returns null for invalid content: users can change the clipboard. */
  readItem(data: unknown, name: string): Copy | null;
}

/** Copies and pastes items of one kind with their folders. Duplicating is `insert(copy(nodes))`. */
export class FolderClipboard<Node extends FolderNode, Copy extends CopiedItem> {
  constructor(private readonly format: FolderClipboardFormat<Node, Copy>) {}

  copy(nodes: readonly Node[]): CopiedNode<Copy>[] {
    return nodes.map((node) =>
      node.item
        ? this.format.copyItem(node.item)
        : { kind: 'folder', name: node.folderName, children: this.copy(node.children) },
    );
  }

  write(items: CopiedNode<Copy>[]): void {
    if (items.length > 0) Clipboard.set(this.format.clipboardKind, { items });
  }

  /** Doesn't validate the content. */
  canPaste(): boolean {
    const { clipboardKind, singleItem } = this.format;
    return Clipboard.has(clipboardKind) || (!!singleItem && Clipboard.has(singleItem.kind));
  }

  /** Leaves out what is invalid. */
  read(): CopiedNode<Copy>[] {
    const { clipboardKind, singleItem } = this.format;
    if (!singleItem || Clipboard.has(clipboardKind))
      return this.#readNodes(SafeExtractor.extractArrayProperty(Clipboard.get(clipboardKind), 'items'));
    const content = Clipboard.get(singleItem.kind);
    return this.#readNodes([singleItem.toItem?.(content) ?? content]);
  }

  #readNodes(list: unknown[] | null): CopiedNode<Copy>[] {
    return (list ?? []).flatMap((data): CopiedNode<Copy>[] => {
      const name = SafeExtractor.extractStringProperty(data, 'name');
      if (!name) return [];
      if (SafeExtractor.extractStringProperty(data, 'kind') === 'folder') {
        const children = this.#readNodes(SafeExtractor.extractArrayProperty(data, 'children'));
        return [{ kind: 'folder', name, children }];
      }
      const item = this.format.readItem(data, name);
      return item ? [item] : [];
    });
  }

  /** Says what would be pasted. */
  getPasteLabel(): string {
    const nodes = this.read();
    if (nodes.length === 0) return t('Paste');
    return nodes.length === 1
      ? t('Paste "{0}"', { 0: nodes[0]!.name })
      : t('Paste {0} items', { 0: nodes.length });
  }

  /** Returns the new folders and items, without those in the new folders. `insertItem` returns null to skip one. */
  insert(
    nodes: readonly CopiedNode<Copy>[],
    { folder, position }: NodePlace<Node>,
    insertItem: (copy: Copy, place: NodePlace<Node>) => Node | null,
  ): Node[] {
    const inserted: Node[] = [];
    for (const node of nodes) {
      const place = { folder, position: position + inserted.length };
      const created = isFolder(node) ? insertFolder(node.name, place) : insertItem(node, place);
      if (!created) continue;
      if (isFolder(node)) this.insert(node.children, { folder: created, position: 0 }, insertItem);
      inserted.push(created);
    }
    return inserted;
  }

  /**
   * Inserts what the clipboard holds. `insertItem` reports an item that can't be loaded, and returns null for one that
   * doesn't fit: users are told once.
   */
  paste(
    place: NodePlace<Node>,
    insertItem: (copy: Copy, place: NodePlace<Node>, onDamaged: (error: unknown) => void) => Node | null,
  ): Node[] {
    const errors: unknown[] = [];
    const nodes = this.read();
    if (nodes.length === 0 && this.canPaste()) errors.push('There is nothing to paste.');
    const leftOut: string[] = [];
    const inserted = this.insert(nodes, place, (copy, itemPlace) => {
      const formerErrors = errors.length;
      const node = insertItem(copy, itemPlace, (error) => errors.push(error));
      if (!node && errors.length === formerErrors) leftOut.push(copy.name);
      return node;
    });
    if (errors.length > 0) reportDamagedClipboard(errors[0]);
    reportLeftOut(leftOut);
    return inserted;
  }
}
