/*
 * Connects the pages' requests to one set of preview servers, keyed by the id of the editor window
 * that asks. A page sends an event and later gets a matching `-done` event: its error comes first,
 * with null in its place when parameters follow. The servers also stop when their window is
 * released or the app stops.
 */
import { findLocalIp } from '../localNetwork/findLocalIp';
import { sendEvent } from '../mainChannels';
import type { Feature, MainProcess } from '../mainProcess';
import { getPreviewCertificate } from './getPreviewCertificate';
import { PreviewFolderServers } from './PreviewFolderServers';

/** Lets the devices of the local network play an exported preview. */
export function registerPreviewFolder({ shell, channels, log }: MainProcess): Feature {
  const servers = new PreviewFolderServers(() => getPreviewCertificate(shell.app.getPath('userData')));

  channels.on('serve-folder', async ({ sender, window }, request) => {
    log.info(`Received event serve-folder from window ${window.id}:`, request);
    try {
      // The id comes after the spread, so a request can't name the server of another window.
      const parameters = await servers.serveFolder({ ...request, windowId: window.id });
      sendEvent(sender, 'serve-folder-done', null, parameters);
    } catch (error) {
      sendEvent(sender, 'serve-folder-done', error as Error);
    }
  });

  channels.on('stop-server', async ({ sender, window }) => {
    log.info(`Received event stop-server from window ${window.id}.`);
    try {
      await servers.stopServer(window.id);
      sendEvent(sender, 'stop-server-done');
    } catch (error) {
      sendEvent(sender, 'stop-server-done', error as Error);
    }
  });

  channels.on('get-local-network-ip', ({ sender }) => sendEvent(sender, 'local-network-ip', findLocalIp()));

  return {
    releaseWindow: (windowId) => servers.stopServer(windowId),
    stop: () => servers.stopAllServers(),
  };
}
