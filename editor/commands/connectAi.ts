import { optionalRequire } from '@foundation/optionalRequire';
import type { CommandManager } from './CommandManager';

/**
 * Opens the panel of the AI creator in this window, or closes it. Where there is none, the user's own agent can still
 * connect to the editor.
 */
export async function connectAi(commandManager: CommandManager): Promise<void> {
  const hasPanel = await optionalRequire('channels')?.invoke('ai-create-game');
  if (!hasPanel) commandManager.getNamedCommand('CONNECT_AI_AGENT')?.handler?.();
}
