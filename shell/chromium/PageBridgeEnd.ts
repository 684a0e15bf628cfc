import type { WebSocket } from 'ws';
import type { Bridge, ChannelEvent, WindowOpenRequest } from '../api';
import { getShare } from '../system/getShare';
import type { PageCall, PageChannels } from './PageChannels';
import type { PageAccess } from './PageServer';
import type { PageMessage, ShellMessage } from './page/bridge';
import { decode, decodeWithAttachments, encode } from './wire';

/** The main process's end of one page's bridge. It only handles what the page was granted. */
export class PageBridgeEnd implements PageAccess {
  private socket: WebSocket | null = null;
  /** Events queued for a page that has started, but has not opened its socket yet. */
  private unsent: string[] = [];
  readonly openShares = new Set<string>();

  constructor(
    readonly origin: string,
    private readonly granted: Bridge,
    private readonly channels: PageChannels,
    private readonly event: ChannelEvent,
    private readonly mayOpenWindow: (request: WindowOpenRequest) => boolean,
    private readonly reportError: (message: string, error: unknown) => void,
  ) {}

  /** A synchronous call, or one that carries large files. */
  async answerCall(body: Uint8Array): Promise<string> {
    try {
      const call = decodeWithAttachments(body) as PageCall;
      if (call.service === 'shell') return encode({ result: this.answerBridge(call) });
      return encode({ result: await this.answer(call) });
    } catch (error) {
      return encode({ error: toError(error) });
    }
  }

  /** What the bridge itself asks for, whatever the page was granted. */
  private answerBridge({ name, args: [argument] }: PageCall): boolean {
    if (name === 'mayOpenWindow') return this.mayOpenWindow(argument as WindowOpenRequest);
    const share = getShare(process.platform, String(argument));
    if (share !== null) this.openShares.add(share);
    return true;
  }

  /** The precomputed results that the page starts with, by serialized call. */
  getConstants(): Record<string, string> {
    const answers = (this.granted.constants ?? []).map((question) => {
      const call: PageCall = { ...question, args: [] };
      return [encode(call), encode({ result: this.answer(call) })];
    });
    return Object.fromEntries(answers);
  }

  connect(socket: WebSocket): void {
    this.socket?.terminate();
    this.socket = socket;
    for (const text of this.unsent.splice(0)) socket.send(text);
    socket.on('message', (data) =>
      this.receive(data.toString(), socket).catch((error) =>
        this.reportError('A message of a page could not be answered:', error),
      ),
    );
    socket.on('error', () => socket.terminate());
    socket.on('close', () => {
      if (this.socket === socket) this.socket = null;
    });
  }

  send(channel: string, args: unknown[]): void {
    if (this.isGranted(channel)) this.post({ event: channel, args });
  }

  /** Another document starts in the window: what was meant for the former one is dropped. */
  restart(): void {
    this.unsent = [];
  }

  /** The page goes away. Its last calls get no answer, as it would otherwise report that the application has ended. */
  close(): void {
    this.socket?.removeAllListeners('message').close();
  }

  private isGranted(channel: string): boolean {
    return this.granted.channels.includes(channel);
  }

  private answer(call: PageCall): unknown {
    const isGranted =
      call.service === undefined
        ? this.isGranted(call.channel ?? '')
        : this.granted.services?.includes(call.service);
    if (!isGranted) throw new Error(`This page may not use "${call.service ?? call.channel}".`);
    return this.channels.answer(this.event, call);
  }

  private async receive(text: string, socket: WebSocket): Promise<void> {
    const { id, ...call } = decode(text) as PageMessage;
    if (id === undefined) {
      const { channel = '', args } = call;
      if (!this.isGranted(channel)) return;
      return this.channels
        .receive(this.event, channel, args)
        .catch((error) => this.reportError(`Failure while handling "${channel}":`, error));
    }
    const answer = async (): Promise<ShellMessage> => {
      try {
        return { id, result: await this.answer(call) };
      } catch (error) {
        return { id, error: toError(error) };
      }
    };
    const message = await answer();
    if (socket.readyState === socket.OPEN) socket.send(encode(message));
  }

  private post(message: ShellMessage): void {
    const text = encode(message);
    if (this.socket) this.socket.send(text);
    else this.unsent.push(text);
  }
}

const toError = (error: unknown): Error => (error instanceof Error ? error : new Error(String(error)));
