import type { ShellWindow } from '@shell/api';
import { sendEvent } from '../mainChannels';
import type { MainProcess } from '../mainProcess';

/** The page prevents closing while there are changes that would be lost: the user is asked what to do with them. */
export function askBeforeClosing(
  { shell }: Pick<MainProcess, 'shell'>,
  window: ShellWindow,
  /** A window on top of this one that has to be closed first. */
  getTopWindow: () => ShellWindow | undefined = () => undefined,
): void {
  let isAsking = false;
  window.webContents.on('will-prevent-unload', async () => {
    const top = getTopWindow();
    if (top) return top.close();
    if (isAsking) return;
    isAsking = true;
    const answer = await shell.dialog.showMessageBox(window, {
      type: 'question',
      message: 'Save the changes before closing?',
      detail: "What you changed since the last save is lost when you don't save it.",
      buttons: ['Save', "Don't save", 'Cancel'],
      defaultId: 0,
      cancelId: 2,
    });
    isAsking = false;
    if (answer === 0) sendEvent(window.webContents, 'save-and-close');
    else if (answer === 1) window.destroy();
  });
}
