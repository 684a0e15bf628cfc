import { afterAll, expect, test } from 'vitest';
import { JsPlatform } from '../metadata/JsPlatform';
import { playEverything } from '../testing/playEverything';
import { closeBrowser } from '../testing/playProject';

afterAll(closeBrowser);

test('everything that events can say works in a game', async () => {
  expect(await playEverything(JsPlatform.get().extensions)).toEqual([]);
});
