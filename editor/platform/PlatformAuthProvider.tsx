/*
 * Shares one sign-in state with the whole editor: the session, what signs out, and what opens the
 * sign-in and nickname dialogs. When `platformApi` is absent, the children are rendered bare, with
 * no context value from here. Otherwise `WithPlatform` keeps the open state of both dialogs, and
 * the context's functions and the callbacks of the screens change that same state. The screens are
 * a sibling of the children, within their own error boundary and `Suspense`, so their loading or
 * failing leaves the editor in place.
 */
import { t } from '@foundation/i18n';
import { loadLater } from '@foundation/loadLater';
import { isDesktop } from '@foundation/optionalRequire';
import { ErrorBoundary } from '@ui/errors/ErrorBoundary';
import { type ReactNode, Suspense, useMemo, useState } from 'react';
import type { PlatformApiClient } from './PlatformApiClient';
import { type PlatformAuth, PlatformAuthContext, platformApi } from './PlatformAuthContext';
import { usePlatformSession } from './platformSession';
import { signOutOfPlatform } from './signOutOfPlatform';

/**
 * Imported on first use. The `Suspense` around it has no fallback, so nothing is shown until the
 * screens arrive.
 */
const PlatformScreens = loadLater(async () => (await import('./signIn/PlatformScreens')).PlatformScreens);

/** Lets users sign in to the games platform, in an editor that has one. */
export const PlatformAuthProvider = ({ children }: { children: ReactNode }) =>
  platformApi ? <WithPlatform api={platformApi}>{children}</WithPlatform> : children;

const asksForSignIn = () => {
  const parameters = new URLSearchParams(location.search);
  // In a browser, `?signIn=1` gives true, but `?signIn=true` and `?signIn=1&desktopLogin=x` give
  // false.
  return !isDesktop && parameters.get('signIn') === '1' && !parameters.has('desktopLogin');
};

function WithPlatform({ api, children }: { api: PlatformApiClient; children: ReactNode }) {
  const session = usePlatformSession(api.baseUrl);
  // Worked out on the first render alone: a session that ends later does not open the dialog by
  // way of the URL.
  const [isSignInOpen, setIsSignInOpen] = useState(() => !session && asksForSignIn());
  const [isNicknameOpen, setIsNicknameOpen] = useState(false);

  // Memoized so that opening or closing a dialog does not give every reader of the context a new
  // value. The state setters are stable, so they need not be dependencies.
  const auth = useMemo<PlatformAuth>(
    () => ({
      available: true,
      mode: isDesktop ? 'desktop-browser' : 'solana',
      session,
      openNicknameDialog: () => setIsNicknameOpen(true),
      // On the desktop, the gate that covers the window is the only way in.
      startDesktopSignIn: () => setIsSignInOpen(!isDesktop),
      async signOut() {
        // Comes before the await, so the dialog closes at once, and stays closed even if signing
        // out fails.
        setIsNicknameOpen(false);
        await signOutOfPlatform(api);
      },
    }),
    [api, session],
  );
  return (
    <PlatformAuthContext value={auth}>
      {children}
      <ErrorBoundary componentTitle={t('Sign in with Solana')} scope="platform">
        <Suspense>
          <PlatformScreens
            api={api}
            session={session}
            isSignInOpen={isSignInOpen}
            isNicknameOpen={isNicknameOpen}
            onCloseSignIn={() => setIsSignInOpen(false)}
            onOpenNickname={auth.openNicknameDialog}
            onCloseNickname={() => setIsNicknameOpen(false)}
            onSignOut={() => void auth.signOut()}
          />
        </Suspense>
      </ErrorBoundary>
    </PlatformAuthContext>
  );
}
