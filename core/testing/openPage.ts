import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { extname } from 'node:path';
import type { Browser, Page } from 'playwright-core';
import { launchBrowser } from './launchBrowser';

export interface OpenedPage {
  readonly page: Page;
  /** What the page logged to its console. */
  readonly messages: string[];
  readonly url: string;
  close(): Promise<void>;
}

let browser: Promise<Browser> | undefined;
const getBrowser = (): Promise<Browser> => {
  browser ??= launchBrowser();
  return browser;
};
export async function closeBrowser(): Promise<void> {
  await (await browser)?.close();
  browser = undefined;
}

const types: Record<string, string> = {
  '.js': 'text/javascript',
  '.html': 'text/html',
  '.png': 'image/png',
  '.svg': 'image/svg+xml',
};

/**
 * Opens `index.html` in a real browser, from a small server like those that host games.
 *
 * @param read returns the content of a file by its path, and throws when there is none
 */
export async function openPage(
  read: (path: string) => string | Buffer,
  viewport = { width: 800, height: 600 },
): Promise<OpenedPage> {
  const server = createServer(({ url = '/' }, response) => {
    const path = decodeURIComponent(new URL(url, 'http://game').pathname).replace(/\/$/, '/index.html');
    try {
      const content = read(path);
      response.writeHead(200, { 'content-type': types[extname(path)] ?? 'application/octet-stream' });
      response.end(content);
    } catch {
      response.writeHead(404).end();
    }
  });
  await new Promise<void>((done) => server.listen(0, '127.0.0.1', done));
  const url = `http://127.0.0.1:${(server.address() as AddressInfo).port}/`;

  const page = await (await getBrowser()).newPage({ viewport });
  const messages: string[] = [];
  page.on('console', (message) => {
    // Software rendering complains about images being read.
    if (!message.text().includes('GL Driver Message')) messages.push(message.text());
  });
  page.on('pageerror', (error) => messages.push(error.stack ?? String(error)));
  await page.goto(url);
  const close = async () => {
    await page.close();
    server.close();
  };
  return { page, messages, url, close };
}
