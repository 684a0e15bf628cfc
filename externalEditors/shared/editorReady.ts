/** What every editor offers to the page that embeds it. */
export interface EmbeddedEditor {
  /** Whether the user has changed what was opened. */
  hasChanges(): boolean;
}

/** How an embedded editor exposes its API to the parent page. Both have the same origin. */
class EditorReadyEvent<Editor> extends Event {
  constructor(
    key: string,
    readonly editor: Editor,
  ) {
    super(`${key}Ready`);
  }
}

export const announceEditor = <Editor>(key: string, editor: Editor): void =>
  void window.parent.dispatchEvent(new EditorReadyEvent(key, editor));

/** Loads an editor into an iframe, and resolves with its API once it is ready. */
export const loadEditor = <Editor>(key: string, frame: HTMLIFrameElement, address: string): Promise<Editor> =>
  new Promise((resolve) => {
    addEventListener(`${key}Ready`, (event) => resolve((event as EditorReadyEvent<Editor>).editor), {
      once: true,
    });
    frame.src = address;
  });
