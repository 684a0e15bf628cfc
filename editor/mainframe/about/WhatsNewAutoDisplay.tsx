import { verifyIfIsNewVersion } from '@editor/home/launchedVersion';
import { homePreferences } from '@editor/home/preferences';
import { loadLater } from '@foundation/loadLater';
import { usePreferences } from '@foundation/preferences/usePreference';
import { hasService } from '@foundation/services/serviceUrls';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { Suspense, useEffect, useState } from 'react';

const WhatsNewDialog = loadLater(async () => (await import('./WhatsNewDialog')).WhatsNewDialog);

/** Shows the release notes once after each update. */
export function WhatsNewAutoDisplay() {
  const preferences = usePreferences();
  const [isOpen, setIsOpen] = useState(false);
  useEffect(() => {
    if (!hasService('release') || EditorWindow.isRunningCommandFromCli()) return;
    // The version is remembered even if the user doesn't want to see the notes.
    const isNew = verifyIfIsNewVersion(preferences);
    if (isNew && preferences.get(homePreferences.autoDisplayChangelog)) setIsOpen(true);
  }, [preferences]);
  if (!isOpen) return null;
  return (
    <Suspense>
      <WhatsNewDialog onClose={() => setIsOpen(false)} />
    </Suspense>
  );
}
