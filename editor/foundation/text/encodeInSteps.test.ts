import { runAtOnce } from '@core/binding/steps';
import { expect, it } from 'vitest';
import { encodeInSteps } from './encodeInSteps';

it.each([
  // At most one of them can end up between two pieces.
  ['emoji', '🙂'.repeat(800_000)],
  ['an odd number of characters before them', `a${'🙂'.repeat(800_000)}`],
  ['broken ones', `\ud83d${'🙂'.repeat(800_000)}`],
])('encodes long texts as a whole: %s', (_, text) => {
  const bytes = runAtOnce(encodeInSteps([text, '', 'end']));
  expect(Buffer.compare(bytes, Buffer.from(new TextEncoder().encode(`${text}end`)))).toBe(0);
});
