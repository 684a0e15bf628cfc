/*
 * Feeds random texts to the parser, the validating walk and the completion finder, and very long
 * repetitive ones to the parser alone. Nothing may throw, and the parts, names and problems must
 * lie where the text has them. The random texts come from a fixed seed, so a failure comes back in
 * the next run.
 */
import { expect, test } from 'vitest';
import { EventsScope } from '../events/EventsScope';
import { ExpressionNode } from '../parser/ExpressionNode';
import { parseExpression } from '../parser/parse';
import { type Syntax, valuesIn } from '../parser/syntax';
import { buildProjectWithUses } from '../testing/richUses';
import { JsPlatform } from '../vocabulary/JsPlatform';
import { ExpressionCompletionFinder } from './ExpressionCompletionFinder';
import { lonePlace } from './names';
import { walkExpression } from './walkExpression';

/** Seeded pseudo-random numbers, from 0 to below the limit. */
function makeRandom(seed: number): (limit: number) => number {
  let state = seed;
  return (limit) => {
    // Math.imul keeps the low 32 bits and the shift makes the sum unsigned, so the state divided
    // by 2 ** 32 stays below 1. From the seed 4 the first state is 1020562323, about 0.24 of the
    // range: a limit of 12 gives 2.
    state = (Math.imul(state, 1_664_525) + 1_013_904_223) >>> 0;
    return Math.floor((state / 2 ** 32) * limit);
  };
}

const pieces = [
  ...['Gull', 'Gull.X()', 'Gull.Floating::Speed(', 'Animals.', 'Score', 'Settings.Music', 'Visitors[', '::'],
  ...['ToString(', 'CameraX("Sky"', 'Harbor::Depth(1, ', 'Random', '"', '"text"', '\\"', '\\', '\n', ' '],
  ...[
    '+',
    '-',
    '*',
    '/',
    '(',
    ')',
    '[',
    ']',
    ',',
    '.',
    '1',
    '2.5',
    '.5',
    '_',
    'é',
    '𝒳',
    '\u0301',
    '$',
    '\0',
    '“',
    '”',
    "'",
  ],
];

/** Each node lies within its parent, after its previous sibling. */
function findMisplaced(syntax: Syntax): Syntax | undefined {
  let { start } = syntax;
  for (const value of valuesIn(syntax)) {
    // Here start is the end of the previous sibling: after a value from 0 to 2, one from 1 to 5 is
    // misplaced. Siblings may touch, and a value may be empty.
    if (value.start < start || value.end < value.start || value.end > syntax.end) return value;
    const misplaced = findMisplaced(value);
    if (misplaced) return misplaced;
    start = value.end;
  }
  return undefined;
}

test('any text can be parsed, validated and completed', () => {
  const random = makeRandom(4);
  const project = buildProjectWithUses();
  const { containers } = new EventsScope({ project, layout: project.getLayout('Shore') });
  const types = ['number', 'string', 'layer', 'variable', 'objectvar', 'object'];
  for (let run = 0; run < 100_000; run++) {
    // Joins up to 11 pieces; a length of 0 tests the empty text.
    const text = Array.from({ length: random(12) }, () => pieces[random(pieces.length)]).join('');
    const type = types[run % types.length] ?? '';
    const place = lonePlace(type, '', 'Gull');
    const complain = (what: string) => expect.fail(`In ${JSON.stringify(text)}, ${what} is out of place.`);
    const expression = parseExpression(text);
    if (findMisplaced(expression.root)) complain('a part');
    walkExpression(expression, place, containers, {
      name: ({ name, start, end, isQuoted }) => {
        // Whitespace within the written range doesn't count. Quoted names are exempt, since what
        // is written for them can differ from the name.
        const written = text.slice(start, end).replace(/\s/g, '');
        if (!isQuoted && written !== name) complain(`the name ${name}`);
      },
      problem: ({ start, end }) => {
        // An empty range at the very end of the text is allowed, for something that is missing
        // there.
        if (start < 0 || end < start || end > text.length) complain('a problem');
      },
    });
    const node = new ExpressionNode(expression);
    // Goes from -1, before the text, to its last character.
    const position = random(text.length + 1) - 1;
    ExpressionCompletionFinder.getCompletionDescriptionsFor(
      JsPlatform.get(),
      containers,
      type,
      '',
      'Gull',
      node,
      position,
    );
  }
});

test.each(['(', '-', 'ToString(', 'Visitors[', 'Gull.X(1+', '"a" + (', '()', '1+', '"', '$'])(
  'a hundred thousand times %s is parsed, too',
  (piece) => {
    // Many of these texts nest deeper with each repetition, so a parser that called itself without
    // a limit would exceed the stack. findMisplaced has no place here either, since it calls
    // itself for each level.
    const text = piece.repeat(100_000);
    const { root, problems } = parseExpression(text);
    const ends = [root.end, ...problems.map(({ end }) => end)];
    expect(ends.every((end) => end <= text.length)).toBe(true);
  },
);
