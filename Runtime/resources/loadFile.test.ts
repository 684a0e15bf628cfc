import { afterEach, expect, test, vi } from 'vitest';
import { isFileLost, loadFile } from './loadFile';

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test('a file of a silent server is lost, but not while others arrive before it', async () => {
  vi.useFakeTimers();
  const requests: Request[] = [];
  class Request {
    onprogress = () => {};
    onloadend = () => {};
    open() {}
    send() {
      requests.push(this);
    }
    abort() {
      this.onloadend();
    }
  }
  vi.stubGlobal('XMLHttpRequest', Request);
  vi.stubGlobal('document', { baseURI: 'https://games.example/' });
  const ends: boolean[] = [];
  for (const path of ['silent.png', 'large.png'])
    loadFile(path, 'arraybuffer').catch((error) => ends.push(isFileLost(error)));
  await vi.advanceTimersByTimeAsync(0);
  for (let part = 0; part < 9; part++) {
    await vi.advanceTimersByTimeAsync(40_000);
    requests[1]!.onprogress();
  }
  expect(ends).toEqual([]);
  await vi.advanceTimersByTimeAsync(62_000);
  expect(ends).toEqual([true, true]);
  expect(vi.getTimerCount()).toBe(0);
});
