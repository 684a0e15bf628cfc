import { useEffect, useState } from 'react';
import { WholeNumberInput } from '../shared/WholeNumberInput';
import { FrameCanvas } from './FrameCanvas';
import type { PixelDocument } from './PixelDocument';

/** The drawing at its own size or scaled to fit: animated, or tiled. */
export function Preview({
  document,
  frame,
  isTiled,
  canHaveFrames,
  onFpsChange,
}: {
  document: PixelDocument;
  frame: number;
  isTiled: boolean;
  /** The speed is there from the start then: the colors below would move when a frame is added. */
  canHaveFrames: boolean;
  onFpsChange: (fps: number) => void;
}) {
  const { fps, frames } = document;
  const isMoving = frames.length > 1 && fps > 0;
  const [shown, setShown] = useState(0);
  useEffect(() => {
    if (!isMoving) return;
    const timer = setInterval(() => setShown((number) => number + 1), 1000 / fps);
    return () => clearInterval(timer);
  }, [isMoving, fps]);

  const shownFrame = isMoving ? shown % frames.length : frame;
  const tiles = Array.from({ length: isTiled ? 9 : 1 }, (_, tile) => tile);
  return (
    <section aria-label="Preview">
      <div className={isTiled ? 'preview tiled' : 'preview'}>
        {tiles.map((tile) => (
          <FrameCanvas key={tile} document={document} frame={shownFrame} />
        ))}
      </div>
      {(canHaveFrames || frames.length > 1) && (
        <label className="row">
          Preview speed (frames per second)
          <WholeNumberInput
            min={0}
            max={60}
            value={fps}
            onChange={(speed) => onFpsChange(Math.min(60, Math.max(0, speed)))}
          />
        </label>
      )}
    </section>
  );
}
