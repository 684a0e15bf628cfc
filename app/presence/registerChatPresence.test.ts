/*
 * Checks the chat presence from a page's message to the socket, with a local server in the role of
 * the Discord application. The client finds that server through an environment variable that
 * points to a fresh folder for each test. So the variable, and the switch where it matters, must
 * be set before registering.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { createServer, type Socket } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { ProductConfig } from '../ProductConfig';
import { createTestProcess } from '../testing/RecordingShell';
import { registerChatPresence } from './registerChatPresence';

let folder: string;

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'discord-'));
  vi.stubEnv('XDG_RUNTIME_DIR', folder);
});
afterEach(() => {
  vi.unstubAllEnvs();
  // The switch belongs to the whole process and would stay on for the next test.
  ProductConfig.discordRichPresenceEnabled = false;
  rmSync(folder, { recursive: true });
});

const activity = { details: 'Working on:', state: 'Racer', startTimestamp: 1 };

test('nothing is installed while the switch is off', async () => {
  const main = createTestProcess();
  registerChatPresence(main);
  const sent = main.shell.sendFromPage(main.shell.windows.create(), 'update-discord-rich-presence', activity);
  await expect(sent).rejects.toThrow('Nobody handles');
});

test('the activity reaches the Discord application once that has a user', async () => {
  const messages: Record<string, unknown>[] = [];
  let discord: Socket | undefined;
  const server = createServer((socket) => {
    discord = socket;
    // The first eight bytes are the opcode and the length; the JSON follows them.
    socket.on('data', (data) => messages.push(JSON.parse(data.toString('utf8', 8))));
  });
  await new Promise<void>((resolve) => server.listen(join(folder, 'discord-ipc-0'), resolve));

  ProductConfig.discordRichPresenceEnabled = true;
  const main = createTestProcess();
  const { stop } = registerChatPresence(main);
  const page = main.shell.windows.create();
  const send = () => main.shell.sendFromPage(page, 'update-discord-rich-presence', activity);
  await expect.poll(() => messages).toEqual([{ v: 1, client_id: '' }]);

  // No user is known yet, so this activity is dropped rather than queued.
  await send();
  const ready = Buffer.from(
    `\x01\0\0\0\0\0\0\0${JSON.stringify({ evt: 'READY', data: { user: { id: '1' } } })}`,
  );
  // The length counts only the JSON, without the eight bytes before it. It is filled in here
  // because the template above leaves it at zero.
  ready.writeInt32LE(ready.length - 8, 4);
  // Messages may arrive in pieces.
  discord?.write(ready.subarray(0, 5));
  // The cut after five bytes lies inside the length field, so the client has to keep the first
  // piece until this one arrives.
  discord?.write(ready.subarray(5));
  // Nothing tells when the client has read the message, so the activity is sent until one gets
  // through. It follows the handshake, as message 1.
  await expect.poll(() => send().then(() => messages.length)).toBeGreaterThan(1);
  expect(messages[1]).toMatchObject({
    cmd: 'SET_ACTIVITY',
    args: { activity: { details: 'Working on:', state: 'Racer', timestamps: { start: 1 } } },
  });
  await stop?.();
  server.close();
});

test('without the Discord application nothing happens', async () => {
  ProductConfig.discordRichPresenceEnabled = true;
  const main = createTestProcess();
  registerChatPresence(main);
  // The folder holds no socket, so connecting fails. The test passes if the page's message is
  // still answered without an error.
  await main.shell.sendFromPage(main.shell.windows.create(), 'update-discord-rich-presence', activity);
});
