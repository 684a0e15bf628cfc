/*
 * Composes pieces of electronic music from chords, a bass pattern and a melody written as letters.
 * play puts drums and bass into one recording and chords, arpeggio and melody into another, which
 * alone gets an echo, then adds the second to the first. The entries of beats are functions, so a
 * piece is computed only when it's asked for.
 */
import { Recording, type Tone } from './synthesizer';

/** The pitch of a key, counted from the middle C. */
const pitchOf = (key: number): number => 261.63 * 2 ** (key / 12);

interface Piece {
  /** Seconds of a beat. Bars have four. */
  readonly beat: number;
  /** One a bar, as keys from the root. */
  readonly chords: readonly (readonly [number, number, number])[];
  /** Eighths: keys from the root. A dot goes on with the note before, a line is silent. */
  readonly melody: readonly (number | '.' | '-')[];
  /** How the bass goes through a bar, in eighths: keys above the root of the chord. */
  readonly bass: readonly (number | '-')[];
  readonly lead: Tone['wave'];
}

/** Electric music with drums, for games that are fast. */
function play({ beat, chords, melody, bass, lead }: Piece): Recording {
  // The chords set the length: 16 bars at 128 beats a minute last 16 * 4 * 60 / 128 = 30 seconds.
  // A melody therefore needs eight eighths for each chord to fill the piece.
  const recording = new Recording(chords.length * 4 * beat);
  const echoing = new Recording(chords.length * 4 * beat);
  chords.forEach((chord, bar) => {
    const start = bar * 4 * beat;
    for (let at = 0; at < 4; at++) {
      const time = start + at * beat;
      recording.play({ wave: 'sine', start: time, duration: 0.2, pitch: [170, 42], volume: 0.6, fade: 1.6 });
      // Counting starts at 0, so this adds a hit on the second and fourth beat.
      if (at % 2) {
        recording.play({ wave: 'noise', start: time, duration: 0.2, pitch: 3200, volume: 0.75, fade: 2.4 });
        recording.play({ wave: 'triangle', start: time, duration: 0.1, pitch: [260, 170], volume: 0.22 });
      }
      const offbeat = { wave: 'noise', start: time + beat / 2, duration: 0.06, pitch: 9500 } as const;
      recording.play({ ...offbeat, volume: 0.16, side: 0.3 });
    }
    // The first key of a chord counts as its root, and the bass lies two octaves below it. For F,
    // key 12 gives -7 - 24 + 12 = -19.
    bass.forEach((key, eighth) => {
      if (key === '-') return;
      const note = { start: start + (eighth * beat) / 2, duration: beat * 0.48, fade: 0.9 };
      recording.play({ ...note, wave: 'saw', pitch: pitchOf(chord[0] - 24 + key), volume: 0.26 });
      recording.play({ ...note, wave: 'sine', pitch: pitchOf(chord[0] - 24 + key), volume: 0.22 });
    });
    chord.forEach((key, index) => {
      const side = (index - 1) * 0.6;
      const held = { start, duration: 4.4 * beat, attack: beat, fade: 1, side };
      // The slight detuning against the triangle wave makes the chord sound wider.
      echoing.play({ ...held, wave: 'saw', pitch: pitchOf(key) * 1.003, volume: 0.035 });
      echoing.play({ ...held, wave: 'triangle', pitch: pitchOf(key), volume: 0.07 });
    });
    // Sixteenths go through the chord as 0, 1, 2, 1, one octave up for four steps, then two
    // octaves up for the next four.
    for (let step = 0; step < 16; step++)
      echoing.play({
        wave: 'square',
        start: start + (step * beat) / 4,
        duration: beat * 0.3,
        pitch: pitchOf(chord[[0, 1, 2, 1][step % 4]!]! + (step % 8 > 3 ? 24 : 12)),
        volume: 0.035,
        side: step % 2 ? 0.5 : -0.5,
      });
  });
  melody.forEach((key, index) => {
    if (typeof key === 'string') return;
    // Dots lengthen the note they follow: a letter with three dots lasts four eighths, or two
    // beats, plus 0.15 seconds. Reading past the end gives undefined, which ends the loop.
    let length = 1;
    while (melody[index + length] === '.') length++;
    const note = {
      start: (index * beat) / 2,
      duration: (length * beat) / 2 + 0.15,
      attack: 0.015,
      fade: 1.3,
    };
    echoing.play({ ...note, wave: lead, pitch: pitchOf(key), volume: 0.13 });
    echoing.play({ ...note, wave: 'triangle', pitch: pitchOf(key - 12) * 1.004, volume: 0.12 });
  });
  // The echo has to come before the mix below, or it would blur the drums and the bass too.
  echoing.echo(beat * 0.75, 0.35);
  recording.channels.forEach((channel, side) => {
    echoing.channels[side]!.forEach((value, index) => {
      channel[index]! += value;
    });
  });
  return recording;
}

/** Notes by their letters, as one reads them: small ones are an octave higher. */
const names = 'C D EF G A Bc d ef g a b';
/**
 * The place of a letter in names is its key, and the spaces there stand for the black keys: E is
 * 4, F is 5, c is 12. White space is removed from the notes first, since it would otherwise be
 * found as a key.
 */
const read = (notes: string): (number | '.' | '-')[] =>
  Array.from(notes.replaceAll(/\s/g, ''), (note) =>
    note === '.' || note === '-' ? note : names.indexOf(note),
  );

const [C, G, a, F, d, E] = [
  [0, 4, 7],
  [-5, -1, 2],
  [-3, 0, 4],
  [-7, -3, 0],
  [2, 5, 9],
  [-8, -4, -1],
] as const;

export const beats: Readonly<Record<string, () => Recording>> = {
  sunset_theme: () =>
    play({
      beat: 60 / 118,
      chords: [F, G, a, C, F, G, a, a, F, G, a, C, d, F, G, G],
      bass: [0, 0, 12, 0, 0, 0, 12, 7],
      lead: 'saw',
      melody: read(`
        --c.d.e. d...B... c...A... G.....-- --c.d.e. g...e.d. e....... ......--
        --a.g.e. d...B.d. c...A.c. e...g... f.e.d.c. a...g.f. g....... ....----`),
    }),
  neon_theme: () =>
    play({
      beat: 60 / 128,
      chords: [a, a, F, G, a, a, d, E, a, a, F, G, d, F, E, E],
      bass: [0, '-', 0, 12, '-', 0, 10, 12],
      lead: 'square',
      melody: read(`
        A.--A.c. e...d.c. A...c... d...B.-- A.--A.c. e...g.e. f.e.d.c. B.......
        a.--e.a. g.e.d.e. f...c.f. g...d.B. d.e.f.a. c.d.e.f. e....... ....----`),
    }),
};
