/** Opens links that leave a window in the system's own programs. */
import type { WebContents } from '@shell/api';
import type { MainProcess } from './mainProcess';

type Means = Pick<MainProcess, 'shell' | 'log'>;

const allowedSchemes = ['http:', 'https:', 'mailto:'];
const isAllowed = (url: string): boolean =>
  URL.canParse(url) && allowedSchemes.includes(new URL(url).protocol);

/** Opens a link that the user has clicked in the editor. Projects and extensions bring links along, too. */
export async function openClickedLink({ shell }: Pick<Means, 'shell'>, url: string): Promise<void> {
  if (!isAllowed(url)) throw new Error('only web and mail addresses are opened');
  await shell.system.openExternal(url);
}

/** For the log. What follows the path may hold a token. */
const describe = (url: string): string => url.replace(/[?#].*$/s, '').slice(0, 200);

/** Each link starts a program, and a game may ask for one in every frame. */
const limit = { links: 5, milliseconds: 10_000 };
/** When the latest links were asked for. */
const recentLinks = new WeakMap<Means['shell'], number[]>();

function isWithinLimit({ shell }: Means): boolean {
  const now = Date.now();
  const times = (recentLinks.get(shell) ?? []).filter((time) => now - time < limit.milliseconds);
  // Refused ones count too, so that a page that never stops asking gets no more.
  recentLinks.set(shell, [...times, now].slice(-limit.links));
  return times.length < limit.links;
}

/**
 * Opens a link that a page leads to. Pages show untrusted content, such as games: a URL of another scheme could start a
 * program of this computer, so it is refused.
 */
export function openOutsideLink(means: Means, url: string): void {
  const { shell, log } = means;
  if (!isAllowed(url)) log.warn(`Refused to open ${describe(url)}: only web and mail addresses are opened.`);
  else if (!isWithinLimit(means))
    log.warn(`Refused to open ${describe(url)}: too many links in a short time.`);
  else shell.system.openExternal(url).catch((error) => log.error(`Could not open ${describe(url)}:`, error));
}

/** Prevents the page from navigating away. */
export const keepPageInWindow = (means: Means, webContents: WebContents): void =>
  openNavigationsOutside(means, webContents, (url, current) => url === current);

/** Lets the page navigate only to others of its own site. */
export const keepSiteInWindow = (means: Means, webContents: WebContents): void =>
  openNavigationsOutside(
    means,
    webContents,
    (url, current) => URL.canParse(url) && new URL(url).origin === new URL(current).origin,
  );

function openNavigationsOutside(
  means: Means,
  webContents: WebContents,
  mayStay: (url: string, current: string) => boolean,
): void {
  webContents.on('will-navigate', (event, url) => {
    if (mayStay(url, webContents.getURL())) return;
    event.preventDefault();
    means.log.info('Opening in browser (because of will-navigate):', describe(url));
    openOutsideLink(means, url);
  });
}

/** The response to a page's request for a window that it may not open. */
export function openOutsideInstead(means: Means, url: string): { action: 'deny' } {
  means.log.info(`Opening in browser (because of new window): ${describe(url)}`);
  openOutsideLink(means, url);
  return { action: 'deny' };
}
