/*
 * Makes sounds to begin with. A preset hands `createSound` the values that give it its character,
 * fixed or drawn anew at each call, and the others keep their initial values. `vary` starts from
 * an existing sound instead and moves its numbers. Ranges written here must lie within the limits
 * in `parameters`: `createSound` doesn't check them, and `parseSound` would replace a value
 * outside them with its default.
 */
import { createSound, parameterNames, parameters, type Sound, type Waveform } from './Sound';

export interface Preset {
  name: string;
  /** Each time a little different. */
  create(): Sound;
}

const between = (least: number, most: number): number => least + Math.random() * (most - least);
/**
 * `Math.random()` stays below 1, so the index stays below the length; at least one choice must be
 * given.
 */
const oneOf = <Choice>(...choices: Choice[]): Choice => choices[Math.floor(Math.random() * choices.length)]!;

export const presets: readonly Preset[] = [
  { name: 'Tone', create: () => createSound({ sustain: 0.2 }) },
  {
    name: 'Coin',
    create: () =>
      createSound({
        waveform: oneOf<Waveform>('square', 'triangle'),
        frequency: between(800, 1300),
        jump: oneOf(5, 7),
        jumpDelay: between(0.05, 0.09),
        sustain: 0.08,
        punch: 40,
        decay: between(0.2, 0.35),
      }),
  },
  {
    name: 'Laser',
    // The slide is in octaves per second: at -10 the pitch halves every tenth of a second.
    create: () =>
      createSound({
        waveform: oneOf<Waveform>('square', 'sawtooth'),
        frequency: between(900, 2000),
        slide: between(-14, -7),
        width: between(20, 50),
        sustain: between(0.04, 0.1),
        decay: between(0.1, 0.2),
        highPass: 150,
      }),
  },
  {
    name: 'Explosion',
    // For noise, the frequency sets how often a new random value is drawn, so the falling slide
    // makes the rumble coarser.
    create: () =>
      createSound({
        waveform: 'noise',
        frequency: between(400, 1600),
        slide: between(-3, -1),
        sustain: between(0.1, 0.25),
        punch: 70,
        decay: between(0.5, 1),
        lowPass: between(1200, 4000),
      }),
  },
  {
    name: 'Power-up',
    create: () =>
      createSound({
        waveform: oneOf<Waveform>('square', 'sawtooth', 'triangle'),
        frequency: between(250, 500),
        slide: between(2, 5),
        vibratoDepth: between(0, 3),
        vibratoSpeed: between(10, 20),
        sustain: 0.2,
        decay: between(0.2, 0.4),
        lowPass: 8000,
      }),
  },
  {
    name: 'Hit',
    create: () =>
      createSound({
        waveform: oneOf<Waveform>('square', 'sawtooth', 'noise'),
        frequency: between(250, 700),
        slide: between(-12, -6),
        sustain: between(0.02, 0.06),
        punch: 30,
        decay: between(0.08, 0.16),
      }),
  },
  {
    name: 'Jump',
    // Lasting 0.2 to 0.3 s, the slide lifts the pitch by 0.6 to 1.8 octaves.
    create: () =>
      createSound({
        waveform: 'square',
        frequency: between(200, 400),
        slide: between(3, 6),
        width: between(25, 50),
        sustain: 0.1,
        decay: between(0.1, 0.2),
        lowPass: 6000,
      }),
  },
  {
    name: 'Click',
    create: () =>
      createSound({
        waveform: oneOf<Waveform>('sine', 'triangle', 'square'),
        frequency: between(500, 1200),
        sustain: between(0.01, 0.03),
        decay: between(0.02, 0.05),
        highPass: 200,
      }),
  },
];

/** The same sound, with every value moved a little. */
export function vary(sound: Sound): Sound {
  // A copy, so the sound that was passed in stays as it is.
  const varied = { ...sound };
  for (const name of parameterNames) {
    // The volume stays as the user has set it.
    if (name === 'volume') continue;
    const { min, max } = parameters[name];
    // Scaling leaves a zero at zero, so a sound without a slide or a jump doesn't get one. 440 Hz
    // ends up between 374 and 506, and a `lowPass` of 20000 can't go higher because of the limit.
    varied[name] = Math.min(max, Math.max(min, sound[name] * between(0.85, 1.15)));
  }
  return varied;
}
