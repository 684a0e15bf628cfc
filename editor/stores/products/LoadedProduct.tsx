/*
 * Shows the details of one product through LoadedContent, which gets its value, its error and its
 * way to retry from a single Catalogue. A 404 is told apart from other failures: it shows the
 * caller's text and offers no retry, since the same request would hardly find the product later.
 */
import { type Catalogue, useCatalogue } from '@editor/services/Catalogue';
import { t } from '@foundation/i18n';
import { useStoreValue } from '@foundation/Store';
import { extractWebApiError } from '@foundation/services/WebApiError';
import { LoadedContent } from '@ui/status/LoadedContent';
import type { ReactNode } from 'react';

interface LoadedProductProps<Details> {
  details: Catalogue<Details>;
  /** For a product that the store doesn't have any more. */
  missingText: string;
  children(loaded: Details): ReactNode;
}

/** Loads what the page of a single product shows. */
export function LoadedProduct<Details>({ details, missingText, children }: LoadedProductProps<Details>) {
  const error = useStoreValue(details.store, (state) => state.error);
  // Any other error, such as a failed connection, has no 404 status and keeps the retry.
  const isMissing = extractWebApiError(error)?.status === 404;
  return (
    <LoadedContent
      value={useCatalogue(details)}
      error={error}
      errorText={isMissing ? missingText : t('An error occurred, please try again later.')}
      onRetry={isMissing ? undefined : () => void details.reload()}
    >
      {children}
    </LoadedContent>
  );
}
