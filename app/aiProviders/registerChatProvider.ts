/** Answers the assistant's chat from the user's own AI provider. The key never reaches a page. */
import type { ChannelEvent, WebContents } from '@shell/api';
import { onPageGone, sendEvent } from '../mainChannels';
import type { Feature, MainProcess } from '../mainProcess';
import type { TextGuard } from './guardTexts';
import type { ProviderError } from './ProviderError';
import type { ChatProvider } from './Providers';

export function registerChatProvider(
  { channels, mainWindows }: MainProcess,
  providers: ChatProvider,
  guard: TextGuard,
): Feature {
  /** The answers that are being written, by window. */
  const running = new Map<number, Map<string, AbortController>>();

  channels.handle('ai-provider-get-state', () => providers.getState());
  providers.onChanged(() => {
    for (const { webContents } of mainWindows)
      sendEvent(webContents, 'ai-provider-state', providers.getState());
  });

  channels.handle('ai-provider-complete', async (event, requestId, request) => {
    const { window } = event;
    releaseWithPage(event);
    try {
      guard(window, providers.getAccount()?.provider);
    } catch (error) {
      const { code, message } = error as ProviderError;
      return { error: { code, message } };
    }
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

  /** The windows that are at work in a chat, by the chat's id: two would overwrite what the other adds. */
  const chatOwners = new Map<string, number>();
  channels.handle('ai-chat-claim', (event, chatId) => {
    const { window } = event;
    releaseWithPage(event);
    const owner = chatOwners.get(chatId) ?? window.id;
    chatOwners.set(chatId, owner);
    return owner === window.id;
  });
  const releaseChat = (chatId: string, windowId: number): void => {
    if (chatOwners.get(chatId) === windowId) chatOwners.delete(chatId);
  };
  channels.on('ai-chat-release', ({ window }, chatId) => releaseChat(chatId, window.id));

  const releaseWindow = (windowId: number): void => {
    // Nobody would read the answers, but the user would pay for them.
    for (const controller of running.get(windowId)?.values() ?? []) controller.abort();
    running.delete(windowId);
    for (const chatId of chatOwners.keys()) releaseChat(chatId, windowId);
  };
  const watchedPages = new WeakSet<WebContents>();
  function releaseWithPage({ sender, window }: ChannelEvent): void {
    if (watchedPages.has(sender)) return;
    watchedPages.add(sender);
    onPageGone(sender, () => releaseWindow(window.id));
  }
  return { releaseWindow };
}
