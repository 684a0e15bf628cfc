/*
 * Checks the folder lock with real sockets in new temporary folders. Most rivals are further calls
 * in this same process, which meet at the socket just as separate processes would; a child process
 * is used where the holder has to be killed. The helper below reduces a holder's answer to null,
 * so tests that need the answer itself call FolderLock.take directly.
 */
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdtempSync, readdirSync, readlinkSync, rmSync, statSync, symlinkSync } from 'node:fs';
import { connect, Socket } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as delay } from 'node:timers/promises';
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { FolderLock } from './FolderLock';

/** The lock, or null when another process holds it. */
async function take(...args: Parameters<typeof FolderLock.take>): Promise<FolderLock | null> {
  const taken = await FolderLock.take(...args);
  return taken instanceof FolderLock ? taken : null;
}

const makeFolder = (): string => mkdtempSync(join(tmpdir(), 'kelvaro-lock-'));

test('one process holds the lock, and receives the messages of the others', async () => {
  const folder = makeFolder();
  const messages: unknown[] = [];
  // push returns the new length, so the handler answers true; null would refuse the message and
  // keep the sender waiting.
  const first = await take(folder, { args: 1 }, (message) => messages.push(message) > 0);
  expect(await take(folder, { args: 2 })).toBeNull();
  expect(await take(folder, { args: 3 })).toBeNull();
  expect(messages).toEqual([{ args: 2 }, { args: 3 }]);

  first!.release();
  const next = await take(folder);
  expect(next).not.toBeNull();
  next!.release();
});

test('the holder answers when it is ready, also over pipes that can only be closed in both directions', async () => {
  // Ending a socket here closes both directions once its text is written. A sender that ended its
  // side after the message would therefore never get the reply.
  vi.spyOn(Socket.prototype, 'end').mockImplementation(function (this: Socket, ...args: unknown[]) {
    if (typeof args[0] === 'string') this.write(args[0], () => this.destroy());
    else this.destroy();
    return this;
  });
  const folder = makeFolder();
  let answer = (_: unknown): void => {};
  const lock = await take(folder, null, () => new Promise((resolve) => (answer = resolve)));
  const asked = FolderLock.take(folder, 'run');
  // The message has to arrive first: until the handler runs, answer is still the empty function,
  // and calling it would leave the promise open.
  await delay(100);
  answer({ exitCode: 3 });
  expect(await asked).toEqual({ answer: { exitCode: 3 } });
  lock!.release();
  vi.restoreAllMocks();
});

test('the holder survives what is no message', async () => {
  const folder = makeFolder();
  const onMessage = vi.fn();
  const lock = await take(folder, null, onMessage);
  // The text isn't JSON, so the holder drops the connection without calling its handler; waiting
  // for the close makes sure that it has read the text.
  await once(connect(join(folder, 'lock')).end('nonsense\n'), 'close');
  expect(onMessage).not.toHaveBeenCalled();
  lock!.release();
});

test('a process that starts while the holder is exiting waits for the lock, so that its message is not lost', async () => {
  const folder = makeFolder();
  const refuse = vi.fn(() => null);
  const first = await take(folder, null, refuse);
  // Not awaited yet, because it keeps trying until the release below.
  const next = take(folder, { args: 2 });
  // Proves that the message was refused at least once before the lock becomes free.
  await expect.poll(() => refuse).toHaveBeenCalledWith({ args: 2 });
  first!.release();
  expect(await next).not.toBeNull();
  (await next)!.release();
});

test('a killed process leaves a lock that exactly one of many takes over', async () => {
  const folder = makeFolder();
  // SIGKILL leaves the child no chance to remove its socket's file, which a server closed in this
  // process would do.
  const holder = spawn(process.execPath, [
    '-e',
    `require('net').createServer().listen(${JSON.stringify(join(folder, 'lock'))}, () => console.log('ready'))`,
  ]);
  await once(holder.stdout, 'data');
  holder.kill('SIGKILL');
  await once(holder, 'exit');

  // The winner listens and answers the other seven with its default handler, so they end as null.
  const locks = await Promise.all(Array.from({ length: 8 }, () => take(folder)));
  const taken = locks.filter((lock) => lock !== null);
  expect(taken).toHaveLength(1);
  taken[0]!.release();
});

describe.runIf(process.getuid)('where the path is too long for a socket', () => {
  const temporary = makeFolder();
  // The hundred letters alone reach the limit for a socket's path, which forces the other ways of
  // addressing it.
  const folder = join(temporary, 'a'.repeat(100));
  // tmpdir() reads TMPDIR, so the private folder is made where the tests can inspect and replace
  // it.
  beforeEach(() => void vi.stubEnv('TMPDIR', temporary));
  afterEach(() => {
    vi.unstubAllEnvs();
    vi.restoreAllMocks();
  });

  test.runIf(process.platform === 'linux')('the lock is in the folder itself', async () => {
    const isFolderOpen = () =>
      readdirSync('/proc/self/fd').some((number) => {
        try {
          return readlinkSync(`/proc/self/fd/${number}`) === folder;
        } catch {
          // Closed meanwhile.
          return false;
        }
      });
    const messages: unknown[] = [];
    const lock = await take(folder, null, (message) => messages.push(message) > 0);
    expect(await take(folder, 'hello')).toBeNull();
    expect(messages).toEqual(['hello']);
    expect(readdirSync(folder)).toEqual(['lock']);
    // The socket's path leads through this descriptor, so it must stay open as long as the lock is
    // held.
    expect(isFolderOpen()).toBe(true);
    lock!.release();
    expect(readdirSync(folder)).toEqual([]);
    // Just the long folder is there: Linux needs no private folder beside it.
    expect(readdirSync(temporary)).toHaveLength(1);
    await expect.poll(isFolderOpen).toBe(false);
  });

  test('another system has it in a folder that no other user can have prepared', async () => {
    // Lets Linux take the path of the other systems too.
    vi.spyOn(process, 'platform', 'get').mockReturnValue('darwin');
    const lock = await take(folder);
    expect(await take(folder)).toBeNull();
    lock!.release();

    const place = join(temporary, `kelvaro-${process.getuid!()}`);
    expect(statSync(place).mode & 0o777).toBe(0o700);
    rmSync(place, { recursive: true });
    // The link leads to a proper folder of the same user, but lstat looks at the link itself, so
    // it is rejected.
    symlinkSync(makeFolder(), place);
    await expect(take(folder)).rejects.toThrow('not a private folder');
  });
});
