import { type Catalogue, useCatalogue } from '@editor/services/Catalogue';
import { extractWebApiError } from '@editor/services/WebApiError';
import { t } from '@foundation/i18n';
import { useStoreValue } from '@foundation/Store';
import { LoadingPlaceholder } from '@ui/status/LoadingPlaceholder';
import { RetryPlaceholder } from '@ui/status/RetryPlaceholder';
import type { ReactNode } from 'react';

interface LoadedProductProps<Details> {
  details: Catalogue<Details>;
  /** For a product that the store doesn't have any more. */
  missingText: string;
  children(loaded: Details): ReactNode;
}

/** Loads what the page of a single product shows. */
export function LoadedProduct<Details>({ details, missingText, children }: LoadedProductProps<Details>) {
  const loaded = useCatalogue(details);
  const error = useStoreValue(details.store, (state) => state.error);
  if (loaded) return children(loaded);
  if (!error) return <LoadingPlaceholder />;
  return extractWebApiError(error)?.status === 404 ? (
    <RetryPlaceholder>{missingText}</RetryPlaceholder>
  ) : (
    <RetryPlaceholder onRetry={() => void details.reload()}>
      {t('An error occurred, please try again later.')}
    </RetryPlaceholder>
  );
}
