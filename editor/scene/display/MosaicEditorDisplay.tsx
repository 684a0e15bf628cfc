/*
 * Arranges the panels as docked panes around the canvas and remembers the layout under one name.
 * It registers itself as the editor's `display`, so that commands can toggle a panel without
 * knowing which display is mounted. In the other direction, it reports the opened panes to the
 * store as `shownPanels` whenever they change.
 */
import {
  type EditorMosaicNode,
  type EditorMosaicPane,
  EditorPanesMosaic,
  type EditorPanesMosaicHandle,
} from '@ui/mosaic/EditorPanesMosaic';
import { useSavedMosaicLayout } from '@ui/mosaic/useSavedMosaicLayout';
import { useLayoutEffect, useMemo, useRef } from 'react';
import { useSceneEditor } from '../model/useSceneEditor';
import { CentralPane, useCentralContent } from './CentralPane';
import { Panel, sceneEditorPanelIds, sceneEditorPanels } from './panels';

/** Scenes, external layouts and custom objects share one arrangement. */
const mosaicName = 'scene-editor';

/**
 * Properties take 23% of the width. The canvas gets 77% of the remaining 77%, about 59% of the
 * whole, and the objects list the last 18% or so.
 */
const defaultSceneEditorMosaicNode: EditorMosaicNode = {
  direction: 'row',
  first: 'properties',
  splitPercentage: 23,
  second: { direction: 'row', first: 'instances-editor', second: 'objects-list', splitPercentage: 77 },
};

/**
 * Built once for the module, so the panes of the panels stay the same objects from render to
 * render.
 */
const panelPanes = Object.fromEntries(
  sceneEditorPanelIds.map((id): [string, EditorMosaicPane] => [
    id,
    { title: sceneEditorPanels[id].title, renderEditor: () => <Panel id={id} /> },
  ]),
);

/** Docked panes around the canvas. */
export function MosaicEditorDisplay({ isActive }: { isActive: boolean }) {
  const editor = useSceneEditor();
  const savedLayout = useSavedMosaicLayout(mosaicName, defaultSceneEditorMosaicNode);
  const { isInGame, failure } = useCentralContent();
  // Read when a panel is toggled and not when the effect runs, so the effect depends on the editor
  // alone.
  const mosaic = useRef<EditorPanesMosaicHandle>(null);

  useLayoutEffect(() => {
    editor.display = {
      name: 'mosaic',
      // The position is passed along for a panel that is not in the layout yet.
      toggleEditorView: (panel) =>
        void mosaic.current?.toggleEditor(panel, sceneEditorPanels[panel].position),
    };
  }, [editor]);

  // `isActive` is captured by the central pane's render function, so a change of it must yield a
  // new one.
  const editors = useMemo(
    () => ({
      ...panelPanes,
      'instances-editor': {
        noTitleBar: true,
        renderEditor: () => <CentralPane isActive={isActive} withScrollbars />,
      },
    }),
    [isActive],
  );

  return (
    <EditorPanesMosaic
      ref={mosaic}
      editors={editors}
      centralNodeId="instances-editor"
      {...savedLayout}
      onOpenedEditorsChanged={() => {
        const opened = mosaic.current?.getOpenedEditorNames() ?? [];
        // Filtering the known ids drops the central pane, which is no panel, and gives the order
        // of the buttons whatever the order in the mosaic.
        editor.store.update({ shownPanels: sceneEditorPanelIds.filter((id) => opened.includes(id)) });
      }}
      isTransparent={isInGame && !failure}
    />
  );
}
