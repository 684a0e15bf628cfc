/*
 * Gives the components below it the state of the live server and the means to change it. Messages
 * that arrive through the page channels build the list of connected agents, while each request to
 * the server resolves to a status that replaces the last one. Both are merged with the operations
 * into one context value. Without channels, or while a command runs, the children are rendered
 * alone and see the default value of the context, in which nothing is supported.
 */
import type { LiveMcpServerStatus } from '@app/channels';
import { useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { isAiHidden } from '@editor/account/isAiHidden';
import type { PageChannels } from '@foundation/desktopBridge';
import { loadLater } from '@foundation/loadLater';
import { optionalRequire } from '@foundation/optionalRequire';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { type ReactNode, Suspense, useEffect, useMemo, useState } from 'react';
import { type ConnectedAgent, type LiveMcpServer, LiveMcpServerContext } from './LiveMcpServerContext';

const AgentSetupDialog = loadLater(async () => (await import('./AgentSetupDialog')).AgentSetupDialog);

/** Agents seldom close their session, so those that stay silent count as gone. */
const maxSilence = 600_000;
const silenceCheckInterval = 30_000;

/**
 * The name is read from the `initialize` request alone, so any other line gives null. So does a
 * line that isn't JSON or has no `clientInfo`: reading a property of undefined throws, and the
 * catch covers that too.
 */
function readClientName(line: string): string | null {
  try {
    const { method, params } = JSON.parse(line);
    return method === 'initialize' && typeof params.clientInfo.name === 'string'
      ? params.clientInfo.name
      : null;
  } catch {
    return null;
  }
}

function useConnectedAgents(channels: PageChannels): readonly ConnectedAgent[] {
  const [agents, setAgents] = useState<readonly ConnectedAgent[]>([]);
  useEffect(
    () =>
      channels.on('mcp-live-message', ({ sessionId, line }) =>
        setAgents((known) => {
          const knownName = known.find((agent) => agent.sessionId === sessionId)?.clientName ?? null;
          // The agent moves to the front, which keeps the list ordered by last activity. A line
          // without a name keeps the one already known, or else the second message would erase it.
          return [
            { sessionId, clientName: readClientName(line) ?? knownName, lastActivityAt: Date.now() },
            ...known.filter((agent) => agent.sessionId !== sessionId),
          ];
        }),
      ),
    [channels],
  );
  useEffect(
    () =>
      channels.on('mcp-live-session-closed', ({ sessionId }) =>
        setAgents((known) => known.filter((agent) => agent.sessionId !== sessionId)),
      ),
    [channels],
  );
  // The effect depends on this boolean rather than on the list: the timer starts with the first
  // agent and stops after the last, instead of restarting at each message.
  const hasAgents = agents.length > 0;
  useEffect(() => {
    if (!hasAgents) return;
    // An agent is dropped by the first check after 10 minutes of silence, so up to 30 s late.
    const dropSilent = () =>
      setAgents((known) => known.filter((agent) => Date.now() - agent.lastActivityAt < maxSilence));
    const timer = setInterval(dropSilent, silenceCheckInterval);
    return () => clearInterval(timer);
  }, [hasAgents]);
  return agents;
}

function DesktopProvider({ channels, children }: { channels: PageChannels; children: ReactNode }) {
  const [status, setStatus] = useState<LiveMcpServerStatus | null>(null);
  const [isDialogOpen, setIsDialogOpen] = useState(false);
  const connectedAgents = useConnectedAgents(channels);
  const isSupported = !useAuthenticatedUser(isAiHidden);

  const operations = useMemo(() => {
    const store = (request: Promise<LiveMcpServerStatus>) =>
      void request.then(setStatus, (error) => console.error('[MCP] The live server did not answer:', error));
    const refresh = () => store(channels.invoke('mcp-live-server-get-status'));
    return {
      refresh,
      setEnabled: (isEnabled: boolean) => store(channels.invoke('mcp-live-server-set-enabled', isEnabled)),
      resetToken: () => store(channels.invoke('mcp-live-server-reset-token')),
      openSetupDialog() {
        // Another window may have changed the settings.
        refresh();
        setIsDialogOpen(true);
      },
    };
  }, [channels]);
  useEffect(() => operations.refresh(), [operations]);

  const value = useMemo(
    (): LiveMcpServer => ({ ...operations, isSupported, status, connectedAgents }),
    [operations, isSupported, status, connectedAgents],
  );
  return (
    <LiveMcpServerContext value={value}>
      {children}
      {isDialogOpen && (
        <Suspense>
          <AgentSetupDialog onClose={() => setIsDialogOpen(false)} />
        </Suspense>
      )}
    </LiveMcpServerContext>
  );
}

/** Neither a browser nor a process that was started for a command has the server. */
export function LiveMcpServerProvider({ children }: { children: ReactNode }) {
  const channels = optionalRequire('channels');
  if (!channels || EditorWindow.isRunningCommandFromCli()) return children;
  return <DesktopProvider channels={channels}>{children}</DesktopProvider>;
}
