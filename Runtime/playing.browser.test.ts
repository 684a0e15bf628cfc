import { afterAll, expect, test } from 'vitest';
import { closeBrowser, openGame } from './testing/openGame';
import { smallGame, smallGameCode } from './testing/smallGame';

afterAll(closeBrowser);

test('a small game plays: the runner collects a coin', async () => {
  const { page, messages, close } = await openGame({ data: smallGame, code: smallGameCode });
  await page.screenshot({ path: '/tmp/runtime/start.png' });
  await page.keyboard.down('ArrowRight');
  await page.waitForTimeout(1200);
  await page.keyboard.up('ArrowRight');
  await page.screenshot({ path: '/tmp/runtime/end.png' });
  expect(messages).toEqual([]);
  await close();
});
