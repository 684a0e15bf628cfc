/*
 * Runs the updater against a local HTTP server that offers a manifest and an installer, with a
 * `RecordingShell` in place of the desktop. `beforeEach` sets up a valid release 0.10.0, which
 * `makeUpdater` offers to a program at 0.9.9 unless told otherwise. Tests replace the shared
 * `manifest` or `installerAnswer` before a check or an install. They read the outcome from the
 * broadcast states, the recorded calls of the shell and the files left in the temporary folder.
 */
import { createHash, generateKeyPairSync, sign } from 'node:crypto';
import { mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync } from 'node:fs';
import { createServer, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { Log } from '../log';
import { createTestProcess, RecordingShell } from '../testing/RecordingShell';
import { type ReleaseState, ReleaseUpdater } from './ReleaseUpdater';

const maker = generateKeyPairSync('ed25519');
const publicKey = maker.publicKey.export({ format: 'der', type: 'spki' }).toString('base64');
const installer = Buffer.from('the installer'.repeat(1000));
const digestOf = (content: Buffer) => createHash('sha256').update(content).digest('hex');

function manifestOf(
  version: string,
  file: string,
  { signer = maker.privateKey, sha256 = digestOf(installer) } = {},
) {
  // The signature covers the compact JSON of `release` alone, so fields beside it, such as the
  // padding used below, don't affect it.
  const release = { version, files: { [file]: sha256 } };
  return { release, signature: sign(null, Buffer.from(JSON.stringify(release)), signer).toString('base64') };
}
/**
 * Compared as text, 0.10.0 would come before 0.9.9, so this pair also shows that the parts are
 * compared as numbers.
 */
const newer = manifestOf('0.10.0', 'Kelvaro-0.10.0-mac-arm64.dmg');

let shell: RecordingShell;
let log: Log;
let server: Server;
let manifest: unknown;
let installerAnswer: { length: number; content: Buffer };
let states: ReleaseState[];

beforeEach(async () => {
  ({ shell, log } = createTestProcess(new RecordingShell('darwin', mkdtempSync(join(tmpdir(), 'release-')))));
  // The updater makes its own folder inside this one with `mkdtemp`, which creates no parents.
  mkdirSync(shell.app.getPath('temp'));
  [manifest, installerAnswer] = [newer, { length: installer.length, content: installer }];
  states = [];
  server = createServer((request, response) => {
    // The indented text differs from the compact one that was signed. The signature still fits,
    // because the updater parses the manifest and serializes `release` again.
    if (request.url === '/downloads/latest.json') return response.end(JSON.stringify(manifest, null, 2));
    // Some answers declare a wrong length on purpose, which Node.js must send instead of throwing
    // an error.
    response.strictContentLength = false;
    // Closing the connection ends an answer that is shorter than declared; otherwise the client
    // would go on waiting for the rest.
    response.writeHead(200, { 'Content-Length': installerAnswer.length, Connection: 'close' });
    response.end(installerAnswer.content);
  });
  // Port 0 lets the system choose a free one. `makeUpdater` reads it from the server's address,
  // which exists only once the server listens.
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
});
afterEach(() => {
  vi.useRealTimers();
  server.close();
  server.closeAllConnections();
  rmSync(shell.folder, { recursive: true });
});

const makeUpdater = ({ platform = 'darwin', version = '0.9.9' } = {}) =>
  new ReleaseUpdater(
    shell,
    { baseUrl: `http://127.0.0.1:${(server.address() as AddressInfo).port}/downloads/`, publicKey },
    { version, platform, arch: 'arm64' },
    log,
    (state) => states.push(state),
  );
const temporaryFiles = () => readdirSync(shell.app.getPath('temp'));

test('a signed newer release is offered, downloaded, verified and opened', async () => {
  const updater = makeUpdater();
  await updater.check();
  expect(states).toEqual([{ version: '0.10.0', busy: false, percent: 0 }]);

  await updater.install(shell.windows.create());
  const [question, opened] = shell.calls;
  expect(question).toBe('message box Update Kelvaro to 0.10.0?');
  // The file has to outlive a successful install, because the system has only just been asked to
  // open it.
  expect(readFileSync(opened!.replace('openPath ', ''))).toEqual(installer);
  expect(states).toContainEqual({ version: '0.10.0', busy: true, percent: 100 });
  expect(states.at(-1)).toMatchObject({ busy: false });
});

const stranger = generateKeyPairSync('ed25519').privateKey;
const edited = structuredClone(newer);
// The signature in the copy is still the one made for the old digest.
edited.release.files['Kelvaro-0.10.0-mac-arm64.dmg'] = digestOf(Buffer.from('another installer'));

test.each([
  ['a digest changed after signing', edited],
  ['the key of somebody else', manifestOf('0.10.0', 'Kelvaro-0.10.0-mac-arm64.dmg', { signer: stranger })],
  ['no signature', { release: newer.release }],
  ['no installer for this computer', manifestOf('0.10.0', 'Kelvaro-0.10.0-mac-x64.dmg')],
  ['a manifest that is too long', { ...newer, padding: 'x'.repeat(20_000) }],
])('%s: nothing is offered, and what was known stays', async (_, offered) => {
  // Only the clock is faked, which moves the updater past its throttle, while the timers that
  // requests depend on stay real.
  vi.useFakeTimers({ toFake: ['Date'] });
  const updater = makeUpdater();
  manifest = offered;
  await updater.check();
  expect(states).toEqual([]);

  manifest = newer;
  // Exactly 60 seconds are enough, since the updater holds back only checks that come earlier than
  // that.
  vi.advanceTimersByTime(60_000);
  await updater.check();
  manifest = offered;
  vi.advanceTimersByTime(60_000);
  await updater.check();
  // Throttled: only repeats the known result.
  vi.advanceTimersByTime(30_000);
  await updater.check();
  // The second check finds the release, the third fails without a broadcast, and the fourth, 30
  // seconds later, repeats the state: two entries in all.
  expect(states.map(({ version }) => version)).toEqual(['0.10.0', '0.10.0']);
});

test.each([
  ['the same version', { version: '0.10.0' }],
  ['a later version', { version: '1.0.0' }],
  ['a version of another form', { version: '0.9.9-beta' }],
  ['a system without installers', { platform: 'linux' }],
])('%s gets no update', async (_, program) => {
  const updater = makeUpdater(program);
  await updater.check();
  // Unlike a failed check, a valid manifest without a suitable release is broadcast, with no
  // version.
  expect(states).toEqual([{ version: undefined, busy: false, percent: 0 }]);
  await updater.install(shell.windows.create());
  expect(shell.calls).toEqual([]);
});

// The body has 13,000 bytes, declared as 12,999 and 13,001 in the first two cases. The third has
// the right size, so only its digest gives it away. The empty file is turned down for its size of
// 0 before anything is written.
test.each([
  ['more bytes than declared', { length: installer.length - 1, content: installer }],
  ['fewer bytes than declared', { length: installer.length + 1, content: installer }],
  ['other bytes', { length: installer.length, content: Buffer.alloc(installer.length) }],
  ['an empty file', { length: 0, content: Buffer.alloc(0) }],
])('an installer with %s is never opened, and nothing of it stays', async (_, answer) => {
  const updater = makeUpdater();
  await updater.check();
  installerAnswer = answer;
  await updater.install(shell.windows.create());
  expect(temporaryFiles()).toEqual([]);
  expect(shell.calls).toEqual([
    'message box Update Kelvaro to 0.10.0?',
    'message box The installer could not be downloaded, verified or opened. Please retry.',
  ]);
  expect(states.at(-1)).toMatchObject({ version: '0.10.0', busy: false });
});

test('nothing is downloaded when the user says no', async () => {
  // The index of the "Cancel" button.
  shell.answers.messageBox = 1;
  const updater = makeUpdater();
  await updater.check();
  await updater.install(shell.windows.create());
  expect(temporaryFiles()).toEqual([]);
  expect(states.at(-1)).toMatchObject({ busy: false });
});
