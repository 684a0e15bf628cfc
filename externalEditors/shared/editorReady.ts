/** How an embedded editor hands itself over to the page around it. Both come from the same place. */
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

/** Loads an editor into a frame, and gives it once it can be used. */
export const loadEditor = <Editor>(key: string, frame: HTMLIFrameElement, address: string): Promise<Editor> =>
  new Promise((resolve) => {
    addEventListener(`${key}Ready`, (event) => resolve((event as EditorReadyEvent<Editor>).editor), {
      once: true,
    });
    frame.src = address;
  });
