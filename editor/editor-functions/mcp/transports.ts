/** The page's ends of the two transports. The main process relays their lines. */
import type { PageChannels } from '@foundation/desktopBridge';
import type { EditorHost } from '../EditorHost';
import { runEditorFunctionCalls } from '../runEditorFunctionCalls';
import { createMcpMessageHandler, type McpMessageHandler } from './createMcpMessageHandler';
import type { McpServerHandlers } from './McpServer';
import { makeLookupTools, makeProjectCreationTools } from './serverTools';

/** The handshake, the lists and the server's own tools are answered at once. Editor functions and saving wait for `ready`, or fail with its error. */
export function serveMcpOverStdio(
  channels: PageChannels,
  host: EditorHost,
  isReadOnly: boolean,
  ready: Promise<void>,
): void {
  // There is no `getOpenedProject` here, so calls over stdio aren't checked for a missing or
  // changed project.
  const handlers: McpServerHandlers = {
    transport: 'stdio',
    isReadOnly,
    serverTools: makeLookupTools(host),
    // If `ready` rejects, every call fails with that same error, and the function never starts.
    runEditorFunctionCalls: (calls, options) =>
      ready.then(() => runEditorFunctionCalls(host, calls, options)),
    saveProject: (options) => ready.then(() => host.saveProject(options)),
  };
  const { receive } = createMcpMessageHandler({
    handlers,
    send: (text) => channels.send('mcp-send', text),
  });
  // The listener must be in place before `mcp-ready` is sent, or a line that arrives right after
  // that signal could be lost.
  channels.on('mcp-message', receive);
  channels.send('mcp-ready');
}

export interface HttpSessions {
  receive(sessionId: string, line: string): void;
  close(sessionId: string): void;
}

/**
 * All sessions share these handlers and so work on the same opened project, but each session id
 * has its own message handler.
 */
export function makeHttpSessions(channels: PageChannels, host: EditorHost): HttpSessions {
  const handlers: McpServerHandlers = {
    transport: 'http',
    isReadOnly: false,
    serverTools: [...makeLookupTools(host), ...makeProjectCreationTools(host)],
    runEditorFunctionCalls: (calls, options) => runEditorFunctionCalls(host, calls, options),
    saveProject: host.saveProject,
    getOpenedProject: host.getOpenedProject,
  };
  const sessions = new Map<string, McpMessageHandler>();
  return {
    receive(sessionId, line) {
      // The first line with an id creates its session, and so does a line that arrives after
      // `close`, which then starts afresh. Answers carry the id so that they can be matched to
      // their session.
      const session =
        sessions.get(sessionId) ??
        createMcpMessageHandler({
          handlers,
          send: (text) => channels.send('mcp-live-send', { sessionId, text }),
        });
      sessions.set(sessionId, session);
      session.receive(line);
    },
    // Does nothing for an unknown id, so closing twice is harmless.
    close(sessionId) {
      sessions.get(sessionId)?.close();
      sessions.delete(sessionId);
    },
  };
}
