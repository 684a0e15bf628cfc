import { createHash } from 'node:crypto';
import { closeSync, mkdirSync, openSync, rmSync, statSync } from 'node:fs';
import { connect, createServer, type Server, type Socket } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as delay } from 'node:timers/promises';

/** How long another process may take to say that it has read a message. */
const answerTimeout = 5000;

/** How long a holder that is ending may take to do so. */
const longestEnding = 15_000;

const noAnswer = 'Kelvaro is running already, but does not answer. End it, and start again.';

/** After this time the process that guarded the removal of an abandoned lock must have been killed itself. */
const guardLifetime = 2 * answerTimeout;

/** What the holder makes of a message. */
type Answer = 'received' | 'refused';

/**
 * A folder that one process at a time works in. The lock is a socket on which its holder listens, so that it
 * ends with the process, however that ends, and so that others can hand the holder a message.
 */
export class FolderLock {
  private constructor(private readonly server: Server) {}

  /**
   * The lock, or null when another process holds it: that one has received the message then. A holder that is ending
   * refuses messages (`onMessage` gives false), and its end is waited for.
   */
  static async take(
    folder: string,
    message: unknown = null,
    onMessage: (message: unknown) => boolean = () => true,
  ): Promise<FolderLock | null> {
    mkdirSync(folder, { recursive: true, mode: 0o700 });
    const address = getSocketAddress(folder);
    const start = Date.now();
    for (;;) {
      const server = await listen(address, onMessage);
      if (server) return new FolderLock(server);
      const answer = (await hand(address, message)) ?? (await removeAbandoned(address, message));
      if (answer === 'received') return null;
      if (answer === 'refused') await delay(20);
      if (Date.now() - start > longestEnding) throw new Error(noAnswer);
    }
  }

  release(): void {
    this.server.close();
  }
}

/** Beside the folder's files; where that makes too long a name for a socket, in the temporary folder. */
function getSocketAddress(folder: string): string {
  const name = createHash('sha256').update(folder).digest('hex').slice(0, 24);
  if (process.platform === 'win32') return `\\\\.\\pipe\\kelvaro-${name}`;
  const beside = join(folder, 'lock');
  return Buffer.byteLength(beside) < 100 ? beside : join(tmpdir(), `kelvaro-${name}`);
}

/** The listening server, or null when the address is taken. */
function listen(address: string, onMessage: (message: unknown) => boolean): Promise<Server | null> {
  return new Promise((resolve, reject) => {
    const server = createServer({ allowHalfOpen: true }, (socket) => receive(socket, onMessage));
    server.once('error', (error: NodeJS.ErrnoException) =>
      error.code === 'EADDRINUSE' ? resolve(null) : reject(error),
    );
    // The lock alone keeps no process alive.
    server.listen(address, () => resolve(server.unref()));
  });
}

function receive(socket: Socket, onMessage: (message: unknown) => boolean): void {
  let text = '';
  socket.setEncoding('utf8');
  socket.on('data', (chunk) => {
    text += chunk;
  });
  socket.on('error', () => socket.destroy());
  socket.on('end', () => {
    let message: unknown = null;
    try {
      message = JSON.parse(text);
    } catch {
      // Whoever went away in the middle of its message has asked for nothing.
    }
    const answer: Answer = message === null || onMessage(message) ? 'received' : 'refused';
    socket.end(answer);
  });
}

/** Gives the holder a message. Null when nobody listens any more. */
function hand(address: string, message: unknown): Promise<Answer | null> {
  return new Promise((resolve, reject) => {
    const socket = connect(address, () => socket.end(JSON.stringify(message)));
    let answer = '';
    socket.on('data', (chunk) => {
      answer += chunk;
    });
    socket.setTimeout(answerTimeout, () => socket.destroy(new Error(noAnswer)));
    socket.on('error', (error: NodeJS.ErrnoException) =>
      ['ECONNREFUSED', 'ENOENT', 'ECONNRESET', 'EPIPE'].includes(error.code ?? '')
        ? resolve(null)
        : reject(error),
    );
    socket.on('close', () => resolve(answer ? (answer as Answer) : null));
  });
}

/**
 * A process that was killed leaves its socket's file, and several may find it at the same moment: one at a time
 * asks once more and removes it, so that none takes away a lock that another has just taken. Gives the answer when
 * somebody did listen after all.
 */
async function removeAbandoned(address: string, message: unknown): Promise<Answer | null> {
  const guard = `${address}.guard`;
  try {
    closeSync(openSync(guard, 'wx'));
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== 'EEXIST') throw error;
    const since = statSync(guard, { throwIfNoEntry: false })?.mtimeMs ?? Date.now();
    if (Date.now() - since > guardLifetime) rmSync(guard, { force: true });
    await delay(20);
    return null;
  }
  try {
    const answer = await hand(address, message);
    if (answer === null) rmSync(address, { force: true });
    return answer;
  } finally {
    rmSync(guard, { force: true });
  }
}
