import { shouldFetchResourceWithCredentials } from '@foundation/files/projectResourcesUrls';
import WaveSurfer from 'wavesurfer.js';
import type { SoundFile } from './waveform.worker';

export interface WaveformOptions {
  container: HTMLElement;
  waveColor: string;
  progressColor: string;
}

/** In milliseconds. A sound that takes longer to decode keeps a flat line. */
const longestDecoding = 30_000;

/** Draws the waveform of a sound whose duration is known, and seeks where the user clicks. Returns what removes it. */
export function drawWaveform(audio: HTMLAudioElement, options: WaveformOptions): () => void {
  const waveform = WaveSurfer.create({
    ...options,
    media: audio,
    // Without peaks, the whole sound would be decoded at once, and a small file can unpack to gigabytes.
    peaks: [new Float32Array(1000)],
    height: 80,
    barWidth: 2,
    barGap: 1,
    barMinHeight: 1,
    barRadius: 3,
    normalize: true,
  });
  const worker = new Worker(new URL('./waveform.worker.ts', import.meta.url), { type: 'module' });
  const timeout = setTimeout(() => worker.terminate(), longestDecoding);
  const stopDecoding = () => {
    clearTimeout(timeout);
    worker.terminate();
  };
  worker.onmessage = ({ data: peaks }: MessageEvent<number[]>) => {
    stopDecoding();
    void waveform.load(audio.src, [peaks]);
  };
  const credentials = shouldFetchResourceWithCredentials(audio.src) ? 'include' : 'same-origin';
  worker.postMessage({ url: audio.src, credentials } satisfies SoundFile);
  return () => {
    stopDecoding();
    waveform.destroy();
  };
}
