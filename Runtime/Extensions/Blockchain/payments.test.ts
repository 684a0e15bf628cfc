// @vitest-environment happy-dom
/**
 * Two players earn, buy and withdraw at random, while answers of the platform and of the network get lost. In the end, each
 * has paid once for each thing that they have. `KELVARO_WALKS=100-199` searches for new faults.
 */
import { TestWallet } from '@editor/platform/testing/TestWallet';
import type { GamePage } from '@runtime/engine';
import type { WalletConnection } from '@runtime/wallets/wallets';
import { expect, onTestFinished, test, vi } from 'vitest';
import { credit, getBalance, type Pool } from '../../../services/platform/chain';
import { getPoints, makeEconomy } from '../../../services/platform/economy';
import { startPlatform } from '../../../services/platform/startPlatform';
import { nativeCoin } from '../../../services/platform/transactions';
import type { Fault } from '../../../services/server';
import { hash } from '../../numbers';

/**
 * Taken before the test replaces the global one: the replacement calls this, and would otherwise
 * call itself without end.
 */
const { setTimeout: wait } = globalThis;
const pause = (ms: number) => new Promise((resolve) => wait(resolve, ms));
/**
 * "100-199" gives 100 and 199, so a hundred seeds; "7" gives 7 for both ends. When unset, the list
 * is empty and the fixed seeds run.
 */
const [first, last = first] = (process.env['KELVARO_WALKS'] ?? '').split('-').filter(Boolean).map(Number);
// In the second one, the answer gets lost with which the platform takes a payment for settled.
const seeds = first ? Array.from({ length: last! - first + 1 }, (_, index) => first + index) : [1, 28];
const gameId = '00000000-0000-0000-0000-00000000000a';
/**
 * In the smallest units of the coin. A win of 10 points is worth 10,000 units and a sword costs
 * 500,000, so even 14 swords, one for each step, take only 7,000,000 of the start balance.
 */
const [startBalance, price, unitsPerPoint] = [1_000_000_000n, 500_000n, 1000n];

/**
 * This wallet signs but has no feature for sending.
 */
function connect(wallet: TestWallet): WalletConnection {
  const account = { address: wallet.address, chains: ['solana:devnet'] };
  const features = {
    'solana:signMessage': {
      signMessage: async ({ message }: { message: Uint8Array }) => [
        { signature: new Uint8Array(wallet.sign(message)) },
      ],
    },
    'solana:signTransaction': {
      signTransaction: async ({ transaction }: { transaction: Uint8Array }) => [
        { signedTransaction: new Uint8Array(wallet.signTransaction(transaction)) },
      ],
    },
  };
  return { account, wallet: { accounts: [account], features } } as unknown as WalletConnection;
}

/** Each player has the modules of a page of their own. */
async function openPlayer(platformUrl: string) {
  // After the reset, the two imports below load new modules that belong together. Without it, the
  // second player would overwrite the connection and the token of the first.
  vi.resetModules();
  const { blockchain, blockchainGame } = await import('./blockchaintools');
  const { signedInPlayer } = await import('./blockchaineconomy');
  const properties: Record<string, string> = { GameId: gameId, ApiUrl: platformUrl };
  const game = { getExtensionProperty: (_: string, name: string) => properties[name] ?? '' };
  blockchainGame.page = { game } as unknown as GamePage;
  const wallet = new TestWallet();
  blockchainGame.connection = connect(wallet);
  const actions = blockchain as unknown as Record<string, (...values: unknown[]) => unknown>;
  /** Returns whether the game sees that it was done. */
  const run = async (
    action: string,
    name: Parameters<typeof blockchain.isActionRunning>[0],
    ...values: string[]
  ) => {
    // The empty object stands where a running game passes its scene. The action only starts here;
    // the loop below waits under its displayed name until it has ended.
    actions[action]!({}, ...values);
    while (blockchain.isActionRunning(name)) await pause(2);
    return blockchain.hasActionSucceeded(name);
  };
  const signIn = async () => {
    // An answer can get lost, so only a token counts as signed in. With one already there, nothing
    // is asked.
    while (!signedInPlayer.token) await run('signIn', 'Sign in');
  };
  // Wanted counts the decisions to buy, given the purchases that the game saw succeed. The gap
  // between them is what has to be made up for at the end.
  return { wallet, actions, run, signIn, swords: { wanted: 0, given: 0 } };
}

