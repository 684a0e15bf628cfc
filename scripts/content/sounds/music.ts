/*
 * Composes looping background music from chords, a melody written as text and a style. A piece
 * goes through play, which lays chords, bass, rhythm and melody into one recording bar by bar,
 * then adds an echo over the whole. Positions are counted in beats and turned into seconds by the
 * length of a beat. What sounds beyond the last bar wraps to the first, so the loop has no gap.
 */
import { makeRandom } from '../art/draw';
import { beats } from './beats';
import { Recording } from './synthesizer';

/** The pitch of a key, counted from the middle C. */
const pitchOf = (key: number): number => 261.63 * 2 ** (key / 12);

interface Piece {
  /** Seconds of a beat. Bars have four. */
  readonly beat: number;
  /** One a bar, as keys from the root. */
  readonly chords: readonly (readonly [number, number, number])[];
  /** Eighths; a dot goes on with the note before, a line is silent. Letters count up the scale from "a". */
  readonly melody: string;
  readonly scale: readonly number[];
  readonly style: 'cheerful' | 'floating';
}

function play({ beat, chords, melody, scale, style }: Piece): Recording {
  // Exactly as long as the bars, which the loop needs: 16 bars at 116 beats a minute make about
  // 33.1 seconds. The melody has to fill the same bars with eight steps each.
  const recording = new Recording(chords.length * 4 * beat);
  const random = makeRandom(3);
  const isCheerful = style === 'cheerful';

  chords.forEach((chord, bar) => {
    const start = bar * 4 * beat;
    chord.forEach((key, index) => {
      // Each chord lasts 0.6 beats into the next bar, so that the slow attack of the following one
      // is covered. The three keys are spread to the left, middle and right.
      recording.play({
        wave: 'triangle',
        start,
        duration: 4.6 * beat,
        pitch: pitchOf(key - 12),
        volume: isCheerful ? 0.07 : 0.14,
        attack: isCheerful ? 0.15 : beat * 1.2,
        fade: 1,
        side: (index - 1) * 0.5,
      });
    });
    const bass = pitchOf(chord[0] - 24);
    // Beats within the bar. The note on beat 3, which the floating style lacks, is a fifth above
    // the bass.
    for (const at of isCheerful ? [0, 1.5, 2, 3] : [0, 2.5])
      recording.play({
        wave: 'triangle',
        start: start + at * beat,
        duration: beat * (isCheerful ? 0.8 : 1.8),
        pitch: at === 3 ? bass * 1.5 : bass,
        volume: 0.32,
        fade: 1.6,
      });
    // The floating style plays one key per eighth and moves up an octave halfway. For the chord
    // -3, 0, 4 that gives -3, 0, 4, 0, then 16, 9, 12, 16.
    for (let eighth = 0; eighth < 8; eighth++) {
      const at = start + (eighth * beat) / 2;
      if (isCheerful)
        recording.play({
          wave: 'noise',
          start: at,
          duration: 0.05,
          pitch: 9000,
          volume: eighth % 2 ? 0.09 : 0.05,
          side: 0.3,
        });
      // Plucked chords between the beats, or broken ones that wander through space.
      if (isCheerful ? eighth % 2 === 1 : true)
        for (const key of isCheerful
          ? chord
          : [chord[[0, 1, 2, 1, 2, 0, 1, 2][eighth]!]! + (eighth > 3 ? 12 : 0)])
          recording.play({
            wave: 'sine',
            start: at,
            duration: isCheerful ? 0.16 : 0.6,
            pitch: pitchOf(key),
            volume: isCheerful ? 0.08 : 0.11,
            fade: 2.5,
            side: random(-0.6, 0.6),
          });
    }
    if (isCheerful)
      for (const at of [0, 2])
        recording.play({
          wave: 'sine',
          start: start + at * beat,
          duration: 0.16,
          pitch: [150, 45],
          volume: 0.4,
        });
  });

  const steps = melody.replaceAll(/\s/g, '');
  for (let index = 0; index < steps.length; index++) {
    const step = steps.charCodeAt(index) - 97;
    // Dots and lines come before "a" in the character table, so they are negative here. Dots were
    // already counted into the note before them.
    if (step < 0) continue;
    let length = 1;
    while (steps[index + length] === '.') length++;
    // Letters beyond the scale go on an octave higher. With five steps, "f" is 5, which is the
    // first step plus 12: key 12, or 523 hertz, in the major scale.
    const key = scale[step % scale.length]! + 12 * Math.floor(step / scale.length);
    const note = {
      start: (index * beat) / 2,
      duration: (length * beat) / 2 + 0.25,
      attack: isCheerful ? 0.01 : 0.06,
      fade: 1.7,
    };
    recording.play({ ...note, wave: 'triangle', pitch: pitchOf(key), volume: 0.22 });
    recording.play({ ...note, wave: 'sine', pitch: pitchOf(key + 12), volume: 0.08 });
  }
  // Last, since the echo copies only what has been played so far. It repeats until it is fainter
  // than 0.02: twice at 0.22, four times at 0.42.
  recording.echo(beat * 0.75, isCheerful ? 0.22 : 0.42);
  return recording;
}

const major = [0, 2, 4, 7, 9];
/**
 * The lowest key comes first and is the root, which the bass relies on.
 */
const [C, G, a, F, d, e] = [
  [0, 4, 7],
  [-5, -1, 2],
  [-3, 0, 4],
  [-7, -3, 0],
  [2, 5, 9],
  [4, 7, 11],
] as const;

/**
 * Functions, so a piece is only synthesized when it is asked for, and anew with each call.
 */
export const music: Readonly<Record<string, () => Recording>> = {
  ...beats,
  hills_theme: () =>
    play({
      beat: 60 / 116,
      chords: [C, G, a, F, C, G, F, G, a, e, F, C, d, G, C, G],
      scale: major,
      style: 'cheerful',
      melody: `
        f.d.c.d. e..dc... f.hgf.d. e.d.c.-- f.d.c.d. e..gh... j.hgf.e. d.e.----
        h.jhg.f. g..hg... f.gfe.d. f...---- e.gfe.d. e..ge.d. f......- --d.e.--`,
    }),
  space_theme: () =>
    play({
      beat: 60 / 84,
      chords: [a, F, C, G, a, F, d, e],
      scale: [-3, 0, 2, 4, 7],
      style: 'floating',
      melody: `
        f....... e...d... f.....g. h....... -------- f...h... i...g... e.......`,
    }),
};
