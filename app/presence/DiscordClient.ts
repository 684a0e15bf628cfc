import { connect, type Socket } from 'node:net';
import { join } from 'node:path';
import type { ChatPresence } from '../channels';

const handshake = 0;
const frame = 1;

/** The socket on which the Discord application of this computer listens. */
function getDiscordSocketPath(): string {
  if (process.platform === 'win32') return '\\\\?\\pipe\\discord-ipc-0';
  const { XDG_RUNTIME_DIR, TMPDIR } = process.env;
  return join(XDG_RUNTIME_DIR || TMPDIR || '/tmp', 'discord-ipc-0');
}

/**
 * Shows an activity in the user's Discord profile, through the Discord application of this computer. When that isn't
 * running, nothing happens.
 */
export class DiscordClient {
  private readonly socket: Socket;
  private hasUser = false;
  private received = Buffer.alloc(0);

  constructor(applicationId: string, socketPath = getDiscordSocketPath()) {
    this.socket = connect(socketPath, () => this.write(handshake, { v: 1, client_id: applicationId }));
    this.socket.on('error', () => {});
    this.socket.on('close', () => {
      this.hasUser = false;
    });
    this.socket.on('data', (data) => this.read(data));
  }

  setActivity({ details, state, startTimestamp, largeImageKey, largeImageText }: ChatPresence): void {
    if (!this.hasUser) return;
    this.write(frame, {
      cmd: 'SET_ACTIVITY',
      nonce: crypto.randomUUID(),
      args: {
        pid: process.pid,
        activity: {
          details,
          state,
          timestamps: { start: startTimestamp },
          assets: { large_image: largeImageKey, large_text: largeImageText },
        },
      },
    });
  }

  close(): void {
    this.socket.destroy();
  }

  /** Each message is an opcode and a length, four bytes each, followed by JSON. */
  private write(kind: number, message: object): void {
    const text = Buffer.from(JSON.stringify(message));
    const head = Buffer.alloc(8);
    head.writeInt32LE(kind, 0);
    head.writeInt32LE(text.length, 4);
    this.socket.write(Buffer.concat([head, text]));
  }

  private read(data: Buffer): void {
    this.received = Buffer.concat([this.received, data]);
    while (this.received.length >= 8) {
      const end = 8 + this.received.readInt32LE(4);
      if (this.received.length < end) return;
      const text = this.received.toString('utf8', 8, end);
      this.received = this.received.subarray(end);
      // The one message that matters: it comes when a user is logged in.
      if (text.includes('"READY"')) this.hasUser = true;
    }
  }
}
