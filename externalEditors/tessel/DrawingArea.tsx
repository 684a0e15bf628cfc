import type { Point } from '@editor/geometry/Point';
import { type PointerEvent, useLayoutEffect, useRef } from 'react';
import { createCanvas, drawFrame, getContext } from './canvases';
import { formatColor, parseColor } from './colors';
import { type PixelDocument, type Pixels, setPicture } from './PixelDocument';
import { drawLine, drawMoved, fillArea, isInside, type Surface } from './painting';
import type { ToolName } from './tools';

interface Props {
  document: PixelDocument;
  layer: number;
  frame: number;
  zoom: number;
  tool: ToolName;
  brushSize: number;
  color: string;
  onDraw: (document: PixelDocument) => void;
  onPickColor: (color: string) => void;
}

/** What is being painted while the pointer is down: a copy, which becomes part of the drawing at the end. */
interface Stroke extends Surface {
  /** The drawing on which it began: a stroke is over when that is undone meanwhile. */
  document: PixelDocument;
  canvas: HTMLCanvasElement;
  image: ImageData;
  start: Point;
  last: Point;
}

const smallestZoomWithGrid = 8;
/** Of the checkerboard, on the screen. Its squares cover whole pixels, or users would take them for pixels. */
const smallestSquare = 8;

export function DrawingArea(props: Props) {
  const { document, layer, frame, zoom, tool, brushSize, color, onDraw, onPickColor } = props;
  const canvas = useRef<HTMLCanvasElement>(null);
  const stroke = useRef<Stroke | null>(null);
  const squareSize = zoom * Math.ceil(smallestSquare / zoom);
  const { pictures, isVisible } = document.layers[layer]!;

  useLayoutEffect(() => drawFrame(canvas.current!, document, frame), [document, frame]);

  const pointOf = (event: PointerEvent): Point => {
    const { left, top } = canvas.current!.getBoundingClientRect();
    return { x: Math.floor((event.clientX - left) / zoom), y: Math.floor((event.clientY - top) / zoom) };
  };

  const paintTo = (point: Point): void => {
    const current = stroke.current;
    if (current?.document !== document) return;
    const pixel = tool === 'eraser' ? 0 : parseColor(color);
    if (tool === 'fill') fillArea(current, point, pixel);
    else if (tool === 'move')
      drawMoved(current, pictures[frame]!, { x: point.x - current.start.x, y: point.y - current.start.y });
    else drawLine(current, current.last, point, brushSize, pixel);
    current.last = point;
    getContext(current.canvas).putImageData(current.image, 0, 0);
    drawFrame(canvas.current!, document, frame, { layer, canvas: current.canvas });
  };

  const onPointerDown = (event: PointerEvent): void => {
    if (event.button !== 0) return;
    const point = pointOf(event);
    if (tool === 'pick') pickColor(point);
    if (tool === 'pick' || !isVisible) return;
    event.currentTarget.setPointerCapture(event.pointerId);
    stroke.current = beginStroke(document, pictures[frame]!, point);
    paintTo(point);
  };

  const pickColor = (point: Point): void => {
    const surface = { ...document, pixels: new Uint32Array() };
    if (!isInside(surface, point)) return;
    const { data } = getContext(canvas.current!).getImageData(point.x, point.y, 1, 1);
    const pixel = new Uint32Array(data.buffer)[0]!;
    if (pixel !== 0) onPickColor(formatColor(pixel));
  };

  const onPointerUp = (): void => {
    const finished = stroke.current;
    stroke.current = null;
    if (finished?.document === document) onDraw(setPicture(document, layer, frame, finished.pixels));
  };

  return (
    <div
      className="drawing chequered"
      style={{
        width: document.width * zoom,
        height: document.height * zoom,
        backgroundSize: `${2 * squareSize}px ${2 * squareSize}px`,
        cursor: !isVisible ? 'not-allowed' : tool === 'move' ? 'move' : 'crosshair',
      }}
      title={isVisible ? undefined : 'This layer is hidden.'}
      onPointerDown={onPointerDown}
      onPointerMove={(event) => tool !== 'fill' && paintTo(pointOf(event))}
      onPointerUp={onPointerUp}
      onPointerCancel={onPointerUp}
    >
      <canvas ref={canvas} width={document.width} height={document.height} aria-label="Drawing" />
      {zoom >= smallestZoomWithGrid && (
        <div className="grid" style={{ backgroundSize: `${zoom}px ${zoom}px` }} />
      )}
    </div>
  );
}

function beginStroke(document: PixelDocument, picture: Pixels, start: Point): Stroke {
  const { width, height } = document;
  const pixels = picture.slice();
  // Shows the very pixels that are painted on.
  const image = new ImageData(new Uint8ClampedArray(pixels.buffer), width, height);
  const canvas = createCanvas({ width, height });
  return { document, pixels, width, height, image, canvas, start, last: start };
}
