import { readFile } from 'node:fs/promises';
import { createServer, type Server } from 'node:http';
import { extname, join } from 'node:path';
import { launchBrowser } from '@core/testing/launchBrowser';
import type { BrowserContext, Page } from 'playwright-core';
import { listen, openRefusingProxy } from './openRefusingProxy';
import { withoutPreloading } from './withoutPreloading';

const contentTypes: Record<string, string> = {
  '.css': 'text/css',
  '.html': 'text/html',
  '.js': 'text/javascript',
  '.json': 'application/json',
  '.svg': 'image/svg+xml',
};

async function readFirst([path, ...others]: string[]): Promise<Buffer | null> {
  if (path === undefined) return null;
  return readFile(path).catch(() => readFirst(others));
}

const serve = (folders: string[]): Server =>
  createServer(async ({ url = '/' }, response) => {
    const path = decodeURIComponent(new URL(url, 'http://editor').pathname);
    const content = await readFirst(folders.map((folder) => join(process.cwd(), folder, path)));
    const type = contentTypes[extname(path)] ?? 'application/octet-stream';
    response.writeHead(content === null ? 404 : 200, { 'content-type': type });
    response.end(content);
  });

export interface EditorSite {
  url: string;
  /** A fresh profile. */
  context: BrowserContext;
  /** The external hosts that its pages tried to reach, by any means. */
  outsideHosts: string[];
  /** Closes its pages, and makes the profile a fresh one again. */
  forgetPages(): Promise<void>;
  close(): Promise<void>;
}

/**
 * Serves the built editor page as a web page, to a browser that can reach nothing else. Files in the test's own folder
 * take precedence.
 */
export async function openEditorSite(...ownFolder: string[]): Promise<EditorSite> {
  const server = serve([...ownFolder, 'dist/www']);
  const proxy = await openRefusingProxy();
  const browser = await launchBrowser();
  const context = await browser.newContext({
    proxy: { server: proxy.url, bypass: '127.0.0.1' },
    // A service worker would bypass the tests' request interception.
    serviceWorkers: 'block',
  });
  const close = async () => {
    await browser.close();
    server.close();
    proxy.close();
  };
  const forgetPages = async () => {
    await Promise.all(context.pages().map((page) => page.close()));
    await context.setStorageState({ cookies: [], origins: [] });
  };
  return {
    url: `${await listen(server)}/index.html`,
    context,
    outsideHosts: proxy.hosts,
    forgetPages,
    close,
  };
}

/** Servers of the test, as of `startServices`, with which the editor runs. */
export type LocalServers = { servicesUrl?: string; platformUrl?: string };

/** Opens the page and waits until the editor has mounted. The query says what it shows first. */
export async function openEditorPage(
  { context, url }: EditorSite,
  servers: LocalServers = {},
  query: Record<string, string> = {},
): Promise<Page> {
  const page = await withoutPreloading(await context.newPage());
  await page.addInitScript((given) => {
    globalThis.kelvaroServers = given;
  }, servers);
  await page.goto(`${url}?${new URLSearchParams(query)}`);
  await page.waitForSelector('#root > *');
  return page;
}
