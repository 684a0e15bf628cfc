import { expect, it, vi } from 'vitest';
import { sendBlob } from './uploads';

it('gives up an upload that stands still, and no slow one', async () => {
  vi.useFakeTimers();
  let report = () => {};
  class SilentRequest {
    upload = { onprogress: (_: object) => {} };
    onabort = () => {};
    open() {}
    setRequestHeader() {}
    send() {
      report = () => this.upload.onprogress({ loaded: 1, total: 9 });
    }
    abort() {
      this.onabort();
    }
  }
  vi.stubGlobal('XMLHttpRequest', SilentRequest);
  const onFailed = vi.fn();
  sendBlob(new Blob(), 'https://host.example', { method: 'PUT', contentType: '' }).catch(onFailed);
  for (let minutes = 0; minutes < 5; minutes++) {
    await vi.advanceTimersByTimeAsync(59_000);
    report();
  }
  expect(onFailed).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(60_000);
  expect(onFailed).toHaveBeenCalledOnce();
  vi.useRealTimers();
});
