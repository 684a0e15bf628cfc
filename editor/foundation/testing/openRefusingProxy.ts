import { writeFileSync } from 'node:fs';
import { createServer, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { join } from 'node:path';

export async function listen(server: Server): Promise<string> {
  await new Promise<void>((done) => server.listen(0, '127.0.0.1', done));
  return `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
}

export interface RefusingProxy {
  url: string;
  /** The hosts that browsers tried to reach through it, however they tried. */
  hosts: string[];
  close(): void;
}

/** A proxy that keeps browsers offline: refuses and records every connection. */
export async function openRefusingProxy(): Promise<RefusingProxy> {
  const hosts: string[] = [];
  const proxy = createServer(({ url = '' }, response) => {
    hosts.push(new URL(url).host);
    response.writeHead(502).end();
  });
  proxy.on('connect', ({ url = '' }, socket) => {
    hosts.push(url);
    // Browsers may have hung up already.
    socket.on('error', () => {});
    socket.end('HTTP/1.1 502 Bad Gateway\r\n\r\n');
  });
  return { url: await listen(proxy), hosts, close: () => void proxy.close() };
}

/** Returns a browser for `KELVARO_BROWSER` that reaches outside hosts only through the proxy. */
export function makeProxiedBrowser(folder: string, proxy: RefusingProxy): string {
  const browser = process.env['KELVARO_BROWSER'] ?? '/usr/bin/chromium';
  const script = join(folder, 'proxied.sh');
  writeFileSync(script, `#!/bin/sh\nexec "${browser}" --proxy-server=${proxy.url} "$@"\n`, { mode: 0o755 });
  return script;
}
