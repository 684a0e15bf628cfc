import type { LiveMcpServerStatus } from '@app/channels';
import { t } from '@foundation/i18n';
import { createContext } from 'react';

export interface ConnectedAgent {
  sessionId: string;
  clientName: string | null;
  lastActivityAt: number;
}

/** The server through which outside agents reach the project of this window. */
export interface LiveMcpServer {
  /** Neither in a browser, nor for students without AI. */
  isSupported: boolean;
  /** Null until the main process has answered. */
  status: LiveMcpServerStatus | null;
  setEnabled(isEnabled: boolean): void;
  resetToken(): void;
  /** Most recently active first. */
  connectedAgents: readonly ConnectedAgent[];
  openSetupDialog(): void;
}

export const LiveMcpServerContext = createContext<LiveMcpServer>({
  isSupported: false,
  status: null,
  setEnabled() {},
  resetToken() {},
  connectedAgents: [],
  openSetupDialog() {},
});

const displayNames = new Map([
  ['claude-code', 'Claude Code'],
  ['cursor', 'Cursor'],
]);

const getAgentDisplayName = (clientName: string | null): string | null =>
  clientName ? (displayNames.get(clientName.toLowerCase()) ?? clientName) : null;

export const listAgentNames = (agents: readonly ConnectedAgent[]): string =>
  [...new Set(agents.map(({ clientName }) => getAgentDisplayName(clientName) ?? t('AI agent')))].join(', ');
