/*
 * Puts the whole editor together: tools, drawing area, preview, colors, layers and frames. The
 * document lives in the store; the children send back changed documents, which are passed to
 * `store.edit`. Tool, brush, color, zoom and selection are local state and not part of the
 * document. The panels for layers and frames also say what to select after a change.
 */
import { Maximize, Scaling, ZoomIn, ZoomOut } from 'lucide-react';
import { useEffect, useRef, useState } from 'react';
import { type DocumentStore, useDocument } from '../shared/DocumentStore';
import { IconButton } from '../shared/IconButton';
import { isTextField, UndoButtons } from '../shared/UndoButtons';
import { useWheel } from '../shared/useWheel';
import { WholeNumberInput } from '../shared/WholeNumberInput';
import { ColorPanel } from './ColorPanel';
import { DrawingArea } from './DrawingArea';
import { FramesStrip } from './FramesStrip';
import { LayersList } from './LayersList';
import type { PixelDocument } from './PixelDocument';
import { Preview } from './Preview';
import { ResizeDialog } from './ResizeDialog';
import { largestBrush, type ToolName, toolNames, tools } from './tools';

/**
 * `asksForSize` matters only at the first render, as an initial state; the other two are read at
 * each render.
 */
export interface DrawingOptions {
  /** The preview tiles the drawing, since it is likely to be a tile. */
  isTiled: boolean;
  /**
   * Shows the strip of frames, and the speed of the preview even while there is a single frame.
   */
  hasFramesList: boolean;
  /** Starts by asking for the size of the drawing. */
  asksForSize: boolean;
}

/**
 * Must stay in ascending order: zooming steps through it by index, and fitting takes the last
 * entry that is small enough.
 */
const zooms = [0.125, 0.25, 0.5, 1, 2, 3, 4, 6, 8, 12, 16, 24, 32, 48, 64];

