/*
 * Asks the desktop's main process to look for updates, both on a timer and when the user requests
 * it. Both ways end in checkUpdates, which picks the message by whether a download is wanted and
 * sends nothing where the channels module is unavailable.
 */
import { optionalRequire } from '@foundation/optionalRequire';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { useEffect } from 'react';
import type { Frame } from '../state/Frame';
import { framePreferences } from '../state/preferences';

/**
 * In milliseconds: 10 seconds, then one hour. Both timers start together, so checks fall 10
 * seconds, 1 hour and 2 hours after the mount.
 */
const firstUpdateCheckDelay = 10_000;
const updateCheckInterval = 3_600_000;

interface UpdateCheck {
  download: boolean;
  /** The user has asked for it. */
  explicit: boolean;
}

export function checkUpdates({ download, explicit }: UpdateCheck): void {
  // This argument also silences checks that the user asks for.
  if (EditorWindow.getArguments()['disable-update-check']) return;
  optionalRequire('channels')?.send(download ? 'updates-check-and-download' : 'updates-check', { explicit });
}

/** Checks for updates soon after the start, and regularly from then on. */
export function useUpdateChecks({ getServices }: Frame): void {
  useEffect(() => {
    const check = () => {
      // Read at each check, so a changed preference counts from the next one.
      const download = getServices().preferences.get(framePreferences.autoDownloadUpdates);
      checkUpdates({ download, explicit: false });
    };
    const first = setTimeout(check, firstUpdateCheckDelay);
    const others = setInterval(check, updateCheckInterval);
    return () => {
      clearTimeout(first);
      clearInterval(others);
    };
  }, [getServices]);
}
