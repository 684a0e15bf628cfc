import type { Project } from '@core/library';
import { type ComponentType, createContext } from 'react';

/** The tabs that the token platform adds to the project properties. */
export interface TokenPanels {
  /**
   * Edits the project's extension properties in place, so that Cancel restores them. `onChange` makes the change: answers
   * of the platform can come after the dialog was closed.
   */
  BlockchainSettingsPanel: ComponentType<{ project: Project; onChange(change: () => void): void }>;
  GameEconomyPanel: ComponentType<{ project: Project }>;
}

/** The dialog shows their tabs for projects that have a games platform. */
export const TokenPanelsContext = createContext<TokenPanels | null>(null);
