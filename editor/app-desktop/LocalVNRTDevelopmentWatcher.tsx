/*
 * While a preference is on, asks the desktop application to watch the game runtime and passes its
 * updates on to the parent.
 */
import { framePreferences } from '@editor/mainframe/state/preferences';
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { optionalRequire } from '@foundation/optionalRequire';
import { usePreference } from '@foundation/preferences/usePreference';
import { useEffect } from 'react';

interface LocalVNRTDevelopmentWatcherProps {
  onVNRTUpdated: () => void;
}

/** For developers of the game runtime: reports when it was rebuilt. */
export function LocalVNRTDevelopmentWatcher({ onVNRTUpdated }: LocalVNRTDevelopmentWatcherProps) {
  const isWatching = usePreference(framePreferences.useVNRTDevelopmentWatcher);
  // Keeps the effect independent of the parent's renders: a new `onVNRTUpdated` doesn't close the
  // watcher and set it up again.
  const onUpdated = useStableCallback(onVNRTUpdated);
  useEffect(() => {
    const channels = optionalRequire('channels');
    // Comes before the check for channels, so the error appears only if watching was asked for.
    if (!isWatching) return;
    if (!channels) return console.error('The game runtime can only be watched in the desktop application.');
    // Listening starts before the watcher is set up, so that no early update is missed.
    const stopListening = channels.on('local-vnrt-development-watcher-runtime-updated', () => onUpdated());
    channels.send('setup-local-vnrt-development-watcher');
    return () => {
      stopListening();
      channels.send('close-local-vnrt-development-watcher');
    };
  }, [isWatching]);
  return null;
}
