/*
 * Takes a screenshot of a small game in a real browser and checks the PNG file that is downloaded.
 */
import { readFileSync } from 'node:fs';
import { closeBrowser } from '@core/testing/openPage';
import { afterAll, expect, test } from 'vitest';
import { openGame } from '../../testing/openGame';

afterAll(closeBrowser);

test('in a browser, the screen is downloaded as a PNG file', async () => {
  const game = await openGame({
    data: { properties: { windowWidth: 320, windowHeight: 200 }, layouts: [{ name: 'Scene' }] },
    scripts: ['Extensions/Screenshot/screenshottools.js'],
  });
  // The wait starts before the call, as a download that began earlier would be missed.
  const [download] = await Promise.all([
    game.page.waitForEvent('download'),
    game.page.evaluate(`vnrt.screenshot.takeScreenshot(null, 'shots/best')`),
  ]);
  expect(download.suggestedFilename()).toBe('best.png');
  const image = readFileSync(await download.path());
  // A PNG has its name in bytes 1 to 3 and its width as a big-endian number at byte 16, here the
  // window's 320.
  expect([image.toString('latin1', 1, 4), image.readUInt32BE(16)]).toEqual(['PNG', 320]);
  await game.close();
});
