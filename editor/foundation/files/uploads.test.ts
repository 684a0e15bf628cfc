/*
 * Replaces the browser's request and the app's channels with fakes, so that the tests decide when
 * progress, silence and the end of an upload occur. The first test runs `sendBlob` on fake timers
 * through its silence limit and its abort signal. The second checks the queue of
 * `localFileUpload`, whose end message names no path.
 */
import { expect, it, vi } from 'vitest';
import { optionalRequire } from '../optionalRequire';
import { localFileUpload, sendBlob } from './uploads';

vi.mock('../optionalRequire', () => ({ optionalRequire: vi.fn() }));

it('gives up an upload that stands still or is cancelled, and no slow one', async () => {
  vi.useFakeTimers();
  let report = () => {};
  class SilentRequest {
    upload = { onprogress: (_: object) => {} };
    onabort = () => {};
    open() {}
    setRequestHeader() {}
    send() {
      // The handler is looked up at call time, because `sendBlob` sets its own only after the
      // request is constructed.
      report = () => this.upload.onprogress({ loaded: 1, total: 9 });
    }
    abort() {
      this.onabort();
    }
  }
  vi.stubGlobal('XMLHttpRequest', SilentRequest);
  const onFailed = vi.fn();
  sendBlob(new Blob(), 'https://host.example', { method: 'PUT', contentType: '' }).catch(onFailed);
  // Five pauses of 59 seconds make 295 in all, far beyond the limit of 60, but each report
  // restarts the timer.
  for (let minutes = 0; minutes < 5; minutes++) {
    await vi.advanceTimersByTimeAsync(59_000);
    report();
  }
  expect(onFailed).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(60_000);
  expect(onFailed).toHaveBeenCalledOnce();

  const cancellation = new AbortController();
  const options = { method: 'PUT', contentType: '', signal: cancellation.signal } as const;
  const cancelled = sendBlob(new Blob(), 'https://host.example', options);
  // The promise rejects with this very reason, not with the "Network error" of a request that was
  // aborted for its silence.
  cancellation.abort(new Error('It was cancelled.'));
  await expect(cancelled).rejects.toThrow('It was cancelled.');
  vi.useRealTimers();
});

it('takes the end of one local upload for that of no other', async () => {
  const sent: string[] = [];
  const listeners = new Set<(error: Error | null) => void>();
  const channels = {
    on(channel: string, listener: (error: Error | null) => void) {
      if (channel.endsWith('done')) listeners.add(listener);
      return () => void listeners.delete(listener);
    },
    send: (_channel: string, path: string) => sent.push(path),
  };
  vi.mocked(optionalRequire).mockReturnValue(channels as never);
  const end = (error: Error | null) => {
    // Every subscribed upload hears the message: had both started at once, the first error would
    // reject both.
    for (const listener of listeners) listener(error);
  };
  const target = { signedUrl: '', contentType: '' };
  const uploads = ['a.zip', 'b.zip'].map((path) => localFileUpload(path, target, () => {}));
  await expect.poll(() => sent).toEqual(['a.zip']);
  end(new Error('refused'));
  await expect(uploads[0]).rejects.toThrow('refused');
  // The second starts although the first failed, since the queue goes on after an error.
  await expect.poll(() => sent).toEqual(['a.zip', 'b.zip']);
  end(null);
  await uploads[1];
});
