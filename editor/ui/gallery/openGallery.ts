import { openTestPages } from '@foundation/testing/openTestPages';
import type { Browser, BrowserContextOptions, Page } from 'playwright-core';

export interface GalleryOptions extends BrowserContextOptions {
  theme?: string;
  /** Everything, unless it is given. */
  section?: string;
  rows?: number;
}

export interface Gallery {
  browser: Browser;
  open: (options: GalleryOptions) => Promise<Page>;
  close: () => Promise<void>;
}

/** Opens the gallery in a real browser. */
export async function openGallery(): Promise<Gallery> {
  const { browser, open, close } = await openTestPages(new URL('./vite.config.ts', import.meta.url));
  return {
    browser,
    async open({ theme = 'Vacuum', section, rows = 300, ...contextOptions }) {
      const page = await open({ theme, rows: String(rows), ...(section && { section }) }, contextOptions);
      await page.waitForSelector('main');
      return page;
    },
    close,
  };
}
