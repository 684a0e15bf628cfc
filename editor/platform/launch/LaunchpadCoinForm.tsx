/*
 * Collects the details of a new coin and has the creator's wallet make it. On the desktop there is
 * just a button that opens the web editor with the game's ID. In a browser, `review` wraps
 * `createCoin` with the busy state and error handling. `createCoin` checks the image, the wallet
 * and the network before the platform prepares a transaction, and checks the answer before the
 * wallet gets it. The mint is remembered before sending, so that an unclear outcome cannot lead to
 * a second coin.
 */
import { pickFiles } from '@foundation/browser/pickFiles';
import { readBlobAsDataUrl } from '@foundation/files/blobs';
import { t } from '@foundation/i18n';
import { isDesktop } from '@foundation/optionalRequire';
import { ProductConfig } from '@foundation/ProductConfig';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { nativeCoinAddress } from '@runtime/wallets/nativeCoin';
import { describeWalletError, isSurelyUnsent, sendWalletTransaction } from '@runtime/wallets/wallets';
import { FlatButton } from '@ui/buttons/FlatButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { SelectField } from '@ui/fields/SelectField';
import { SelectOption } from '@ui/fields/SelectOption';
import { TextField } from '@ui/fields/TextField';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { ResponsiveRowStack } from '@ui/layout/ResponsiveRowStack';
import { RowStack } from '@ui/layout/RowStack';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { Text } from '@ui/text/Text';
import { useState } from 'react';
import type { PlatformApiClient } from '../PlatformApiClient';
import type { PlatformSession } from '../platformSession';
import { connectWalletAccount, forgetWalletConnection } from '../wallets/walletConnector';
import { launchpadName } from './launchpad';

/** In bytes. */
const largestImage = 1024 * 1024;
/** What the launchpad may take for a new coin, in the smallest units of the network's own one. */
const mostFees = 100_000_000n;

/**
 * Replaces whatever the reader fails with by a message that makes sense to users.
 */
const readImage = (file: File): Promise<string> =>
  readBlobAsDataUrl(file).catch(() => {
    throw new Error(t('Cannot read this image.'));
  });

export interface LaunchpadCoinFormProps {
  api: PlatformApiClient;
  session: PlatformSession;
  gameId: string;
  gameName: string;
  gamePageUrl: string;
  disabled: boolean;
  /**
   * Belongs to the dialog around the form, which also locks its own buttons by it.
   */
  busy: boolean;
  setBusy(isBusy: boolean): void;
  /**
   * Called after the wallet has sent the transaction, not once it is finalized.
   */
  onCreated(mint: string, creationSignature: string): void;
}

/** Prepares a coin on the platform. The creator's wallet signs and sends the transaction that makes it. */
export const LaunchpadCoinForm = (props: LaunchpadCoinFormProps) =>
  isDesktop ? (
    <div>
      <RaisedButton
        primary
        label={t('Launch with game link in browser')}
        disabled={props.disabled || props.busy}
        onClick={() =>
          EditorWindow.openExternalURL(`${ProductConfig.webEditorUrl}/?launchGame=${props.gameId}`)
        }
      />
    </div>
  ) : (
    <BrowserCoinForm {...props} />
  );

/**
 * The choices are stored as the very words shown in the select fields, and `createCoin` compares
 * with them. Renaming "Holders" or "On" in one place alone would silently turn that option off.
 */
const initialCoin = { symbol: '', description: '', pair: 'SOL', rewards: 'Creator', mayhem: 'Off' };

