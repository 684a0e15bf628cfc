import { useEffect, useRef } from 'react';
import { drawFrame } from './canvases';
import type { PixelDocument } from './PixelDocument';

/** Shows a frame as it will be saved, on the chequered ground that means "transparent". */
export function FrameCanvas({ document, frame }: { document: PixelDocument; frame: number }) {
  const canvas = useRef<HTMLCanvasElement>(null);
  useEffect(() => drawFrame(canvas.current!, document, frame), [document, frame]);
  return <canvas ref={canvas} className="chequered" width={document.width} height={document.height} />;
}
