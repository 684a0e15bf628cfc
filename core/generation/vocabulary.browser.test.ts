/*
 * Plays the extensions registered on the platform in a browser page and expects an empty list back
 * from the run.
 */
import { afterAll, expect, test } from 'vitest';
import { closeBrowser } from '../testing/openPage';
import { playEverything } from '../testing/playEverything';
import { JsPlatform } from '../vocabulary/JsPlatform';

afterAll(closeBrowser);

test('every built-in instruction and expression works in a game', async () => {
  expect(await playEverything(JsPlatform.get().extensions)).toEqual([]);
});
