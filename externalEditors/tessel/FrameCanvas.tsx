import { useEffect, useRef } from 'react';
import { drawFrame } from './canvases';
import type { PixelDocument } from './PixelDocument';

/** The largest size it is shown at, which bounds the memory for large drawings. */
const largestSide = 280;

/** A thumbnail of a frame as it will be saved, on a checkerboard that shows transparency. */
export function FrameCanvas({ document, frame }: { document: PixelDocument; frame: number }) {
  const canvas = useRef<HTMLCanvasElement>(null);
  const { width, height } = document;
  const scale = Math.min(1, largestSide / Math.max(width, height));
  useEffect(() => drawFrame(canvas.current!, document, frame), [document, frame]);
  return (
    <canvas
      ref={canvas}
      className="chequered"
      width={Math.ceil(width * scale)}
      height={Math.ceil(height * scale)}
    />
  );
}
