import { useEffect, useRef } from 'react';
import { drawFrame } from './canvases';
import type { PixelDocument } from './PixelDocument';

/** Nowhere is it shown larger: large drawings take no more memory than that. */
const largestSide = 280;

/** Shows a frame in small, as it will be saved, on the chequered ground that means "transparent". */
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