function BrowserCoinForm(props: LaunchpadCoinFormProps) {
  const { api, session, gameId, gameName, gamePageUrl, disabled, busy, setBusy, onCreated } = props;
  // The game's name is just the starting value; the user can change it, and later changes of the
  // prop are not followed.
  const [coin, setCoin] = useState({ ...initialCoin, name: gameName });
  const [image, setImage] = useState<File | null>(null);
  // The mint of a coin that may have been sent. While it is set, the launch button is disabled.
  const [pendingMint, setPendingMint] = useState('');
  const [error, setError] = useState('');
  // A name or ticker of nothing but spaces becomes empty and keeps the button disabled. The
  // trimmed forms are also what is sent.
  const [name, symbol] = [coin.name.trim(), coin.symbol.trim()];

  const chooseImage = async () => {
    const [chosen] = await pickFiles({ accept: 'image/png,image/jpeg', multiple: false });
    // Without a chosen file, the image from before stays.
    if (chosen) setImage(chosen);
  };
  const createCoin = async (file: File) => {
    // A file of exactly 1,048,576 bytes passes, and one byte more is refused. Checked first, so
    // that no wallet opens for an image that cannot be used.
    if (file.size > largestImage) throw new Error(t('Choose a PNG or JPEG up to 1 MiB.'));
    const connection = await connectWalletAccount();
    // The transaction must be signed by the wallet that is signed in. No connection at all fails
    // here too. Forgetting the connection lets the next attempt connect a different account and
    // not reuse the wrong one.
    if (connection?.account.address !== session.wallet) {
      forgetWalletConnection();
      throw new Error(t('Connect the creator wallet.'));
    }
    // Asked for at this moment and not taken from props, because the game's network may have been
    // changed since the dialog opened.
    const { network } = await api.getChainConfig(gameId);
    if (network.key !== 'solana') throw new Error(t('Select Mainnet first.'));
    // The image is read while the request is built, so an unreadable one stops before anything
    // reaches the platform.
    const { website, mint, transaction, metadata } = await api.prepareLaunch(session.token, gameId, {
      name,
      symbol,
      description: coin.description,
      image: await readImage(file),
      pair: coin.pair === 'USDC' ? 'USDC' : 'SOL',
      holderReward: coin.rewards === 'Holders',
      mayhemMode: coin.mayhem === 'On',
    });
    // The coin names its website for good, so both the answer and the metadata must give this
    // game's page exactly. Nothing has been sent yet, and no mint is remembered, so the user can
    // try again.
    if (!mint || !transaction || metadata?.website !== gamePageUrl || website !== gamePageUrl)
      throw new Error(t('Game website does not match. Launch stopped.'));
    // Must come before the wallet is asked: if sending fails midway, the mint is still shown and
    // can be looked up.
    setPendingMint(mint);
    // The limit is 100,000,000 lamports, which is 0.1 SOL at 9 decimals.
    const payment = { token: nativeCoinAddress, amount: mostFees };
    // The wallet's answer is awaited before `onCreated` is called, so a rejected or failed sending
    // never reports a coin.
    onCreated(mint, await sendWalletTransaction(connection, session.wallet, network, transaction, payment));
  };
  const review = async () => {
    // The button is disabled without an image; this also tells the compiler that there is one.
    if (!image) return;
    setBusy(true);
    setError('');
    try {
      await createCoin(image);
    } catch (failure) {
      // Only a transaction that certainly was not sent frees the button. In any other case the
      // mint stays, because the first coin might still appear and a retry would make another.
      if (isSurelyUnsent(failure)) setPendingMint('');
      setError(describeWalletError(failure));
    } finally {
      // After a success the dialog no longer shows this form, but the setter is the dialog's own
      // and still unlocks it.
      setBusy(false);
    }
  };

  // Updates from the current state, so changing one field keeps the others.
  const renderField = (field: 'name' | 'symbol' | 'description', label: string) => (
    <TextField
      fullWidth
      floatingLabelText={label}
      value={coin[field]}
      disabled={busy}
      multiline={field === 'description'}
      onChange={(_, value) => setCoin((current) => ({ ...current, [field]: value }))}
    />
  );
  // Each choice is its own key, value and label. The labels are not translated, so what is shown
  // equals what is stored.
  const renderChoice = (field: 'pair' | 'rewards' | 'mayhem', label: string, choices: readonly string[]) => (
    <SelectField
      fullWidth
      floatingLabelText={label}
      value={coin[field]}
      disabled={busy}
      onChange={(_, __, value) => setCoin((current) => ({ ...current, [field]: value }))}
    >
      {choices.map((choice) => (
        <SelectOption key={choice} value={choice} label={choice} shouldNotTranslate />
      ))}
    </SelectField>
  );
  return (
    <ColumnStack noMargin>
      <ResponsiveRowStack noMargin>
        {renderField('name', t('Coin name'))}
        {renderField('symbol', t('Ticker'))}
      </ResponsiveRowStack>
      {renderField('description', t('Description'))}
      <ColumnStack noMargin>
        <Text noMargin>{t('Coin image (PNG or JPEG, up to 1 MiB)')}</Text>
        <RowStack noMargin alignItems="center">
          <FlatButton
            id="kova-image"
            label={t('Choose an image')}
            disabled={busy}
            onClick={() => chooseImage()}
          />
          <Text noMargin color="secondary" style={{ overflowWrap: 'anywhere' }}>
            {image?.name ?? t('No image yet')}
          </Text>
        </RowStack>
      </ColumnStack>
      <ResponsiveRowStack noMargin>
        {renderChoice('pair', t('Pair'), ['SOL', 'USDC'])}
        {renderChoice('rewards', t('Rewards'), ['Creator', 'Holders'])}
        {renderChoice('mayhem', t('Mayhem'), ['Off', 'On'])}
      </ResponsiveRowStack>
      <Text noMargin>
        {t(
          'Kelvaro includes your game website automatically. Review publishes the metadata and opens your wallet. Confirming creates a public coin on {launchpadName} with no initial purchase. Fees apply.',
          { launchpadName },
        )}
      </Text>
      <div>
        <RaisedButton
          primary
          id="kova-native"
          label={t('Review in wallet')}
          disabled={busy || disabled || !!pendingMint || !image || !name || !symbol}
          onClick={() => review()}
        />
      </div>
      {pendingMint && (
        <Text noMargin allowSelection style={{ overflowWrap: 'anywhere' }}>
          {t('Mint {pendingMint}. Check your wallet before retrying.', { pendingMint })}
        </Text>
      )}
      {error && <NoticeMessage kind="error">{error}</NoticeMessage>}
    </ColumnStack>
  );
}
