/**
 * Turns descriptions of tones into stereo samples and those into a WAV file. A recording holds two
 * buffers of fixed length, to which play adds one tone at a time and echo adds delayed copies of
 * what is there, so echo belongs after the last tone. Sums may exceed 1 in between, because toWav
 * scales the result to the loudest sample.
 */
const sampleRate = 44100;

export type Wave = 'sine' | 'triangle' | 'square' | 'saw' | 'noise';

export interface Tone {
  readonly wave: Wave;
  /** Seconds. */
  readonly start?: number;
  readonly duration: number;
  /** Hertz; a glide when there are two. For noise, its brightness. */
  readonly pitch: number | readonly [from: number, to: number];
  readonly volume?: number;
  /** The attack, in seconds. The tone decays from then on. */
  readonly attack?: number;
  /** How fast it fades: 1 evenly, more like something that was struck. */
  readonly fade?: number;
  /** From -1 (left) to 1 (right). */
  readonly side?: number;
}

const waves: Record<Exclude<Wave, 'noise'>, (phase: number) => number> = {
  sine: (phase) => Math.sin(phase * 2 * Math.PI),
  // The phase runs from 0 to 1: it gives -1 at 0, 1 at 0.5 and 0 at 0.75.
  triangle: (phase) => 1 - 4 * Math.abs(phase - 0.5),
  // Without the highest overtones, which hurt the ears.
  square: (phase) => Math.tanh(3 * Math.sin(phase * 2 * Math.PI)) * 0.6,
  saw: (phase) => [1, 2, 3, 4, 5, 6].reduce((sum, n) => sum + Math.sin(phase * n * 2 * Math.PI) / n, 0) * 0.5,
};

/** A stereo buffer. What goes beyond the end wraps around, as loops need. */
export class Recording {
  readonly channels: readonly [Float32Array, Float32Array];
  #noise = 1;

  constructor(duration: number) {
    const length = Math.round(duration * sampleRate);
    this.channels = [new Float32Array(length), new Float32Array(length)];
  }

  play({ wave, start = 0, duration, pitch, volume = 1, attack = 0.005, fade = 2, side = 0 }: Tone): void {
    const [from, to] = typeof pitch === 'number' ? [pitch, pitch] : pitch;
    const [left, right] = this.channels;
    const first = Math.round(start * sampleRate);
    const count = Math.round(duration * sampleRate);
    let phase = 0;
    let smoothed = 0;
    for (let index = 0; index < count; index++) {
      const time = index / sampleRate;
      // Glides by equal ratios, as the ear hears pitch: halfway from 260 to 620 is about 402, not
      // 440. Both ends must be above zero.
      const frequency = from * (to / from) ** (index / count);
      // Added up sample by sample, so the wave stays continuous while the frequency changes.
      phase = (phase + frequency / sampleRate) % 1;
      // With a fade of 2, half of the decay leaves a quarter of the loudness. With an attack and a
      // fade of 0, it stays at 1.
      const loudness = time < attack ? time / attack : (1 - (time - attack) / (duration - attack)) ** fade;
      let value: number;
      if (wave === 'noise') {
        // The state must never be 0, or it would stay 0. Starting from 1 makes the noise the same
        // in each run.
        this.#noise = (this.#noise * 16807) % 2147483647;
        // A low-pass filter: the lower the pitch, the less each random value counts. From 11025
        // hertz on, nothing is smoothed.
        smoothed += (this.#noise / 1073741823.5 - 1 - smoothed) * Math.min(1, (frequency * 4) / sampleRate);
        value = smoothed;
      } else value = waves[wave](phase);
      const place = (first + index) % left.length;
      // Only the far side gets quieter: at 0.5, left has half and right stays full.
      left[place]! += value * loudness * volume * (1 - Math.max(0, side));
      right[place]! += value * loudness * volume * (1 + Math.min(0, side));
    }
  }

  /** A ping-pong echo. */
  echo(delay: number, strength: number): void {
    // Copies of the sound before the echo, so that repeats are not echoed again.
    const dry = this.channels.map((channel) => channel.slice());
    // Ends only for a strength below 1.
    for (let repeat = 1; strength ** repeat > 0.02; repeat++) {
      const shift = Math.round(delay * repeat * sampleRate);
      this.channels.forEach((channel, side) => {
        // Odd repeats come from the other channel, even ones from the same.
        const source = dry[(side + repeat) % 2]!;
        for (let index = 0; index < channel.length; index++)
          channel[(index + shift) % channel.length]! += source[index]! * strength ** repeat;
      });
    }
  }

  /** The content of a WAV file, normalized. */
  toWav(loudest = 0.85): Buffer {
    const [left, right] = this.channels;
    // Reduced rather than spread, since a channel of music has more samples than a call can take
    // as arguments.
    const peak = Math.max(
      ...this.channels.map((channel) => channel.reduce((most, value) => Math.max(most, Math.abs(value)), 0)),
    );
    const file = Buffer.alloc(44 + left.length * 4);
    file.write('RIFF');
    file.writeUInt32LE(file.length - 8, 4);
    file.write('WAVEfmt ', 8);
    file.writeUInt32LE(16, 16);
    file.writeUInt16LE(1, 20);
    file.writeUInt16LE(2, 22);
    file.writeUInt32LE(sampleRate, 24);
    file.writeUInt32LE(sampleRate * 4, 28);
    file.writeUInt16LE(4, 32);
    file.writeUInt16LE(16, 34);
    file.write('data', 36);
    file.writeUInt32LE(left.length * 4, 40);
    // One scale for both channels keeps their balance. The loudest sample becomes 27852 by
    // default.
    const scale = (loudest * 32767) / peak;
    left.forEach((value, index) => {
      file.writeInt16LE(Math.round(value * scale), 44 + index * 4);
      file.writeInt16LE(Math.round(right[index]! * scale), 46 + index * 4);
    });
    return file;
  }
}
