/*
 * Adds items to the project, whether new, read from a record or copied from a scene, and puts
 * their nodes where they belong in the folders. Each way picks a free name, lets the kind insert
 * the item and then moves the node to its place. A copy is made by writing the scene to a record
 * and reading that as a new item.
 */
import type { Layout, Project } from '@core/library';
import { getPlaceAfter, type NodePlace } from '@editor/project/folders';
import { serializeToJSObject, unserializeFromJSObject } from '@editor/project/serialization/serialization';
import { generateUniqueName } from '@foundation/generateUniqueName';
import type { ProjectItem, ProjectItemNode } from './ProjectItemNode';
import { type ProjectItemKind, projectItemKinds } from './projectItemKinds';

const getFreeName = (project: Project, kind: ProjectItemKind, name: string): string =>
  generateUniqueName(name, (candidate) => kind.hasItemNamed(project, candidate));

/** The core library has put the item somewhere in the root folder. */
function putNewItem(
  project: Project,
  kind: ProjectItemKind,
  item: ProjectItem,
  { folder, position }: NodePlace<ProjectItemNode>,
): ProjectItemNode {
  // Looks the node up by the item's present name, so the name must be final by now.
  const node = kind.getRootFolder(project).getItemNamed(item.getName());
  folder.moveFolderOrItemToAnotherFolder(node, folder, position);
  return node;
}

/** At the end of the folder. */
export function insertNewItem(
  project: Project,
  kind: ProjectItemKind,
  name: string,
  folder: ProjectItemNode,
): ProjectItemNode {
  const item = kind.insertItem(project, getFreeName(project, kind, name));
  kind.initializeNewItem?.(project, item);
  return putNewItem(project, kind, item, { folder, position: folder.getChildrenCount() });
}

/** Null when the record is damaged. */
export function insertItemFromSerializedContent(
  project: Project,
  kind: ProjectItemKind,
  name: string,
  record: object,
  place: NodePlace<ProjectItemNode>,
): ProjectItemNode | null {
  const freeName = getFreeName(project, kind, name);
  // The item has to exist before a record can be read into it.
  const item = kind.insertItem(project, freeName);
  try {
    unserializeFromJSObject(item, record, 'unserializeFrom', project);
  } catch (error) {
    console.warn(`"${name}" can't be read, and was left out.`, error);
    kind.removeItem(project, freeName);
    return null;
  }
  // The record has the name of the original.
  item.setName(freeName);
  // Comes after the name is set, so this step already sees the final one.
  kind.completeLoadedItem?.(project, item);
  return putNewItem(project, kind, item, place);
}

/** The copy stands right after the scene. */
export function duplicateScene(project: Project, node: ProjectItemNode): ProjectItemNode | null {
  const scene = node.getItem() as Layout;
  // Taken from the original's node before the copy is inserted.
  const place = getPlaceAfter(node);
  const record = serializeToJSObject(scene) as object;
  return insertItemFromSerializedContent(project, projectItemKinds.scene, scene.getName(), record, place);
}
