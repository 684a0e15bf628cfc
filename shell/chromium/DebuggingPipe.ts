import type { Readable, Writable } from 'node:stream';
import type { Commands, Events } from './protocol';

interface Answer {
  id?: number;
  method?: string;
  params?: object;
  sessionId?: string;
  result?: object;
  error?: { message: string };
}

/** The connection is closed. */
export class GoneError extends Error {}

/** A protocol client for the browser, or (with a session) for one of its pages. */
export interface Conversation {
  send<Name extends keyof Commands>(command: Name, parameters: Commands[Name][0]): Promise<Commands[Name][1]>;
  on<Name extends keyof Events>(event: Name, listener: (parameters: Events[Name]) => void): void;
}

interface Request {
  command: string;
  sessionId?: string;
  resolve(result: never): void;
  reject(error: Error): void;
}

/** Talks to a browser over the two pipes that it was started with: null-terminated JSON messages. */
export class DebuggingPipe {
  private nextId = 1;
  private readonly waiting = new Map<number, Request>();
  private readonly listeners = new Map<string, ((parameters: never) => void)[]>();
  private isClosed = false;

  constructor(
    private readonly toBrowser: Writable,
    fromBrowser: Readable,
  ) {
    let begun: Buffer[] = [];
    fromBrowser.on('data', (chunk: Buffer) => {
      let start = 0;
      for (let end = chunk.indexOf(0); end >= 0; end = chunk.indexOf(0, start)) {
        this.receive(Buffer.concat([...begun, chunk.subarray(start, end)]).toString());
        begun = [];
        start = end + 1;
      }
      if (start < chunk.length) begun.push(chunk.subarray(start));
    });
    fromBrowser.on('close', () => this.close());
    // The browser may close the pipe during a write: `close` rejects the pending commands.
    toBrowser.on('error', () => this.close());
    fromBrowser.on('error', () => this.close());
  }

  readonly browser = this.openConversation();

  openConversation(sessionId?: string): Conversation {
    return {
      send: (command, parameters) =>
        new Promise((resolve, reject) => {
          if (this.isClosed) return reject(new GoneError(`The browser is gone: ${command} wasn't sent.`));
          const id = this.nextId++;
          this.waiting.set(id, { command, sessionId, resolve, reject });
          this.toBrowser.write(`${JSON.stringify({ id, method: command, params: parameters, sessionId })}\0`);
        }),
      on: (event, listener) => {
        const key = `${sessionId ?? ''} ${event}`;
        this.listeners.set(key, [...(this.listeners.get(key) ?? []), listener]);
      },
    };
  }

  /** The page is gone: nothing more will come from it. */
  endConversation(sessionId: string): void {
    this.giveUp((request) => request.sessionId === sessionId, 'The page is gone');
    for (const key of this.listeners.keys()) if (key.startsWith(`${sessionId} `)) this.listeners.delete(key);
  }

  private receive(text: string): void {
    const { id, method, params, sessionId, result, error } = JSON.parse(text) as Answer;
    if (id === undefined) {
      for (const listener of this.listeners.get(`${sessionId ?? ''} ${method}`) ?? [])
        try {
          listener(params as never);
        } catch (failure) {
          // Rethrown outside of the read loop, so that the messages behind this one still arrive.
          queueMicrotask(() => {
            throw failure;
          });
        }
      return;
    }
    const request = this.waiting.get(id);
    this.waiting.delete(id);
    if (error) request?.reject(new Error(`${request.command}: ${error.message}`));
    else request?.resolve(result as never);
  }

  close(): void {
    if (this.isClosed) return;
    this.isClosed = true;
    this.toBrowser.destroy();
    this.giveUp(() => true, 'The browser is gone');
  }

  private giveUp(isMeant: (request: Request) => boolean, reason: string): void {
    for (const [id, request] of this.waiting) {
      if (!isMeant(request)) continue;
      this.waiting.delete(id);
      request.reject(new GoneError(`${reason}: ${request.command} has no answer.`));
    }
  }
}
