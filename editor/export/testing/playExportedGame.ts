import { mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { createServer, type Server } from 'node:http';
import { dirname, join } from 'node:path';
import { launchBrowser } from '@core/testing/launchBrowser';
import { listen } from '@foundation/testing/openRefusingProxy';
import { unzipSync } from 'fflate';
import type { Page } from 'playwright-core';
import send from 'send';
import { expect } from 'vitest';

/** A plain static server with the folder below a sub-path. The URL ends with "/". */
export async function serveBelowSubPath(root: string): Promise<{ url: string; server: Server }> {
  const subPath = '/some/folder';
  const server = createServer((request, response) => {
    // As docs/hosting.md wants them.
    response.setHeader('Content-Security-Policy', "frame-ancestors 'self'");
    response.setHeader('X-Content-Type-Options', 'nosniff');
    const { pathname } = new URL(request.url!, 'http://host');
    if (pathname.startsWith(`${subPath}/`))
      send(request, pathname.slice(subPath.length), { root }).pipe(response);
    else response.writeHead(404).end();
  });
  return { url: `${await listen(server)}${subPath}/`, server };
}

export function unzipInto(archive: string, folder: string): void {
  for (const [name, bytes] of Object.entries(unzipSync(readFileSync(archive)))) {
    if (name.endsWith('/')) continue;
    mkdirSync(dirname(join(folder, name)), { recursive: true });
    writeFileSync(join(folder, name), bytes);
  }
}

/** Stand-ins for the scripts that the hosts of packaged games provide. */
const hostScripts = {
  '**/cordova.js': `addEventListener('load', () => document.dispatchEvent(new Event('deviceready')));`,
  '**/fbinstant.*.js':
    'FBInstant = { initializeAsync: async () => {}, setLoadingProgress() {}, startGameAsync: async () => {} };',
};

/** Makes the game of an exported page a global there. The page itself keeps no reference to it. */
export const exposeGame = (page: Page): Promise<unknown> =>
  page.route(/\/options\.js\b/, async (route) => {
    const spy =
      'const start = vnrt.startGame; vnrt.startGame = async (...all) => (gamePage = await start(...all));';
    // Only browsers know that all hosts below "localhost" are this computer.
    const address = route.request().url();
    const url = address.replace(/\/\/[^:/]*localhost/, '//127.0.0.1');
    const script = await route.fetch({ url, headers: { host: new URL(address).host } });
    await route.fulfill({ body: (await script.text()) + spy, contentType: 'text/javascript' });
  });

/** Checks that the first scene runs, without an error, a missing file, or a request to another host. */
export async function playExportedGame(folder: string, play?: (page: Page) => Promise<void>): Promise<void> {
  const { url, server } = await serveBelowSubPath(folder);
  const browser = await launchBrowser();
  const page = await browser.newPage({ viewport: { width: 320, height: 180 } });
  const problems: string[] = [];
  page.on('pageerror', (error) => problems.push(error.message));
  page.on('console', (message) => message.type() === 'error' && problems.push(message.text()));
  page.on('response', (response) => response.status() >= 400 && problems.push(response.url()));
  await page.route(
    ({ href }) => !href.startsWith(url),
    (route) => {
      problems.push(route.request().url());
      return route.abort();
    },
  );
  for (const [pattern, body] of Object.entries(hostScripts))
    await page.route(pattern, (route) => route.fulfill({ body, contentType: 'text/javascript' }));
  await exposeGame(page);
  try {
    await page.goto(url);
    await page.waitForFunction(
      'window.gamePage?.game.getSceneStack().getCurrentScene()?.getTimeManager().getTimeFromStart() > 100',
    );
    await play?.(page);
  } finally {
    await browser.close();
    server.close();
    expect(problems).toEqual([]);
  }
}
