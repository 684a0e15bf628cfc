import WaveSurfer from 'wavesurfer.js';

export interface SoundEvents {
  onLoading: () => void;
  onLoaded: (duration: number) => void;
  onTime: (time: number) => void;
  onFinished: () => void;
  onError: () => void;
}

/** A sound that was loaded, in whatever way it is played. */
export interface SoundBackend {
  play: () => void;
  pause: () => void;
  destroy: () => void;
}

/** If the browser blocks playback, the sound has ended. One paused before it starts was only stopped. */
const play = (start: () => Promise<void>, { onFinished }: SoundEvents) =>
  void start().catch((error: unknown) => {
    if (!(error instanceof DOMException && error.name === 'AbortError')) onFinished();
  });

export function createAudioElement(src: string, events: SoundEvents): SoundBackend {
  const audio = new Audio(src);
  // Late events of a replaced sound must not affect the next one.
  const listeners = new AbortController();
  const on = (type: string, listener: () => void) =>
    audio.addEventListener(type, listener, { signal: listeners.signal });
  on('timeupdate', () => events.onTime(audio.currentTime));
  on('ended', events.onFinished);
  on('loadstart', events.onLoading);
  on('loadedmetadata', () => events.onLoaded(audio.duration));
  on('error', events.onError);
  return {
    play: () => play(() => audio.play(), events),
    pause: () => audio.pause(),
    destroy: () => {
      listeners.abort();
      audio.pause();
    },
  };
}

interface WaveformOptions {
  container: HTMLElement;
  waveColor: string;
  progressColor: string;
}

export function createWaveform(src: string, options: WaveformOptions, events: SoundEvents): SoundBackend {
  const waveform = WaveSurfer.create({
    ...options,
    url: src,
    height: 80,
    barWidth: 2,
    barGap: 1,
    barRadius: 3,
    normalize: true,
  });
  waveform.on('ready', events.onLoaded);
  waveform.on('timeupdate', events.onTime);
  waveform.on('load', events.onLoading);
  waveform.on('finish', events.onFinished);
  waveform.on('error', events.onError);
  return {
    play: () => play(() => waveform.play(), events),
    pause: () => waveform.pause(),
    destroy: () => waveform.destroy(),
  };
}
