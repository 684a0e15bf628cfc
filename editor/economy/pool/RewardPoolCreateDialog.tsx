/*
 * Lets the creator choose how a sale in the game's shop is split, creates the reward pool with a
 * wallet transaction, and waits until the platform reports it ready. The fields hold percent
 * texts, which are parsed to basis points on every render, checked to fill 100% together with the
 * platform's part, and sent in that form. The phase decides which text and buttons are shown,
 * while useActions keeps the busy state and the last error. The transaction's hash is kept outside
 * the component, because the dialog may be closed during the wait.
 */
import type { RewardPoolOptions } from '@editor/platform/economyRecords';
import { getNetworkName } from '@editor/platform/platformNames';
import { useIsMounted } from '@foundation/hooks/useIsMounted';
import { t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { Dialog, DialogPrimaryButton } from '@ui/dialogs/Dialog';
import { ResponsiveRowStack } from '@ui/layout/ResponsiveRowStack';
import { InlineLoader } from '@ui/status/InlineLoader';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { Text } from '@ui/text/Text';
import { useState } from 'react';
import { formatBpsAsPercent, parsePercentAsBps } from '../amounts';
import type { CreatorEconomy } from '../CreatorEconomy';
import { TextInput, useForm } from '../dialogs/formFields';
import { Stack } from '../PanelSection';
import { ProblemNotice } from '../ProblemNotice';
import { useActions } from '../useActions';
import {
  rememberedPoolCreationHashes,
  rememberPoolCreation,
  sendPreparedTransaction,
  waitForPool,
} from './poolTransactions';

interface RewardPoolCreateDialogProps {
  game: CreatorEconomy;
  /**
   * The shares in here are in basis points, where 10000 is the whole sale. The platform's share is
   * shown and counted, but it has no field.
   */
  options: RewardPoolOptions;
  onClose(): void;
}

export function RewardPoolCreateDialog({ game, options, onClose }: RewardPoolCreateDialogProps) {
  const { api, gameId, config, call, reload } = game;
  const { defaults, platformBps, available, reason } = options;
  const networkName = getNetworkName(config.network);
  const { busy, error, run } = useActions(api);
  // Moves only forward. A failure before 'sent' leaves the form up for another try; a failure
  // after it stays in 'sent', where the send button is gone, so this dialog cannot send a second
  // transaction.
  const [phase, setPhase] = useState<'form' | 'sent' | 'done'>('form');
  const { fields, change } = useForm(() => ({
    creator: formatBpsAsPercent(defaults.creatorBps),
    pool: formatBpsAsPercent(defaults.poolBps),
    burn: formatBpsAsPercent(defaults.burnBps),
  }));
  const isMounted = useIsMounted();
  const isBusy = busy !== null;

  // Derived from the fields on each render, so that the check below and the request use the same
  // numbers.
  const [creatorBps, poolBps, burnBps] = [fields.creator, fields.pool, fields.burn].map(parsePercentAsBps);
  const getProblem = () => {
    if (creatorBps == null || poolBps == null || burnBps == null)
      return t('Write each part as a percentage, for example 70 or 12.5.');
    // The platform's share takes part in the sum: if it is 250, the three fields must add up to
    // 9750. For example, 7000 + 2000 + 750 + 250 makes 10000 and passes.
    const sum = creatorBps + poolBps + burnBps + platformBps;
    if (sum === 10_000) return '';
    const values = { sum: formatBpsAsPercent(sum) };
    return platformBps === 0
      ? t('The parts add up to {sum}%. They must add up to 100%.', values)
      : t('The parts add up to {sum}% with the platform. They must add up to 100%.', values);
  };
  const problem = getProblem();

  const create = () =>
    run('create', async () => {
      // The send button is already disabled in this case. The check narrows the three values to
      // numbers for the request.
      if (creatorBps == null || poolBps == null || burnBps == null) return;
      const prepared = await call((token) =>
        api.preparePoolCreate(token, gameId, { creatorBps, poolBps, burnBps }),
      );
      // Without a transaction, the platform creates the pool by itself.
      const hash = prepared.transaction ? await sendPreparedTransaction(game, prepared) : undefined;
      // Must happen before the wait, since the dialog can be closed from then on and the hash
      // would be lost with it.
      if (hash) rememberPoolCreation(gameId, hash);
      setPhase('sent');
      // Up to 40 questions with 1.5 seconds before each, so about a minute plus the time of the
      // requests. A question that fails ends the wait and shows its error.
      const isReady = await waitForPool(
        async () => (await call((token) => api.confirmPoolCreate(token, gameId, hash))).status === 'ready',
        () => !isMounted.current,
      );
      // Comes before the check of the result, because the wait also resolves to false when the
      // dialog is gone, which says nothing about the network.
      if (!isMounted.current) return;
      if (!isReady)
        throw new Error(
          t(
            'The network has not settled this yet. Close this window and open the tab again in a minute: the pool appears by itself.',
          ),
        );
      // Reached only when the pool is ready. After a timeout or an error the hash stays
      // remembered, so that the creation can still be confirmed.
      rememberedPoolCreationHashes.delete(gameId);
      // The economy is read again before the success text appears. If that fails, the error is
      // shown instead and the phase stays 'sent'.
      await reload();
      setPhase('done');
    });

  const renderShare = (field: keyof typeof fields, label: string) => (
    <TextInput
      id={`economy-pool-share-${field}`}
      label={label}
      value={fields[field]}
      maxLength={6}
      disabled={isBusy}
      onChange={(text) => change({ [field]: text })}
    />
  );
  const renderForm = () => (
    <>
      <Text noMargin>
        {t(
          "This puts your game on the chain with one transaction from your wallet. It makes the game's reward pool, which only your wallet controls, and the game's shop account.",
        )}
      </Text>
      <Text noMargin id="economy-pool-create-about">
        {t('It costs only the network fee on {networkName}. Nothing is paid to the platform for it.', {
          networkName,
        })}
      </Text>
      <Text size="sub-title">{t("Where the money of a sale in your game's shop goes")}</Text>
      <ResponsiveRowStack noMargin>
        {renderShare('creator', t('To you (%)'))}
        {renderShare('pool', t('To the reward pool (%)'))}
        {renderShare('burn', t('Burned (%)'))}
      </ResponsiveRowStack>
      <Text noMargin id="economy-pool-create-platform">
        {t("The platform's part of a sale is {percent}%.", { percent: formatBpsAsPercent(platformBps) })}
      </Text>
      {problem && (
        <Text noMargin color="error" id="economy-pool-create-problem">
          {problem}
        </Text>
      )}
      <NoticeMessage kind="warning">
        {t(
          'These parts are fixed when the pool is created and cannot be changed later. They matter only once your game sells something in its shop.',
        )}
      </NoticeMessage>
      {!available && (
        <NoticeMessage kind="info">
          <span id="economy-pool-create-closed">{reason || t('Transactions are paused right now.')}</span>
        </NoticeMessage>
      )}
    </>
  );

  // Until the transaction is sent, a running action blocks both the close button and dismissal. In
  // 'sent' the button works again although the action is still busy, and unmounting the dialog is
  // what stops the wait early.
  return (
    <Dialog
      open
      id="economy-pool-create-dialog"
      maxWidth="sm"
      title={t('Create the reward pool')}
      cannotBeDismissed={isBusy}
      // Wallets show their own elements outside of the dialog.
      disableEnforceFocus
      onRequestClose={onClose}
      actions={[
        <FlatButton
          key="close"
          id="economy-pool-create-close"
          label={phase === 'form' ? t('Cancel') : t('Close')}
          disabled={isBusy && phase === 'form'}
          onClick={onClose}
        />,
        phase === 'form' && (
          <InlineLoader key="send" isLoading={isBusy}>
            <DialogPrimaryButton
              primary
              id="economy-pool-create-send"
              label={t('Create with my wallet')}
              disabled={isBusy || problem !== '' || !available}
              onClick={() => create()}
            />
          </InlineLoader>
        ),
      ]}
    >
      <Stack>
        {phase === 'form' && renderForm()}
        {phase === 'sent' && !error && (
          <Text noMargin id="economy-pool-create-waiting">
            {t('Sent. Waiting for {networkName} to settle it…', { networkName })}
          </Text>
        )}
        {phase === 'done' && (
          <Text noMargin id="economy-pool-create-done">
            {t('The reward pool is created. Fill it and set what one withdrawal may pay.')}
          </Text>
        )}
        {error && <ProblemNotice id="economy-pool-create-error" problem={error} />}
      </Stack>
    </Dialog>
  );
}
