// @vitest-environment happy-dom
import { PlatformApiError } from '@editor/platform/PlatformApiClient';
import { screen } from '@testing-library/react';
import { renderWidget } from '@ui/testing/renderWidget';
import { expect, test, vi } from 'vitest';
import { EconomyAirdropDialog } from './airdrops/EconomyAirdropDialog';
import type { CreatorEconomy } from './CreatorEconomy';
import type { ReadablePoolToken } from './pool/poolTexts';
import * as poolTransactions from './pool/poolTransactions';
import { RewardPoolAmountDialog } from './pool/RewardPoolAmountDialog';

/**
 * Builds just the fields these dialogs read and casts the rest away. The parts are spread last, so
 * a test can replace any default.
 */
const makeGame = (parts: object) =>
  ({
    gameId: 'game',
    session: { wallet: 'Ada', token: 'token' },
    config: { token: null },
    economy: { values: [{ currency: 'coins' }], leaderboards: [] },
    assets: [],
    // Runs the request at once with a fixed token, without any session handling in between.
    call: (request: (token: string) => unknown) => request('token'),
    ...parts,
  }) as unknown as CreatorEconomy;

test('an airdrop whose answer got lost can only be given again as the same one', async () => {
  // Status 0 means that no answer came, so the airdrop may or may not have been made. Every
  // attempt fails this way, the second one included.
  const sendAirdrop = vi.fn().mockRejectedValue(new PlatformApiError(0, '', 'No answer.'));
  const preview = { recipients: 2, total: '10', listId: 'list', sample: [], currency: 'coins', amount: '5' };
  const onSent = vi.fn();
  const game = makeGame({ api: { previewAirdrop: async () => preview, sendAirdrop } });
  const { user } = renderWidget(<EconomyAirdropDialog game={game} onSent={onSent} onClose={() => {}} />);
  const amount = screen.getByLabelText<HTMLInputElement>('Each player gets');
  await user.type(amount, '5');
  await user.selectOptions(screen.getByLabelText('Who gets it'), 'players');
  await user.click(screen.getByText('See who gets it'));
  await user.click(await screen.findByText('Give it to 2 players'));
  await screen.findByText(/No answer\. Players may have got it already\./);
  // The form is locked so that the retry can't differ, and onSent has run although the call
  // failed, because players may already have the coins.
  expect([amount.disabled, onSent.mock.calls.length]).toEqual([true, 1]);

  await user.click(screen.getByText('Give it to 2 players'));
  // Compares all arguments of both calls, so anything that identifies the airdrop must be the same
  // in the retry.
  const [first, second] = sendAirdrop.mock.calls;
  expect(second).toEqual(first);
});

test('filling a pool is seen, though its balance could not be read when the window opened', async () => {
  // Only sending raises the balance. The variable is declared further down, which works because
  // this function runs after the test has reached that line.
  vi.spyOn(poolTransactions, 'sendPreparedTransaction').mockImplementation(async () => {
    balance = '7';
    return 'hash';
  });
  let balance: string | null = null;
  // Takes the balance as it is now, null, and keeps it for the whole test, like a dialog opened
  // while the pool was unreadable.
  const token = {
    token: 'sol',
    symbol: 'SOL',
    decimals: 0,
    balance,
    maxPerVoucher: '1',
  } as ReadablePoolToken;
  const game = makeGame({
    api: { preparePoolFund: async () => ({}) },
    // Reads the variable at the time of each call, so a reload sees what the test or the
    // transaction has set since.
    reload: async () => ({ tokens: [{ ...token, balance }] }),
  });
  const { user } = renderWidget(
    <RewardPoolAmountDialog game={game} kind="fund" token={token} onClose={() => {}} />,
  );
  await user.type(screen.getByLabelText('How much to put in (SOL)'), '5');
  await user.click(screen.getByText('Fill with my wallet'));
  await screen.findByText('This token could not be read right now.');
  // Without a balance to compare with, filling must stop before the wallet is asked.
  expect(poolTransactions.sendPreparedTransaction).not.toHaveBeenCalled();

  // Now the reload before sending finds 2 and the one after finds 7, so the rise is seen even
  // though the token prop still says null.
  balance = '2';
  await user.click(screen.getByText('Fill with my wallet'));
  // Waits longer than the library's default of one second, since the dialog first has to see the
  // pool change.
  await screen.findByText('Done.', {}, { timeout: 4000 });
});
