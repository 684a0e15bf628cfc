import { i18n, type MessageDescriptor, msg, t } from '@foundation/i18n';
import { getServiceErrorText } from '@foundation/services/WebApiError';
import { AuthenticationError } from '../Authentication';

const badCredentials = msg('The email and the password do not match. Check both, then try again.');

/** By the code of an error, the field that it concerns and what that says. */
const texts: Record<string, { field: 'email' | 'password'; text: MessageDescriptor }> = {
  'auth/invalid-email': { field: 'email', text: msg('This email is invalid.') },
  'auth/missing-email': { field: 'email', text: msg('Enter your email.') },
  'auth/email-already-in-use': {
    field: 'email',
    text: msg('This email was already used for another account.'),
  },
  'auth/requires-recent-login': {
    field: 'email',
    text: msg('You logged in a while ago. Log out and in again, then change your email.'),
  },
  'auth/user-disabled': { field: 'email', text: msg('This account was disabled.') },
  'auth/user-not-found': { field: 'password', text: badCredentials },
  'auth/wrong-password': { field: 'password', text: badCredentials },
  'auth/invalid-credential': { field: 'password', text: badCredentials },
  'auth/missing-password': { field: 'password', text: msg('Enter your password.') },
  'auth/weak-password': { field: 'password', text: msg('Use a longer password: at least 6 characters.') },
  'auth/password-does-not-meet-requirements': {
    field: 'password',
    text: msg('This password is too simple. Use a longer one, with capital letters, digits and signs.'),
  },
  'auth/too-many-requests': {
    field: 'password',
    text: msg('There were too many attempts. Wait a few minutes, then try again.'),
  },
};

/** The address belongs to an account of another service. A notice above the fields says so. */
export const wrongProviderCode = 'auth/account-exists-with-different-credential';

/** The sign-in service has failed, and refuses nothing. */
const failureCodes = ['auth/internal', 'auth/internal-error', 'auth/unavailable', 'auth/backend-error'];

function getOtherText(error: unknown): string {
  if (failureCodes.includes(Object(error).code))
    return t('The service has a problem at the moment. Please try again later.');
  if (error instanceof AuthenticationError && error.code !== 'auth/network-request-failed')
    return t('The service refused the request ({reason}).', { reason: error.code });
  return getServiceErrorText(error);
}

/** For a dialog that has a single place for it. */
export function getAccountErrorText(error: unknown): string | undefined {
  const { email, password } = getAccountErrorTexts(error);
  return email ?? password;
}

/** What the fields of an account dialog say about the error of the last attempt. */
export function getAccountErrorTexts(error: unknown): { email?: string; password?: string } {
  const { code } = Object(error) as { code?: unknown };
  if (!error || code === wrongProviderCode) return {};
  const known = typeof code === 'string' && Object.hasOwn(texts, code) ? texts[code] : undefined;
  return known ? { [known.field]: i18n._(known.text) } : { password: getOtherText(error) };
}
