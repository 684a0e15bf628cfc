/*
 * Brings the creator of a game from a published page to a coin that can be verified. A coin comes
 * either from `LaunchpadCoinForm`, which reports its mint and signature, or from the text field,
 * for one made on the launchpad's page. Both end up in the same text, from which the mint is
 * parsed on each render, and the continue button hands it to `onReturn`. The game's page must be
 * published for either way. The form shares the dialog's busy state, so the dialog cannot be
 * closed while a launch is under way.
 */
import { copyTextToSystemClipboard } from '@foundation/Clipboard';
import { useLoaded } from '@foundation/hooks/useLoaded';
import { t } from '@foundation/i18n';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { describeWalletError } from '@runtime/wallets/wallets';
import { FlatButton } from '@ui/buttons/FlatButton';
import { Dialog, DialogPrimaryButton } from '@ui/dialogs/Dialog';
import { TextField } from '@ui/fields/TextField';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { FoldingSection, FoldingSectionBody, FoldingSectionHeader } from '@ui/layout/FoldingSection';
import { ResponsiveRowStack } from '@ui/layout/ResponsiveRowStack';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { Text } from '@ui/text/Text';
import { useState } from 'react';
import type { LaunchOptions } from '../chainRecords';
import type { PlatformApiClient } from '../PlatformApiClient';
import type { PlatformSession } from '../platformSession';
import { LaunchpadCoinForm } from './LaunchpadCoinForm';
import { getGamePageUrl, launchpadCreateUrl, launchpadName, parseLaunchpadCoinAddress } from './launchpad';

interface CreateTokenDialogProps {
  api: PlatformApiClient;
  session: PlatformSession;
  gameId: string;
  gameName: string;
  /**
   * Says whether the launchpad can be used at all; its reason is shown in place of the hint about
   * mainnet transactions.
   */
  options: LaunchOptions;
  /** The game may send transactions now. */
  enabled: boolean;
  /**
   * The signature is empty for a coin that was pasted and not made in this dialog.
   */
  onReturn(mint: string, creationSignature: string): void;
  onClose(): void;
}

/**
 * Addresses and signatures have no spaces, so without this they would run out of a narrow dialog.
 */
const wrapping = { overflowWrap: 'anywhere' } as const;

