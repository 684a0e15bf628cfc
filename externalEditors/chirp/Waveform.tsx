import { useEffect, useRef } from 'react';

const width = 1200;
const height = 200;

/** The waveform of a sound: the lowest and the highest sample of each column. */
export function Waveform({ samples }: { samples: Float32Array }) {
  const canvas = useRef<HTMLCanvasElement>(null);
  useEffect(() => {
    // In memory: a reset of the graphics card would empty it.
    const context = canvas.current!.getContext('2d', { willReadFrequently: true })!;
    context.clearRect(0, 0, width, height);
    context.fillStyle = getComputedStyle(canvas.current!).color;
    for (let column = 0; column < width; column++) {
      const start = Math.floor((column * samples.length) / width);
      const end = Math.max(start + 1, Math.floor(((column + 1) * samples.length) / width));
      let least = 1;
      let most = -1;
      for (const sample of samples.subarray(start, end)) {
        least = Math.min(least, sample);
        most = Math.max(most, sample);
      }
      const top = ((1 - most) * height) / 2;
      context.fillRect(column, top, 1, Math.max(1, ((most - least) * height) / 2));
    }
  }, [samples]);
  return <canvas ref={canvas} className="waveform" width={width} height={height} aria-label="Waveform" />;
}
