/*
 * Shows a mosaic of editor panes around a central canvas, with two buttons that toggle the layers
 * and properties panes. The ids tie everything together: the keys of `editors` are the names used
 * in `initialNodes`, in `centralNodeId` and in the calls to `toggleEditor`. Those calls go through
 * the mosaic's ref, so this component keeps no copy of the layout.
 */
import { msg } from '@foundation/i18n';
import { type ReactNode, useMemo, useRef } from 'react';
import { FlatButton } from '../../buttons/FlatButton';
import { DragAndDropProvider } from '../../dragAndDrop/DragAndDropProvider';
import { EditorPanesMosaic, type EditorPanesMosaicHandle } from '../../mosaic/EditorPanesMosaic';
import { CenteredEmptyMessage } from '../../status/EmptyMessage';
import { Example } from '../Example';

/**
 * Returns a function rather than an element, so the text is rendered only when the function is
 * called.
 */
const showText = (text: ReactNode) => () => <CenteredEmptyMessage>{text}</CenteredEmptyMessage>;

export function Panes() {
  const mosaic = useRef<EditorPanesMosaicHandle>(null);
  // Without dependencies, the same object is passed on every render. `layers` is described here
  // but is not in `initialNodes`, so the starting layout names only the other three.
  const editors = useMemo(
    () => ({
      canvas: { renderEditor: showText('The scene'), noTitleBar: true },
      objects: { title: msg('Objects'), renderEditor: showText('Objects of the scene') },
      properties: { title: msg('Properties'), renderEditor: showText('Properties of what is selected') },
      layers: { title: msg('Layers'), renderEditor: showText('Layers of the scene') },
    }),
    [],
  );
  return (
    <DragAndDropProvider>
      <Example title="EditorPanesMosaic">
        <FlatButton label="Layers" onClick={() => mosaic.current?.toggleEditor('layers', 'bottom')} />
        <FlatButton label="Properties" onClick={() => mosaic.current?.toggleEditor('properties', 'left')} />
        <div style={{ width: '100%', height: 420 }}>
          <EditorPanesMosaic
            ref={mosaic}
            editors={editors}
            centralNodeId="canvas"
            initialNodes={{
              direction: 'row',
              first: 'properties',
              second: { direction: 'row', first: 'canvas', second: 'objects', splitPercentage: 72 },
              splitPercentage: 22,
            }}
          />
        </div>
      </Example>
    </DragAndDropProvider>
  );
}
