import { readFile } from 'node:fs/promises';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { join } from 'node:path';
import { type Browser, chromium, type Page } from 'playwright-core';
import type { GameData } from '../data';
import type { RuntimeOptions } from '../options';

const built = join(process.cwd(), 'dist/Runtime');

export interface GameToOpen {
  data: GameData;
  options?: RuntimeOptions;
  /** What the exporter would generate: the text of a script. */
  code?: string;
  /** Built scripts beside the engine and the 2D renderer. */
  scripts?: string[];
  /** More files of the game, by path. */
  files?: Record<string, string | Buffer>;
  width?: number;
  height?: number;
}

/** A picture as an address, so that a game needs no other file. */
export const drawing = (width: number, height: number, content: string): string =>
  `data:image/svg+xml,${encodeURIComponent(
    `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}">${content}</svg>`,
  )}`;

export interface OpenedGame {
  page: Page;
  /** What the page said on its console. */
  messages: string[];
  url: string;
  close(): Promise<void>;
}

let browser: Promise<Browser> | undefined;
const getBrowser = (): Promise<Browser> => {
  browser ??= chromium.launch({
    executablePath: process.env['KELVARO_BROWSER'] ?? '/usr/bin/chromium',
    args: ['--enable-unsafe-swiftshader', ...(process.getuid?.() === 0 ? ['--no-sandbox'] : [])],
  });
  return browser;
};
export const closeBrowser = async (): Promise<void> => {
  await (await browser)?.close();
  browser = undefined;
};

/** Plays a game with the built runtime in a real browser, from a small server like the one that hosts it. */
export async function openGame(game: GameToOpen): Promise<OpenedGame> {
  const { data, options = {}, code = '', scripts = [], files = {}, width = 800, height = 600 } = game;
  const tags = ['vnrt.js', 'vnrt-2d.js', ...scripts, 'game.js'].map(
    (name) => `<script src="${name}"></script>`,
  );
  const start =
    'vnrt.startGame(vnrt.projectData, vnrt.runtimeGameOptions).then((page) => { window.gamePage = page; })';
  const own: Record<string, string | Buffer> = {
    '/': (await readFile(join(built, 'index.html'), 'utf8'))
      .replace('<!--SCRIPTS-->', tags.join('\n'))
      .replace(/vnrt\.startGame\(.*\)/, start),
    '/game.js': `vnrt.projectData = ${JSON.stringify(data)};\nvnrt.runtimeGameOptions = ${JSON.stringify(options)};\n${code}`,
    ...Object.fromEntries(Object.entries(files).map(([path, content]) => [`/${path}`, content])),
  };
  const server = createServer(async ({ url = '/' }, response) => {
    const path = decodeURIComponent(new URL(url, 'http://game').pathname);
    const content = own[path] ?? (await readFile(join(built, path)).catch(() => null));
    const type = path.endsWith('.js') ? 'text/javascript' : path === '/' ? 'text/html' : undefined;
    response.writeHead(content === null ? 404 : 200, type ? { 'content-type': type } : {});
    response.end(content);
  });
  await new Promise<void>((done) => server.listen(0, '127.0.0.1', done));
  const url = `http://127.0.0.1:${(server.address() as AddressInfo).port}/`;

  const page = await (await getBrowser()).newPage({ viewport: { width, height } });
  const messages: string[] = [];
  page.on('console', (message) => {
    // Software rendering complains about pictures being read.
    if (!message.text().includes('GL Driver Message')) messages.push(message.text());
  });
  page.on('pageerror', (error) => messages.push(error.stack ?? String(error)));
  await page.goto(url);
  await page.waitForFunction('window.gamePage');
  const close = async () => {
    await page.close();
    server.close();
  };
  return { page, messages, url, close };
}
