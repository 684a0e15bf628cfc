import { once } from 'node:events';
import { createServer, type RequestListener, type Server } from 'node:http';
import { createServer as createSecureServer } from 'node:https';
import send from 'send';
import type { FolderServerParameters } from '../channels';
import { isLocalRequest } from '../localNetwork/isLocalRequest';
import { listenOnAvailablePort } from '../localNetwork/listenOnAvailablePort';
import { mostConnections } from '../localNetwork/mostConnections';
import type { Certificate } from './getPreviewCertificate';

interface WindowServer {
  root: string;
  useHttps: boolean;
  started: Promise<{ server: Server; parameters: FolderServerParameters }>;
}

/** Serves exported previews to the devices of the local network: one folder at a time for each editor window. */
export class PreviewFolderServers {
  private readonly servers = new Map<number, WindowServer>();

  constructor(private readonly getCertificate: () => Promise<Certificate>) {}

  async serveFolder({
    windowId,
    root,
    useHttps = false,
  }: {
    windowId: number;
    root: string;
    useHttps?: boolean;
  }): Promise<FolderServerParameters> {
    let current = this.servers.get(windowId);
    if (current?.root !== root || current.useHttps !== useHttps) {
      // The former server stops first, so that the new one may get its port, and its URL stays right.
      const stopped = this.stopServer(windowId).catch(() => {});
      current = { root, useHttps, started: stopped.then(() => this.start(root, useHttps)) };
      this.servers.set(windowId, current);
    }
    try {
      return (await current.started).parameters;
    } catch (error) {
      if (this.servers.get(windowId) === current) this.servers.delete(windowId);
      throw error;
    }
  }

  async stopServer(windowId: number): Promise<void> {
    const current = this.servers.get(windowId);
    this.servers.delete(windowId);
    // A failure to start was already reported to the caller.
    const running = await current?.started.catch(() => null);
    if (running) await close(running.server);
  }

  async stopAllServers(): Promise<void> {
    await Promise.allSettled([...this.servers.keys()].map((windowId) => this.stopServer(windowId)));
  }

  private async start(root: string, useHttps: boolean) {
    const answer = answerFrom(root);
    const server = useHttps ? createSecureServer(await this.getCertificate(), answer) : createServer(answer);
    server.maxConnections = mostConnections;
    const port = await listenOnAvailablePort(2929, 4000, (port) => once(server.listen(port), 'listening'));
    // Such as too many open connections: that must not end the process.
    server.on('error', () => {});
    // Nothing is watched: pages never reload by themselves, since the game has its own hot reloading.
    return { server, parameters: { port, root, open: false, wait: 1000, watch: [] } };
  }
}

const close = (server: Server) =>
  new Promise<void>((resolve, reject) => {
    server.close((error) => (error ? reject(error) : resolve()));
    server.closeAllConnections();
  });

const answerFrom =
  (root: string): RequestListener =>
  (request, response) => {
    // A proxy on the way must never hand out the generated code of an older preview.
    response.setHeader('Surrogate-Control', 'no-store');
    response.setHeader('Cache-Control', 'no-store, no-cache, must-revalidate, proxy-revalidate');
    response.setHeader('Expires', '0');
    // The game's scripts hold the project and the debugger's token: no website may include or frame them.
    response.setHeader('Cross-Origin-Resource-Policy', 'same-origin');
    response.setHeader('Content-Security-Policy', "frame-ancestors 'self'");
    if (!isLocalRequest(request.headers)) return void response.writeHead(403).end();

    const path = (request.url ?? '/').replace(/[?#].*$/s, '');
    // The folder holds nothing but the game, whose own files may start with a dot.
    const options = {
      root,
      cacheControl: false,
      etag: false,
      lastModified: false,
      dotfiles: 'allow' as const,
    };
    send(request, path, options)
      .on('error', (error: { status?: number }) => {
        response.statusCode = error.status ?? 500;
        response.end();
      })
      .pipe(response);
  };
