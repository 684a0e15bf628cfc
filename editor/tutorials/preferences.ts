import type { FileMetadataAndStorageProviderName } from '@editor/storage/FileMetadata';
import type { Preferences } from '@foundation/preferences/PreferencesStore';
import { definePreferences, preference } from '@foundation/preferences/preference';

export interface InAppTutorialProgress {
  step: number;
  /** How much of each chapter is done, from 0 to 100. */
  progress: number[];
  projectData: Record<string, string>;
  fileMetadataAndStorageProviderName?: FileMetadataAndStorageProviderName;
}

interface ProgressOwner {
  tutorialId: string;
  userId?: string | null;
}

const { inAppTutorialsProgress } = definePreferences({
  /** By lesson, then by user id, "anonymous" for a user who isn't signed in. */
  inAppTutorialsProgress: preference<Readonly<Record<string, Record<string, InAppTutorialProgress>>>>({}),
});

export const getTutorialProgress = (
  { get }: Preferences,
  { tutorialId, userId }: ProgressOwner,
): InAppTutorialProgress | undefined => get(inAppTutorialsProgress)[tutorialId]?.[userId || 'anonymous'];

export function saveTutorialProgress(
  { get, setEntry }: Preferences,
  { tutorialId, userId, ...progress }: ProgressOwner & InAppTutorialProgress,
): void {
  const others = get(inAppTutorialsProgress)[tutorialId];
  setEntry(inAppTutorialsProgress, tutorialId, { ...others, [userId || 'anonymous']: progress });
}
