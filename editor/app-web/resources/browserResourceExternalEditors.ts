import type { ExternalEditorInput, ExternalEditorOutput } from '@app/channels';
import { makeResourceExternalEditors } from '@editor/resources/externalEditors/externalEditors';
import { cloudStorageProviderName } from '@editor/storage/storageProviderNames';
import { delay } from '@foundation/async/delay';
import { t } from '@foundation/i18n';
import { showWarningBox } from '@foundation/messageBoxes';
import { openBrowserPopup } from '../openBrowserPopup';

/** In milliseconds. No event says that another window was closed. */
const pollInterval = 300;
const longestLoading = 10_000;

let windowsCount = 0;

/** In popups. What is saved there is uploaded, so the project must be in the cloud. */
export const browserResourceExternalEditors = makeResourceExternalEditors(async (editor, options) => {
  const warn = (message: string) => showWarningBox(message, { delayToNextTick: true });
  if (options.getStorageProvider().internalName !== cloudStorageProviderName) {
    warn(
      t(
        'You need to save this project as a cloud project to use this editor. Please save your project and try again.',
      ),
    );
    return null;
  }
  // Before anything is awaited: browsers only allow popups right after a click.
  const editorWindow = openBrowserPopup(`VarnothExternalEditor${windowsCount++}`, 800, 600);
  if (!editorWindow) {
    warn(t("Can't open the external editor because of browser restrictions."));
    return null;
  }
  try {
    const { launchExternalEditor } = await import('@editor/resources/externalEditors/launchExternalEditor');
    return await launchExternalEditor(editor, options, (input) =>
      openExternalEditorInWindow(editorWindow, editor.name, input, options.signal),
    );
  } finally {
    closeAtOnce(editorWindow);
  }
});

/** Closes it without the question that its page asks about changes. */
function closeAtOnce(editorWindow: Window): void {
  try {
    editorWindow.onbeforeunload = null;
  } catch {
    // It shows another website by now.
  }
  editorWindow.close();
}

/** Resolves when the window has closed, with what was saved last, or with null. */
async function openExternalEditorInWindow(
  editorWindow: Window,
  editorName: string,
  input: ExternalEditorInput,
  signal: AbortSignal,
): Promise<ExternalEditorOutput | null> {
  const { origin, href } = window.location;
  const listening = new AbortController();
  let output: ExternalEditorOutput | null = null;
  const onMessage = (event: MessageEvent): void => {
    // The window may show another website by now.
    if (event.source !== editorWindow || event.origin !== origin) return;
    const { id, payload } = event.data ?? {};
    if (id === 'external-editor-ready')
      editorWindow.postMessage({ id: 'open-external-editor-input', payload: input }, origin);
    else if (id === 'save-external-editor-output') output = payload;
    else if (id === 'close') editorWindow.close();
    else console.warn('Ignoring malformed message data from the external editor window.');
  };
  try {
    window.addEventListener('message', onMessage, { signal: listening.signal });
    // Nobody would take what is saved there later.
    window.addEventListener('pagehide', () => closeAtOnce(editorWindow), { signal: listening.signal });
    const latestStart = Date.now() + longestLoading;
    signal.throwIfAborted();
    editorWindow.location.href = new URL(`external/${editorName}/${editorName}-index.html`, href).href;
    while (!editorWindow.closed) {
      await delay(pollInterval);
      signal.throwIfAborted();
      if (Date.now() > latestStart && !hasLoaded(editorWindow))
        throw new Error(`The page of the external editor "${editorName}" could not be loaded.`);
    }
    return output;
  } finally {
    listening.abort();
  }
}

/** Until its page arrives, a window is blank. If that fails, the browser shows a page that can't be accessed. */
function hasLoaded({ location }: Window): boolean {
  try {
    return location.protocol !== 'about:';
  } catch {
    return false;
  }
}
