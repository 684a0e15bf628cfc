import { i18n, type MessageDescriptor, msg, t } from '../i18n';

/** A service answered, and refused. */
export class WebApiError extends Error {
  override name = 'WebApiError';

  constructor(
    /** As in "/user/{id} of User API". It is safe to log: it holds neither an id nor a token. */
    endpointName: string,
    readonly status: number,
    /** What the service calls the reason. */
    readonly code: string | null,
    readonly data: object | null,
    /** Why, in the service's own words. */
    readonly explanation: string | null = null,
  ) {
    super(`${endpointName} answered with status ${status}${code ? ` (${code})` : ''}.`);
  }
}

/** Nobody is signed in any more, or the sign-in service has ended the session. */
export class NotLoggedInError extends Error {
  override name = 'NotLoggedInError';

  constructor() {
    super(i18n._(msg('You are not logged in.')));
  }
}

/** A service answered with something else than it should. The message says what was expected. */
export class UnexpectedAnswer extends Error {}

/** What the service said about a failed call. Null when it said nothing, as without a connection. */
export const extractWebApiError = (error: unknown): WebApiError | null =>
  error instanceof WebApiError ? error : null;

/** Why a call failed, as a text for the user. A screen gives the texts for the codes to which it reacts. */
export function getServiceErrorText(
  error: unknown,
  textsByCode: Record<string, MessageDescriptor> = {},
): string {
  const refusal = extractWebApiError(error);
  const known = refusal?.code && Object.hasOwn(textsByCode, refusal.code) && textsByCode[refusal.code];
  if (known) return i18n._(known);
  if (error instanceof NotLoggedInError || refusal?.status === 401)
    return t('You are no longer logged in. Log in again, then retry.');
  const hasProblem = error instanceof UnexpectedAnswer || (refusal && refusal.status >= 500);
  if (hasProblem) return t('The service has a problem at the moment. Please try again later.');
  if (!refusal)
    return t('The service could not be reached. Verify your internet connection or try again later.');
  if (refusal.status === 403) return t('Your account is not allowed to do this.');
  return t('The service refused the request ({reason}).', { reason: refusal.code ?? String(refusal.status) });
}

/** How browsers and Node.js say that a request got no answer. Other errors may quote it. */
const noAnswer =
  /failed to (fetch|execute 'fetch')|fetch failed|networkerror when|network-request-failed|^ *(network error|load failed)/im;

/**
 * Why something failed that also does other things than calling services. Their errors have messages for the user; what
 * a failed request says is for programmers.
 */
export function getFailureText(error: unknown): string {
  if (!(error instanceof Error)) return typeof error === 'string' ? error : '';
  const isOfService =
    [WebApiError, NotLoggedInError, UnexpectedAnswer].some((type) => error instanceof type) ||
    error.name === 'TimeoutError' ||
    noAnswer.test(error.message);
  return isOfService ? getServiceErrorText(error) : error.message;
}

/** Whether the service has answered that it won't do it. After any other failure, it may have done it nevertheless. */
export const isRefused = (error: unknown): boolean => (extractWebApiError(error)?.status ?? 500) < 500;

/** Whether the same request may succeed later. What a service refuses, it would refuse again. */
export function mayPass(error: unknown): boolean {
  if (error instanceof NotLoggedInError) return false;
  const refusal = extractWebApiError(error);
  return !refusal || refusal.status === 429 || refusal.status >= 500;
}
