/*
 * Tests the generator mostly by measuring what it makes: sounds are synthesized, and `frequencyOf`
 * and `loudest` reduce the samples to a pitch and a peak. These are compared with tolerances,
 * because counted crossings and filtered peaks are approximate. Storage and the WAV header are
 * compared exactly.
 */
import { expect, test } from 'vitest';
import { encodeWave } from './encodeWave';
import { presets, vary } from './presets';
import { createSound, parameterNames, parameters, parseSound, serializeSound, waveforms } from './Sound';
import { sampleRate, synthesize } from './synthesize';

/** The number of upward zero crossings per second. */
function frequencyOf(samples: Float32Array): number {
  let rises = 0;
  for (let index = 1; index < samples.length; index++)
    if (samples[index - 1]! < 0 && samples[index]! >= 0) rises++;
  // A tone rises through zero once per period, so 250 rises in 22,050 samples make 500 Hz.
  return (rises / samples.length) * sampleRate;
}
const loudest = (samples: Float32Array) =>
  samples.reduce((most, sample) => Math.max(most, Math.abs(sample)), 0);

test('a tone has its pitch, its length and its volume', () => {
  // Noise has no steady pitch to count.
  for (const waveform of waveforms.filter((name) => name !== 'noise')) {
    const samples = synthesize(createSound({ waveform, frequency: 500, sustain: 1, decay: 0, volume: 50 }));
    expect(samples).toHaveLength(sampleRate);
    // A precision of -1 allows a difference below 5, and a precision of 1 in the next check one
    // below 0.05.
    expect(frequencyOf(samples)).toBeCloseTo(500, -1);
    expect(loudest(samples)).toBeCloseTo(0.5, 1);
  }
});

test('the pitch jumps and slides', () => {
  // Twelve semitones are an octave, so the pitch doubles halfway through the second.
  const sound = createSound({ frequency: 400, sustain: 1, decay: 0, jump: 12, jumpDelay: 0.5 });
  const samples = synthesize(sound);
  expect(frequencyOf(samples.subarray(0, sampleRate / 2))).toBeCloseTo(400, -1);
  expect(frequencyOf(samples.subarray(sampleRate / 2))).toBeCloseTo(800, -1);
  const sliding = synthesize({ ...sound, jump: 0, slide: 1 });
  // The last tenth of a second has its middle at 0.95 s, when a slide of one octave per second has
  // reached 400 * 2 ** 0.95, about 773 Hz.
  expect(frequencyOf(sliding.subarray(-sampleRate / 10))).toBeCloseTo(400 * 2 ** 0.95, -2);
});

test('a sound fades in and out, and filters take their part away', () => {
  const samples = synthesize(createSound({ frequency: 1000, attack: 0.5, sustain: 0, decay: 0.5 }));
  // 1000 samples last about 0.023 s, in which the fade reaches only 0.6 * 0.023 / 0.5, about 0.03.
  expect(loudest(samples.subarray(0, 1000))).toBeLessThan(0.05);
  expect(loudest(samples.subarray(-1000))).toBeLessThan(0.05);
  // Each filter gets a tone well on the side that it cuts.
  const tone = createSound({ frequency: 2000, sustain: 0.5 });
  expect(loudest(synthesize({ ...tone, lowPass: 100 }))).toBeLessThan(0.1);
  expect(loudest(synthesize({ ...tone, frequency: 50, highPass: 2000 }))).toBeLessThan(0.1);
});

test('every preset can be heard, stays in its limits, and is the same after it was stored', () => {
  for (const { name, create } of presets)
    for (const sound of [create(), vary(create())]) {
      expect(loudest(synthesize(sound)), name).toBeGreaterThan(0.1);
      for (const parameter of parameterNames) {
        expect(sound[parameter]).toBeGreaterThanOrEqual(parameters[parameter].min);
        expect(sound[parameter]).toBeLessThanOrEqual(parameters[parameter].max);
      }
      // Exact equality holds because JSON keeps numbers unchanged and each value is within its
      // limits.
      expect(parseSound(serializeSound(sound))).toEqual(sound);
    }
  // An unknown wave, a number out of range and a wrong type each fall back to the default.
  expect(parseSound('{"waveform":"?","frequency":1e9,"volume":"loud"}')).toEqual(createSound());
});

test('a WAV file has a correct header', () => {
  const file = encodeWave(Float32Array.of(0, 1, -1), 8000);
  const view = new DataView(file.buffer);
  const text = new TextDecoder().decode(file);
  expect([text.slice(0, 4), text.slice(8, 16)]).toEqual(['RIFF', 'WAVEfmt ']);
  // Three samples take 6 bytes, and 36 bytes of header follow the size field: 42.
  expect([view.getUint32(4, true), view.getUint32(24, true), view.getUint32(40, true)]).toEqual([
    42, 8000, 6,
  ]);
  expect([44, 46, 48].map((offset) => view.getInt16(offset, true))).toEqual([0, 32767, -32767]);
});
