/*
 * Lets a creator describe an airdrop, look at what it would do, and then give it. The fields
 * become a request through `buildAirdropRequest`, `look` turns the request into a preview, and
 * `send` gives exactly what that preview holds. Changing a field of the request drops the preview,
 * so the primary button goes back to looking. After an unsure outcome the form is locked and the
 * preview is kept, so the next press repeats the same attempt with the same idempotency key.
 */
import type { AirdropRecord, AirdropRequest } from '@editor/platform/economyRecords';
import { useIsMounted } from '@foundation/hooks/useIsMounted';
import { t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { Dialog, DialogPrimaryButton } from '@ui/dialogs/Dialog';
import { TextField } from '@ui/fields/TextField';
import { ResponsiveRowStack } from '@ui/layout/ResponsiveRowStack';
import { InlineLoader } from '@ui/status/InlineLoader';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { Text } from '@ui/text/Text';
import { useState } from 'react';
import { parseWholeNumber } from '../amounts';
import type { CreatorEconomy } from '../CreatorEconomy';
import { Choice, listValueOptions, TextInput, useForm } from '../dialogs/formFields';
import { describeAirdrop } from '../economyTexts';
import { Stack } from '../PanelSection';
import { ProblemNotice } from '../ProblemNotice';
import {
  type AirdropForm,
  airdropRecipientLimit,
  buildAirdropRequest,
  parseWalletList,
} from './buildAirdropRequest';
import { describeAirdropPreview } from './describeAirdropPreview';
import { giveAirdrop, type PreviewedAirdrop, previewAirdrop } from './giveAirdrop';

interface EconomyAirdropDialogProps {
  game: CreatorEconomy;
  /**
   * Called after an unsure outcome as well as after a given one, so it can run more than once for
   * one airdrop.
   */
  onSent(): void;
  onClose(): void;
}

/**
 * False means there is nothing to complain about. That includes an empty list, which is held back
 * by the null request instead of an error text.
 */
function getWalletsProblem({ wallets, invalid }: ReturnType<typeof parseWalletList>): string | false {
  // Wrong entries are reported before the length of the list. At most three are named: with five
  // wrong ones, the text shows the first three and "…".
  if (invalid.length > 0)
    return t('Not a wallet address: {list}', {
      list: invalid.slice(0, 3).join(', ') + (invalid.length > 3 ? '…' : ''),
    });
  // Repeated addresses are already merged in `wallets`, so 1001 lines with one repeat make 1000
  // wallets and pass.
  return wallets.length > airdropRecipientLimit && t('One airdrop reaches at most 1000 players.');
}

export function EconomyAirdropDialog({ game, onSent, onClose }: EconomyAirdropDialogProps) {
  const { economy, assets } = game;
  const boards = economy.leaderboards.filter(({ active }) => active);
  // Undefined when the game has no token. The request then gets null for the decimals, which keeps
  // the kind 'holders' from being sent.
  const gameToken = assets.find(({ what }) => what === 'game-token');
  // All kinds of recipients share one form, so switching the kind keeps what was typed for the
  // others. `buildAirdropRequest` reads only the fields of the chosen kind.
  const { fields, change } = useForm(
    (): AirdropForm => ({
      amount: '',
      currency: economy.values[0]?.currency ?? '',
      kind: 'list',
      wallets: '',
      board: boards[0]?.board ?? '',
      period: 'current',
      top: '10',
      atLeast: '1',
    }),
  );
  // Kept out of the form because it isn't part of the previewed request: changing it leaves the
  // preview valid, and it is read when sending.
  const [note, setNote] = useState('');
  // Request, answer and idempotency key stay together here. While it is set, the primary button
  // sends instead of looking.
  const [preview, setPreview] = useState<PreviewedAirdrop | null>(null);
  const [given, setGiven] = useState<AirdropRecord | null>(null);
  const [busy, setBusy] = useState<'preview' | 'send' | null>(null);
  const [error, setError] = useState('');
  /** The next attempt must be the same one. */
  const [isUnsure, setIsUnsure] = useState(false);
  const isMounted = useIsMounted();
  // An unsure outcome locks the note too, since the note is sent along and the repeated attempt
  // has to be the same. Only the fields are locked: the send button stays usable after an unsure
  // outcome.
  const isLocked = busy !== null || given !== null || isUnsure;

  // Every field that ends up in the request must change through here. A preview left standing
  // would show recipients and a total that belong to the old fields.
  const edit = (changes: Partial<AirdropForm>) => {
    change(changes);
    setPreview(null);
    setError('');
  };
  // Worked out again on each render. Null keeps the "See who gets it" button disabled.
  const request = buildAirdropRequest(fields, gameToken?.decimals ?? null);

  const look = async (looked: AirdropRequest) => {
    setBusy('preview');
    setError('');
    try {
      const previewed = await previewAirdrop(game, looked);
      // The dialog can't be dismissed while busy, but it still disappears if the panel around it
      // loses its `game` during the request.
      if (isMounted.current) setPreview(previewed);
    } catch (failure) {
      setPreview(null);
      setError((failure as Error).message || t('The preview could not be made.'));
    } finally {
      setBusy(null);
    }
  };
  const send = async (previewed: PreviewedAirdrop) => {
    setBusy('send');
    setError('');
    // Needs no try: `giveAirdrop` catches a failed request and describes it in the outcome.
    const outcome = await giveAirdrop(game, previewed, note);
    // Set from each outcome, so a repeated attempt with a clear answer ends the unsure state.
    // After a refusal the fields can be edited again; after success `given` keeps them locked.
    setIsUnsure(outcome.kind === 'unsure');
    if (outcome.kind === 'given') setGiven(outcome.record);
    else setError(outcome.problem);
    // A refused airdrop has to be looked at again, which also makes a new idempotency key. The
    // other two outcomes keep the preview and tell the parent, because players may have received
    // something.
    if (outcome.kind === 'refused') setPreview(null);
    else onSent();
    setBusy(null);
  };

  // The count appears only for a list without problems. Two different valid addresses with the
  // first one pasted again give "2 wallets", with 1 noted as named twice.
  const renderWallets = () => {
    const list = parseWalletList(fields.wallets);
    const problem = getWalletsProblem(list);
    const { wallets, repeated } = list;
    return (
      <>
        <TextField
          id="economy-airdrop-wallets"
          fullWidth
          multiline
          rows={3}
          rowsMax={8}
          floatingLabelText={t('Wallet addresses (one per line, or with commas)')}
          value={fields.wallets}
          disabled={isLocked}
          errorText={problem}
          onChange={(_, text) => edit({ wallets: text })}
        />
        {wallets.length > 0 && !problem && (
          <Text noMargin color="secondary" id="economy-airdrop-count">
            {t('{count, plural, one {# wallet} other {# wallets}}', { count: wallets.length })}
            {repeated > 0 && ` ${t('({repeated} named twice: counted once)', { repeated })}`}.{' '}
            {t('A wallet that has not played yet finds it on its first sign-in.')}
          </Text>
        )}
      </>
    );
  };
  // Without an active leaderboard, `fields.board` is empty, so the notice goes with a request that
  // stays null.
  const renderBoards = () =>
    boards.length === 0 ? (
      <NoticeMessage kind="info">{t('This game has no leaderboard that is switched on.')}</NoticeMessage>
    ) : (
      <ResponsiveRowStack noMargin>
        <Choice
          id="economy-airdrop-board"
          label={t('Leaderboard')}
          value={fields.board}
          disabled={isLocked}
          options={boards.map(({ board, title }) => ({ value: board, label: title }))}
          onChange={(board) => edit({ board })}
        />
        <Choice
          id="economy-airdrop-period"
          label={t('Period')}
          value={fields.period}
          disabled={isLocked}
          options={[
            { value: 'current', label: t('The one running now') },
            { value: 'previous', label: t('The one before') },
          ]}
          onChange={(period) => edit({ period })}
        />
        <TextInput
          id="economy-airdrop-top"
          label={t('First places (1 to 100)')}
          value={fields.top}
          maxLength={3}
          disabled={isLocked}
          onChange={(top) => edit({ top })}
        />
      </ResponsiveRowStack>
    );
  // The minimum is typed in whole tokens, with a fraction if wanted. `buildAirdropRequest` turns
  // it into the smallest units using the token's decimals.
  const renderHolders = () =>
    gameToken ? (
      <>
        <TextInput
          id="economy-airdrop-atleast"
          label={t('Holding at least ({symbol})', { symbol: gameToken.symbol })}
          value={fields.atLeast}
          maxLength={40}
          disabled={isLocked}
          onChange={(atLeast) => edit({ atLeast })}
        />
        <Text noMargin color="secondary">
          {t(
            'The players of this game whose wallet holds that much {symbol} right now. Holders who never played are not known here: for them, paste a list of wallets.',
            { symbol: gameToken.symbol },
          )}
        </Text>
      </>
    ) : (
      <NoticeMessage kind="info">{t('This game has no token yet (tab "Blockchain").')}</NoticeMessage>
    );
  // An empty `warning` means there is none, and its notice is left out.
  const renderPreview = ({ answer }: PreviewedAirdrop) => {
    const { line, who, cost, warning } = describeAirdropPreview(answer, assets);
    return (
      <>
        <Text noMargin size="sub-title" id="economy-airdrop-line">
          {line}
        </Text>
        <Text noMargin id="economy-airdrop-cost">
          {cost}
        </Text>
        <Text noMargin color="secondary" id="economy-airdrop-sample">
          {who}
        </Text>
        {warning && (
          <NoticeMessage kind="warning">
            <span id="economy-airdrop-warning">{warning}</span>
          </NoticeMessage>
        )}
        <Text noMargin>{t('It cannot be taken back once it is given.')}</Text>
      </>
    );
  };
  // Once the airdrop is given there is no primary button, so the same dialog can't send another.
  // The number on the send button is the count in the preview's answer, which is also what
  // `giveAirdrop` sends as confirmed.
  const renderPrimaryButton = () => {
    if (given) return null;
    return (
      <InlineLoader key="primary" isLoading={busy !== null}>
        {preview ? (
          <DialogPrimaryButton
            primary
            id="economy-airdrop-send"
            label={t('Give it to {count, plural, one {# player} other {# players}}', {
              count: preview.answer.recipients,
            })}
            disabled={busy !== null}
            onClick={() => send(preview)}
          />
        ) : (
          <DialogPrimaryButton
            primary
            id="economy-airdrop-preview"
            label={t('See who gets it')}
            disabled={busy !== null || !request}
            onClick={() => request && look(request)}
          />
        )}
      </InlineLoader>
    );
  };

  // Both the dialog and its close button are blocked while a request runs, so the creator stays to
  // see how it ended. An empty amount shows no error text, although it does keep the request null.
  return (
    <Dialog
      open
      id="economy-airdrop-dialog"
      maxWidth="sm"
      title={t('Give to many players (airdrop)')}
      cannotBeDismissed={busy !== null}
      onRequestClose={onClose}
      actions={[
        <FlatButton
          key="close"
          id="economy-airdrop-close"
          label={given ? t('Close') : t('Cancel')}
          disabled={busy !== null}
          onClick={onClose}
        />,
        renderPrimaryButton(),
      ]}
    >
      <Stack>
        <Text noMargin>
          {t(
            'Give some of a value to many players at once: a thank-you, a prize, a start for new players. It is added to what they have in the game. You see who gets it and what it adds up to before anything is given.',
          )}
        </Text>
        <ResponsiveRowStack noMargin>
          <TextInput
            id="economy-airdrop-amount"
            label={t('Each player gets')}
            value={fields.amount}
            maxLength={30}
            autoFocus
            disabled={isLocked}
            problem={
              fields.amount.trim() !== '' &&
              !parseWholeNumber(fields.amount) &&
              t('Write a whole number above zero.')
            }
            onChange={(amount) => edit({ amount })}
          />
          <Choice
            id="economy-airdrop-value"
            label={t('of')}
            value={fields.currency}
            disabled={isLocked}
            options={listValueOptions(economy.values)}
            onChange={(currency) => edit({ currency })}
          />
        </ResponsiveRowStack>
        <Choice
          id="economy-airdrop-kind"
          label={t('Who gets it')}
          value={fields.kind}
          disabled={isLocked}
          options={[
            { value: 'list', label: t('A list of wallets') },
            { value: 'leaderboard', label: t('The top of a leaderboard') },
            { value: 'players', label: t('Everyone who has played') },
            { value: 'holders', label: t("Players who hold the game's token") },
          ]}
          onChange={(kind) => edit({ kind })}
        />
        {fields.kind === 'list' && renderWallets()}
        {fields.kind === 'leaderboard' && renderBoards()}
        {fields.kind === 'players' && (
          <Text noMargin color="secondary">
            {t('Everyone who holds a value or has a score in this game (at most {limit} in one airdrop).', {
              limit: airdropRecipientLimit,
            })}
          </Text>
        )}
        {fields.kind === 'holders' && renderHolders()}
        <TextInput
          id="economy-airdrop-note"
          label={t('A note for your own history (optional)')}
          value={note}
          maxLength={120}
          disabled={isLocked}
          onChange={setNote}
        />
        {preview && !given && renderPreview(preview)}
        {given && (
          <NoticeMessage kind="valid">
            <span id="economy-airdrop-done">
              {t('Given: {airdrop}.', { airdrop: describeAirdrop(given) })}
            </span>
          </NoticeMessage>
        )}
        {error && <ProblemNotice id="economy-airdrop-error" problem={error} />}
      </Stack>
    </Dialog>
  );
}
