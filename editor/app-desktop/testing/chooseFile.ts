import type { DesktopEditor } from './openDesktopEditor';

/** Chooses a file to open or to write, in the program's own window for it: `KELVARO_DIALOGS=windows` lets tests see it. */
export async function chooseFile(
  { waitForPage }: Pick<DesktopEditor, 'waitForPage'>,
  file: string,
): Promise<void> {
  const chooser = await waitForPage(async (each) => (await each.locator('input[name=go]').count()) > 0);
  await chooser.waitForLoadState();
  const name = chooser.locator('input[type=text][name=name]');
  if (await name.count()) await name.fill(file);
  else {
    await chooser.keyboard.press('Control+l');
    await chooser.fill('input[name=go]', file);
  }
  // The window may close before it has answered.
  await chooser.keyboard.press('Enter').catch(() => {});
}
