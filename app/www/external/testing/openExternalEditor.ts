import type { FrameLocator, Page } from 'playwright-core';
import type { EditorSite } from '../../../../editor/foundation/testing/openEditorPage';
import { withoutPreloading } from '../../../../editor/foundation/testing/withoutPreloading';
import type { ExternalEditorInput, ExternalEditorOutput } from '../../../channels';

export interface OpenedEditor {
  /** The page with the header bar. */
  page: Page;
  /** The editor inside. */
  editor: FrameLocator;
  /** Clicks the button of that name, or presses a key, and returns what came back when the window has closed. */
  closeWith(buttonOrKey: string): Promise<ExternalEditorOutput | null>;
}

/** Opens an external editor from the editor page, in a browser, as the web variant does. */
export async function openExternalEditor(
  site: EditorSite,
  key: string,
  input: ExternalEditorInput,
): Promise<OpenedEditor> {
  const opener = await withoutPreloading(await site.context.newPage());
  await opener.goto(site.url);
  const opened = opener.waitForEvent('popup');
  const result = opener.evaluateHandle(
    ([address, input]) => {
      const editor = window.open(address);
      const result: { output: ExternalEditorOutput | null } = { output: null };
      addEventListener('message', ({ source, data: { id, payload } }) => {
        if (source !== editor) return;
        if (id === 'external-editor-ready')
          editor?.postMessage({ id: 'open-external-editor-input', payload: input }, location.origin);
        if (id === 'save-external-editor-output') result.output = payload;
        if (id === 'close') editor?.close();
      });
      return result;
    },
    [`external/${key}/${key}-index.html`, input] as const,
  );
  const page = await opened;
  await page.getByRole('button', { name: 'Save' }).waitFor();
  return {
    page,
    editor: page.frameLocator(`#${key}-frame`),
    closeWith: async (buttonOrKey) => {
      const closed = page.waitForEvent('close');
      const press = buttonOrKey.includes('+')
        ? page.keyboard.press(buttonOrKey)
        : page.getByRole('button', { name: buttonOrKey, exact: true }).click();
      // The page can close before it answers.
      await Promise.all([closed, press.catch(() => {})]);
      const { output } = await (await result).jsonValue();
      await opener.close();
      return output;
    },
  };
}
