import { createHash } from 'node:crypto';
import { closeSync, mkdirSync, openSync, rmSync, statSync } from 'node:fs';
import { connect, createServer, type Server, type Socket } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as delay } from 'node:timers/promises';

/** How long another process may take to say that it has read a message. */
const answerTimeout = 5000;

/** After this time the process that guarded the removal of an abandoned lock must have been killed itself. */
const guardLifetime = 2 * answerTimeout;

/**
 * A folder that one process at a time works in. The lock is a socket on which its holder listens, so that it
 * ends with the process, however that ends, and so that others can hand the holder a message.
 */
export class FolderLock {
  private constructor(private readonly server: Server) {}

  /** The lock, or null when another process holds it: that one has received the message then. */
  static async take(
    folder: string,
    message: unknown = null,
    onMessage: (message: unknown) => void = () => {},
  ): Promise<FolderLock | null> {
    mkdirSync(folder, { recursive: true, mode: 0o700 });
    const address = getSocketAddress(folder);
    for (;;) {
      const server = await listen(address, onMessage);
      if (server) return new FolderLock(server);
      if (await hand(address, message)) return null;
      if (await removeAbandoned(address, message)) return null;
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
function listen(address: string, onMessage: (message: unknown) => void): Promise<Server | null> {
  return new Promise((resolve, reject) => {
    const server = createServer({ allowHalfOpen: true }, (socket) => receive(socket, onMessage));
    server.once('error', (error: NodeJS.ErrnoException) =>
      error.code === 'EADDRINUSE' ? resolve(null) : reject(error),
    );
    // The lock alone keeps no process alive.
    server.listen(address, () => resolve(server.unref()));
  });
}

function receive(socket: Socket, onMessage: (message: unknown) => void): void {
  let text = '';
  socket.setEncoding('utf8');
  socket.on('data', (chunk) => {
    text += chunk;
  });
  socket.on('error', () => socket.destroy());
  socket.on('end', () => {
    socket.end('received');
    try {
      const message: unknown = JSON.parse(text);
      if (message !== null) onMessage(message);
    } catch {
      // Whoever went away in the middle of its message has asked for nothing.
    }
  });
}

/** Gives the holder a message. False when nobody listens any more. */
function hand(address: string, message: unknown): Promise<boolean> {
  return new Promise((resolve, reject) => {
    const socket = connect(address, () => socket.end(JSON.stringify(message)));
    let isReceived = false;
    socket.on('data', () => {
      isReceived = true;
    });
    socket.setTimeout(answerTimeout, () =>
      socket.destroy(new Error('Kelvaro is running already, but does not answer. End it, and start again.')),
    );
    socket.on('error', (error: NodeJS.ErrnoException) =>
      ['ECONNREFUSED', 'ENOENT', 'ECONNRESET', 'EPIPE'].includes(error.code ?? '')
        ? resolve(false)
        : reject(error),
    );
    socket.on('close', () => resolve(isReceived));
  });
}

/**
 * A process that was killed leaves its socket's file, and several may find it at the same moment: one at a time
 * asks once more and removes it, so that none takes away a lock that another has just taken. True when somebody
 * did listen after all.
 */
async function removeAbandoned(address: string, message: unknown): Promise<boolean> {
  const guard = `${address}.guard`;
  try {
    closeSync(openSync(guard, 'wx'));
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== 'EEXIST') throw error;
    const since = statSync(guard, { throwIfNoEntry: false })?.mtimeMs ?? Date.now();
    if (Date.now() - since > guardLifetime) rmSync(guard, { force: true });
    await delay(20);
    return false;
  }
  try {
    if (await hand(address, message)) return true;
    rmSync(address, { force: true });
    return false;
  } finally {
    rmSync(guard, { force: true });
  }
}
