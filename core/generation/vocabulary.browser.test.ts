import { afterAll, expect, test } from 'vitest';
import { JsPlatform } from '../metadata/JsPlatform';
import { closeBrowser } from '../testing/openPage';
import { playEverything } from '../testing/playEverything';

afterAll(closeBrowser);

test('everything that events can say works in a game', async () => {
  expect(await playEverything(JsPlatform.get().extensions)).toEqual([]);
});
