import { createHash, randomBytes } from 'node:crypto';
import type { Stats } from 'node:fs';
import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http';
import type { AddressInfo, Socket } from 'node:net';
import { dirname, parse, resolve } from 'node:path';
import { fileURLToPath } from 'node:url';
import send from 'send';
import { type WebSocket, WebSocketServer } from 'ws';
import type { Protocol } from '../api';
import { getShare } from '../system/getShare';
import { getStats } from '../system/getStats';

/**
 * The host names under which the windows reach this server. The browser maps them to this server, whatever the port, so
 * that a page keeps its URL, and with it its storage, from one start to the next. Each name is an origin of its own:
 * what a game or a file does can't touch the app's pages.
 */
const hosts = {
  /** The app's own pages. */
  program: 'kelvaro.localhost',
  /**
   * Local files that editor pages show, each page below a name of its own: the browser has only six connections to a host,
   * and those of a page whose disk doesn't answer stay in use.
   */
  files: 'files.localhost',
  /** Pages of the app that are embedded in another one, each below the secret of its bridge. */
  views: 'view.localhost',
  /** Where every window starts. */
  windows: 'window.localhost',
};

/** A game is served below the secret name of its folder, and only under the host names of its owner. */
interface ServedGame {
  root: string;
  owner: string;
}

/**
 * What a game saves belongs to its host name: games of one owner share it, also after a restart, and no other game does.
 * To each number, as to each host, the browser gives a process of its own.
 */
const getGameHost = (owner: string, processNumber: number | 'view'): string =>
  `play-${owner}${processNumber === 0 ? '' : `-${processNumber}`}.localhost`;
const gameHostPattern = /^play-([0-9a-f]+)(-(\d+|view))?\.localhost$/;

export const hostRule = (port: number): string => `MAP *.localhost:80 127.0.0.1:${port}`;
export const programOrigin = `http://${hosts.program}`;
export const viewOrigin = `http://${hosts.views}`;
export const getSchemeHost = (scheme: string): string => `${scheme}.localhost`;

/** The grants of a window's page, by the secret that only this page knows. */
export interface PageAccess {
  /** The origin of the page: the app's own, or the development server's. */
  origin: string;
  /** The network folders (`getShare`) of which it may show files: Windows sends the user's login to their servers. */
  openShares: ReadonlySet<string>;
  answerCall(body: Uint8Array): Promise<string>;
  connect(socket: WebSocket): void;
}

/**
 * Connections that haven't shown a secret yet. Every user of the computer can open some, and each takes one of the files
 * that this process may have open: with too many, nothing could be saved any more.
 */
const mostStrangers = 1000;

/** A window that has not begun to load its first page. */
interface StartingWindow {
  firstUrl: Promise<string>;
  /** Whether the browser waits for that URL. */
  isFirstUrlAwaited: boolean | null;
}

type SchemeHandler = Parameters<Protocol['handle']>[1];

/** Serves everything that windows show, on the loopback address alone. */
export class PageServer {
  private readonly sockets = new WebSocketServer({ noServer: true, maxPayload: 2 ** 30 });
  private readonly pages = new Map<string, PageAccess>();
  private readonly games = new Map<string, ServedGame>();
  private readonly windows = new Map<string, StartingWindow>();
  /** By the host name that stands for the scheme. */
  private readonly schemes = new Map<string, SchemeHandler>();
  private pageFolder: string | null = null;
  private grantsCount = 0;
  /** From the oldest on. */
  private readonly strangers = new Set<Socket>();
  /**
   * The URLs where windows start are on the browser's command line, which every user of the computer can read. Whoever
   * asks for one learns what the window shows only with this cookie, which the browser gets through its debugging pipe.
   */
  readonly windowCookie = {
    url: `http://${hosts.windows}/`,
    name: 'key',
    value: makeSecret(),
    httpOnly: true,
  };

  private constructor(
    private readonly server: Server,
    /** The file with the icon of windows whose page names none. */
    private readonly icon?: string,
  ) {
    // A page may block for as long as the user thinks about a question.
    server.requestTimeout = 0;
    server.on('connection', (socket) => this.receive(socket));
    server.on('request', (request, response) => {
      this.answer(request, response).catch((error: Error) => {
        if (!response.headersSent) response.writeHead(500);
        response.end(error.message);
      });
    });
    server.on('upgrade', (request, socket, head) => {
      const page = this.pages.get(request.url?.split('/')[2] ?? '');
      if (!page || request.headers.origin !== page.origin) return void socket.destroy();
      this.strangers.delete(request.socket);
      this.sockets.handleUpgrade(request, socket, head, (webSocket) => page.connect(webSocket));
    });
  }

  static async start(icon?: string): Promise<PageServer> {
    const server = createServer();
    await new Promise<void>((resolve, reject) => {
      server.once('error', reject);
      server.listen(0, '127.0.0.1', resolve);
    });
    return new PageServer(server, icon);
  }

