/** A model whose answer depends on a word of the user's request, for all stand-ins of AI providers. */

/** How long the word "slow" makes it take, in milliseconds. */
const slowAnswer = 20_000;

const look = { hero: { search: 'frog' }, prize: { search: 'gem' }, hazard: { search: 'bee' } };

/** @param {string} mode */
const makeGame = (mode, design = {}) => ({
  title: `Frog ${mode}`,
  summary: 'Move with the arrow keys.',
  mode,
  sky: '#88ccff',
  theme: 'grass',
  speed: 380,
  dangerSpeed: 140,
  goal: 12,
  lives: 3,
  enemies: 2,
  pattern: 'bounce',
  ...look,
  items: [
    [300, 250],
    [920, 310],
  ],
  foes: [
    [260, 155],
    [740, 150],
  ],
  ...design,
});

/** By the word that asks for them. The first that is found counts. */
const replies = {
  broken: 'I would love to, but here is no game.',
  endless: 'and so on '.repeat(110_000),
  question: { action: 'answer', answer: 'Collect the gems, and avoid the bees.' },
  find: { action: 'search', answer: 'These would fit.', search: 'green frog', emoji: '🐸' },
  undo: { action: 'undo', answer: 'The former sky is back.' },
  apple: {
    action: 'edit',
    answer: 'The gems are apples now.',
    changes: [{ op: 'sprite', object: 'Prize', search: 'red apple' }],
  },
  slower: {
    action: 'edit',
    answer: 'The bees are slower now, and the sky is pink.',
    changes: [
      { op: 'rules', dangerSpeed: 90 },
      { op: 'sky', value: '#ffaacc' },
    ],
  },
  dodge: makeGame('dodge'),
  catch: makeGame('catch'),
  shooter: makeGame('shooter', { dangerSpeed: 90 }),
  runner: makeGame('runner', { dangerSpeed: 160 }),
  platform: makeGame('platform'),
  driv: {
    title: 'Night drive',
    summary: 'Drive through the gates.',
    mode: 'driving3d',
    look: 'Neon city',
    gates: 5,
  },
  arena: {
    title: 'Robot roof',
    summary: 'Collect the cores.',
    mode: 'arena3d',
    look: 'Sunset',
    pickupPoints: 20,
  },
  collect: makeGame('collect'),
};

/**
 * @param {string} prompt It ends with the user's request as a JSON string.
 * @returns {{ text: string, time: number, status: number }} The status is that of a refusal, which "refuse 429" asks for.
 */
export function answer(prompt) {
  const request = /"(?:[^"\\]|\\.)*"\s*$/.exec(prompt)?.[0] ?? '';
  const word = Object.keys(replies).find((each) => request.toLowerCase().includes(each)) ?? 'collect';
  const reply = replies[/** @type {keyof typeof replies} */ (word)];
  return {
    text: typeof reply === 'string' ? reply : `Here it is:\n${JSON.stringify(reply)}`,
    time: /\bslow\b/i.test(request) ? slowAnswer : 0,
    status: Number(/refuse (\d{3})/i.exec(request)?.[1] ?? 200),
  };
}
