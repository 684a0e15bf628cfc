/*
 * Checks how saveItem counts characters against its limit of 50 million. The database call is
 * replaced, so each call of it stands for a save that was let through.
 */
import { IndexedDatabase } from '@foundation/browser/IndexedDatabase';
import { expect, it, vi } from 'vitest';
import { saveItem } from './savedItems';

it('a game stays below its limit, also after an item that was refused', async () => {
  const run = vi.spyOn(IndexedDatabase.prototype, 'run').mockResolvedValue(undefined);
  vi.spyOn(console, 'warn').mockReturnValue();
  const text = (millions: number) => 'x'.repeat(millions * 1_000_000);
  await saveItem('game', 'level', text(40));
  await saveItem('game', 'level', text(60));
  await saveItem('game', 'score', text(40));
  // Only the first 40 million passed: 60 in their place or 40 more beside them would be too much.
  expect(run).toHaveBeenCalledTimes(1);
  await saveItem('game', 'level', text(5));
  await saveItem('game', 'score', text(40));
  // The 5 million replace the earlier 40, so another 40 make 45 and fit.
  expect(run).toHaveBeenCalledTimes(3);
});
