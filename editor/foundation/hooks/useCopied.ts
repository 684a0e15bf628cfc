/*
 * Holds the time of the last successful copy, and an effect sets it back to zero after two
 * seconds.
 */
import { copyTextToSystemClipboard } from '@foundation/Clipboard';
import { useEffect, useState } from 'react';

const shownMs = 2000;

/** Copies texts, and tells for a moment that it has. */
export function useCopied(): { isCopied: boolean; copy: (text: string) => void } {
  const [copiedAt, setCopiedAt] = useState(0);
  useEffect(() => {
    if (!copiedAt) return undefined;
    const timer = setTimeout(() => setCopiedAt(0), shownMs);
    // A second copy changes `copiedAt`, so the older timer is cleared and the two seconds start
    // anew.
    return () => clearTimeout(timer);
  }, [copiedAt]);
  const copy = (text: string) =>
    void copyTextToSystemClipboard(text).then(
      () => setCopiedAt(Date.now()),
      (error) => console.error('Unable to copy to the clipboard:', error),
    );
  return { isCopied: copiedAt > 0, copy };
}
