/*
 * Shows a game's reward pool and starts what its creator can do with it: create it, pause it, or
 * open the amount dialog for one of its tokens. What is drawn comes from the game's pool, and
 * after a transaction the actions reload it rather than changing it here. Creation may take
 * several presses: a remembered transaction hash is confirmed first, and the options for a new
 * pool are fetched only when none is pending and a reload finds no address. All actions share one
 * busy state and one note.
 */
import type { RewardPool, RewardPoolOptions, RewardPoolToken } from '@editor/platform/economyRecords';
import { getNetworkName } from '@editor/platform/platformNames';
import { useIsMounted } from '@foundation/hooks/useIsMounted';
import { t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { InlineLoader } from '@ui/status/InlineLoader';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { Text } from '@ui/text/Text';
import { useState } from 'react';
import { EconomyCard } from '../blocks/EconomyCard';
import type { CreatorEconomy } from '../CreatorEconomy';
import { Stack } from '../PanelSection';
import { ProblemNotice } from '../ProblemNotice';
import { useActions } from '../useActions';
import { describePoolToken, isReadable, listPoolWarnings, type ReadablePoolToken } from './poolTexts';
import { rememberedPoolCreationHashes, sendPreparedTransaction, waitForPool } from './poolTransactions';
import { type PoolChange, RewardPoolAmountDialog } from './RewardPoolAmountDialog';
import { RewardPoolCreateDialog } from './RewardPoolCreateDialog';

/** The account on the chain from which players' withdrawals are paid. */
export function RewardPoolCard({ game }: { game: CreatorEconomy }) {
  const { api, gameId, config, pool, withdrawable, call, reload } = game;
  const { busy, error, run } = useActions(api);
  // Shared by creating and pausing, so each of them has to clear or replace what the other left.
  const [note, setNote] = useState('');
  // Being set is what opens the creation dialog; closing it sets null again.
  const [options, setOptions] = useState<RewardPoolOptions | null>(null);
  // Keeps the token as it was at the click. Reloads while the dialog is open don't replace it, so
  // the dialog goes on showing the balance from its opening.
  const [change, setChange] = useState<{ kind: PoolChange; token: ReadablePoolToken } | null>(null);
  const isMounted = useIsMounted();
  const networkName = getNetworkName(config.network);
  // Any running action disables the buttons of all the others, so two transactions can't be
  // started side by side from this card.
  const isBusy = busy !== null;

  // Finishes a creation that was already sent before offering a new one; otherwise a second press
  // could create and pay for another pool.
  const create = () =>
    run('options', async () => {
      setNote('');
      // The hashes live outside the component, keyed by game, so they are still there when the
      // card has been closed and opened again.
      const hash = rememberedPoolCreationHashes.get(gameId);
      if (hash !== undefined) {
        // When the platform refuses the hash, the next attempt starts over.
        rememberedPoolCreationHashes.delete(gameId);
        // If this call throws, the hash is already gone and the lines that put it back are not
        // reached.
        const { status } = await call((token) => api.confirmPoolCreate(token, gameId, hash));
        if (status !== 'ready') {
          // Not settled is no failure: the hash goes back, so the next press asks about the same
          // transaction.
          rememberedPoolCreationHashes.set(gameId, hash);
          setNote(
            t(
              'Your pool is being created: the network has not settled it yet. Press the button again in a moment.',
            ),
          );
          // Stops before the options are fetched, so the creation dialog doesn't open while a
          // creation is still pending.
          return;
        }
      }
      // The pool may exist by now, through the confirmation above or from elsewhere. The reload
      // then brings its address, and there is nothing left to create.
      if ((await reload())?.address) return;
      setOptions(await call((token) => api.getPoolOptions(token, gameId)));
    });
  // Takes the state to reach, not a toggle, so the prepared transaction and the wait below agree
  // on the same goal.
  const pause = (isPaused: boolean) =>
    run('pause', async () => {
      try {
        const prepared = await call((token) => api.preparePoolPause(token, gameId, isPaused));
        setNote(t('Confirm it in your wallet.'));
        // No payment is passed, because pausing moves no tokens.
        await sendPreparedTransaction(game, prepared);
        setNote(t('Sent. Waiting for the network…'));
        // A state of null, or a failed reload, equals neither true nor false, so an unreadable
        // pool counts as not changed yet. Waiting ends early when the card is gone.
        await waitForPool(
          async () => (await reload())?.paused === isPaused,
          () => !isMounted.current,
        );
      } finally {
        // Clears the note after success and failure alike, including when the creator declines in
        // the wallet.
        setNote('');
      }
    });

  const renderToken = (token: RewardPoolToken) => {
    // Without its details a token gets a line but no buttons. The check also narrows the type,
    // which the dialog and describePoolToken rely on.
    if (!isReadable(token))
      return (
        <EconomyCard key={token.token} id="economy-pool-line-token">
          <Text noMargin>{t('This token could not be read right now.')}</Text>
        </EconomyCard>
      );
    const { symbol } = token;
    // Only a balance that was read as zero counts. When it is null, "Take back" stays enabled and
    // "Fill" is not highlighted.
    const isEmpty = token.balance === '0';
    return (
      <EconomyCard
        key={token.token}
        id={`economy-pool-line-${symbol}`}
        actions={
          <>
            <RaisedButton
              id={`economy-pool-fund-${symbol}`}
              primary={isEmpty}
              label={t('Fill')}
              disabled={isBusy}
              onClick={() => setChange({ kind: 'fund', token })}
            />
            <FlatButton
              id={`economy-pool-limit-${symbol}`}
              label={t('Set the limit')}
              disabled={isBusy}
              onClick={() => setChange({ kind: 'limit', token })}
            />
            <FlatButton
              id={`economy-pool-withdraw-${symbol}`}
              label={t('Take back')}
              disabled={isBusy || isEmpty}
              onClick={() => setChange({ kind: 'withdraw', token })}
            />
          </>
        }
      >
        <Text noMargin>{describePoolToken(token)}</Text>
      </EconomyCard>
    );
  };

  // Paused has three values: null means it could not be read, and then the button is hidden, since
  // it would be unclear which way it should switch.
  const renderPool = ({ address, tokens, paused }: RewardPool) => (
    <>
      <Text noMargin style={{ overflowWrap: 'anywhere' }} allowSelection>
        {t("This game's pool on {networkName}:", { networkName })} <code>{address}</code>
      </Text>
      {withdrawable.length === 0 && (
        <Text noMargin>{t('No value can be withdrawn yet, so nothing is paid from it.')}</Text>
      )}
      {tokens.map(renderToken)}
      <Text noMargin id="economy-pool-paused">
        {paused === null
          ? t('Whether withdrawals are paused could not be read right now.')
          : paused
            ? t('You have paused withdrawals: the pool pays nothing until you let it go on.')
            : t('Withdrawals are open. You can pause them at any time.')}
      </Text>
      {paused !== null && (
        <InlineLoader isLoading={busy === 'pause'}>
          <FlatButton
            id="economy-pool-pause"
            label={paused ? t('Let withdrawals go on') : t('Pause withdrawals')}
            disabled={isBusy}
            onClick={() => pause(!paused)}
          />
        </InlineLoader>
      )}
    </>
  );

  // The button stands out only when some value can be withdrawn; without one the pool can still be
  // created, but nothing needs it yet.
  const renderMissingPool = () => (
    <>
      <Text noMargin>
        {withdrawable.length > 0
          ? t(
              'This game has no reward pool on {networkName} yet. Until it has one, and it is filled, players cannot withdraw: values that can be withdrawn work as in-game values.',
              { networkName },
            )
          : t(
              'This game has no reward pool on {networkName} yet. It needs one only when players can withdraw a value.',
              { networkName },
            )}
      </Text>
      <InlineLoader isLoading={busy === 'options'}>
        <RaisedButton
          id="economy-pool-create"
          primary={withdrawable.length > 0}
          label={t('Create the reward pool')}
          disabled={isBusy}
          onClick={() => create()}
        />
      </InlineLoader>
    </>
  );

  // Compares each readable token with all withdrawable values. Unreadable tokens are left out
  // because their limits and balances are not known.
  const warnings = pool?.address
    ? pool.tokens.filter(isReadable).flatMap((token) => listPoolWarnings(token, withdrawable))
    : [];
  // The first three blocks exclude each other: a pool with an address, contracts without a pool,
  // or neither. Warnings, the note, errors and the dialogs follow whichever is shown.
  return (
    <Stack id="economy-pool">
      {pool?.address && renderPool(pool)}
      {!pool?.address && pool?.contractsOnNetwork && renderMissingPool()}
      {!pool?.address && !pool?.contractsOnNetwork && (
        <NoticeMessage kind="info">
          {t(
            'The reward contracts are not on {networkName} yet. Until they are, players cannot withdraw: values that can be withdrawn work as in-game values.',
            { networkName },
          )}
        </NoticeMessage>
      )}
      {warnings.map((warning) => (
        <NoticeMessage key={warning} kind="warning">
          {warning}
        </NoticeMessage>
      ))}
      {note && (
        <Text noMargin id="economy-pool-note">
          {note}
        </Text>
      )}
      {error && <ProblemNotice id="economy-pool-error" problem={error} />}
      {options && <RewardPoolCreateDialog game={game} options={options} onClose={() => setOptions(null)} />}
      {change && <RewardPoolAmountDialog game={game} {...change} onClose={() => setChange(null)} />}
    </Stack>
  );
}
