/*
 * Shows the layers of the scene as a flat tree and turns its events into operations on layers. The
 * rows come ready-made from makeLayersListRows, with their buttons and menus, and rowAccessors
 * only tells the tree where to find each part. The header and the background row carry no layer,
 * which is why the handlers check for one before acting.
 */
import type { Layer } from '@core/library';
import { useEditRevision } from '@editor/project/edits/useProjectEdits';
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { t } from '@foundation/i18n';
import { TreePanel, type TreePanelHandle } from '@ui/tree/TreePanel';
import { useMemo, useRef } from 'react';
import { useSceneEditor, useSceneEditorState } from '../../model/useSceneEditor';
import { askToRemoveLayer, moveLayer, renameLayer } from '../../operations/layers';
import { selectLayer } from '../../operations/selection';
import { getLayerRowId, type LayersListRow, makeLayersListRows } from './layersListRows';

const rowAccessors = {
  getItemId: (row: LayersListRow) => row.id,
  getItemHtmlId: (row: LayersListRow) => row.htmlId ?? row.id,
  getItemName: (row: LayersListRow) => row.name,
  getItemChildren: () => null,
  // A row can outlive its layer until the rows are made again, so the name is only read from a
  // living one.
  getItemDataset: ({ layer }: LayersListRow) => (layer?.isAlive ? { scene: layer.getName() } : null),
  getItemRightButton: (row: LayersListRow) => row.buttons,
  renderRightComponent: (row: LayersListRow) => row.rightComponent,
  buildMenuTemplate: (row: LayersListRow) => row.menu,
  shouldHideMenuIcon: (row: LayersListRow) => row.menu.length === 0,
};

export function LayersList() {
  const editor = useSceneEditor();
  const selectedLayer = useSceneEditorState((state) => state.selectedLayer);
  const gameEditorMode = useSceneEditorState((state) => state.instancesEditorSettings.gameEditorMode);
  const revision = useEditRevision(['layers', 'properties']);
  const tree = useRef<TreePanelHandle>(null);

  // Stays the same function between renders, so that it doesn't cause the rows to be made again.
  const startRenaming = useStableCallback((layer: Layer) =>
    tree.current?.reveal(getLayerRowId(layer), { rename: true }),
  );
  // The revision and the mode aren't passed on; they are listed because the rows read values from
  // the editor that change in place.
  const rows = useMemo(
    () => makeLayersListRows(editor, startRenaming),
    [editor, startRenaming, revision, gameEditorMode],
  );
  const selectedRows = useMemo(
    () => rows.filter((row) => row.layer === selectedLayer),
    [rows, selectedLayer],
  );

  return (
    <TreePanel
      {...rowAccessors}
      ref={tree}
      id="layers-list"
      aria-label={t('Layers')}
      items={rows}
      selectedItems={selectedRows}
      multiSelect={false}
      dragAndDropType="VN_LAYER_ITEM"
      forceDefaultDraggingPreview
      onSelectItems={([row]) => row?.layer && selectLayer(editor, row.layer)}
      onClickItem={({ layer }) => layer && selectLayer(editor, layer)}
      onEditItem={({ layer }) =>
        layer && editor.openDialog('layerEditor', { layer, initialTab: 'properties' })
      }
      getShortcuts={() => (selectedLayer ? { onDelete: () => askToRemoveLayer(editor, selectedLayer) } : {})}
      canRenameItem={({ layer }) => !!layer?.getName()}
      onRenameItem={({ layer }, name) => layer?.isAlive && renameLayer(editor.target, layer, name)}
      canMoveSelectionToItem={({ layer }) => !!layer && !!selectedLayer}
      onMoveSelectionToItem={({ layer }, position) => {
        // The topmost layer comes first in the list, so a drop after a row means below that layer.
        if (layer && selectedLayer)
          moveLayer(editor.target, selectedLayer, position === 'after' ? 'below' : 'above', layer);
      }}
    />
  );
}
