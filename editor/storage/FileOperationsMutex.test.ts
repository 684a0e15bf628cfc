/*
 * Runs file operations and window closings against each other on a fake clock, so that waits of
 * many seconds pass at once. Operations hold back a closing window, and a closing window holds
 * back operations, each until the other ends or times out. The tests share the module's state, so
 * what one leaves pending has to run out before the next begins.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import {
  markWindowClosed,
  runFsOperationExclusively,
  tryStartWindowClosing,
  waitThenStartWindowClosing,
} from './FileOperationsMutex';

beforeEach(() => {
  vi.useFakeTimers();
  for (const method of ['info', 'error'] as const) vi.spyOn(console, method).mockImplementation(() => {});
});
afterEach(async () => {
  // Lets anything that a test left pending time out.
  await vi.advanceTimersByTimeAsync(20_000);
  // Only after the advance: pending timeouts belong to the fake clock and would never fire on the
  // real one.
  vi.useRealTimers();
  vi.restoreAllMocks();
});

it('lets operations wait until windows have closed', async () => {
  const operation = vi.fn(async () => 'done');
  expect(tryStartWindowClosing('A')).toBe(true);
  // Asking again for the same window succeeds too, and a single `markWindowClosed` ends both.
  expect(tryStartWindowClosing('A')).toBe(true);
  const result = runFsOperationExclusively(operation);
  await vi.advanceTimersByTimeAsync(1000);
  expect(operation).not.toHaveBeenCalled();
  markWindowClosed('A');
  await vi.advanceTimersByTimeAsync(300);
  expect(await result).toBe('done');
});

it('waits no longer than 6 seconds for a window', async () => {
  const operation = vi.fn(async () => {});
  tryStartWindowClosing('B');
  void runFsOperationExclusively(operation);
  // B is never marked as closed. The checks at 5900 and 6300 ms enclose the limit.
  await vi.advanceTimersByTimeAsync(5900);
  expect(operation).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(400);
  expect(operation).toHaveBeenCalled();
});

it('makes a window wait until all operations have settled', async () => {
  let fail = (_error: Error) => {};
  const failing = runFsOperationExclusively(() => new Promise((_resolve, reject) => (fail = reject)));
  const throwing = runFsOperationExclusively(() => {
    throw new Error('At once');
  });
  await expect(throwing).rejects.toThrow('At once');
  // The operation that threw has ended, but `failing` is still pending and blocks the window
  // alone.
  expect(tryStartWindowClosing('C')).toBe(false);
  const closed = vi.fn();
  void waitThenStartWindowClosing('C').then(closed);
  await vi.advanceTimersByTimeAsync(500);
  expect(closed).not.toHaveBeenCalled();
  fail(new Error('Later'));
  await expect(failing).rejects.toThrow('Later');
  await vi.advanceTimersByTimeAsync(100);
  expect(closed).toHaveBeenCalled();
});

it('times out an operation after 15 seconds, and ignores its late result', async () => {
  let finish = (_value: string) => {};
  // Caught at once, as the rejection comes while the clock advances, before `outcome` is awaited.
  const outcome = runFsOperationExclusively(() => new Promise((resolve) => (finish = resolve))).catch(
    (error: Error) => error.message,
  );
  await vi.advanceTimersByTimeAsync(15_000);
  expect(await outcome).toBe('FS operation aborted after 15 seconds.');
  expect(tryStartWindowClosing('D')).toBe(true);
  markWindowClosed('D');
  finish('too late');
  // Lets the promise callbacks of the late result run before the next operation starts.
  await vi.advanceTimersByTimeAsync(0);
  // A second decrement would let a window close during this one.
  runFsOperationExclusively(() => new Promise(() => {})).catch(() => {});
  expect(tryStartWindowClosing('D')).toBe(false);
});
