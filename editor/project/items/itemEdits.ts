/** Adds, renames and deletes what a project keeps in folders, for the user and for tools alike. */
import type { Project } from '@core/library';
import { getPlaceAfter, type NodePlace } from '@editor/project/folders';
import { serializeToJSObject, unserializeFromJSObject } from '@editor/project/serialization/serialization';
import { generateUniqueName } from '@foundation/generateUniqueName';
import { t } from '@foundation/i18n';
import { type EditOptions, edit, refactorWithSteps } from '../edits/edit';
import type { ProjectItemReference } from './ProjectItemChange';
import { type ProjectItem, type ProjectItemNode, synchronizeSceneOrder } from './ProjectItemNode';
import { getItemList, type ProjectItemKind } from './projectItemKinds';

/** Reports that items of the project were added, renamed, moved or deleted. */
export const editItems = <Result = void>(
  project: Project,
  change?: () => Result,
  options?: EditOptions,
): Result => edit({ kind: 'projectItems', place: { project } }, change, options);

const getFreeName = (project: Project, kind: ProjectItemKind, name: string): string =>
  generateUniqueName(name, (candidate) => kind.hasItemNamed(project, candidate));

/** The core library has put the item somewhere in the root folder. */
function putNewItem(
  project: Project,
  kind: ProjectItemKind,
  item: ProjectItem,
  { folder, position }: NodePlace<ProjectItemNode>,
): ProjectItemNode {
  const node = kind.getRootFolder(project).getItemNamed(item.getName());
  folder.moveFolderOrItemToAnotherFolder(node, folder, position);
  return node;
}

/** Adds an item at the end of the folder. A name that is taken gets a number. */
export function addItem(
  project: Project,
  kind: ProjectItemKind,
  wantedName: string,
  folder: ProjectItemNode = kind.getRootFolder(project),
  options?: EditOptions,
): ProjectItemNode {
  const name = getFreeName(project, kind, wantedName);
  const add = () => {
    const item = kind.insertItem(project, name);
    kind.initializeNewItem?.(project, item);
    const node = putNewItem(project, kind, item, { folder, position: folder.getChildrenCount() });
    synchronizeSceneOrder(project);
    return node;
  };
  return editItems(project, add, { ...options, items: [{ from: null, to: { kind: kind.name, name } }] });
}

/** Returns null when the record is damaged. The caller reports the new item with `reportNewItems`. */
export function insertSerializedItem(
  project: Project,
  kind: ProjectItemKind,
  name: string,
  record: object,
  place: NodePlace<ProjectItemNode>,
  onDamaged?: (error: unknown) => void,
): ProjectItemNode | null {
  const freeName = getFreeName(project, kind, name);
  const item = kind.insertItem(project, freeName);
  try {
    unserializeFromJSObject(item, record, 'unserializeFrom', project);
  } catch (error) {
    console.warn(`"${name}" can't be read, and was left out.`, error);
    onDamaged?.(error);
    kind.removeItem(project, freeName);
    return null;
  }
  // The record has the name of the original.
  item.setName(freeName);
  kind.completeLoadedItem?.(project, item);
  return putNewItem(project, kind, item, place);
}

export function reportNewItems(
  project: Project,
  kind: ProjectItemKind,
  items: readonly ProjectItem[],
  options?: EditOptions,
): void {
  const added = items.map((item) => ({ from: null, to: { kind: kind.name, name: item.getName() } }));
  editItems(project, () => synchronizeSceneOrder(project), { ...options, items: added });
}

/** The copy stands right after the original. */
export function duplicateItem(
  project: Project,
  kind: ProjectItemKind,
  name: string,
  options?: EditOptions,
): ProjectItemNode {
  const node = kind.getRootFolder(project).getItemNamed(name);
  const record = serializeToJSObject(node.getItem()) as object;
  const copy = insertSerializedItem(project, kind, name, record, getPlaceAfter(node));
  if (!copy) throw new Error(`"${name}" can't be copied.`);
  reportNewItems(project, kind, [copy.getItem()], options);
  return copy;
}

/**
 * Renames the item and every reference to it. Returns its new name: a name that is taken gets a number, and an item
 * without one is called "Unnamed".
 */
export function renameItem(
  project: Project,
  item: ProjectItemReference,
  wantedName: string,
  options?: EditOptions,
): string {
  const list = getItemList(project, item);
  if (wantedName === item.name || !list?.has(item.name)) return item.name;
  const name = generateUniqueName(wantedName || t('Unnamed'), list.has);
  editItems(project, () => refactorWithSteps([item.name], () => list.rename(item.name, name)), {
    ...options,
    refactors: item.kind !== 'gameplay-test',
    items: [{ from: item, to: { ...item, name } }],
  });
  return name;
}

export function removeItems(
  project: Project,
  items: readonly ProjectItemReference[],
  options?: EditOptions,
): void {
  const remove = () => {
    for (const item of items) getItemList(project, item)?.remove(item.name);
  };
  editItems(project, remove, { ...options, items: items.map((from) => ({ from, to: null })) });
}
