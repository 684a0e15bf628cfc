import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { type Browser, type BrowserContextOptions, chromium, type Page } from 'playwright-core';
import { build, preview } from 'vite';

export interface GalleryOptions extends BrowserContextOptions {
  theme?: string;
  section: string;
  rows?: number;
}

export interface Gallery {
  browser: Browser;
  open: (options: GalleryOptions) => Promise<Page>;
  close: () => Promise<void>;
}

/** Builds the gallery as the editor page is built, and opens it in a real browser. */
export async function openGallery(): Promise<Gallery> {
  const outDir = await mkdtemp(join(tmpdir(), 'widget-gallery-'));
  const config = {
    configFile: fileURLToPath(new URL('./vite.config.ts', import.meta.url)),
    logLevel: 'warn' as const,
    mode: 'production',
    build: { outDir, emptyOutDir: true, reportCompressedSize: false, chunkSizeWarningLimit: 5000 },
  };
  // The test runner says "test" here, for which React is built with its slow checks.
  const { NODE_ENV } = process.env;
  process.env['NODE_ENV'] = 'production';
  await build(config);
  process.env['NODE_ENV'] = NODE_ENV;
  const server = await preview({ ...config, preview: { port: 0, host: '127.0.0.1' } });
  const browser = await chromium.launch({
    executablePath: process.env['KELVARO_BROWSER'] ?? '/usr/bin/chromium',
    args: process.getuid?.() === 0 ? ['--no-sandbox'] : [],
  });

  return {
    browser,
    async open({ theme = 'Vacuum', section, rows = 300, ...contextOptions }) {
      const context = await browser.newContext({ viewport: { width: 1200, height: 900 }, ...contextOptions });
      context.setDefaultTimeout(10_000);
      const page = await context.newPage();
      const url = new URL(server.resolvedUrls!.local[0]!);
      url.search = new URLSearchParams({ theme, section, rows: String(rows) }).toString();
      await page.goto(url.href);
      await page.waitForSelector('main');
      return page;
    },
    async close() {
      await browser.close();
      await server.close();
      await rm(outDir, { recursive: true, force: true });
    },
  };
}
