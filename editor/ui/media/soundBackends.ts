/*
 * Two ways to play a sound behind the same three methods: a plain audio element, or a WaveSurfer
 * waveform drawn into a container. Both start loading when they are created and report through the
 * same callbacks, so a caller can use either without knowing which it has.
 */
import WaveSurfer from 'wavesurfer.js';

export interface SoundEvents {
  onLoading: () => void;
  /**
   * In seconds, like the time below.
   */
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

export function createAudioElement(src: string, events: SoundEvents): SoundBackend {
  const audio = new Audio(src);
  audio.addEventListener('timeupdate', () => events.onTime(audio.currentTime));
  audio.addEventListener('ended', events.onFinished);
  // The browser fires this event only after the current script has run, so a listener added after
  // the constructor still gets it.
  audio.addEventListener('loadstart', events.onLoading);
  audio.addEventListener('loadedmetadata', () => events.onLoaded(audio.duration));
  audio.addEventListener('error', events.onError);
  return {
    play: () => void audio.play().catch(events.onError),
    pause: () => audio.pause(),
    destroy: () => audio.pause(),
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
  // WaveSurfer hands the duration and the time to its listeners directly, so these callbacks need
  // no wrapper as they do above.
  waveform.on('ready', events.onLoaded);
  waveform.on('timeupdate', events.onTime);
  waveform.on('load', events.onLoading);
  waveform.on('finish', events.onFinished);
  waveform.on('error', events.onError);
  return {
    play: () => void waveform.play().catch(events.onError),
    pause: () => waveform.pause(),
    destroy: () => waveform.destroy(),
  };
}
