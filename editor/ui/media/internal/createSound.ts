import { drawWaveform, type WaveformOptions } from './drawWaveform';

export interface SoundEvents {
  onLoading: () => void;
  onLoaded: (duration: number) => void;
  onTime: (time: number) => void;
  onFinished: () => void;
  onError: () => void;
}

export interface Sound {
  play: () => void;
  pause: () => void;
  destroy: () => void;
}

/** Loads a sound. Its waveform is drawn if there is room for one. */
export function createSound(src: string, events: SoundEvents, waveform: WaveformOptions | null): Sound {
  const audio = new Audio(src);
  let removeWaveform = () => {};
  // Late events of a replaced sound must not affect the next one.
  const listeners = new AbortController();
  const on = (type: string, listener: () => void) =>
    audio.addEventListener(type, listener, { signal: listeners.signal });
  on('timeupdate', () => events.onTime(audio.currentTime));
  on('ended', events.onFinished);
  on('loadstart', events.onLoading);
  on('loadedmetadata', () => {
    if (waveform) removeWaveform = drawWaveform(audio, waveform);
    events.onLoaded(audio.duration);
  });
  on('error', events.onError);
  return {
    play: () =>
      void audio.play().catch((error: unknown) => {
        // If the browser blocks playback, the sound has ended. One paused before it starts was only stopped.
        if (!(error instanceof DOMException && error.name === 'AbortError')) events.onFinished();
      }),
    pause: () => audio.pause(),
    destroy: () => {
      listeners.abort();
      audio.pause();
      removeWaveform();
    },
  };
}
