import type { EventEmitter } from 'node:events';
import { createInterface } from 'node:readline';
import type { Readable, Writable } from 'node:stream';
import type { Application, WebContents } from '@shell/api';
import { isRequest, type JsonRpcMessage } from '../liveMcp/jsonRpc';
import { type MainChannels, sendEvent } from '../mainChannels';

/** How long to wait at shutdown for the responses to pending calls, such as saving the project. */
const longestFarewell = 30_000;

const readMessage = (text: string): JsonRpcMessage & { params?: { name?: unknown } } => {
  try {
    const message: unknown = JSON.parse(text);
    return typeof message === 'object' && message !== null ? message : {};
  } catch {
    return {};
  }
};

/**
 * Makes the process a server of the Model Context Protocol: standard input to the page, responses to standard output.
 */
export function setupMcpStdioPipe(
  channels: MainChannels,
  app: Pick<Application, 'exit'>,
  input: Readable = process.stdin,
  output: Writable = process.stdout,
  signals: Pick<EventEmitter, 'on'> = process,
): void {
  let page: WebContents | null = null;
  const queued: string[] = [];
  /** By id, whether the request saves the project. */
  const unanswered = new Map<unknown, boolean>();
  let isClosed = false;
  const exitWhenDone = (): void => {
    if (isClosed && unanswered.size === 0) app.exit(0);
  };

  const lines = createInterface({ input });
  lines.on('line', (line) => {
    if (!line.trim()) return;
    const message = readMessage(line);
    if (isRequest(message)) unanswered.set(message.id, message.params?.name === 'save_project');
    if (page) sendEvent(page, 'mcp-message', line);
    else queued.push(line);
  });
  lines.on('close', () => {
    isClosed = true;
    exitWhenDone();
    setTimeout(() => app.exit(1), longestFarewell).unref();
  });
  // Clients send this soon after they have closed the input. Only a save is still worth waiting for.
  signals.on('SIGTERM', () => {
    for (const [id, isSave] of unanswered) if (!isSave) unanswered.delete(id);
    if (isClosed) exitWhenDone();
    else lines.close();
  });

  channels.on('mcp-ready', ({ sender }) => {
    page = sender;
    for (const line of queued.splice(0)) sendEvent(sender, 'mcp-message', line);
  });
  channels.on('mcp-send', (_event, text) => {
    output.write(`${text}\n`, () => {
      unanswered.delete(readMessage(text).id);
      exitWhenDone();
    });
  });
}