test.each(seeds)('nobody pays twice, and nothing is forgotten (%i)', async (seed) => {
  for (const level of ['warn', 'error', 'log'] as const) vi.spyOn(console, level).mockReturnValue();
  // The simulated browser reports each failed request there.
  for (const stream of [process.stdout, process.stderr]) vi.spyOn(stream, 'write').mockReturnValue(true);
  (window as unknown as { happyDOM: { setURL(url: string): void } }).happyDOM.setURL('http://localhost:9/');
  const platform = await startPlatform();
  onTestFinished(async () => {
    vi.unstubAllGlobals();
    vi.restoreAllMocks();
    await platform.close();
  });
  const chain = platform.state.chains['solana-devnet'];
  const creator = new TestWallet().address;
  const economy = makeEconomy();
  economy.values.push({
    currency: 'coins',
    claimable: true,
    token: nativeCoin,
    unitsPerPoint: String(unitsPerPoint),
  });
  // Without a cap, a cooldown or a limit to one time, wins can be rewarded as often as the players
  // draw them.
  economy.rewards.push({
    event: 'win',
    currency: 'coins',
    amount: '10',
    dailyCap: null,
    cooldownSeconds: 0,
    once: false,
    active: true,
  });
  economy.items.set('sword', new Map([[nativeCoin, price]]));
  platform.state.games.set(gameId, {
    id: gameId,
    name: 'Reef',
    creator,
    projectUuid: 'reef',
    network: 'solana-devnet',
    mainnetWritesEnabled: false,
    token: null,
    economy,
  });
  const limits = new Map([[nativeCoin, 10n ** 12n]]);
  const pool: Pool = {
    address: new TestWallet().address,
    gameId,
    creator,
    isPaused: false,
    limits,
    payouts: [],
    creatorBps: 7500,
    poolBps: 2000,
    burnBps: 0,
  };
  chain.pools.set(pool.address, pool);
  // Far more than the 280,000 units that 28 wins, one for each step of both players, are worth.
  credit(chain, pool.address, 10n ** 12n);

  // Both players and the disturbed platform draw from this one counter. The seed fixes the row of
  // values, but who gets which depends on the order in which they ask.
  let draws = 0;
  const below = (count: number) => Math.floor(hash(draws++, seed) * count);
  // The lost answer stands twice, so it makes up half of the list: the platform has then acted,
  // but the game doesn't know.
  const faults: Fault[] = ['answer is lost', 'answer is lost', 'connection ends', 'gateway gives up'];
  const players = [await openPlayer(platform.url), await openPlayer(platform.url)];
  for (const { wallet } of players) credit(chain, wallet.address, startBalance);
  // Games wait for seconds until they ask again.
  vi.stubGlobal('setTimeout', (act: () => void, ms = 0) => wait(act, Math.min(ms, 15)));
  // Starts only now, when both players are set up. The callback returns a fault, or undefined for
  // none.
  platform.disturb(async () => {
    // Up to 9 ms, so that requests of the two players overlap in changing order.
    await pause(below(10));
    // The network is slow now and then.
    if (below(12) === 0) chain.isStalled = !chain.isStalled;
    return below(3) === 0 ? faults[below(faults.length)] : undefined;
  });
  // The empty mint pays with the coin of the network, and the highest price is the exact one. A
  // purchase that seems to have failed isn't counted, even if it was paid.
  const buy = async ({ run, swords }: (typeof players)[number]) => {
    if (await run('buyItem', 'Buy item', 'sword', '', String(price))) swords.given++;
  };
  // Of six moves, 0 and 1 buy, 2 and 3 earn, 4 withdraws and 5 signs out. Each step signs in
  // first, since the one before may have signed out.
  const play = async (player: (typeof players)[number]) => {
    for (let step = 0; step < 14; step++) {
      await player.signIn();
      const move = below(6);
      if (move < 2) {
        player.swords.wanted++;
        await buy(player);
      } else if (move < 4) await player.run('giveReward', 'Give reward', 'win');
      else if (move === 4) await player.run('claimValue', 'Claim', 'coins', '');
      else player.actions['signOut']!({});
    }
  };
  await Promise.all(players.map(play));
  // From here on, nothing may get lost or stall: the claims below stop at the first one that
  // doesn't succeed, which has to mean that nothing is left.
  platform.disturb(async () => undefined);
  chain.isStalled = false;

  for (const player of players) {
    const { wallet, actions, run, signIn, swords } = player;
    await signIn();
    // Asks again for each sword that the game hasn't seen. One that was paid before must be handed
    // over without a second payment, or the balance below is too low.
    while (swords.given < swords.wanted) await buy(player);
    while (await run('claimValue', 'Claim', 'coins', ''));
    await run('readValues', 'Read values');
    // What the game shows has to match the platform's own count.
    expect(actions['getValueText']!('coins')).toBe(String(getPoints(economy, wallet.address, 'coins')));
    const earned = economy.history
      .filter((entry) => entry.wallet === wallet.address && entry.reason.startsWith('reward'))
      .reduce((sum, { amount }) => sum + amount, 0n);
    // Holds only once all points are withdrawn. With three wins and two swords: 1,000,000,000 + 30
    // * 1000 - 2 * 500,000 = 999,030,000.
    expect(getBalance(chain, wallet.address)).toBe(
      startBalance + earned * unitsPerPoint - BigInt(swords.wanted) * price,
    );
  }
});
