import type { GamePage } from '../engine';
import type { DebuggerConnection } from '../options';
import { AbstractDebuggerClient } from './AbstractDebuggerClient';

/** The most messages that are queued until the connection opens. */
const mostWaiting = 500;

/** Connects to the editor through its server, from a window or from another device. */
export class WebSocketDebuggerClient extends AbstractDebuggerClient {
  private socket: WebSocket | null = null;
  private readonly waiting: string[] = [];

  constructor(page: GamePage, { address, port, token }: DebuggerConnection & { kind: 'webSocket' }) {
    super(page);
    const scheme = location.protocol === 'https:' ? 'wss' : 'ws';
    // On the editor's own computer, a change of network would cut the connection, without an event at either end.
    const host = location.hostname.endsWith('.localhost') ? '127.0.0.1' : address;
    try {
      const socket = new WebSocket(`${scheme}://${host}:${port}/?token=${encodeURIComponent(token)}`);
      this.socket = socket;
      socket.onopen = () => {
        for (const text of this.waiting.splice(0)) socket.send(text);
      };
      socket.onmessage = ({ data }) => this.receive(JSON.parse(String(data)));
      // The editor was closed, or never had a server: the game keeps running.
      socket.onclose = () => {
        this.socket = null;
        this.waiting.length = 0;
      };
      // The editor takes the end of the connection for the end of the preview.
      window.addEventListener('pagehide', () => socket.close());
    } catch {
      this.socket = null;
    }
  }

  protected sendText(text: string): void {
    if (this.socket?.readyState === WebSocket.OPEN) this.socket.send(text);
    else if (this.socket && this.waiting.length < mostWaiting) this.waiting.push(text);
  }
}