export function TesselEditor({
  store,
  isTiled,
  hasFramesList,
  asksForSize,
}: DrawingOptions & { store: DocumentStore<PixelDocument> }) {
  const document = useDocument(store);
  const [tool, setTool] = useState<ToolName>('pencil');
  const [brushSize, setBrushSize] = useState(1);
  const [color, setColor] = useState('#ffffff');
  const [isResizing, setIsResizing] = useState(asksForSize);
  const [selection, setSelection] = useState({ frame: 0, layer: document.layers.length - 1 });
  // Undoing can take away what was selected.
  const frame = Math.min(selection.frame, document.frames.length - 1);
  // Limited on reading, with the stored selection left as it is: if layer 2 of three is undone,
  // this gives 1, and a redo brings 2 back unless something else was selected meanwhile.
  const layer = Math.min(selection.layer, document.layers.length - 1);

  const area = useRef<HTMLDivElement>(null);
  const [zoom, setZoom] = useState(1);
  const changeZoom = (steps: number): void => {
    // `zoom` has to be an entry of `zooms`. For another value `indexOf` would give -1, and zooming
    // in would jump to the smallest. Steps past either end stay at that end.
    setZoom(zooms[Math.min(zooms.length - 1, Math.max(0, zooms.indexOf(zoom) + steps))]!);
  };
  const fit = (): void => {
    const { clientWidth, clientHeight } = area.current!;
    // 48 pixels are held back in each direction. An area of 848 by 648 has room for a drawing of
    // 64 by 64 at min(12.5, 9.375), so the zoom becomes 8.
    const room = Math.min((clientWidth - 48) / document.width, (clientHeight - 48) / document.height);
    // A drawing too large even for the smallest zoom gets that one and exceeds the room.
    setZoom(zooms.findLast((candidate) => candidate <= room) ?? zooms[0]!);
  };
  // Runs after mounting, when the area can be measured, and whenever the size changes, also by
  // undoing. Other edits keep the zoom that the user chose.
  useEffect(fit, [document.width, document.height]);
  useWheel(area, (event) => {
    // Plain scrolling is left to the browser. Pinching on a trackpad arrives as a wheel event with
    // `ctrlKey`, so it zooms too; without `preventDefault` the page would be zoomed as well.
    if (!event.ctrlKey && !event.metaKey) return;
    event.preventDefault();
    changeZoom(event.deltaY < 0 ? 1 : -1);
  });

  // One listener serves for the whole lifetime: it reads no state, and the brush size is changed
  // through updater functions, so it can't act on an outdated value.
  useEffect(() => {
    const onKeyDown = (event: KeyboardEvent): void => {
      // Leaves shortcuts with a modifier to others, and letters to the field they are typed into.
      if (event.ctrlKey || event.metaKey || event.altKey || isTextField(event.target)) return;
      // Lower case makes the keys work with Shift or Caps Lock, and requires the keys in `tools`
      // to be lower case.
      const chosen = toolNames.find((name) => tools[name].key === event.key.toLowerCase());
      if (chosen) setTool(chosen);
      else if (event.key === '[') setBrushSize((size) => Math.max(1, size - 1));
      else if (event.key === ']') setBrushSize((size) => Math.min(largestBrush, size + 1));
    };
    addEventListener('keydown', onKeyDown);
    return () => removeEventListener('keydown', onKeyDown);
  }, []);

  return (
    <main className={hasFramesList ? 'with-frames' : ''}>
      <nav aria-label="Tools">
        {toolNames.map((name) => (
          <IconButton
            key={name}
            icon={tools[name].icon}
            label={`${tools[name].label} (${tools[name].key.toUpperCase()})`}
            aria-pressed={name === tool}
            onClick={() => setTool(name)}
          />
        ))}
        <label title="Size of the pencil and the eraser ([ and ])">
          <WholeNumberInput
            aria-label="Brush size"
            min={1}
            max={largestBrush}
            value={brushSize}
            onChange={(size) => setBrushSize(Math.min(largestBrush, Math.max(1, size)))}
          />
        </label>
        <hr />
        <UndoButtons store={store} />
        <hr />
        <IconButton icon={ZoomIn} label="Zoom in" onClick={() => changeZoom(1)} />
        <IconButton icon={ZoomOut} label="Zoom out" onClick={() => changeZoom(-1)} />
        <IconButton icon={Maximize} label="Fit into the window" onClick={fit} />
        <IconButton icon={Scaling} label="Size of the drawing" onClick={() => setIsResizing(true)} />
      </nav>

      <div ref={area} className="area">
        <DrawingArea
          document={document}
          layer={layer}
          frame={frame}
          zoom={zoom}
          tool={tool}
          brushSize={brushSize}
          color={color}
          onDraw={(drawn) => store.edit(drawn)}
          onPickColor={(picked) => {
            setColor(picked);
            // Goes back to drawing, so that the next stroke uses the picked color.
            setTool('pencil');
          }}
        />
      </div>

      <aside>
        <Preview
          document={document}
          frame={frame}
          isTiled={isTiled}
          canHaveFrames={hasFramesList}
          onFpsChange={(fps) => store.edit({ ...document, fps }, 'fps')}
        />
        <ColorPanel color={color} onChange={setColor} />
        <LayersList
          document={document}
          selected={layer}
          onSelect={(selected) => setSelection({ frame, layer: selected })}
          onChange={(changed, selected = layer, edit) => {
            store.edit(changed, edit);
            // `selected` belongs to the changed document, while `frame` is the limited value, so
            // an index left over from undoing is replaced by a valid one.
            setSelection({ frame, layer: selected });
          }}
        />
      </aside>

      {hasFramesList && (
        <FramesStrip
          document={document}
          selected={frame}
          onSelect={(selected) => setSelection({ frame: selected, layer })}
          onChange={(changed, selected) => {
            store.edit(changed);
            // After adding behind the last of three frames this is 3, which exists only in the
            // changed document.
            setSelection({ frame: selected, layer });
          }}
        />
      )}
      {isResizing && (
        <ResizeDialog
          document={document}
          onResize={(resized) => store.edit(resized)}
          onClose={() => setIsResizing(false)}
        />
      )}
    </main>
  );
}
