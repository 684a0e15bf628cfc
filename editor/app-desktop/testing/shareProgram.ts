import type { Page } from 'playwright-core';
import { afterAll } from 'vitest';
import type { DesktopEditor } from './openDesktopEditor';

interface RestartableEditor extends DesktopEditor {
  restart(): Promise<void>;
}

/**
 * Opens a program that can also be ended and started again, even after it was killed. The object stays the same, but has
 * other pages then.
 */
export async function openRestartable(open: () => Promise<DesktopEditor>): Promise<RestartableEditor> {
  let { close, ...opened } = await open();
  const editor: RestartableEditor = {
    ...opened,
    async restart() {
      await close();
      ({ close, ...opened } = await open());
      Object.assign(editor, opened);
    },
    close: () => close(),
  };
  return editor;
}

/**
 * Returns what loads the program's page again with what `localStorage` holds by now. Databases stay as they are: whoever
 * is logged in still is.
 */
export async function rememberStorage(program: { page: Page }): Promise<() => Promise<void>> {
  const stored = await program.page.evaluate(() => ({ ...localStorage }));
  return async () => {
    const { page } = program;
    await page.evaluate((stored) => {
      localStorage.clear();
      Object.assign(localStorage, stored);
      // Until it has gone, the page would still store its tabs.
      Storage.prototype.setItem = () => {};
    }, stored);
    await page.reload();
  };
}

/**
 * Waits for the saves of the last test, which would replace the next one's project. "Ctrl+S" goes by way of the main process, and
 * may begin to save only now; it does nothing while this save runs.
 */
export async function endSaves(page: Page): Promise<void> {
  const saveButton = page.locator('#toolbar-save-button:enabled');
  await saveButton.dispatchEvent('click');
  await saveButton.waitFor({ state: 'attached' });
}

interface Program<Arguments extends unknown[]> {
  /** Returns what puts the program back to how it is now. Its arguments are those of the next test. */
  rememberStart(): Promise<(...args: Arguments) => Promise<void>>;
  close(): Promise<void>;
}

/** Lets the tests of a file begin in one program, each as the first one did. */
export function shareProgram<Arguments extends unknown[], Opened extends Program<Arguments>>(
  open: (...args: Arguments) => Promise<Opened>,
): (...args: Arguments) => Promise<Opened> {
  let program: Opened | undefined;
  let startAgain: ((...args: Arguments) => Promise<void>) | undefined;
  afterAll(() => program?.close());
  return async (...args) => {
    if (program) await startAgain?.(...args);
    else {
      program = await open(...args);
      startAgain = await program.rememberStart();
    }
    return program;
  };
}
