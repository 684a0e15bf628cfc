import { useStoreValue } from '@foundation/Store';
import { LoadedContent } from '@ui/status/LoadedContent';
import type { ReactNode } from 'react';
import { type Catalogue, useCatalogue } from './Catalogue';

interface CatalogueContentProps<Content> {
  catalogue: Catalogue<Content>;
  /** What to say when it can't be loaded. */
  errorText: ReactNode;
  /** In place of the spinner. */
  loading?: ReactNode;
  children(content: Content): ReactNode;
}

/** Loads a catalogue, and shows what is made of it. */
export const CatalogueContent = <Content,>({ catalogue, ...props }: CatalogueContentProps<Content>) => (
  <LoadedContent
    {...props}
    value={useCatalogue(catalogue)}
    error={useStoreValue(catalogue.store, ({ error }) => error)}
    onRetry={() => void catalogue.reload()}
  />
);
