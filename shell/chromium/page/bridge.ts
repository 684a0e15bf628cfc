/** Runs in pages that were granted a bridge, before any script of theirs: defines the global `desktopShell`. */
import type { PageBridge, ViewBridge, WindowOpenRequest } from '../../api';
import type { PageCall } from '../PageChannels';
import { type Attachment, decode, encode, joinAttachments } from '../wire';

export interface BridgeSettings {
  /** Only the main frame of a page with this origin gets the bridge. */
  origin: string;
  /** The URL of the bridge. It holds this window's secret. */
  bridge: string;
  /** The URL under which local files are shown. */
  files: string;
  /** The services that were granted, with the names of their functions. */
  services: Record<string, string[]>;
  /** The precomputed results of constant calls, by serialized call. */
  constants: Record<string, string>;
}

/** From the page: a call, with an id if it expects a response. */
export interface PageMessage extends PageCall {
  id?: number;
}

/** To the page: the response to a call, or an event. */
export type ShellMessage =
  { id: number; result: unknown } | { id: number; error: Error } | { event: string; args: unknown[] };

export interface ViewBridgeSettings extends Pick<BridgeSettings, 'origin' | 'bridge'> {
  view: ViewBridge;
}

/** Connects the page. The second function is for calls that aren't part of what it finds. */
function connect({ bridge, files, services, constants }: Omit<BridgeSettings, 'origin'>): {
  desktopShell: PageBridge;
  askSync: (call: PageCall) => unknown;
} {
  // The page may replace it.
  const fetchFromShell = fetch.bind(window);
  const socket = new WebSocket(bridge.replace(/^http/, 'ws'));
  const unsent: string[] = [];
  const waiting = new Map<number, { resolve: (result: unknown) => void; reject: (error: Error) => void }>();
  const listeners = new Map<string, Set<(...args: unknown[]) => void>>();
  let nextId = 1;

  const send = (text: string): void => {
    if (socket.readyState === WebSocket.CONNECTING) unsent.push(text);
    else socket.send(text);
  };
  const readAnswer = (text: string): unknown => {
    const answer = decode(text) as { result: unknown } | { error: Error };
    if ('error' in answer) throw answer.error;
    return answer.result;
  };
  const ask = async (call: PageCall): Promise<unknown> => {
    if (socket.readyState > WebSocket.OPEN) throw new Error('The application has ended.');
    const id = nextId++;
    const attachments: Attachment[] = [];
    const text = encode({ id, ...call } satisfies PageMessage, attachments);
    // Files of many megabytes would be slow to encode as a string, and would block the page.
    if (attachments.length > 0) {
      const response = await fetchFromShell(bridge, {
        method: 'POST',
        body: joinAttachments(text, attachments),
      });
      return readAnswer(await response.text());
    }
    return new Promise((resolve, reject) => {
      waiting.set(id, { resolve, reject });
      send(text);
    });
  };
  const askSync = (call: PageCall): unknown => {
    const text = encode(call);
    const constant = constants[text];
    if (constant !== undefined) return readAnswer(constant);
    const request = new XMLHttpRequest();
    request.open('POST', bridge, false);
    request.send(text);
    return readAnswer(request.responseText);
  };

  socket.addEventListener('open', () => {
    for (const text of unsent.splice(0)) socket.send(text);
  });
  socket.addEventListener('close', ({ wasClean }) => {
    // The shell has said goodbye: this page is about to go.
    if (wasClean) return;
    for (const { reject } of waiting.values()) reject(new Error('The application has ended.'));
    waiting.clear();
  });
  socket.addEventListener('message', ({ data }) => {
    const message = decode(data as string) as ShellMessage;
    if ('event' in message) {
      for (const listener of [...(listeners.get(message.event) ?? [])]) listener(...message.args);
      return;
    }
    const call = waiting.get(message.id);
    waiting.delete(message.id);
    if ('error' in message) call?.reject(message.error);
    else call?.resolve(message.result);
  });

  const connectService = (service: string, names: string[]): Record<string, unknown> => {
    const bind = (call: (call: PageCall) => unknown) =>
      Object.fromEntries(
        names.map((name) => [name, (...args: unknown[]) => call({ service, name, args })] as const),
      );
    return { ...bind(askSync), promises: bind(ask) };
  };

  const openShares = new Set<string>();
  /** Models and the like have the browser load URLs relative to their own: these must not lead to other servers. */
  const openShare = (path: string): void => {
    const [share] = /^\/\/[^/]+\/[^/]+/.exec(path) ?? [];
    if (share === undefined || openShares.has(share)) return;
    askSync({ service: 'shell', name: 'openShare', args: [share] });
    openShares.add(share);
  };

  const desktopShell: PageBridge = {
    invoke: (channel, ...args) => ask({ channel, args }),
    sendSync: (channel, ...args) => askSync({ channel, args }),
    send: (channel, ...args) => send(encode({ channel, args } satisfies PageMessage)),
    on: (channel, listener) => {
      const others = listeners.get(channel) ?? new Set();
      listeners.set(channel, others.add(listener));
      return () => void others.delete(listener);
    },
    removeAllListeners: (channel) => void listeners.delete(channel),
    services: Object.fromEntries(
      Object.entries(services).map(([service, names]) => [service, connectService(service, names)]),
    ),
    getFileUrl: (localPath) => {
      const path = localPath.replaceAll('\\', '/');
      openShare(path);
      return `${files}/${path.replace(/^\//, '').split('/').map(encodeURIComponent).join('/')}`;
    },
  };
  return { desktopShell, askSync };
}

export function installBridge({ origin, ...settings }: BridgeSettings): void {
  if (window.top !== window || location.origin !== origin) return;
  const { desktopShell, askSync } = connect(settings);
  Object.defineProperty(globalThis, 'desktopShell', { value: desktopShell });

  const openWindow = window.open.bind(window);
  window.open = (url = '', frameName = '', features = '') => {
    const request: WindowOpenRequest = {
      url: url && new URL(url, document.baseURI).href,
      frameName,
      features,
    };
    return askSync({ service: 'shell', name: 'mayOpenWindow', args: [request] })
      ? openWindow(url, frameName, features)
      : null;
  };
}

/** The same for an embedded page, which gets a single request and a single event. */
export function installViewBridge({ origin, bridge, view }: ViewBridgeSettings): void {
  if (window.top === window || window.top !== window.parent || location.origin !== origin) return;
  const { desktopShell } = connect({ bridge, files: '', services: {}, constants: {} });
  const value = {
    call: (...args: unknown[]) => desktopShell.invoke(view.request, ...args),
    listen: (callback: (...args: unknown[]) => void) => void desktopShell.on(view.event, callback),
  };
  Object.defineProperty(globalThis, view.name, { value });
}
