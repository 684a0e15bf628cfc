/*
 * Loads the signing credentials of the signed-in user when the session changes, and again whenever
 * `refresh` is called. Credentials are kept together with the id of their user: an answer that
 * arrives after somebody else has signed in is dropped, and what was loaded for the former user is
 * no longer returned.
 */
import { useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { buildApi, type SigningCredential } from '@editor/services/build';
import { useLatestRef } from '@foundation/hooks/useLatestRef';
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { useEffect, useState } from 'react';

export interface SigningCredentials {
  /** Null until they have loaded. */
  credentials: SigningCredential[] | null;
  /**
   * Null while nothing has failed. A failed refresh leaves the credentials loaded before in place.
   */
  error: unknown;
  /**
   * Does nothing when signed out. A failed request ends up in `error` and doesn't reject the
   * promise.
   */
  refresh(): Promise<void>;
}

/** What the signed-in user has stored on the service to sign iOS apps. */
export function useSigningCredentials(): SigningCredentials {
  const session = useAuthenticatedUser((user) => user.session);
  const [state, setState] = useState<{ userId: string; credentials: SigningCredential[] | null }>();
  const [error, setError] = useState<unknown>(null);
  const latestUserId = useLatestRef(session?.userId);
  const refresh = useStableCallback(async () => {
    if (!session) return;
    setError(null);
    try {
      const credentials = await buildApi('GET /signing-credential', { session });
      // `session` is the one from before the request, the ref holds the one of now.
      if (latestUserId.current === session.userId) setState({ userId: session.userId, credentials });
    } catch (error) {
      console.error('Unable to load signing credentials:', error);
      if (latestUserId.current === session.userId) setError(error);
    }
  });
  useEffect(() => {
    if (session) void refresh();
  }, [session, refresh]);
  const isCurrent = state && state.userId === session?.userId;
  return { credentials: isCurrent ? state.credentials : null, error, refresh };
}