/** Guides the creator of a game through the launch of its coin. */
export function CreateTokenDialog(props: CreateTokenDialogProps) {
  const { api, session, gameId, gameName, options, enabled, onReturn, onClose } = props;
  // What the user typed, or the mint that the form reported.
  const [text, setText] = useState('');
  // Once set, the form and the launchpad's options disappear and the text field is locked. This
  // keeps the signature paired with its own mint and prevents a second launch from the same
  // dialog.
  const [creationSignature, setCreationSignature] = useState('');
  const [isCopied, setIsCopied] = useState(false);
  // Passed on to the form together with its setter, so either way of launching blocks the other.
  const [busy, setBusy] = useState(false);
  const [error, setError] = useState('');

  const gamePageUrl = getGamePageUrl(gameId);
  // Falsy while the text is no coin URL or mint, which keeps the continue button disabled. The
  // error under the field waits until something other than spaces is typed.
  const mint = parseLaunchpadCoinAddress(text);
  // Limits launching only. A coin that already exists can still be pasted and verified when this
  // is false.
  const canLaunch = options.available && enabled;

  // Loaded again when the client or the game changes, not when the user publishes meanwhile. That
  // is why the warning asks to reopen the dialog.
  const publication = useLoaded(() => api.getPublication(gameId), [api, gameId]);
  // A failure of the user's last action hides one from loading the publication, since there is
  // room for a single message.
  const problem = error || (publication.error ? describeWalletError(publication.error) : '');
  // Also false while the publication is loading or could not be loaded, so nothing can go on until
  // the page is known. The URLs must be equal to the letter: one with an extra slash at the end
  // does not count.
  const isPublished = publication.value?.website === gamePageUrl;

  const openLaunchpad = async () => {
    setBusy(true);
    setError('');
    try {
      // Sent without a form, so the answer should name the launchpad's page and not carry a
      // transaction.
      const { url, website } = await api.prepareLaunch(session.token, gameId);
      // The page is opened only if it is exactly the one this editor knows, and the website
      // exactly this game's page. A missing `url` is undefined and stops here as well.
      if (url !== launchpadCreateUrl || website !== gamePageUrl)
        throw new Error(t('Unexpected launch page.'));
      EditorWindow.openExternalURL(url);
    } catch (failure) {
      // Both refused answers and failed requests end up here, so the user sees them in the
      // dialog's error message.
      setError(describeWalletError(failure));
    } finally {
      // Runs after failures too; otherwise the dialog would stay locked, as it cannot be dismissed
      // while busy.
      setBusy(false);
    }
  };
  // The label stays "Copied" until the dialog is unmounted. When the clipboard is refused, the
  // message points to the website text above, which can be selected.
  const copyWebsite = () =>
    copyTextToSystemClipboard(gamePageUrl).then(
      () => setIsCopied(true),
      () => setError(t('Select and copy the website above.')),
    );

  return (
    <Dialog
      open
      id="create-token-dialog"
      maxWidth="sm"
      title={t('Launch on {launchpadName}', { launchpadName })}
      cannotBeDismissed={busy}
      // Wallets show their own elements outside of the dialog.
      disableEnforceFocus
      onRequestClose={onClose}
      actions={[
        <FlatButton key="close" label={t('Close')} disabled={busy} onClick={onClose} />,
        <DialogPrimaryButton
          key="continue"
          primary
          id="create-token-continue"
          label={t('Continue to verification')}
          disabled={busy || !mint || !isPublished}
          onClick={() => onReturn(mint, creationSignature)}
        />,
      ]}
    >
      <ColumnStack noMargin>
        <Text noMargin>
          {t(
            '{gameName} works without a token. Only launch if you want a tradable coin. Creating it on Solana Mainnet uses real funds.',
            { gameName },
          )}
        </Text>
        {isPublished ? (
          <Text noMargin allowSelection style={wrapping}>
            {t('Website · {gamePageUrl}', { gamePageUrl })}
          </Text>
        ) : (
          <NoticeMessage kind="warning">
            {t('Publish this game first in Share > Publish > Publish game, then reopen this dialog.')}
          </NoticeMessage>
        )}
        {isPublished && !creationSignature && (
          <LaunchpadCoinForm
            {...{ api, session, gameId, gameName, gamePageUrl, busy, setBusy }}
            disabled={!canLaunch}
            onCreated={(created, signature) => {
              // Goes through the same parser as pasted text, so the continue button needs no
              // separate case for a new coin.
              setText(created);
              setCreationSignature(signature);
            }}
          />
        )}
        {creationSignature && (
          <Text noMargin allowSelection style={wrapping} id="create-token-signature">
            {t(
              'Creation signature · {creationSignature}. Save this signature and mint. Wait for finalization before verification.',
              { creationSignature },
            )}
          </Text>
        )}
        {!canLaunch && (
          <NoticeMessage kind="warning">
            {(!options.available && options.reason) ||
              t('Enable mainnet transactions in the game settings to start a launch.')}
          </NoticeMessage>
        )}
        {isPublished && !creationSignature && (
          <FoldingSection>
            <FoldingSectionHeader>
              <Text noMargin>{t('More options on {launchpadName}', { launchpadName })}</Text>
            </FoldingSectionHeader>
            <FoldingSectionBody>
              <ColumnStack noMargin>
                <Text noMargin>
                  {t(
                    'For video, a banner, social links or an initial purchase, use the official form. Paste the game URL in Add social links > Website before signing. Kelvaro verifies this address when linking.',
                  )}
                </Text>
                <ResponsiveRowStack noMargin>
                  <FlatButton
                    label={isCopied ? t('Copied') : t('Copy website')}
                    onClick={() => copyWebsite()}
                  />
                  <FlatButton
                    id="kova-create"
                    label={t('Open {launchpadName} in browser', { launchpadName })}
                    disabled={busy || !canLaunch}
                    onClick={() => openLaunchpad()}
                  />
                </ResponsiveRowStack>
              </ColumnStack>
            </FoldingSectionBody>
          </FoldingSection>
        )}
        <Text noMargin>
          {t(
            'Already launched? Paste the finalized mint below to verify ownership and link it to this game.',
          )}
        </Text>
        <TextField
          fullWidth
          id="create-token-mint"
          floatingLabelText={t('{launchpadName} coin URL or mint', { launchpadName })}
          value={text}
          disabled={busy || !!creationSignature}
          errorText={
            text.trim() && !mint && t('Enter a {launchpadName} coin URL or a Solana mint.', { launchpadName })
          }
          onChange={(_, value) => setText(value)}
        />
        {problem && <NoticeMessage kind="error">{problem}</NoticeMessage>}
      </ColumnStack>
    </Dialog>
  );
}
