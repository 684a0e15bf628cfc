/*
 * Synthesizes the short game sounds while the module loads and shares them by name as finished
 * stereo recordings. Each entry gives its tones, written out or built by notes, and record mixes
 * them into one buffer of the given length. Importing the module therefore costs the work for the
 * whole table.
 */
import { Recording, type Tone } from './synthesizer';

/**
 * Seconds. A tone that runs past the duration is not cut but wraps to the start, so a sound played
 * once needs room for its latest tone: the coin's second note starts at 0.07 and lasts 0.32, which
 * ends at 0.39 of 0.42.
 */
const record = (duration: number, ...tones: Tone[]): Recording => {
  const recording = new Recording(duration);
  // Tones add up in the buffer. Noise tones share the recording's random generator, so their order
  // decides which values each one gets.
  for (const tone of tones) recording.play(tone);
  return recording;
};

/** Notes in a row, each a little later than the one before. */
const notes = (
  pitches: readonly number[],
  every: number,
  duration: number,
  tone: Partial<Tone> = {},
): Tone[] =>
  pitches.map((pitch, index) => ({ wave: 'triangle', start: index * every, duration, pitch, ...tone }));

/**
 * In the win, the second group brings its own start, which replaces the computed one because notes
 * spreads the extra fields last: four notes begin together at 0.8. The engine's pitches make whole
 * numbers of waves in its one second. The skid's two copies, half a second apart, rise and fall
 * evenly, so their loudness adds up to 1 throughout.
 */
export const effects: Readonly<Record<string, Recording>> = {
  jump: record(
    0.24,
    { wave: 'square', duration: 0.22, pitch: [260, 620], volume: 0.5, fade: 1.5 },
    { wave: 'sine', duration: 0.2, pitch: [320, 760], volume: 0.5 },
  ),
  bounce: record(
    0.4,
    { wave: 'sine', duration: 0.38, pitch: [180, 900], fade: 1.5 },
    { wave: 'triangle', duration: 0.3, pitch: [240, 1100], volume: 0.4 },
  ),
  coin: record(
    0.42,
    ...notes([988, 1319], 0.07, 0.32),
    ...notes([1976, 2637], 0.07, 0.2, { wave: 'sine', volume: 0.3 }),
  ),
  stomp: record(
    0.25,
    { wave: 'sine', duration: 0.2, pitch: [340, 70], fade: 1.5 },
    { wave: 'noise', duration: 0.12, pitch: [3000, 500], volume: 0.8 },
  ),
  hurt: record(
    0.45,
    { wave: 'square', duration: 0.4, pitch: [480, 110], fade: 1.2 },
    { wave: 'noise', duration: 0.15, pitch: 2000, volume: 0.6 },
  ),
  checkpoint: record(0.8, ...notes([523, 659, 784, 1047], 0.08, 0.5)),
  win: record(
    1.9,
    ...notes([523, 659, 784, 1047, 784, 1047], 0.13, 0.45),
    ...notes([523, 659, 784, 1047], 0, 1, { start: 0.8, volume: 0.6 }),
  ),
  lose: record(
    1.2,
    ...notes([392, 370, 349, 262], 0.2, 0.5, { wave: 'square', volume: 0.6 }),
    ...notes([196, 185, 175, 131], 0.2, 0.55),
  ),
  click: record(0.1, { wave: 'triangle', duration: 0.09, pitch: [700, 900] }),
  powerup: record(0.6, ...notes([440, 554, 659, 880, 1109], 0.055, 0.3), {
    wave: 'sine',
    duration: 0.5,
    pitch: [440, 1760],
    volume: 0.3,
  }),
  laser: record(
    0.22,
    { wave: 'saw', duration: 0.2, pitch: [1500, 220], fade: 1.5 },
    { wave: 'sine', duration: 0.16, pitch: [2200, 400], volume: 0.4 },
  ),
  hit: record(
    0.3,
    { wave: 'noise', duration: 0.25, pitch: [4000, 400] },
    { wave: 'square', duration: 0.2, pitch: [240, 80], volume: 0.8 },
  ),
  explosion: record(
    0.95,
    { wave: 'noise', duration: 0.9, pitch: [3500, 120], volume: 2.2, fade: 2.2 },
    { wave: 'sine', duration: 0.6, pitch: [130, 35], fade: 1.5 },
  ),
  clonk: record(
    0.35,
    { wave: 'triangle', duration: 0.3, pitch: [420, 180], fade: 2 },
    { wave: 'noise', duration: 0.1, pitch: [2600, 700], volume: 0.9 },
    { wave: 'sine', duration: 0.2, pitch: [120, 60] },
  ),
  shockwave: record(
    1.1,
    { wave: 'sine', duration: 0.9, pitch: [70, 320], volume: 0.9, fade: 1.4 },
    { wave: 'noise', duration: 1, pitch: [600, 6000], volume: 0.9, attack: 0.08, fade: 2 },
    { wave: 'saw', duration: 0.5, pitch: [900, 110], volume: 0.4 },
  ),

  // These are repeated without end. Their loudness stays the same, and their waves fit together at the ends.
  engine: record(
    1,
    { wave: 'saw', duration: 1, pitch: 52, attack: 0, fade: 0 },
    { wave: 'saw', duration: 1, pitch: 56, volume: 0.7, attack: 0, fade: 0 },
    { wave: 'square', duration: 1, pitch: 104, volume: 0.5, attack: 0, fade: 0 },
  ),
  skid: record(
    1,
    ...[0, 0.5].flatMap((begin): Tone[] => [
      { wave: 'noise', start: begin, duration: 1, pitch: 2400, attack: 0.5, fade: 1 },
      { wave: 'saw', start: begin, duration: 1, pitch: [880, 860], volume: 0.12, attack: 0.5, fade: 1 },
    ]),
  ),
};
