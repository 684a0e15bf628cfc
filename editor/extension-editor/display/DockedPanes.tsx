/*
 * Shows the three panes side by side in a mosaic whose saved layout is restored.
 */
import {
  type EditorMosaicNode,
  EditorPanesMosaic,
  type EditorPanesMosaicHandle,
  mosaicContainsNode,
} from '@ui/mosaic/EditorPanesMosaic';
import { useSavedMosaicLayout } from '@ui/mosaic/useSavedMosaicLayout';
import { memo, useEffect, useMemo, useRef } from 'react';
import { useSelection } from '../model/useExtensionEditor';
import { getSelectionKind, makePanes } from './panes';

const mosaicName = 'events-functions-extension-editor';

/**
 * The list takes 20% of the width. The other 80% is split again at 80, which gives the events
 * sheet 64% of the whole and the parameters 16%.
 */
const defaultLayout: EditorMosaicNode = {
  direction: 'row',
  first: 'functions-list',
  splitPercentage: 20,
  second: { direction: 'row', first: 'events-sheet', second: 'parameters', splitPercentage: 80 },
};

export const DockedPanes = memo(function DockedPanes() {
  const savedLayout = useSavedMosaicLayout(mosaicName, defaultLayout);
  const mosaic = useRef<EditorPanesMosaicHandle>(null);
  const selection = useSelection();
  const kind = getSelectionKind(selection);
  // The panes depend on the kind alone, so moving from one function to another keeps the same
  // objects.
  const editors = useMemo(() => makePanes(kind), [kind]);
  // Listing the selection as well as the kind reopens a collapsed parameters pane when another
  // item of the same kind is selected.
  useEffect(() => {
    if (kind !== 'none') mosaic.current?.uncollapseEditor('parameters', 25);
  }, [kind, selection]);

  // initialNodes comes after the spread in order to override it: a saved layout without the
  // functions list is replaced by the default one.
  return (
    <EditorPanesMosaic
      ref={mosaic}
      editors={editors}
      centralNodeId="events-sheet"
      {...savedLayout}
      initialNodes={
        mosaicContainsNode(savedLayout.initialNodes, 'functions-list')
          ? savedLayout.initialNodes
          : defaultLayout
      }
    />
  );
});
