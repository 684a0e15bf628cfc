/** Where links lead that leave a window: to the system's own programs. */
import type { WebContents } from '@shell/api';
import type { MainProcess } from './mainProcess';

type Means = Pick<MainProcess, 'shell' | 'log'>;

const allowedSchemes = ['http:', 'https:', 'mailto:'];

/**
 * Opens a link that a page leads to. Pages show content of strangers, such as games: an address of another scheme could
 * start a program of this computer, so it is refused.
 */
export function openOutsideLink({ shell, log }: Means, url: string): void {
  if (URL.canParse(url) && allowedSchemes.includes(new URL(url).protocol))
    shell.system.openExternal(url).catch((error) => log.error(`Could not open ${url}:`, error));
  else log.warn(`Refused to open ${url.slice(0, 200)}: only web and mail addresses are opened.`);
}

/** The page never leaves its window for another one. */
export function keepPageInWindow(means: Means, webContents: WebContents): void {
  webContents.on('will-navigate', (event, url) => {
    if (url === webContents.getURL()) return;
    event.preventDefault();
    means.log.info('Opening in browser (because of will-navigate):', url);
    openOutsideLink(means, url);
  });
}

/** What to answer to a page that wants a window which it may not have. */
export function openOutsideInstead(means: Means, url: string): { action: 'deny' } {
  means.log.info(`Opening in browser (because of new window): ${url}`);
  openOutsideLink(means, url);
  return { action: 'deny' };
}
