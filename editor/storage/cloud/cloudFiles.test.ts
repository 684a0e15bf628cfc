/*
 * Checks that aborting the signal ends an upload even when the service never answers, and that the
 * caller gets the reason of the abort.
 */
import type { Session } from '@editor/services/makeServiceClient';
import { expect, it, vi } from 'vitest';
import { uploadProjectResourceFiles } from './cloudFiles';

vi.mock('@foundation/services/serviceUrls', () => ({ getServiceUrl: () => 'https://service.example' }));

it('an upload can be cancelled while the service does not answer', async () => {
  // Settles only through the signal, as a real request without an answer would.
  const silentFetch = vi.fn(
    (_url: string, { signal }: { signal: AbortSignal }) =>
      new Promise((_resolve, reject) => signal.addEventListener('abort', () => reject(signal.reason))),
  );
  vi.stubGlobal('fetch', silentFetch);
  const session: Session = { userId: 'ada', getAuthorizationHeader: async () => '' };
  const cancellation = new AbortController();
  const files = [new File(['a moon'], 'moon.png')];
  const upload = uploadProjectResourceFiles(session, 'moon', files, () => {}, cancellation.signal);
  // The files are hashed before the request. An abort before `fetch` is called would come too
  // early for the listener, which hears no past events.
  await vi.waitFor(() => expect(silentFetch).toHaveBeenCalled());
  cancellation.abort(new Error('It was cancelled.'));
  await expect(upload).rejects.toThrow('It was cancelled.');
});
