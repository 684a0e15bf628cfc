/** The script that connects previews to the editor. Published games don't have it. */
import { addGameCompanion, type GamePage } from '../engine';
import type { AbstractDebuggerClient } from './AbstractDebuggerClient';
import { reportConsole } from './reportConsole';
import { WebSocketDebuggerClient } from './WebSocketDebuggerClient';
import { WindowMessageDebuggerClient } from './WindowMessageDebuggerClient';

export { AbstractDebuggerClient, registerDebuggerCommands } from './AbstractDebuggerClient';
export { moveChangedInstance } from './hotReload/moveChangedInstance';
export type { DebuggerMessage } from './messages';

function connect(page: GamePage): AbstractDebuggerClient | null {
  const { debuggerConnection } = page.game.options;
  if (!debuggerConnection) return null;
  if (debuggerConnection.kind === 'webSocket') return new WebSocketDebuggerClient(page, debuggerConnection);
  return new WindowMessageDebuggerClient(page);
}

let client: AbstractDebuggerClient | null = null;
/** The debugger connection of this page, for other scripts that talk with the editor. */
export const getDebuggerClient = (): AbstractDebuggerClient | null => client;

addGameCompanion((page) => {
  client = connect(page);
  if (client && page.game.options.debuggerConnection?.kind !== 'minimal') reportConsole(client);
});
