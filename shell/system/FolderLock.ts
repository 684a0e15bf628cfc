import { createHash } from 'node:crypto';
import { closeSync, lstatSync, mkdirSync, openSync, rmSync, statSync } from 'node:fs';
import { connect, createServer, type Server, type Socket } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as delay } from 'node:timers/promises';

/** How long another process may take to acknowledge a message. */
const answerTimeout = 5000;

/** How long a holder may take to exit. */
const longestEnding = 15_000;

const noAnswer = 'Kelvaro is running already, but does not answer. End it, and start again.';

/** After this time the process that guarded the removal of an abandoned lock must have been killed itself. */
const guardLifetime = 2 * answerTimeout;

/** The holder's reply to a message: it may take any time to find the answer. */
export interface Answered {
  /** Undefined if the holder has ended before it answered. */
  answer: unknown;
}

/** Returns the answer to a message, or a promise of it; null refuses the message. */
type MessageHandler = (message: unknown) => unknown;

/**
 * A lock on a folder, held by one process at a time. It is a socket on which the holder listens, so that it is released
 * however the process exits, and so that others can send the holder a message.
 */
export class FolderLock {
  private constructor(
    private readonly server: Server,
    private readonly address: SocketAddress,
  ) {}

  /**
   * The lock, or when another process holds it, what that one has answered to the message. A holder that is exiting
   * refuses messages, and is waited for.
   */
  static async take(
    folder: string,
    message: unknown = null,
    onMessage: MessageHandler = () => true,
  ): Promise<FolderLock | Answered> {
    mkdirSync(folder, { recursive: true, mode: 0o700 });
    const address = openSocketAddress(folder);
    const { path } = address;
    let lock: FolderLock | null = null;
    try {
      const start = Date.now();
      for (;;) {
        const server = await listen(path, onMessage);
        if (server) {
          lock = new FolderLock(server, address);
          return lock;
        }
        const reply = (await hand(path, message)) ?? (await removeAbandoned(path, message));
        if (reply && reply !== 'refused') return reply;
        await delay(20);
        if (Date.now() - start > longestEnding) throw new Error(noAnswer);
      }
    } finally {
      if (!lock) address.close();
    }
  }

  release(): void {
    // This removes the socket's file.
    this.server.close();
    this.address.close();
  }
}

interface SocketAddress {
  path: string;
  /** To call when the path isn't used any more. */
  close(): void;
}

/** The socket is in the folder itself, where no other user can put one. A longer path than this can't be a socket's. */
const longestPath = 100;

function openSocketAddress(folder: string): SocketAddress {
  const name = createHash('sha256').update(folder).digest('hex').slice(0, 24);
  const close = (): void => {};
  if (process.platform === 'win32') return { path: `\\\\.\\pipe\\kelvaro-${name}`, close };
  const beside = join(folder, 'lock');
  if (Buffer.byteLength(beside) < longestPath) return { path: beside, close };
  if (process.platform !== 'linux') return { path: join(makePrivateFolder(), name), close };
  const opened = openSync(folder, 'r');
  return { path: `/proc/self/fd/${opened}/lock`, close: () => closeSync(opened) };
}

/**
 * A folder with a short path that all processes of this user know. Others may take its place where temporary files are
 * shared: then nothing of theirs is used.
 */
function makePrivateFolder(): string {
  const uid = process.getuid?.();
  const folder = join(tmpdir(), `kelvaro-${uid}`);
  mkdirSync(folder, { recursive: true, mode: 0o700 });
  const stats = lstatSync(folder);
  if (!stats.isDirectory() || stats.uid !== uid || stats.mode & 0o077)
    throw new Error(`${folder} is not a private folder of this user. Remove it, and start again.`);
  return folder;
}

/** The listening server, or null when the address is taken. */
function listen(address: string, onMessage: MessageHandler): Promise<Server | null> {
  return new Promise((resolve, reject) => {
    const server = createServer((socket) => receive(socket, onMessage));
    server.once('error', (error: NodeJS.ErrnoException) =>
      error.code === 'EADDRINUSE' ? resolve(null) : reject(error),
    );
    // The lock alone keeps no process alive.
    server.listen(address, () => resolve(server.unref()));
  });
}

/** Undefined when the sender has ended in the middle of it, or is another program. */
function parse(line = ''): unknown {
  try {
    return JSON.parse(line);
  } catch {
    return undefined;
  }
}

/** Messages and replies are lines: the pipes of Windows can't be closed in one direction only. */
function receive(socket: Socket, onMessage: MessageHandler): void {
  let text = '';
  socket.setEncoding('utf8');
  socket.on('error', () => socket.destroy());
  socket.on('data', async (chunk) => {
    text += chunk;
    if (!text.endsWith('\n')) return;
    const message = parse(text);
    if (message === undefined) return void socket.destroy();
    const answer = onMessage(message);
    if (answer === null) return void socket.end('refused\n');
    socket.write('received\n');
    socket.end(JSON.stringify(await answer));
  });
}

/** Sends a message to the holder. Null if nobody listens any more. */
function hand(address: string, message: unknown): Promise<Answered | 'refused' | null> {
  return new Promise((resolve, reject) => {
    const socket = connect(address, () => socket.write(`${JSON.stringify(message)}\n`));
    let text = '';
    socket.setEncoding('utf8');
    socket.on('data', (chunk) => {
      text += chunk;
      socket.setTimeout(0);
    });
    socket.setTimeout(answerTimeout, () => socket.destroy(new Error(noAnswer)));
    socket.on('error', (error: NodeJS.ErrnoException) => {
      if (!text && !['ECONNREFUSED', 'ENOENT', 'ECONNRESET', 'EPIPE'].includes(error.code ?? ''))
        reject(error);
    });
    socket.on('close', () => {
      const [reply, answer] = text.split('\n');
      if (reply === 'received') resolve({ answer: parse(answer) });
      else resolve(reply === 'refused' ? reply : null);
    });
  });
}

/**
 * A process that was killed leaves its socket's file, and several may find it at the same moment: one at a time probes
 * it once more and removes it, so that none takes away a lock that another has just taken. Returns the reply when
 * somebody did listen after all.
 */
async function removeAbandoned(address: string, message: unknown): ReturnType<typeof hand> {
  // The pipes of Windows end with their process.
  if (process.platform === 'win32') return null;
  const guard = `${address}.guard`;
  try {
    closeSync(openSync(guard, 'wx'));
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== 'EEXIST') throw error;
    const since = statSync(guard, { throwIfNoEntry: false })?.mtimeMs ?? Date.now();
    if (Date.now() - since > guardLifetime) rmSync(guard, { force: true });
    return null;
  }
  try {
    const reply = await hand(address, message);
    if (reply === null) rmSync(address, { force: true });
    return reply;
  } finally {
    rmSync(guard, { force: true });
  }
}
