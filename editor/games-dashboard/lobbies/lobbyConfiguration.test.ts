/*
 * Checks that changing the size of a lobby respects its limits and takes the minimum along.
 */
import { expect, it } from 'vitest';
import { changeMaxPlayers } from './lobbyConfiguration';

// Starting from a minimum of 5, a wish for 20 is cut to the limit of 8, and 1 is raised to 2.
it.each([
  { wanted: 3, minPlayers: 3, maxPlayers: 3 },
  { wanted: 7, minPlayers: 5, maxPlayers: 7 },
  { wanted: 20, minPlayers: 5, maxPlayers: 8 },
  { wanted: 1, minPlayers: 2, maxPlayers: 2 },
])('a lobby for $wanted holds $maxPlayers, and starts with $minPlayers', ({ wanted, ...expected }) =>
  expect(
    changeMaxPlayers({ minPlayers: 5, maxPlayers: 6, canJoinAfterStart: true }, wanted, 8),
  ).toMatchObject(expected),
);
