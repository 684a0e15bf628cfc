import { optionalRequire } from '@foundation/optionalRequire';
import { getPageWidth } from '@foundation/window/pageWidth';

let request: Promise<unknown> | undefined;

/** Opens the panel of the AI creator in this window, or closes it. Clicks while it opens are ignored. */
export async function toggleCreatorPanel(): Promise<void> {
  if (request) return;
  request = optionalRequire('channels')?.invoke('ai-create-game');
  try {
    await request;
  } finally {
    request = undefined;
  }
}

/** Closes the panel, also one that is still opening. */
export async function closeCreatorPanel(): Promise<void> {
  await request?.catch(() => {});
  if (getPageWidth() < window.innerWidth) await toggleCreatorPanel();
}
