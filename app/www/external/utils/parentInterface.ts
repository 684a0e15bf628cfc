/**
 * How an integration page talks to the editor window that opened it: over the desktop shell's channels where the
 * page has them, else with messages to its opener.
 */
import type { ChannelArguments } from '../../../channels';

type ToParent = 'external-editor-ready' | 'save-external-editor-output';
type FromParent = 'open-external-editor-input' | 'save-and-close';

interface ParentInterface {
  closeWindow(): void;
  sendMessageToParentEditor<Id extends ToParent>(id: Id, ...payload: ChannelArguments<Id>): void;
  onMessageFromParentEditor<Id extends FromParent>(
    id: Id,
    callback: (...payload: ChannelArguments<Id>) => void,
  ): void;
}

const throughShell = (shell: NonNullable<typeof desktopShell>): ParentInterface => ({
  // Sent on the same channel as the messages, after them: otherwise a large drawing would still be in flight when the
  // page closes.
  closeWindow: () => void shell.services.window.promises.close().catch(() => {}),
  sendMessageToParentEditor: (id, ...payload) => shell.send(id, ...payload),
  onMessageFromParentEditor: (id, callback) => void shell.on(id, callback),
});

function throughOpener(opener: Window | null): ParentInterface {
  const post = (id: string, payload?: unknown): void => {
    if (opener) opener.postMessage({ id, payload }, location.origin);
    else console.error(`Unable to send message ${id} to the main editor.`);
  };
  return {
    closeWindow: () => post('close'),
    sendMessageToParentEditor: post,
    onMessageFromParentEditor: (id, callback) =>
      addEventListener('message', ({ source, origin, data }) => {
        // Any website can open this page.
        const isFromEditor = opener && source === opener && origin === location.origin;
        if (isFromEditor && data?.id === id) callback(data.payload);
      }),
  };
}

const parentInterface = globalThis.desktopShell
  ? throughShell(globalThis.desktopShell)
  : throughOpener(window.opener);
export const { closeWindow, sendMessageToParentEditor, onMessageFromParentEditor } = parentInterface;

/** The window takes the title of its page, in the desktop application too. */
export const setTitle = (title: string): void => {
  document.title = title;
};
