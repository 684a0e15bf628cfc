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
  name: string | ReactElement;
  /** The root folder of the section, for its header and its placeholder. */
  node: ObjectFolderOrObject;
  global: boolean;
  children: ObjectsListRow[] | null;
}

export const getRootRowId = (global: boolean): string => (global ? 'global-objects' : 'scene-objects');

/** Not the name: it changes, and a global object can share it with one of the scene. */
export const getNodeRowId = (node: ObjectFolderOrObject): string => `object-node-${node.ptr}`;

/** Made for all objects whenever one changes: what only a shown row needs is read from its node. */
class NodeRow implements ObjectsListRow {
  readonly children: ObjectsListRow[] | null;

  constructor(
    private readonly target: SceneTarget,
    readonly node: ObjectFolderOrObject,
    readonly global: boolean,
  ) {
    this.children = node.item ? null : node.children.map((child) => new NodeRow(target, child, global));
  }

  get id(): string {
    return getNodeRowId(this.node);
  }
  get name(): string {
    return getNodeName(this.node);
  }
  get content() {
    const { item } = this.node;
    return item && { is3D: () => getObjectMetadata(this.target, item).isRenderedIn3D() };
  }
}

/** The row of an object, or of a folder with all that it holds. */
export const makeNodeRow = (
  target: SceneTarget,
  node: ObjectFolderOrObject,
  global: boolean,
): ObjectsListRow => new NodeRow(target, node, global);

function makeSection(
  target: SceneTarget,
  node: ObjectFolderOrObject,
  global: boolean,
  title: MessageDescriptor,
): ObjectsListRow {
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
  const { children } = makeNodeRow(target, node, global);
  return {
    id: getRootRowId(global),
    name: i18n._(title),
    isRoot: true,
    node,
    global,
    children: children?.length ? children : [placeholder],
  };
}

export function makeSections(target: SceneTarget): ObjectsListRow[] {
  const { localScopeObjectsTitle, higherScopeObjectsTitle } = getObjectsListTitlesForScope(target);
  const globals = target.globalObjectsContainer;
  const own = makeSection(target, target.objectsContainer.rootFolder, false, localScopeObjectsTitle);
  return globals && higherScopeObjectsTitle
    ? [makeSection(target, globals.rootFolder, true, higherScopeObjectsTitle), own]
    : [own];
}

/** Rows stay in their section, except that objects of the scene can become global. */
export function canMoveSelectionToRow(editor: SceneEditor, row: ObjectsListRow): boolean {
  const nodes = getSelectedNodes(editor);
  if (!nodes[0] || row.isRoot || areListsLocked(editor.target)) return false;
  if (row.global !== isGlobalNode(editor, nodes[0])) return row.global && nodes.every(({ item }) => item);
  return !row.isPlaceholder && canMoveNodesTo(nodes, row.node);
}

export function moveSelectionToRow(editor: SceneEditor, row: ObjectsListRow, where: TreeDropPosition): void {
  if (!canMoveSelectionToRow(editor, row)) return;
  const nodes = getSelectedNodes(editor);
  const place = getDropPlace(row.node, row.isPlaceholder ? 'inside' : where);
  if (row.global === isGlobalNode(editor, nodes[0]!)) moveTo(editor, nodes, place);
  else setAsGlobalObjects(editor, nodes, place);
}
