import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { optionalRequire } from '@foundation/optionalRequire';
import { useEffect } from 'react';

const channels = optionalRequire('channels');

/** Links that open the desktop application name one of the templates that come with it. */
export function useDeepLinks({ onOpenTemplate }: { onOpenTemplate: (templateSlug: string) => void }): void {
  const open = useStableCallback((templateSlug: string | null) => {
    if (templateSlug) onOpenTemplate(templateSlug);
  });
  useEffect(() => {
    if (!channels) return;
    const stopListening = channels.on('deep-link-open-template', open);
    // The link that launched the app arrived before there was a listener.
    channels
      .invoke('deep-link-renderer-ready')
      .then(open)
      .catch((error) => console.error('Unable to get the pending deep link:', error));
    return stopListening;
  }, [open]);
}
