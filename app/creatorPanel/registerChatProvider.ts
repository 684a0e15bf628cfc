/** Answers the assistant's chat from the user's own AI provider. The key never reaches a page. */
import { sendEvent } from '../mainChannels';
import type { Feature, MainProcess } from '../mainProcess';
import type { ChatProvider } from './providers/Providers';

export function registerChatProvider(
  { channels, mainWindows }: MainProcess,
  providers: ChatProvider,
): Feature {
  /** The answers that are being written, by window. */
  const running = new Map<number, Map<string, AbortController>>();
  const isConnected = (): boolean => providers.getAccount() !== null;

  channels.handle('ai-provider-is-connected', isConnected);
  providers.onChanged(() => {
    for (const { webContents } of mainWindows) sendEvent(webContents, 'ai-provider-connected', isConnected());
  });

  channels.handle('ai-provider-complete', async ({ window }, requestId, request) => {
    const ofWindow = running.get(window.id) ?? new Map<string, AbortController>();
    running.set(window.id, ofWindow);
    const controller = new AbortController();
    ofWindow.set(requestId, controller);
    try {
      return await providers.complete(request, controller.signal);
    } finally {
      ofWindow.delete(requestId);
    }
  });
  channels.on('ai-provider-cancel', ({ window }, requestId) =>
    running.get(window.id)?.get(requestId)?.abort(),
  );

  return {
    // Nobody would read the answers, but the user would pay for them.
    releaseWindow(windowId) {
      for (const controller of running.get(windowId)?.values() ?? []) controller.abort();
      running.delete(windowId);
    },
  };
}