  get port(): number {
    return (this.server.address() as AddressInfo).port;
  }

  servePages(folder: string): void {
    this.pageFolder = folder;
  }

  handleScheme(scheme: string, handler: SchemeHandler): void {
    this.schemes.set(getSchemeHost(scheme), handler);
  }

  isSchemeHandled(scheme: string): boolean {
    return this.schemes.has(getSchemeHost(scheme));
  }

  /** The URL where a window starts: it waits there until the shell knows the window and what it shows. */
  getWindowUrl(window: StartingWindow): string {
    const ticket = makeSecret();
    this.windows.set(ticket, window);
    return `http://${hosts.windows}/?${ticket}`;
  }

  /** Grants a page its bridge. Returns URLs that contain its secret. */
  grant(access: PageAccess): { bridge: string; files: string; view: string; revoke: () => void } {
    const secret = makeSecret();
    this.pages.set(secret, access);
    return {
      bridge: `${programOrigin}/.bridge/${secret}`,
      files: `http://${++this.grantsCount}.${hosts.files}/${secret}`,
      view: `${viewOrigin}/${secret}`,
      revoke: () => void this.pages.delete(secret),
    };
  }

  /**
   * The URL at which the game in a folder is played. It reaches no file outside. Without an owner, the folder keeps the one
   * that it has, or is its own.
   */
  getGameUrl(folder: string, ownerName?: string, processNumber: number | 'view' = 0): string {
    const root = resolve(folder);
    const known = [...this.games].find(([, game]) => game.root === root);
    const owner = ownerName === undefined && known ? known[1].owner : hashText(ownerName ?? root);
    if (known?.[1].owner === owner) return `http://${getGameHost(owner, processNumber)}/${known[0]}`;
    // What is in the folder now must not be served to the owner of what was there.
    if (known) this.games.delete(known[0]);
    const name = makeSecret();
    this.games.set(name, { root, owner });
    return `http://${getGameHost(owner, processNumber)}/${name}`;
  }

  /** The URL under which a window shows a page that is in a local file. */
  getLocalPageUrl(fileUrl: string, processNumber: number | 'view' = 0): string {
    const { search, hash } = new URL(fileUrl);
    const path = fileURLToPath(fileUrl);
    const folder = this.getGameUrl(dirname(path), undefined, processNumber);
    return `${folder}/${encodeURIComponent(parse(path).base)}${search}${hash}`;
  }

  close(): void {
    for (const socket of this.sockets.clients) socket.terminate();
    this.server.close();
    this.server.closeAllConnections();
  }

  /** The browser sends its requests at once, and so is never the oldest of many that wait. */
  private receive(socket: Socket): void {
    const { strangers } = this;
    strangers.add(socket);
    socket.once('close', () => strangers.delete(socket));
    const [oldest] = strangers;
    if (strangers.size <= mostStrangers) return;
    strangers.delete(oldest!);
    oldest!.destroy();
  }

  private async answer(request: IncomingMessage, response: ServerResponse): Promise<void> {
    const host = request.headers.host?.replace(/:\d+$/, '') ?? '';
    const [, first = '', ...rest] = (request.url ?? '/').split('/');
    // A service worker would outlive the page that installs it, and answer in place of this server.
    if (request.headers['service-worker']) return void response.writeHead(403).end();
    if (this.icon && request.url === '/favicon.ico') return sendFile(request, response, this.icon, {});
    const scheme = this.schemes.get(host);
    if (scheme) return answerFromScheme(scheme, request, response);
    if (host === hosts.windows) return this.beginWindow(request, response);
    if (host.endsWith(`.${hosts.files}`))
      return this.serveLocalFile(request, response, first, rest.join('/'));
    if (host === hosts.program && first === '.bridge')
      return this.answerCall(request, response, rest[0] ?? '');

    if (host === hosts.views) return this.serveView(request, response, first, rest.join('/'));
    const isProgram = host === hosts.program;
    if (isProgram && isNavigationFromElsewhere(request)) return void response.writeHead(403).end();
    const game = this.games.get(first);
    const isPlayedByOwner = game?.owner === gameHostPattern.exec(host)?.[1];
    const root = isProgram ? this.pageFolder : isPlayedByOwner && game?.root;
    if (!root) return void response.writeHead(404).end();
    if (!isProgram) this.strangers.delete(request.socket);
    sendFile(request, response, isProgram ? request.url! : `/${rest.join('/')}`, {
      root,
      // Files with a content hash in their name are immutable.
      ...(isProgram && first === 'assets' && { maxAge: '1y', immutable: true }),
    });
  }

