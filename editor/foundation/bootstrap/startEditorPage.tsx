import { ignoreStrayClicks } from '@runtime/pages/strayClicks';
import { createRoot } from 'react-dom/client';
import { isDesktop } from '../optionalRequire';
import { installPrivacyFilter } from '../services/privacyFilter';
import { ignoreStrayTyping } from '../window/ignoreStrayTyping';
import { keepKeysInLists } from '../window/keepKeysInLists';
import { type AppRoot, Bootstrapper } from './Bootstrapper';
import { registerServiceWorker } from './registerServiceWorker';
import { markStartupTime } from './startupTimes';

/** What the page is made of. Only the root of the variant that runs is loaded. */
export interface EditorPage<Authentication> {
  createAuthentication(): Authentication;
  loadDesktopRoot(): Promise<AppRoot<Authentication>>;
  loadWebRoot(): Promise<AppRoot<Authentication>>;
  /** The colour behind everything until the theme has loaded. Null leaves the page as dark as it starts. */
  getBackgroundColor(): string | null;
}

export function startEditorPage<Authentication>(page: EditorPage<Authentication>): void {
  installPrivacyFilter();
  ignoreStrayClicks(window);
  ignoreStrayTyping(window);
  keepKeysInLists(window);
  // Some packages ask for it to resolve their paths.
  if (!('process' in globalThis)) Object.assign(globalThis, { process: { cwd: () => '/' } });
  const backgroundColor = page.getBackgroundColor();
  if (backgroundColor) document.body.style.backgroundColor = backgroundColor;

  const container = document.getElementById('root');
  if (container) {
    markStartupTime('rootRenderCall');
    // Error boundaries log what they catch.
    createRoot(container, { onCaughtError() {} }).render(
      <Bootstrapper
        createAuthentication={page.createAuthentication}
        loadAppRoot={isDesktop ? page.loadDesktopRoot : page.loadWebRoot}
      />,
    );
  } else console.error('No root element is defined in the bootstrap page.');

  registerServiceWorker();
}
