import type { MainProcess } from './mainProcess';

const allowedSchemes = ['http:', 'https:', 'mailto:'];

/**
 * Opens a link that a page leads to with the system's own program. Pages show content of strangers, such as games:
 * an address of another scheme could start a program of this computer, so it is refused.
 */
export function openOutsideLink({ shell, log }: Pick<MainProcess, 'shell' | 'log'>, url: string): void {
  if (URL.canParse(url) && allowedSchemes.includes(new URL(url).protocol))
    shell.system.openExternal(url).catch((error) => log.error(`Could not open ${url}:`, error));
  else log.warn(`Refused to open ${url.slice(0, 200)}: only web and mail addresses are opened.`);
}
