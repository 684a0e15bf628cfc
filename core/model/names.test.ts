/*
 * Runs a table of names through getSafeName and isNameSafe; a name counts as safe exactly when
 * making it safe leaves it unchanged.
 */
import { expect, test } from 'vitest';
import { getSafeName, isNameSafe } from './names';

test.each([
  ['Player', 'Player'],
  ['My player!', 'My_player_'],
  ['2nd', '_2nd'],
  ['Über_größe', 'Über_größe'],
  ['玩家', '玩家'],
  ['a::b', 'a__b'],
  ['', 'Unnamed'],
])('%j is made safe as %j', (name, safe) => {
  expect(getSafeName(name)).toBe(safe);
  expect(isNameSafe(safe)).toBe(true);
  expect(isNameSafe(name)).toBe(name === safe);
});
