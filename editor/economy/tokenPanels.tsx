/*
 * Provides the panels of the project properties that deal with the games platform. Their code is
 * loaded on demand, and guard wraps each one, so that a placeholder shows during loading and an
 * error while rendering stays inside the panel.
 */
import type { TokenPanels } from '@editor/project-settings/TokenPanelsContext';
import { t } from '@foundation/i18n';
import { loadLater } from '@foundation/loadLater';
import { ErrorBoundary } from '@ui/errors/ErrorBoundary';
import { LoadingPlaceholder } from '@ui/status/LoadingPlaceholder';
import { type ComponentType, Suspense } from 'react';

/**
 * Created once at module level: a lazy component made during a render would be a new type each
 * time and lose its state.
 */
const BlockchainSettingsPanel = loadLater(
  async () => (await import('./blockchain/BlockchainSettingsPanel')).BlockchainSettingsPanel,
);
const GameEconomyPanel = loadLater(async () => (await import('./GameEconomyPanel')).GameEconomyPanel);

/** What the platform answers must not take the dialog down, with the settings that weren't applied yet. */
const guard =
  <Props extends {}>(Panel: ComponentType<Props>) =>
  (props: Props) => (
    <ErrorBoundary componentTitle={t('Games platform')} scope="economy">
      <Suspense fallback={<LoadingPlaceholder />}>
        <Panel {...props} />
      </Suspense>
    </ErrorBoundary>
  );

/** For the project properties. */
export const tokenPanels: TokenPanels = {
  BlockchainSettingsPanel: guard(BlockchainSettingsPanel),
  GameEconomyPanel: guard(GameEconomyPanel),
};
