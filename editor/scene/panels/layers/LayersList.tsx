import type { Layer } from '@core/library';
import { useEditRevision } from '@editor/project/edits/useProjectEdits';
import { useLazyValue } from '@foundation/hooks/useLazyValue';
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { t } from '@foundation/i18n';
import { EditorKeyboardHandler } from '@ui/keyboard/EditorKeyboardHandler';
import { useElementSize } from '@ui/layout/useElementSize';
import { TreeView, type TreeViewHandle } from '@ui/tree/TreeView';
import { useMemo, useRef } from 'react';
import { useSceneEditor, useSceneEditorState } from '../../model/useSceneEditor';
import { askToRemoveLayer, moveLayer, renameLayer } from '../../operations/layers';
import { onSelectLayer } from '../../operations/selection';
import { getLayerRowId, type LayersListRow, makeLayersListRows } from './layersListRows';

const rowAccessors = {
  getItemId: (row: LayersListRow) => row.id,
  getItemHtmlId: (row: LayersListRow) => row.htmlId ?? row.id,
  getItemName: (row: LayersListRow) => row.name,
  getItemChildren: () => null,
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
  const [measure, size] = useElementSize();
  const tree = useRef<TreeViewHandle<LayersListRow>>(null);

  const startRenaming = useStableCallback((layer: Layer) => {
    if (layer.getName()) tree.current?.renameItemFromId(getLayerRowId(layer));
  });
  const rows = useMemo(
    () => makeLayersListRows(editor, startRenaming),
    [editor, startRenaming, revision, gameEditorMode],
  );
  const selectedRows = useMemo(
    () => rows.filter((row) => row.layer === selectedLayer),
    [rows, selectedLayer],
  );

  const keyboard = useLazyValue(() => {
    const withSelectedLayer = (action: (layer: Layer) => void) => () => {
      if (editor.state.selectedLayer) action(editor.state.selectedLayer);
    };
    return new EditorKeyboardHandler({
      shortcutCallbacks: {
        onDelete: withSelectedLayer((layer) => askToRemoveLayer(editor, layer)),
        onRename: withSelectedLayer(startRenaming),
      },
    });
  });

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only hears the keys of the tree
    <div
      id="layers-list"
      ref={measure}
      style={{ flex: 1, minWidth: 0, minHeight: 0, height: '100%', overflow: 'hidden' }}
      onKeyDown={keyboard.onKeyDown}
      onKeyUp={keyboard.onKeyUp}
    >
      {size && (
        <TreeView
          {...rowAccessors}
          ref={tree}
          aria-label={t('Layers')}
          height={size.height}
          items={rows}
          selectedItems={selectedRows}
          multiSelect={false}
          dragAndDropType="VN_LAYER_ITEM"
          forceDefaultDraggingPreview
          onSelectItems={([row]) => row?.layer && onSelectLayer(editor, row.layer)}
          onClickItem={({ layer }) => layer && onSelectLayer(editor, layer)}
          onEditItem={({ layer }) =>
            layer && editor.openDialog('layerEditor', { layer, initialTab: 'properties' })
          }
          onRenameItem={({ layer }, name) => layer?.isAlive && renameLayer(editor, layer, name)}
          canMoveSelectionToItem={({ layer }) => !!layer && !!selectedLayer}
          onMoveSelectionToItem={({ layer }, position) => {
            if (layer && selectedLayer)
              moveLayer(editor.target, selectedLayer, position === 'after' ? 'below' : 'above', layer);
          }}
        />
      )}
    </div>
  );
}
