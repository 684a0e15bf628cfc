import type { Sound, Waveform } from './Sound';

export const sampleRate = 44_100;
/** Supersampling: each sample is the mean of several, to avoid aliasing. */
const oversampling = 4;

/** The value of a wave at a point of its period, both from 0 to 1; noise has its own. */
const waves: Record<Exclude<Waveform, 'noise'>, (phase: number, width: number) => number> = {
  sine: (phase) => Math.sin(phase * 2 * Math.PI),
  triangle: (phase) => 1 - 4 * Math.abs(((phase + 0.25) % 1) - 0.5),
  square: (phase, width) => (phase < width ? 1 : -1),
  sawtooth: (phase) => 2 * phase - 1,
};

/** Computes a sound as samples from -1 to 1. The same sound always gives the same samples. */
export function synthesize(sound: Sound): Float32Array<ArrayBuffer> {
  const samples = new Float32Array(
    Math.max(1, Math.round((sound.attack + sound.sustain + sound.decay) * sampleRate)),
  );
  const random = createRandom();
  const lowPass = smoothingOf(sound.lowPass);
  const highPass = smoothingOf(sound.highPass);
  let phase = 0;
  let noise = random();
  let low = 0;
  let lowest = 0;
  for (let index = 0; index < samples.length; index++) {
    const time = index / sampleRate;
    const step = frequencyAt(sound, time) / sampleRate / oversampling;
    let sum = 0;
    for (let part = 0; part < oversampling; part++) {
      phase += step;
      if (phase >= 1) {
        phase %= 1;
        noise = random();
      }
      sum += sound.waveform === 'noise' ? noise : waves[sound.waveform](phase, sound.width / 100);
    }
    low += (sum / oversampling - low) * lowPass;
    lowest += (low - lowest) * highPass;
    const value = (low - lowest) * volumeAt(sound, time);
    samples[index] = Math.min(1, Math.max(-1, value));
  }
  return samples;
}

function frequencyAt(sound: Sound, time: number): number {
  const { frequency, slide, jump, jumpDelay, vibratoDepth, vibratoSpeed } = sound;
  const semitones =
    (jump !== 0 && time >= jumpDelay ? jump : 0) + vibratoDepth * Math.sin(time * vibratoSpeed * 2 * Math.PI);
  return Math.min(sampleRate / 2, frequency * 2 ** (slide * time + semitones / 12));
}

function volumeAt({ volume, attack, sustain, punch, decay }: Sound, time: number): number {
  if (time < attack) return ((volume / 100) * time) / attack;
  const held = time - attack;
  if (held < sustain) return (volume / 100) * (1 + (punch / 100) * (1 - held / sustain));
  return decay === 0 ? 0 : (volume / 100) * Math.max(0, 1 - (held - sustain) / decay);
}

/** The smoothing coefficient of a low-pass filter with this cutoff frequency. */
const smoothingOf = (frequency: number): number => 1 - Math.exp((-2 * Math.PI * frequency) / sampleRate);

/** Seeded random values from -1 to 1. */
function createRandom(): () => number {
  let state = 1;
  return () => {
    state = (Math.imul(state, 1_664_525) + 1_013_904_223) >>> 0;
    return state / 2 ** 31 - 1;
  };
}
