/*
 * Subscribes once per mount, and calls the callback of the latest render when the document is
 * reported as no longer hidden.
 */
import { useEffect } from 'react';
import { onDocumentVisibilityChange } from '../browser/documentVisibility';
import { useLatestRef } from './useLatestRef';

export function useOnDocumentBecomesVisible(callback: () => unknown): void {
  const latestCallback = useLatestRef(callback);
  useEffect(
    () =>
      onDocumentVisibilityChange((hidden) => {
        if (!hidden) latestCallback.current();
      }),
    [],
  );
}
