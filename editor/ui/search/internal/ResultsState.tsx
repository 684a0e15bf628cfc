import { t } from '@foundation/i18n';
import type { ReactNode } from 'react';
import { ErrorBoundary } from '../../errors/ErrorBoundary';
import { CenteredEmptyMessage } from '../../status/EmptyMessage';
import { LoadingPlaceholder } from '../../status/LoadingPlaceholder';
import { RetryPlaceholder } from '../../status/RetryPlaceholder';

export interface ResultsProps<Item> {
  /** Null until there are results. */
  searchItems: Item[] | null;
  error?: unknown;
  onRetry?: () => void;
}

interface ResultsStateProps<Item> extends ResultsProps<Item> {
  noResultPlaceholder: ReactNode;
  scope: string;
  renderResults: (items: Item[]) => ReactNode;
}

/** The loading, error and empty states around the results. */
export function ResultsState<Item>({ searchItems, error, onRetry, ...props }: ResultsStateProps<Item>) {
  if (!searchItems)
    return error ? (
      <RetryPlaceholder onRetry={onRetry}>
        {t("Can't load the results. Verify your internet connection or retry later.")}
      </RetryPlaceholder>
    ) : (
      <LoadingPlaceholder />
    );
  if (searchItems.length === 0) return props.noResultPlaceholder;
  return (
    <ErrorBoundary componentTitle={t('Search results')} scope={props.scope}>
      {props.renderResults(searchItems)}
    </ErrorBoundary>
  );
}

export const NoResult = ({ children }: { children: ReactNode }) => (
  <CenteredEmptyMessage>{children}</CenteredEmptyMessage>
);
