import { expect, it, vi } from 'vitest';
import { getProjectLocation } from './getProjectLocation';

vi.mock('@foundation/optionalRequire', async () => {
  const path = await import('pathe');
  return { optionalRequire: () => path };
});

it.each([
  ['My game: the "best"?', null, '/games/My game the best.json'],
  ['', null, '/games/game.json'],
  ['a'.repeat(250), null, `/games/${'a'.repeat(200)}.json`],
  ['Con', null, '/games/game Con.json'],
  ['a\u0000b', null, '/games/a b.json'],
  ['../../secret', null, '/games/.. .. secret.json'],
  ['Other', { fileIdentifier: '/chosen/folder/Before.json' }, '/chosen/folder/Other.json'],
])('gives "%s" a file in the right folder', (projectName, saveAsLocation, fileIdentifier) => {
  expect(getProjectLocation({ projectName, saveAsLocation, newProjectsDefaultFolder: '/games' })).toEqual({
    fileIdentifier,
  });
});