  private async beginWindow({ url = '', headers }: IncomingMessage, response: ServerResponse): Promise<void> {
    const ticket = url.split('?')[1] ?? '';
    const window = this.windows.get(ticket);
    if (!window) return void response.writeHead(404).end();
    window.isFirstUrlAwaited = true;
    response.once('close', () => {
      window.isFirstUrlAwaited = response.writableEnded;
    });
    const firstPage = await window.firstUrl;
    const { name, value } = this.windowCookie;
    const isBrowser = headers.cookie === `${name}=${value}`;
    if (isBrowser || !window.isFirstUrlAwaited) this.windows.delete(ticket);
    // The browser sent its first request before it had the cookie.
    response.writeHead(302, { Location: isBrowser ? firstPage : url, 'Cache-Control': 'no-store' }).end();
  }

  private async answerCall(
    request: IncomingMessage,
    response: ServerResponse,
    secret: string,
  ): Promise<void> {
    const page = this.pages.get(secret);
    if (!page || request.method !== 'POST' || request.headers.origin !== page.origin)
      return void response.writeHead(403).end();
    this.strangers.delete(request.socket);
    const chunks: Buffer[] = [];
    for await (const chunk of request) chunks.push(chunk as Buffer);
    const answer = await page.answerCall(Buffer.concat(chunks));
    response.writeHead(200, {
      'Content-Type': 'application/json; charset=utf-8',
      'Access-Control-Allow-Origin': page.origin,
    });
    response.end(answer);
  }

  private serveView(request: IncomingMessage, response: ServerResponse, secret: string, path: string): void {
    if (!this.pageFolder || this.pages.get(secret)?.origin !== viewOrigin)
      return void response.writeHead(403).end();
    const bridge = `${hosts.program}/.bridge/${secret}`;
    response.setHeader(
      'Content-Security-Policy',
      `default-src 'none'; script-src 'self'; style-src 'self'; font-src 'self'; img-src 'self' data:; connect-src ws://${bridge} http://${bridge}; base-uri 'none'; form-action 'none'`,
    );
    sendFile(request, response, `/${path}`, { root: this.pageFolder });
  }

  private async serveLocalFile(
    request: IncomingMessage,
    response: ServerResponse,
    secret: string,
    path: string,
  ): Promise<void> {
    const page = this.pages.get(secret);
    if (!page) return void response.writeHead(403).end();
    this.strangers.delete(request.socket);
    response.setHeader('Access-Control-Allow-Origin', page.origin);
    // A file that is opened as a page may neither run scripts nor read others: its URL holds the secret.
    response.setHeader('Content-Security-Policy', 'sandbox');
    // The URL has one "/" less than the path. Those of Windows begin with the letter of a drive, or with two.
    const file = process.platform === 'win32' && !path.startsWith('/') ? path : `/${path}`;
    const localPath = decodeURIComponent(file.replace(/[?#].*$/s, ''));
    const share = getShare(process.platform, localPath);
    if (share !== null && !page.openShares.has(share)) return void response.writeHead(403).end();
    // Where the disk is silent, each file would keep one of the few threads that this process has for all disks.
    await getStats(dirname(localPath));
    if (!response.destroyed) sendFile(request, response, file, {});
  }
}

/** A game must not show the program's pages, which share the editor's storage, in its frames or its window. */
const isNavigationFromElsewhere = ({ headers }: IncomingMessage): boolean =>
  headers['sec-fetch-mode'] === 'navigate' && /^(cross|same)-site$/.test(String(headers['sec-fetch-site']));

const hashText = (text: string): string => createHash('sha256').update(text).digest('hex').slice(0, 32);

const makeSecret = (): string => randomBytes(24).toString('base64url');

async function answerFromScheme(
  handler: SchemeHandler,
  request: IncomingMessage,
  response: ServerResponse,
): Promise<void> {
  const { method = 'GET', headers, url = '/' } = request;
  const answer = await handler(url.slice(1), { method, referrer: headers.referer ?? '' });
  response.writeHead(answer.status, {
    ...Object.fromEntries(answer.headers),
    'Access-Control-Allow-Origin': '*',
  });
  response.end(Buffer.from(await answer.arrayBuffer()));
}

/** Refuses paths outside the root, and supports range and conditional requests. */
function sendFile(
  request: IncomingMessage,
  response: ServerResponse,
  path: string,
  options: send.SendOptions,
): void {
  response.setHeader('X-Content-Type-Options', 'nosniff');
  const file = send(request, path.replace(/[?#].*$/s, ''), { dotfiles: 'allow', ...options });
  file.on('error', (error: { status?: number }) => {
    response.statusCode = error.status ?? 500;
    response.end();
  });
  // Projects name files, and bring links along. Opening a pipe waits for ever, and a few of them would keep this process
  // from all other files.
  file.on('file', (_path: string, stats: Stats) => {
    if (!stats.isFile()) response.writeHead(404).end();
  });
  // Otherwise it redirects to the folder, but without the secret in the URL.
  if (!options.root) file.on('directory', () => response.writeHead(404).end());
  file.pipe(response);
}
