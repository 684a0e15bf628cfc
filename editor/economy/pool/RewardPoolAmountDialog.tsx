/*
 * Asks for one amount and sends it as a transaction that fills a reward pool, sets its withdrawal
 * limit or takes tokens back; the kind chooses the texts, the checks and the prepare call. What is
 * typed is turned into a string of token units on each render, and null means it can't be sent.
 * Sending has a fixed order: the platform prepares, the balance is read afresh, the wallet sends,
 * and the pool is reloaded until hasChanged sees the effect. Reading the balance after the wallet
 * step would leave nothing to compare with. The dialog can't be dismissed meanwhile.
 */
import type { RewardPool } from '@editor/platform/economyRecords';
import { useIsMounted } from '@foundation/hooks/useIsMounted';
import { t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { Dialog, DialogPrimaryButton } from '@ui/dialogs/Dialog';
import { InlineLoader } from '@ui/status/InlineLoader';
import { Text } from '@ui/text/Text';
import { useState } from 'react';
import { compareWholeNumbers, formatTokenUnits, parseTokenAmount } from '../amounts';
import type { CreatorEconomy } from '../CreatorEconomy';
import { TextInput } from '../dialogs/formFields';
import { Stack } from '../PanelSection';
import { ProblemNotice } from '../ProblemNotice';
import { useActions } from '../useActions';
import { formatPoolAmount, type ReadablePoolToken } from './poolTexts';
import { sendPreparedTransaction, waitForPool } from './poolTransactions';

export type PoolChange = 'fund' | 'limit' | 'withdraw';

interface RewardPoolAmountDialogProps {
  game: CreatorEconomy;
  kind: PoolChange;
  /** As it was when the dialog opened. */
  token: ReadablePoolToken;
  onClose(): void;
}

/**
 * Builds the texts of all three kinds and picks one, so each kind needs a full set here.
 */
const getTexts = (kind: PoolChange, symbol: string) =>
  ({
    fund: {
      title: t('Fill the reward pool'),
      label: t('How much to put in ({symbol})', { symbol }),
      about: t(
        'What you put in is paid out to players who withdraw; you can take back what is left at any time.',
      ),
      send: t('Fill with my wallet'),
    },
    limit: {
      title: t('Limit the withdrawals'),
      label: t('Most in one withdrawal ({symbol})', { symbol }),
      about: t('A withdrawal that asks for more is refused. Zero stops this token from being paid out.'),
      send: t('Set with my wallet'),
    },
    withdraw: {
      title: t('Take back from the reward pool'),
      label: t('How much to take back ({symbol})', { symbol }),
      about: t('It goes to your own wallet.'),
      send: t('Take back with my wallet'),
    },
  })[kind];

/** Whether the pool shows what was sent. A player's withdrawal changes the balance, too. */
function hasChanged(pool: RewardPool | null, kind: PoolChange, before: ReadablePoolToken, amount: string) {
  // Looked up by token id because a reload brings new objects. A failed reload or a missing token
  // counts as not changed yet, so the wait goes on.
  const now = pool?.tokens.find(({ token }) => token === before.token);
  if (!now) return false;
  // A limit is set to an exact value, so it is compared with what was sent and needs no earlier
  // reading.
  if (kind === 'limit') return now.maxPerVoucher === amount;
  // An unread balance on either side proves nothing.
  if (now.balance === null || before.balance === null) return false;
  const difference = compareWholeNumbers(now.balance, before.balance);
  // Only the direction counts, not the exact sum: after 5 are added to 10, a player may withdraw 1
  // and leave 14, which still shows the filling.
  return kind === 'fund' ? difference > 0 : difference < 0;
}

export function RewardPoolAmountDialog({ game, kind, token, onClose }: RewardPoolAmountDialogProps) {
  const { api, gameId, call, reload } = game;
  const { symbol, decimals, maxPerVoucher } = token;
  const { busy, error, run } = useActions(api);
  // A limit starts from the present one, written with all its decimals so that sending it unedited
  // changes nothing. The function runs only on the first render, so later renders don't overwrite
  // what was typed.
  const [text, setText] = useState(() =>
    kind === 'limit' && maxPerVoucher && maxPerVoucher !== '0'
      ? formatTokenUnits(maxPerVoucher, decimals, decimals)
      : '',
  );
  const [note, setNote] = useState('');
  const [isDone, setIsDone] = useState(false);
  const isMounted = useIsMounted();
  const isBusy = busy !== null;

  // Matches "0", "0.", "0.00" and ".0". Zero is a real choice for a limit, as it stops payments,
  // but parseTokenAmount answers null for it.
  const isZero = kind === 'limit' && /^(0+\.?0*|\.0+)$/.test(text.trim());
  // With 9 decimals, "0.5" becomes "500000000". Filling and taking back have no use for zero, so
  // there it stays null.
  const amount = isZero ? '0' : parseTokenAmount(text, decimals);
  const { balance } = token;
  // Can only be judged when the balance was read; a balance of null doesn't block the button.
  const isTooMuch =
    kind === 'withdraw' && amount !== null && balance !== null && compareWholeNumbers(amount, balance) > 0;
  // An empty field shows no problem, though the button stays disabled because the amount is null.
  const problem = isTooMuch
    ? t('The pool holds only {amount}.', { amount: formatPoolAmount(balance, token) })
    : text.trim() !== '' &&
      amount === null &&
      (kind === 'limit'
        ? t('Write a number with at most {decimals} decimals.', { decimals })
        : t('Write a number above zero with at most {decimals} decimals.', { decimals }));
  const { title, label, about, send } = getTexts(kind, symbol);
  // The three calls take the same arguments, so the steps below need no branch for them.
  const prepare = {
    fund: api.preparePoolFund,
    limit: api.preparePoolLimit,
    withdraw: api.preparePoolWithdraw,
  }[kind];

  const change = () =>
    run('send', async () => {
      // The button is already disabled in this case; the check also narrows the type for the calls
      // below.
      if (amount === null) return;
      try {
        const prepared = await call((session) => prepare(session, gameId, { token: token.token, amount }));
        // What was sent is seen by how the balance differs from the one just before.
        const before = (await reload())?.tokens.find((each) => each.token === token.token)?.balance ?? null;
        // Comes before the wallet opens, since a filling that can't be seen afterwards would end
        // in an error although the money has left.
        if (before === null && kind === 'fund') throw new Error(t('This token could not be read right now.'));
        setNote(t('Confirm it in your wallet.'));
        // Only filling takes tokens out of the creator's wallet, so only it describes a payment.
        // BigInt keeps large unit amounts exact.
        const payment =
          kind === 'fund' ? { token: token.token, amount: BigInt(amount), decimals, symbol } : null;
        await sendPreparedTransaction(game, prepared, payment);
        setNote(t('Sent. Waiting for the network…'));
        // Passes the fresh balance in place of the one from the opening, which may be old or null.
        // The second function ends the wait once the dialog is gone.
        const isSeen = await waitForPool(
          async () => hasChanged(await reload(), kind, { ...token, balance: before }, amount),
          () => !isMounted.current,
        );
        // The transaction may still go through later, so this is told as an error that warns
        // against sending twice, and the form stays.
        if (!isSeen)
          throw new Error(
            t(
              'The network has not confirmed this yet. Look at your wallet before trying again, so you do not do it twice.',
            ),
          );
        // Replaces the field and the send button with "Done.", so the same amount can't be sent
        // again from this dialog.
        setIsDone(true);
      } finally {
        // Runs after success and failure alike, so a message about waiting never stays beside the
        // result.
        setNote('');
      }
    });

  return (
    <Dialog
      open
      id="economy-pool-amount-dialog"
      maxWidth="sm"
      title={title}
      cannotBeDismissed={isBusy}
      // Wallets show their own elements outside of the dialog.
      disableEnforceFocus
      onRequestClose={onClose}
      actions={[
        <FlatButton
          key="close"
          id="economy-pool-amount-close"
          label={isDone ? t('Close') : t('Cancel')}
          disabled={isBusy}
          onClick={onClose}
        />,
        !isDone && (
          <InlineLoader key="send" isLoading={isBusy}>
            <DialogPrimaryButton
              primary
              id="economy-pool-amount-send"
              label={send}
              disabled={isBusy || amount === null || isTooMuch}
              onClick={() => change()}
            />
          </InlineLoader>
        ),
      ]}
    >
      <Stack>
        <Text noMargin id="economy-pool-amount-about">
          {t('The pool holds {balance} and pays at most {limit} in one withdrawal.', {
            balance: formatPoolAmount(token.balance, token),
            limit: formatPoolAmount(maxPerVoucher, token),
          })}{' '}
          {about}
        </Text>
        {!isDone && (
          <TextInput
            id="economy-pool-amount"
            label={label}
            value={text}
            maxLength={40}
            autoFocus
            disabled={isBusy}
            problem={problem}
            onChange={setText}
          />
        )}
        {note && (
          <Text noMargin id="economy-pool-amount-note">
            {note}
          </Text>
        )}
        {isDone && (
          <Text noMargin id="economy-pool-amount-done">
            {t('Done.')}
          </Text>
        )}
        {error && <ProblemNotice id="economy-pool-amount-error" problem={error} />}
      </Stack>
    </Dialog>
  );
}
