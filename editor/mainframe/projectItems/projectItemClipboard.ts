/*
 * Copies project items, with the folders around them, to the clipboard and pastes them elsewhere
 * in the tree. Copying turns tree nodes into plain objects. Pasting reads these back through
 * checks that drop malformed entries, then inserts the rest one after the other. The kind passed
 * in names two clipboard formats: the list, which is written and read here, and the single item,
 * which is only read. The paste label uses the same reading as the paste itself, so both see the
 * same entries.
 */
import type { Project } from '@core/library';
import { serializeToJSObject } from '@editor/project/serialization/serialization';
import { Clipboard } from '@foundation/Clipboard';
import { t } from '@foundation/i18n';
import { SafeExtractor } from '@foundation/SafeExtractor';
import { insertFolder, insertItemFromSerializedContent } from './insertNodes';
import type { NodePlace } from './moveNodes';
import { getChildren, type ProjectItemNode } from './ProjectItemNode';
import type { ProjectItemKind } from './projectItemKinds';

/** A folder with all that it holds, or a single item. */
export type ProjectItemClipboardNode =
  | { kind: 'folder'; name: string; children: ProjectItemClipboardNode[] }
  | { kind: 'item'; name: string; item: object };

/**
 * Recurses into folders, so a copied folder keeps its whole tree. Items are serialized on copying,
 * so pasting needs nothing from the original nodes.
 */
const toClipboardNode = (node: ProjectItemNode): ProjectItemClipboardNode =>
  node.isFolder()
    ? { kind: 'folder', name: node.getFolderName(), children: getChildren(node).map(toClipboardNode) }
    : { kind: 'item', name: node.getItem().getName(), item: serializeToJSObject(node.getItem()) as object };

export const copyNodes = (kind: ProjectItemKind, nodes: ProjectItemNode[]): void =>
  Clipboard.set(kind.clipboardKind, { items: nodes.map(toClipboardNode) });

const isNode = (node: ProjectItemClipboardNode | null): node is ProjectItemClipboardNode => node !== null;
const readNodes = (list: unknown[] | null): ProjectItemClipboardNode[] =>
  (list ?? []).map(readNode).filter(isNode);

/** Null for invalid content: users can change the clipboard. */
function readNode(data: unknown): ProjectItemClipboardNode | null {
  const name = SafeExtractor.extractStringProperty(data, 'name');
  if (name === null) return null;
  // Anything that isn't marked as a folder is read as an item, so content without a kind is
  // accepted too.
  if (SafeExtractor.extractStringProperty(data, 'kind') === 'folder')
    return {
      kind: 'folder',
      name,
      children: readNodes(SafeExtractor.extractArrayProperty(data, 'children')),
    };
  const item = SafeExtractor.extractObjectProperty(data, 'item');
  // Null when the item is missing, which makes readNodes drop the entry but keep its siblings.
  return item && { kind: 'item', name, item };
}

function readClipboard({ clipboardKind, singleItemClipboard }: ProjectItemKind): ProjectItemClipboardNode[] {
  // The list wins when both formats are present, even if none of its entries turn out to be valid.
  if (Clipboard.has(clipboardKind))
    return readNodes(SafeExtractor.extractArrayProperty(Clipboard.get(clipboardKind), 'items'));
  const content = Clipboard.get(singleItemClipboard.kind);
  const item = SafeExtractor.extractObjectProperty(content, singleItemClipboard.itemProperty);
  // Wrapped as an entry without a kind, so that it passes the same checks as a list. A missing
  // name or item gives an empty list.
  return readNodes([{ name: SafeExtractor.extractStringProperty(content, 'name'), item }]);
}

/**
 * Looks only at which formats are present, not at their content: it can be true while the label is
 * a plain "Paste" and nothing gets inserted.
 */
export const canPaste = ({ clipboardKind, singleItemClipboard }: ProjectItemKind): boolean =>
  Clipboard.has(clipboardKind) || Clipboard.has(singleItemClipboard.kind);

/** Says what would be pasted. */
export function getPasteLabel(kind: ProjectItemKind): string {
  const nodes = readClipboard(kind);
  if (nodes.length === 0) return t('Paste');
  return nodes.length === 1
    ? t('Paste "{0}"', { 0: nodes[0]!.name })
    : t('Paste {0} items', { 0: nodes.length });
}

function insertClipboardNodes(
  project: Project,
  kind: ProjectItemKind,
  nodes: ProjectItemClipboardNode[],
  { folder, position }: NodePlace,
): ProjectItemNode[] {
  const inserted: ProjectItemNode[] = [];
  for (const node of nodes) {
    // Counts what was really inserted, so a refused item leaves no gap. From position 4 with the
    // second of three items refused, the places are 4, 5 and 5 again.
    const place = { folder, position: position + inserted.length };
    if (node.kind === 'folder') {
      const newFolder = insertFolder(node.name, place);
      // The folder has to exist before its children, whose positions start again at 0 inside it.
      insertClipboardNodes(project, kind, node.children, { folder: newFolder, position: 0 });
      inserted.push(newFolder);
    } else {
      const item = insertItemFromSerializedContent(project, kind, node.name, node.item, place);
      if (item) inserted.push(item);
    }
  }
  return inserted;
}

/** Returns the new folders and items, without those that are in the new folders. */
export const pasteNodes = (project: Project, kind: ProjectItemKind, place: NodePlace): ProjectItemNode[] =>
  insertClipboardNodes(project, kind, readClipboard(kind), place);
