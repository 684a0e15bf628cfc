/** A sound effect: one tone or noise, with what happens to it over time. */
export interface Sound extends Record<ParameterName, number> {
  waveform: Waveform;
}

/**
 * The wave buttons appear in this order, and `parseSound` accepts these names only.
 */
export const waveforms = ['sine', 'triangle', 'square', 'sawtooth', 'noise'] as const;
export type Waveform = (typeof waveforms)[number];

/**
 * Describes one number of a sound. The limits hold for the slider, for `parseSound` and for
 * `vary`, so changing them also changes which stored values are accepted.
 */
export interface Parameter {
  label: string;
  group: 'Volume' | 'Pitch' | 'Tone';
  min: number;
  max: number;
  initial: number;
  unit: string;
  /** A non-linear slider: small values get more room. */
  isFineWhenSmall?: boolean;
}

/**
 * Derived from the table: a new entry there becomes a field of `Sound`, gets a slider and is
 * stored, but has no effect until `synthesize` uses it.
 */
export type ParameterName = keyof typeof table;

/**
 * `satisfies` checks the entries but keeps their keys as literal names; a type annotation with
 * string keys would make `ParameterName` any string.
 */
const table = {
  volume: { label: 'Volume', group: 'Volume', min: 0, max: 100, initial: 60, unit: '%' },
  attack: { label: 'Fade in', group: 'Volume', min: 0, max: 2, initial: 0, unit: 's', isFineWhenSmall: true },
  sustain: { label: 'Hold', group: 'Volume', min: 0, max: 3, initial: 0.1, unit: 's', isFineWhenSmall: true },
  punch: { label: 'Punch', group: 'Volume', min: 0, max: 100, initial: 0, unit: '%' },
  decay: {
    label: 'Fade out',
    group: 'Volume',
    min: 0,
    max: 3,
    initial: 0.2,
    unit: 's',
    isFineWhenSmall: true,
  },
  frequency: {
    label: 'Frequency',
    group: 'Pitch',
    min: 20,
    max: 8000,
    initial: 440,
    unit: 'Hz',
    isFineWhenSmall: true,
  },
  slide: { label: 'Slide', group: 'Pitch', min: -24, max: 24, initial: 0, unit: 'oct/s' },
  jump: { label: 'Jump', group: 'Pitch', min: -24, max: 24, initial: 0, unit: 'semitones' },
  jumpDelay: {
    label: 'Jump after',
    group: 'Pitch',
    min: 0,
    max: 1,
    initial: 0.08,
    unit: 's',
    isFineWhenSmall: true,
  },
  vibratoDepth: { label: 'Vibrato', group: 'Pitch', min: 0, max: 12, initial: 0, unit: 'semitones' },
  vibratoSpeed: { label: 'Vibrato speed', group: 'Pitch', min: 1, max: 60, initial: 12, unit: 'Hz' },
  width: { label: 'Square width', group: 'Tone', min: 5, max: 95, initial: 50, unit: '%' },
  lowPass: {
    label: 'Cut highs above',
    group: 'Tone',
    min: 50,
    max: 20000,
    initial: 20000,
    unit: 'Hz',
    isFineWhenSmall: true,
  },
  highPass: {
    label: 'Cut lows below',
    group: 'Tone',
    min: 0,
    max: 5000,
    initial: 0,
    unit: 'Hz',
    isFineWhenSmall: true,
  },
} satisfies Record<string, Parameter>;

/**
 * The wider type lets `isFineWhenSmall` be read from each entry, including those that leave it
 * out.
 */
export const parameters: Record<ParameterName, Parameter> = table;
/**
 * Keeps the order of the table, which is thus the order of the sliders within a group.
 */
export const parameterNames = Object.keys(table) as ParameterName[];

/**
 * The changes come last and win over the initial values. They aren't compared with the limits, so
 * callers have to stay within them.
 */
export function createSound(changes: Partial<Sound> = {}): Sound {
  const initial = Object.fromEntries(parameterNames.map((name) => [name, parameters[name].initial]));
  return { waveform: 'sine', ...(initial as Record<ParameterName, number>), ...changes };
}

/**
 * The version stands beside the fields of the sound in one flat object; `parseSound` picks fields
 * by name and passes over it.
 */
export const serializeSound = (sound: Sound): string => JSON.stringify({ version: 1, ...sound });

/** Parses a stored sound. Missing or invalid values get their defaults. */
export function parseSound(text: string): Sound {
  // Text that isn't JSON throws here; the defaults are only for single values.
  const stored: Record<string, unknown> = JSON.parse(text);
  const sound = createSound();
  const waveform = waveforms.find((name) => name === stored['waveform']);
  if (waveform) sound.waveform = waveform;
  for (const name of parameterNames) {
    const value = stored[name];
    const { min, max } = parameters[name];
    // The limits themselves are accepted. A value beyond them isn't moved to the nearest limit: a
    // frequency of 1e9 becomes the initial 440, not 8000.
    if (typeof value === 'number' && value >= min && value <= max) sound[name] = value;
  }
  return sound;
}
