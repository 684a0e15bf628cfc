import type { ShellWindow } from '@shell/api';
import type { ExternalEditorInput, ExternalEditorOutput } from '../channels';
import { askBeforeClosing } from '../editorWindows/askBeforeClosing';
import { load } from '../loadPage';
import { channelsOf, sendEvent } from '../mainChannels';
import type { Feature, MainProcess } from '../mainProcess';
import { keepPageInWindow, openOutsideInstead } from '../outsideLinks';

interface OpenEditor {
  input: ExternalEditorInput;
  /** The last one that was saved: it is the response when the window closes. */
  output: ExternalEditorOutput | null;
}

/** Images, sounds and dialogues are edited in windows of their own, one for each request. */
export function registerExternalEditors(
  main: MainProcess,
  /** Whether the windows that belong to an editor window start with their developer tools. */
  hasDevTools: (editorWindow: ShellWindow) => boolean,
  /** The open windows, by the editor window that waits for each. */
  windows: Map<ShellWindow, ShellWindow>,
): Feature {
  const { shell, channels, log } = main;
  /** By the id of the page. */
  const openEditors = new Map<number, OpenEditor>();

  for (const key of ['tessel', 'chirp', 'parley'] as const)
    channels.handle(`${key}-load`, ({ window: parentWindow }, input) => {
      const editor: OpenEditor = { input, output: null };
      const window = createWindow(main, parentWindow);
      openEditors.set(window.webContents.id, editor);
      windows.set(parentWindow, window);
      const path = `/external/${key}/${key}-index.html`;
      load({ shell, window, path, devTools: hasDevTools(parentWindow) }).catch((error) =>
        log.error(`The external editor ${key} could not be loaded:`, error),
      );
      return new Promise((resolve) => {
        window.on('closed', () => {
          openEditors.delete(window.webContents.id);
          if (windows.get(parentWindow) === window) windows.delete(parentWindow);
          resolve(editor.output);
        });
      });
    });

  channels.on('external-editor-ready', ({ sender, window }) => {
    const editor = openEditors.get(sender.id);
    if (!editor) return;
    sendEvent(sender, 'open-external-editor-input', editor.input);
    window.show();
  });

  channels.on('save-external-editor-output', ({ sender }, output) => {
    const editor = openEditors.get(sender.id);
    if (editor) editor.output = output;
  });

  return {};
}

function createWindow(main: MainProcess, parent: ShellWindow): ShellWindow {
  const { width, height } = parent.getBounds();
  const window = main.shell.windows.create({
    parent,
    modal: true,
    width: Math.floor(width * 0.7),
    height: Math.floor(height * 0.9),
    backgroundColor: '#000000',
    bridge: { channels: channelsOf('external editor'), services: ['window'] },
  });
  window.removeMenu();
  askBeforeClosing(main, window);
  keepPageInWindow(main, window.webContents);
  window.webContents.setWindowOpenHandler(({ url }) => openOutsideInstead(main, url));
  return window;
}
