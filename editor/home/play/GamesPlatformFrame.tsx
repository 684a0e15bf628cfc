/*
 * Shows the games website in an iframe placed over the box that the shared platform store holds,
 * and carries messages both ways. Messages from the page are looked up by their id and become
 * actions of the editor, such as opening a dialog, a product or a link. In the other direction go
 * the user's sign-in and the keyboard offset, which wait until the page has reported that it is
 * loaded and are sent again each time it reports so. The store alone decides whether there is a
 * frame and whether it can be seen.
 */
import { AuthenticatedUserContext, useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import {
  followEmbeddedPage,
  type GamesPlatformFrameMessage,
  postToEmbeddedPage,
} from '@editor/services/gamesWebsite';
import { userApi } from '@editor/services/user';
import { RouterContext } from '@editor/workbench/RouterContext';
import { retryIfFailed } from '@foundation/async/retryIfFailed';
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { t } from '@foundation/i18n';
import { useStoreValue } from '@foundation/Store';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { PublicProfileContext } from '@ui/chips/PublicProfileContext';
import { useSoftKeyboardOffset } from '@ui/keyboard/softKeyboard';
import { useContext, useEffect, useState } from 'react';
import { useGamesPlatform } from './GamesPlatform';
import { loadGamesMonetizationScript } from './gamesMonetization';

const permissions = [
  'autoplay; fullscreen *; geolocation; microphone; camera; midi; monetization; xr-spatial-tracking; gamepad',
  'gyroscope; accelerometer; xr; keyboard-map *; focus-without-user-activation *; screen-wake-lock',
  'clipboard-read; clipboard-write; web-share',
].join('; ');
/**
 * Sandbox tokens are separated by spaces, whereas the entries of the allow attribute above need
 * semicolons.
 */
const sandbox = [
  'allow-forms allow-modals allow-orientation-lock allow-pointer-lock allow-popups allow-presentation',
  'allow-scripts allow-same-origin allow-popups-to-escape-sandbox allow-downloads',
].join(' ');

/** In pixels: what the home page has below the frame on a phone. */
const menuHeight = 64;

interface GamesPlatformFrameProps {
  /** Offers to start a game with the example. */
  onOpenExample(slug: string): void;
  /** The user's own account. */
  onOpenProfile(): void;
}

/** The games website, over the Play section. It stays in the window for a moment after the section was left. */
export function GamesPlatformFrame(props: GamesPlatformFrameProps) {
  const platform = useGamesPlatform();
  const { url, isVisible, isLoaded, loadsCount, box } = useStoreValue(platform, (state) => state);
  // State and not a ref: the render that follows the mounting of the iframe lets the effects below
  // start with the element, and a null after its removal lets them clean up.
  const [frame, setFrame] = useState<HTMLIFrameElement | null>(null);
  const onMessage = useMessageHandler(props, frame);
  useEffect(() => (frame ? followEmbeddedPage(frame, onMessage) : undefined), [frame, onMessage]);
  const isReady = isVisible && isLoaded;
  // Depends on readiness and the frame alone, so that other renders, such as one for a new box,
  // don't take the focus from a dialog over the page.
  useEffect(() => {
    if (isReady) frame?.focus();
  }, [frame, isReady]);
  const loadedFrame = isLoaded ? frame : null;
  useSignIn(loadedFrame, loadsCount);
  const keyboardHeight = useSoftKeyboardOffset();
  // The effect doesn't read loadsCount, but needs it as a dependency: a page that has loaded
  // itself again no longer knows the offset. The keyboard covers the menu below the frame first,
  // so an offset of 300 pixels is sent as 236.
  useEffect(() => {
    if (loadedFrame)
      postToEmbeddedPage(loadedFrame, { type: 'setKeyboardOffset', value: keyboardHeight - menuHeight });
  }, [loadedFrame, loadsCount, keyboardHeight]);

  // Comes after the hooks, since React needs the same hooks in each render.
  if (!url) return null;
  return (
    <iframe
      ref={setFrame}
      id="games-platform-frame"
      title={t('Games website')}
      src={url}
      allow={permissions}
      sandbox={sandbox}
      allowFullScreen
      style={{
        position: 'fixed',
        ...box,
        border: 'none',
        // A page without a size might not load as it would on the screen.
        visibility: isReady ? 'visible' : 'hidden',
      }}
    />
  );
}

/** In milliseconds. */
const pauseBetweenLinks = 1000;
let lastLinkTime = Number.NEGATIVE_INFINITY;

/** Does what a browser's pop-up blocker does, which the desktop lacks: a page may ask for links without end. */
function mayOpenLink(): boolean {
  // A link passes if the user has recently interacted and a second has gone by since the last one
  // that passed. After one at 5000 ms, a request at 5600 is refused and one at 6000 goes through,
  // as a refusal doesn't move the time. Where the browser has no userActivation the first check is
  // undefined, not false, and only the pause counts. The initial negative infinity lets the first
  // link through.
  const now = performance.now();
  if (navigator.userActivation?.isActive === false || now - lastLinkTime < pauseBetweenLinks) return false;
  lastLinkTime = now;
  return true;
}

/**
 * The fields of a message can hold anything, so whatever isn't a filled string counts as absent.
 */
const getText = (value: unknown): string | null => (typeof value === 'string' && value ? value : null);

function useMessageHandler(
  { onOpenExample, onOpenProfile }: GamesPlatformFrameProps,
  frame: HTMLIFrameElement | null,
) {
  const platform = useGamesPlatform();
  const user = useContext(AuthenticatedUserContext);
  const { navigateToRoute } = useContext(RouterContext);
  const { openUserPublicProfile } = useContext(PublicProfileContext);

  /** Whoever is logged in already gets to the account. */
  const askToLogIn = (open: () => void) => (user.store.getState().profile ? onOpenProfile() : open());
  const openProduct = (kind: 'game-template' | 'asset-pack', { productId }: GamesPlatformFrameMessage) => {
    if (getText(productId)) navigateToRoute('store', { [kind]: `product-${productId}` });
  };
  const handlers: Record<string, (message: GamesPlatformFrameMessage) => void> = {
    pageLoaded: ({ gameId }) => platform.onPageLoaded(getText(gameId)),
    openUserProfile({ userId }) {
      const id = getText(userId);
      // What the user chooses in the profile is on the website, which is already open.
      const doNothing = () => {};
      const callbacks = {
        onAssetPackOpen: doNothing,
        onGameTemplateOpen: doNothing,
        onGameOpen: doNothing,
        onExampleOpen: doNothing,
      };
      if (id) openUserPublicProfile({ userId: id, callbacks });
    },
    openLoginDialog: () => askToLogIn(user.onOpenLoginDialog),
    openRegisterDialog: () => askToLogIn(user.onOpenCreateAccountDialog),
    openGameTemplate: (message) => openProduct('game-template', message),
    openAssetPack: (message) => openProduct('asset-pack', message),
    openExample({ exampleSlug, exampleShortHeader }) {
      // Object() turns a missing or null header into an empty object, so reading its slug gives
      // undefined instead of throwing.
      const slug = getText(exampleSlug) ?? getText(Object(exampleShortHeader).slug);
      if (slug) onOpenExample(slug);
    },
    openGame({ gameId }) {
      // The request is passed on to the page in this frame, and dropped while that page isn't
      // loaded.
      if (frame && platform.getState().isLoaded) postToEmbeddedPage(frame, { id: 'openGame', gameId });
    },
    // The script loads at the first command. Where there is none the loader gives null and the
    // command is dropped.
    sendRkmCommand: ({ command }) =>
      void loadGamesMonetizationScript()
        .then((monetization) => monetization?.sendCommand(command))
        .catch((error) => console.error('Error while sending RKM command:', error)),
    openExternalUrl({ url }) {
      if (typeof url !== 'string') console.warn('Received an invalid URL to open from the games platform.');
      else if (mayOpenLink()) EditorWindow.openExternalURL(url);
      else console.warn('The games platform has asked for a link that the user did not click.');
    },
  };
  return useStableCallback((message: GamesPlatformFrameMessage) => {
    // Only the object's own keys count: an id such as 'toString' would otherwise find an inherited
    // function and call it.
    if (Object.hasOwn(handlers, message.id)) handlers[message.id]!(message);
  });
}

/** Tells the page, once it has loaded, who the user is, and each time that this changes. */
function useSignIn(frame: HTMLIFrameElement | null, loadsCount: number): void {
  const user = useContext(AuthenticatedUserContext);
  const userId = useAuthenticatedUser(({ session }) => session?.userId);
  useEffect(() => {
    if (!frame) return;
    let isCurrent = true;
    const signIn = async () => {
      // The session is read when needed and isn't a dependency of the effect, which follows the
      // user's id: a new session of the same user doesn't sign in again.
      const { session } = user.store.getState();
      if (!userId || !session) return postToEmbeddedPage(frame, { id: 'disconnectUser' });
      const { customAuthToken } = await retryIfFailed({ times: 2 }, () =>
        userApi('POST /user/action/generate-custom-auth-token', { session, body: {} }),
      );
      // The token may arrive after the user has changed or the frame has gone. The cleanup clears
      // the flag, so a late answer can't connect the former user.
      if (isCurrent) postToEmbeddedPage(frame, { id: 'connectUserWithCustomToken', token: customAuthToken });
    };
    signIn().catch((error) => {
      console.error('The user is not logged in on the games website:', error);
      // Without a token the page is told that nobody is logged in, so it doesn't go on with a user
      // from before.
      if (isCurrent) postToEmbeddedPage(frame, { id: 'disconnectUser' });
    });
    return () => {
      isCurrent = false;
    };
  }, [frame, loadsCount, user, userId]);
}
