/*
 * Turns the folders of a scene or custom object into the rows of the objects list, and decides
 * where dragged rows may land. makeSections builds one tree for the target's own objects and,
 * where there is one, another for the global objects above it. Each row keeps its node and its
 * section, and the drop functions need both: they compare the row's section with that of the
 * selected nodes to choose between a move and a change to global.
 */
import type { ObjectFolderOrObject } from '@core/library';
import { canMoveNodesTo, getDropPlace, getNodeName } from '@editor/project/folders';
import { getObjectsListTitlesForScope } from '@editor/project/objects/objectsListTitles';
import { i18n, type MessageDescriptor, t } from '@foundation/i18n';
import type { TreeDropPosition, TreeViewItem } from '@ui/tree/TreeViewItem';
import type { ReactElement } from 'react';
import type { SceneEditor } from '../../model/SceneEditor';
import { areListsLocked, getObjectMetadata, type SceneTarget } from '../../model/SceneTarget';
import { getSelectedNodes, isGlobalNode, moveTo, setAsGlobalObjects } from '../../operations/objects';
import { TextWithHelpLink } from '../properties/sections/PanelParts';

export interface ObjectsListRow extends TreeViewItem {
  id: string;
  /**
   * An element instead of a string occurs for the placeholder of the global section, which
   * contains a help link.
   */
  name: string | ReactElement;
  /** The root folder of the section, for its header and its placeholder. */
  node: ObjectFolderOrObject;
  global: boolean;
  children: ObjectsListRow[] | null;
}

export const getRootRowId = (global: boolean): string => (global ? 'global-objects' : 'scene-objects');

/** Not the name: it changes, and a global object can share it with one of the scene. */
export const getNodeRowId = (node: ObjectFolderOrObject): string => `object-node-${node.ptr}`;

/** The row of an object, or of a folder with all that it holds. */
export function makeNodeRow(
  target: SceneTarget,
  node: ObjectFolderOrObject,
  global: boolean,
): ObjectsListRow {
  // An object has null as children, while an empty folder has an empty array, which keeps the two
  // apart. is3D is a function, so the metadata is looked up only when someone asks.
  const object = node.item;
  return {
    id: getNodeRowId(node),
    name: getNodeName(node),
    node,
    global,
    children: object ? null : node.children.map((child) => makeNodeRow(target, child, global)),
    content: object && { is3D: () => getObjectMetadata(target, object).isRenderedIn3D() },
  };
}

function makeSection(
  target: SceneTarget,
  node: ObjectFolderOrObject,
  global: boolean,
  title: MessageDescriptor,
): ObjectsListRow {
  // It has the root folder as its node, so that a paste or a drop on it goes to the section
  // itself.
  const placeholder: ObjectsListRow = {
    id: global ? 'global-empty-placeholder' : 'scene-empty-placeholder',
    name: global ? (
      <TextWithHelpLink
        id="There is no <0>global object</0> yet."
        helpPagePath="/interface/scene-editor/global-objects/"
      />
    ) : (
      t('Start by adding a new object.')
    ),
    isPlaceholder: true,
    node,
    global,
    children: null,
  };
  // The order of the spreads matters: the id, name and children written after makeNodeRow replace
  // its values. The placeholder takes the place of the children only when the root folder is
  // empty.
  return {
    ...makeNodeRow(target, node, global),
    id: getRootRowId(global),
    name: i18n._(title),
    isRoot: true,
    ...(node.children.length === 0 && { children: [placeholder] }),
  };
}

export function makeSections(target: SceneTarget): ObjectsListRow[] {
  const { localScopeObjectsTitle, higherScopeObjectsTitle } = getObjectsListTitlesForScope(target);
  const globals = target.globalObjectsContainer;
  const own = makeSection(target, target.objectsContainer.rootFolder, false, localScopeObjectsTitle);
  // The global section needs both a container and a title. If either is missing, only the target's
  // own section is shown.
  return globals && higherScopeObjectsTitle
    ? [makeSection(target, globals.rootFolder, true, higherScopeObjectsTitle), own]
    : [own];
}

/** Rows stay in their section, except that objects of the scene can become global. */
export function canMoveSelectionToRow(editor: SceneEditor, row: ObjectsListRow): boolean {
  const nodes = getSelectedNodes(editor);
  // The list of a hidden tab has rows of what was deleted since.
  if (!nodes[0] || row.isRoot || !row.node.isAlive || areListsLocked(editor.target)) return false;
  // Between sections, the only way is from the scene to the global objects, and one folder among
  // the nodes is enough to refuse it. The placeholder of an empty global section accepts such a
  // drop.
  if (row.global !== isGlobalNode(editor, nodes[0])) return row.global && nodes.every(({ item }) => item);
  return !row.isPlaceholder && canMoveNodesTo(nodes, row.node);
}

export function moveSelectionToRow(editor: SceneEditor, row: ObjectsListRow, where: TreeDropPosition): void {
  // The check is repeated at the drop, since the selection or the nodes can have changed since the
  // row was last tested.
  if (!canMoveSelectionToRow(editor, row)) return;
  const nodes = getSelectedNodes(editor);
  // Before or after a root folder is not a place in the list, so a drop on a placeholder counts as
  // inside, whatever the mouse position says.
  const place = getDropPlace(row.node, row.isPlaceholder ? 'inside' : where);
  if (row.global === isGlobalNode(editor, nodes[0]!)) moveTo(editor, nodes, place);
  else setAsGlobalObjects(editor, nodes, place);
}
