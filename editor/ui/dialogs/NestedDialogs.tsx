import { type ReactNode, Suspense } from 'react';

/**
 * Holds the dialogs that a field opens. React events bubble out of portals: without this, Enter in such a dialog would
 * also apply the inline editor around the field.
 */
export const NestedDialogs = ({ children }: { children: ReactNode }) => (
  // biome-ignore lint/a11y/noStaticElementInteractions: it only stops events
  <div style={{ display: 'contents' }} onKeyDown={(event) => event.stopPropagation()}>
    <Suspense>{children}</Suspense>
  </div>
);
