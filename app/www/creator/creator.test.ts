import { expect, test } from 'vitest';
import { describeGame } from './Conversation';
import { findOptions, insertOption } from './commandMenu';
import { findItem, fitLayout, sketchDraft } from './sceneMap';

test.each([
  ['Make the @he', ['Hero']],
  ['@', ['Hero', 'Gem']],
  ['hero@', []],
  ['/', 6],
  ['Please /GAME', ['Create a 2D game about', 'Create a 3D driving game at sunset']],
  ['/nothing', []],
  ['/find it', []],
])('"%s" is followed by suggestions', (text, options) => {
  const found = findOptions(text, ['Hero', 'Gem', 'Gem']);
  if (typeof options === 'number') expect(found).toHaveLength(options);
  else expect(found).toEqual(options);
});

test('a suggestion replaces the word that asked for it', () => {
  expect(insertOption('Make the @he', 'Hero $&')).toBe('Make the Hero $& ');
});

test('what is on top can be dragged, and backgrounds stay', () => {
  const item = { index: 0, x: 0, y: 0 };
  const layout = {
    ...{ scene: 'Level', world: false, sky: null, width: 1280, height: 720 },
    items: [
      { ...item, name: 'Ground', w: 1280, h: 720 },
      { ...item, name: 'Below', x: 100, y: 100, w: 50, h: 50 },
      { ...item, name: 'Dot', x: 120, y: 120, w: 1, h: 1 },
    ],
  };
  const transform = fitLayout(layout);
  expect(transform.scale).toBeCloseTo(264 / 720);
  const find = (x: number, y: number) => findItem(layout, transform, { x, y })?.name;
  expect([find(500, 500), find(105, 105), find(130, 130)]).toEqual([undefined, 'Below', 'Dot']);
});

test('a design is sketched as far as it makes sense', () => {
  const draft = { mode: 'collect', sky: '#88CCff', items: [[1, 2], 'x', [1], [3, Number.NaN]], foes: 'none' };
  expect(sketchDraft(draft)).toMatchObject({
    sky: [136, 204, 255],
    items: [{ name: 'Hero' }, { name: 'Prize', x: 1, y: 2 }],
  });
  expect(sketchDraft({ sky: 'red' })?.sky).toBeNull();
  expect(sketchDraft({ ...draft, mode: 'driving3d' })).toBeNull();
});

test.each([
  [{ title: 'Drive', lighting: 'Night', rules: { mode: 'driving3d' } }, 'Drive · Night'],
  [{ notes: ['a', 'b'] }, 'a\nb'],
  [{ title: 'Run', rules: { mode: 'dodge', lives: 3, goal: 40 } }, 'Run · dodge · 3 lives · 40 seconds'],
  [
    { title: 'Frog', rules: { mode: 'collect', lives: 1, goal: 9, economy: { win: 25, price: 60 } } },
    'Frog · collect · 1 lives · 9 points\n25 per win · Extra life 60 · 3 wins',
  ],
] as const)('%o is summed up', (reply, text) => {
  expect(describeGame(reply as Parameters<typeof describeGame>[0])).toBe(text);
});
