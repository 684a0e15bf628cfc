/*
 * Checks which texts `parseLaunchpadCoinAddress` and `isLaunchpadUrl` accept.
 */
import { expect, test, vi } from 'vitest';
import { isLaunchpadUrl, parseLaunchpadCoinAddress } from './launchpad';

// Hoisted above the imports, because `launchpad.ts` reads its origin once, while it loads.
vi.hoisted(() => {
  globalThis.kelvaroServers = { platformUrl: 'http://localhost:8788' };
});

test('a coin is named by its mint, or by its page on the launchpad', () => {
  const mint = 'So11111111111111111111111111111111111111112';
  const page = `http://localhost:8788/coin/${mint}`;
  for (const text of [` ${mint} `, page, `${page}/trades?sort=new`])
    expect(parseLaunchpadCoinAddress(text)).toBe(mint);
  // Port 87881 begins with the characters of the right origin, and only the slash after the origin
  // tells them apart. `0OIl` consists of characters that base58 leaves out.
  const others = [
    `https://another.example/coin/${mint}`,
    `http://localhost:87881/coin/${mint}`,
    `http://localhost:8788/user/${mint}`,
    'http://localhost:8788/coin/0OIl',
    'moon',
    '',
  ];
  expect(others.map(parseLaunchpadCoinAddress)).toEqual(others.map(() => ''));
  expect([page, mint].map(isLaunchpadUrl)).toEqual([true, false]);
});
