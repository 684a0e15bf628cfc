import type { WebContents } from '@shell/api';
import type { AppArguments } from '../channels';
import type { EditorWindows } from '../editorWindows/EditorWindows';
import { onPageGone, sendEvent } from '../mainChannels';
import type { MainProcess } from '../mainProcess';
import { parseDeepLink } from './parseDeepLink';

const longestLogged = 200;

/**
 * Brings an editor window to the front when a deep link arrives, and hands it the starter template that the link
 * names, as soon as its page can open one.
 */
export function registerDeepLinks(
  { shell, channels, log }: MainProcess,
  windows: EditorWindows,
  templatesFolder: string,
  makeArguments: () => AppArguments,
): {
  /** Parses and logs a link. Null if it is to be ignored. */
  readDeepLink(url: string): { templateSlug: string | null } | null;
  handleDeepLink(url: string): void;
} {
  /** Pages that can open templates, and the templates that wait for the others. */
  const readyPages = new Set<WebContents>();
  const waitingTemplates = new WeakMap<WebContents, string>();

  channels.handle('deep-link-renderer-ready', ({ sender, window }) => {
    if (!readyPages.has(sender)) {
      readyPages.add(sender);
      const stop = onPageGone(sender, () => forget());
      const forget = (): void => {
        readyPages.delete(sender);
        stop();
      };
      sender.on('destroyed', forget);
    }
    // The page has read the template that the window was opened with: after a reload it must not open it again.
    delete windows.getArguments(window)?.['create-from-example'];
    const template = waitingTemplates.get(sender) ?? null;
    waitingTemplates.delete(sender);
    return template;
  });

  const readDeepLink = (url: string): { templateSlug: string | null } | null => {
    const link = parseDeepLink(url, templatesFolder);
    log.info(`${link ? 'Deep' : 'Ignored deep'} link: ${url.slice(0, longestLogged)}`);
    return link;
  };

  return {
    readDeepLink,
    handleDeepLink(url) {
      const link = readDeepLink(url);
      if (!link) return;
      const { templateSlug } = link;
      const window = windows.getTargetWindow();
      if (!window) {
        const args = makeArguments();
        windows.createNewWindow(templateSlug ? { ...args, 'create-from-example': templateSlug } : args);
        return;
      }
      if (window.isMinimized()) window.restore();
      window.show();
      window.focus();
      shell.app.focus();
      if (!templateSlug) return;
      if (readyPages.has(window.webContents))
        sendEvent(window.webContents, 'deep-link-open-template', templateSlug);
      else waitingTemplates.set(window.webContents, templateSlug);
    },
  };
}
