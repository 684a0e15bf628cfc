import { optionalRequire } from '@foundation/optionalRequire';

let isRunning = false;

/** Opens the panel of the AI creator in this window, or closes it. Clicks while it opens are ignored. */
export async function connectAi(): Promise<void> {
  if (isRunning) return;
  isRunning = true;
  try {
    await optionalRequire('channels')?.invoke('ai-create-game');
  } finally {
    isRunning = false;
  }
}
