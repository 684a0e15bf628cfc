import { join } from 'node:path';
import { onPageGone, sendEvent } from '../mainChannels';
import type { Feature, MainProcess } from '../mainProcess';
import { LocalFilesystemWatcher } from './LocalFilesystemWatcher';
import { LocalVNRTDevelopmentWatcher } from './LocalVNRTDevelopmentWatcher';

/** Where the build puts the game runtime: beside the folder of the main process. */
const runtimeFolder = join(import.meta.dirname, '..', 'Runtime');

/** Notifies pages of changed files: of the project that a page has open, and of the game runtime. */
export function registerWatchers({ channels, mainWindows, log }: MainProcess): Feature {
  const projects = new LocalFilesystemWatcher(log);
  channels.handle('local-filesystem-watcher-setup', async ({ sender }, folder, options) => {
    const tellPage = (path: string) => sendEvent(sender, 'project-file-changed', path);
    const subscription = projects.setupWatcher(folder, tellPage, options);
    const stop = () => {
      for (const stopListening of listeners) stopListening();
      subscription.then(
        (subscriptionId) => projects.disableWatcher(subscriptionId),
        () => {},
      );
    };
    const listeners = [sender.on('destroyed', stop), onPageGone(sender, stop)];
    return subscription;
  });
  channels.handle('local-filesystem-watcher-disable', async (_, subscriptionId) => {
    if (!(await projects.disableWatcher(subscriptionId))) log.info('No watcher subscription to disable.');
  });

  const runtime = new LocalVNRTDevelopmentWatcher(runtimeFolder, log, () => {
    log.info('Notifying all editor windows that the VNRT runtime has been updated.');
    for (const { webContents } of mainWindows)
      sendEvent(webContents, 'local-vnrt-development-watcher-runtime-updated', null);
  });
  channels.on('setup-local-vnrt-development-watcher', () => runtime.setup());
  channels.on('close-local-vnrt-development-watcher', () => void runtime.close());
  return {};
}
