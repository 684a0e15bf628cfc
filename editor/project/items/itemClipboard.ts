/*
 * Copies and pastes the scenes, tests and other items that a project keeps in folders, together
 * with the folders. The folder clipboard handles the tree, while the functions here say how one
 * item is written, read back and inserted. Pasting inserts everything first, then reports it as
 * one edit, and last looks for files that the pasted objects miss.
 */
import type { Project } from '@core/library';
import { getItemsInside, type NodePlace } from '@editor/project/folders';
import { FolderClipboard } from '@editor/project/lists/FolderClipboard';
import { reportMissingFiles } from '@editor/project/objects/reportMissingFiles';
import { serializeToJSObject } from '@editor/project/serialization/serialization';
import { SafeExtractor } from '@foundation/SafeExtractor';
import { insertSerializedItem, reportNewItems } from './itemEdits';
import type { ProjectItemNode } from './ProjectItemNode';
import type { ProjectItemKind } from './projectItemKinds';

/**
 * The name stands beside the serialized item, so a free name can be chosen before the item is
 * read.
 */
interface CopiedProjectItem {
  kind: 'item';
  name: string;
  item: object;
}

/**
 * Made anew for each call, from the kind alone.
 */
const getClipboard = ({ clipboardKind, singleItemClipboard }: ProjectItemKind) =>
  new FolderClipboard<ProjectItemNode, CopiedProjectItem>({
    clipboardKind,
    singleItem: {
      kind: singleItemClipboard.kind,
      // Reads the other format, in which a single item is stored under a property of its own, such
      // as `test` for a gameplay test.
      toItem: (content) => ({
        name: SafeExtractor.extractStringProperty(content, 'name'),
        item: SafeExtractor.extractObjectProperty(content, singleItemClipboard.itemProperty),
      }),
    },
    // Serialized while copying, so the item can be changed or deleted before it is pasted.
    copyItem: (item) => ({ kind: 'item', name: item.getName(), item: serializeToJSObject(item) as object }),
    // Gives nothing when the record has no object under `item`.
    readItem(data, name) {
      const item = SafeExtractor.extractObjectProperty(data, 'item');
      return item && { kind: 'item', name, item };
    },
  });

export function copyNodes(kind: ProjectItemKind, nodes: ProjectItemNode[]): void {
  const clipboard = getClipboard(kind);
  clipboard.write(clipboard.copy(nodes));
}

export const canPaste = (kind: ProjectItemKind): boolean => getClipboard(kind).canPaste();

export const getPasteLabel = (kind: ProjectItemKind): string => getClipboard(kind).getPasteLabel();

/** Returns the new folders and items, without those that are in the new folders. */
export function pasteNodes(
  project: Project,
  kind: ProjectItemKind,
  destination: NodePlace<ProjectItemNode>,
): ProjectItemNode[] {
  const clipboard = getClipboard(kind);
  const nodes = clipboard.paste(destination, ({ name, item }, place, onDamaged) =>
    insertSerializedItem(project, kind, name, item, place, onDamaged),
  );
  // Includes the items inside of pasted folders, which `nodes` doesn't list by themselves.
  const items = getItemsInside(nodes);
  // When nothing could be pasted, no edit is reported.
  if (nodes.length > 0) reportNewItems(project, kind, items);
  // Only scenes have objects.
  reportMissingFiles(
    project,
    items.flatMap((item) => ('objects' in item ? item.objects.objects : [])),
  );
  return nodes;
}
