import type { people } from '../people';
import type { LocalServices } from '../startServices';

/** Signs in as the SDK of the sign-in service does, for tests without a page. */
export async function signIn(
  { url }: Pick<LocalServices, 'url'>,
  { id, email, password }: (typeof people)[keyof typeof people],
) {
  const response = await fetch(`${url}/identitytoolkit.googleapis.com/v1/accounts:signInWithPassword`, {
    method: 'POST',
    body: JSON.stringify({ email, password }),
  });
  const { idToken } = (await response.json()) as { idToken: string };
  return { userId: id, email, emailVerified: true, getAuthorizationHeader: async () => `Bearer ${idToken}` };
}
