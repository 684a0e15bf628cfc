import { readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { pathToFileURL } from 'node:url';
import { vi } from 'vitest';
import { makeProxiedBrowser, openRefusingProxy } from './openRefusingProxy';

const isThisComputer = (host: string): boolean => /^(127\.[\d.]+|\[?::1\]?|(.+\.)?localhost)(:|$)/.test(host);

export interface WatchedNetwork {
  /** The hosts beyond this computer that any of the processes tried to reach. */
  getOutsideHosts(): string[];
  close(): void;
}

/**
 * Watches all programs that the test starts from now on, with their child processes, until `vi.unstubAllEnvs`. Browsers,
 * and tools that respect the usual variables, reach outside hosts only through a proxy, which refuses. Node.js processes
 * note their connections themselves.
 */
export async function watchNetwork(folder: string): Promise<WatchedNetwork> {
  const proxy = await openRefusingProxy();
  const log = join(folder, 'connections.log');
  writeFileSync(log, '');
  const recorder = pathToFileURL(join(import.meta.dirname, 'recordConnections.mjs')).href;
  vi.stubEnv('KELVARO_BROWSER', makeProxiedBrowser(folder, proxy));
  vi.stubEnv('KELVARO_CONNECTIONS_LOG', log);
  vi.stubEnv('NODE_OPTIONS', `${process.env['NODE_OPTIONS'] ?? ''} --import=${recorder}`);
  for (const name of ['http_proxy', 'https_proxy', 'all_proxy']) vi.stubEnv(name, proxy.url);
  vi.stubEnv('no_proxy', 'localhost,127.0.0.1');
  return {
    getOutsideHosts: () =>
      [...proxy.hosts, ...readFileSync(log, 'utf8').split('\n')].filter(
        (host) => host && !isThisComputer(host),
      ),
    close: proxy.close,
  };
}
