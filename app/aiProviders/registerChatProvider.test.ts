/*
 * Checks that the main process lets go of a page's work when the page loads anew: the running
 * completion is aborted, and the claimed chat becomes free for another window. The fake completion
 * never settles by itself, so the abort signal alone can show that it was given up.
 */
import { expect, it, vi } from 'vitest';
import { createTestProcess } from '../testing/RecordingShell';
import type { ChatProvider } from './Providers';
import { registerChatProvider } from './registerChatProvider';

it('gives up what a page has begun once it loads again', async () => {
  const main = createTestProcess();
  let signal: AbortSignal | undefined;
  const providers = {
    getAccount: () => null,
    onChanged() {},
    complete: vi.fn((_request, givenSignal: AbortSignal) => {
      signal = givenSignal;
      return new Promise(() => {});
    }),
  } as Partial<ChatProvider> as ChatProvider;
  registerChatProvider(main, providers, () => {});
  const [first, second] = [main.shell.windows.create(), main.shell.windows.create()];
  const claim = (window: typeof first) => main.shell.sendFromPage(window, 'ai-chat-claim', 'sea');
  expect(await claim(first)).toBe(true);
  void main.shell.sendFromPage(first, 'ai-provider-complete', 'request', {});
  await vi.waitFor(() => expect(signal).toBeDefined());

  // A navigation inside a subframe leaves the page in place, so the claim must hold. The main
  // frame's navigation below ends it.
  first.pageEvents.emit('did-start-navigation', { url: '', isMainFrame: false, isSameDocument: false });
  expect(await claim(second)).toBe(false);
  first.pageEvents.emit('did-start-navigation', { url: '', isMainFrame: true, isSameDocument: false });
  expect(await claim(second)).toBe(true);
  expect(signal?.aborted).toBe(true);
});
