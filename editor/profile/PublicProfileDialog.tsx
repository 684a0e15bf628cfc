/*
 * Embeds a user's page from the games website in an iframe and passes on what is chosen there. The
 * address tells the page which messages are understood; the page answers with messages that either
 * report that it has loaded or name something to open, which goes to the matching callback. A
 * state of loading, loaded or failed decides what is visible, and a timer ends a load that takes
 * too long.
 */
import {
  followEmbeddedPage,
  type GamesPlatformFrameMessage,
  getEmbeddedPageUrl,
} from '@editor/services/gamesWebsite';
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { i18n, t } from '@foundation/i18n';
import { useTheme } from '@mui/material/styles';
import { FlatButton } from '@ui/buttons/FlatButton';
import type { PublicProfileCallbacks } from '@ui/chips/PublicProfileContext';
import { Dialog } from '@ui/dialogs/Dialog';
import { LoadingPlaceholder } from '@ui/status/LoadingPlaceholder';
import { RetryPlaceholder } from '@ui/status/RetryPlaceholder';
import { useEffect, useMemo, useState } from 'react';

/** The messages of the page, each with the field that says what to open. */
const requests = {
  openAssetPack: { callback: 'onAssetPackOpen', field: 'privateAssetPackListingData' },
  openGameTemplate: { callback: 'onGameTemplateOpen', field: 'privateGameTemplateListingData' },
  openGame: { callback: 'onGameOpen', field: 'gameId' },
  openExample: { callback: 'onExampleOpen', field: 'exampleShortHeader' },
} as const;

/**
 * In milliseconds, counted anew for each attempt.
 */
const longestLoad = 6000;

/**
 * Required makes every callback mandatory, since the message handler calls them without a check.
 */
interface PublicProfileDialogProps extends Required<PublicProfileCallbacks> {
  userId: string;
  onClose(): void;
}

/** A user's page on the games website. What is chosen there opens in the editor. */
export function PublicProfileDialog({ userId, onClose, ...callbacks }: PublicProfileDialogProps) {
  const theme = useTheme().palette.mode;
  const [state, setState] = useState<'loading' | 'loaded' | 'failed'>('loading');
  // Kept as state and not in a ref object, so that the effect below runs when the iframe is
  // mounted, and again for the new iframe after a retry.
  const [frame, setFrame] = useState<HTMLIFrameElement | null>(null);
  // The keys of the table are announced to the page as
  // 'openAssetPack,openGameTemplate,openGame,openExample', so a new entry there is announced
  // without a change here.
  const url = useMemo(
    () =>
      getEmbeddedPageUrl(['user', userId], {
        supportedMessageIds: Object.keys(requests).join(),
        theme,
        language: i18n.locale,
      }),
    [userId, theme],
  );
  // For example, { id: 'openGame', gameId: 'g1' } finds the entry openGame and ends in
  // callbacks.onGameOpen('g1').
  const onMessage = useStableCallback(({ id, ...message }: GamesPlatformFrameMessage) => {
    if (id === 'pageLoaded') setState('loaded');
    // 'pageLoaded' and unknown ids end here. Checking own keys keeps an id such as 'toString' from
    // finding an inherited member.
    if (!Object.hasOwn(requests, id)) return;
    const { callback, field } = requests[id as keyof typeof requests];
    const value = message[field];
    // A message whose field is missing or empty opens nothing.
    if (value) callbacks[callback](value as string);
  });
  useEffect(() => (frame ? followEmbeddedPage(frame, onMessage) : undefined), [frame, onMessage]);
  // Leaving 'loading' clears the timer, so a page that reports in time can't be marked as failed
  // later. Retry sets 'loading' again, which starts a new timer.
  useEffect(() => {
    if (state !== 'loading') return;
    const timer = setTimeout(() => setState('failed'), longestLoad);
    return () => clearTimeout(timer);
  }, [state]);

  // The iframe has to be mounted while it loads, so it is hidden and taken out of the layout until
  // the page reports. A failure removes it, and Retry mounts a fresh one that loads from the
  // start.
  return (
    <Dialog
      open
      id="public-profile-dialog"
      aria-label={t('Public profile')}
      maxWidth="md"
      fullHeight
      flexColumnBody
      onRequestClose={onClose}
      actions={[<FlatButton key="close" label={t('Close')} onClick={onClose} />]}
    >
      {state === 'loading' && <LoadingPlaceholder />}
      {state === 'failed' ? (
        <RetryPlaceholder onRetry={() => setState('loading')}>
          {t("Can't load the profile. Verify your internet connection or try again later.")}
        </RetryPlaceholder>
      ) : (
        <iframe
          ref={setFrame}
          title={t('Public profile')}
          src={url}
          sandbox="allow-scripts allow-same-origin allow-popups allow-popups-to-escape-sandbox"
          style={{
            border: 'none',
            ...(state === 'loaded' ? { flex: 1 } : { position: 'absolute', visibility: 'hidden' }),
          }}
        />
      )}
    </Dialog>
  );
}
