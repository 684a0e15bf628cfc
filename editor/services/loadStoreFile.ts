import { retryIfFailed } from '@foundation/async/retryIfFailed';
import { readAnswerText } from '@foundation/files/readResponse';
import { extractWebApiError, UnexpectedAnswer, WebApiError } from '@foundation/services/WebApiError';
import type { Check } from './answers';

const longestWaitMs = 30_000;

/** Loads a JSON file that the answer of a service names, and checks it like an answer. */
export function loadStoreFile<Answer>(url: string, check: Check<Answer>): Promise<Answer> {
  return retryIfFailed({ times: 2 }, async () => {
    const response = await fetch(url, { signal: AbortSignal.timeout(longestWaitMs) });
    // The error doesn't name the URL, which may hold a token.
    if (!response.ok) throw new WebApiError('A file of the store', response.status, null, null);
    const tooLarge = new UnexpectedAnswer('A file of the store is too large.');
    return check(JSON.parse(await readAnswerText(response, tooLarge)), null);
  });
}

/** Whether the file isn't there. Private files aren't either, for those whose token has expired. */
export const isMissingFile = (error: unknown): boolean => extractWebApiError(error)?.status === 404;
